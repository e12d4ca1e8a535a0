/*
 * Ties the root object of a scene to its model and its screens. SceneRootManager calls
 * InitializeSceneRoot, then InitializeScreen, and FinishScreens once the scene is left. The screen
 * changer is built on first use and kept from then on.
 */
#include "game/app/scenes/SceneRoot.h"

#include "game/app/scenes/SceneControlData.h"
#include "game/ui/SceneModelBase.h"
#include "game/ui/menu/GlobalMenuUI.h"

namespace Radez::QV::SceneManagements {

REGISTER(SceneRoot)

void SceneRoot::InitializeSceneRoot(const SceneData& data) {
  if (const auto& menu = UI::GlobalMenuUI::Instance())
    menu->SwitchAll(data.UISettingData.IsEnableHeaderUI, data.UISettingData.IsEnableFooterUI, UI::GlobalMenuUIFadeType::None).Subscribe();
  if (sceneModel) sceneModel->Initialize();
}

ScreenChanger& SceneRoot::ScreenChanger() {
  if (!screenChanger) {
    std::vector<Ref<ScreenPresenterBase>> present;
    // Empty slots are left out, so the first screen is the first one that is really set.
    std::ranges::copy_if(screens, std::back_inserter(present), [](const auto& screen) { return static_cast<bool>(screen); });
    screenChanger = std::make_shared<SceneManagements::ScreenChanger>(std::move(present));
  }
  return *screenChanger;
}

void SceneRoot::InitializeScreen(std::string_view screenName, std::shared_ptr<ISceneArgument> argument) {
  // Stored before the screen starts, so that the screen can already read it.
  transferredData = std::move(argument);
  ScreenChanger().Initialize(screenName);
}

void SceneRoot::FinishScreens() { ScreenChanger().DisposeAll(); }

// A scene without a model never objects.
Observable<bool> SceneRoot::MayBeLeft() const { return sceneModel ? sceneModel->MayBeLeft() : Engine::Return(true); }

void SceneRoot::RemoveAdditiveScene(std::string_view name) {
  const auto found = additiveScenes.find(name);
  if (found != additiveScenes.end()) additiveScenes.erase(found);
}

}  // namespace Radez::QV::SceneManagements
