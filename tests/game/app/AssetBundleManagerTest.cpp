/*
 * Drives the bundle manager against a content server that lives in the test, and reads back what
 * is delivered, what is requested and what the player is asked. Most tests put bundles on the
 * host, publish them under a key, register that key, and then step frames, since the work advances
 * with the frame loop. Deliveries and requests are compared as short texts whose order matters.
 * Further tests cover the memory cache's limits, the texts for disk errors and the naming of files
 * and addresses.
 */
#include "game/app/bundles/AssetBundleManager.h"

#include <gmock/gmock.h>

#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "engine/data/WallClock.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/data/content/ContentNode.h"
#include "engine/data/content/PackedContent.h"
#include "engine/device/Device.h"
#include "game/app/boot/AppInfo.h"
#include "game/app/bundles/AssetBundleWebRequest.h"
#include "game/foundation/time/Times.h"
#include "game/net/ErrorPrompts.h"
#include "game/net/Hosts.h"
#include "tests/game/app/ContentHost.h"
#include "tests/game/app/TestScreens.h"

namespace Radez::QV::AssetManagements {
namespace {

using Engine::DataFile;
using Manager = AssetBundleManager;

// The manager is a single instance that outlives a test, so each test begins with a new content
// folder, a new host and popups of its own. Popups open nothing: their message is noted and the
// answer comes from the test.
class AssetBundles : public testing::Test {
protected:
  // Both kinds of popup share one list of questions; the word "title" in front marks those that
  // lead back to the title.
  AssetBundles() {
    Networking::ErrorPrompts::Get().OpenRetryPopup = [this](const std::string&, const std::string& message) { return Ask(message); };
    Networking::ErrorPrompts::Get().OpenBackToTitlePopup = [this](const std::string&, const std::string& message) {
      return Ask("title " + message);
    };
    manager.ChangeMemoryCacheExpiredSeconds(60);
    host.Put("a.txt", "A", {"shared.txt"});
    host.Put("b.txt", "B", {"shared.txt"});
    host.Put("c.txt", "C");
    host.Put("shared.txt", "S");
    host.Publish("one");
  }
  // The subscription stays when this returns: if the server fails, "key" is added later, after a
  // retry has succeeded.
  void Use(const std::string& key) {
    manager.RegisterAssetBundleKey(key).Subscribe([this] { results.Add("key"); });
    Engine::FrameLoop::Steps(12);
  }
  // "a.txt=A", and "|" at the end.
  Subscription Follow(const Manager::Result& result) {
    // A stream that ends in an error leaves no mark, while one that completes adds "|". The
    // returned subscription lets a test leave early; the others are kept in the fixture.
    return result
        .Subscribe([this](const AssetBundleReferenceDataPtr& data) { results.Add(ToText(*data)); }, Engine::IgnoreErrors,
                   [this] { results.Add("|"); })
        .AddTo(subscriptions);
  }
  // A failed bundle reads "c.txt!3", with the number of its error code. One that was downloaded
  // without being opened has no object and reads "a.txt=".
  static std::string ToText(const AssetBundleReferenceData& data) {
    if (data.Exception()) return data.Name() + "!" + std::to_string(static_cast<int>(data.Exception()->Code));
    const Ref<DataFile> file = data.GetObject<DataFile>();
    return data.Name() + "=" + (file ? std::string(file->Text()) : "");
  }
  // Taking empties the list, so an expectation sees what has come since the last one, including
  // results of an earlier Use that nobody took.
  std::string After(int frames = 20) {
    Engine::FrameLoop::Steps(frames);
    return results.Take();
  }
  static Engine::Path FileOf(const std::string& name) {
    return AppInfo::CombinePersistentAssetBundleCacheFilePath(AssetBundleManifestCache::FileNameOf(name));
  }

  // Members are built in this order, so the host answers requests before the manager is fetched.
  // They are destroyed in reverse, so the subscriptions go while the list their callbacks write to
  // still exists.
  Engine::ContentFolder folder;
  ContentHost host;
  Manager& manager = Manager::Instance();
  Trace results;
  Subject<bool> answer;  // the player's
  Trace questions;
  Subscriptions subscriptions;

private:
  // The subject is returned as it is, without a stored answer: a question stays open until the
  // test calls OnNext, and one call reaches all who are subscribed at that moment.
  Observable<bool> Ask(const std::string& message) {
    questions.Add(message);
    return answer;
  }
};

TEST_F(AssetBundles, ComeFromTheServerThenFromTheDiskThenFromMemory) {
  EXPECT_FALSE(manager.IsRegisteredAssetBundleKey());
  Use("one");
  EXPECT_EQ(results.Take(), "key");
  EXPECT_TRUE(manager.IsRegisteredAssetBundleKey());
  EXPECT_EQ(Manager::CachedAssetBundleKey(), "one");
  EXPECT_EQ(host.TakeRequests(), "one/assetbundles");

  Follow(manager.LoadAssetBundles({"a.txt"}));
  EXPECT_EQ(After(), "a.txt=A |");
  EXPECT_EQ(host.TakeRequests(), "one/shared.txt one/a.txt") << "what it needs is fetched too, but not delivered";
  EXPECT_FALSE(std::filesystem::exists(AppInfo::TemporaryAssetBundlePath()));

  // Two frames are enough here, against the twenty given to a load from the server.
  Follow(manager.LoadAssetBundles({"a.txt"}));
  EXPECT_EQ(After(2), "a.txt=A |") << "no file was opened";

  // With memory empty, a.txt and shared.txt still come from the disk, so b.txt is the one request.
  // The name that is listed twice is delivered once.
  manager.MemoryCache().RemoveAllCaches();
  Follow(manager.LoadAssetBundles({"a.txt", "b.txt", "a.txt"}));
  EXPECT_EQ(After(), "a.txt=A b.txt=B |");
  EXPECT_EQ(host.TakeRequests(), "one/b.txt");

  // A missing dependency spoils what is in memory.
  Engine::DeleteIfThere(FileOf("shared.txt"));
  Follow(manager.LoadAssetBundles({"a.txt"}));
  EXPECT_EQ(After(), "a.txt=A |");
  EXPECT_EQ(host.TakeRequests(), "one/shared.txt");
}

TEST_F(AssetBundles, ANewKeyDropsWhatHasChanged) {
  Use("one");
  Follow(manager.LoadAssetBundles({"a.txt", "b.txt", "c.txt"}));
  After();
  host.TakeRequests();
  // The manifest holds a hash of each bundle's bytes. New text changes the hash of a.txt, while
  // b.txt keeps its own and so its file survives the new key.
  host.Put("a.txt", "A2", {"shared.txt"});
  host.Publish("two");
  Use("two");
  EXPECT_FALSE(std::filesystem::exists(FileOf("a.txt")));
  EXPECT_TRUE(std::filesystem::exists(FileOf("b.txt")));
  Follow(manager.LoadAssetBundles({"a.txt", "b.txt"}));
  // The "key" is from Use above. b.txt needs no request and so arrives ahead of a.txt, although it
  // was asked for second.
  EXPECT_EQ(After(), "key b.txt=B a.txt=A2 |");
  EXPECT_EQ(host.TakeRequests(), "two/assetbundles two/a.txt");

  // Cleaning the files also forgets the key, so one must be registered again before the manager
  // counts as having one.
  manager.CleanFileCache();
  EXPECT_EQ(Manager::CachedAssetBundleKey(), "");
  EXPECT_FALSE(manager.IsRegisteredAssetBundleKey());
}

TEST_F(AssetBundles, KeysGoBeforeWhatWaitsAndAfterWhatRuns) {
  Use("one");
  host.Publish("two");
  host.Publish("three");
  host.TakeRequests();
  Follow(manager.LoadAssetBundles({"a.txt"}));
  // One frame sets the load of a.txt going, so that what follows has to queue behind it.
  After(1);
  EXPECT_TRUE(manager.IsLoadingAssetBundles().Value());
  Follow(manager.LoadAssetBundles({"b.txt"}));
  // The second key replaces the first while both wait, so two/assetbundles is never requested.
  // b.txt was asked for before either key, yet it is fetched under "three".
  manager.RegisterAssetBundleKey("two");
  manager.RegisterAssetBundleKey("three").Subscribe([this] { results.Add("key"); });
  EXPECT_EQ(After(40), "a.txt=A | key b.txt=B |");
  EXPECT_EQ(host.TakeRequests(), "one/shared.txt one/a.txt three/assetbundles three/b.txt");
}

TEST_F(AssetBundles, ThePlayerTriesAgainUntilTheServerIsBack) {
  host.error = "no route";
  Use("one");
  EXPECT_EQ(questions.Take(), "Messages/LoadingError_Message");
  // This load waits behind the unfinished key: nothing is delivered and no second question is
  // asked.
  Follow(manager.LoadAssetBundles({"a.txt", "c.txt"}));
  EXPECT_EQ(After(), "");
  host.error = "";
  // The answer repeats the key's request, and then the waiting load runs. c.txt has no dependency
  // and overtakes a.txt, which needs shared.txt.
  answer.OnNext(true);
  EXPECT_EQ(After(), "key c.txt=C a.txt=A |");

  host.slow = "one/b.txt";
  host.error = std::string(Engine::HttpResponse::Timeout);
  manager.MemoryCache().RemoveAllCaches();
  // With memory empty and this file gone, a.txt has to come from the failing server, while c.txt
  // can still come from the disk.
  Engine::DeleteIfThere(FileOf("a.txt"));
  Follow(manager.LoadAssetBundles({"a.txt", "c.txt"}));
  // The failure is delivered at once, but there is no "|": the stream stays open, and the manager
  // counts as loading, until the player has answered.
  EXPECT_EQ(After(), "a.txt!1 c.txt=C");
  EXPECT_EQ(questions.Take(), "Messages/DownloadError_Message");
  EXPECT_TRUE(manager.IsLoadingAssetBundles().Value());
  host.error = "";
  answer.OnNext(true);
  EXPECT_EQ(After(), "a.txt=A |") << "what was delivered does not come again";
}

TEST_F(AssetBundles, WhatIsDamagedOrUnknownIsDeliveredWithItsError) {
  host.Put("d.txt", "D");
  host.Publish("one");
  // The bit is flipped after publishing, so the manifest keeps the hash of the intact bytes and
  // the download no longer matches it.
  host.files["one/c.txt"].back() ^= std::byte{1};
  Use("one");
  Engine::Log::Recording log;
  // With errors ignored, the failed bundle is delivered with its code, the stream completes, and
  // the player is not asked.
  Follow(manager.LoadAssetBundles({"c.txt", "d.txt"}, {.IsIgnoreError = true}));
  EXPECT_EQ(After(), "key c.txt!3 d.txt=D |");
  const auto isWarning = [](const auto& entry) { return entry.Severity == Engine::Log::Level::Warn; };
  EXPECT_EQ(std::ranges::count_if(log.Take(), isWarning), 1);
  EXPECT_FALSE(std::filesystem::exists(FileOf("c.txt"))) << "the next attempt downloads it again";
  EXPECT_EQ(questions.Take(), "");

  // The manifest has no none.txt. Here the way out is the title, not another attempt; d.txt is
  // still delivered, and the load after it waits for the answer.
  Follow(manager.LoadAssetBundles({"none.txt", "d.txt"}));
  Follow(manager.LoadAssetBundles({"a.txt"}));
  EXPECT_EQ(After(), "d.txt=D");
  EXPECT_EQ(questions.Take(), "title Messages/UnexpectedError_Message");
  // One answer completes both streams, the running and the waiting one, without delivering a.txt.
  // The load below shows that the queue works again afterwards.
  answer.OnNext(false);
  EXPECT_EQ(After(), "| |") << "all that was asked for is given up on the way to the title";
  Follow(manager.LoadAssetBundles({"a.txt"}));
  EXPECT_EQ(After(), "a.txt=A |");
}

TEST_F(AssetBundles, WhoeverLeavesGivesTheRestUp) {
  Use("one");
  results.Take();
  // b.txt is never answered, so a load that was not really given up would block the queue and
  // a.txt would not arrive.
  host.slow = "one/b.txt";
  // From inside the delivery.
  manager.LoadAssetBundles({"c.txt", "b.txt", "a.txt"}).First().Subscribe([this](const auto& data) { results.Add(ToText(*data)); });
  // This one is disposed while it still waits its turn, unlike the load above, which is left in
  // the middle of its work.
  Subscription queued = Follow(manager.LoadAssetBundles({"b.txt"}));
  Follow(manager.LoadAssetBundles({"a.txt"}));
  queued.Dispose();
  EXPECT_EQ(After(), "c.txt=C a.txt=A |");
  EXPECT_FALSE(manager.IsLoadingAssetBundles().Value());

  // One of two that share a stream.
  const Manager::Result shared = manager.LoadAssetBundles({"shared.txt"});
  // Both subscriptions are to one result; leaving with the first must not cancel the load the
  // second still waits for.
  const Subscription first = Follow(shared);
  Follow(shared);
  first.Dispose();
  EXPECT_EQ(After(), "shared.txt=S |");
}

TEST_F(AssetBundles, ComeInPartsAndWithoutTheirDependencies) {
  Use("one");
  results.Take();
  host.TakeRequests();
  // The flat download fetches the named bundle alone. The plain download after it finds a.txt on
  // the disk and requests just the missing shared.txt. Neither opens a file, hence the empty text.
  Follow(manager.FlatDownloadAssetBundles({"a.txt"}, {}));
  EXPECT_EQ(After(), "a.txt= |");
  EXPECT_EQ(host.TakeRequests(), "one/a.txt");
  Follow(manager.DownloadAssetBundles({"a.txt"}, {}));
  EXPECT_EQ(After(), "a.txt= |");
  EXPECT_EQ(host.TakeRequests(), "one/shared.txt");

  Follow(manager.LoadAssetBundles({}));
  // An empty list completes during the call, before a frame has passed.
  EXPECT_EQ(results.Take(), "|");
  // The parts are {a.txt, b.txt} and {c.txt}. As c.txt never arrives, the first part is seen
  // delivered on its own, without the closing "|".
  host.slow = "one/c.txt";
  const Subscription chunks = Follow(manager.LoadAssetBundles({"a.txt", "b.txt", "c.txt"}, {.ChunkSize = 2}));
  EXPECT_EQ(After(), "a.txt=A b.txt=B") << "the second part waits for the first";
  chunks.Dispose();

  // Its file does not stay.
  Follow(manager.LoadAssetBundles({std::make_shared<AssetBundleDescriptor>("a.txt", true)}));
  EXPECT_EQ(After(), "a.txt=A |");
  EXPECT_FALSE(std::filesystem::exists(FileOf("a.txt")));
}

TEST_F(AssetBundles, WhatTheDiskRefusesIsAskedAboutAndNotForgotten) {
  // A folder in the place of a file makes writing the file fail whoever runs the test, whereas
  // permission bits would not stop root.
  const auto block = [](const Engine::Path& file) { std::filesystem::create_directories(file / "in the way"); };
  const Engine::Path list = AssetBundleManifestLoader::PersistentCacheFilePath();
  block(list);
  Use("one");
  EXPECT_EQ(results.Take(), "");
  EXPECT_EQ(questions.Take(), "Messages/LoadingError_Message");
  // The obstacle has to go before the answer, since the answer sets off the next attempt.
  Engine::DeleteTree(list);
  answer.OnNext(true);
  EXPECT_EQ(After(), "key");

  block(FileOf("c.txt"));
  Follow(manager.LoadAssetBundles({"c.txt"}));
  // The exact code is left open here; what matters is that the error arrives before the question
  // and the bundle itself after the retry.
  EXPECT_THAT(After(), testing::StartsWith("c.txt!"));
  EXPECT_EQ(questions.Take(), "Messages/LoadingError_Message");
  Engine::DeleteTree(FileOf("c.txt"));
  answer.OnNext(true);
  EXPECT_EQ(After(), "c.txt=C |");
}

TEST(DiskTrouble, NamesTheFolderThatIsLocked) {
  Engine::ContentFolder folder;
  folder.Write("texts/en.yaml", "Messages/FolderLocked_Message: 'locked: {0}'\nMessages/DiskFull_Message: full\n");
  Engine::Localization::Use("en");
  const auto trouble = [](int code) {
    // The system's code enters the exception as message text, and that exception is wrapped in a
    // second one, as a failed bundle load would carry it. DiskTrouble has to find its way through
    // both.
    const auto error = std::make_exception_ptr(Engine::FileError("/home/a<b/list", std::generic_category().message(code)));
    return Networking::DiskTrouble(std::make_exception_ptr(AssetBundleLoadException(error, ErrorCodeID::Unknown, {"list"})));
  };
  // The file name "list" is dropped, as the folder is what is locked, and the "<" is written as
  // "<lt>". A code that is neither about access nor about space, such as EIO, gives no text.
  EXPECT_EQ(trouble(EACCES), "locked: /home/a<lt>b");
  EXPECT_EQ(trouble(EROFS), "locked: /home/a<lt>b");
  EXPECT_EQ(trouble(ENOSPC), "full");
  EXPECT_EQ(trouble(EIO), std::nullopt);
}

TEST_F(AssetBundles, AReservationIsServedByAnyLoad) {
  Use("one");
  results.Take();
  Trace errors;
  errors.Follow(manager.ReserveAssetBundle("").AsUnit());
  // An empty name and a name the manifest does not have both fail at once, with no frame stepped.
  EXPECT_THAT(errors.Take(), testing::HasSubstr("AssetBundleNameが空です"));
  errors.Follow(manager.ReserveAssetBundle("none.txt").AsUnit());
  EXPECT_THAT(errors.Take(), testing::HasSubstr("ErrorCode : AssetBundleFileLoad"));

  // A reservation starts no load of its own: after twenty frames there is still nothing.
  Follow(manager.ReserveAssetBundle("c.txt"));
  EXPECT_EQ(After(), "");
  // Nobody subscribes to this result, yet the load runs and serves the reservation. That stream
  // does not complete, so no "|" follows.
  manager.LoadAssetBundles({"c.txt"});
  EXPECT_EQ(After(), "c.txt=C");
  // The bundle is in memory by now, and just one of these two delivers it straight away; the
  // second argument is all that differs between them.
  Follow(manager.ReserveAssetBundle("c.txt"));
  Follow(manager.ReserveAssetBundle("c.txt", true));
  EXPECT_EQ(results.Take(), "c.txt=C");
}

TEST_F(AssetBundles, ThatNeedEachOtherDoNotWaitForEver) {
  // x.txt needs itself and y.txt, y.txt needs z.txt, and z.txt needs x.txt again. Waiting for all
  // dependencies to finish first would never end; the order of delivery is left open.
  host.Put("x.txt", "X", {"y.txt", "x.txt"});
  host.Put("y.txt", "Y", {"z.txt"});
  host.Put("z.txt", "Z", {"x.txt"});
  host.Publish("round");
  Use("round");
  Follow(manager.LoadAssetBundles({"x.txt", "y.txt"}));
  EXPECT_THAT(After(), testing::AllOf(testing::HasSubstr("x.txt=X"), testing::HasSubstr("y.txt=Y"), testing::EndsWith("|")));
}

// A bundle with a map brings its scene along, for as long as the scene that wanted it stands.
TEST(SceneBundles, AreDeliveredWithTheirScene) {
  SceneManagements::TestGame game;
  game.Start();
  ContentHost host;
  // The scene's name carries the four numbers padded with zeros: 1, 2, 3, 4 become
  // 0001_0002_03_04.
  const std::string map = AssetNamingConventions::MapScene(1, 2, 3, 4), sceneName = "map_0001_0002_03_04";
  host.Put(map, {.isScene = true, .assets = {{map, Engine::PackContent(Engine::ParseContent("[{name: Ground}]", map))}}});
  host.Publish("one");
  Manager& manager = Manager::Instance();
  manager.RegisterAssetBundleKey("one");
  Engine::FrameLoop::Steps(12);

  AssetBundleReferenceDataPtr scene;
  // The variable changes only on delivery, so after a load that was given up it still holds the
  // data of an earlier one.
  const auto load = [&] { return manager.LoadAssetBundles({map}).Subscribe([&](const auto& data) { scene = data; }); };
  load();
  Engine::FrameLoop::Steps(20);
  ASSERT_TRUE(scene && !scene->Exception());
  EXPECT_EQ(scene->SceneName(), sceneName);
  EXPECT_TRUE(scene->IsSceneLoaded());
  EXPECT_EQ(scene->GetObject<SceneObject>()->Name(), "Ground");
  // The next scene replaces the one the map was loaded for, and the map's scene must go with it.
  game.Manager().LoadNextScene("HomeScene");
  Engine::FrameLoop::Steps(30);
  EXPECT_FALSE(scene->IsSceneValid());

  // Given up at each moment of its load, it leaves nothing behind, and can be loaded again.
  for (int frames = 1; frames < 9; ++frames) {
    const Subscription subscription = load();
    Engine::FrameLoop::Steps(frames);
    subscription.Dispose();
    Engine::FrameLoop::Steps(10);
    // In the longer rounds the load may finish before it is given up, and then the scene may
    // stand. Otherwise no half-loaded scene of that name may be left.
    if (!scene->IsSceneLoaded()) EXPECT_FALSE(Engine::Scenes::Find(sceneName).IsValid()) << frames;
  }
  load();
  Engine::FrameLoop::Steps(20);
  EXPECT_TRUE(scene->IsSceneLoaded());
}

TEST(MemoryCache, KeepsTheLatestOfEachCategory) {
  Engine::ContentFolder folder;
  // A device memory of 1000 gives a capacity of 1000 * 0.1 = 100, below the limit of 150. Half of
  // it, 50, leaves room for two entries of 25 in a/, and the other half for one of 50 outside the
  // categories. free/ states no size and loses nothing.
  folder.Write("resources/AssetManagements/AssetBundleMemoryCacheSettings.yaml", R"(
type: AssetBundleMemoryCacheSettings
cacheCapacity: 0.1
mostCapacity: 150
categories: [{path: a/, cacheRatio: 0.5, dataSize: 25}, {path: free/, cacheRatio: 0.5}]
otherCategory: {cacheRatio: 0.5, dataSize: 50}
)");
  Engine::Device::Facts().Memory = 1000;
  // The clock is set by hand, so entries expire when the test advances it and not by how long it
  // runs.
  Engine::WallClock::SetForTests(Engine::DateTime::Of(2024, 1, 31));
  AssetBundleMemoryCache cache;
  const auto add = [&](const std::string& name, int expiresIn = 0) {
    // Zero leaves the expiry at its default value, and such entries outlast the eleven seconds
    // below.
    const Engine::DateTime expiry = expiresIn ? TimeManagements::Times::UtcNow() + std::chrono::seconds(expiresIn) : Engine::DateTime();
    cache.AddMemoryCacheData(name, std::make_shared<AssetBundleReferenceData>(AssetBundleReferenceData::Source{
                                       std::make_shared<AssetBundleDescriptor>(name), {}, expiry, {}, {}}));
  };
  const auto names = [&] {
    std::string all;
    for (const char* name : {"a/1", "a/2", "a/3", "free/1", "free/2", "x", "y"})
      if (cache.IsAvailableMemoryCacheData(name, {})) all += std::string(name) + " ";
    return all;
  };
  for (const char* name : {"a/1", "a/2", "a/3", "free/1", "free/2", "x", "y"}) add(name);
  // Adding a/1 again makes it the latest, so a/2 is the one that falls out of a/.
  add("a/1");
  cache.RemoveCachesIfCategoryMemoryFull();
  EXPECT_EQ(names(), "a/1 a/3 free/1 free/2 y ");
  // An empty list removes nothing; otherwise the three names kept by the next call would be gone
  // already.
  cache.RemoveExceptCaches({});
  cache.RemoveExceptCaches({"a/1", "y", "free/1"});
  EXPECT_EQ(names(), "a/1 free/1 y ");
  cache.InvalidCache("y");
  add("x", 10);
  EXPECT_EQ(names(), "a/1 free/1 x ");
  Engine::WallClock::Advance(11s);
  EXPECT_EQ(names(), "a/1 free/1 ");
  cache.RemoveInvalidCaches();
  EXPECT_FALSE(cache.TryGetMemoryCacheData("x", {}));

  // However large the device is.
  Engine::Device::Facts().Memory = 64000;
  // 64000 * 0.1 would be 6400, but the limit holds it at 150. a/ gets 75, room for three entries
  // of 25, so of four accesses the oldest, a/1, is given out.
  AssetBundleLeastRecentlyUsed used(
      Engine::BuiltIn::Load<AssetBundleMemoryCacheSettings>("AssetManagements/AssetBundleMemoryCacheSettings"));
  for (const char* name : {"a/1", "a/2", "a/3", "a/4"}) used.Access(name);
  EXPECT_EQ(used.RemoveRecentlyUsedAssetBundleNames(), std::vector<std::string>{"a/1"});
}

TEST(AssetBundleFiles, AreNamedByTheirBundles) {
  // The exact value matters: files on the disk are looked up by this name, so another scheme would
  // no longer find those already stored.
  EXPECT_EQ(AssetBundleManifestCache::FileNameOf("abc"), "1691536254716129106186623711312080194108156208216157");
  Networking::Hosts::Get().Content = "https://content";
  using Networking::AssetBundleWebRequest;
  EXPECT_EQ(AssetBundleWebRequest::Url("k", "a b/c.png"), "https://content/assetbundles/k/a%20b/c.png");
  // Empty names, empty segments and ".." throw before there is an address to request. A leading
  // slash counts as an empty segment.
  for (const char* name : {"", "/a", "a//b", "../a", "a/.."})
    EXPECT_THROW(AssetBundleWebRequest::Url("k", name), Engine::FormatError) << name;
}

}  // namespace
}  // namespace Radez::QV::AssetManagements
