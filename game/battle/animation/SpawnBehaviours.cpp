/*
 * Rents colliders, effects and projectiles from their pools when a clip's events ask for them,
 * arms those that deal hits, and sees that they go back. Swing moves a collider or an effect
 * between two placements in its actor's time; Flight drives a projectile along a straight line in
 * the time of all actors. Both are components that stay on the pooled object, so a start has to
 * set their state afresh, and an end has to drop the listeners before the object is returned.
 * Arming comes before the movement starts.
 */
#include "game/battle/animation/SpawnBehaviours.h"

#include "engine/core/NameId.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/maths/Vectors.h"
#include "engine/physics/Collider.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/actors/PoolManager.h"
#include "game/battle/animation/AnimationEventBridge.h"
#include "game/battle/animation/AnimationName.h"
#include "game/battle/skills/SkillHolder.h"
#include "game/battle/status/ActorStatus.h"
#include "game/foundation/objects/Layers.h"

namespace Radez::QV::Animations::Behaviours {

REGISTER(SpawnCollider)
REGISTER(SpawnPooledEffect)
REGISTER(SpawnProjectile)

namespace {

using ExtensionMethods::RequireComponent;
using ObjectPooling::PoolManager;

Ref<SceneObject> OrBuiltIn(const Ref<SceneObject>& original, std::string_view path) {
  return original ? original : Engine::BuiltIn::Load<SceneObject>(path);
}

// A motion is played again and again: what it lacks is told once.
void ReportMissing(const Actor& actor, std::string_view what) {
  struct Reports : std::set<std::string> {};
  const std::string report =
      Engine::Format("The motion {0} of {1} has no {2}", ToStateName(actor.CurrentAnimation()), actor.Status()->Name(), what);
  if (Engine::Single<Reports>().insert(report).second) Engine::Log::Warn("{0}", report);
}

// Makes the collider deal that hit of what the actor is doing. Without a row for it the blow is harmless.
Battle::HitDataPtr Arm(const Ref<Engine::Collider>& collider, const Ref<Actor>& actor, std::int32_t hitOrder) {
  collider->SetTrigger(true);
  const Ref<Battle::SkillHolder> skills = Battle::SkillHolder::Instance();
  // Null without a holder as well as without a row. SpawnProjectile passes that on, and such a
  // shot flies through actors and ends at a wall or with its time.
  Battle::HitDataPtr hitData = skills ? skills->GetHitData(actor, hitOrder) : nullptr;
  if (hitData)
    ActorControllers::Hit::Subscribe(collider, hitData, actor, hitOrder);
  else
    ReportMissing(*actor, Engine::Format("row for its hit {0}", hitOrder));
  return hitData;
}

// On a rented collider or effect: takes it from one placement to another in its actor's time, and then back to its pool.
class Swing : public Engine::Component {
public:
  struct Course {
    ColliderTransformableParameter From, To;
    float Duration = 0;
    bool Scales = false;
    bool Rides = false;  // on its spawn point
  };

  template <class Pooled>
  static void Begin(const Ref<Pooled>& rented, AnimationEventBridge& bridge, const SwingParameter& parameter, const Course& course) {
    Swing& swing = *RequireComponent<Swing>(rented->Host());
    swing.giveBack = [rented] { rented->ReturnToPool(); };
    swing.Start(bridge, parameter, course);
  }

  void OnFrame() override {
    if (!isRunning) return;
    // One whose actor has gone must not hang in the air for ever.
    if (!actor || !actor->IsActiveAndEnabled()) return Finish();
    elapsed += actor->DeltaTime();
    // The frame that reaches Duration gives the object back without placing it there.
    if (elapsed >= course.Duration) return Finish();
    Place(Engine::Evaluate(parameter.Easing, elapsed, course.Duration));
  }

  void OnDestroyed() override { interruption.Clear(); }

private:
  void Start(AnimationEventBridge& bridge, const SwingParameter& itsParameter, const Course& itsCourse) {
    actor = bridge.Actor();
    parameter = itsParameter;
    // A copy, since the mirrored rotation and the flattened offsets below are for this run only
    // and must not reach the clip's own data.
    course = itsCourse;
    baseRotation = actor->Transform()->Euler();
    elapsed = 0;
    isRunning = true;
    // Only the end is mirrored: 0 to 90 becomes 0 to -90.
    if (!parameter.IsClockwise) course.To.Rotation = -course.To.Rotation;
    // At a target only the height counts.
    if (parameter.SpawnPoint == SpawnPoint::Target && actor->CurrentTarget())
      for (vec3* offset : {&course.From.Offset, &course.To.Offset}) *offset *= Engine::Axis::Up;

    const Ref<Engine::Transform> origin = bridge.GetSpawnPoint(parameter.SpawnPoint, Engine::NameId(parameter.Locator));
    if (course.Rides) Transform()->SetParent(origin, false);
    // Set after the parent, so the pose holds in the world whatever the new parent did to it.
    Transform()->Set(origin->Position(), origin->Rotation());
    // Placed now and not with the first frame, or it could show where its last run left it.
    Place(0);
    if (!parameter.HasUnstoppable) actor->Receive<ActorControllers::ChangeAnimation>().Subscribe([this] { Finish(); }).AddTo(interruption);
  }

  void Place(float rate) {
    if (!course.Rides) {
      if (parameter.IsSyncPosition) Transform()->SetPosition(actor->Transform()->Position());
      // From -60 to 60 at a rate of 0.25 adds -30 degrees, to the yaw in a traversal and else to
      // the pitch.
      vec3 rotation = parameter.IsSyncRotation ? actor->Transform()->Euler() : baseRotation;
      (parameter.IsTraversal ? rotation.y : rotation.x) += Engine::Lerp(course.From.Rotation, course.To.Rotation, rate);
      Transform()->SetEuler(rotation);
    }
    if (Transform()->ChildCount() == 0) return;
    // The root turns and its first child hangs at the offset, so a turning root swings the child
    // along an arc.
    Engine::Transform& carried = *Transform()->Children().front();
    carried.SetLocalPosition(Engine::Lerp(course.From.Offset, course.To.Offset, rate));
    if (course.Scales) carried.SetLocalScale(Engine::Lerp(course.From.Scale, course.To.Scale, rate));
  }

  void Finish() {
    isRunning = false;
    // The listener and the parent go first: once back in the pool the object may be rented by
    // somebody else, whom an old listener would cut short.
    interruption.Clear();
    if (course.Rides) Transform()->SetParent({}, false);
    giveBack();
  }

  Ref<Actor> actor;
  SwingParameter parameter;
  Course course;
  vec3 baseRotation{0};
  float elapsed = 0;
  bool isRunning = false;
  std::function<void()> giveBack;
  SubscriptionSlot interruption;
};

// On a rented projectile: paces it along its line in the time of all actors, until its time is up or it meets something.
class Flight : public Engine::Component {
public:
  void Begin(const Ref<Actor>& itsShooter, const SpawnProjectile& shot, vec3 itsDirection, Battle::HitDataPtr hitData) {
    shooter = itsShooter;
    projectile = GetComponent<Battle::PoolableProjectile>();
    direction = itsDirection;
    easing = shot.Parameter.Easing;
    range = shot.Parameter.Range;
    duration = shot.Duration;
    elapsed = done = 0;

    // After the hit's own subscription, so that the blow is dealt before the projectile goes.
    if (hitData && !shot.Parameter.IsPenetratable)
      WhenTriggerEnter()
          .Where([this, hitData](const Ref<Engine::Collider>& other) { return IsVictim(*other, *hitData); })
          .Subscribe([this] { Land(); })
          .AddTo(contacts);

    // The box is as large as the blow is generous. Walls are felt by something much smaller.
    detector = PoolManager::Colliders().Rent(Engine::BuiltIn::Load<SceneObject>(SpawnProjectile::DetectorTemplate));
    detector->Transform()->SetParent(Transform(), false);
    ExtensionMethods::ResetLocal(detector->Transform());
    detector->WhenTriggerEnter().Where(IsObstacle).Subscribe([this] { Land(); }).AddTo(contacts);
  }

  void OnFrame() override {
    if (!detector) return;
    const float seconds = TimeManagements::VirtualTimeScaleSchedulers::Actors().DeltaTime();
    // Asked before the time is added, so the frame that passes duration still moves to the full
    // range and the next one lands.
    if (elapsed >= duration || !shooter) return Land();
    // Time may stand still, and the speed below divides by it.
    if (seconds <= 0) return;
    elapsed += seconds;
    const float share = Engine::Evaluate(easing, std::min(elapsed, duration), duration);
    // With a range of 10, a share that goes from 0.2 to 0.25 in 0.02 seconds gives 10 * 0.05 /
    // 0.02 = 25. The absolute value keeps the shot moving forward where an easing runs back.
    projectile->ProjectileLocomotion()->SetSpeed(range * std::abs(share - std::exchange(done, share)) / seconds);
    projectile->ProjectileLocomotion()->Move(direction);
  }

  void OnDestroyed() override { contacts.Clear(); }

private:
  bool IsVictim(const Engine::Collider& other, const Battle::HitData& hitData) const {
    const Ref<Actor> touched = other.GetComponent<Actor>();
    return touched && touched->IsSetUp() && ActorControllers::Hit::IsTarget(hitData, shooter, touched);
  }

  // Shots fly over fences.
  static bool IsObstacle(const Ref<Engine::Collider>& other) {
    constexpr std::uint32_t solid =
        Layers::Mask(Layers::MapGround, Layers::MapCliff, Layers::MapBorder, Layers::Gimmick, Layers::GimmickWalkable);
    return !other->IsTrigger() && (solid >> other->Host()->Layer() & 1) != 0;
  }

  void Land() {
    // First of all, so that a wall and a victim met together cannot land it twice; the second time
    // there would be no detector.
    contacts.Clear();
    detector->Transform()->SetParent({}, false);
    std::exchange(detector, {})->ReturnToPool();
    projectile->ReturnToPool();
  }

  Ref<Actor> shooter;
  Ref<Battle::PoolableProjectile> projectile;
  Ref<Battle::PoolableCollider> detector;  // while it flies
  vec3 direction{0};
  Engine::Ease easing{};
  float range = 0, duration = 0, elapsed = 0, done = 0;
  Subscriptions contacts;
};

// Degrees up to the middle of the target, or down to it; 0 on the shooter's own level.
float ElevationOfTarget(const Actor& shooter) {
  constexpr float sameLevel = 0.05f;
  const Ref<Targeting::ITargetable> target = shooter.CurrentTarget();
  if (!target) return 0;
  const vec3 from = shooter.Transform()->Position(), feet = target->Transform()->Position();
  const float middle = feet.y + target->ColliderSize().y / 2;
  // A shooter at height 1 aims level at a target whose feet are at 0.5 and whose middle is at 1.5.
  if (std::abs(feet.y - from.y) < sameLevel || (feet.y < from.y && from.y < middle)) return 0;
  const vec3 way = vec3(feet.x, middle, feet.z) - from;
  const float angle = Engine::Angle(way, vec3(way.x, Engine::Normalized(from).y, way.z));
  return from.y > middle ? -angle : angle;
}

}  // namespace

void SpawnCollider::Execute(AnimationEventBridge& bridge) const {
  // The actor may have left the attack by the time the event comes; a flinch must not strike.
  if (!IsAttack(bridge.Actor()->CurrentAnimation())) return;
  const Ref<Battle::PoolableCollider> pivot = PoolManager::Colliders().Rent(OrBuiltIn(Parameter.Collider, BoxTemplate));
  Arm(pivot->GetComponentInChildren<Engine::Collider>(), bridge.Actor(), Parameter.HitOrder);
  Swing::Begin(pivot, bridge, Parameter, {.From = From, .To = To, .Duration = Duration, .Scales = true});
}

void SpawnPooledEffect::Execute(AnimationEventBridge& bridge) const {
  const Ref<ObjectPooling::PoolableEffect> effect = PoolManager::Effects().Rent(Parameter.Effect);
  if (!effect) return ReportMissing(*bridge.Actor(), "template for an effect");
  effect->Transform()->SetLocalScale(Parameter.EffectSize);
  effect->ObserveTimeScale(bridge.Actor()->TimeScale());
  // Offsets are meant in the world, whatever the size.
  const vec3 size = glm::max(glm::abs(Parameter.EffectSize), vec3(1e-4f));
  // At a size of 2 an offset of 3 becomes 1.5 here and 3 again in the world. The floor of 0.0001
  // keeps a size of 0 from dividing by zero.
  Swing::Begin(effect, bridge, Parameter,
               {.From = {.Offset = From.Offset / size, .Rotation = From.Rotation},
                .To = {.Offset = To.Offset / size, .Rotation = To.Rotation},
                .Duration = Duration,
                .Rides = Parameter.SetParent});
}

void SpawnProjectile::Execute(AnimationEventBridge& bridge) const {
  const Ref<Actor>& actor = bridge.Actor();
  if (!IsAttack(actor->CurrentAnimation())) return;
  const Ref<Battle::PoolableProjectile> projectile = PoolManager::Projectiles().Rent(OrBuiltIn(Parameter.Effect, BareTemplate));
  projectile->ObserveTimeScale(actor->TimeScale());
  // The locomotion needs the clock by which Flight works out the speed; on the shooter's own, the
  // distance would not come to the range.
  projectile->ProjectileLocomotion()->Setup(TimeManagements::TimeScales::Actors());

  const Ref<Engine::BoxCollider> box = RequireComponent<Engine::BoxCollider>(projectile->Host());
  projectile->Transform()->SetLocalScale(Parameter.EffectSize);
  // The box is scaled with its host: for a ColliderScale of 1 at a size of 0.5 it is 2, and 1 in
  // the world.
  box->SetSize(Parameter.ColliderScale / glm::max(glm::abs(Parameter.EffectSize), vec3(1e-4f)));
  projectile->Host()->SetLayer(Layers::Attack);
  Battle::HitDataPtr hitData = Arm(box, actor, Parameter.HitOrder);

  const quat facing = actor->Transform()->Rotation();
  const vec3 muzzle = bridge.GetSpawnPoint(Parameter.SpawnPoint, Engine::NameId(Parameter.Locator))->Position() + facing * Parameter.Offset;
  // Read from the right: the shot is tilted to the target, then turned by its own angles, then by
  // the shooter's facing. The elevation counts upwards and is negated for the pitch.
  const quat aim =
      facing * Engine::FromEuler(Parameter.XRotation, Parameter.YRotation, 0) * Engine::FromEuler(-ElevationOfTarget(*actor), 0, 0);
  projectile->Transform()->Set(muzzle, aim);
  // The direction is fixed here. A target that moves later is not followed.
  RequireComponent<Flight>(projectile->Host())->Begin(actor, *this, aim * Engine::Axis::Forward, std::move(hitData));
}

}  // namespace Radez::QV::Animations::Behaviours
