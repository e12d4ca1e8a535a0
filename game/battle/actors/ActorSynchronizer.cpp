/*
 * The owner writes its place, yaw and target into the stream, and a copy stores what it reads
 * without moving. OnFrame later walks, turns or jumps the copy by how far it lags. The two RPCs do
 * not wait for that, but they carry just a yaw, so a forced jump goes to the place last streamed.
 */
#include "game/battle/actors/ActorSynchronizer.h"

#include "engine/maths/Vectors.h"
#include "engine/navigation/NavAgent.h"
#include "engine/net/RoomMoments.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorCalls.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/motion/ActorLocomotion.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/RuntimeTuning.h"
#include "game/battle/status/ActorStatus.h"

namespace Radez::QV::ActorControllers {

REGISTER(ActorSynchronizer)
ACTOR_CALLS(Owner, ActorSynchronizer, SyncTransformForceRPC, SyncRotationForceRPC)
OF_THE_MOMENT("SyncTransformForceRPC", "SyncRotationForceRPC")

namespace {

// What happens far from all heroes of the others may be a little late.
double PauseOf(const Engine::NetworkView& view) {
  constexpr float near = 12;
  constexpr double pauseFarAway = 0.5;
  // Squares are compared: another player's hero at distance 11 gives 121 < 144 and so no pause,
  // while one at exactly 12 no longer counts as near.
  const auto isNear = [&view](const Ref<QV::Actor>& ally) {
    const vec3 way = ally ? ally->Transform()->Position() - view.Transform()->Position() : vec3(0);
    return ally && !ally->IsMine() && glm::dot(way, way) < near * near;
  };
  return std::ranges::any_of(Battle::Environment::Instance().Allies(), isNear) ? 0 : pauseFarAway;
}
// Initialising this constant is what hands PauseOf to the room, so it must stay even though its
// value is not read here.
const bool hasPace = Engine::RoomMoments::SetPace(&PauseOf);

}  // namespace

// IsMine is asked at each change of motion, not once here, so the sending moves along when the
// actor is handed over.
void ActorSynchronizer::Setup(const Ref<QV::Actor>& value) {
  actor = value;
  // A blow is judged where it is seen, so every copy begins it at the owner's place.
  actor->Receive<ChangeAnimation>()
      .Where([this](const ChangeAnimation& change) { return IsAttack(change.NextAnimation()) && IsMine(); })
      .Subscribe([this] { View()->Call("SyncTransformForceRPC", Engine::RpcTarget::Others, Transform()->Euler().y); })
      .AddTo(this);
}

void ActorSynchronizer::OnRoomSerializeView(Engine::RoomStream& stream) {
  vec3 position = Transform()->Position();
  float yaw = Transform()->Euler().y;
  const Ref<Targeting::ITargetable> target = stream.IsWriting() ? actor->CurrentTarget() : nullptr;
  std::int32_t id = target ? target->TargetID() : 0;
  auto type = static_cast<std::uint8_t>(!target ? TargetType::None : target->IsGimmick() ? TargetType::Gimmick : TargetType::Actor);
  std::uint8_t index = target ? target->TargetsIndex() : 0;

  // Writing and reading share these calls, so their order and types are the stream's format. When
  // reading, the start values above are overwritten.
  for (float* number : {&position.x, &position.y, &position.z, &yaw}) stream.Pass(*number);
  stream.Pass(id);
  stream.Pass(type);
  stream.Pass(index);

  // One impossible number drops the whole update, target included, and the copy keeps its former
  // goal.
  if (stream.IsWriting() || !std::ranges::all_of(std::array{position.x, position.y, position.z, yaw}, ActorCalls::IsPossible)) return;
  concurrentPosition = position;
  concurrentRotationY = yaw;
  concurrentTargetID = id;
  concurrentTargetType = type <= static_cast<std::uint8_t>(TargetType::Gimmick) ? static_cast<TargetType>(type) : TargetType::None;
  concurrentTargetIndex = index;
}

void ActorSynchronizer::OnFrame() {
  if (concurrentPosition && !IsMine() && actor->IsSetUp() && CanSync(actor->CurrentAnimation())) ApplyConcurrentData();
}

// Needs a concurrentPosition, which OnFrame has checked. Below the minimum distance the place is
// left alone, yet an enemy still turns. A jump returns early because it sets the full yaw itself.
void ActorSynchronizer::ApplyConcurrentData() {
  const Battle::Adjusters::SynchronizeSettings& settings = *Battle::BattleAdjusters::Instance()->SynchronizeSettings;
  const vec3 lag = *concurrentPosition - Transform()->Position();
  const float sqrLag = glm::dot(lag, lag);
  if (sqrLag >= settings.SqrMaxMoveDistance) return SyncTransformForce();
  if (sqrLag > settings.SqrMinMoveDistance) Approach();
  // Heroes turn as they walk.
  if (actor->IsEnemy()) TurnHalfway();
}

void ActorSynchronizer::Approach() {
  if (IsOnMesh()) {
    agent->SetDestination(*concurrentPosition);
    return;
  }
  // The spring's velocity is taken as a step of one frame, which makes up for its long smoothing time.
  constexpr float smoothTime = 2;
  const vec3 position = Transform()->Position();
  // The returned position is not used. What counts is lastMotion, which has to survive from frame
  // to frame as the spring's velocity.
  Engine::SmoothDamp(position, *concurrentPosition, lastMotion, smoothTime, actor->ActorLocomotion()->Speed(), actor->DeltaTime());
  Transform()->SetPosition(position + lastMotion);
}

void ActorSynchronizer::TurnHalfway() {
  constexpr float fullLean = 90;  // degrees still to turn
  // With yaw 10 and 70 wanted, 60 are left: the copy turns to 40 and leans 60 / 90 / 2, about
  // 0.33. The lean stays within -0.5 and 0.5.
  const float yaw = Transform()->Euler().y, left = Engine::DeltaAngle(yaw, concurrentRotationY);
  SetYaw(yaw + left / 2);
  actor->CharacterAnimation()->SetYaw(std::clamp(left / fullLean, -1.0f, 1.0f) / 2);
}

void ActorSynchronizer::SyncRotationForce() { View()->Call("SyncRotationForceRPC", Engine::RpcTarget::Others, Transform()->Euler().y); }

void ActorSynchronizer::SyncTransformForceRPC(float yaw) {
  // The yaw goes first, since the jump sets concurrentRotationY again and would otherwise turn the
  // actor back to the old heading.
  SyncRotationForceRPC(yaw);
  if (concurrentPosition) SyncTransformForce();
}

void ActorSynchronizer::SyncRotationForceRPC(float yaw) {
  concurrentRotationY = yaw;
  SetYaw(yaw);
}

void ActorSynchronizer::SyncTransformForce() {
  Transform()->SetPosition(*concurrentPosition);
  actor->CharacterLocomotion()->ResetGravity();  // at the speed of a fall it would go through the floor there
  // The agent is told of the jump too, even when it is off the mesh, so that it does not go on
  // from the old place.
  if (agent) agent->Warp(*concurrentPosition);
  SetYaw(concurrentRotationY);
}

void ActorSynchronizer::SetYaw(float yaw) {
  const vec3 angles = Transform()->Euler();
  Transform()->SetEuler({angles.x, yaw, angles.z});
}

bool ActorSynchronizer::IsOnMesh() const { return agent && agent->IsOnMesh(); }

}  // namespace Radez::QV::ActorControllers
