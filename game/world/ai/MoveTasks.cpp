/*
 * Gives the moving and turning tasks their behaviour on two shared bases: TimedTask counts the
 * running time, and Move passes destinations to a navigator that it builds on first use and keeps.
 * A derived start calls Move::OnStart before it heads anywhere, because that call makes the
 * navigator and readies it. The ticks then weigh the target and may set a new destination, while
 * the frame updates move the body and can notice arrival first. RotateTo has no navigator and
 * turns the body itself.
 */
#include "game/world/ai/MoveTasks.h"

#include "engine/maths/Random.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/motion/ActorLocomotion.h"
#include "game/battle/status/ActorExtentions.h"
#include "game/battle/status/ActorStatus.h"
#include "game/foundation/maths/CollisionUtility.h"
#include "game/foundation/objects/Layers.h"
#include "game/world/ai/AIController.h"

namespace Radez::QV::AI::GambitTasks {

REGISTER(Chase)
REGISTER(Flee)
REGISTER(RotateAround)
REGISTER(VerticalTakeOffLanding)
REGISTER(Wander)
REGISTER(RotateTo)

// --- TimedTask ---

bool TimedTask::IsValid() { return Battle::ActorExtentions::CanMove(Actor()); }
void TimedTask::OnEngineUpdate() { timePassed += Actor()->DeltaTime(); }
vec3 TimedTask::Position() const { return AIController().Transform()->Position(); }

// Empty without a target. Callers in Chase and RotateAround read that as distance 0, so neither
// starts, and RotateAround aborts.
std::optional<float> TimedTask::DistanceToTarget() const {
  const std::optional<vec3> target = AIController().TryGetTargetPosition(allowDeadTargets);
  if (!target) return {};
  return glm::distance(*target, Position());
}

// --- Move ---

bool Move::Flies() const { return Actor() && Actor()->Status()->MoveType() == Battle::MoveType::Flying; }

// The navigator is chosen at the first start: an enemy's mind is set up before its status and its agent.
void Move::OnStart() {
  TimedTask::OnStart();
  const Gait gait{speed, angularSpeed, stoppingDistance, speedSmoothTime};
  // The kind of navigator and its gait are fixed here for the life of this task; later starts
  // reuse both. Whatever is not known to fly gets the ground navigator.
  if (!navigator && Flies()) navigator = std::make_unique<FlyingActorNavigator>(Actor(), gait);
  if (!navigator) navigator = std::make_unique<NavMeshNavigator>(AIController(), gait);
  navigator->OnStart();
}

// The order matters for fliers: HasArrived also looks for obstacles, and the steering after it
// relies on what was found. Once there, OnEnd is called in each frame until the tick, through the
// virtual call, so an override must bear repetition. Time counts on meanwhile.
void Move::OnEngineUpdate() {
  // It stands as soon as it is there, though the task ends only with the next tick.
  if (navigator->HasArrived())
    OnEnd();
  else
    navigator->OnEngineUpdate();
  TimedTask::OnEngineUpdate();
}

void Move::HeadFor(const std::optional<vec3>& destination) const {
  if (destination) navigator->SetDestination(*destination);
}

GambitTask::Status Move::KeepHeadingFor(const std::optional<vec3>& destination) const {
  // Asked before the new destination is set, because setting one clears a flier's stop: one that
  // was stuck would otherwise start pushing again instead of ending.
  if (navigator->HasArrived()) return Status::Success;
  HeadFor(destination);
  return destination ? Status::Running : Status::Failure;
}

// --- Chase ---

std::optional<vec3> Chase::GetOBBTargetDestination() const {
  return AIController().TryGetOBBTargetPosition(Actor()->ColliderSize().z / 2, allowDeadTargets, true);
}

void Chase::OnStart() {
  Move::OnStart();
  HeadFor(GetOBBTargetDestination());
}

GambitTask::Status Chase::OnUpdate() {
  const std::optional<vec3> destination = GetOBBTargetDestination();
  // A lost target is a failure even on arrival; KeepHeadingFor alone would report success there.
  return destination ? KeepHeadingFor(destination) : Status::Failure;
}

// --- Flee ---

GambitTask::Status Flee::OnUpdate() {
  const std::optional<vec3> threat = AIController().TryGetTargetPosition(allowDeadTargets);
  if (!threat || glm::distance(*threat, Position()) > fleedDistance) return Status::Success;
  // The pull away has length 1 and the random part up to directionRate, so at the default 2 a
  // single draw may even lead towards the threat. Normalizing again below keeps the point exactly
  // lookAheadDistance off.
  const vec3 away = Engine::Normalized(Position() - *threat) + Engine::Random::InUnitSphere() * directionRate;
  HeadFor(Position() + Engine::Normalized(away) * lookAheadDistance);
  return Status::Running;
}

// --- RotateAround ---

std::optional<vec3> RotateAround::GetDestination(bool choosesDirection) {
  const Ref<ITargetable> target = Target();
  const vec3 way = target ? target->Transform()->Position() - Position() : vec3(0);
  if (glm::dot(way, way) < 0.1f) return {};
  // The side is chosen at the start only and kept in directionSign; drawing it again at each tick
  // would make the enemy dither between left and right.
  if (choosesDirection && choice == DirectionChoice::AvoidFrontSide)
    directionSign = glm::cross(way, target->Transform()->Forward() * vec3(1, 0, 1)).z > 0 ? 1 : -1;
  else if (choosesDirection)
    directionSign = Engine::Random::Value() < 0.5f ? -1 : 1;
  const vec3 aside = Engine::TurnAbout(Engine::Axis::Up, directionSign * degree) * Engine::Normalized(way);
  // With a speed of 3 and a stopping distance of 1 the point lies 4 away, which leaves 3 to cover
  // before it counts as reached.
  return Position() + aside * (Actor()->ActorLocomotion()->Speed() + stoppingDistance);
}

void RotateAround::OnStart() {
  Move::OnStart();
  HeadFor(GetDestination(true));
}

// --- VerticalTakeOffLanding ---

std::optional<vec3> VerticalTakeOffLanding::GetTargetPosition() const {
  const vec3 position = Position();
  // An empty optional ranks below any height, so the maximum below also works when only the ground
  // is found. With offset 2, a target at 3 gives 5 and ground at 0 gives 2: All picks 5.
  std::optional<float> height;
  if (const Ref<ITargetable> target = Target(); target && (targetType == TargetType::Target || targetType == TargetType::All))
    height = target->Transform()->Position().y + heightOffset;
  constexpr float deepest = 100;
  constexpr std::uint32_t ground = Layers::Mask(Layers::MapGround, Layers::GimmickWalkable);
  if (Engine::Hit hit; (targetType == TargetType::Ground || targetType == TargetType::All) &&
                       Engine::Physics::Raycast(position, -Engine::Axis::Up, deepest, ground, hit))
    height = std::max(height, std::optional(hit.Point.y + std::max(heightOffset, 0.0f)));
  if (!height || std::abs(*height - position.y) <= stoppingDistance) return {};
  return vec3(position.x, *height, position.z);
}

void VerticalTakeOffLanding::OnStart() {
  Move::OnStart();
  HeadFor(GetTargetPosition());
}

// --- Wander ---

void Wander::OnAwake() { awakePoint = Position(); }

vec3 Wander::DrawDestination() const {
  const vec3 direction = AIController().Transform()->Forward() + Engine::Random::InUnitSphere() * wanderRate;
  const vec3 candidate = Position() + Engine::Normalized(direction) * wanderDistance;
  // A point outside is pulled back along its line from awakePoint: with range (10, 4, 6), one that
  // is 14 away ends up 10 away.
  if (rangeType == RangeType::Sphere)
    return awakePoint + Engine::ClampLength(candidate - awakePoint, std::max({range.x, range.y, range.z}));
  if (rangeType == RangeType::Cube)
    if (const auto crossings = CollisionUtility::IntersectLineBox(awakePoint, candidate, awakePoint, range); !crossings.empty())
      return crossings.front();
  return candidate;
}

void Wander::OnStart() {
  Move::OnStart();
  HeadFor(DrawDestination());
  Actor()->ActorLocomotion()->SetWalking(true);
}

void Wander::OnEnd() {
  Move::OnEnd();
  Actor()->ActorLocomotion()->SetWalking(false);
}

// --- RotateTo ---

void RotateTo::OnStart() {
  TimedTask::OnStart();
  arrived = false;
}

GambitTask::Status RotateTo::OnUpdate() { return !Target() ? Status::Failure : arrived ? Status::Success : Status::Running; }

void RotateTo::OnEngineUpdate() {
  TimedTask::OnEngineUpdate();
  const std::optional<quat> wanted = AIController().TryGetTargetRotation(onlyY, allowDeadTargets);
  if (!wanted) return;
  constexpr float slowest = 60;  // degrees a second
  const Ref<QV::Actor> actor = Actor();
  Engine::Transform& body = *actor->Transform();
  const float step = std::max(slowest, actor->Status()->RotateSpeed()) * actor->DeltaTime();
  const float oldYaw = body.Euler().y;
  body.SetRotation(Engine::RotateTowards(body.Rotation(), *wanted, step));
  // Sends the share of the step really turned, halved: a full step about the vertical gives 0.5
  // either way, a quarter of it 0.125. The check avoids dividing by zero while the enemy's time
  // stands still.
  actor->CharacterAnimation()->SetYaw(Engine::Approximately(step, 0) ? 0 : Engine::DeltaAngle(oldYaw, body.Euler().y) * 0.5f / step);
  // Stays true once reached, so a target that moves on before the next tick does not undo the
  // success. The default tolerance is 0.25 degrees.
  arrived = arrived || Engine::Angle(body.Rotation(), *wanted) < rotationEpsilon * 0.5f;
}

void RotateTo::OnEnd() { Actor()->CharacterAnimation()->SetYaw(0); }

}  // namespace Radez::QV::AI::GambitTasks
