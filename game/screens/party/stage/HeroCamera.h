#pragma once
// The camera of the hero scene. Screens never move it: they say what they are about, with the messages of StageMessages.h.
#include "engine/maths/Curve.h"
#include "engine/render/Camera.h"
#include "game/foundation/objects/Layers.h"
#include "game/foundation/rendering/TimeZoneSettings.h"

namespace Radez::QV::UI {

class HeroCamera : public Engine::Component {
public:
  // What lies on this layer is drawn over the stage, and does not darken with it.
  static constexpr int SpotlightLayer = Layers::Ally;

  enum class ScreenType : std::int32_t { Top, PartyEdit, EquipTop };
  enum class HeroFocusType : std::int32_t { Detail, GrowupTop, HeroGrouupAnimation, Equip, Select };
  enum class TargetFocusType : std::int32_t { SmithMachinePrepare, SmithMachineAnimation };

  // A framing, and the way there. That of a focus counts from what is looked at, and from a camera that looks along -z.
  struct TransitionSetting {
    FIELDS(TransitionSetting, (vec3, Position), (vec3, Rotation), (std::optional<Engine::Curve>, Curve), (float, Duraiton, 1),
           (float, FieldOfView, 60))
  };

private:
  FIELDS(HeroCamera, (Ref<Engine::Transform>, alignRoot), (Ref<Engine::Transform>, screenRoot), (Ref<Engine::Transform>, focusRoot),
         (Ref<Engine::Camera>, heroCamera), (Ref<TimeZoneSettings>, timeZoneSettings), (Ref<Engine::Transform>, transitionEffect),
         (TransitionSetting, topScreenSetting), (TransitionSetting, partyEditScreenSetting), (TransitionSetting, equipTopScreenSetting),
         (TransitionSetting, detailFocusSetting), (TransitionSetting, growupHeroFocusSetting), (TransitionSetting, growupAnimationSetting),
         (TransitionSetting, equipFocusSetting), (TransitionSetting, selectSetting), (TransitionSetting, smithMachinePrepareFocusSetting),
         (TransitionSetting, smithMachineAnimationFocusSetting))

public:
  static Ref<HeroCamera> Instance();
  void OnCreated() override;

  // Once, by the scene's first screen: it stands there at once, in the light of the hour, and listens from now on.
  void Initialize(ScreenType type);

  const Ref<Engine::Transform>& AlignRoot() const { return alignRoot; }
  const Ref<Engine::Camera>& Camera() const { return heroCamera; }
  ReadOnlyProperty<bool> IsPlayingScreenCamera() const { return isPlayingScreenCamera; }
  ReadOnlyProperty<bool> IsPlayingFocusCamera() const { return isPlayingFocusCamera; }
  bool IsMoving() const { return isPlayingScreenCamera.Value() || isPlayingFocusCamera.Value(); }

private:
  const TransitionSetting& GetScreenSetting(ScreenType type) const;
  const TransitionSetting& GetHeroFocusSetting(HeroFocusType type) const;
  const TransitionSetting& GetTargetFocusSetting(TargetFocusType type) const;
  vec3 PlaceFor(ScreenType type) const;

  void SyncToScreenType(ScreenType type);
  void PlayTransitionEffect(ScreenType from, ScreenType to);
  void Focus(const TransitionSetting& setting, vec3 position, bool isWaitedFor);
  void ResetFocus();
  void Zoom(float fieldOfView, const TransitionSetting& way);

  ScreenType currentScreenType = ScreenType::Top;
  HeroFocusType currentFocusType = HeroFocusType::Detail;
  ReactiveProperty<bool> isPlayingScreenCamera{false}, isPlayingFocusCamera{false};
  Subscriptions screenMove, focusMove;
  SubscriptionSlot zoom;
};

// Has a second camera see what another sees: one that draws a layer over it, for example.
class CameraSync : public Engine::Component {
  FIELDS(CameraSync, (Ref<Engine::Camera>, originCamera), (Ref<Engine::Camera>, targetCamera))

public:
  void OnLateFrame() override;
};

}  // namespace Radez::QV::UI
