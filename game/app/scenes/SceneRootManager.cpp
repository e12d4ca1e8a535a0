/*
 * Carries out scene changes one at a time behind the curtain. LoadScene refuses a request while
 * another change runs, Prepare settles the target and the fades, and ChangeScene runs the result
 * and deals with failure. Run asks the current scene, covers the screen, swaps the scenes, starts
 * the new one and uncovers it. The coroutines share their state through members: nowSceneRoot and
 * nowSceneData for the current scene, isCovered for the curtain, and two flags for the scene's
 * answers. The first scene takes a shorter way through StartFirstScene.
 */
#include "game/app/scenes/SceneRootManager.h"

#include "engine/core/ErrorHook.h"
#include "engine/data/Log.h"
#include "engine/data/content/AssetShelf.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/device/Device.h"
#include "engine/device/Memory.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/scenes/Afterimage.h"
#include "game/app/scenes/FadeSystemController.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/foundation/Exceptions.h"
#include "game/net/Trackings.h"
#include "game/net/WebAsset.h"
#include "game/ui/IndicatorUI.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::SceneManagements {
namespace {

using Engine::FromRoutine;
using Engine::Operation;
using Engine::Outcome;
using Exceptions::SceneException;
using UI::IndicatorUI;
using enum SceneControlData::FindType;
namespace Scenes = Engine::Scenes;

constexpr Seconds defaultFadeTime = 0.05s;

// Ends when all have ended; then the first failure counts.
template <class T>
Routine Finish(std::vector<Operation<T>> all) {
  std::exception_ptr error;
  for (const Operation<T>& each : all) {
    // Outcome turns a failure into a value, so the loop goes on to wait for the rest instead of
    // leaving at the first error.
    const auto outcome = co_await Outcome(each.AsObservable());
    if (!error) error = outcome.Error;
  }
  if (error) std::rethrow_exception(error);
}

// All begin at once.
template <class T>
Routine ForEachScene(const std::vector<std::string>& names, Operation<T> (*start)(std::string)) {
  std::vector<Operation<T>> all;
  for (const std::string& name : names) all.push_back(start(name));
  return Finish(std::move(all));
}

// The short black blink of a change that nobody has given an effect of its own.
bool IsPlain(const SceneTransitionData& fadeOut) {
  // All three have to hold. A black alpha fade of 0.05 s is plain; one of 0.3 s counts as an
  // effect of its own.
  return fadeOut.FadeModeType() == FadeModeType::Alpha && fadeOut.FadeColor() == Colour::Black && fadeOut.FadeTime() <= defaultFadeTime;
}

}  // namespace

SceneRootManager::SceneRootManager() : sceneControlData(Engine::BuiltIn::Load<SceneControlData>("SceneManagements/SceneControlData")) {}

bool SceneRootManager::IsExistSceneInControlData(std::string_view sceneName) const {
  return sceneControlData->FindSceneData(SceneName, sceneName);
}

// --- The first scene ---

Observable<Unit> SceneRootManager::Initialize(const Ref<Engine::Transform>& firstSceneRoot) {
  // The first call builds the shared observable. Later calls get the same one, and their root is
  // ignored.
  if (!initialization)
    initialization = FromRoutine([this, root = Ref<SceneObject>(firstSceneRoot->Host())] { return StartFirstScene(root); }).Share();
  return *initialization;
}

Routine SceneRootManager::StartFirstScene(Ref<SceneObject> root) {
  // The overload without arguments: it only clears the history.
  Initialize();
  // Has to come first, since the lines below read nowSceneData. It throws when the object has no
  // SceneRoot or the scene no data.
  RefreshSceneRoot(root, sceneControlData->FindSceneData(SceneName, root->Name()));
  std::vector<std::string> names;
  for (const SceneData* scene : sceneControlData->GetPersistentSceneDataList())
    if (scene->IsAddedScenesInBuild) names.push_back(scene->SceneName);
  const std::vector<std::string> additiveScenes = AdditiveScenesOf(*nowSceneData);
  names.insert(names.end(), additiveScenes.begin(), additiveScenes.end());
  const Routine loading = ForEachScene(names, Scenes::Load);
  RegisterAdditiveScenes(additiveScenes);
  co_await loading;
  StartLoadedScene(initializeSceneArgument);
  co_await WaitForStartAllow();
  // Without a transition nothing moves, but the end of the fade-in still disables the curtain's
  // image.
  co_await FadeSystemController::Instance().ExecuteFadeIn({});
}

// --- Requests ---

void SceneRootManager::LoadNextScene(std::string_view nextSceneName, SceneArgument argument) {
  LoadScene(nextSceneName, {}, {}, std::move(argument), false);
}

void SceneRootManager::LoadNextScene(std::string_view nextSceneName, Fade fadeIn, Fade fadeOut, SceneArgument argument) {
  LoadScene(nextSceneName, std::move(fadeIn), std::move(fadeOut), std::move(argument), false);
}

void SceneRootManager::LoadNextSceneAndWaitOtherLoading(std::string_view nextSceneName, SceneArgument argument, bool isForceSequence) {
  WaitOtherLoading(std::string(nextSceneName), std::move(argument), isForceSequence);
}

Routine SceneRootManager::WaitOtherLoading(std::string name, SceneArgument argument, bool isForceSequence) {
  // The body runs before the test, so at least one frame passes even when nothing is loading.
  do co_await Engine::NextFrame{};
  while (isLoading.Value());
  LoadScene(name, {}, {}, argument, isForceSequence);
}

void SceneRootManager::LoadScene(std::string_view name, Fade fadeIn, Fade fadeOut, SceneArgument argument, bool isForceSequence) {
  try {
    if (isLoading.Value()) throw SceneException("現在ロード中のため開始できません");
    // Prepare runs before ChangeScene is called, so a refused request never sets isLoading.
    ChangeScene(Prepare(name, std::move(fadeIn), std::move(fadeOut), std::move(argument), isForceSequence));
  } catch (const SceneException& refusal) { Engine::Log::Info("There is no change to {}: {}", name, refusal.what()); }
}

SceneRootManager::Change SceneRootManager::Prepare(std::string_view name, Fade fadeIn, Fade fadeOut, SceneArgument argument,
                                                   bool isForceSequence) const {
  const SceneData* next = sceneControlData->FindSceneData(SceneName, name);
  if (!next || !nowSceneData) throw SceneException("シーンデータが見つかりませんでした");
  // A fade given by the caller wins, then the configured one, then the default of 0.05 s. From
  // Home to Quest, the fade-out is looked up in Home's list as Next and the fade-in in Quest's
  // list as Previous, both with the IDs in the order Home, Quest.
  const auto choose = [&](const Fade& given, const SceneData& owner, TransitionType type) {
    if (given) return *given;
    const SceneTransitionData* configured = owner.TryGetTransitionData(nowSceneData->ID, next->ID, type);
    return configured ? *configured : SceneTransitionData::CreateDefaultTransition(defaultFadeTime, type);
  };
  Change change{next, choose(fadeIn, *next, TransitionType::Previous), choose(fadeOut, *nowSceneData, TransitionType::Next),
                std::move(argument), isForceSequence};
  // Catches a caller's own fade-out that was made for another direction. The fade-in is not
  // checked.
  if (change.FadeOut.SceneType() != TransitionType::Next) throw SceneException("遷移タイプの設定が[Next]以外のものになっています");
  return change;
}

// --- A change ---

Routine SceneRootManager::ChangeScene(Change change) {
  isLoading.Set(true);
  const auto outcome = co_await Outcome(FromRoutine([this, change] { return Run(change); }));
  // Run resets isCovered only after its fade-in. If it is still set, the change failed behind the
  // curtain. A failure with the curtain open, such as a refusal by the scene, leaves the current
  // scene in place and is only logged.
  if (isCovered) {
    // Behind the curtain there may be no scene at all.
    Engine::Log::Exception(outcome.Error, "the change to " + change.Next->SceneName);
    co_await ReturnToTitle();
  } else if (!outcome) {
    Engine::Log::Info("There is no change to {}: {}", change.Next->SceneName, Engine::MessageOf(outcome.Error));
  }
  isLoading.Set(false);
}

Routine SceneRootManager::ReturnToTitle() {
  // The failed run did not reach its own Disable.
  IndicatorUI::Disable(IndicatorUI::UseType::SceneLoading);
  // Forced, so that no answer is awaited from the scene being left. As isCovered is still set,
  // this run skips the fade-out and goes on to the swap.
  const auto outcome = co_await Outcome(FromRoutine([this] { return Run(Prepare(SceneNames::Title, {}, {}, {}, true)); }));
  if (outcome) co_return;
  Engine::Log::Exception(outcome.Error, "the way back to the title");
  IndicatorUI::Disable(IndicatorUI::UseType::SceneLoading);
  // When the title fails as well, the curtain is opened all the same, so that the screen does not
  // stay covered.
  co_await FadeSystemController::Instance().ExecuteFadeIn(SceneTransitionData::CreateDefaultFadeInTransition(defaultFadeTime));
  isCovered = false;
}

Routine SceneRootManager::Run(Change change) {
  // Both flags are set before the event goes out, because a listener may answer while it is being
  // published. A forced change starts out allowed, so WaitForEndAllow does not wait.
  isAllowTransition = change.IsForceSequence;
  isDisallowEndTransition = false;
  Events::StartTransitionSceneEvent::Get(change.IsForceSequence).PublishScene();
  co_await WaitForEndAllow();

  IndicatorUI::Enable(IndicatorUI::UseType::SceneLoading, false);
  FadeSystemController& fades = FadeSystemController::Instance();
  // Has to come before the fade-out, because GenerateFadeTween reads the afterimage's opacity when
  // it chooses the motion.
  if (!isCovered && IsPlain(change.FadeOut) && Afterimage::Instance()) co_await Afterimage::Instance()->Take();
  // The flag is set before the fade begins, so a failure in the middle of it already counts as
  // covered.
  if (!std::exchange(isCovered, true)) co_await fades.ExecuteFadeOut(change.FadeOut);
  // Still reads the data of the scene being left; SwapScenes replaces nowSceneData.
  Events::FinishedSceneEvent::Get(change.Next->SceneName, nowSceneData->SystemSettingData.IsAutoCleanup).PublishScene();
  co_await SwapScenes(change.Next);
  StartLoadedScene(change.Argument);
  co_await WaitForStartAllow();
  co_await fades.ExecuteFadeIn(change.FadeIn);
  isCovered = false;
  IndicatorUI::Disable(IndicatorUI::UseType::SceneLoading);
}

Routine SceneRootManager::WaitForEndAllow() {
  if (!nowSceneData->SystemSettingData.IsAutoCleanup)
    co_await Engine::Until{[this] { return isAllowTransition || isDisallowEndTransition; }};
  const bool isRefused = !nowSceneData->SystemSettingData.IsAutoCleanup && isDisallowEndTransition;
  // Cleared once the answer is read. Otherwise the permission to leave would also count as the new
  // scene's permission to start, and WaitForStartAllow would uncover it too early.
  isAllowTransition = isDisallowEndTransition = false;
  if (isRefused) throw SceneException("遷移が不許可になりました");
}

Routine SceneRootManager::WaitForStartAllow() {
  // A TransitionAllow given while the screens were starting counts too, since nothing clears the
  // flag between their start and this wait.
  if (!nowSceneData->SystemSettingData.IsAutoStart) co_await Engine::Until{[this] { return isAllowTransition; }};
  isAllowTransition = isDisallowEndTransition = false;
}

Routine SceneRootManager::SwapScenes(const SceneData* next) {
  // Takes over what a failed change left behind. If loading QuestScene fails, its name is still
  // listed here, and the run back to the title unloads it first. The old scene is not unloaded
  // twice, because CleanUpScene has emptied nowSceneRoot.
  std::vector<std::string> leaving = std::exchange(unfinishedScenes, {});
  if (nowSceneRoot) {
    std::ranges::copy(nowSceneRoot->GetAdditiveSceneNames(), std::back_inserter(leaving));
    leaving.push_back(nowSceneData->SceneName);
  }
  co_await ForEachScene(leaving, Scenes::Unload);
  co_await CleanUpScene();

  const std::vector<std::string> additiveScenes = AdditiveScenesOf(*next);
  // Noted before loading starts, so that the names survive a failure in any step up to the clear
  // below.
  unfinishedScenes = additiveScenes;
  unfinishedScenes.insert(unfinishedScenes.begin(), next->SceneName);
  co_await ForEachScene(unfinishedScenes, Scenes::Load);
  const auto roots = Scenes::Find(next->SceneName).RootObjects();
  // A scene may have several root objects; the one that bears the scene's name counts. Without it
  // RefreshSceneRoot gets null and throws.
  const auto root = std::ranges::find(roots, next->SceneName, [](const auto& object) { return object->Name(); });
  // Copied now, because the next call replaces nowSceneData. It enters the history only after that
  // call has succeeded. Going from Home to Quest adds HomeScene, and LoadPreviousScene then adds
  // QuestScene instead of removing an entry, so calling it twice leads back to Quest.
  const std::string left = nowSceneData->SceneName;
  RefreshSceneRoot(root == roots.end() ? nullptr : *root, next);
  sceneHistory.push_back(left);
  unfinishedScenes.clear();
  RegisterAdditiveScenes(additiveScenes);
}

// The old scene is gone by now; whoever listens to its broker still hears the first step.
Routine SceneRootManager::CleanUpScene() {
  Events::CleanupEvent::Get().PublishGlobal();
  // The root went with its scene, so it is reached through EvenDestroyed to dispose its screens
  // all the same. The exchange also marks that there is no current root until the next one is
  // found.
  if (const Ref<SceneRoot> left = std::exchange(nowSceneRoot, {}); left.AsObject()) left.EvenDestroyed()->FinishScreens();
  UI::Popup::PopupManager::Instance().CloseAll(false);
  UI::WaitingUI::Disable();
  Postman::OnSceneUnloaded();
  Networking::WebAsset::DeleteCache(false);
  AssetManagements::AssetBundleMemoryCache& bundles = AssetManagements::AssetBundleManager::Instance().MemoryCache();
  bundles.RemoveInvalidCaches();
  bundles.RemoveCachesIfCategoryMemoryFull();
  Engine::BuiltInShelf().Age();
  Engine::Device::ReturnFreeMemory();
  co_return;
}

// --- The current scene ---

std::vector<std::string> SceneRootManager::AdditiveScenesOf(const SceneData& scene) const {
  std::vector<std::string> names;
  for (const SceneTransitionData& transition : scene.GetTransitionDataList(TransitionType::Additive)) {
    // In an additive transition the From side names the scene to load alongside, by ID and not by
    // name. Unknown scenes and those that are not automatic are passed over.
    const SceneData* additive = sceneControlData->FindSceneData(SceneID, transition.FromSceneID());
    if (additive && additive->AdditiveSettingData.IsAutomatic()) names.push_back(additive->SceneName);
  }
  return names;
}

void SceneRootManager::RefreshSceneRoot(const Ref<SceneObject>& root, const SceneData* data) {
  const Ref<SceneRoot> found = root ? root->GetComponent<SceneRoot>() : nullptr;
  // Both checks come before the first assignment, so a failed call leaves the fields as they were.
  if (!found) throw SceneException("SceneRootが見つかりませんでした");
  if (!data) throw SceneException("シーンデータが見つかりませんでした");
  nowSceneRoot = found;
  nowSceneData = data;
  nowSceneName.SetAndTell(data->SceneName);  // also when a scene follows itself: its music ended with it
  // Reads nowSceneName, so the name has to be set before.
  ResetActiveScene();
  Networking::Trackings::SetScene(data->SceneName, data->SceneName);
  Engine::Device::SetScreenSleep(static_cast<Engine::Device::Sleep>(data->SystemSettingData.SleepTimeoutType));
}

void SceneRootManager::RegisterAdditiveScenes(const std::vector<std::string>& names) {
  for (const std::string& name : names)
    if (nowSceneRoot->AddAdditiveScene(name)) Events::LoadedAdditiveSceneEvent::Get(name).PublishScene();
}

void SceneRootManager::StartLoadedScene(SceneArgument argument) {
  // Only the override flag makes the name count. QuestPartyEditSceneArgument sets it and opens
  // PartyEditParlorScreen at once; HeroSceneArgument may carry a name without the flag, and the
  // scene begins with its first screen.
  const bool isOverridden = argument && argument->OverrideStartScreen();
  nowSceneRoot->InitializeSceneRoot(*nowSceneData);
  nowSceneRoot->InitializeScreen(isOverridden ? argument->StartScreenName() : "", argument);
  // Sent after the model and the screen are initialized, so listeners meet a scene that is set up.
  Events::LoadedSceneEvent::Get(nowSceneData->SceneName, argument, nowSceneData->SystemSettingData.IsAutoStart).PublishScene();
  initializeSceneArgument = nullptr;
}

Routine SceneRootManager::LoadAdditiveScene(std::string sceneName) {
  // Keeps the scene that asked, since nowSceneRoot may be another one when the load ends.
  const Ref<SceneRoot> owner = nowSceneRoot;
  // The name is entered before loading, so a second request for it ends here at once.
  if (!owner || !owner->AddAdditiveScene(sceneName)) co_return;
  const auto outcome = co_await Outcome(Scenes::Load(sceneName).AsObservable());
  if (!owner) {
    // The scene that wanted it was left meanwhile.
    if (outcome) Scenes::Unload(sceneName);
    co_return;
  }
  if (!outcome) {
    // Taken out again, so that a later request can try the load anew.
    owner->RemoveAdditiveScene(sceneName);
    std::rethrow_exception(outcome.Error);
  }
  Events::LoadedAdditiveSceneEvent::Get(sceneName).PublishScene();
}

}  // namespace Radez::QV::SceneManagements
