/*
 * Places heroes on the map's starts and sets the camera's first view of it. When a hero's placing
 * is asked for on the scene's broker, StartFor picks a start with ground under it, and the handler
 * moves the hero there and makes it his check point. OnStarted publishes the camera's settings and
 * then switches its own object off.
 */
#include "game/world/gimmicks/Starts.h"

#include "engine/navigation/NavAgent.h"
#include "engine/physics/Physics.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/ActorSynchronizer.h"
#include "game/foundation/objects/Layers.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/world/input/Cameraman.h"
#include "game/world/maps/MapCheck.h"

namespace Radez::QV::Maps::Gimmicks {

REGISTER(GimmickBehaviorPlayer)
REGISTER(GimmickBehaviorMultiplayer)

bool StartGimmick::IsOnGround() const {
  // The ray runs from one unit above the start to one below, and triggers don't count. A start at
  // height 3 passes with ground at 2.5, but not with ground at 1.5.
  constexpr float tolerance = 1;
  return Engine::Physics::IsBlocked(Position() + Engine::Axis::Up * tolerance, Position() - Engine::Axis::Up * tolerance,
                                    Layers::Mask(Layers::MapGround, Layers::GimmickWalkable), Engine::Triggers::Ignore);
}

void StartGimmick::Check(MapCheck& check) {
  GimmickBehavior::Check(check);
  if (!IsOnGround()) check.Report("the start is off the ground");
}

// It goes on placing heroes after it has switched itself off.
void GimmickBehaviorPlayer::RegisterEvents() {
  Postman::SceneBroker()
      .Receive<Events::Battle::StartAllyPositionSetter>()
      .Subscribe([this](const Events::Battle::StartAllyPositionSetter& wish) {
        const Ref<Actor> hero = wish.Actor();
        const Ref<StartGimmick> start = StartFor(wish.IsSolo(), wish.TeamCode(), wish.MemberCode());
        ExtensionMethods::SyncTransform(hero->Transform(), start->Transform());
        hero->SetCheckPoint(start->Position());
        // Where the hero belongs to another player, his navigation agent is warped to the start as
        // well as his transform.
        if (const Ref<Engine::NavAgent>& agent = hero->ActorSynchronizer()->Agent(); agent && !hero->IsMine())
          agent->Warp(start->Position());
      })
      .AddTo(this);
}

// His own, else the player's, else any other: a hero who began in the air would fall for ever.
Ref<StartGimmick> GimmickBehaviorPlayer::StartFor(bool isSolo, std::int32_t teamCode, std::int32_t memberCode) {
  std::vector<Ref<GimmickBehaviorMultiplayer>> others;
  GimmickBuilder::GetGimmicks(others);
  const auto own =
      std::ranges::find_if(others, [&](const auto& start) { return start->TeamCode() == teamCode && start->MemberCode() == memberCode; });
  // The order is the preference, and this start is always among them, so front() is valid even on
  // a map without other starts.
  std::vector<Ref<StartGimmick>> choices{this};
  if (!isSolo && own != others.end()) choices.insert(choices.begin(), *own);
  std::ranges::copy(others, std::back_inserter(choices));

  // With his own start in the air and the player's on the ground, the second is taken and a
  // warning names the first. If none has ground, he gets the first choice all the same.
  const auto firm = std::ranges::find_if(choices, [](const Ref<StartGimmick>& start) { return start->IsOnGround(); });
  if (firm != choices.begin()) Engine::Log::Warn("The start {} is off the ground", choices.front()->ID());
  return firm == choices.end() ? choices.front() : *firm;
}

void GimmickBehaviorPlayer::OnStarted() {
  PublishCameramanProperty();
  Host()->SetActive(false);
}

void GimmickBehaviorPlayer::PublishCameramanProperty() const {
  using Jump = InputSystems::Cameraman::UpdateFlag;
  const Events::Battle::CameramanProperties view{
      .Distance = initDistance,
      .PivotPitch = initPitch,
      .PivotYaw = initYaw,
      .AddRigPitch = initAddRigPitch,
      .AddRigYaw = initAddRigYaw,
      .YawLimit = yawLimit,
      .IsYawTrackingEnabled = isYawTrackingEnabled,
      .IsDollyTrackingEnabled = isDollyTrackingEnabled,
      .MinDollyDistance = minDollyDistance,
      .MaxDollyDistance = maxDollyDistance,
      .UpdateFlag = Jump::OffsetDistance | Jump::PivotDirection | Jump::RigDirection,
  };
  Events::Battle::SetCameramanProperty::Get("", view).PublishScene();
}

}  // namespace Radez::QV::Maps::Gimmicks
