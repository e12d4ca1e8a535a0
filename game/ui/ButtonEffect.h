#pragma once
// How buttons answer the finger: they shrink and darken under it, sound when they are clicked, and look different while they are off. Many
// share one description; it stands beside the button:
//
//   components: [Button, {ButtonEffect: {setting: ButtonEffects/common}}]
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "game/foundation/tweening/Tweening.h"

namespace Radez::QV::UI {

struct PressedSESetting {
  FIELDS(PressedSESetting, (std::string, cueSheetName), (std::string, cueName))  // no sheet: the system's
};
struct PressedScaleTweenSetting {
  FIELDS(PressedScaleTweenSetting, (Seconds, duration, 0.1), (Engine::Ease, ease, Engine::Ease::Linear), (float, to, 1))
};
struct PressedColorTweenSetting {
  FIELDS(PressedColorTweenSetting, (Seconds, duration, 0.1), (Engine::Ease, ease, Engine::Ease::Linear), (Colour, colorTint, Colour::White))
};

// What is not given does not happen.
struct PressedSetting {
  FIELDS(PressedSetting, (std::optional<PressedSESetting>, se), (std::optional<PressedScaleTweenSetting>, scaleTween),
         (std::optional<PressedColorTweenSetting>, colorTween))
};
struct DisableSetting {
  FIELDS(DisableSetting, (Ref<Engine::Sprite>, swapSprite), (Ref<Engine::ShapeStyle>, swapShape), (std::optional<Colour>, swapColor))
};

class ButtonEffectSetting : public Engine::Asset {
  FIELDS(ButtonEffectSetting, (QV::UI::PressedSetting, pressed), (QV::UI::DisableSetting, disable))

public:
  const QV::UI::PressedSetting& PressedSetting() const { return pressed; }
  const QV::UI::DisableSetting& DisableSetting() const { return disable; }
};

// One picture or text of a button. It comes back to the colours that it had before it was touched, whoever gave it those.
class ButtonGraphic {
  FIELDS(ButtonGraphic, (Ref<Engine::Graphic>, targetGraphic))

public:
  ButtonGraphic() = default;
  explicit ButtonGraphic(const Ref<Engine::Graphic>& graphic) : targetGraphic(graphic) {}

  void PointerDownTween(const PressedColorTweenSetting& setting);
  void PointerUpTween(const PressedColorTweenSetting& setting);
  void SetColor(const Colour& tint);
  void ResetToOrigin();
  void Finish();  // in the colours that it had, at once

private:
  struct Colours {
    Colour main = Colour::White, outline, underlay;
  };
  void Remember();
  void Show(const Colours& colours);
  void TweenTo(const Colour& main, const Colour& outline, const PressedColorTweenSetting& setting);

  Ref<Engine::Label> label;  // the same one, when it is a text
  Colours origin;
  bool isChanged = false;  // by the finger, or because the button is off
  Engine::Tween mainTween, outlineTween;
};

class ButtonEffect : public Engine::Component {
  // None given: the button on the same object, and all graphics on and below it.
  FIELDS(ButtonEffect, (Ref<Engine::Button>, button), (Ref<ButtonEffectSetting>, setting), (std::vector<ButtonGraphic>, buttonGraphics),
         (vec3, originalScale, 1, 1, 1))

public:
  void OnCreated() override;
  void OnFrame() override;
  // For who is about to give the button other colours: nothing brings the old ones back.
  void Finish();

private:
  void OnPointerDown();
  void OnPointerUp();
  void ShowInteractable(bool isInteractable);

  Ref<Engine::Image> image;  // of the button itself, and how it looks while that is on
  Ref<Engine::Sprite> enabledSprite;
  Ref<Engine::ShapeStyle> enabledShape;
  std::optional<bool> shownInteractable;
};

}  // namespace Radez::QV::UI
