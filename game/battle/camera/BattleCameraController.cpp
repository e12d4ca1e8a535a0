/*
 * Works out in each late frame where the battle camera should stand and how it should turn, and
 * writes that into the settings of the Cameraman beside it, which does the moving. Messages from
 * the battle, the hero, the enemies and the map mostly change what is watched; OnLateFrame then
 * derives lead, distance and yaw from it. The hero's attacks and the enemies' skills share one
 * list for the distance, where cachedTarget marks the hero's own entry. Scripted moves go through
 * InvokeSequence, which switches the work per frame off, as it would overwrite them.
 */
#include "game/battle/camera/BattleCameraController.h"

#include "engine/core/Clock.h"
#include "engine/maths/Vectors.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/animation/AnimationName.h"
#include "game/battle/camera/BattleCameraControllerAdjuster.h"
#include "game/battle/effects/BattleCameraEffects.h"
#include "game/battle/motion/ActorLocomotion.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/Environment.h"
#include "game/world/maps/MapMessages.h"
#include "game/world/targeting/Targeter.h"

namespace Radez::QV::Battle {
namespace {

using CameraRules = Adjusters::BattleCameraControllerAdjuster;

// The battle's shared tuning, to be asked for only once it is loaded. ApplyProperties alters it in
// place, so the next late frame already reads the new values.
CameraRules& Rules() { return *BattleAdjusters::Instance()->BattleCameraControllerAdjuster; }

// No target gives an empty place, which clears whatever it is assigned to.
Ref<Engine::Transform> PlaceOf(const Ref<Targeting::ITargetable>& target) { return target ? target->Transform() : nullptr; }

}  // namespace

REGISTER(BattleCameraController)
REGISTER(Adjusters::BattleCameraControllerAdjuster)

// --- What it hears ---

void BattleCameraController::OnCreated() {
  namespace Told = Events::Battle;
  cameraman = GetComponent<InputSystems::Cameraman>();
  effects = GetComponent<BattleCameraEffects>();
  // OnLateFrame reads Rules(), so it must not run until the tuning below has arrived.
  SetEnabled(false);
  BattleAdjusters::WhenLoaded()
      .Subscribe([this](const Ref<BattleAdjusters>& tuning) {
        SetEnabled(true);
        // What WantedDistance and WantedYaw fall back to when there is nothing to watch or
        // tracking is off.
        initialCameramanDistance = tuning->CameramanAdjusters->Distance();
        initialCameramanPivotYaw = tuning->CameramanAdjusters->PivotYaw();
        effects->Setup(MainCamera());
      })
      .AddTo(this);

  Broker& scene = Postman::SceneBroker();
  scene.Receive<Told::PlayableCharacterSpawned>()
      .Subscribe([this](const auto& spawned) { ReceivePlayableActorEvent(spawned.Actor()); })
      .AddTo(this);
  scene.Receive<Told::CharacterSpawned>()
      .Where([](const auto& spawned) { return spawned.Actor()->IsEnemy(); })
      .Subscribe([this](const auto& spawned) { ReceiveEnemyEvent(spawned.Actor()); })
      .AddTo(this);
  // The map stands before the tuning does.
  scene.Receive<Told::SetCameramanProperty>()
      .Where([this](const auto& order) { return order.Tag().empty() || order.Tag() == Host()->Tag(); })
      .SelectMany(
          [](const auto& order) { return BattleAdjusters::WhenLoaded().Select([properties = order.Properties()] { return properties; }); })
      .Subscribe([this](const Told::CameramanProperties& properties) { ApplyProperties(properties); })
      .AddTo(this);
  scene.Receive<Events::Maps::MapTriggerLookAt>()
      .SelectMany([](const auto& order) {
        // The last enemy already present is taken at once, and each later one replaces it. With
        // none present, the empty start value is dropped by NotNull.
        const auto& present = order.SpawnedEnemies();
        return order.WillSpawnAsObservable().StartWith(present.empty() ? nullptr : present.back());
      })
      .NotNull()
      .Subscribe([this](const Ref<Actor>& enemy) { lookAtTarget = enemy->Transform(); })
      .AddTo(this);
  // This subscription is over once the finish phase begins, so a late end of the blackout no
  // longer reaches the effects. The hero's own EndActiveSkill follows the same rule.
  scene.Receive<Told::EndBlackOut>()
      .TakeUntil(scene.Receive<Told::StartBattleFinishPhaseA>())
      .Subscribe([this] { effects->InvokeEndBlackOut(); })
      .AddTo(this);
  Told::ShakeCamera::Receive(shakeRotate, MainCamera()->Transform()).AddTo(this);
}

void BattleCameraController::ReceivePlayableActorEvent(const Ref<Actor>& player) {
  namespace Told = Events::Battle;
  Broker& scene = Postman::SceneBroker();
  followedHero = player;
  // Other actors send this too, so it is filtered by the hero; the rig then takes up his position
  // at once instead of gliding there.
  scene.Receive<Told::StartAllyPositionSetter>()
      .Where([player](const auto& start) { return start.Actor() == player; })
      .Subscribe([this] { cameraman->UpdateTrackPositionImmediate(); })
      .AddTo(this);
  // Judged anew at each change of animation, so the target enters the distance list with an attack
  // and leaves it with the next animation that is none.
  player->Receive<ActorControllers::ChangeAnimation>()
      .Subscribe([this, player](const auto& change) { FollowAttack(player, IsAttack(change.NextAnimation())); })
      .AddTo(this);
  // An aim without a target empties this, and the yaw returns to its initial value unless the map
  // points someone out.
  player->Receive<Told::Targeted>().Subscribe([this](const auto& aim) { yawAttentionObject = PlaceOf(aim.CurrentTarget()); }).AddTo(this);

  player->Receive<Told::StartActiveSkill>().Subscribe([this] { effects->InvokeStartBlackOut(); }).AddTo(this);
  player->Receive<Told::EndActiveSkill>()
      .TakeUntil(scene.Receive<Told::StartBattleFinishPhaseA>())
      .Subscribe([this] { effects->InvokeEndBlackOut(); })
      .AddTo(this);
  player->Receive<Told::FeverNotifier>()
      .Subscribe([this](const auto& fever) {
        // A notice that is not a start ends the effect only if it reports no fever at all;
        // otherwise the effect stays on.
        if (fever.IsStarted())
          effects->InvokeStartFeverMode();
        else if (!fever.OnFeverAny())
          effects->InvokeEndFeverMode();
      })
      .AddTo(this);
}

// Keeps the hero's target in the distance list while he attacks. The former target goes first, as
// he may have changed his aim. Then the present one is taken out before it is put back, so it
// never stands there twice. Without a target the list merely loses the former one.
void BattleCameraController::FollowAttack(const Ref<Actor>& player, bool isAttacking) {
  std::erase(dollyAttentionObjects, cachedTarget);
  cachedTarget = PlaceOf(player->CurrentTarget());
  if (!cachedTarget) return;
  const bool wasWatched = std::erase(dollyAttentionObjects, cachedTarget) > 0;
  if (isAttacking)
    dollyAttentionObjects.push_back(cachedTarget);
  else if (wasWatched)
    cachedTarget = {};
}

// Who aims a skill at the player must be seen, or it could not be dodged.
void BattleCameraController::ReceiveEnemyEvent(const Ref<Actor>& enemy) {
  // Ends with whichever goes first, this controller or the enemy, since the handler uses both.
  enemy->Receive<Events::ActorControllers::State::ActorStateChanged>()
      .TakeUntilDestroyed(this)
      .Subscribe([this, enemy](const auto& change) {
        const Ref<Actor>& player = Environment::Instance().Player().Value();
        // The aim is read at the change of state and not followed afterwards.
        const bool aimsAtPlayer =
            player && enemy->Targeter() && enemy->Targeter()->IsTargeting(Ref<Engine::Transform>(player->Transform()));
        const Ref<Engine::Transform> place = enemy->Transform();
        if (change.Current() != Actor::TransitionEventType::ActiveSkill) {
          // Leaving the skill takes the enemy off the list, except for cachedTarget, whose entry
          // is FollowAttack's to remove.
          if (place != cachedTarget) std::erase(dollyAttentionObjects, place);
        } else if (aimsAtPlayer && std::ranges::find(dollyAttentionObjects, place) == dollyAttentionObjects.end()) {
          // The search before this keeps him from being listed twice when the hero's attack has
          // already put him there.
          dollyAttentionObjects.push_back(place);
        }
      })
      .AddTo(enemy);
}

// Takes over only the values that the order carries. An absent one leaves its setting as it was.
void BattleCameraController::ApplyProperties(const Events::Battle::CameramanProperties& properties) {
  using Rig = Adjusters::CameramanAdjusters;
  const auto apply = [](const auto& value, auto& settings, auto setter) {
    if (value) (settings.*setter)(*value);
  };
  // Kept here as well as in the rig: OnLateFrame sets distance and yaw anew each frame and would
  // replace a value given to the rig alone with the former initial one.
  initialCameramanDistance = properties.Distance.value_or(initialCameramanDistance);
  initialCameramanPivotYaw = properties.PivotYaw.value_or(initialCameramanPivotYaw);

  CameraRules& rules = Rules();
  apply(properties.YawLimit, rules, &CameraRules::SetYawLimit);
  apply(properties.IsYawTrackingEnabled, rules, &CameraRules::SetYawTrackingEnabled);
  apply(properties.IsDollyTrackingEnabled, rules, &CameraRules::SetDollyTrackingEnabled);
  apply(properties.MinDollyDistance, rules, &CameraRules::SetMinDollyDistance);
  apply(properties.MaxDollyDistance, rules, &CameraRules::SetMaxDollyDistance);

  Rig& rig = *cameraman->Adjusters();
  apply(properties.Distance, rig, &Rig::SetDistance);
  apply(properties.PivotPitch, rig, &Rig::SetPivotPitch);
  apply(properties.PivotYaw, rig, &Rig::SetPivotYaw);
  apply(properties.AddRigPitch, rig, &Rig::SetAddRigPitch);
  apply(properties.AddRigYaw, rig, &Rig::SetAddRigYaw);
  apply(properties.TrackingSmoothTime, rig, &Rig::SetTrackingSmoothTime);
  apply(properties.LookAtSmoothTime, rig, &Rig::SetLookAtSmoothTime);
  apply(properties.DistanceSmoothTime, rig, &Rig::SetDistanceSmoothTime);
  apply(properties.PivotRotationSmoothTime, rig, &Rig::SetPivotRotationSmoothTime);
  // Comes last, when all the new settings stand in the rig.
  cameraman->UpdateImmediate(properties.UpdateFlag);
}

// --- Where it wants to be ---

void BattleCameraController::OnLateFrame() {
  // Without a track there is nothing to measure from; WantedDistance and WantedYaw both read its
  // position.
  if (!cameraman->Track()) return;
  const CameraRules& rules = Rules();
  // leadVelocity carries the speed over from frame to frame, which SmoothDamp needs to speed up
  // and slow down without a jerk.
  cameraman->SetLead(Engine::SmoothDamp(cameraman->Lead(), WantedLead(), leadVelocity, rules.LeadSmoothTime(),
                                        std::numeric_limits<float>::infinity(), Engine::Clock::FrameTime()));
  // Distance and yaw are handed over as plain goals, since the rig has smoothing times of its own
  // for both.
  cameraman->Adjusters()->SetDistance(WantedDistance());
  cameraman->Adjusters()->SetPivotYaw(WantedYaw());
}

// Towards whom the hero fights, and ahead of his run: what matters is seldom where he stands.
vec3 BattleCameraController::WantedLead() const {
  // The lead is an offset reckoned from the hero, so there is none once he is dead or the rig
  // tracks something else.
  if (!followedHero || !followedHero->IsAlive() || cameraman->Track() != followedHero->Transform()) return vec3(0);
  const CameraRules& rules = Rules();
  // Only the direction of the motion counts, so a dash leads no farther than a walk. The target
  // adds a share of its distance: with LeadToTarget at 0.2, one 10 away adds 2.
  vec3 lead = Engine::Normalized(followedHero->ActorLocomotion()->LastMotion()) * rules.LeadOfRun();
  if (yawAttentionObject) lead += (yawAttentionObject->Position() - followedHero->Transform()->Position()) * rules.LeadToTarget();
  // Height is dropped before the length is limited, so a jump or a higher target neither lifts the
  // picture nor uses up the limit.
  return Engine::ClampLength(lead * vec3(1, 0, 1), rules.LeadLimit());
}

// The hero stays in the middle, so the picture must be twice as wide as the farthest is away from him.
float BattleCameraController::WantedDistance() {
  const CameraRules& rules = Rules();
  if (!rules.IsDollyTrackingEnabled() || dollyAttentionObjects.empty()) return initialCameramanDistance;
  // Enemies may be destroyed while listed, and their empty places must go before positions are
  // read. If none is left, farthest stays 0 and the margin alone decides in this frame.
  std::erase_if(dollyAttentionObjects, [](const Ref<Engine::Transform>& place) { return !place; });
  float farthest = 0;
  for (const Ref<Engine::Transform>& place : dollyAttentionObjects)
    farthest = std::max(farthest, glm::distance(place->Position(), cameraman->Track()->Position()));
  // The aspect turns the needed width into a height, as the angle below is used as the vertical
  // one. With the farthest 5 away, a margin of 2 and an aspect of 2, this is (10 + 2) / 2 = 6.
  const float height = (2 * farthest + rules.DollyDistanceMargin()) / MainCamera()->Aspect();
  // Half the height over the tangent of half the angle: a height of 6 seen at 90 degrees gives 3 /
  // 1 = 3, which the limits may still raise or lower.
  const float distance = height * 0.5f / std::tan(glm::radians(MainCamera()->SeenAngle() * 0.5f));
  return std::clamp(distance, rules.MinDollyDistance(), rules.MaxDollyDistance());
}

float BattleCameraController::WantedYaw() const {
  const CameraRules& rules = Rules();
  const Ref<Engine::Transform>& attention = lookAtTarget ? lookAtTarget : yawAttentionObject;
  if (!rules.IsYawTrackingEnabled() || !attention) return initialCameramanPivotYaw;
  const vec3 hero = cameraman->Track()->Position(), other = attention->Position(), eye = MainCamera()->Transform()->Position();
  // A camera that cannot turn round looks along the same line from its other end.
  const bool isBehind = rules.YawLimit() < CameraRules::NoYawLimit && glm::distance(hero, eye) > glm::distance(other, eye);
  // With a centre of 0 and a limit of 30, a heading of 170 would be cut to 30, far off the line
  // between the two. Its opposite, -10, lies on that line and within the limit.
  const float yaw = Engine::ToEuler(Engine::LookRotation(Engine::Normalized(isBehind ? hero - other : other - hero))).y;
  return YawWithinMap(yaw);
}

// The centre is the initial yaw, which a map may have replaced. Needs the tuning to be loaded.
float BattleCameraController::YawWithinMap(float wanted) const { return LimitYaw(wanted, initialCameramanPivotYaw, Rules().YawLimit()); }

// Limits the difference and not the angle, so it works across the step from 360 to 0: centre 350
// and wanted 20 differ by 30, a limit of 15 cuts that to 15, and the result is 365. It is not
// brought back below 360. A limit of 180 cuts nothing.
float BattleCameraController::LimitYaw(float wanted, float centre, float limit) {
  return centre + std::clamp(Engine::DeltaAngle(centre, wanted), -limit, limit);
}

// --- Sequences ---

Engine::Tween BattleCameraController::DollyTo(float distance, Seconds duration) const {
  // Holds the rig and not this controller. Play it through InvokeSequence, or OnLateFrame goes on
  // setting a distance of its own.
  return Engine::Animate([rig = cameraman] { return rig->Adjusters()->Distance(); },
                         [rig = cameraman](float value) { rig->UpdateOffsetDistanceImmediate(value); }, distance, duration)
      .BoundTo(cameraman);
}

Engine::Tween BattleCameraController::TurnTo(float pitch, float yaw, Seconds duration) const {
  const auto turn = [rig = cameraman, end = vec2(pitch, yaw), from = std::optional<vec2>()](float part) mutable {
    Adjusters::CameramanAdjusters& view = *rig->Adjusters();
    // Read at the first step and not when the tween is made, so within a sequence it starts from
    // where the step before left the rig.
    if (!from) from = vec2(view.PivotPitch(), view.PivotYaw());
    view.SetPivotPitch(Engine::Lerp(from->x, end.x, part));
    // From 350 to 10 the difference is 20, so half-way stands at 360 and not at 180.
    view.SetPivotYaw(from->y + Engine::DeltaAngle(from->y, end.y) * part);
    rig->UpdatePivotDirectionImmediate();
  };
  return Engine::Animate([] { return 0.0f; }, turn, 1.0f, duration).BoundTo(cameraman);
}

Engine::Tween BattleCameraController::InvokeSequence(const Engine::Tween& sequence, bool resumeControll) {
  // Must come before the track is read: the end of the earlier sequence may give the rig its track
  // back, and until then it has none.
  otherSequence.Complete();
  const Ref<Engine::Transform> track = cameraman->Track();
  // The track is captured, because switching off empties it in the rig.
  const auto control = [this, track](bool isOn) {
    SetEnabled(isOn);
    cameraman->SetEnabled(isOn);
    cameraman->SetTrack(isOn ? track : nullptr);
  };
  control(false);
  // The same switch ends the sequence. Without resumption it leaves controller and rig off and the
  // track empty.
  return otherSequence =
             Engine::NewSequence().Append(sequence).OnComplete([control, resumeControll] { control(resumeControll); }).BoundTo(this);
}

}  // namespace Radez::QV::Battle
