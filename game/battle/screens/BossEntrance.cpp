#include "game/battle/screens/BossEntrance.h"

#include "engine/core/Clock.h"
#include "engine/maths/Vectors.h"
#include "engine/net/RoomPlaces.h"
#include "engine/tween/TransformTweens.h"
#include "engine/ui/UiTweens.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/animation/AnimationName.h"
#include "game/battle/camera/BattleCameraController.h"
#include "game/battle/effects/BattleCameraEffects.h"
#include "game/battle/hud/BattlePlayingUIHolder.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/PauseController.h"
#include "game/foundation/events/Maps.h"
#include "game/foundation/objects/Layers.h"
#include "game/foundation/time/TimeScale.h"
#include "game/ui/toast/Toaster.h"
#include "game/world/maps/MapStatus.h"

namespace Radez::QV::Battle {

REGISTER(BossEntranceController)

namespace {

// Seconds. A boss who is lost on his way, or never roars, must not keep the battle waiting.
constexpr double longestWait = 1.5, longestRoar = 4, longestReturn = 1;
constexpr Seconds breath = 0.5s;   // before it comes out
constexpr Seconds toBegin = 0.1s;  // a map's music waits for its clock

// Metres. In a fight a hero seldom comes so near to the camera.
bool IsHeroBefore(const Engine::Camera& camera) {
  constexpr float near = 12;
  const auto& parties = Environment::Instance().Parties();
  return std::ranges::any_of(parties, [&](const auto& party) {
    const Ref<Actor> hero = Environment::Instance().GetActor(party.first);
    return hero && glm::distance(hero->Transform()->Position() + Engine::Axis::Up, camera.Transform()->Position()) < near;
  });
}

// Whoever is alone loses no fever by it, and no time. In a room the clock is everybody's; that of a question belongs to the question.
void HoldClock(bool isHeld) {
  if (BattleManager::IsSoloOrUnknown() && PauseController::Instance()->CurrentStatus() != PauseStatus::ContinuePausing)
    TimeManagements::TimeScales::Quest()->SetRawValue(isHeld ? 0 : 1);
}

}  // namespace

void BossEntranceController::OnCreated() {
  Postman::SceneBroker()
      .Receive<Events::Battle::BossComes>()
      .Where([] { return !BattleManager::IsTutorial() && Maps::MapStatus::IsPlaying(); })
      .Where([] { return !Engine::RoomPlaces::IsReconnecting(); })  // the others have been fighting him for a while
      .Subscribe([this](const auto& coming) { Present(coming.Actor(), coming.Size()); })
      .AddTo(this);
}

Routine BossEntranceController::Present(Ref<Actor> boss, vec3 size) {
  const Ref<InputSystems::Cameraman> rig = cameraController->Cameraman();
  const float usualPitch = rig->Adjusters()->PivotPitch();
  const double start = Engine::Clock::RealTime();
  const auto isLate = [start](double seconds) { return Engine::Clock::RealTime() - start > seconds; };
  const auto isRoaring = [boss] { return boss && boss->CurrentAnimation() == AnimationName::MemberChangeIn; };

  // In a room comrades may stand between the two. When the map ends meanwhile, the winner is shown.
  const Ref<Engine::Camera> camera = cameraController->MainCamera();
  const auto isClear = [camera] { return BattleManager::Instance()->IsMapFinished().Value() || !IsHeroBefore(*camera); };
  const Ref<BattleCameraEffects> effects = cameraController->Effects();
  const Subscription view = EveryLateFrame().Subscribe([=] { effects->LeaveOut(isClear() ? 0 : Layers::Mask(Layers::Ally)); });
  view.AddTo(this);

  Events::Maps::MapPause::Get().PublishScene();
  Engine::Timer(toBegin).Subscribe([] { HoldClock(true); }).AddTo(this);
  ShowHud(false);
  Toast::Toaster::FreeTop(true);
  const Engine::Tween look = cameraController->InvokeSequence(LookAt(boss->Transform()->Position(), size), true);
  co_await Engine::Until{[=] { return !boss || boss->IsSetUp() || isLate(longestWait); }};
  if (boss && boss->IsSetUp()) boss->ForceTransition(Actor::TransitionEventType::BattleStartEffect);
  co_await Engine::Until{[=] { return isRoaring() || isLate(longestWait); }};
  Engine::Timer(breath).Subscribe([] { Events::Battle::ShakeCamera::Get(0.7f, 0.5f).PublishScene(); }).AddTo(this);
  Toast::Toaster::GiveStage(true);
  co_await Engine::Until{[=] { return !isRoaring() || isLate(longestRoar); }};
  Toast::Toaster::GiveStage(false);
  Toast::Toaster::FreeTop(false);

  // The camera glides home by itself.
  if (!BattleManager::Instance()->IsMapFinished().Value()) {
    rig->Adjusters()->SetPivotPitch(usualPitch);
    ShowHud(true);
    HoldClock(false);
  }
  look.Complete();
  Events::Maps::MapResume::Get().PublishScene();
  const double end = Engine::Clock::RealTime();
  co_await Engine::Until{[=] { return isClear() || Engine::Clock::RealTime() - end > longestReturn; }};
  view.Dispose();
  effects->LeaveOut(0);
}

// From where the heroes come from, as far as the map lets it; the rig itself looks at what stands a metre above its place.
// On a long phone no nearer than on any other, or it would cut his wings.
Engine::Tween BossEntranceController::LookAt(vec3 place, vec3 size) const {
  const Ref<InputSystems::Cameraman>& rig = cameraController->Cameraman();
  const float distance =
      room * std::max(size.y, lowest) / 2 / std::tan(glm::radians(cameraController->Effects()->InitialFieldOfView() / 2));
  const vec3 face = place + Engine::Axis::Up * (size.y * middle - 1);
  const auto glide = [](const Engine::Tween& tween) { return tween.Ease(Engine::Ease::InOutCubic); };
  const Engine::Sequence look = Engine::NewSequence();
  look.Append(glide(Engine::MoveTo(rig->Transform(), face, approach)))
      .Join(glide(cameraController->DollyTo(distance, approach)))
      .Join(glide(cameraController->TurnTo(pitch, rig->Adjusters()->PivotYaw(), approach)))
      .AppendInterval(Seconds(longestRoar));
  return look;
}

void BossEntranceController::ShowHud(bool isShown) const {
  const Ref<BattlePlayingUIHolder> hud = BattlePlayingUIHolder::Instance();
  for (const Ref<Engine::CanvasGroup>& group : {hud->PlayingCanvasGroup(), hud->FinishCanvasGroup()}) {
    group->SetInteractable(isShown);
    Engine::FadeTo(group, isShown ? 1 : 0, fade);
  }
}

}  // namespace Radez::QV::Battle
