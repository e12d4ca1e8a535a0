#pragma once
#include <list>

#include "engine/reactive/Collections.h"
#include "game/app/bundles/AssetReferenceData.h"

namespace Radez::QV::AssetManagements {

// How much of the device's memory loaded bundles may keep. The built-in resource of this name.
struct AssetBundleMemoryCacheSettings : Engine::Asset {
  // Bundles whose names begin alike. Each of them is taken to need as much memory.
  struct Category {
    FIELDS(Category, (std::string, path), (float, cacheRatio), (float, dataSize))  // the share of the capacity; MB
    bool IsOtherCategory() const { return path.empty(); }
  };
  // The capacity is a share of the memory, and at most so many MB (0: any).
  FIELDS(AssetBundleMemoryCacheSettings, (float, cacheCapacity), (float, mostCapacity), (std::vector<Category>, categories),
         (Category, otherCategory))
};

// Remembers in which order bundles were used, apart for each category, and says which are too many.
class AssetBundleLeastRecentlyUsed {
public:
  // Without settings nothing is ever too much.
  explicit AssetBundleLeastRecentlyUsed(const Ref<AssetBundleMemoryCacheSettings>& settings);

  void Access(const std::string& assetBundleName);
  void Remove(const std::string& assetBundleName);
  // Takes out what is beyond the limit of its category; what was not used for the longest time comes first.
  std::vector<std::string> RemoveRecentlyUsedAssetBundleNames();

private:
  struct CategoryAccessInfo {
    AssetBundleMemoryCacheSettings::Category category;
    std::optional<std::size_t> cacheableFileNum;    // none: any number
    std::list<std::string> cachedAssetBundleNames;  // the latest first
  };
  CategoryAccessInfo* Find(const std::string& assetBundleName);

  std::vector<CategoryAccessInfo> categoryAccessInfos;  // the one for all others is the last
};

// Loaded bundles, handed out again while they are valid. They leave only at moments that the game chooses, and are destroyed then.
class AssetBundleMemoryCache {
public:
  AssetBundleMemoryCache();

  // Every entry that is added or takes the place of another.
  Observable<AssetBundleReferenceDataPtr> OnValueChanged() const { return onValueChanged; }

  void RemoveCache(const std::string& assetBundleName);
  void RemoveAllCaches();
  void RemoveInvalidCaches();
  void RemoveExceptCaches(const std::vector<std::string>& assetBundleNames);
  void RemoveCachesIfCategoryMemoryFull();
  // It is not handed out any more; what was loaded stays until the next removal.
  void InvalidCache(const std::string& assetBundleName);

  void AddMemoryCacheData(const std::string& assetBundleName, const AssetBundleReferenceDataPtr& cacheData);
  // Null unless there is a valid entry of this very hash.
  AssetBundleReferenceDataPtr TryGetMemoryCacheData(const std::string& assetBundleName, const Engine::Hash128& hash) const;
  bool IsAvailableMemoryCacheData(const std::string& assetBundleName, const Engine::Hash128& hash) const;
  // The present entry, unless it is to be ignored, and all later ones. Never ends.
  Observable<AssetBundleReferenceDataPtr> FindCacheData(const std::string& assetBundleName, const Engine::Hash128& hash,
                                                        bool ignoreMemoryCache) const;

private:
  void RemoveAll(const std::vector<std::string>& assetBundleNames);

  Engine::OrderedMap<std::string, AssetBundleReferenceDataPtr> memoryCaches;
  std::vector<AssetBundleReferenceDataPtr> replaced;  // the scene may still show them
  AssetBundleLeastRecentlyUsed leastRecentlyUsed;
  Subject<AssetBundleReferenceDataPtr> onValueChanged;
};

}  // namespace Radez::QV::AssetManagements
