#pragma once
// Effects, projectiles, characters and plates come and go many times a second. They are copies of templates that rest in a pool between two
// uses:
//
//   class PoolableDamageUI : public ObjectPooling::Poolable<PoolableDamageUI> { ... };
//
//   const Ref<PoolableDamageUI> plate = pools.Rent(damageTemplate);
//   plate->ReturnToPool();
#include "engine/core/OrderedMap.h"
#include "engine/reactive/ObjectPool.h"
#include "game/foundation/objects/ObjectExtensions.h"

namespace Radez::QV::ObjectPooling {

template <class T>
class Pool;

// What a pooled object has on it.
template <class T>
class Poolable : public Engine::Component {
public:
  const std::shared_ptr<QV::ObjectPooling::Pool<T>>& Pool() const { return pool; }  // none for one that stands in a scene by itself
  bool IsPooledInstance() const { return isPooledInstance; }                        // it rests
  void ReturnToPool() {
    if (!pool) return this->Host()->SetActive(false);  // it was placed in its scene
    // The last of a forgotten pool keeps it until it has returned.
    const auto keeper = pool;
    keeper->Return(Ref<T>(static_cast<T*>(this)));
  }

protected:
  virtual void AwakeByObjectPool() {}      // once, when the pool has made it
  virtual void OnDestroyByObjectPool() {}  // the pool discards it
  virtual void OnEnableByObjectPool() {}   // at each rent
  virtual void OnDisableByObjectPool() {}  // at each return
  virtual void OnPreloadByObjectPool() {}  // it goes to rest without having been rented

private:
  friend class QV::ObjectPooling::Pool<T>;
  std::shared_ptr<QV::ObjectPooling::Pool<T>> pool;
  bool isPooledInstance = false;
};

// Copies of one template.
template <class T>
class Pool : public Engine::ObjectPool<T>, public std::enable_shared_from_this<Pool<T>> {
public:
  explicit Pool(Ref<T> original) : original(std::move(original)) {}
  const Ref<T>& Original() const { return original; }

protected:
  virtual Ref<T> Instantiate() { return Engine::Instantiate(original); }
  virtual void Destroy(T& instance) { Engine::Destroy(Ref<SceneObject>(instance.Host())); }
  virtual void SetActive(T& instance, bool isActive) { instance.Host()->SetActive(isActive); }

  Ref<T> CreateInstance() override {
    const Ref<T> instance = Instantiate();
    Poolable<T>& poolable = *instance;
    poolable.pool = this->shared_from_this();
    poolable.isPooledInstance = true;
    poolable.AwakeByObjectPool();
    return instance;
  }
  void OnBeforeRent(T& instance) override {
    SetActive(instance, true);
    Poolable<T>& poolable = instance;
    poolable.isPooledInstance = false;
    poolable.OnEnableByObjectPool();
  }
  void OnBeforeReturn(T& instance) override {
    Poolable<T>& poolable = instance;
    if (poolable.isPooledInstance) {
      poolable.OnPreloadByObjectPool();
    } else {
      poolable.OnDisableByObjectPool();
      poolable.isPooledInstance = true;
    }
    SetActive(instance, false);
  }
  void OnClear(T& instance) override {
    Poolable<T>& poolable = instance;
    poolable.OnDestroyByObjectPool();
    poolable.isPooledInstance = false;
    poolable.pool = nullptr;
    Destroy(instance);
  }

private:
  Ref<T> original;
};

// A pool for each template.
template <class T>
class ObjectPools {
public:
  // None without a template.
  Ref<T> Rent(const Ref<SceneObject>& original) { return original ? GetPool(original)->Rent() : Ref<T>(); }
  std::shared_ptr<Pool<T>> GetPool(const Ref<SceneObject>& original) {
    auto& pool = pools[original];
    if (!pool) pool = std::make_shared<Pool<T>>(ExtensionMethods::RequireComponent<T>(original));
    return pool;
  }
  // Discards what rests and forgets the pools.
  void Clear() {
    for (const auto& [original, pool] : std::exchange(pools, {})) pool->Clear();
  }

private:
  Engine::OrderedMap<Ref<SceneObject>, std::shared_ptr<Pool<T>>> pools;
};

}  // namespace Radez::QV::ObjectPooling
