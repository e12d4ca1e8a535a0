#pragma once
#include "engine/net/Rooms.h"
#include "engine/reactive/Collections.h"
#include "game/battle/runtime/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Maps {
enum class MapResult : std::int32_t;
}

namespace Radez::QV::Battle {

// What this client has seen of the battle; the server is told when it is won.
struct BattleStatistics {
  // Of the player's own heroes.
  std::uint32_t MaxDamage = 0, MaxBlast = 0, MaxSmash = 0;  // in one hit
  std::uint32_t UseActiveSkillCount = 0;
  std::uint32_t MemberChangeCount = 0;
  std::uint32_t ContinueCount = 0;
  // Of everybody.
  std::uint32_t KnockoutCharacterNum = 0;  // heroes, since the last continue
  std::uint32_t KnockoutEnemyCount = 0, KnockoutEnemyCountBySmash = 0;
  std::uint32_t MaxDamageTaken = 0, DamageTakenCount = 0;
  std::map<std::uint64_t, std::uint32_t> AccountTotalDamages;
};

// Keeps the players of a battle in step: their loading, the clock, and the three things that all must see alike: a loss, the win with what
// it yields, the opening of a treasure.
class BattleSynchronizer : public Engine::Component {
  FIELDS(BattleSynchronizer)

public:
  static Ref<BattleSynchronizer> Instance();
  void OnCreated() override;
  void OnStarted() override;

  // 0 to 1, by account. It never goes back.
  const Engine::ReactiveMap<std::uint64_t, float>& LoadingProgress() const { return loadingProgress; }
  void SyncLoadingProgress(std::uint64_t accountId, float progress);

  // Everybody counts the quest's time himself, and takes the master's now and then.
  float CurrentTime() const { return currentTime; }
  void ResetTime();
  void UpdateTime();
  void SyncTime();

  const BattleStatistics& Statistics() const { return statistics; }
  void SyncDamageDealtAmount(std::uint64_t accountId, std::int32_t damage);

  // A loss concerns the player whose map tells of it. A win is the master's to tell, and his result is everybody's.
  void SyncFinishMap(Maps::MapResult result, bool canContinue, const std::string& text);
  // Does nothing for another client's actor.
  void SyncOpenTreasure(const Ref<Actor>& opener, std::int32_t gimmickId);

  // --- Remote calls ---
  void SyncLoadingProgressRPC(const Engine::Bytes& accountId, float progress, const Engine::RoomMember& sender);
  void SyncTimeRPC(float time, const Engine::RoomMember& sender);
  void SyncFinishMapRPC(std::int32_t result, bool canContinue, const Engine::Bytes& accountId, const std::string& text,
                        const Engine::RoomMember& sender);
  void SyncBattleResultRPC(std::int32_t gold, std::int32_t mana, const std::vector<std::int32_t>& treasureSourceIds, std::int32_t clearTime,
                           const Engine::RoomMember& sender);
  void SyncOpenTreasureRPC(std::int32_t gimmickId);

private:
  void CountStatistics();
  void TellResult();

  Ref<Engine::NetworkView> view;
  Engine::ReactiveMap<std::uint64_t, float> loadingProgress;
  float currentTime = 0;
  bool isWonHere = false, hasResult = false;
  BattleStatistics statistics;
};

}  // namespace Radez::QV::Battle
