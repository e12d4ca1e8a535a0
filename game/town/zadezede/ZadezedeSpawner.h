#pragma once
#include <set>

#include "game/town/zadezede/Zadezede.h"

namespace Radez::QV::ZadezedeSystems {

// Keeps the town full of Zadezede, also while the player is away: the device remembers when each came and when he left, and on his return
// they have grown and others have come. It reminds him when the town is full.
class ZadezedeSpawner : public Engine::Component {
  FIELDS(ZadezedeSpawner, (Ref<ZadezedeSpawnSettings>, spawnSettings), (Ref<ZadezedeStatusSettings>, statusSettings),
         (Ref<ZadezedeSpawnWeight>, resourceZadezedeSpawnWeight), (Ref<ZadezedeGrowthSettings>, itemZadezedeGrowthSettings),
         (Ref<SceneObject>, zadezede), (RegionController, resourceZadezede), (RegionController, itemZadezede))

public:
  static constexpr std::string_view CreatedTimesKey = "Zadezede.CreatedTimes";  // in the device's preferences

  // Nothing comes before that.
  void SetPlayer(const Ref<Engine::Transform>& transform, Protocol::JobType job);
  // When the last of those with gold and mana will have come and grown, at the latest.
  Engine::DateTime CompletedAtResourceZadezede() const;

  void OnCreated() override;
  void OnFrame() override;
  void OnAppPaused(bool isPaused) override;

private:
  bool CanGrow() const { return spawnSettings->IsUsable() && resourceZadezedeSpawnWeight->TotalWeight() > 0; }
  void Spawn(RegionController& regions, Zadezede::Birth birth);
  void SpawnItemZadezedeFromUserZadezedes();
  void SpawnResourceZadezede(Engine::DateTime createdTime);
  void SpawnResourceZadezedeFromSetup();
  void SpawnResourceZadezedeFromFinishedHomeScene(Engine::DateTime finished);
  void RegistCreatedResourceZadezede() const;

  Ref<Engine::Transform> playerTransform;
  Protocol::JobType playerJobType{};
  float spawnResourceZadezedeWait = 0;
  std::vector<Ref<Zadezede>> instances;  // in the order of their coming
  std::set<std::uint32_t> spawnedItemZadezedeIds;
};

}  // namespace Radez::QV::ZadezedeSystems
