#pragma once
// What a battle tells of its actors and parties. The road of a blow is in HitMessages.h, what names nobody in foundation/events/Battle.h.
#include "game/battle/hits/ElementMatrix.h"
#include "game/battle/models/Fwd.h"
#include "game/battle/states/Transitions.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/events/InputSystems.h"

namespace Radez::QV::Events {

// --- An actor's states, by his broker ---
namespace ActorControllers::State {

using QV::ActorControllers::State::ITransitionArgument, QV::ActorControllers::State::TransitionEventType;

// A wish, which the table may refuse.
struct TransitionEvent : QVEvent<TransitionEvent, TransitionEventType, ITransitionArgument> {
  PARAMETERS(EventType, Argument)
};
struct ForceTransition : QVEvent<ForceTransition, TransitionEventType, ITransitionArgument> {
  PARAMETERS(EventType, Argument)
};
struct ActorStateChanged : QVEvent<ActorStateChanged, TransitionEventType, TransitionEventType> {
  PARAMETERS(Last, Current)
};

}  // namespace ActorControllers::State

namespace Battle {

// --- To one actor, by his broker. A member's button speaks to the whole scene first ---

struct Move : QVEvent<Move, vec3, const InputSystems::JoystickMove*> {
  PARAMETERS(Forward, JoystickMove)  // in the world; none when no finger leads the hero, who then runs at full speed
};
struct MemberChange : QVEvent<MemberChange, QV::Battle::PartyMemberPtr> {
  PARAMETERS(ChangeMember)
};
struct HitStop : QVEvent<HitStop, float, float> {
  PARAMETERS(Duration, TimeScale)
  // Stops whom the tuning says: the attacker, both, or all actors.
  static void Subscribe(float duration, float timeScale, const Ref<Actor>& attacker, const Ref<Actor>& hitActor);
};

// --- From one actor, by his broker ---

struct DamageValues {
  std::int32_t Damage = 0;
  bool IsCritical = false;
  QV::Battle::ElementMatrix::AffinityType ElementAffinity{};
  QV::Battle::SmashScale SmashScale{};
};
struct DamageNotifier : QVEvent<DamageNotifier, Ref<Actor>, DamageValues> {
  PARAMETERS(Receiver, Values)
};
struct FeverNotifier : QVEvent<FeverNotifier, Ref<Actor>, bool> {
  PARAMETERS(Receiver, IsStarted)
  bool OnFeverAny() const;  // somebody of the receiver's party is in fever
};
struct WillMemberChange : QVEvent<WillMemberChange, QV::Battle::PartyMemberPtr> {
  PARAMETERS(NextMember)
};
struct MemberChanged : QVEvent<MemberChanged, QV::Battle::PartyPtr, QV::Battle::PartyMemberPtr> {
  PARAMETERS(Party, LastMember)
};

// --- Of the scene: coming ---

struct CharacterSpawned : QVEvent<CharacterSpawned, Ref<QV::Actor>, std::vector<Ref<QV::Battle::CharacterModel>>> {
  PARAMETERS(Actor, Models)
};
struct PlayableCharacterSpawned : QVEvent<PlayableCharacterSpawned, Ref<QV::Actor>> {
  PARAMETERS(Actor)
};
struct StartAllyPositionSetter : QVEvent<StartAllyPositionSetter, Ref<QV::Actor>, bool, std::int32_t, std::int32_t> {
  PARAMETERS(Actor, IsSolo, TeamCode, MemberCode)
};
struct OnMemberChanged : QVEvent<OnMemberChanged, Ref<QV::Actor>> {
  PARAMETERS(ChangedActor)
};
// A boss is about to step out of his entrance; he is set up a moment later.
struct BossComes : QVEvent<BossComes, Ref<QV::Actor>, vec3> {
  PARAMETERS(Actor, Size)
};

// --- Of the scene: fighting ---

struct OnStartActiveSkill : QVEvent<OnStartActiveSkill, Ref<QV::Actor>> {
  PARAMETERS(Actor)
};
struct Damage : QVEvent<Damage, Ref<QV::Actor>, std::int32_t> {
  PARAMETERS(Receiver, Value)
};
struct Smashed : QVEvent<Smashed, Ref<QV::Actor>, QV::Battle::SmashScale> {
  PARAMETERS(Actor, SmashScale)
};

// --- Of the scene: going ---

struct Knockout : QVEvent<Knockout, Ref<QV::Actor>> {
  PARAMETERS(Actor)
};
struct Exit : QVEvent<Exit, Ref<QV::Actor>, bool> {
  PARAMETERS(Actor, HasEffect)
};
struct PartyDestroyed : QVEvent<PartyDestroyed, QV::Battle::PartyPtr> {
  PARAMETERS(Party)
  bool IsPlayableParty() const;  // this player's own
};
struct StartBattleFinishPhaseA : QVEvent<StartBattleFinishPhaseA, Ref<QV::Actor>> {
  PARAMETERS(SmashedActor)
};

// --- Of the scene: the camera ---

// What is left out stays as it is.
struct CameramanProperties {
  FIELDS(CameramanProperties, (std::optional<float>, Distance), (std::optional<float>, PivotPitch), (std::optional<float>, PivotYaw),
         (std::optional<float>, AddRigPitch), (std::optional<float>, AddRigYaw), (std::optional<float>, TrackingSmoothTime),
         (std::optional<float>, LookAtSmoothTime), (std::optional<float>, DistanceSmoothTime),
         (std::optional<float>, PivotRotationSmoothTime), (std::optional<float>, YawLimit), (std::optional<bool>, IsYawTrackingEnabled),
         (std::optional<bool>, IsDollyTrackingEnabled), (std::optional<float>, MinDollyDistance), (std::optional<float>, MaxDollyDistance),
         (std::uint32_t, UpdateFlag))  // of Cameraman::UpdateFlag: what jumps instead of gliding
};
struct SetCameramanProperty : QVEvent<SetCameramanProperty, std::string, CameramanProperties> {
  PARAMETERS(Tag, Properties)
};

}  // namespace Battle
}  // namespace Radez::QV::Events
