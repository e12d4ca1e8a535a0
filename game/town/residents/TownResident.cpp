/*
 * Puts a resident's model on a place in the town and runs it through subscriptions. Nothing
 * happens until the model has spawned; then he strolls or idles, and a watch on the distance to
 * the target starts a greeting. nowActionState ties these together: a greeting saves it, holds a
 * stroll, and restores both at its end. The target may be registered before or after the spawn,
 * since it is tested anew at each use.
 */
#include "game/town/residents/TownResident.h"

#include "engine/maths/Random.h"
#include "engine/tween/TransformTweens.h"
#include "game/foundation/time/FrameRate.h"

namespace Radez::QV::Home {

REGISTER(TownResidentStandingPositionSettings)

using Mannequin::EmoitonType;

bool TownResidentParameter::IsInsideApproachReactionDetectionRange(vec3 targetPosition) const {
  const vec3 way = placeObject->Position() * vec3(1, 0, 1) - targetPosition;
  // Squares are compared, which spares a root: with the default range of 8, a squared distance of
  // 64 still counts as near.
  return approachReaction.isEnable && glm::dot(way, way) <= approachReaction.detectionRange * approachReaction.detectionRange;
}

// The character reads parameter.placeObject and not place, which has been moved from by then. That
// needs parameter to be declared before character in the class.
TownResident::TownResident(const Models::RowPtr<Models::HeroEvolution>& hero, TownResidentParameter place)
    : parameter(std::move(place)),
      character(hero, {.Parent = parameter.placeObject, .IdleIndex = Mannequin::MannequinIdle::BareHand, .IgnoreEquip = true}) {
  StartWhenSpawned();
}

TownResident::TownResident(const Mannequin::NpcRegulations::Data& npc, TownResidentParameter place)
    : parameter(std::move(place)), character(npc, {.Parent = parameter.placeObject}) {
  StartWhenSpawned();
}

void TownResident::StartWhenSpawned() {
  character.OnSpawned().Subscribe([this] { Initialize(); }).AddTo(disposable);
}

void TownResident::Initialize() {
  const Ref<Mannequin::Mannequin> model = Model();
  model->SetShadowEnable(true);
  parameter.behaviour.movePath ? ChangeMoveStatus() : ChangeWaitMotion();
  model->EveryFrame().Where([this] { return isEnableLookAtTarget; }).Subscribe([this] { LookAtTarget(); }).AddTo(disposable);
  // The throttle stands before the state check, so an approach during a greeting is dropped and
  // still starts the interval. With the defaults a greeting takes 0.3 + 2 + 0.5 + 0.4 = 3.2
  // seconds, well within the interval of 10.
  Engine::Watch(model,
                [this] { return reactionTarget && parameter.IsInsideApproachReactionDetectionRange(reactionTarget->LocalPosition()); })
      .Where([](bool isNear) { return isNear; })
      .ThrottleFirst(parameter.reactionIntervalTime)
      .Where([this] { return nowActionState != ActionState::Reaction; })
      .Subscribe([this] { StartReaction().AddTo(reaction); })
      .AddTo(disposable);
}

// Both points are taken as directions from the world's origin, on the ground. He is in the way if
// he is nearer and less than about 18 degrees aside: for a place at (0, 10), standing at (1, 5)
// gives a cosine of 0.98 and counts, (3, 5) gives 0.86 and does not.
bool TownResident::StandsBefore(vec3 place) const {
  const Ref<Mannequin::Mannequin> model = Model();
  if (!model) return false;
  const vec2 own(model->Transform()->Position().x, model->Transform()->Position().z), other(place.x, place.z);
  constexpr float widthOfView = 0.95f;  // the cosine of half of it
  return glm::length(own) < glm::length(other) && glm::dot(Engine::Normalized(own), Engine::Normalized(other)) > widthOfView;
}

void TownResident::Show(bool isShown) const {
  if (const Ref<Mannequin::Mannequin> model = Model()) {
    model->ChangeAlpha(isShown ? 1 : 0, 0.3f);
    model->SetShadowEnable(isShown);
  }
}

// --- By himself ---

// Once the hero is in town, he keeps the pose that he has.
void TownResident::ChangeWaitMotion() {
  if (reactionTarget) return;
  nowActionState = ActionState::Wait;
  const TownResidentParameter::Behaviour& behaviour = parameter.behaviour;
  if (behaviour.useWaitMotionTypes.empty()) return Model()->SetIdleIndex(Mannequin::MannequinIdle::BareHand);
  std::vector<EmoitonType> others = behaviour.useWaitMotionTypes;
  // The motion now playing is taken out, so none comes twice running. With a single entry the
  // second call finds nothing left, sets no timer, and he stays with that motion.
  std::erase(others, nowPlayingWaitMotion);
  if (others.empty()) return;
  nowPlayingWaitMotion = others[static_cast<std::size_t>(Engine::Random::Range(0, static_cast<int>(others.size())))];
  Model()->ExecuteEmotion(nowPlayingWaitMotion);
  Engine::Timer(Seconds(Engine::Random::Range(behaviour.minWaitMotionChangeIntervalTime, behaviour.maxWaitMotionChangeIntervalTime)))
      .TakeUntilDestroyed(Model())
      .Subscribe([this] { ChangeWaitMotion(); })
      .AddTo(motionChange);
}

void TownResident::ChangeMoveStatus() {
  nowActionState = ActionState::Move;
  PauseMove(false);
  (*parameter.behaviour.movePath)
      ->Tween()
      .Completed()
      .Subscribe([this] {
        PauseMove(true);
        // Set here because ChangeWaitMotion returns early once there is a target. Left at Move,
        // the next greeting would end by starting the finished walk again.
        nowActionState = ActionState::Wait;
        ChangeWaitMotion();
      })
      .AddTo(motionChange);
}

// The tween moves the place and the model only treads on the spot, so both have to start and stop
// together. Call it only with a movePath, which is dereferenced unchecked.
void TownResident::PauseMove(bool isPause) const {
  const Engine::Tween& walk = (*parameter.behaviour.movePath)->Tween();
  isPause ? Model()->EndLoop() : Model()->ExecuteEmotion(EmoitonType::Walk);
  isPause ? walk.Pause() : walk.Play();
}

// --- Greeting ---

Routine TownResident::StartReaction() {
  const ActionState before = std::exchange(nowActionState, ActionState::Reaction);
  if (before == ActionState::Move) PauseMove(true);
  isEnableLookAtTarget = true;
  co_await Engine::Wait{300ms};
  Model()->ExecuteEmotion(EmoitonType::WaveHand);
  co_await Engine::Wait{parameter.approachReaction.appealTime};
  Model()->EndLoop();
  // Off before he turns back, or LookAtTarget would pull against the rotation in every frame. Zero
  // local rotation is the way the place faces.
  isEnableLookAtTarget = false;
  co_await Engine::Wait{500ms};
  co_await RotateLocalTo(Model()->Transform(), vec3(0), 400ms);
  nowActionState = before;
  if (before == ActionState::Move) PauseMove(false);
}

void TownResident::LookAtTarget() const {
  constexpr float lookAtSpeed = 2.5f;
  const Ref<Engine::Transform> body = Model()->Transform();
  if (!reactionTarget) return;
  // Without the height he turns about the upright axis only and does not tilt towards a higher or
  // lower target.
  const quat wanted = Engine::LookRotation((reactionTarget->Position() - body->Position()) * vec3(1, 0, 1));
  // Each frame covers a share of the angle that is left, about 0.04 at 60 frames a second, so the
  // turn slows as it nears its end.
  body->SetRotation(Engine::Slerp(body->Rotation(), wanted, lookAtSpeed * TimeManagements::DeltaTime::Unscaled()));
}

}  // namespace Radez::QV::Home
