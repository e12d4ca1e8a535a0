#pragma once
// From one scene to the next. All but the clean-up travel by the scene's broker.
#include "game/app/Fwd.h"
#include "game/foundation/QVEvent.h"

namespace Radez::QV::Events {

struct StartTransitionSceneEvent : QVEvent<StartTransitionSceneEvent, bool> {
  PARAMETERS(IsForceSequence)
};
struct FinishedSceneEvent : QVEvent<FinishedSceneEvent, std::string, bool> {
  PARAMETERS(NextSceneName, IsAutoCleanup)
};
struct LoadedSceneEvent : QVEvent<LoadedSceneEvent, std::string, std::shared_ptr<SceneManagements::ISceneArgument>, bool> {
  PARAMETERS(SceneName, Argument, IsAutoStart)
};
struct LoadedAdditiveSceneEvent : QVEvent<LoadedAdditiveSceneEvent, std::string> {
  PARAMETERS(LoadedSceneName)
};
// Global: whoever lives in the old scene still hears it before that scene's broker goes.
struct CleanupEvent : QVEvent<CleanupEvent> {};

struct StartFadeInEvent : QVEvent<StartFadeInEvent> {};
struct FinishedFadeInEvent : QVEvent<FinishedFadeInEvent> {};
struct StartFadeOutEvent : QVEvent<StartFadeOutEvent> {};
struct FinishedFadeOutEvent : QVEvent<FinishedFadeOutEvent> {};

}  // namespace Radez::QV::Events
