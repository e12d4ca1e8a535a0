/*
 * Prepares the scene of the title and then decides where the player goes. OnStartScene sets the
 * colours, OnStartMoveIn empties the caches, and OnStartScreen changes to the title screen or
 * loads the first opening.
 */
#include "game/menus/title/TitlePrepareScreenPresenter.h"

#include "engine/core/Scenes.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/Table.h"
#include "game/menus/TutorialManager.h"
#include "game/net/WebAsset.h"

namespace Radez::QV::UI {

REGISTER(BootBackground)
REGISTER(TitlePrepareScreenPresenter)

using SceneManagements::SceneRootManager;
namespace SceneNames = SceneManagements::SceneNames;

Routine TitlePrepareScreenPresenter::OnStartScene() {
  bootBackground->ChangeVisible(false);
  // The second opening ends in light: going on from there hides the cut.
  const bool fromOpening = SceneRootManager::Instance().PreviousSceneName() == SceneNames::TutorialOpeningB;
  const Colour first = fromOpening ? openingLight : Colour::Black;
  background->SetColor(first);
  // The same colour but clear, so a curtain that fades in later does not pass through another hue.
  curtain->SetColor(first.WithAlpha(0));
  co_return;
}

Routine TitlePrepareScreenPresenter::OnStartMoveIn(bool /*isBack*/) {
  ClearMemoryCaches();
  co_return;
}

void TitlePrepareScreenPresenter::ClearMemoryCaches() {
  // The caches let go of their assets first; DropUnusedAssets comes last because it can free only
  // what nobody holds any more.
  AssetManagements::AssetBundleManager::Instance().MemoryCache().RemoveAllCaches();
  Networking::WebAsset::DeleteCache(true);
  Models::Reloader::ReloadAll();
  Engine::Scenes::DropUnusedAssets();
}

void TitlePrepareScreenPresenter::OnStartScreen() {
  if (Tutorial::TutorialManager::Instance().CanOpenTitleScene())
    ChangeScreen("TitleScreen", false);
  else
    SceneRootManager::Instance().LoadNextSceneAndWaitOtherLoading(SceneNames::TutorialOpeningA, {}, false);
}

}  // namespace Radez::QV::UI
