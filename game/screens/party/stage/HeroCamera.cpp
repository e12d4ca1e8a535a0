/*
 * Moves the camera by two rigs: the screen root takes the framing of the current screen, and the
 * focus root goes to a hero or an object and later returns to its local zero. Initialize sets the
 * first framing without a tween and subscribes to the scene's messages, which start all later
 * moves. Each rig has its own list of running tweens and its own flag, while both share one slot
 * for the field of view.
 */
#include "game/screens/party/stage/HeroCamera.h"

#include "engine/tween/TransformTweens.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/foundation/objects/SceneSingle.h"
#include "game/foundation/rendering/TimeSlots.h"
#include "game/screens/party/stage/StageMessages.h"

namespace Radez::QV::UI {
namespace {

constexpr Seconds transitionEffectDelay = 0.15s;  // on the way to the smithy: until the camera has gathered speed

Engine::Tween Eased(const Engine::Tween& tween, const HeroCamera::TransitionSetting& way) {
  return way.Curve ? tween.Ease(*way.Curve) : tween.Ease(Engine::Ease::OutCubic);
}

}  // namespace

REGISTER(HeroCamera)
REGISTER(CameraSync)

Ref<HeroCamera> HeroCamera::Instance() {
  // A reference to the stored entry, so what the search finds is kept for the next call. The
  // search serves callers that come before OnCreated has run.
  Ref<HeroCamera>& current = SceneSingle<HeroCamera>();
  if (!current) current = Engine::FindObject<HeroCamera>();
  return current;
}

void HeroCamera::OnCreated() { SceneSingle<HeroCamera>() = this; }

void HeroCamera::Initialize(ScreenType type) {
  currentScreenType = type;
  screenRoot->SetLocalEuler(GetScreenSetting(type).Rotation);
  screenRoot->SetLocalPosition(PlaceFor(type));
  heroCamera->SetFieldOfView(GetScreenSetting(type).FieldOfView);

  Broker& scene = Postman::SceneBroker();
  scene.Receive<CameraScreenModeChanged>()
      .Subscribe([this](const CameraScreenModeChanged& mode) { SyncToScreenType(mode.Type()); })
      .AddTo(this);
  scene.Receive<FocusHero>()
      .Subscribe([this](const FocusHero& hero) {
        // Remembered for ResetFocus, which goes back with the duration and curve of the last hero
        // focus. A target focus leaves it alone.
        currentFocusType = hero.FocusType();
        Focus(GetHeroFocusSetting(currentFocusType), hero.FocusTransform(), true);
      })
      .AddTo(this);
  scene.Receive<FocusTarget>()
      .Subscribe([this](const FocusTarget& target) { Focus(GetTargetFocusSetting(target.FocusType()), target.FocusPosition(), false); })
      .AddTo(this);
  scene.Receive<FocusReset>().Subscribe([this] { ResetFocus(); }).AddTo(this);

  TimeSlots::TimeSlotManager::ChangeToIndex(timeZoneSettings->NowTimeZoneIndex());
}

// --- Framings ---

const HeroCamera::TransitionSetting& HeroCamera::GetScreenSetting(ScreenType type) const {
  // Indexed by the enum's value, so the order here must follow that of ScreenType. A value beyond
  // it makes at() throw.
  return *std::array{&topScreenSetting, &partyEditScreenSetting, &equipTopScreenSetting}.at(static_cast<std::size_t>(type));
}

const HeroCamera::TransitionSetting& HeroCamera::GetHeroFocusSetting(HeroFocusType type) const {
  const std::array settings{&detailFocusSetting, &growupHeroFocusSetting, &growupAnimationSetting, &equipFocusSetting, &selectSetting};
  return *settings.at(static_cast<std::size_t>(type));
}

const HeroCamera::TransitionSetting& HeroCamera::GetTargetFocusSetting(TargetFocusType type) const {
  return type == TargetFocusType::SmithMachinePrepare ? smithMachinePrepareFocusSetting : smithMachineAnimationFocusSetting;
}

vec3 HeroCamera::PlaceFor(ScreenType type) const {
  vec3 place = GetScreenSetting(type).Position;
  // Depends on where the screen root stands at the time of the call: with 3 as the setting's x and
  // the root at 1, the result is 2. It is therefore asked for before the tween starts to move the
  // root.
  if (type == ScreenType::EquipTop) place.x -= screenRoot->LocalPosition().x;
  return place;
}

// --- Moves. A new one ends the one before on the same rig ---

void HeroCamera::SyncToScreenType(ScreenType type) {
  if (type == currentScreenType) return;
  // Before the effect is played, since its timer is put into the same list and would be cleared
  // with it.
  screenMove.Clear();
  PlayTransitionEffect(std::exchange(currentScreenType, type), type);
  if (type == ScreenType::EquipTop) {
    focusMove.Clear();
    // Lowered by hand, because the move that would have done so at its end has just been dropped.
    isPlayingFocusCamera.Set(false);
    ExtensionMethods::ResetLocal(focusRoot);
  }
  const TransitionSetting& setting = GetScreenSetting(type);
  const Seconds duration(setting.Duraiton);
  isPlayingScreenCamera.Set(true);
  Eased(MoveLocalTo(screenRoot, PlaceFor(type), duration), setting)
      .OnComplete([this] { isPlayingScreenCamera.Set(false); })
      .BoundTo(screenMove);
  Eased(RotateLocalTo(screenRoot, setting.Rotation, duration), setting).BoundTo(screenMove);
  Zoom(setting.FieldOfView, setting);
}

void HeroCamera::PlayTransitionEffect(ScreenType from, ScreenType to) {
  const auto show = [effect = transitionEffect](float turn) {
    effect->SetLocalEuler({0, turn, 0});
    effect->Host()->SetActive(true);
  };
  // Off for every change at first; only the two ways between Top and EquipTop switch it on again,
  // turned by 180 degrees on the way back. The delayed start belongs to screenMove, so another
  // change of screen within the 0.15 seconds cancels it.
  transitionEffect->Host()->SetActive(false);
  if (from == ScreenType::EquipTop && to == ScreenType::Top) show(180);
  if (from == ScreenType::Top && to == ScreenType::EquipTop)
    Engine::Timer(transitionEffectDelay).Subscribe([show] { show(0); }).AddTo(screenMove);
}

void HeroCamera::Focus(const TransitionSetting& setting, vec3 position, bool isWaitedFor) {
  const Seconds duration(setting.Duraiton);
  focusMove.Clear();
  isPlayingFocusCamera.Set(isWaitedFor);
  Eased(MoveTo(focusRoot, position + setting.Position, duration), setting)
      .OnComplete([this] { isPlayingFocusCamera.Set(false); })
      .BoundTo(focusMove);
  // The half turn makes the setting count from a camera that looks along -z: a rotation of (10, 0,
  // 0) becomes (10, 180, 0). Unlike the screen's move, this one and the position above are not in
  // local space.
  Eased(RotateTo(focusRoot, vec3(0, 180, 0) + setting.Rotation, duration), setting).BoundTo(focusMove);
  Zoom(setting.FieldOfView, setting);
}

void HeroCamera::ResetFocus() {
  const TransitionSetting& way = GetHeroFocusSetting(currentFocusType);
  const Seconds duration(way.Duraiton);
  focusMove.Clear();
  isPlayingFocusCamera.Set(true);
  Eased(MoveLocalTo(focusRoot, vec3(0), duration), way).OnComplete([this] { isPlayingFocusCamera.Set(false); }).BoundTo(focusMove);
  Eased(RotateLocalTo(focusRoot, vec3(0), duration), way).BoundTo(focusMove);
  // Back to the framing of the screen that is current now, which may have changed since the focus
  // began.
  Zoom(GetScreenSetting(currentScreenType).FieldOfView, way);
}

void HeroCamera::Zoom(float fieldOfView, const TransitionSetting& way) {
  using Engine::Camera;
  // One slot for screens and focuses alike, so the latest of them decides the field of view.
  Eased(Engine::Animate<&Camera::FieldOfView, &Camera::SetFieldOfView>(heroCamera, fieldOfView, Seconds(way.Duraiton)), way).BoundTo(zoom);
}

void CameraSync::OnLateFrame() {
  if (!originCamera->IsActiveAndEnabled()) return;
  // Local values are copied, so the two views agree only if the parents of both cameras stand
  // alike. While the origin is off, the target keeps what it had last.
  ExtensionMethods::SyncLocalTransform(targetCamera->Transform(), originCamera->Transform());
  targetCamera->SetFieldOfView(originCamera->FieldOfView());
  targetCamera->SetRange(originCamera->Near(), originCamera->Far());
}

}  // namespace Radez::QV::UI
