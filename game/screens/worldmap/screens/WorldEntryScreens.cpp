/*
 * Brings the player onto the map, and after a clear shows him what has opened there. Preparation
 * is a chain of coroutines: it asks the server, builds the world from the answer and changes to
 * the screen named by the scene's argument, or ends in GiveUp, which leaves for another scene. The
 * unlock screen takes its data in SetupScreen, which must come before its start, and hands on to
 * the region or the area screen.
 */
#include "game/screens/worldmap/screens/WorldEntryScreens.h"

#include "game/app/links/SchemaController.h"
#include "game/data/account/Users.h"
#include "game/menus/TutorialManager.h"
#include "game/screens/worldmap/QuestHelperManager.h"
#include "game/screens/worldmap/QuestSceneArguments.h"
#include "game/screens/worldmap/WorldController.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::UI {

REGISTER(WorldPrepareScreenPresenter)
REGISTER(WorldScreenPresenter)
REGISTER(QuestUnlockPresenter)

using SceneManagements::QuestSceneArgument;
using SceneManagements::SceneRootManager;
using World::WorldController;

// --- Building the map ---

Routine WorldPrepareScreenPresenter::OnStartMoveIn(bool /*isBack*/) {
  Tutorial::TutorialManager::Instance().ChangeProgress(Tutorial::TutorialManager::ProgressType::Quest);
  WaitingUI::Enable(WaitingUI::Category::Quest, true);
  Subscription::Of(WaitingUI::Disable).AddTo(Disposable());
  SceneRootManager::Instance().TransitionAllow();
  co_await GlobalMenuUI::Instance()->CloseAll(GlobalMenuUIFadeType::None);
}

// A missing answer and an exception while building both fall through to GiveUp. It stands after
// the try block because C++ does not allow co_await inside a catch handler.
Routine WorldPrepareScreenPresenter::Prepare() {
  if (const auto answer = co_await Networking::Ask(Protocol::QuestsInitRequest{})) {
    try {
      co_return co_await BuildWorld(*answer);
    } catch (const std::exception& trouble) { Engine::Log::Error("The world map cannot be built: {}", trouble.what()); }
  }
  co_await GiveUp();
}

Routine WorldPrepareScreenPresenter::BuildWorld(Protocol::QuestsInitResponse response) {
  // Entering the scene without an argument is allowed: a default one then decides the start
  // screen.
  auto argument = SceneRootManager::Instance().NowSceneRoot()->TransferredDataAs<QuestSceneArgument>();
  if (!argument) argument = std::make_shared<QuestSceneArgument>();
  if (!argument->IsIgnoreClearHelperCache) World::QuestHelperManager::Instance().ResetHelpers();

  const World::WorldInitializeData& start = argument->GetInitializeData();
  const Ref<WorldController> world = WorldController::Instance();
  world->Initialize(start, std::move(response.Payload.MiniBanners));
  // The order matters: the world must be initialized before it can name its bundles, and they are
  // loaded before PrepareWorld runs.
  co_await AssetManagements::AssetBundleManager::Instance().LoadAll(world->UsingAssetBundleDescriptors());
  co_await world->HeroArrival();
  world->PrepareWorld();
  ChangeScreen(start.ScreenName(), false, start.GetScreenArgument());
}

Routine WorldPrepareScreenPresenter::GiveUp() {
  namespace Names = SceneManagements::SceneNames;
  WaitingUI::Disable();
  co_await Engine::EveryFrames(2).First();  // an error that leads elsewhere goes first
  // Waits for a scene change that is already under way, so that two loads do not overlap.
  co_await Engine::Until{[] { return !SceneRootManager::Instance().IsLoading().Value(); }};
  SceneRootManager::Instance().LoadNextScene(Models::Users::IsTutorialCompleted() ? Names::Home : Names::Title);
}

Routine WorldScreenPresenter::OnStartMoveIn(bool /*isBack*/) {
  WorldController::Instance()->ChangeVisibleFilter(false);
  co_return;
}

// --- Showing what has opened ---

void QuestUnlockPresenter::SetupScreen(bool /*isBack*/, const ScreenArgument& argument) {
  // The cast is to a reference, so an argument of another type throws std::bad_cast here rather
  // than leaving the info empty for OnStartScreen.
  unlockQuestInfo = dynamic_cast<const Screens::QuestUnlockScreenArgument&>(*argument).UnlockQuestInfo;
}

Routine QuestUnlockPresenter::OnStartMoveIn(bool /*isBack*/) {
  Toast::Toaster::DamUp(Toast::ToastType::System);
  UriSchema::SchemaController::Instance().ChangeExecutableStatus(false);
  // Both hold for the whole app, so they end however the screen is left.
  Subscription::Of([] {
    Toast::Toaster::BurstOut(Toast::ToastType::System);
    UriSchema::SchemaController::Instance().ChangeExecutableStatus(true);
  }).AddTo(Disposable());
  WorldController::Instance()->ChangeVisibleFilter(false);
  co_await GlobalMenuUI::Instance()->CloseAll(GlobalMenuUIFadeType::Tween);
}

// A new area takes precedence: if a place has opened as well, only the move to the area is shown.
void QuestUnlockPresenter::OnStartScreen() {
  (unlockQuestInfo->UnlockArea ? WaitForUnlockArea() : WaitForUnlockLocation()).AddTo(Disposable());
}

Routine QuestUnlockPresenter::WaitForUnlockArea() {
  WorldController::Instance()->MoveToArea(*unlockQuestInfo->Area);
  // A fixed pause, not tied to the end of the move.
  co_await Engine::Wait{1s};
  ChangeScreen(QuestScreens::Region, false);
}

Routine QuestUnlockPresenter::WaitForUnlockLocation() {
  const Ref<WorldController> world = WorldController::Instance();
  // When no place has opened either, the camera stays and the area screen follows at once.
  if (const auto location = unlockQuestInfo->Location; unlockQuestInfo->UnlockLocation) {
    const World::AreaInfoPtr area = world->NowFocusAreaInfo().Value();
    // The last battle of a level may open the first place of the next.
    Events::ChangeSelectAreaLevelEvent::Get(area->Area(), location->AreaLevel()->LevelType).PublishScene();
    Events::ChangeLocationPointEvent::Get(true, false).PublishScene();
    // A place without setting data skips the camera's move but still gets the focus. Otherwise the
    // focus changes only after the camera has arrived.
    if (const auto* place = area->SettingData()->GetLocation(location->PlaceNo))
      co_await world->RegionCamera().TweenMoveToTarget(place->Focus(), locationCameraMoveDuration);
    world->ChangeFocusLocation(location);
  }
  ChangeScreen(QuestScreens::Area, false);
}

}  // namespace Radez::QV::UI
