#pragma once
#include "game/app/bundles/AssetBundleManager.h"

namespace Radez::QV::AssetManagements {

// One call for bundles. Each bundle, and each that it needs, runs on its own; when none is left that waits, the request ends, or the
// player is asked what to do about those that failed.
class AssetBundleManager::LoadRequest : public std::enable_shared_from_this<LoadRequest> {
public:
  LoadRequest(AssetBundleManager& manager, const AssetBundleList& bundles, const LoadOptions& options, bool isDownloadOnly,
              bool isFlatDownload);

  const Subject<AssetBundleReferenceDataPtr>& LoadAssetStream() const { return loadAssetStream; }
  bool IsEnableInputFilter() const { return options.IsEnableInputFilter; }
  bool IsCancel() const { return isCancel; }
  float DownloadProgress() const { return scheduler.DownloadProgress(); }

  void Execute();
  // What still runs is delivered as cancelled. Before its turn, a request is only marked.
  void Cancel();
  void Abandon();  // the manager goes: what runs ends, and nobody is told

private:
  struct Pipeline {
    AssetBundleLoadScheduleDataPtr schedule;
    Routine routine;
  };
  using Path = std::vector<std::string>;  // the bundles that led here, each needed by the one before

  void PrepareScheduler();
  bool RegisterAssetBundle(const AssetBundleDescriptorPtr& descriptor, Path& path);
  bool IsDirtyDependencies(const std::string& assetBundleName) const;

  Routine LoadAssetBundle(AssetBundleLoadScheduleDataPtr schedule);
  void OnLoadAssetBundleSucceeded(const AssetBundleReferenceDataPtr& asset, const AssetBundleLoadScheduleDataPtr& schedule);
  void OnLoadAssetBundleFailed(const std::exception_ptr& exception, const AssetBundleLoadScheduleDataPtr& schedule);
  void RegisterException(std::shared_ptr<const AssetBundleLoadException> exception);
  void EndOf(const AssetBundleLoadScheduleDataPtr& schedule, LoadStatusType status);

  void OnFinishedLoadAssetBundles();
  Routine Ask();
  void DeleteFailedFiles() const;
  void Complete();
  void UnloadBundles();

  AssetBundleManager& manager;
  Engine::OrderedMap<std::string, AssetBundleDescriptorPtr> descriptors;
  LoadOptions options;
  bool isDownloadOnly;
  bool canFlatDownload;
  Engine::DateTime expiredAt;
  Subject<AssetBundleReferenceDataPtr> loadAssetStream;
  AssetBundleLoadScheduler scheduler;
  std::set<std::string> resolvedAssetBundles;  // delivered; a new try leaves them out
  std::vector<std::shared_ptr<const AssetBundleLoadException>> exceptions;
  std::shared_ptr<const AssetBundleLoadException> criticalException;  // the first of the worst
  Engine::OrderedMap<std::string, Pipeline> pipelines;                // that still run
  bool isCancel = false;
  bool isOver = false;
};

}  // namespace Radez::QV::AssetManagements
