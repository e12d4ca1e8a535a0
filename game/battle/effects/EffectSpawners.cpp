/*
 * Keeps a map from effect template to spawner, each of which wraps a pool and lists the copies it
 * has handed out. Import puts spawners with settings into the map and has to come before
 * PreloadAsync, which fills only those that are there by then and whose setting has a count. Get
 * makes a missing spawner without a setting, so that one preloads nothing. Clear drops the whole
 * map, and later requests start with new spawners.
 */
#include "game/battle/effects/EffectSpawners.h"

#include "engine/core/Single.h"

namespace Radez::QV::EffectControllers {

REGISTER(EffectSetting)
REGISTER(EffectPackage)

namespace {

struct SpawnersByTemplate : Engine::OrderedMap<Ref<SceneObject>, PoolableEffectSpawnerPtr> {};

bool IsInUse(const Ref<ObjectPooling::PoolableEffect>& effect) { return effect && !effect->IsPooledInstance(); }

}  // namespace

PoolableEffectSpawner::PoolableEffectSpawner(const Ref<SceneObject>& original, Ref<EffectSetting> setting)
    : pool(std::make_shared<ObjectPooling::Pool<Effect>>(ExtensionMethods::RequireComponent<Effect>(original))),
      setting(std::move(setting)) {}

int PoolableEffectSpawner::SpawnedCount() const { return static_cast<int>(std::ranges::count_if(poolables, IsInUse)); }

Ref<PoolableEffectSpawner::Effect> PoolableEffectSpawner::Spawn() {
  const Ref<Effect> effect = pool->Rent();
  // The pool may rent out a copy that is listed already, and a second entry would make
  // SpawnedCount count it twice.
  if (std::ranges::find(poolables, effect) == poolables.end()) poolables.push_back(effect);
  return effect;
}

void PoolableEffectSpawner::Clear(bool includeSpawned) {
  // Destroyed copies and those at rest leave the list, so the loop below touches only copies in
  // use. The resting ones are left to the pool.
  std::erase_if(poolables, std::not_fn(IsInUse));
  if (includeSpawned)
    for (const Ref<Effect>& effect : std::exchange(poolables, {})) Engine::Destroy(Ref<SceneObject>(effect->Host()));
  pool->Clear();
}

Observable<Unit> PoolableEffectSpawner::PreloadAsync() {
  return setting && setting->HasPreloadingCount() ? PreloadAsync(setting->PreloadingCount(), 1) : Engine::ReturnUnit();
}

PoolableEffectSpawnerPtr EffectSpawners::Get(const Ref<SceneObject>& original) {
  PoolableEffectSpawnerPtr& spawner = Engine::Single<SpawnersByTemplate>()[original];
  if (!spawner) spawner = std::make_shared<PoolableEffectSpawner>(original);
  return spawner;
}

void EffectSpawners::Import(const Ref<EffectSetting>& setting, const Overwriter& overwriter) {
  auto& spawners = Engine::Single<SpawnersByTemplate>();
  // For a new template the lookup adds an empty entry, which the last line fills.
  PoolableEffectSpawnerPtr spawner = spawners[setting->Effect()];
  if (!spawner)
    spawner = std::make_shared<PoolableEffectSpawner>(setting);
  else if (overwriter)
    spawner = overwriter(spawner, setting);
  spawners[setting->Effect()] = std::move(spawner);
}

void EffectSpawners::Import(const Ref<EffectPackage>& package, const Overwriter& overwriter) {
  for (const EffectPackage::PackedEffect& packed : package->Contents()) Import(packed.setting, overwriter);
}

void EffectSpawners::Clear(bool includeSpawned) {
  for (const auto& [original, spawner] : std::exchange(Engine::Single<SpawnersByTemplate>(), {})) spawner->Clear(includeSpawned);
}

Observable<Unit> EffectSpawners::PreloadAsync() {
  std::vector<Observable<Unit>> preloads;
  for (const auto& [original, spawner] : Engine::Single<SpawnersByTemplate>()) preloads.push_back(spawner->PreloadAsync());
  return Engine::WhenAll(preloads).AsUnit();
}

}  // namespace Radez::QV::EffectControllers
