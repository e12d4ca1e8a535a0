#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Booting {

// How the game starts. When the first scene stands, the steps in BootLoader.cpp run one after the other, a frame each; the last one hands
// over to SceneRootManager.
struct BootLoader {
  static constexpr int TargetFrameRate = 30;

  // How many asset bundles a device bears.
  struct SpecSetting {
    int MaxConcurrentLoadingCount;  // 0: any number
    int MaxConcurrentLoadingFileCountPerFrame;
    int MemoryCacheExpiredSeconds;
    bool IsRestrictMemoryCache;
  };
  static const SpecSetting& SpecSettingOf(int memory);  // in MB

  // The tutorial stands above the boot, and announces its step with one of these.
  struct TutorialPreparation {
    explicit TutorialPreparation(void (*prepare)());
  };

  // Loads the first scene between the two hooks, in as many frames as that takes.
  static void Start(std::string_view firstScene);
  static void OnBeforeSceneLoad();
  static void OnAfterSceneLoad() { Initialize(); }
  // Raises what has stopped a step, if anything has. Whoever shows the game to a player asks after each frame.
  static void ThrowFailure();

private:
  static Routine Initialize();
};

}  // namespace Radez::QV::Booting
