/*
 * Carries one call for bundles from the look into the manifest to the end of its stream. Execute
 * registers the bundles with what they need, starts a routine for each that waits, and when the
 * last has ended the request either completes or asks the player; a retry goes through Execute
 * again with what was not yet delivered. The routines share the scheduler, the pipelines and the
 * exceptions. Listeners may cancel in the middle of a delivery, so the order of the steps around
 * each delivery matters.
 */
#include "game/app/bundles/AssetBundleLoadRequest.h"

#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "game/app/boot/AppInfo.h"
#include "game/foundation/time/Times.h"
#include "game/net/ErrorPrompts.h"
#include "game/net/ObservableWebRequest.h"

namespace Radez::QV::AssetManagements {
namespace {

using ExceptionPtr = std::shared_ptr<const AssetBundleLoadException>;

// Rethrows the exception to sort it by type. One that is already an AssetBundleLoadException keeps
// its own code and names; others are wrapped under the name of this bundle, as Timeout, DiskFull
// or Unknown. Ask later looks into the wrapped one for trouble with the disk.
ExceptionPtr ConvertException(const std::exception_ptr& exception, const std::string& assetBundleName) {
  ErrorCodeID code = Networking::IsDiskFull(exception) ? ErrorCodeID::DiskFull : ErrorCodeID::Unknown;
  try {
    std::rethrow_exception(exception);
  } catch (const AssetBundleLoadException& known) {
    return std::make_shared<AssetBundleLoadException>(known);
  } catch (const Networking::WebRequestTimeoutException&) { code = ErrorCodeID::Timeout; } catch (...) {
  }
  return std::make_shared<AssetBundleLoadException>(exception, code, std::vector{assetBundleName});
}

bool Contains(const std::vector<std::string>& names, const std::string& name) { return std::ranges::find(names, name) != names.end(); }

// Where nothing can be written, a bundle serves from where it came to, and is fetched again the next time. A full disk is the player's to
// clear, and who only downloads wants the file.
void KeepFile(AssetBundleLoadScheduleData& schedule) {
  try {
    AssetBundleFileCache::MoveCacheFile(schedule.TemporaryCacheFilePath, schedule.PersistentCacheFilePath);
  } catch (const Engine::FileError& error) {
    if (schedule.IsDownloadOnly || Networking::IsDiskFull(std::current_exception())) throw;
    Engine::Log::Warn("A bundle is not kept: {}", error.what());
    // LoadAssetBundleFile opens whatever this path names, so from here on the bundle is read from
    // its temporary file. That file has to last until the bundles are unloaded.
    schedule.PersistentCacheFilePath = schedule.TemporaryCacheFilePath;
  }
}

// Holds one loading place for as long as it is in scope, and gives it back when an exception
// leaves the scope too. It cannot be copied, because a copy would give back a place it had not
// taken.
class LoadingPlace {
public:
  explicit LoadingPlace(AssetBundleFileLoader& loader) : loader(loader) { loader.IncrementLoadingCount(); }
  LoadingPlace(const LoadingPlace&) = delete;
  ~LoadingPlace() { loader.DecrementLoadingCount(); }

private:
  AssetBundleFileLoader& loader;
};

}  // namespace

AssetBundleManager::LoadRequest::LoadRequest(AssetBundleManager& manager, const AssetBundleList& bundles, const LoadOptions& options,
                                             bool isDownloadOnly, bool isFlatDownload)
    : manager(manager),
      options(options),
      isDownloadOnly(isDownloadOnly),
      canFlatDownload(isDownloadOnly && isFlatDownload),
      expiredAt(TimeManagements::Times::Now() + std::chrono::seconds(manager.memoryCacheExpiredSeconds)) {
  // The path is the key, so a bundle named twice in the call is loaded once.
  for (const AssetBundleDescriptorPtr& bundle : bundles) descriptors.Set(bundle->Path(), bundle);
}

// --- Before: what must be fetched, and what is there already ---

void AssetBundleManager::LoadRequest::PrepareScheduler() {
  // A retry comes through here too, and an exception left from the try before would make it ask
  // the player again even if everything succeeds.
  exceptions.clear();
  criticalException = nullptr;
  scheduler.Initialize();
  for (const auto& [name, descriptor] : descriptors) {
    // The empty path marks a bundle that the caller asked for. In the calls further down, the last
    // name on the path is the one that needs the bundle.
    Path path;
    if (!resolvedAssetBundles.contains(name)) RegisterAssetBundle(descriptor, path);
  }
}

// Tells whether the bundle must be read from its file.
bool AssetBundleManager::LoadRequest::RegisterAssetBundle(const AssetBundleDescriptorPtr& descriptor, Path& path) {
  const std::string& name = descriptor->Path();
  const bool isDependencyAsset = !path.empty();
  const std::string source = isDependencyAsset ? path.back() : std::string();
  const auto entry = manager.manifestCache.GetManifestCache(name);
  if (!entry) {
    // The bundle gets neither a status nor a schedule, so nobody waits for it. The exception stays
    // in the list and is looked at when the other bundles have ended.
    RegisterException(std::make_shared<AssetBundleLoadException>(
        Engine::Format("マニフェストデータが存在しません\n対象のAssetBundleを含んでいないAssetBundleKeyの可能性があります\nKey : {0}",
                       manager.nowAssetBundleKey),
        ErrorCodeID::Fatal, std::vector{name}));
    return false;
  }
  scheduler.RegisterLoadStatus(name);
  // When A and B both need C, the second visit just adds B to the sources of C and does not go
  // down into the needs of C again.
  if (const auto known = scheduler.GetSchedule(name); known && known->IsDependencyAsset && isDependencyAsset) {
    known->DependenceSources.insert(source);
    return true;
  }

  const bool isFileCached = AssetBundleFileCache::IsDownloadedAssetBundle(entry->PersistentAssetBundleCacheFilePath);
  // A bundle can come from memory when the caller wants its contents, they are there under the
  // same hash, and the files of what it needs are on the device. One that is needed by another is
  // not usable in this sense: the other needs it open, so it is read from its file.
  const bool isUsable = !isDownloadOnly && !isDependencyAsset && manager.memoryCache.IsAvailableMemoryCacheData(name, entry->Hash) &&
                        !IsDirtyDependencies(name);
  bool isDirty = !isFileCached || !isUsable;

  // A flat download takes the named bundles alone, without what they need.
  std::vector<std::string> dependencies = canFlatDownload ? std::vector<std::string>() : manager.manifestCache.GetDependencies(name);
  std::erase(dependencies, "");
  if (isDirty) {
    // The path keeps a ring from being walked forever: if A needs B and B needs A, B finds A on
    // the path and stops there. Push and pop must stay a pair, since the last name also serves as
    // the source for the next bundle down.
    path.push_back(name);
    for (const std::string& dependency : dependencies)
      if (!Contains(path, dependency)) isDirty |= RegisterAssetBundle(std::make_shared<AssetBundleDescriptor>(dependency), path);
    path.pop_back();
  }
  // Of two bundles that need each other, only one waits.
  std::erase_if(dependencies, [&](const std::string& dependency) {
    // If "a" and "b" need each other, "a" drops "b" from its list, while "b" keeps "a" because "b"
    // < "a" is false. So "b" waits for "a"; with both entries kept, each would wait for the other
    // without end.
    return dependency == name || (name < dependency && Contains(manager.manifestCache.GetAllDependencies(dependency), name));
  });

  scheduler.RegisterLoadSchedule({.Descriptor = descriptor,
                                  .Hash = entry->Hash,
                                  .FileName = entry->FileName,
                                  .ExpiredAt = expiredAt,
                                  .Dependencies = std::move(dependencies),
                                  .DependenceSources = {},
                                  .IsDownloadOnly = isDownloadOnly,
                                  .IsDependencyAsset = isDependencyAsset,
                                  .IsFileCached = isFileCached,
                                  .IsDirty = isDirty,
                                  .IgnoreFileCache = descriptor->IgnoreFileCache(),
                                  .PersistentCacheFilePath = entry->PersistentAssetBundleCacheFilePath,
                                  .TemporaryCacheFilePath = entry->TemporaryAssetBundleCacheFilePath},
                                 source);
  return isDirty;
}

bool AssetBundleManager::LoadRequest::IsDirtyDependencies(const std::string& assetBundleName) const {
  // One that the manifest does not know counts as missing too.
  return std::ranges::any_of(manager.manifestCache.GetAllDependencies(assetBundleName), [this](const std::string& dependency) {
    const auto entry = manager.manifestCache.GetManifestCache(dependency);
    return !entry || !AssetBundleFileCache::IsDownloadedAssetBundle(entry->PersistentAssetBundleCacheFilePath);
  });
}

// --- The road of each bundle ---

void AssetBundleManager::LoadRequest::Execute() {
  PrepareScheduler();
  manager.fileLoader.Reset();
  manager.downloadProgress.Set(0);
  const std::vector<AssetBundleLoadScheduleDataPtr> schedules = scheduler.GetSchedules(LoadStatusType::Wait);
  // A request cancelled before its turn arrives here with isCancel set and ends without starting a
  // routine. The empty case must be handled here, because the end is otherwise noticed when a
  // status changes.
  if (isCancel || schedules.empty()) return OnFinishedLoadAssetBundles();
  // Every bundle is entered before the first routine starts, so that a Cancel out of an early
  // delivery also reaches those that have not begun.
  for (const auto& schedule : schedules) pipelines.Set(schedule->AssetBundleName(), {schedule, {}});
  for (const auto& schedule : schedules) {
    // One that was ready at once may have led somebody to cancel the others.
    if (!pipelines.Has(schedule->AssetBundleName())) continue;
    const Routine routine = LoadAssetBundle(schedule);
    // The routine may have run to its end within the call and removed its entry already. The
    // handle is therefore stored only where the entry still exists.
    if (Pipeline* pipeline = pipelines.Find(schedule->AssetBundleName())) pipeline->routine = routine;
  }
}

Routine AssetBundleManager::LoadRequest::LoadAssetBundle(AssetBundleLoadScheduleDataPtr schedule) {
  const std::string& name = schedule->AssetBundleName();
  AssetBundleFileLoader& loader = manager.fileLoader;
  AssetBundleReferenceDataPtr asset;
  std::exception_ptr exception;
  try {
    if (!manager.manifestCache.IsExist(name))
      throw AssetBundleLoadException("マニフェストに存在しないAssetBundle名です", ErrorCodeID::Invalid, {name});
    if (!schedule->Hash.IsValid())
      throw AssetBundleLoadException("無効なハッシュのAssetBundleです\n対象のAssetBundleファイルが存在しない可能性があります",
                                     ErrorCodeID::Invalid, {name});
    // A cached file skips the download, whatever IsDirty says: that flag is about reading the
    // contents again.
    if (!schedule->IsFileCached) {
      co_await loader.DownloadAssetBundle(manager.nowAssetBundleKey, schedule);
      KeepFile(*schedule);
    }
    if (schedule->IsFileCached && !schedule->IsDirty) asset = manager.memoryCache.TryGetMemoryCacheData(name, schedule->Hash);
    if (asset) {
      asset->RegisterDescriptor(schedule->Descriptor);
      asset->RefreshExpiredAt(schedule->ExpiredAt);
    } else if (schedule->IsDownloadOnly) {
      // A mere download has no contents to hand out. This reference carries the source and no
      // assets.
      asset = std::make_shared<AssetBundleReferenceData>(schedule->Source());
    } else {
      // Dependencies come before the place. With a single place, a bundle that held it while
      // waiting for another would keep that other from ever loading.
      co_await scheduler.WaitDependenciesDataLoad(schedule);
      // Others may have been woken for the same place.
      do co_await loader.WaitConcurrentLoading();
      while (!loader.HasFreePlace());
      // No wait may come between the last check and this line, or somebody else could take the
      // place in between. It is held while the file is opened and its contents are loaded.
      const LoadingPlace place(loader);
      const Engine::BundlePtr bundle = (co_await loader.LoadAssetBundleFile(schedule)).value();
      // Registered before the contents are loaded, so that UnloadAllBundles finds the bundle even
      // when that loading fails.
      scheduler.RegisterLoadedBundle(name, bundle);
      asset = (co_await loader.LoadAssetBundle(bundle, schedule)).value();
    }
  } catch (...) { exception = std::current_exception(); }

  // The entry goes first, or a listener that cancels during the report would have this bundle
  // reported a second time as cancelled. The report stands outside the try, so an exception from a
  // listener is not taken for a failed load.
  pipelines.Remove(name);
  if (exception)
    OnLoadAssetBundleFailed(exception, schedule);
  else
    OnLoadAssetBundleSucceeded(asset, schedule);
}

// Whoever hears of a bundle may leave, which cancels all that still runs, in the middle of these.
void AssetBundleManager::LoadRequest::OnLoadAssetBundleSucceeded(const AssetBundleReferenceDataPtr& asset,
                                                                 const AssetBundleLoadScheduleDataPtr& schedule) {
  if (asset) {
    if (!schedule->IsDependencyAsset) {
      resolvedAssetBundles.insert(schedule->AssetBundleName());
      loadAssetStream.OnNext(asset);
    }
    // Scenes are not put into the memory cache.
    if (schedule->IsCacheableMemory() && !asset->IsScene()) manager.memoryCache.AddMemoryCacheData(schedule->AssetBundleName(), asset);
  }
  // The status comes last, because it may end the whole request and close the stream; by then the
  // bundle has been delivered.
  EndOf(schedule, LoadStatusType::Open);
}

void AssetBundleManager::LoadRequest::OnLoadAssetBundleFailed(const std::exception_ptr& exception,
                                                              const AssetBundleLoadScheduleDataPtr& schedule) {
  const ExceptionPtr converted = ConvertException(exception, schedule->AssetBundleName());
  // A damaged file is downloaded again the next time.
  if (converted->Code == ErrorCodeID::AssetBundleFileLoad || converted->Code == ErrorCodeID::AssetFileLoad)
    AssetBundleFileCache::RemoveCache(schedule->PersistentCacheFilePath);
  // Listeners hear of a failure as a reference that carries the exception. The name is not added
  // to resolvedAssetBundles, so after a retry the same bundle can be delivered again, this time
  // with its contents.
  const auto failed = std::make_shared<AssetBundleReferenceData>(schedule->Source());
  failed->RegisterException(converted);
  loadAssetStream.OnNext(failed);
  // This must come before EndOf, which may finish the request at once and then decides by
  // criticalException.
  RegisterException(converted);
  EndOf(schedule, LoadStatusType::Failed);
}

void AssetBundleManager::LoadRequest::RegisterException(ExceptionPtr exception) {
  exceptions.push_back(exception);
  // The order of the ErrorCodeID values is the order of weight, and with equal codes the earlier
  // exception stays.
  if (!criticalException || exception->Code > criticalException->Code) criticalException = std::move(exception);
}

void AssetBundleManager::LoadRequest::EndOf(const AssetBundleLoadScheduleDataPtr& schedule, LoadStatusType status) {
  scheduler.ChangeLoadStatus(schedule->AssetBundleName(), status);
  if (scheduler.IsLoadedAll().Value()) OnFinishedLoadAssetBundles();
}

void AssetBundleManager::LoadRequest::Abandon() {
  // No status is changed here, so this does not lead to the end of the request or to a question.
  for (const auto& [name, pipeline] : std::exchange(pipelines, {})) pipeline.routine.Dispose();
}

void AssetBundleManager::LoadRequest::Cancel() {
  // Set before the reports below, so that the last of them completes the request and no popup
  // opens.
  isCancel = true;
  // The end of the request clears the manager's pointer to it, and a listener may let go of his
  // own. The keeper holds the object until the loop is through.
  const auto keeper = shared_from_this();
  // The map is emptied before anybody is told, so a listener that calls Cancel again finds nothing
  // left to report.
  for (const auto& [name, pipeline] : std::exchange(pipelines, {})) {
    pipeline.routine.Dispose();
    // The exception names no bundle, and DeleteFailedFiles therefore leaves the files of cancelled
    // bundles alone.
    OnLoadAssetBundleFailed(
        std::make_exception_ptr(AssetBundleLoadException("キャンセルされました", ErrorCodeID::Cancel, std::vector<std::string>())),
        pipeline.schedule);
  }
}

// --- After: the end, or a question to the player ---

void AssetBundleManager::LoadRequest::OnFinishedLoadAssetBundles() {
  // Failed files are deleted in each case, also when the request was cancelled or ignores errors.
  if (criticalException) DeleteFailedFiles();
  if (!criticalException || isCancel || options.IsIgnoreError) return Complete();
  Ask();
}

Routine AssetBundleManager::LoadRequest::Ask() {
  const Networking::ErrorPrompts& prompts = Networking::ErrorPrompts::Get();
  const ErrorCodeID code = criticalException->Code;
  if (code == ErrorCodeID::Fatal) {
    co_await Engine::Ended(prompts.OpenBackToTitlePopup("", Engine::Localize("Messages/UnexpectedError_Message")).First());
    manager.CancelAll();
    // The pipelines have all ended by now, so a Cancel that reaches this request just sets the
    // mark. The second call then sees it and completes.
    if (!isOver) OnFinishedLoadAssetBundles();
    co_return;
  }
  // The disk also fails the bundles that need the one it refused, and theirs is the worse code.
  std::optional<std::string> message;
  // The first exception with a message about the disk wins. Without one, the worst code chooses
  // between the text for a timeout and the general one.
  for (const ExceptionPtr& each : exceptions)
    if (!message) message = Networking::DiskTrouble(each->Inner());
  if (!message)
    message = Engine::Localize(code == ErrorCodeID::Timeout ? "Messages/DownloadError_Message" : "Messages/LoadingError_Message");
  const auto answer = co_await Engine::Outcome(prompts.OpenRetryPopup("", *message).First());
  // A popup that was swept away with its scene leaves nobody who waits for the bundles.
  if (!answer.Value.value_or(false)) isCancel = true;
  // Must come before Execute, which clears the table in which the open bundles are listed. After a
  // "no", Execute finds isCancel set and completes the request.
  UnloadBundles();
  Execute();
}

// What came with this request and did not serve.
void AssetBundleManager::LoadRequest::DeleteFailedFiles() const {
  // A file that was already cached when the bundle was registered is kept here. A name without a
  // schedule, such as one the manifest does not know, is passed over.
  for (const ExceptionPtr& exception : exceptions)
    for (const std::string& name : exception->AssetBundleNames)
      if (const auto schedule = scheduler.GetSchedule(name); schedule && !schedule->IsFileCached)
        AssetBundleFileCache::RemoveCache(schedule->PersistentCacheFilePath);
}

void AssetBundleManager::LoadRequest::Complete() {
  // Listeners can cause a second call while the first still runs; that one returns here, so the
  // stream is closed once.
  if (std::exchange(isOver, true)) return;
  const auto keeper = shared_from_this();
  loadAssetStream.OnCompleted();
  UnloadBundles();
  for (const auto& schedule : scheduler.GetSchedules())
    if (schedule->IgnoreFileCache) AssetBundleFileCache::RemoveCache(schedule->PersistentCacheFilePath);
  // The manager may already hold another request, and that one must stay.
  if (manager.currentLoadRequest == keeper) manager.currentLoadRequest = nullptr;
}

// What was loaded from them lives on.
void AssetBundleManager::LoadRequest::UnloadBundles() {
  // The bundles go before the files, since KeepFile may have left one to be read from its
  // temporary file.
  scheduler.UnloadAllBundles();
  AssetBundleFileCache::RemoveTemporaryFiles();
}

}  // namespace Radez::QV::AssetManagements
