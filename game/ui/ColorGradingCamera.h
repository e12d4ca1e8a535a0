#pragma once
#include "engine/maths/Ease.h"
#include "engine/render/Camera.h"
#include "engine/render/PostProcessing.h"
#include "engine/tween/Tween.h"
#include "game/ui/Present.h"

namespace Radez::QV::UI {

// Darkens or tints the world behind the interface while a screen asks for it, by a BackgroundColorChange.
class ColorGradingCamera : public Engine::Component {
public:
  // A look: what red, green and blue take of the world's three colours.
  struct ColorGradingSetting {
    FIELDS(ColorGradingSetting, (vec3, channelRed, 1, 0, 0), (vec3, channelGreen, 0, 1, 0), (vec3, channelBlue, 0, 0, 1),
           (Engine::Ease, ease, Engine::Ease::OutQuad), (Seconds, duration, 0.3))
  };

private:
  FIELDS(ColorGradingCamera, (Ref<Engine::Camera>, backGroundCamera), (std::vector<ColorGradingSetting>, colorGradingSettings))

public:
  static const Ref<ColorGradingCamera>& Instance() { return Present<ColorGradingCamera>(); }

  void OnCreated() override;

  // To the look of that number, and from wherever it is then back to how the world was.
  void InvokeStartBlackOut(int blackOutSettingIndex);
  void InvokeEndBlackOut(int blackOutSettingIndex);

private:
  using Channels = std::array<vec3, 3>;

  const ColorGradingSetting* Find(int index) const;
  void ChangeTo(const Channels& end, const ColorGradingSetting& how);
  void SetPostProcessingColorChannel(const Channels& channels);

  Ref<Engine::PostProfile> mainCameraPostProcessingProfile;  // the camera's own copy
  Channels initialChannels;
  Engine::Tween change;
};

}  // namespace Radez::QV::UI
