/*
 * Turns events of enemy groups and spawners into signals for triggers, and carries out the
 * triggers' commands to them. A condition's Watch returns a stream with one unit for each matching
 * event; those of a spawner first narrow its spawns through WatchedEnemies. A task resolves its
 * ids anew on each Execute, and its Check names the same ids and type, so the two must change
 * together.
 */
#include "game/world/triggers/EnemyTriggers.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/HitMessages.h"
#include "game/foundation/objects/Tags.h"
#include "game/world/maps/MapCheck.h"
#include "game/world/maps/MapMessages.h"

namespace Radez::QV::Maps::Gimmicks::Triggers {

REGISTER(EnemiesAliveCount)
REGISTER(EnemiesCleared)
REGISTER(EnemiesKilledCount)
REGISTER(EnemyAttacked)
REGISTER(EnemyKilled)
REGISTER(SpawnEnemy)
REGISTER(SetSpawnerActive)
REGISTER(SetGroupActive)
REGISTER(SwitchGroupGambits)
REGISTER(LookAt)
REGISTER(ShowStatusUI)

// --- Conditions ---

Observable<Unit> EnemiesAliveCount::Watch(GimmickBehaviorEnemyGroup& group) {
  const auto signals = [this, &group] {
    const bool holds = ConditionUtility::Evaluate(mode, group.AliveEnemyCount(), count);
    isArmed = isArmed || !holds;
    return holds && isArmed;
  };
  isArmed = false;
  // Called for its effect on isArmed alone. With three living and a wait for two or fewer, this
  // call arms the condition, so the next kill signals. Without it, that kill would find the
  // condition unarmed and be lost.
  signals();
  return Engine::Merge(group.EnemySpawnedAsObservable(), group.EnemyKilledAsObservable()).Where(signals).AsUnit();
}

Observable<Unit> EnemiesCleared::Watch(GimmickBehaviorEnemyGroup& group) {
  // Asked only at a kill, so a group that is already cleared when the watch begins gives no signal
  // by itself.
  return group.EnemyKilledAsObservable().Where([&group] { return group.IsAllKilled(); }).AsUnit();
}

Observable<Unit> EnemiesKilledCount::Watch(GimmickBehaviorEnemyGroup& group) {
  // A count of 3 skips two kills and signals at the third. Zero or less acts as 1, which also
  // keeps a negative number out of the unsigned cast.
  return group.EnemyKilledAsObservable().Skip(static_cast<std::size_t>(std::max(count, 1) - 1)).AsUnit();
}

Observable<Ref<Actor>> SpawnerCondition::WatchedEnemies(GimmickBehaviorEnemySpawner& spawner) const {
  // The total is read as the event arrives: a spawnOrder of 2 lets through the enemy reported
  // while the total is 2.
  return spawner.EnemySpawnedAsObservable().Where([this, &spawner] { return spawnOrder < 1 || spawnOrder == spawner.TotalSpawnedCount(); });
}

// Those that came before a new start are still watched.
Observable<Unit> EnemyAttacked::Watch(GimmickBehaviorEnemySpawner& spawner) {
  using ActorControllers::Hit;
  WatchedEnemies(spawner)
      .Subscribe([this](const Ref<Actor>& enemy) {
        // Tied to this condition and not to the watching slot, so it outlasts a new Watch; it ends
        // when the enemy is disabled. A hit may have no attacker, hence the check before the tag.
        enemy->Receive<Hit>()
            .TakeUntilDisabled(enemy)
            .Where([](const Hit& hit) { return hit.Attacker() && hit.Attacker()->Host()->Tag() == Tags::ActorAlly; })
            .Subscribe([this] { attacked.OnNext(); })
            .AddTo(this);
      })
      .AddTo(watching);
  return attacked;
}

// Those that came before a new start are forgotten.
Observable<Unit> EnemyKilled::Watch(GimmickBehaviorEnemySpawner& spawner) {
  watched.clear();
  WatchedEnemies(spawner).Subscribe([this](const Ref<Actor>& enemy) { watched.insert(enemy); }).AddTo(watching);
  // These messages come from the whole scene, so the set is what limits them to this spawner's
  // enemies.
  const auto isWatched = [this](const auto& message) { return watched.contains(message.Actor()); };
  Broker& scene = Postman::SceneBroker();
  return triggerOnExit ? scene.Receive<Events::Battle::Exit>().Where(isWatched).AsUnit()
                       : scene.Receive<Events::Battle::Knockout>().Where(isWatched).AsUnit();
}

// --- Tasks ---

void SpawnEnemy::Execute(const Condition&) {
  for (const auto& spawner : GimmickBuilder::Resolve<GimmickBehaviorEnemySpawner>(spawnerIDs)) spawner->SpawnEnemy();
}
void SpawnEnemy::Check(MapCheck& check) const { check.Expect<GimmickBehaviorEnemySpawner>(spawnerIDs); }

void SetSpawnerActive::Execute(const Condition&) {
  for (const auto& spawner : GimmickBuilder::Resolve<GimmickBehaviorEnemySpawner>(spawnerIDs)) spawner->SetGimmickActive(isActive);
}
void SetSpawnerActive::Check(MapCheck& check) const { check.Expect<GimmickBehaviorEnemySpawner>(spawnerIDs); }

void SetGroupActive::Execute(const Condition&) {
  for (const auto& group : GimmickBuilder::Resolve<GimmickBehaviorEnemyGroup>(groupIDs)) {
    // Set before the spawners are switched, so that enemies they bring out afterwards find the new
    // index. The living are switched separately, also when the group is being deactivated.
    group->SetSpawnersGambitIndex(gambitIndex);
    group->SetSpawnersActive(isActive, skipToast);
    group->SwitchGambitsOfAlive(gambitIndex);
  }
}
void SetGroupActive::Check(MapCheck& check) const { check.Expect<GimmickBehaviorEnemyGroup>(groupIDs); }

void SwitchGroupGambits::Execute(const Condition&) {
  for (const auto& group : GimmickBuilder::Resolve<GimmickBehaviorEnemyGroup>(groupIDs)) group->SwitchGambitsOfAlive(index);
}
void SwitchGroupGambits::Check(MapCheck& check) const { check.Expect<GimmickBehaviorEnemyGroup>(groupIDs); }

// Defined here and not in the header, so only tasks in this source file can use it with a new
// message type.
template <class Message>
void SpawnerTask::PointOut() const {
  for (const auto& spawner : GimmickBuilder::Resolve<GimmickBehaviorEnemySpawner>({spawnerID}))
    Message::Get(spawner->AliveEnemies(), spawner->EnemySpawnedAsObservable()).PublishScene();
}
void SpawnerTask::Check(MapCheck& check) const { check.Expect<GimmickBehaviorEnemySpawner>(spawnerID); }

void LookAt::Execute(const Condition&) { PointOut<Events::Maps::MapTriggerLookAt>(); }
void ShowStatusUI::Execute(const Condition&) { PointOut<Events::Maps::MapTriggerShowStatusUI>(); }

}  // namespace Radez::QV::Maps::Gimmicks::Triggers
