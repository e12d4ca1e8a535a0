/*
 * Sorts the battle's actors by side, and answers lookups by object, view id and room member. Scene
 * messages drive it: a spawn files the actor, a knockout collects an enemy's drops and stops its
 * AI, and an exit takes the enemy out again. Parties are filed separately through AddParty. The
 * combo is kept outside the environment, in a single of its own, so Clear does not touch it.
 */
#include "game/battle/runtime/Environment.h"

#include "engine/data/Localization.h"
#include "engine/maths/Rounding.h"
#include "engine/net/Rooms.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleDrops.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/BattleRecords.h"
#include "game/battle/runtime/Party.h"
#include "game/world/ai/AIController.h"

namespace Radez::QV::Battle {
namespace {

struct CurrentEnvironment {
  std::unique_ptr<Environment> Instance;
};

// It runs out by itself, also when its battle is over.
struct Combo {
  std::int32_t Hits = 0;
  bool IsOn = false;
  // Two slots, because the count and the flag run out after different times.
  SubscriptionSlot HitTimer, FeverTimer;
};

Subscription AfterQuestTime(double seconds, Engine::Scheduler::Action action) {
  return TimeManagements::VirtualTimeScaleSchedulers::Quest().Schedule(Seconds(seconds), std::move(action));
}

}  // namespace

Environment& Environment::Instance() {
  std::unique_ptr<Environment>& instance = Engine::Single<CurrentEnvironment>().Instance;
  // Any call after Clear makes a new, empty environment with fresh subscriptions. Code that may
  // run late should ask HasInstance first.
  if (!instance) instance = std::make_unique<Environment>();
  return *instance;
}

bool Environment::HasInstance() { return Engine::Single<CurrentEnvironment>().Instance != nullptr; }

void Environment::Clear() {
  // Without this check, Instance() below would create an environment just to tear it down.
  if (!HasInstance()) return;
  Environment& ending = Instance();
  // The subscriptions go first, so that emptying the lists below cannot be mixed with new spawns
  // or exits. The reset comes last, because the reference used here points into the object it
  // destroys.
  ending.subscriptions.Clear();
  ending.player.Set({});
  ending.allies.Clear();
  ending.enemies.Clear();
  TimeManagements::TimeScales::Reset();
  Engine::Destroy(BattleManager::Instance());
  Engine::Single<CurrentEnvironment>().Instance.reset();
}

Environment::Environment() : drops(std::make_unique<BattleDrops>()), records(std::make_unique<BattleRecords>()) {
  namespace Told = Events::Battle;
  Broker& scene = Postman::SceneBroker();
  scene.Receive<Told::CharacterSpawned>().Subscribe([this](const auto& told) { OnCharacterSpawned(told.Actor()); }).AddTo(subscriptions);
  scene.Receive<Told::Knockout>().Subscribe([this](const auto& told) { OnKnockout(told.Actor()); }).AddTo(subscriptions);
  scene.Receive<Told::Exit>().Subscribe([this](const auto& told) { OnExit(told.Actor()); }).AddTo(subscriptions);
  // The handler captures no this, since Clear destroys the very object it would point to. First
  // lets it run once at most.
  SceneManagements::SceneRootManager::ReceiveCleanupEvent().First().Subscribe([] { Clear(); }).AddTo(subscriptions);
}

Environment::~Environment() = default;

// --- Actors ---

void Environment::OnCharacterSpawned(const Ref<Actor>& actor) {
  // Every spawned actor is filed here, whichever side it is on. The tests below go in order, so
  // the player's own character never lands among the allies, even if it also counts as one.
  allActors[actor->ViewId()] = actor;
  if (actor->IsPlayerCharacter())
    player.Set(actor);
  else if (actor->IsAlly())
    allies.Add(actor);
  else if (actor->IsEnemy())
    enemies.Add(actor);
}

void Environment::OnKnockout(const Ref<Actor>& actor) {
  if (!actor || !actor->IsEnemy()) return;
  // Drops are taken at the knockout, while the enemy stays in the list until its exit message.
  drops->GetEnemyDrops(actor);
  if (const auto mind = actor->GetComponent<AI::AIController>()) mind->Terminate();
}

void Environment::OnExit(const Ref<Actor>& actor) {
  if (!actor || !actor->IsEnemy()) return;
  enemies.Remove(actor);
  Forget(actor);
}

void Environment::RemoveAlly(const Ref<Actor>& actor) {
  // HasInstance comes first, so that a removal after the battle does not bring a new environment
  // into being.
  if (!HasInstance() || !actor || !actor->IsAlly()) return;
  Instance().allies.Remove(actor);
  Instance().Forget(actor);
}

// Clears just the two actor lookups. The entries in parties and players stay, which lets
// InvalidParty still find the party of an ally who has been removed.
void Environment::Forget(const Ref<Actor>& actor) {
  actorsByObject.erase(actor->Host());
  allActors.erase(actor->ViewId());
}

Ref<Actor> Environment::GetActor(const Ref<SceneObject>& object) {
  if (!object) return {};
  if (const auto known = actorsByObject.find(object); known != actorsByObject.end()) return known->second;
  const Ref<Actor> actor = object->GetComponent<Actor>();
  // Only a hit is remembered. An object without an actor is asked again next time, so one that
  // gains the component later is still found.
  if (actor) actorsByObject.emplace(object, actor);
  return actor;
}

Ref<Actor> Environment::GetActor(std::int32_t viewId) const {
  const auto found = allActors.find(viewId);
  return found == allActors.end() ? nullptr : found->second;
}

// --- Parties ---

void Environment::AddParty(const Ref<Actor>& actor, PartyPtr party) {
  const auto view = actor->GetComponent<Engine::NetworkView>();
  if (view) players[view->OwnerId()] = actor;
  // Has to copy the pointer before the next statement moves it away, or myParty would be empty.
  if (actor->IsMine()) myParty = party;
  parties[actor->ViewId()] = std::move(party);
}

PartyPtr Environment::PartyOf(const Ref<Actor>& actor) const {
  // A null actor is treated like an unknown one and gives no party.
  const auto found = actor ? parties.find(actor->ViewId()) : parties.end();
  return found == parties.end() ? nullptr : found->second;
}

Ref<Actor> Environment::ActorOfRoomMember(int memberId) const {
  const auto found = players.find(memberId);
  return found == players.end() ? nullptr : found->second;
}

void Environment::InvalidParty(const Ref<Actor>& actor) {
  if (const PartyPtr party = HasInstance() ? Instance().PartyOf(actor) : nullptr) party->Invalid();
}

// --- The helper ---

void Environment::SetupHelperAvailableTime(float seconds) {
  initialHelperAvailableTime = seconds;
  helperAvailableTime.Set(seconds);
}

std::string Environment::HelperAvailableTimeToString() const {
  return Engine::FormatNumber(Engine::Localize("Words/BattleFriendAvailableTime"), Engine::RoundAway(helperAvailableTime.Value(), 3));
}

// --- The combo ---

void Environment::Hit() {
  Combo& combo = Engine::Single<Combo>();
  const BattleAdjusters& tuning = *BattleAdjusters::Instance();
  ++combo.Hits;
  combo.IsOn = true;
  // Each hit starts both timers anew. With a hit timer of 2 seconds, blows at 0 and 1.5 make a
  // count of 2, which falls to 0 at 3.5 unless another lands before.
  AfterQuestTime(Engine::RoundAway(tuning.ActionSettings->HitTimer, 3), [&combo] { combo.Hits = 0; }).AddTo(combo.HitTimer);
  AfterQuestTime(tuning.FeverSettings->FeverTimer, [&combo] { combo.IsOn = false; }).AddTo(combo.FeverTimer);
}

std::int32_t Environment::Hits() { return Engine::Single<Combo>().Hits; }
bool Environment::OnCombo() { return Engine::Single<Combo>().IsOn; }

}  // namespace Radez::QV::Battle
