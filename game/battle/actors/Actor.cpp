/*
 * Ties the parts of one battle character together. OnCreated gathers the components beside it,
 * hands them the actor or its time scale and subscribes to the scene's battle messages. Decisions
 * that hold for every copy go out through View() as remote calls, which the functions at the top
 * carry out on each client, while state changes travel as messages over the actor's own broker.
 * Status and skill are read through their controllers, so those getters need OnCreated to have
 * run.
 */
#include "game/battle/actors/Actor.h"

#include "engine/core/Clock.h"
#include "engine/navigation/NavAgent.h"
#include "engine/navigation/NavObstacle.h"
#include "engine/physics/Collider.h"
#include "game/battle/actors/ActorCalls.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/ActorStateMachine.h"
#include "game/battle/actors/ActorSynchronizer.h"
#include "game/battle/actors/HitReceiver.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/motion/ActorLocomotion.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorStatus.h"
#include "game/battle/status/ActorStatusController.h"
#include "game/foundation/objects/Layers.h"
#include "game/ui/media/UiSounds.h"
#include "game/world/maps/MapMessages.h"
#include "game/world/targeting/Targeter.h"

namespace Radez::QV {

using Engine::RpcTarget;

REGISTER(Actor)

namespace {

// --- What the owner decides, on every copy ---

void ChangeMemberRPC(Actor& actor, std::uint8_t memberIndex) {
  // A copy that knows no party for this actor, or whose party lacks the index, ignores the call.
  const Battle::PartyPtr party = Battle::Environment::Instance().PartyOf(&actor);
  if (party && party->HasIndex(memberIndex)) party->ChangeMember(&actor, memberIndex);
}

void KnockoutInstantlyRPC(Actor& actor) {
  // The call may arrive while this copy has no state machine; it is then dropped, as in ReviveRPC.
  if (actor.IsSetUp()) actor.StatusController()->KnockoutInstantly();
}

void ReviveRPC(Actor& actor) {
  if (!actor.IsSetUp()) return;
  actor.StatusController()->Revive();
  actor.SkillController()->Revive();
}

void ExitRPC(Actor& actor) { actor.PublishExit(true); }

}  // namespace

// These names are also the strings given to View()->Call further down, so a function and its
// string have to be renamed together.
ACTOR_ANSWERS(Owner, ChangeMemberRPC, KnockoutInstantlyRPC, ReviveRPC, ExitRPC)

Actor::Actor() = default;
// Defined here, where ActorStateMachine.h is included, because unique_ptr needs the complete type
// to delete it.
Actor::~Actor() = default;

void Actor::OnCreated() {
  RealtimeActorBehaviour::OnCreated();
  provider = Postman::GetObjectBroker(Host());
  statusController = GetComponent<Battle::ActorStatusController>();
  skillController = GetComponent<Battle::ActorSkillController>();
  actorLocomotion = GetComponent<Battle::ActorLocomotion>();
  characterLocomotion = GetComponent<Battle::CharacterLocomotion>();
  characterAnimation = GetComponent<QV::CharacterAnimation>();
  actorSynchronizer = GetComponent<ActorControllers::ActorSynchronizer>();
  actorSynchronizer->Setup(this);
  // Has to follow the lookups above, as SetTimeScale passes the scale on to actorLocomotion.
  SetTimeScale(std::make_shared<TimeManagements::TimeScale>());
  GetComponent<ActorControllers::HitReceiver>()->Setup(this);
  FollowBattle();
}

void Actor::FollowBattle() {
  Broker& scene = Postman::SceneBroker();
  scene.Receive<Events::Maps::MapFinish>()
      .Subscribe([this](const Events::Maps::MapFinish& finish) {
        // Whoever has won is safe from late blows.
        const bool hasWon =
            IsAlly() ? finish.Result() == Maps::MapResult::Win : finish.Result() == Maps::MapResult::Lose && finish.IsMine();
        // Once won, it stays so through later messages; only OnContinued takes it back.
        isMapFinished = isMapFinished || hasWon;
      })
      .AddTo(this);
  scene.Receive<Events::Battle::PartyDestroyed>()
      .Where([this](const auto& destroyed) { return IsPlayerCharacter() && destroyed.IsPlayableParty(); })
      .Subscribe([this] { EnableHitCollider(false); })
      .AddTo(this);
  scene.Receive<Events::Battle::OnContinued>()
      .Subscribe([this] {
        isMapFinished = false;
        // Revive calls every client, so only the one that owns the hero may start it, or each copy
        // would send it again.
        if (IsPlayerCharacter()) Revive();
      })
      .AddTo(this);
}

// From here on IsSetUp() is false, and a late knock-out or revive call does nothing.
void Actor::OnDestroyed() { stateMachine.reset(); }

// --- What it is ---

bool Actor::IsAlly() const { return Host()->Layer() == Layers::Ally; }
bool Actor::IsEnemy() const { return Host()->Layer() == Layers::Enemy; }
// Without a status the actor counts as not alive, and the getters below give it no size and an HP
// rate of 0.
bool Actor::IsAlive() const { return Status() && Status()->IsAvailable(); }
vec3 Actor::ColliderSize() const { return Status() ? Status()->HitboxScale() : vec3(0); }
float Actor::HPRate() const { return Status() ? Status()->HPRate() : 0; }
const Battle::ActorStatusPtr& Actor::Status() const { return statusController->Status(); }
const Battle::ActorSkillPtr& Actor::Skill() const { return skillController->Skill(); }
AnimationName Actor::CurrentAnimation() const { return characterAnimation->CurrentAnimation(); }

Ref<Targeting::ITargetable> Actor::CurrentTarget() const {
  if (!targeter) return {};
  // Only the owner's targeter decides; another client's copy looks up the target through
  // GetTarget. Without a targeter there is no target on either.
  const Ref<ITargetable> target = IsMine() ? targeter->Current() : Targeting::ITargetableExtensions::GetTarget(const_cast<Actor*>(this));
  return Targeting::ITargetableExtensions::IsNull(target) ? nullptr : target;
}

void Actor::SetTimeScale(std::shared_ptr<TimeManagements::TimeScale> value) {
  timeScale = std::move(value);
  // The scheduler and the locomotion each hold the scale themselves, so both must be given the new
  // one, or they would run on by the old.
  timeScheduler = TimeManagements::VirtualTimeScaleScheduler(timeScale);
  actorLocomotion->SetTimeScale(timeScale);
}

// --- Its states ---

void Actor::RequestTransition(TransitionEventType type, const TransitionArgument& argument) const {
  Publish<Events::ActorControllers::State::TransitionEvent>(type, argument);
}

void Actor::ForceTransition(TransitionEventType type, const TransitionArgument& argument) const {
  Publish<Events::ActorControllers::State::ForceTransition>(type, argument);
}

std::optional<Engine::Playback> Actor::PlayCue(std::string_view sheetTag, std::string_view cueName) {
  const auto found = cueSheets.find(sheetTag);
  // An unknown tag, an empty sheet and a missing cue all end here with no playback, before any cry
  // is counted or cut off.
  if (found == cueSheets.end() || !found->second || !found->second->FindCue(cueName)) return {};
  const Engine::CueSheet& sheet = *found->second;
  if (sheetTag != VoiceTag) return Media::Play(sheet.Name(), cueName);

  constexpr double breath = 0.2;
  Cry& cry = cries.try_emplace(std::string(cueName)).first->second;
  // The same cry asked for at 10.0 and 10.1 seconds plays once, and the second caller gets what
  // the throat holds. Since starts at -1, so a first cry passes even at time 0. Real time is used,
  // so the actor's time scale does not stretch the gap.
  if (Engine::Clock::RealTime() - cry.Since < breath) return throat;
  cry.Since = Engine::Clock::RealTime();
  std::string take = std::string(cueName) + '-' + std::to_string(++cry.Take);
  // With "003", "003-2" and "003-3" in the sheet, the first call plays "003", the next two play
  // the numbered takes, and the fourth finds no "003-4" and starts over at 1 with "003". "003-1"
  // is never looked for.
  if (cry.Take == 1 || !sheet.FindCue(take)) {
    cry.Take = 1;
    take = cueName;
  }
  throat.Stop();
  return throat = Media::Play(sheet.Name(), take);
}

// --- Its life ---

void Actor::ChangeMember(int memberIndex) { View()->Call("ChangeMemberRPC", RpcTarget::All, static_cast<std::uint8_t>(memberIndex)); }

void Actor::KnockoutInstantly() {
  // On a copy this does nothing. The owner tells all clients to change the status, but forces the
  // Down state only on its own actor.
  if (!IsMine()) return;
  View()->Call("KnockoutInstantlyRPC", RpcTarget::All);
  ForceTransition(TransitionEventType::Down);
}

void Actor::Revive() {
  // FollowBattle switches the collider off on the player's own client when his party is destroyed;
  // this switches it on again there, outside the remote call.
  EnableHitCollider(true);
  Battle::Environment::Instance().Revive();
  View()->Call("ReviveRPC", RpcTarget::All);
  ForceTransition(TransitionEventType::Revive);
}

void Actor::PublishKnockout() {
  // Set before the message goes out, so a receiver that answers it with PublishExit does not
  // announce the knock-out a second time.
  knockoutPublished = true;
  Events::Battle::Knockout().Set(this).PublishScene();
}

void Actor::PublishExit(bool hasEffect) {
  if (!knockoutPublished) PublishKnockout();
  Events::Battle::Exit().Set(this, hasEffect).PublishScene();
}

void Actor::RaiseExit() { View()->Call("ExitRPC", RpcTarget::All); }

void Actor::EnableHitCollider(bool isEnabled) {
  GetComponent<Engine::BoxCollider>()->SetEnabled(isEnabled);
  // The box collider is required, whereas the obstacle is optional.
  if (const auto obstacle = GetComponent<Engine::NavObstacle>()) obstacle->SetEnabled(isEnabled);
}

// --- On the map ---

void Actor::WarpFromUndefinedPosition(UndefinedPositionException) {
  // Only the player's own hero is fetched back, and only in a battle; for other actors the call
  // has no effect.
  if (!Battle::BattleManager::Instance() || !IsPlayerCharacter()) return;
  Transform()->SetPosition(checkPoint);
  // At the speed of a long fall the hero would go through the floor there.
  characterLocomotion->ResetGravity();
  characterLocomotion->ResetMotion();
  // The agent, where there is one, is moved to the check point as well, so that it and the
  // transform agree on the place.
  if (const auto& agent = actorSynchronizer->Agent()) agent->Warp(checkPoint);
}

}  // namespace Radez::QV
