#pragma once
// Conditions that watch a group or a spawner, and tasks that command them.
#include "game/foundation/maths/ConditionUtility.h"
#include "game/world/gimmicks/Enemies.h"

namespace Radez::QV::Maps::Gimmicks::Triggers {

// --- Conditions of a group ---

// Whenever an enemy comes or goes and the number of the living compares so; but only after it has once been otherwise.
class EnemiesAliveCount : public ConditionOf<GimmickBehaviorEnemyGroup> {
  FIELDS(EnemiesAliveCount, (ConditionMode, mode), (std::int32_t, count))
  Observable<Unit> Watch(GimmickBehaviorEnemyGroup& group) override;
  bool isArmed = false;
};

class EnemiesCleared : public ConditionOf<GimmickBehaviorEnemyGroup> {
  Observable<Unit> Watch(GimmickBehaviorEnemyGroup& group) override;
};

// At that kill and each later one.
class EnemiesKilledCount : public ConditionOf<GimmickBehaviorEnemyGroup> {
  FIELDS(EnemiesKilledCount, (std::int32_t, count))
  Observable<Unit> Watch(GimmickBehaviorEnemyGroup& group) override;
};

// --- Conditions of a spawner ---

class SpawnerCondition : public ConditionOf<GimmickBehaviorEnemySpawner> {
  FIELDS(SpawnerCondition, (std::int32_t, spawnOrder))  // which of its enemies is watched, from 1; 0: all

protected:
  Observable<Ref<Actor>> WatchedEnemies(GimmickBehaviorEnemySpawner& spawner) const;
  SubscriptionSlot watching;
};

// By a hero.
class EnemyAttacked : public SpawnerCondition {
  Observable<Unit> Watch(GimmickBehaviorEnemySpawner& spawner) override;
  Subject<Unit> attacked;
};

class EnemyKilled : public SpawnerCondition {
  FIELDS(EnemyKilled, (bool, triggerOnExit))  // not when it falls, but when it has vanished
  Observable<Unit> Watch(GimmickBehaviorEnemySpawner& spawner) override;
  std::unordered_set<Ref<Actor>> watched;
};

// --- Tasks ---

// One more from each, whatever its limits.
class SpawnEnemy : public Task {
  FIELDS(SpawnEnemy, (PickableCollection, spawnerIDs))
  void Execute(const Condition&) override;
  void Check(MapCheck& check) const override;
};

class SetSpawnerActive : public Task {
  FIELDS(SetSpawnerActive, (bool, isActive, true), (PickableCollection, spawnerIDs))
  void Execute(const Condition&) override;
  void Check(MapCheck& check) const override;
};

// Those who live already take the gambits too.
class SetGroupActive : public Task {
  FIELDS(SetGroupActive, (bool, isActive, true), (PickableCollection, groupIDs), (std::int32_t, gambitIndex, 1), (bool, skipToast))
  void Execute(const Condition&) override;
  void Check(MapCheck& check) const override;
};

class SwitchGroupGambits : public Task {
  FIELDS(SwitchGroupGambits, (PickableCollection, groupIDs), (std::int32_t, index))
  void Execute(const Condition&) override;
  void Check(MapCheck& check) const override;
};

// Points out the enemies of one spawner, those to come too.
class SpawnerTask : public Task {
  FIELDS(SpawnerTask, (std::int32_t, spawnerID))
  void Check(MapCheck& check) const override;

protected:
  template <class Message>
  void PointOut() const;
};
// To the camera.
class LookAt : public SpawnerTask {
  void Execute(const Condition&) override;
};
// Each gets a boss's bar.
class ShowStatusUI : public SpawnerTask {
  void Execute(const Condition&) override;
};

}  // namespace Radez::QV::Maps::Gimmicks::Triggers
