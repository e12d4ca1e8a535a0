#pragma once
#include "engine/render/Camera.h"
#include "engine/render/PostProcessing.h"
#include "engine/tween/Tween.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

using ChannelMixer = Engine::PostProfile::ChannelMixer;

namespace Adjusters {

// What the main camera draws, recoloured, and what the overlay camera draws on top as it is.
struct CameraLayers {
  FIELDS(CameraLayers, (std::uint32_t, mainCameraCullingMask), (std::uint32_t, subCameraCullingMask))
};
struct SkillEffectRegulation : CameraLayers {
  FIELDS(SkillEffectRegulation, (Engine::Ease, blackOutEase), (float, blackOutDuration), (ChannelMixer, blackOutChannel), (float, zoom, 1),
         (Seconds, zoomDuration))  // the picture closes in on that share of its height while he gathers his strength
};
struct FeverRegulation : CameraLayers {
  FIELDS(FeverRegulation, (Engine::Ease, inEase), (Engine::Ease, outEase), (float, inDuration), (float, outDuration),
         (ChannelMixer, inFromChannel), (ChannelMixer, inToChannel))
};

class BattleCameraEffectsAdjuster : public Engine::Asset {
public:
  FIELDS(BattleCameraEffectsAdjuster, (SkillEffectRegulation, SkillEffect), (CameraLayers, BattleFinishPhaseA), (FeverRegulation, Fever))
};

}  // namespace Adjusters

// The world goes dark while the player's hero casts a skill, and golden while his party is in fever; the fighters keep their colours.
// The dark holds over the gold.
class BattleCameraEffects : public Engine::Component {
  FIELDS(BattleCameraEffects)

public:
  void Setup(const Ref<Engine::Camera>& camera);  // once the battle's tuning is loaded
  const Ref<Engine::Camera>& SubCamera() const { return subCamera; }
  void LeaveOut(std::uint32_t layers);                             // from now on, whatever is shown besides; 0 is nobody
  float InitialFieldOfView() const { return initialFieldOfView; }  // degrees; a skill closes in for a while

  void InvokeStartBlackOut();
  void InvokeEndBlackOut();
  void InvokeStartFeverMode();
  void InvokeEndFeverMode();
  void InvokeBattleFinishPhaseAEffect();  // a backdrop behind the last blow

private:
  void ShowOverlay(const Adjusters::CameraLayers& layers);
  void HideOverlay();
  void ShowLayers();
  Engine::Tween CreateColorChannelTweener(const ChannelMixer& to, float duration, Engine::Ease ease);
  void SetPostProcessingColorChannel(const ChannelMixer& mixer);
  void ZoomTo(float share, Seconds duration, Engine::Ease ease);

  Ref<Engine::Camera> mainCamera, subCamera;
  Ref<Engine::PostProfile> mainCameraPostProcessingProfile;  // this battle's own
  Engine::Tween colorChannelTweener, zoomTweener;
  float initialFieldOfView = 0;
  ChannelMixer defaultChannelMixer;
  std::uint32_t initialMainCameraCullingMask = 0, leftOut = 0;
  Adjusters::CameraLayers shown;
  bool canEndBlackOut = false;
  bool isFeverMode = false;
  bool isFinishing = false;  // the overlay shows the backdrop from now on, whichever fever ends
};

}  // namespace Radez::QV::Battle
