#pragma once
// Which scenes there are, what loads beside them and how one gives way to the next: content/resources/SceneManagements.
#include "engine/core/Asset.h"
#include "game/app/scenes/SceneTransitionData.h"

namespace Radez::QV::SceneManagements {

enum class SleepTimeoutType : std::int32_t { SystemSetting = -2, NeverSleep = -1 };
ENUM_NAMES(SleepTimeoutType, SystemSetting, NeverSleep)

struct SceneData {
  struct SystemSettings {
    // A scene that does not start by itself stays covered until one of its screens calls TransitionAllow; one that does not clean up by
    // itself is left only when it answers the StartTransitionSceneEvent.
    FIELDS(SystemSettings, (bool, IsAutoStart, true), (bool, IsAutoCleanup, true),
           (SceneManagements::SleepTimeoutType, SleepTimeoutType, SceneManagements::SleepTimeoutType::NeverSleep))
  };
  struct UISettings {
    FIELDS(UISettings, (bool, IsEnableHeaderUI), (bool, IsEnableFooterUI))
  };
  // Loaded once at the start, and never unloaded.
  struct PersistentSettings {
    FIELDS(PersistentSettings, (bool, IsEnable))
  };
  // Loaded beside another scene and unloaded with it, when all three are set.
  struct AdditiveSettings {
    FIELDS(AdditiveSettings, (bool, IsEnable), (bool, IsAutoAdditive, true), (bool, IsDestroySceneChange))
    bool IsAutomatic() const { return IsEnable && IsAutoAdditive && IsDestroySceneChange; }
  };

  FIELDS(SceneData, (std::string, ID), (std::string, SceneName), (bool, IsAddedScenesInBuild), (SystemSettings, SystemSettingData),
         (UISettings, UISettingData), (PersistentSettings, PersistentSettingData), (AdditiveSettings, AdditiveSettingData),
         (std::vector<SceneTransitionData>, transitions))

  // In their order; `None` stands for all of them.
  std::vector<SceneTransitionData> GetTransitionDataList(TransitionType type) const;
  // The first that fits; there is none of the type `None`.
  const SceneTransitionData* TryGetTransitionData(std::string_view fromID, std::string_view toID, TransitionType type) const;
  bool IsExistTransitionData(std::string_view fromID, std::string_view toID, TransitionType type) const {
    return TryGetTransitionData(fromID, toID, type) != nullptr;
  }
};

class SceneControlData : public Engine::Asset {
  FIELDS(SceneControlData, (std::vector<SceneData>, scenes))

public:
  enum class FindType { SceneID, SceneName };

  const std::vector<SceneData>& Scenes() const { return scenes; }
  // None when there is no such scene. The answer is kept by the key alone: no scene's ID may be another's name.
  const SceneData* FindSceneData(FindType type, std::string_view key) const;
  std::vector<const SceneData*> GetPersistentSceneDataList() const;

private:
  mutable std::map<std::string, const SceneData*, std::less<>> cachedFindScenes;
};

}  // namespace Radez::QV::SceneManagements
