#pragma once
// Effects that are known by settings, each with a pool of its own that can be filled ahead and emptied as a whole.
#include "game/foundation/objects/PoolableEffect.h"

namespace Radez::QV::EffectControllers {

class EffectSetting : public Engine::Asset {
  FIELDS(EffectSetting, (Ref<SceneObject>, effect), (int, preloadingCount))

public:
  const Ref<SceneObject>& Effect() const { return effect; }
  int PreloadingCount() const { return preloadingCount; }
  bool HasPreloadingCount() const { return preloadingCount > 0; }
};

class EffectPackage : public Engine::Asset {
public:
  struct PackedEffect {
    FIELDS(PackedEffect, (Ref<EffectSetting>, setting))
  };
  const std::vector<PackedEffect>& Contents() const { return contents; }

private:
  FIELDS(EffectPackage, (std::vector<PackedEffect>, contents))
};

// Hands out copies of one template, and remembers them.
class PoolableEffectSpawner {
public:
  using Effect = ObjectPooling::PoolableEffect;

  explicit PoolableEffectSpawner(const Ref<SceneObject>& original, Ref<EffectSetting> setting = {});
  explicit PoolableEffectSpawner(const Ref<EffectSetting>& setting) : PoolableEffectSpawner(setting->Effect(), setting) {}

  Ref<SceneObject> Original() const { return pool->Original()->Host(); }
  const Ref<EffectSetting>& Setting() const { return setting; }
  int SpawnedCount() const;  // that are in use

  Ref<Effect> Spawn();
  void Clear(bool includeSpawned);  // destroys those that rest, and those in use if asked to
  Observable<Unit> PreloadAsync();  // as many as its setting says, one a frame
  Observable<Unit> PreloadAsync(int count, int threshold) { return pool->Preload(count, threshold); }

private:
  std::shared_ptr<ObjectPooling::Pool<Effect>> pool;
  Ref<EffectSetting> setting;
  std::vector<Ref<Effect>> poolables;
};
using PoolableEffectSpawnerPtr = std::shared_ptr<PoolableEffectSpawner>;

// One spawner for each template, as long as the app runs.
struct EffectSpawners {
  // Decides what becomes of a template that has its spawner already. Without one, that stays.
  using Overwriter = std::function<PoolableEffectSpawnerPtr(const PoolableEffectSpawnerPtr& existing, const Ref<EffectSetting>& setting)>;

  static PoolableEffectSpawnerPtr Get(const Ref<SceneObject>& original);
  static void Import(const Ref<EffectSetting>& setting, const Overwriter& overwriter = {});
  static void Import(const Ref<EffectPackage>& package, const Overwriter& overwriter = {});
  static Ref<ObjectPooling::PoolableEffect> Spawn(const Ref<SceneObject>& original) { return Get(original)->Spawn(); }
  static void Clear(bool includeSpawned);
  static Observable<Unit> PreloadAsync();  // all at the same time
};

}  // namespace Radez::QV::EffectControllers
