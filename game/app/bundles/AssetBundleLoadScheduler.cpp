/*
 * Keeps the books of one request in two tables by bundle name: the schedule, which says how a
 * bundle is to be loaded, and the status, which also holds the opened bundle. Registering a status
 * raises the number of those that wait, and ChangeLoadStatus lowers it when a bundle ends; at zero
 * isLoadedAll becomes true. The routines of the bundles meet here, as each looks at the statuses
 * of those it needs. Initialize must come before a new round of registering.
 */
#include "game/app/bundles/AssetBundleLoadScheduler.h"

namespace Radez::QV::AssetManagements {

void AssetBundleLoadScheduler::Initialize() {
  loadSchedules.Clear();
  assetBundleLoadStatuses.Clear();
  waitingCount = 0;
  downloadableCount = 0;
  ResetLoadedCount();
}

void AssetBundleLoadScheduler::ResetLoadedCount() {
  downloadedCount = 0;
  // With no bundles registered this stays false, since ChangeLoadStatus is what sets it to true.
  // Whoever starts a request must look for the empty case himself.
  isLoadedAll.Set(false);
}

void AssetBundleLoadScheduler::RegisterLoadStatus(const std::string& assetBundleName) {
  // Asked before the operator below creates the entry. A bundle registered twice while it waits is
  // counted once; otherwise the count would not come back to zero.
  const bool isNew = !assetBundleLoadStatuses.Has(assetBundleName);
  Status& status = assetBundleLoadStatuses[assetBundleName];
  if (isNew || status.type != LoadStatusType::Wait) ++waitingCount;
  status.type = LoadStatusType::Wait;
}

void AssetBundleLoadScheduler::RegisterLoadSchedule(const AssetBundleLoadScheduleData& data, const std::string& dependenceSource) {
  AssetBundleLoadScheduleDataPtr& schedule = loadSchedules[data.AssetBundleName()];
  if (!schedule) {
    schedule = std::make_shared<AssetBundleLoadScheduleData>(data);
    // Counted for a new name only, so a bundle that several others need does not weigh more in the
    // progress.
    if (!data.IsFileCached) ++downloadableCount;
  } else if (schedule->IsDependencyAsset && !data.IsDependencyAsset) {
    // First needed by another, now asked for by the caller: the new data makes it a bundle whose
    // contents are delivered. Those that need it are saved over the assignment, which would wipe
    // them out.
    std::set<std::string> sources = std::move(schedule->DependenceSources);
    *schedule = data;
    schedule->DependenceSources = std::move(sources);
  } else {
    // A bundle that was asked for stays so when another turns out to need it, but it takes over
    // the new IsDirty. If A could come from memory and B then needs A, A is read from its file
    // after all.
    schedule->ExpiredAt = data.ExpiredAt;
    schedule->IsFileCached = data.IsFileCached;
    schedule->IsDirty = data.IsDirty;
  }
  if (!dependenceSource.empty()) schedule->DependenceSources.insert(dependenceSource);
}

AssetBundleLoadScheduler::Status& AssetBundleLoadScheduler::StatusOf(const std::string& assetBundleName) {
  Status* status = assetBundleLoadStatuses.Find(assetBundleName);
  // Changing an unknown name is an error, while IsStatusEqual simply answers false for it.
  if (!status) throw std::logic_error(assetBundleName + " is no bundle of this request");
  return *status;
}

void AssetBundleLoadScheduler::ChangeLoadStatus(const std::string& assetBundleName, LoadStatusType type) {
  Status& status = StatusOf(assetBundleName);
  // Going from Wait to Open lowers the count by one, and from Wait to Wait the two lines cancel
  // out.
  if (status.type == LoadStatusType::Wait) --waitingCount;
  if (type == LoadStatusType::Wait) ++waitingCount;
  status.type = type;
  // A download counts when its bundle is open, not when its file arrives, and a failed one does
  // not count. IsFileCached still tells the state at registration, so it marks the bundles that
  // had to be fetched.
  if (type == LoadStatusType::Open)
    if (const auto schedule = GetSchedule(assetBundleName); schedule && !schedule->IsFileCached) ++downloadedCount;
  isLoadedAll.Set(waitingCount == 0);
}

void AssetBundleLoadScheduler::RegisterLoadedBundle(const std::string& assetBundleName, Engine::BundlePtr bundle) {
  StatusOf(assetBundleName).bundle = std::move(bundle);
}

void AssetBundleLoadScheduler::UnloadBundle(const std::string& assetBundleName) {
  if (const Engine::BundlePtr& bundle = StatusOf(assetBundleName).bundle) bundle->Unload();
}

void AssetBundleLoadScheduler::UnloadAllBundles() {
  // The entries keep their pointers after this; Initialize is what drops them.
  for (const auto& [name, status] : assetBundleLoadStatuses)
    if (status.bundle) status.bundle->Unload();
}

AssetBundleLoadScheduleDataPtr AssetBundleLoadScheduler::GetSchedule(const std::string& assetBundleName) const {
  const AssetBundleLoadScheduleDataPtr* schedule = loadSchedules.Find(assetBundleName);
  return schedule ? *schedule : nullptr;
}

std::vector<AssetBundleLoadScheduleDataPtr> AssetBundleLoadScheduler::GetSchedules() const {
  std::vector<AssetBundleLoadScheduleDataPtr> schedules;
  for (const auto& [name, schedule] : loadSchedules) schedules.push_back(schedule);
  return schedules;
}

std::vector<AssetBundleLoadScheduleDataPtr> AssetBundleLoadScheduler::GetSchedules(LoadStatusType status) const {
  std::vector<AssetBundleLoadScheduleDataPtr> schedules = GetSchedules();
  std::erase_if(schedules, [&](const auto& schedule) { return !IsStatusEqual(schedule->AssetBundleName(), status); });
  return schedules;
}

std::vector<std::string> AssetBundleLoadScheduler::GetAssetBundleNames(LoadStatusType type) const {
  std::vector<std::string> names;
  for (const auto& [name, status] : assetBundleLoadStatuses)
    if (status.type == type) names.push_back(name);
  return names;
}

bool AssetBundleLoadScheduler::IsStatusEqual(const std::string& assetBundleName, LoadStatusType type) const {
  const Status* status = assetBundleLoadStatuses.Find(assetBundleName);
  return status && status->type == type;
}

float AssetBundleLoadScheduler::DownloadProgress() const {
  // Three of four downloads give 0.75. When everything was cached the answer is 0 and not 1, which
  // also avoids a division by zero.
  return downloadableCount == 0 ? 0 : std::clamp(static_cast<float>(downloadedCount) / static_cast<float>(downloadableCount), 0.0f, 1.0f);
}

Routine AssetBundleLoadScheduler::WaitDependenciesDataLoad(AssetBundleLoadScheduleDataPtr scheduleData) const {
  // Looks through the list anew in each frame until nothing in it waits. A name without a status
  // counts as ready, as happens with a bundle the manifest does not know.
  for (;;) {
    bool isWaiting = false;
    for (const std::string& dependency : scheduleData->Dependencies) {
      if (IsStatusEqual(dependency, LoadStatusType::Failed))
        throw AssetBundleLoadException("依存AssetBundleの読み込みに失敗したため、読み込みが中断されました",
                                       ErrorCodeID::AssetBundleFileLoad, scheduleData->AssetBundleName(), dependency);
      isWaiting = IsStatusEqual(dependency, LoadStatusType::Wait);
      // The first that still waits ends the look for this frame. With X waiting and Y behind it
      // failed, the failure of Y is thrown once X has ended.
      if (isWaiting) break;
    }
    if (!isWaiting) co_return;
    co_await Engine::NextFrame();
  }
}

}  // namespace Radez::QV::AssetManagements
