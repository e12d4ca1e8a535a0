#pragma once
// What a treasure holds is the server's choice. A map only knows who gives one.
#include "game/foundation/EngineNames.h"
#include "game/world/maps/Difficulty.h"

namespace Radez::QV::Present {
struct PresentInfo;
}

namespace Radez::QV::Maps {

// Quests and results name it by its place in the archive's list, counted from 1.
struct TreasureSource {
  FIELDS(TreasureSource, (std::int32_t, GimmickId),
         (std::int32_t, InternalId),  // 0 for a box; for a spawner the number of the enemy, from 1
         (std::string, Description))
};
struct TreasureSourceCollection {
  FIELDS(TreasureSourceCollection, (std::vector<TreasureSource>, Sources))
};
using TreasureSourceCollectionProperty = DifficultyProperty<TreasureSourceCollection>;

// A gimmick that gives treasures.
class ITreasureContainer {
public:
  virtual std::vector<TreasureSource> Sources() const = 0;

protected:
  ~ITreasureContainer() = default;
};

// A designer's tally of a map's enemies; the battle does not read it.
struct EnemySource {
  FIELDS(EnemySource, (std::int32_t, EnemyId), (std::uint8_t, Rank), (std::int32_t, Level), (std::int32_t, Amount))
};
struct EnemySourceCollection {
  FIELDS(EnemySourceCollection, (std::vector<EnemySource>, Sources))
};
using EnemySourceCollectionProperty = DifficultyProperty<EnemySourceCollection>;

struct IndexLineupPair {
  FIELDS(IndexLineupPair, (std::int32_t, Index), (std::int32_t, LineupId))
};

// --- A designer's notes of what boxes may hold ---

struct Config {
  FIELDS(Config, (std::uint8_t, PresentType), (std::uint32_t, PresentId), (std::uint32_t, Amount), (std::uint8_t, DisplayType),
         (std::string, OptionalData))

  std::optional<Present::PresentInfo> Info() const;  // none for what no table knows
};
struct Lottery {
  FIELDS(Lottery, (std::int32_t, Weight), (std::vector<Config>, Configs))  // without any it is a blank
};
struct LotteryBox {
  FIELDS(LotteryBox, (std::string, Memo), (std::vector<Lottery>, Lotteries))

  std::string ToString() const;  // a line for each lottery: "10 [Potion]x3"
};
class GlobalTreasureConfig : public Engine::Asset {
public:
  FIELDS(GlobalTreasureConfig, (std::vector<LotteryBox>, Boxes))
};

}  // namespace Radez::QV::Maps
