#pragma once
#include "engine/data/DateTime.h"
#include "game/app/boot/BootLoader.h"

namespace Radez::QV {

namespace Protocol {
struct ErrorData;
}

// What the frame of the game asks of the parts that stand beside and above it. Each question has a plain answer until its owner, in his
// own source file, gives his:
//
//   const Neighbours::Owner popups([](Neighbours& all) { all.CloseAllPopups = [] { PopupManager::Instance().CloseAll(false); }; });
struct Neighbours {
  static Neighbours& Get();

  struct Owner {
    explicit Owner(void (*introduce)(Neighbours&));
  };

  // --- What lies over the screens ---
  std::function<std::uint32_t()> ForegroundPopupID = [] { return 0u; };  // 0: no popup is open
  std::function<void()> CloseAllPopups = [] {};                          // at once, and without their messages
  std::function<void()> DisableWaiting = [] {};
  std::function<void(bool isEnabled)> SwitchLoadingIndicator = [](bool) {};  // the busy sign of a scene change
  std::function<void(bool isHeader, bool isFooter)> SwitchGlobalMenu = [](bool, bool) {};

  // --- What the header and the footer tell of the rooms ---
  std::function<Observable<int>()> NewAnnounceCount = [] { return Engine::Return(0); };  // notices that the player has not seen
  std::function<int()> FinishedConstructionCount = [] { return 0; };                     // in the town, waiting to be completed
  struct CoopEvent {
    bool IsAccessible = false;
    bool IsFinished = false;
    std::optional<Engine::DateTime> StartedAt;         // when it has a period
    std::optional<Engine::DateTime> NearestStartedAt;  // when its next window opens, if it has any
  };
  std::function<std::vector<CoopEvent>()> CoopEvents = [] { return std::vector<CoopEvent>(); };

  // --- Sounds ---
  std::function<void()> PrepareSounds = [] {};
  std::function<void(std::string_view cue)> PlayMusic = [](std::string_view) {};
  std::function<void()> EndSceneSounds = [] {};

  // --- Requests and the web ---
  std::function<bool()> IsConnecting = [] { return false; };  // a request or the notices are under way
  std::function<void()> SetUpTrackings = [] {};
  // Tells the player why a request failed. True: he wants to try again; else the popup has led him to where he goes on.
  std::function<Observable<bool>(const std::string& title, const Protocol::ErrorData& error)> OpenErrorPopup =
      [](const std::string&, const Protocol::ErrorData&) { return Engine::Return(false); };
  std::function<void(const std::string& message)> OpenForceUpdatePopup = [](const std::string&) {};  // it never closes
  // One value when the box has gone: whether the player wants to try again.
  std::function<Observable<bool>(const std::string& message)> OpenRetryPopup = [](const std::string&) { return Engine::Empty<bool>(); };
  std::function<Observable<bool>(const std::string& message)> OpenBackToTitlePopup = [](const std::string&) {
    return Engine::Empty<bool>();
  };
  std::function<void(const std::string& name)> TrackScene = [](const std::string&) {};
  std::function<void()> DropExpiredWebImages = [] {};

  // --- Asset bundles ---
  std::function<void(const Booting::BootLoader::SpecSetting& setting)> PrepareAssetBundles = [](const auto&) {};
  // From now on the assets of that key; tells when their list is there.
  std::function<Observable<Unit>(const std::string& key)> RegisterAssetBundleKey = [](const std::string&) { return Engine::ReturnUnit(); };
  std::function<bool()> IsBlockedByAssetBundles = [] { return false; };  // they load, and the player has to wait for them
  std::function<void()> TrimMemoryCache = [] {};
  std::function<void()> RemoveMemoryCaches = [] {};

  // --- The player ---
  std::function<void(const std::string& id)> StoreAdvertisingId = [](const std::string&) {};

  // --- The town ---
  struct Construction {
    std::string Name;
    bool IsEnhancement = false;
    Engine::DateTime EndedAt;
  };
  std::function<std::vector<Construction>()> RunningConstructions = [] { return std::vector<Construction>(); };
  // When the player's schedule is over, and when those in the town are complete.
  std::function<std::vector<Engine::DateTime>()> ZadezedeCompletions = [] { return std::vector<Engine::DateTime>(); };

  // --- Options and tutorial ---
  std::function<Observable<float>(std::string_view category)> VolumeOption = [](std::string_view) { return Engine::Return(1.0f); };
  std::function<void()> PrepareTutorial = [] {};
  std::function<void()> InitializeGraphicsSettings = [] {};
};

}  // namespace Radez::QV
