#pragma once
#include <set>

#include "engine/core/OrderedMap.h"
#include "engine/data/content/Bundle.h"
#include "game/app/bundles/AssetReferenceData.h"

namespace Radez::QV::AssetManagements {

enum class LoadStatusType : std::int32_t { Wait, Open, Failed };

// What is to be done for one bundle of a request.
struct AssetBundleLoadScheduleData {
  AssetBundleDescriptorPtr Descriptor;
  Engine::Hash128 Hash;
  std::string FileName;
  Engine::DateTime ExpiredAt;
  std::vector<std::string> Dependencies;  // none for a flat download
  std::set<std::string> DependenceSources;
  bool IsDownloadOnly = false;
  bool IsDependencyAsset = false;  // wanted only because others need it: it is opened, but nothing in it loaded
  bool IsFileCached = false;
  bool IsDirty = false;  // the memory cache cannot serve it
  bool IgnoreFileCache = false;
  Engine::Path PersistentCacheFilePath;
  Engine::Path TemporaryCacheFilePath;

  const std::string& AssetBundleName() const { return Descriptor->Path(); }
  bool IsCacheableMemory() const { return !IsDownloadOnly && !IsDependencyAsset; }
  AssetBundleReferenceData::Source Source() const { return {Descriptor, Hash, ExpiredAt, Dependencies, PersistentCacheFilePath}; }
};
using AssetBundleLoadScheduleDataPtr = std::shared_ptr<AssetBundleLoadScheduleData>;

// The book of one request: all bundles that it needs, and how far each has come.
class AssetBundleLoadScheduler {
public:
  void Initialize();
  void ResetLoadedCount();

  // Back to `Wait`.
  void RegisterLoadStatus(const std::string& assetBundleName);
  // A bundle that is wanted for itself and by others counts as wanted for itself.
  void RegisterLoadSchedule(const AssetBundleLoadScheduleData& data, const std::string& dependenceSource);
  void ChangeLoadStatus(const std::string& assetBundleName, LoadStatusType status);

  void RegisterLoadedBundle(const std::string& assetBundleName, Engine::BundlePtr bundle);
  void UnloadBundle(const std::string& assetBundleName);
  void UnloadAllBundles();

  AssetBundleLoadScheduleDataPtr GetSchedule(const std::string& assetBundleName) const;  // or null
  std::vector<AssetBundleLoadScheduleDataPtr> GetSchedules() const;
  std::vector<AssetBundleLoadScheduleDataPtr> GetSchedules(LoadStatusType status) const;
  std::vector<std::string> GetAssetBundleNames(LoadStatusType status) const;
  bool IsStatusEqual(const std::string& assetBundleName, LoadStatusType status) const;

  ReadOnlyProperty<bool> IsLoadedAll() const { return isLoadedAll; }
  float DownloadProgress() const;

  // Until what the bundle needs directly is open. Raises an AssetBundleLoadException when one of them failed.
  Routine WaitDependenciesDataLoad(AssetBundleLoadScheduleDataPtr scheduleData) const;

private:
  struct Status {
    LoadStatusType type = LoadStatusType::Wait;
    Engine::BundlePtr bundle;
  };
  Status& StatusOf(const std::string& assetBundleName);

  Engine::OrderedMap<std::string, AssetBundleLoadScheduleDataPtr> loadSchedules;
  Engine::OrderedMap<std::string, Status> assetBundleLoadStatuses;
  ReactiveProperty<bool> isLoadedAll{false};
  std::size_t waitingCount = 0;
  int downloadableCount = 0;
  int downloadedCount = 0;
};

}  // namespace Radez::QV::AssetManagements
