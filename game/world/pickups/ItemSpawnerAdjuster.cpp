/*
 * Draws the random numbers of a throw, finds the regulation for a drop or display type, and
 * empties the pools that the regulations own. A type without a regulation gives null, which the
 * caller has to check.
 */
#include "game/world/pickups/ItemSpawnerAdjuster.h"

#include "engine/maths/Random.h"

namespace Radez::QV::Maps {

REGISTER(ItemSpawnerAdjuster)

vec3 Regulation::DrawThrow() const {
  using Engine::Random;
  // Keeps the throw between straight up and level, whatever the settings say. A tilt of 60 at
  // speed 8 leaves an upward part of 4.
  const float tilt = std::clamp(Random::Range(randomAngleMin, randomAngleMax), 0.0f, 90.0f);
  const float heading = Random::Range(0.0f, 360.0f);
  return Engine::FromEuler(tilt, heading, 0) * Engine::Axis::Up * std::max(Random::Range(randomForceMin, randomForceMax), 0.0f);
}

Seconds Regulation::DrawInhalDelay() const { return Seconds(Engine::Random::Range(inhalDelayMin, inhalDelayMax)); }

void Regulation::ClearPools() {
  pools.Clear();
  screenPools.Clear();
}

Regulation* ItemZadezedeRegulations::Get(ZadezedeDropType type) {
  switch (type) {
    case ZadezedeDropType::HeroEnhanceItem: return &heroEnhanceItem;
    case ZadezedeDropType::WeaponEnhanceItem: return &weaponEnhanceItem;
    case ZadezedeDropType::UserExpItem: return &userExpItem;
    case ZadezedeDropType::Jewel: return &jewel;
    case ZadezedeDropType::Item: return &item;
  }
  return nullptr;
}

Regulation* ItemSpawnerAdjuster::Treasure(std::int32_t displayType) {
  // Of two entries with the same display type, the first wins.
  const auto found = std::ranges::find(treasureRegulations, displayType, &TreasureRegulation::displayType);
  return found == treasureRegulations.end() ? nullptr : &found->regulation;
}

void ItemSpawnerAdjuster::ClearPools() {
  // Unpacking names every member, so one added to the struct stops the build here until it is
  // listed.
  auto& [heroEnhanceItem, weaponEnhanceItem, userExpItem, jewel, item] = itemZadezede;
  for (Regulation* regulation : {&mana, &gold, &heroEnhanceItem, &weaponEnhanceItem, &userExpItem, &jewel, &item}) regulation->ClearPools();
  for (TreasureRegulation& treasure : treasureRegulations) treasure.regulation.ClearPools();
}

}  // namespace Radez::QV::Maps
