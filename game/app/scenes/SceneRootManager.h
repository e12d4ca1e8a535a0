#pragma once
#include "engine/core/Scenes.h"
#include "game/app/scenes/ISceneArgument.h"
#include "game/app/scenes/SceneControlData.h"
#include "game/app/scenes/SceneNames.h"
#include "game/foundation/events/Scenes.h"

namespace Radez::QV::SceneManagements {

class SceneRoot;

// Leads from scene to scene. One scene is the current one; scenes that are never unloaded live around it, and others come and go with it.
//
// A change begins with a StartTransitionSceneEvent. A scene that does not clean up by itself answers with TransitionAllow or
// EndTransitionDisallow; one that does not start by itself stays covered until TransitionAllow. Callers never wait for a change: one that
// is asked for during another is dropped.
class SceneRootManager {
public:
  using SceneArgument = std::shared_ptr<ISceneArgument>;

  static SceneRootManager& Instance() { return Engine::Single<SceneRootManager>(); }
  SceneRootManager();

  // Makes the scene that was loaded first the current one; once, by the boot.
  Observable<Unit> Initialize(const Ref<Engine::Transform>& firstSceneRoot);
  void Initialize() { sceneHistory.clear(); }

  // With the fades that the scenes are configured with, or others.
  void LoadNextScene(std::string_view nextSceneName, SceneArgument argument = {});
  void LoadNextScene(std::string_view nextSceneName, std::optional<SceneTransitionData> fadeIn, std::optional<SceneTransitionData> fadeOut,
                     SceneArgument argument = {});
  // From the next frame on, as soon as no other change runs. A forced change asks nobody.
  void LoadNextSceneAndWaitOtherLoading(std::string_view nextSceneName, SceneArgument argument, bool isForceSequence);
  void LoadPreviousScene(SceneArgument argument = {}) { LoadNextScene(PreviousSceneName(), std::move(argument)); }
  // Beside the current scene, and unloaded with it.
  Routine LoadAdditiveScene(std::string sceneName);

  void TransitionAllow() { isAllowTransition = true; }
  void EndTransitionDisallow() { isDisallowEndTransition = true; }

  ReadOnlyProperty<std::string> NowSceneName() const { return nowSceneName; }
  const Ref<SceneRoot>& NowSceneRoot() const { return nowSceneRoot; }
  ReadOnlyProperty<bool> IsLoading() const { return isLoading; }
  // Empty before the first change.
  std::string PreviousSceneName() const { return sceneHistory.empty() ? std::string() : sceneHistory.back(); }
  bool IsExistSceneInControlData(std::string_view sceneName) const;

  // For the first scene.
  const SceneArgument& InitializeSceneArgument() const { return initializeSceneArgument; }
  void SetInitializeSceneArgument(SceneArgument argument) { initializeSceneArgument = std::move(argument); }

  // The scene that gets new objects and decides the light. False when it is not loaded.
  bool ChangeActiveScene(std::string_view sceneName) { return Engine::Scenes::SetActive(Engine::Scenes::Find(sceneName)); }
  void ResetActiveScene() { ChangeActiveScene(nowSceneName.Value()); }

  static Broker& EventBroker() { return Postman::SceneBroker(); }
  static auto ReceiveLoadedSceneEvent() { return EventBroker().Receive<Events::LoadedSceneEvent>(); }
  static auto ReceiveLoadedAdditiveSceneEvent() { return EventBroker().Receive<Events::LoadedAdditiveSceneEvent>(); }
  static auto ReceiveStartTransitionSceneEvent() { return EventBroker().Receive<Events::StartTransitionSceneEvent>(); }
  static auto ReceiveFinishedSceneEvent() { return EventBroker().Receive<Events::FinishedSceneEvent>(); }
  static auto ReceiveCleanupEvent() { return Postman::GlobalBroker().Receive<Events::CleanupEvent>(); }

private:
  struct Change {
    const SceneData* Next;
    SceneTransitionData FadeIn, FadeOut;
    SceneArgument Argument;
    bool IsForceSequence;
  };
  using Fade = std::optional<SceneTransitionData>;

  // Throws a SceneException when the change may not begin.
  Change Prepare(std::string_view name, Fade fadeIn, Fade fadeOut, SceneArgument argument, bool isForceSequence) const;
  void LoadScene(std::string_view name, Fade fadeIn, Fade fadeOut, SceneArgument argument, bool isForceSequence);
  Routine WaitOtherLoading(std::string name, SceneArgument argument, bool isForceSequence);

  Routine StartFirstScene(Ref<SceneObject> root);
  Routine ChangeScene(Change change);
  Routine ReturnToTitle();
  Routine Run(Change change);
  Routine WaitForEndAllow();
  Routine WaitForStartAllow();
  Routine SwapScenes(const SceneData* next);
  Routine CleanUpScene();

  std::vector<std::string> AdditiveScenesOf(const SceneData& scene) const;
  void RefreshSceneRoot(const Ref<SceneObject>& root, const SceneData* data);
  void RegisterAdditiveScenes(const std::vector<std::string>& names);
  void StartLoadedScene(SceneArgument argument);

  Ref<SceneControlData> sceneControlData;
  std::vector<std::string> sceneHistory;
  std::optional<Observable<Unit>> initialization;
  Ref<SceneRoot> nowSceneRoot;
  const SceneData* nowSceneData = nullptr;
  ReactiveProperty<std::string> nowSceneName{std::string()};
  ReactiveProperty<bool> isLoading{false};
  std::vector<std::string> unfinishedScenes;  // that a change has loaded and not yet made current
  bool isCovered = false;                     // by the curtain
  bool isAllowTransition = false;
  bool isDisallowEndTransition = false;
  SceneArgument initializeSceneArgument;
};

}  // namespace Radez::QV::SceneManagements
