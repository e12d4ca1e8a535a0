#pragma once
#include <map>
#include <unordered_map>

#include "engine/reactive/Collections.h"
#include "game/battle/runtime/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

// Who is in the battle, and what they have done so far. It learns of actors from their messages, comes to be when it is first asked for and
// ends with the clean-up after the scene.
class Environment {
public:
  using ActorList = Engine::ReactiveList<Ref<Actor>>;

  static Environment& Instance();
  static bool HasInstance();
  static void Clear();

  Environment();
  ~Environment();

  // --- Actors. Each is in one of the three at most ---
  const ReadOnlyProperty<Ref<Actor>>& Player() const { return player; }  // none until it is set up
  const ActorList& Allies() const { return allies; }                     // those of the other players
  const ActorList& Enemies() const { return enemies; }                   // in order of their coming, until they have left the field
  Ref<Actor> GetActor(const Ref<SceneObject>& object);
  Ref<Actor> GetActor(std::int32_t viewId) const;
  static void RemoveAlly(const Ref<Actor>& actor);

  // --- Parties. Every ally carries one ---
  const std::map<std::int32_t, PartyPtr>& Parties() const { return parties; }  // by the view id of their actors
  PartyPtr PartyOf(const Ref<Actor>& actor) const;                             // none for an enemy
  const PartyPtr& MyParty() const { return myParty; }
  Ref<Actor> ActorOfRoomMember(int memberId) const;
  void AddParty(const Ref<Actor>& actor, PartyPtr party);
  static void InvalidParty(const Ref<Actor>& actor);

  BattleDrops& Drops() const { return *drops; }
  BattleRecords& Records() const { return *records; }

  bool IsMultiPlay() const { return isMultiPlay; }
  void SetMultiPlay(bool value) { isMultiPlay = value; }

  // --- How long the friend's hero may still fight; seconds ---
  const ReactiveProperty<float>& HelperAvailableTime() const { return helperAvailableTime; }
  float InitialHelperAvailableTime() const { return initialHelperAvailableTime; }
  void SetupHelperAvailableTime(float seconds);
  void Revive() { helperAvailableTime.Set(initialHelperAvailableTime); }
  std::string HelperAvailableTimeToString() const;

  // --- How long until the player may change heroes again; seconds ---
  const ReadOnlyProperty<float>& MemberChangeCoolTime() const { return memberChangeCoolTime; }
  void SetMemberChangeCoolTime(float seconds) { memberChangeCoolTime.Set(std::max(seconds, 0.0f)); }
  bool CanMemberChange() const { return memberChangeCoolTime.Value() <= 0; }

  // --- The player's combo ---
  static void Hit();           // the player's hero has landed a blow
  static std::int32_t Hits();  // in a row, without too long a gap
  static bool OnCombo();       // the last one was so recent that the fever gauge does not sink

private:
  void OnCharacterSpawned(const Ref<Actor>& actor);
  void OnKnockout(const Ref<Actor>& actor);
  void OnExit(const Ref<Actor>& actor);
  void Forget(const Ref<Actor>& actor);

  ReactiveProperty<Ref<Actor>> player{Ref<Actor>()};
  ActorList allies, enemies;
  std::unordered_map<std::int32_t, Ref<Actor>> allActors;  // by view id
  std::unordered_map<Ref<SceneObject>, Ref<Actor>> actorsByObject;
  std::map<std::int32_t, PartyPtr> parties;
  std::map<int, Ref<Actor>> players;  // by the id of the room's member
  PartyPtr myParty;
  std::unique_ptr<BattleDrops> drops;
  std::unique_ptr<BattleRecords> records;
  bool isMultiPlay = false;
  ReactiveProperty<float> helperAvailableTime{0};
  float initialHelperAvailableTime = 0;
  ReactiveProperty<float> memberChangeCoolTime{0};
  Subscriptions subscriptions;
};

}  // namespace Radez::QV::Battle
