#include "game/app/boot/BootLoader.h"

#include <gtest/gtest.h>

#include "engine/audio/Audio.h"
#include "engine/data/Log.h"
#include "engine/device/App.h"
#include "engine/device/StandIn.h"
#include "engine/ui/Screen.h"
#include "game/app/boot/AppInfo.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/data/account/UserOptionParameter.h"
#include "game/foundation/Exceptions.h"
#include "game/foundation/rendering/ResolutionController.h"
#include "tests/game/app/TestScreens.h"
#include "tests/support/SoundSheets.h"

namespace Radez::QV::Booting {
namespace {

class Boot : public testing::Test {
protected:
  Boot() { Engine::WriteSystemSheets({"BGM_004", "BGM_005"}); }
  // The scene gets one frame to come up before the boot loader looks at it, and forty more carry
  // the boot to its end.
  static void Start(const std::string& scene = "TitleScene") {
    Engine::Scenes::Load(scene);
    Engine::FrameLoop::Step();
    BootLoader::OnAfterSceneLoad();
    Engine::FrameLoop::Steps(40);
  }

  SceneManagements::TestGame game;
};

TEST_F(Boot, EndsInTheFirstSceneWithTidyFolders) {
  // One file lies in the temporary folder and one in the persistent cache. Boot clears out the
  // first, though the temporary folder itself is there afterwards, and leaves the second alone.
  const Engine::Path leftOver = AppInfo::CombineTemporaryFilePath("half.download"), kept = AppInfo::CombinePersistentCacheFilePath("kept");
  Engine::WriteFile(leftOver, "");
  Engine::WriteFile(kept, "");
  Start();
  EXPECT_EQ(game.Manager().NowSceneName().Value(), "TitleScene");
  EXPECT_TRUE(std::filesystem::exists(AppInfo::TemporaryPath()) && std::filesystem::exists(kept));
  EXPECT_FALSE(std::filesystem::exists(leftOver));
}

TEST_F(Boot, WaitsForThePhonesServicesOnlyWithoutAnAccount) {
  Engine::StandIn::Get().ServicesAreUsable = false;
  Start();
  EXPECT_EQ(game.Manager().NowSceneName().Value(), "");
  // Coming back from a pause is what makes the boot look at the services again, so they are
  // repaired while the game is paused.
  Engine::App::SetPaused(true);
  Engine::StandIn::Get().ServicesAreUsable = true;
  Engine::App::SetPaused(false);
  game.After(5);
  EXPECT_EQ(game.Manager().NowSceneName().Value(), "TitleScene");
}

TEST_F(Boot, SaysWhenTheFirstSceneHasNoRoot) {
  Engine::Log::Recording log;
  Start("LightScene");
  const auto entries = log.Take();
  ASSERT_EQ(entries.size(), 1u);
  EXPECT_NE(entries[0].Text.find("SceneRootが見つかりませんでした"), std::string::npos);
}

TEST_F(Boot, TellsTheCrashReportsOfAllButTheGamesOwnExceptions) {
  Start();
  const Engine::Log::Recording log;
  // Calls made during the boot are thrown away, so that the counts below belong to the two
  // exceptions logged here.
  Engine::StandIn::Get().Off.clear();
  Engine::StandIn::Get().TakeCalls();
  Engine::Log::Exception(std::make_exception_ptr(Exceptions::ReturnToTitleException("maintenance")), "here");
  EXPECT_TRUE(Engine::StandIn::Get().TakeCalls().empty());
  Engine::Log::Exception(std::make_exception_ptr(std::out_of_range("no such key")), "here");
  EXPECT_EQ(Engine::StandIn::Get().TakeCalls().size(), 1u);
}

TEST_F(Boot, FreesMemoryAtTheNextChangeOfScenesWhenItRanLow) {
  Start();
  AssetManagements::AssetBundleMemoryCache& cache = AssetManagements::AssetBundleManager::Instance().MemoryCache();
  const auto load = [&] {
    const auto assets = std::make_shared<Engine::AssetSet>();
    const AssetManagements::AssetBundleReferenceData::Source source{std::make_shared<AssetManagements::AssetBundleDescriptor>("a")};
    const std::vector<Ref<Engine::Object>> objects{assets->Add(Engine::ClassOf<Engine::ShapeStyle>())};
    cache.AddMemoryCacheData("a", std::make_shared<AssetManagements::AssetBundleReferenceData>(source, objects, assets));
  };
  const auto isKeptAfter = [&](const char* scene) {
    game.Manager().LoadNextScene(scene);
    game.After(15);
    return cache.TryGetMemoryCacheData("a", {}) != nullptr;
  };
  load();
  // A warning removes nothing at once; it is remembered until the next change of scenes. Two
  // warnings count as one: the entry added after that change survives the following one.
  Engine::App::TellLowMemory();
  Engine::App::TellLowMemory();
  EXPECT_TRUE(cache.TryGetMemoryCacheData("a", {}));
  EXPECT_FALSE(isKeptAfter("HomeScene"));
  load();
  EXPECT_TRUE(isKeptAfter("TitleScene"));
}

TEST_F(Boot, PlaysTheMusicOfTheSceneAtTheVolumeOfTheOptions) {
  const UI::UserOptionParameter& options = UI::UserOptionParameter::Instance();
  // The option is out of range on purpose: 3 arrives as a volume of 1. It is set before the boot,
  // while the voice volume is changed afterwards and takes effect immediately.
  options.BgmVolume.Set(3);
  Start();
  EXPECT_EQ(Engine::Audio::Volume("BGM"), 1);
  options.CvVolume.Set(0.5f);
  EXPECT_EQ(Engine::Audio::Volume("CV"), 0.5f);
  // With the title, five scenes are entered but three cues are started, so two of the changes
  // leave the music as it is.
  for (const char* scene : {"HomeScene", "TalkScene", "HeroScene", "HeroScene"}) {
    game.Manager().LoadNextScene(scene);
    game.After(15);
  }
  std::string music;
  for (const Engine::Audio::Entry& played : Engine::Audio::Log()) music += played.Cue + " ";
  EXPECT_EQ(music, "BGM_004 BGM_005 BGM_005 ");
}

TEST_F(Boot, DrawsTheWorldInTheQualityOfTheOptions) {
  using Rendering::ResolutionController;
  const auto& quality = UI::UserOptionParameter::Instance().GraphicQualityType;
  quality.Set(GraphicQuality::Low);
  Start();
  EXPECT_TRUE(ResolutionController::HasResolutionChanged());
  quality.Set(GraphicQuality::High);
  EXPECT_FALSE(ResolutionController::HasResolutionChanged());
  quality.Set(GraphicQuality::Middle);
  EXPECT_TRUE(ResolutionController::HasResolutionChanged());

  // A window that is pulled to another size has a world of the same shape.
  const auto world = Engine::NewObject("world")->AddComponent<Engine::Camera>();
  ResolutionController::Add(world);
  for (const vec2& size : {vec2(500, 1000), vec2(1080, 2160)}) {
    Engine::Screen::Set(static_cast<int>(size.x), static_cast<int>(size.y));
    Engine::FrameLoop::Step();
    // Height is capped at 1920 and width is half of it: 500 by 1000 stays as it is, and 1080 by
    // 2160 becomes 960 by 1920.
    EXPECT_EQ(world->TargetSize(), vec2(std::min(size.y, 1920.0f) / 2, std::min(size.y, 1920.0f)));
  }
}

TEST_F(Boot, SaysWhatHasStoppedIt) {
  // A file where the cache folder belongs makes creating the folder fail, which the boot keeps to
  // itself until it is asked.
  Engine::WriteFile(AppInfo::PersistentCachePath(), "a file where a folder should be");
  const Engine::Log::Recording log;
  Start();
  EXPECT_THROW(BootLoader::ThrowFailure(), std::filesystem::filesystem_error);
  // The failure is handed out once; a second call must not throw.
  BootLoader::ThrowFailure();
}

TEST(BootSettings, FollowTheDevicesMemory) {
  // The values sit at the edges of the steps: 1024 and 2048 still belong to the lower one, and
  // 2049 is the first of the next.
  for (const auto& [memory, count, seconds, isRestricted] :
       {std::tuple{512, 100, 420, true}, {1024, 100, 420, true}, {2048, 500, 900, false}, {2049, 0, 900, false}, {12000, 0, 1800, false}}) {
    const BootLoader::SpecSetting& setting = BootLoader::SpecSettingOf(memory);
    EXPECT_EQ(setting.MaxConcurrentLoadingCount, count) << memory;
    EXPECT_EQ(setting.MemoryCacheExpiredSeconds, seconds) << memory;
    EXPECT_EQ(setting.IsRestrictMemoryCache, isRestricted) << memory;
  }
}

}  // namespace
}  // namespace Radez::QV::Booting
