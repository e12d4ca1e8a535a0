/*
 * Gives the streams that download a bundle, open its file and take out its assets or its scene,
 * each step held back by its own limit. Downloads count themselves, and the opening of files goes
 * through a queue of tickets. The places for loading are merely counted here: whoever waits for
 * one must raise the count himself and lower it again. Waiting is done by asking a condition frame
 * by frame, so a place that comes free is seen by the next frame's check.
 */
#include "game/app/bundles/AssetBundleFileLoader.h"

#include "game/app/bundles/AssetBundleWebRequest.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"

namespace Radez::QV::AssetManagements {
namespace {

using Engine::Bundle;
using Engine::BundlePtr;
using SceneManagements::SceneRootManager;

// At once, or in the first frame in which it holds.
Observable<Unit> When(std::function<bool()> condition) {
  // Nothing is reserved by passing. Several who wait can pass in the same frame, so whoever takes
  // something must count it before the next one asks.
  return Engine::EveryFrame().StartWith({}).Where([condition = std::move(condition)] { return condition(); }).First();
}

// Scenes are loaded by the one who also unloads them. A request that was left meanwhile takes its scene along.
Routine LoadAssetSceneFile(BundlePtr bundle, AssetBundleLoadScheduleDataPtr scheduleData,
                           Engine::Observer<AssetBundleReferenceDataPtr> observer, Engine::CancelFlag cancelled) {
  // The name is the file name without folder and extension: "a/b/Stage.unity" gives "Stage". The
  // first scene of the bundle is the one that is loaded.
  const std::string sceneName = Engine::Path(bundle->ScenePaths().at(0)).stem();
  if (sceneName.empty()) throw AssetBundleLoadException("シーン名が空です", ErrorCodeID::AssetFileLoad, {scheduleData->AssetBundleName()});
  // The owner is read before the wait, because another scene root may be the current one by the
  // time the scene is there.
  const Ref<SceneManagements::SceneRoot> owner = SceneRootManager::Instance().NowSceneRoot();
  co_await SceneRootManager::Instance().LoadAdditiveScene(sceneName);
  // The load has already run to its end here, so the scene must be taken out again by hand. The
  // observer gets neither a value nor an end.
  if (cancelled) {
    if (owner) owner->RemoveAdditiveScene(sceneName);
    co_await Engine::Scenes::Unload(sceneName);
    co_return;
  }
  const Engine::Scene scene = Engine::Scenes::Find(sceneName);
  // Between two scenes nobody could own it.
  if (!owner || !scene.IsValid())
    throw AssetBundleLoadException("The scene was not loaded", ErrorCodeID::Cancel, {scheduleData->AssetBundleName()});
  observer.OnNext(std::make_shared<AssetBundleReferenceData>(scheduleData->Source(), scene));
  observer.OnCompleted();
}

Observable<AssetBundleReferenceDataPtr> LoadAssetFile(const BundlePtr& bundle, const AssetBundleLoadScheduleDataPtr& scheduleData) {
  // One null value is still sent, so that the request awaiting it goes on and marks the bundle as
  // open.
  if (scheduleData->IsDependencyAsset) return Engine::Return(AssetBundleReferenceDataPtr());
  return bundle->LoadAll().AsObservable().Select([scheduleData](const Bundle::Loaded& loaded) {
    if (loaded.Objects.empty())
      throw AssetBundleLoadException("AssetBundle内にアセットが存在しません", ErrorCodeID::AssetFileLoad,
                                     {scheduleData->AssetBundleName()});
    return std::make_shared<AssetBundleReferenceData>(scheduleData->Source(), loaded.Objects, loaded.Keeper);
  });
}

}  // namespace

void AssetBundleFileLoader::SetMaxConcurrentDownloadCount(int value) {
  // The lowest value is 1, since with 0 no download could pass the test "count < maximum". The two
  // setters below allow 0, which switches their limit off.
  maxConcurrentDownloadCount = std::clamp(value, 1, UpperLimitConcurrentDownloadCount);
}
void AssetBundleFileLoader::SetMaxConcurrentLoadingCount(int value) {
  maxConcurrentLoadingCount = std::clamp(value, 0, UpperLimitConcurrentLoadingCount);
}
void AssetBundleFileLoader::SetMaxConcurrentLoadingFileCountPerFrame(int value) {
  maxConcurrentLoadingFileCountPerFrame = std::clamp(value, 0, UpperLimitConcurrentLoadingFileCountPerFrame);
}

Observable<Engine::Path> AssetBundleFileLoader::DownloadAssetBundle(const std::string& assetBundleKey,
                                                                    const AssetBundleLoadScheduleDataPtr& scheduleData) {
  return When([this] { return nowDownloadCount < maxConcurrentDownloadCount; }).SelectMany([this, assetBundleKey, scheduleData] {
    // The count rises in the same step in which the condition held, so the next one who asks
    // already sees this download. Finally lowers it again on success, on failure and when the
    // listener leaves.
    ++nowDownloadCount;
    return Networking::AssetBundleWebRequest::GetAsync(assetBundleKey, scheduleData->AssetBundleName(),
                                                       scheduleData->TemporaryCacheFilePath)
        .Finally([this] { --nowDownloadCount; });
  });
}

Observable<Unit> AssetBundleFileLoader::WaitConcurrentLoading() const {
  return When([this] { return HasFreePlace(); });
}

Observable<Unit> AssetBundleFileLoader::WaitConcurrentLoadingFiles() {
  // Through Defer the ticket is drawn on subscription. A stream that was built but has no listener
  // does not stand in the queue.
  return Engine::Defer([this] {
    const int ticket = ++lastTicket;
    // The ticket stays in the list while its owner waits, so front() below has something to read.
    // Finally removes it by value, wherever it stands, so one who leaves from the middle does not
    // block those behind him.
    pendingLoadFiles.push_back(ticket);
    return When([this, ticket] { return pendingLoadFiles.front() == ticket; })
        .SelectMany([this] {
          // With a step of 3 the wait falls on totals of 0, 3 and 6, so the first file after a
          // reset waits a frame as well. The test for step > 0 also guards the remainder against a
          // division by zero.
          const int step = maxConcurrentLoadingFileCountPerFrame;
          return step > 0 && totalLoadingFileCount % step == 0 ? Engine::ReturnUnit().DelayFrames(1) : Engine::ReturnUnit();
        })
        .Finally([this, ticket] { pendingLoadFiles.remove(ticket); });
  });
}

Observable<BundlePtr> AssetBundleFileLoader::LoadAssetBundleFile(const AssetBundleLoadScheduleDataPtr& scheduleData) {
  return WaitConcurrentLoadingFiles().SelectMany([scheduleData] {
    // An open that yields null is turned into an exception with the code AssetBundleFileLoad, on
    // which the request deletes the cached file.
    return Engine::Bundles::Open(scheduleData->PersistentCacheFilePath, scheduleData->Hash)
        .AsObservable()
        .Do([scheduleData](const BundlePtr& bundle) {
          if (!bundle)
            throw AssetBundleLoadException("AssetBundleのロードに失敗しました", ErrorCodeID::AssetBundleFileLoad,
                                           {scheduleData->AssetBundleName()});
        });
  });
}

Observable<AssetBundleReferenceDataPtr> AssetBundleFileLoader::LoadAssetBundle(const BundlePtr& bundle,
                                                                               const AssetBundleLoadScheduleDataPtr& scheduleData) {
  // Counted at the call, before anybody listens to the result. The queue for opening files reads
  // this total to decide on its frame of delay.
  ++totalLoadingFileCount;
  const auto loading = bundle->IsScene()
                           ? Engine::FromRoutine<AssetBundleReferenceDataPtr>([bundle, scheduleData](auto observer, auto cancelled) {
                               return LoadAssetSceneFile(bundle, scheduleData, std::move(observer), std::move(cancelled));
                             })
                           : LoadAssetFile(bundle, scheduleData);
  // The time limit is for the contents alone. Waiting for a place, the queue and the opening of
  // the file lie before this call.
  return loading.Timeout(FileLoadingTimeout);
}

}  // namespace Radez::QV::AssetManagements
