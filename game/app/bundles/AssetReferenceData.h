#pragma once
#include <typeinfo>

#include "engine/core/Asset.h"
#include "engine/core/Scenes.h"
#include "engine/data/DateTime.h"
#include "engine/data/Hash128.h"
#include "game/app/bundles/AssetBundleDescriptor.h"
#include "game/app/bundles/AssetExceptions.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::AssetManagements {

// Loaded objects, the main one first. They live as long as somebody has this, until the memory cache destroys them.
class AssetReferenceData {
public:
  using Objects = std::vector<Ref<Engine::Object>>;

  explicit AssetReferenceData(Objects objects = {}, std::shared_ptr<Engine::AssetSet> keeper = {})
      : cacheObjects(std::move(objects)), keeper(std::move(keeper)) {}

  bool IsValid() const;
  void Invalid() { isValid = false; }

  // As what the caller knows it to be, or a component of it; std::bad_cast when it is not. None when there are no objects.
  template <class T>
  Ref<T> GetObject(std::size_t index = 0) const {
    return cacheObjects.empty() ? Ref<T>() : As<T>(cacheObjects.at(index));
  }
  // The first of that name, or none.
  template <class T>
  Ref<T> GetObject(std::string_view objectName) const {
    for (const Ref<Engine::Object>& object : cacheObjects)
      if (object && object->Name() == objectName) return As<T>(object);
    return {};
  }
  template <class T>
  std::vector<Ref<T>> GetObjects() const {
    std::vector<Ref<T>> fitting;
    for (const Ref<Engine::Object>& object : cacheObjects)
      if (const Ref<T> found = object.As<T>()) fitting.push_back(found);
    return fitting;
  }
  const Objects& GetObjects() const { return cacheObjects; }

  void DestroyCache();

private:
  template <class T>
  static Ref<T> As(const Ref<Engine::Object>& object) {
    if (!object) return {};
    if (const Ref<T> found = object.As<T>()) return found;
    const Ref<SceneObject> host = object.As<SceneObject>();
    const Ref<T> part = host ? host->GetComponent<T>() : Ref<T>();
    if (!part) throw std::bad_cast();
    return part;
  }

  Objects cacheObjects;
  std::shared_ptr<Engine::AssetSet> keeper;
  bool isValid = true;
};

// What one bundle gave: shared by everybody who asked for it, and by the memory cache.
class AssetBundleReferenceData : public AssetReferenceData {
public:
  // Facts about a bundle that are the same however its load ends.
  struct Source {
    AssetBundleDescriptorPtr Descriptor;
    Engine::Hash128 Hash;
    Engine::DateTime ExpiredAt;
    std::vector<std::string> Dependencies;
    Engine::Path CacheFilePath;
  };
  explicit AssetBundleReferenceData(Source source, Objects objects = {}, std::shared_ptr<Engine::AssetSet> keeper = {})
      : AssetReferenceData(std::move(objects), std::move(keeper)), source(std::move(source)) {}
  AssetBundleReferenceData(Source source, Engine::Scene scene);

  const AssetBundleDescriptorPtr& Descriptor() const { return source.Descriptor; }
  void RegisterDescriptor(AssetBundleDescriptorPtr descriptor) { source.Descriptor = std::move(descriptor); }
  const std::string& Name() const { return source.Descriptor->Path(); }
  const Engine::Hash128& Hash() const { return source.Hash; }
  const std::vector<std::string>& Dependencies() const { return source.Dependencies; }
  const Engine::Path& CacheFilePath() const { return source.CacheFilePath; }

  // Why the bundle could not be loaded; null for one that was.
  const std::shared_ptr<const AssetBundleLoadException>& Exception() const { return exception; }
  void RegisterException(std::shared_ptr<const AssetBundleLoadException> value) { exception = std::move(value); }

  // A bundle with a scene is delivered when its scene stands beside the others.
  bool IsScene() const { return !sceneName.empty(); }
  const std::string& SceneName() const { return sceneName; }
  bool IsSceneValid() const { return scene.IsValid(); }
  bool IsSceneLoaded() const { return scene.IsLoaded(); }

  // By the server's clock; without a date it never expires.
  bool IsExpired() const;
  void RefreshExpiredAt(Engine::DateTime expiredAt) { source.ExpiredAt = expiredAt; }

private:
  Source source;
  std::shared_ptr<const AssetBundleLoadException> exception;
  Engine::Scene scene;
  std::string sceneName;
};
using AssetBundleReferenceDataPtr = std::shared_ptr<AssetBundleReferenceData>;

}  // namespace Radez::QV::AssetManagements
