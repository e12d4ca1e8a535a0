#pragma once
#include "engine/core/Component.h"

namespace Engine {

// Settings, pictures, sounds: what content describes and many share. Assets live in sets.
class Asset : public Object {
  friend class AssetSet;
  friend struct World;
  friend Ref<Asset> DuplicateAsset(const Ref<Asset>& asset, Component& owner);
  const ClassInfo* info = nullptr;
  bool isInline = false;  // written inside what uses it: copied with that, never shared
};

// All that came from one file. A set lives as long as somebody holds it, and keeps the sets that it refers into; its assets go with it.
class AssetSet : public std::enable_shared_from_this<AssetSet> {
public:
  AssetSet() = default;
  AssetSet(const AssetSet&) = delete;
  AssetSet& operator=(const AssetSet&) = delete;
  ~AssetSet();

  template <class T>
  Ref<T> Add(std::unique_ptr<T> asset, bool isInline = false) {
    T* added = asset.get();
    Take(std::move(asset), ClassOf<T>(), isInline);
    return Ref<T>(added);
  }
  Ref<Asset> Add(const ClassInfo& info, bool isInline = false);
  // A template: an object with all below it that stands in no scene.
  void AddTemplate(SceneObject& root);
  void Uses(std::shared_ptr<AssetSet> other);
  const std::vector<std::unique_ptr<Object>>& Assets() const { return assets; }

private:
  friend struct World;
  friend Ref<Asset> DuplicateAsset(const Ref<Asset>& asset, Component& owner);
  void Take(std::unique_ptr<Asset> asset, const ClassInfo& info, bool isInline);
  std::vector<std::unique_ptr<Object>> assets;
  std::vector<std::shared_ptr<AssetSet>> used;
};

// A new asset with the same fields; inner records are copied, references to other assets are shared. It goes with its owner.
Ref<Asset> DuplicateAsset(const Ref<Asset>& asset, Component& owner);
template <class T>
Ref<T> Duplicate(const Ref<T>& asset, Component& owner) {
  return DuplicateAsset(asset, owner).template As<T>();
}

}  // namespace Engine
