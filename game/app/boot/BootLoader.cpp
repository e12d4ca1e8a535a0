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
#include "engine/ui/Screen.h"
#include "game/app/boot/AppInfo.h"
#include "game/app/boot/BackButton.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/links/NotificationManager.h"
#include "game/app/links/SchemaController.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/UserDevice.h"
#include "game/data/account/UserOptionParameter.h"
#include "game/data/account/Users.h"
#include "game/foundation/Exceptions.h"
#include "game/foundation/rendering/ResolutionController.h"
#include "game/net/Trackings.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::Booting {
namespace {

using AssetManagements::AssetBundleManager;
using SceneManagements::SceneRootManager;
using UI::UserOptionParameter;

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

void PrepareDirectories() {
  AppInfo::PrepareDirectories();
  Models::Users::RepairLocalData();
}

void PrepareAssetBundle() {
  const BootLoader::SpecSetting& setting = BootLoader::SpecSettingOf(Engine::Device::Facts().Memory);
  AssetBundleManager& manager = AssetBundleManager::Instance();
  if (const std::string key = AssetBundleManager::CachedAssetBundleKey(); !manager.IsRegisteredAssetBundleKey() && !key.empty())
    manager.RegisterAssetBundleKey(key);
  manager.FileLoader().SetMaxConcurrentLoadingCount(setting.MaxConcurrentLoadingCount);
  manager.FileLoader().SetMaxConcurrentLoadingFileCountPerFrame(setting.MaxConcurrentLoadingFileCountPerFrame);
  manager.ChangeMemoryCacheExpiredSeconds(setting.MemoryCacheExpiredSeconds);
  if (setting.IsRestrictMemoryCache) manager.EnableLowMemoryDeviceMode();
}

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
  Media::PrepareSounds();
  const UserOptionParameter& options = UserOptionParameter::Instance();
  for (const auto& [category, option] : {std::pair("BGM", &options.BgmVolume), {"SE", &options.SeVolume}, {"CV", &options.CvVolume}})
    option->Subscribe([category = category](float volume) { Engine::Audio::SetVolume(category, volume); });
  SceneRootManager::Instance().NowSceneName().Subscribe([](const std::string& scene) {
    if (const std::string_view music = MusicOf(scene); !music.empty()) Media::PlayBuiltin(music);
  });
  SceneRootManager::ReceiveCleanupEvent().Subscribe([] { Media::EndSceneSounds(); });
}

void PrepareInput() { Engine::Input::SetMultiTouch(false); }

// A warning costs nothing until the next change of scenes, and many cost no more than one.
void MemoryRelease() {
  const auto isLow = std::make_shared<bool>(false);
  Engine::App::LowMemory().Subscribe([isLow] { *isLow = true; });
  SceneRootManager::ReceiveCleanupEvent().Subscribe([isLow] {
    if (std::exchange(*isLow, false)) AssetBundleManager::Instance().MemoryCache().RemoveAllCaches();
  });
}

void AdvertisingId() {
  Engine::Device::FindAdvertisingId().AsObservable().Subscribe([](const Engine::Device::AdvertisingId& found) {
    if (found.Error.empty() && found.IsAllowed) Models::UserDevice::AdvertisingId() = found.Id;
  });
}

// Without an account nobody can be reached.
void PushToken() {
  if (Models::Users::IsLogin()) Notification::NotificationManager::RequestNotificationPermission();
}

void (*prepareTutorial)() = nullptr;
void PrepareTutorial() {
  if (!prepareTutorial) throw std::logic_error("nobody has given the boot a TutorialPreparation");
  prepareTutorial();
}

// What the world is drawn at; the canvases keep the screen's own resolution.
void ChangeResolution(GraphicQuality quality) {
  using Rendering::ResolutionController;
  switch (quality) {
    case GraphicQuality::Low: return ResolutionController::Resize(ResolutionController::GetResolution({720, 1280}));
    case GraphicQuality::Middle: return ResolutionController::Resize(ResolutionController::GetResolution({1080, 1920}));
    default: return ResolutionController::Reset();
  }
}
void InitializeGraphicsSettings() {
  const ReactiveProperty<GraphicQuality>& quality = UserOptionParameter::Instance().GraphicQualityType;
  quality.Subscribe(ChangeResolution);
  // A window can be pulled to another size.
  Engine::EveryFrame().Select([] { return Engine::Screen::WholeArea().Size(); }).DistinctUntilChanged().Subscribe([quality] {
    ChangeResolution(quality.Value());
  });
}

void StartSceneRoot() {
  Networking::Trackings::Setup();
  const Ref<SceneManagements::SceneRoot> root = Engine::FindObject<SceneManagements::SceneRoot>();
  if (!root) throw Exceptions::SceneException("SceneRootが見つかりませんでした");
  SceneRootManager::Instance().Initialize(root->Transform()).Subscribe([] { UriSchema::ReceiveLinks(); });
}

struct Failure {
  std::exception_ptr error;
};

// A game that cannot boot would show its first picture for ever.
void Take(void (*step)()) {
  try {
    step();
  } catch (...) {
    Engine::Single<Failure>().error = std::current_exception();
    throw;
  }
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
      .Subscribe([] { Take(StartSceneRoot); });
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

BootLoader::TutorialPreparation::TutorialPreparation(void (*prepare)()) { prepareTutorial = prepare; }

void BootLoader::Start(std::string_view firstScene) {
  OnBeforeSceneLoad();
  const Engine::Operation<Engine::Scene> first = Engine::Scenes::Load(std::string(firstScene));
  while (!first.IsDone()) Engine::FrameLoop::Step(Seconds(1.0 / TargetFrameRate));
  first.Result();
  OnAfterSceneLoad();
}

// The first scene finds its texts.
void BootLoader::OnBeforeSceneLoad() { Engine::Localization::Use(Engine::Device::Facts().Language); }

Routine BootLoader::Initialize() {
  for (const auto step : steps) {
    Take(step);
    co_await Engine::NextFrame{};
  }
}

void BootLoader::ThrowFailure() {
  if (const std::exception_ptr error = std::exchange(Engine::Single<Failure>().error, nullptr)) std::rethrow_exception(error);
}

}  // namespace Radez::QV::Booting
