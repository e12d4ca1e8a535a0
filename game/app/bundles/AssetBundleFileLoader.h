#pragma once
#include <list>

#include "game/app/bundles/AssetBundleLoadScheduler.h"

namespace Radez::QV::AssetManagements {

// Downloads, opens and loads bundles, no more at a time than the device bears. Whoever leaves one of the streams gives back his place.
class AssetBundleFileLoader {
public:
  static constexpr int UpperLimitConcurrentDownloadCount = 10000;
  static constexpr int UpperLimitConcurrentLoadingCount = 10000;
  static constexpr int UpperLimitConcurrentLoadingFileCountPerFrame = 10000;
  static constexpr Seconds FileLoadingTimeout = 60s;

  int MaxConcurrentDownloadCount() const { return maxConcurrentDownloadCount; }
  void SetMaxConcurrentDownloadCount(int value);
  // 0: any number.
  int MaxConcurrentLoadingCount() const { return maxConcurrentLoadingCount; }
  void SetMaxConcurrentLoadingCount(int value);
  // After so many files a frame passes before the next is opened. 0: never.
  int MaxConcurrentLoadingFileCountPerFrame() const { return maxConcurrentLoadingFileCountPerFrame; }
  void SetMaxConcurrentLoadingFileCountPerFrame(int value);

  void Reset() { totalLoadingFileCount = 0; }

  // Into the schedule's temporary file.
  Observable<Engine::Path> DownloadAssetBundle(const std::string& assetBundleKey, const AssetBundleLoadScheduleDataPtr& scheduleData);

  // Before a bundle is opened. The place is taken until it is given back.
  Observable<Unit> WaitConcurrentLoading() const;
  bool HasFreePlace() const { return maxConcurrentLoadingCount == 0 || nowLoadingCount < maxConcurrentLoadingCount; }
  void IncrementLoadingCount() { ++nowLoadingCount; }
  void DecrementLoadingCount() { --nowLoadingCount; }

  // Files are opened in the order in which they were asked for.
  Observable<Engine::BundlePtr> LoadAssetBundleFile(const AssetBundleLoadScheduleDataPtr& scheduleData);
  // What is in it, or its scene. Null for a bundle that only others need.
  Observable<AssetBundleReferenceDataPtr> LoadAssetBundle(const Engine::BundlePtr& bundle,
                                                          const AssetBundleLoadScheduleDataPtr& scheduleData);

private:
  Observable<Unit> WaitConcurrentLoadingFiles();

  int maxConcurrentDownloadCount = 60;
  int maxConcurrentLoadingCount = 0;
  int maxConcurrentLoadingFileCountPerFrame = 0;
  int nowDownloadCount = 0;
  int nowLoadingCount = 0;
  int totalLoadingFileCount = 0;  // since the last reset
  std::list<int> pendingLoadFiles;
  int lastTicket = 0;
};

}  // namespace Radez::QV::AssetManagements
