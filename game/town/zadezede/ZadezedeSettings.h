#pragma once
// How the Zadezede come, grow and break: content/parts/town/Zadezedes.yaml.
#include "engine/core/Asset.h"
#include "game/foundation/EngineNames.h"
#include "game/town/zadezede/ZadezedeType.h"
#include "protocol/tables/Kinds.h"

namespace Radez::QV::ZadezedeSystems {

class ZadezedeGrowthSettings : public Engine::Asset {
public:
  struct Growth {
    FIELDS(Growth, (ZadezedeType, Type), (std::int32_t, NeedMana), (Ref<SceneObject>, Model))
  };
  // At least one stage; the last one's mana is the most that a creature holds.
  FIELDS(ZadezedeGrowthSettings, (std::vector<Growth>, growths), (float, convertToGold))  // the share of its mana that turns into gold

  float ManaLimit() const { return static_cast<float>(growths.back().NeedMana); }
  bool CanEvolution(std::size_t level, float mana) const {
    return level + 1 < growths.size() && mana >= static_cast<float>(growths[level + 1].NeedMana);
  }
};

class ZadezedeStatusSettings : public Engine::Asset {
public:
  // Blows, by the hero's job.
  struct HitPointRegulation {
    FIELDS(HitPointRegulation, (int, saber, 3), (int, mage, 3), (int, gunner, 3), (int, fighter, 3), (int, warrior, 3), (int, archer, 3),
           (int, doubleSaber, 3), (int, lancer, 3), (int, heavyGunner, 3))
    int Get(Protocol::JobType job) const;  // 0 for any other
  };
  struct ZadezedeRegulation {
    FIELDS(ZadezedeRegulation, (HitPointRegulation, hitPoint), (bool, blastAttackBreakable),  // else it fades away
           (std::int32_t, blastAttackDropResource),                                           // all its hits together release so much
           (std::string, breakCueName))                                                       // of the battle's sheet

    // Of a hit on one who has so many points left. A smash releases all the rest.
    std::int32_t DropOf(Protocol::JobType job, int pointsLeft, bool isSmash) const;
  };
  FIELDS(ZadezedeStatusSettings, (ZadezedeRegulation, small), (ZadezedeRegulation, medium), (ZadezedeRegulation, large),
         (ZadezedeRegulation, item), (Seconds, vanishDuration, 1), (float, toGoldRate, 1))  // gold for one mana

  const ZadezedeRegulation& GetZadezedeRegulation(ZadezedeType type) const;
};

class ZadezedeSpawnSettings : public Engine::Asset {
public:
  FIELDS(ZadezedeSpawnSettings, (float, SpawnWaitMin), (float, SpawnWaitMax), (std::int32_t, SpawnNumberMin),
         (std::int32_t, SpawnNumberMax), (float, InitialManaMin), (float, InitialManaMax),
         (float, AdditiveMana))  // what one grows in a second

  bool IsUsable() const { return SpawnWaitMin > 0 && SpawnNumberMin > 0 && AdditiveMana > 0; }
  float RandomSpawnWait() const;
  std::int32_t RandomSpawnNumber() const;
  float RandomInitialMana() const;
};

// The kinds of those that hold gold and mana.
class ZadezedeSpawnWeight : public Engine::Asset {
public:
  struct WeightSettings {
    FIELDS(WeightSettings, (Ref<ZadezedeGrowthSettings>, GrowthSettings), (std::int32_t, Weight))
  };
  FIELDS(ZadezedeSpawnWeight, (std::vector<WeightSettings>, weightSettings))

  std::int32_t TotalWeight() const;
  Ref<ZadezedeGrowthSettings> RandomGrowthSettings() const;  // none when nothing has a weight
  float LargestManaLimit() const;
};

// Where creatures of one kind may sit. The regions are sectors about the middle of the town: the first lies towards +z, the next ones
// follow towards -x.
class RegionController {
public:
  struct Spot {
    std::size_t Region, Point;
  };

private:
  FIELDS(RegionController, (std::vector<std::vector<vec3>>, regions))

public:
  void Initialize(vec3 middle);  // all points are free
  std::size_t CurrentSpawnableCount() const;
  bool CanSpawn() const { return CurrentSpawnableCount() > 0; }

  // The point that has been free the longest, in another region than the player's if there is room. There must be one.
  Spot TakeAwayFrom(vec3 playerPosition);
  void GiveBack(Spot spot) { spawnableIndexes[spot.Region].push_back(spot.Point); }
  vec3 PositionOf(Spot spot) const { return regions[spot.Region][spot.Point]; }

private:
  std::size_t RegionAt(vec3 position) const;

  std::vector<std::vector<std::size_t>> spawnableIndexes;
  vec3 centre{0};
};

}  // namespace Radez::QV::ZadezedeSystems
