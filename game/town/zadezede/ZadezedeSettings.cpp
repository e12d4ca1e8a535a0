/*
 * Holds the rules for how creatures break, which ones come, and where. The status settings share
 * out a drop over the hit points of a job, and the spawn settings make the random draws, some of
 * them by weight. RegionController divides the town into equal sectors round a centre and keeps a
 * list of free spots for each; Initialize has to fill these lists before a spot is taken.
 */
#include "game/town/zadezede/ZadezedeSettings.h"

#include <numeric>

#include "engine/maths/Random.h"

namespace Radez::QV::ZadezedeSystems {

REGISTER(ZadezedeGrowthSettings)
REGISTER(ZadezedeStatusSettings)
REGISTER(ZadezedeSpawnSettings)
REGISTER(ZadezedeSpawnWeight)

using Engine::Random;

// --- Breaking ---

int ZadezedeStatusSettings::HitPointRegulation::Get(Protocol::JobType job) const {
  const std::array byJob{saber, mage, gunner, fighter, warrior, archer, doubleSaber, lancer, heavyGunner};
  const auto number = static_cast<std::size_t>(job);
  // Jobs are numbered from 1 in the order of the array. A number outside it, or a negative
  // setting, gives 0, for which DropOf pays nothing.
  return number >= 1 && number <= byJob.size() ? std::max(byJob[number - 1], 0) : 0;
}

std::int32_t ZadezedeStatusSettings::ZadezedeRegulation::DropOf(Protocol::JobType job, int pointsLeft, bool isSmash) const {
  const int points = hitPoint.Get(job);
  if (pointsLeft < 1 || points < 1) return 0;
  // The blows together pay exactly the whole. For 100 over 3 points, share is 33 and rest 1: plain
  // blows give 33, 33 and 34, while a smash with 2 points left gives 1 + 66 = 67.
  const std::int32_t share = blastAttackDropResource / points, rest = blastAttackDropResource % points;
  return isSmash || pointsLeft == 1 ? rest + share * pointsLeft : share;
}

const ZadezedeStatusSettings::ZadezedeRegulation& ZadezedeStatusSettings::GetZadezedeRegulation(ZadezedeType type) const {
  switch (type) {
    case ZadezedeType::ResourceZadezedeSmall: return small;
    case ZadezedeType::ResourceZadezedeMedium: return medium;
    case ZadezedeType::ResourceZadezedeLarge: return large;
    case ZadezedeType::ItemZadezede: break;
  }
  return item;
}

// --- Coming ---

float ZadezedeSpawnSettings::RandomSpawnWait() const { return Random::Range(SpawnWaitMin, SpawnWaitMax); }
// The whole-number Range leaves out its upper end, hence the + 1 to make SpawnNumberMax possible.
std::int32_t ZadezedeSpawnSettings::RandomSpawnNumber() const { return Random::Range(SpawnNumberMin, SpawnNumberMax + 1); }
float ZadezedeSpawnSettings::RandomInitialMana() const { return Random::Range(InitialManaMin, InitialManaMax); }

std::int32_t ZadezedeSpawnWeight::TotalWeight() const {
  std::int32_t sum = 0;
  for (const WeightSettings& kind : weightSettings) sum += kind.Weight;
  return sum;
}

Ref<ZadezedeGrowthSettings> ZadezedeSpawnWeight::RandomGrowthSettings() const {
  // Each kind owns as many numbers as it has weight. With weights 3 and 1, draws of 0 to 2 fall to
  // the first; 3 becomes 0 there, which is not below zero, and then -1 at the second.
  std::int32_t drawn = Random::Range(0, TotalWeight());
  for (const WeightSettings& kind : weightSettings)
    if ((drawn -= kind.Weight) < 0) return kind.GrowthSettings;
  return {};
}

float ZadezedeSpawnWeight::LargestManaLimit() const {
  float largest = 0;
  for (const WeightSettings& kind : weightSettings) largest = std::max(largest, kind.GrowthSettings->ManaLimit());
  return largest;
}

// --- Where ---

void RegionController::Initialize(vec3 middle) {
  centre = middle;
  // Cleared first, so a repeated call makes all spots free again instead of adding more lists.
  spawnableIndexes.clear();
  for (const std::vector<vec3>& points : regions) {
    std::vector<std::size_t>& free = spawnableIndexes.emplace_back(points.size());
    std::iota(free.begin(), free.end(), 0);
  }
}

std::size_t RegionController::CurrentSpawnableCount() const {
  std::size_t count = 0;
  for (const auto& free : spawnableIndexes) count += free.size();
  return count;
}

std::size_t RegionController::RegionAt(vec3 position) const {
  const float width = 360.0f / static_cast<float>(regions.size());
  // atan2 gives -180 to 180 degrees, so adding 270 keeps the angle positive, and the half below
  // centres each region on its direction. With four regions, a point straight along +z gives 360 /
  // 90 = 4, wrapped to region 0, and one along +x gives region 3. There has to be at least one
  // region.
  const float angle = glm::degrees(std::atan2(position.z - centre.z, position.x - centre.x)) + 270;
  return Engine::Floor<std::size_t>(angle / width + 0.5f) % regions.size();
}

RegionController::Spot RegionController::TakeAwayFrom(vec3 playerPosition) {
  const std::size_t players = RegionAt(playerPosition);
  std::vector<std::size_t> others;
  for (std::size_t region = 0; region < regions.size(); ++region)
    if (region != players && !spawnableIndexes[region].empty()) others.push_back(region);
  // Each other region with a free spot is equally likely, however many it has. The player's own is
  // used only if the others are full, and at(0) throws if that is full too, so
  // CurrentSpawnableCount() has to be above 0.
  const std::size_t region = others.empty() ? players : others[static_cast<std::size_t>(Random::Range(0, static_cast<int>(others.size())))];
  std::vector<std::size_t>& free = spawnableIndexes[region];
  const Spot spot{region, free.at(0)};
  free.erase(free.begin());
  return spot;
}

}  // namespace Radez::QV::ZadezedeSystems
