#pragma once
// A map of a few lines on a flat floor, in a room of one's own. Its enemies are bare actors that come as soon as they are asked for.
//
//   Playground map;
//   map.Load(Gimmick(20, "GimmickBehaviorTimer: {triggerSettings: [{condition: {type: Timer, duration: 1}, task: {type: Note, text:
//   now}}]}")); EXPECT_EQ(map.Play("start wait 1.5"), "now");
//
// Maps here may use the condition `{type: Bell, number: 1}`, which the step "ring 1" signals, and the task `{type: Note, text: ...}`.
#include "game/battle/actors/Actor.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/battle/Enemies.h"
#include "game/data/quests/Quests.h"
#include "game/world/gimmicks/GimmickBehavior.h"
#include "tests/support/GameTables.h"
#include "tests/support/Trace.h"

namespace Radez::QV::Maps {

// One line of a map: an object with an id and those components. Its name is "G" and the id.
std::string Gimmick(int id, const std::string& components, const std::string& more = "");
// Of the enemy 1, a minion; 2 is a key enemy, 3 a boss.
std::string Spawner(int id, const std::string& spawnData = "", const std::string& more = "", int enemy = 1);

class Playground {
public:
  Playground();

  void Load(const std::string& gimmicks, const std::string& archive = "");
  // From now on the battle is a run of that quest, which the tables must know.
  void RunQuest(const Models::Battle::Quest& quest);

  // Steps: start, wait SECONDS, ring NUMBER, hit GIMMICK, bite GIMMICK (by an enemy), enter GIMMICK, and for the oldest enemy of a
  // spawner: kill SPAWNER, strike SPAWNER, leave SPAWNER. Gives what was noted meanwhile.
  std::string Play(const std::string& steps);
  void Wait(double seconds);
  static Trace& Notes();

  template <class Kind>
  static Ref<Kind> Find(int id) {
    return Gimmicks::GimmickBuilder::Find<Kind>(id);
  }
  static Ref<Actor> NewActor(bool isHero);
  static void Strike(const Ref<SceneObject>& object, const Ref<Actor>& attacker);

  GameTables tables;
  Ref<Battle::BattleManager> battle;
  Ref<Actor> hero;
  bool areEnemiesHeldUp = false;
  std::vector<Battle::EnemySpawnParams> spawned;

private:
  void Step(const std::string& verb, double number);
  void BringEnemies();
  Ref<Battle::BattleManager> NewDriver(int viewId);
};

}  // namespace Radez::QV::Maps
