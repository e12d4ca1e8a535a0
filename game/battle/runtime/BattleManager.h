#pragma once
#include <deque>

#include "engine/data/Bytes.h"
#include "game/battle/runtime/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

class LoadRequestAssetsStandalone;

enum class BattleMode : std::int32_t { Unknown = -1, Solo, Coop, PvP };

// An enemy that a spawner has asked for.
struct EnemySpawnParams {
  std::int32_t SpawnerId = 0;
  std::int32_t InternalId = 0;  // the how-manieth of that spawner
  vec3 Position{};
  quat Rotation{1, 0, 0, 0};
};

// Runs one battle, from the first bundle to the posted result. Alone or with others it is the same code: a solo battle is a room with
// nobody else in it.
class BattleManager : public Engine::Component {
  FIELDS(BattleManager, (Ref<BattleSynchronizer>, synchronizer), (Ref<LoadRequestAssetsStandalone>, developmentAssets),
         (Seconds, loadingProgressInterval, 0.5))

public:
  // How far a player has come with loading. Each tells his own as the room property "p".
  enum class Phase : std::int32_t { Loading, Loaded, Deploying, Deployed, Spawning, Spawned };

  // --- Which battle it is. Quest and mode can still be read when the scene has gone ---
  static Ref<BattleManager> Instance();
  static const QuestDataPtr& QuestData();  // none before the first battle
  static const BattleSetupPtr& BattleSetupController();
  static bool IsStandAlone();  // a development battle: no server, no quest
  static bool IsTutorial();
  static BattleMode Mode();
  static bool IsSoloOrUnknown() { return Mode() == BattleMode::Solo || Mode() == BattleMode::Unknown; }
  static bool IsClearedOrCompletedQuest();
  static float BattleTime();  // seconds

  static std::int32_t GetTeamCode(std::uint64_t /*accountId*/) { return 0; }  // all players are one team
  static std::int32_t GetMemberCode(std::uint64_t accountId);                 // a player's place among all, by account id
  static Engine::Bytes MyAccountBytes();                                      // as a MapFinish names the player; empty without a quest

  // One value, from the scene's next MapFinish after which this player cannot go on: whether it is a win.
  static Observable<bool> WhenBattleIsOver();

  void OnCreated() override;
  void OnDestroyed() override;

  // Without a setup it is the development battle.
  void StartBattle(BattleSetupPtr setup);
  void Pause();  // opens the popup

  const Ref<BattleSynchronizer>& Synchronizer() const { return synchronizer; }
  // Filled by the spawners of the room's master, and emptied a few at a time.
  std::deque<EnemySpawnParams>& EnemySpawnQueue() { return enemySpawnQueue; }

  const ReadOnlyProperty<bool>& IsMapFinished() const { return isMapFinished; }  // for good, won or lost
  bool IsWin() const { return isWin; }
  const ReadOnlyProperty<bool>& IsDisconnectedFromRoomService() const { return isDisconnectedFromRoomService; }

  static bool AreOtherPlayersReached(std::initializer_list<Phase> phases);

private:
  // --- Loading ---
  static void ChooseRoom();
  Routine StartLoad();
  Routine SetPhase(Phase phase);
  static void LoadSkills();
  Routine LoadAssets();
  Subscription StartProgressUpdater(std::uint64_t accountId, float from, float to);
  Routine PreloadPoolables();
  void StartClock();
  void InitializeSpawnEnemyLoop();

  // --- The end (BattleEnd.cpp) ---
  void WatchForEnd();
  void WatchForDisconnection();
  void Continue(const std::string& text);
  Routine Lose(std::string text);
  Routine Result();
  static void Leave();

  std::deque<EnemySpawnParams> enemySpawnQueue;
  ReactiveProperty<bool> isMapFinished{false};
  ReactiveProperty<bool> isDisconnectedFromRoomService{false};
  bool isWin = false;
  double loadingSince = 0;
};

}  // namespace Radez::QV::Battle
