#pragma once
#include "engine/maths/Ease.h"
#include "game/foundation/objects/PoolableEffect.h"

namespace Radez::QV::Maps {

// How one kind of pickup looks and moves: it is thrown up, bounces for a while, and is then drawn into its target.
class Regulation {
public:
  FIELDS(Regulation, (float, randomAngleMin, 10), (float, randomAngleMax, 28),  // degrees from straight up
         (float, randomForceMin, 6), (float, randomForceMax, 8),                // the throw's speed
         (float, inhalDelayMin, 0.7f), (float, inhalDelayMax, 1.1f), (float, inhalDuration, 0.5f),
         (Engine::Ease, inhalEase, Engine::Ease::InQuad), (float, bounceDamp, 0.5f),  // what each landing leaves of the throw
         (float, gravityScale, 2.5f), (float, rotateAmount, 12),                      // degrees a frame
         (std::int32_t, acquireSplitNumber, 1),                                       // the most that one of them carries
         (Ref<SceneObject>, model), (Ref<SceneObject>, worldTrailEffect), (Ref<SceneObject>, screenTrailEffect),
         (std::int32_t, createLimit))  // how many may be about at once; 0: any number

  std::int32_t AcquireSplitNumber() const { return std::max(acquireSplitNumber, 1); }
  // By chance.
  vec3 DrawThrow() const;
  Seconds DrawInhalDelay() const;

  // None without the template.
  Ref<ObjectPooling::PoolableEffect> RentModel() { return pools.Rent(model); }
  Ref<ObjectPooling::PoolableEffect> RentWorldTrailEffect() { return pools.Rent(worldTrailEffect); }
  Ref<ObjectPooling::PoolableEffect> RentScreenTrailEffect() { return screenPools.Rent(screenTrailEffect); }
  void ClearPools();

private:
  ObjectPooling::ObjectPools<ObjectPooling::PoolableEffect> pools, screenPools;  // what flies on the screen is on another layer
};

// What a Zadezede leaves, beside gold and mana.
enum class ZadezedeDropType : std::uint8_t { HeroEnhanceItem = 1, WeaponEnhanceItem, UserExpItem, Jewel, Item };

struct ItemZadezedeRegulations {
  FIELDS(ItemZadezedeRegulations, (Regulation, heroEnhanceItem), (Regulation, weaponEnhanceItem), (Regulation, userExpItem),
         (Regulation, jewel), (Regulation, item))

  Regulation* Get(ZadezedeDropType type);  // null for any other number
};

struct TreasureRegulation {
  FIELDS(TreasureRegulation, (std::int32_t, displayType), (Regulation, regulation))
};

class ItemSpawnerAdjuster : public Engine::Asset {
  FIELDS(ItemSpawnerAdjuster, (Regulation, mana), (Regulation, gold), (ItemZadezedeRegulations, itemZadezede),
         (std::vector<TreasureRegulation>, treasureRegulations))

public:
  Regulation& Mana() { return mana; }
  Regulation& Gold() { return gold; }
  ItemZadezedeRegulations& ItemZadezede() { return itemZadezede; }
  Regulation* Treasure(std::int32_t displayType);  // null when it has none
  void ClearPools();
};

}  // namespace Radez::QV::Maps
