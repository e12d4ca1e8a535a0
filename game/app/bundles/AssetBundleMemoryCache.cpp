/*
 * Keeps loaded bundles by name and limits how many of each category stay. AddMemoryCacheData puts
 * an entry in the map, moves its name to the front of its category and tells the streams of
 * FindCacheData. It evicts nothing itself; that waits for a call such as
 * RemoveCachesIfCategoryMemoryFull or RemoveInvalidCaches. The map and the name lists are separate
 * books: RemoveAll takes a name out of both, RemoveCache out of the map only.
 */
#include "game/app/bundles/AssetBundleMemoryCache.h"

#include "engine/data/content/BuiltIn.h"
#include "engine/device/Device.h"
#include "game/foundation/Extensions.h"

namespace Radez::QV::AssetManagements {

REGISTER(AssetBundleMemoryCacheSettings)

AssetBundleLeastRecentlyUsed::AssetBundleLeastRecentlyUsed(const Ref<AssetBundleMemoryCacheSettings>& settings) {
  // Without settings there are no categories, so Find returns null and nothing is limited.
  if (!settings) return;
  float capacity = static_cast<float>(Engine::Device::Facts().Memory) * settings->cacheCapacity;
  if (settings->mostCapacity > 0) capacity = std::min(capacity, settings->mostCapacity);
  const auto add = [&](const AssetBundleMemoryCacheSettings::Category& category) {
    CategoryAccessInfo& info = categoryAccessInfos.emplace_back(CategoryAccessInfo{.category = category});
    const float usableMemorySize = capacity * category.cacheRatio;
    // With Memory 4000, cacheCapacity 0.1 and mostCapacity 300, capacity is 300; a cacheRatio of
    // 0.5 and a dataSize of 20 then give 7.5, so 7 files. Without a positive dataSize no limit is
    // set. The max keeps a negative quotient from being converted to an unsigned number.
    if (category.dataSize > 0) info.cacheableFileNum = static_cast<std::size_t>(std::max(usableMemorySize / category.dataSize, 0.0f));
  };
  for (const auto& category : settings->categories) add(category);
  add(settings->otherCategory);
}

// The first match wins, so a longer path has to stand before a shorter one that it begins with,
// and a category for which IsOtherCategory() holds hides those after it.
AssetBundleLeastRecentlyUsed::CategoryAccessInfo* AssetBundleLeastRecentlyUsed::Find(const std::string& assetBundleName) {
  const auto found = std::ranges::find_if(categoryAccessInfos, [&](const CategoryAccessInfo& info) {
    return info.category.IsOtherCategory() || ExtensionMethods::FastStartsWith(assetBundleName, info.category.path);
  });
  return found == categoryAccessInfos.end() ? nullptr : &*found;
}

void AssetBundleLeastRecentlyUsed::Access(const std::string& assetBundleName) {
  CategoryAccessInfo* info = Find(assetBundleName);
  if (!info) return;
  info->cachedAssetBundleNames.remove(assetBundleName);
  info->cachedAssetBundleNames.push_front(assetBundleName);
}

void AssetBundleLeastRecentlyUsed::Remove(const std::string& assetBundleName) {
  if (CategoryAccessInfo* info = Find(assetBundleName)) info->cachedAssetBundleNames.remove(assetBundleName);
}

// Takes from the back, thus the names whose last Access is longest ago. With a limit of 3 and E,
// D, C, B, A from front to back, A and then B are returned. They are struck from the lists here,
// so the caller has only the map left to clear.
std::vector<std::string> AssetBundleLeastRecentlyUsed::RemoveRecentlyUsedAssetBundleNames() {
  std::vector<std::string> removed;
  for (CategoryAccessInfo& info : categoryAccessInfos)
    while (info.cacheableFileNum && info.cachedAssetBundleNames.size() > *info.cacheableFileNum) {
      removed.push_back(info.cachedAssetBundleNames.back());
      info.cachedAssetBundleNames.pop_back();
    }
  return removed;
}

AssetBundleMemoryCache::AssetBundleMemoryCache()
    : leastRecentlyUsed(Engine::BuiltIn::Load<AssetBundleMemoryCacheSettings>("AssetManagements/AssetBundleMemoryCacheSettings")) {}

void AssetBundleMemoryCache::RemoveCache(const std::string& assetBundleName) {
  if (const auto entry = memoryCaches.Take(assetBundleName)) (*entry)->DestroyCache();
}

void AssetBundleMemoryCache::RemoveAllCaches() {
  replaced.clear();
  const auto entries = std::exchange(memoryCaches, {});
  for (const auto& [name, entry] : entries) entry->DestroyCache();
}

void AssetBundleMemoryCache::RemoveAll(const std::vector<std::string>& assetBundleNames) {
  for (const std::string& name : assetBundleNames) {
    leastRecentlyUsed.Remove(name);
    RemoveCache(name);
  }
}

void AssetBundleMemoryCache::RemoveInvalidCaches() {
  replaced.clear();
  // Collected first, since RemoveAll changes the map that this loop walks through.
  std::vector<std::string> names;
  for (const auto& [name, entry] : memoryCaches)
    if (!entry->IsValid() || entry->IsExpired()) names.push_back(name);
  RemoveAll(names);
}

void AssetBundleMemoryCache::RemoveExceptCaches(const std::vector<std::string>& assetBundleNames) {
  // An empty list removes nothing, rather than everything.
  if (assetBundleNames.empty()) return;
  const std::set<std::string> kept(assetBundleNames.begin(), assetBundleNames.end());
  std::vector<std::string> names;
  for (const auto& [name, entry] : memoryCaches)
    if (!kept.contains(name)) names.push_back(name);
  RemoveAll(names);
}

void AssetBundleMemoryCache::RemoveCachesIfCategoryMemoryFull() {
  for (const std::string& name : leastRecentlyUsed.RemoveRecentlyUsedAssetBundleNames()) RemoveCache(name);
}

void AssetBundleMemoryCache::InvalidCache(const std::string& assetBundleName) {
  // Only marks the entry: TryGetMemoryCacheData refuses it from now on, but it stays in the map
  // until it is removed or replaced.
  if (const AssetBundleReferenceDataPtr* entry = memoryCaches.Find(assetBundleName)) (*entry)->Invalid();
}

void AssetBundleMemoryCache::AddMemoryCacheData(const std::string& assetBundleName, const AssetBundleReferenceDataPtr& cacheData) {
  leastRecentlyUsed.Access(assetBundleName);
  // The old entry is not destroyed but held in replaced until RemoveInvalidCaches or
  // RemoveAllCaches runs. Adding the same pointer again puts nothing there.
  if (const AssetBundleReferenceDataPtr* old = memoryCaches.Find(assetBundleName); old && *old != cacheData) replaced.push_back(*old);
  memoryCaches.Set(assetBundleName, cacheData);
  // Told after the map is set, so a subscriber that looks the bundle up finds the new entry.
  onValueChanged.OnNext(cacheData);
}

AssetBundleReferenceDataPtr AssetBundleMemoryCache::TryGetMemoryCacheData(const std::string& assetBundleName,
                                                                          const Engine::Hash128& hash) const {
  const AssetBundleReferenceDataPtr* entry = memoryCaches.Find(assetBundleName);
  // Expiry is not asked here: an expired entry is still returned, while IsAvailableMemoryCacheData
  // says no to it.
  return entry && (*entry)->IsValid() && (*entry)->Hash() == hash ? *entry : nullptr;
}

bool AssetBundleMemoryCache::IsAvailableMemoryCacheData(const std::string& assetBundleName, const Engine::Hash128& hash) const {
  const AssetBundleReferenceDataPtr entry = TryGetMemoryCacheData(assetBundleName, hash);
  return entry && !entry->IsExpired();
}

Observable<AssetBundleReferenceDataPtr> AssetBundleMemoryCache::FindCacheData(const std::string& assetBundleName,
                                                                              const Engine::Hash128& hash, bool ignoreMemoryCache) const {
  return Engine::Defer([this, assetBundleName, hash, ignoreMemoryCache] {
    // Defer puts the lookup off until somebody subscribes. A null first value, from a miss or from
    // ignoreMemoryCache, is dropped by Where; later values come from AddMemoryCacheData.
    return onValueChanged.StartWith(ignoreMemoryCache ? nullptr : TryGetMemoryCacheData(assetBundleName, hash))
        .Where([assetBundleName, hash](const AssetBundleReferenceDataPtr& entry) {
          return entry && entry->Name() == assetBundleName && entry->Hash() == hash;
        });
  });
}

}  // namespace Radez::QV::AssetManagements
