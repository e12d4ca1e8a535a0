#include "game/app/boot/BootLoader.h"

#include "engine/audio/Audio.h"
#include "engine/core/ErrorHook.h"
#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "engine/device/App.h"
#include "engine/device/Device.h"
#include "engine/device/OutsideServices.h"
#include "engine/device/PhoneServices.h"
#include "engine/input/Input.h"
#include "game/app/Neighbours.h"
#include "game/app/boot/AppInfo.h"
#include "game/app/boot/BackButton.h"
#include "game/app/links/NotificationManager.h"
#include "game/app/links/SchemaController.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Users.h"
#include "game/foundation/Exceptions.h"

namespace Radez::QV::Booting {
namespace {

using SceneManagements::SceneRootManager;

// Tells the crash reports what nobody handled; the game's own exceptions are shown to the player and are no crashes.
class CrashReportLogHandler : public Engine::Log::Handler {
public:
  void OnMessage(Engine::Log::Level, const std::string&) override {}
  void OnException(const std::exception_ptr& error, const std::string& where) override {
    try {
      std::rethrow_exception(error);
    } catch (const Exceptions::QVException&) {
    } catch (...) { Engine::CrashReports::Log(Engine::MessageOf(error), where, "exception"); }
  }
};

void ReplaceDebugLogHandler() { Engine::Log::SetHandler(std::make_shared<CrashReportLogHandler>()); }

void PrepareDirectories() { AppInfo::PrepareDirectories(); }
void PrepareAssetBundle() { Neighbours::Get().PrepareAssetBundles(BootLoader::SpecSettingOf(Engine::Device::Facts().Memory)); }

std::string_view MusicOf(std::string_view scene) {
  using namespace SceneManagements::SceneNames;
  if (scene == Arena) return "BGM_008";
  if (scene == Home) return "BGM_004";
  if (scene == Hero) return "BGM_005";
  if (scene == Gacha) return "BGM_006";
  if (scene == Quest) return "BGM_007";
  return "";
}

void PrepareSoundSystem() {
  const Neighbours& neighbours = Neighbours::Get();
  neighbours.PrepareSounds();
  for (const char* category : {"BGM", "SE", "CV"})
    neighbours.VolumeOption(category).Subscribe([category](float volume) { Engine::Audio::SetVolume(category, volume); });
  SceneRootManager::Instance().NowSceneName().Subscribe([&neighbours](const std::string& scene) {
    if (const std::string_view music = MusicOf(scene); !music.empty()) neighbours.PlayMusic(music);
  });
  SceneRootManager::ReceiveCleanupEvent().Subscribe([&neighbours] { neighbours.EndSceneSounds(); });
}

void PrepareInput() { Engine::Input::SetMultiTouch(false); }

// A warning costs nothing until the next change of scenes, and many cost no more than one.
void MemoryRelease() {
  const auto isLow = std::make_shared<bool>(false);
  Engine::App::LowMemory().Subscribe([isLow] { *isLow = true; });
  SceneRootManager::ReceiveCleanupEvent().Subscribe([isLow] {
    if (std::exchange(*isLow, false)) Neighbours::Get().RemoveMemoryCaches();
  });
}

void AdvertisingId() {
  Engine::Device::FindAdvertisingId().AsObservable().Subscribe([](const Engine::Device::AdvertisingId& found) {
    if (found.Error.empty() && found.IsAllowed) Neighbours::Get().StoreAdvertisingId(found.Id);
  });
}

// Without an account nobody can be reached.
void PushToken() {
  if (Models::Users::IsLogin()) Notification::NotificationManager::RequestNotificationPermission();
}

void PrepareTutorial() { Neighbours::Get().PrepareTutorial(); }
void InitializeGraphicsSettings() { Neighbours::Get().InitializeGraphicsSettings(); }

void StartSceneRoot() {
  Neighbours::Get().SetUpTrackings();
  const Ref<SceneManagements::SceneRoot> root = Engine::FindObject<SceneManagements::SceneRoot>();
  if (!root) throw Exceptions::SceneException("SceneRootが見つかりませんでした");
  SceneRootManager::Instance().Initialize(root->Transform()).Subscribe([] { UriSchema::ReceiveLinks(); });
}

// A player without an account gets no further while the phone's services are not usable: the phone shows him why, and is asked again at
// each pause and return.
void GenerateSceneRoot() {
  if (Models::Users::IsLogin()) return StartSceneRoot();
  Engine::App::Paused()
      .AsUnit()
      .StartWith(Unit{})
      .Where([](Unit) { return Engine::ServicesUpdater::ShowUpdateDialog(); })
      .First()
      .Subscribe([] { StartSceneRoot(); });
}

// clang-format off
constexpr void (*steps[])() = {
    ReplaceDebugLogHandler,
    PrepareDirectories,
    PrepareAssetBundle,
    PrepareSoundSystem,
    PrepareInput,
    Android::BackButtonController::Initialize,
    MemoryRelease,
    Notification::NotificationManager::ClearLocalNotifications,
    AdvertisingId,
    PushToken,
    PrepareTutorial,
    InitializeGraphicsSettings,
    GenerateSceneRoot,
};
// clang-format on

}  // namespace

const BootLoader::SpecSetting& BootLoader::SpecSettingOf(int memory) {
  static constexpr std::pair<int, SpecSetting> settings[] = {
      {1024, {100, 50, 420, true}}, {2048, {500, 300, 900, false}}, {3072, {0, 0, 900, false}},  {4096, {0, 0, 1200, false}},
      {5120, {0, 0, 1200, false}},  {6144, {0, 0, 1500, false}},    {7168, {0, 0, 1500, false}}, {8192, {0, 0, 1800, false}},
  };
  const auto fitting = std::ranges::find_if(settings, [memory](const auto& setting) { return memory <= setting.first; });
  return (fitting == std::end(settings) ? std::end(settings) - 1 : fitting)->second;
}

// The first scene finds its texts.
void BootLoader::Start(std::string_view firstScene) {
  OnBeforeSceneLoad();
  const Engine::Operation<Engine::Scene> first = Engine::Scenes::Load(std::string(firstScene));
  while (!first.IsDone()) Engine::FrameLoop::Step(Seconds(1.0 / TargetFrameRate));
  first.Result();
  OnAfterSceneLoad();
}

void BootLoader::OnBeforeSceneLoad() { Engine::Localization::Use(Engine::Device::Facts().Language); }

Routine BootLoader::Initialize() {
  for (const auto step : steps) {
    step();
    co_await Engine::NextFrame{};
  }
}

}  // namespace Radez::QV::Booting
