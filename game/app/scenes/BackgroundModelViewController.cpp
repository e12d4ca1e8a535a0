/*
 * Follows the name of the present scene and shows the model that belongs to it.
 */
#include "game/app/scenes/BackgroundModelViewController.h"

#include "game/app/scenes/SceneRootManager.h"

namespace Radez::QV::SceneManagements {

REGISTER(BackgroundModelViewController)

void BackgroundModelViewController::OnCreated() {
  // AddTo ends the subscription with the component, so the captured pointer is not used after it.
  SceneRootManager::Instance().NowSceneName().Subscribe([this](const std::string& name) { Refresh(name); }).AddTo(this);
}

void BackgroundModelViewController::Refresh(std::string_view sceneName) {
  // In a scene outside these four, all models are hidden.
  for (const auto& [name, root] : {std::pair(SceneNames::Home, homeSceneModelRoot), std::pair(SceneNames::Hero, heroSceneModelRoot),
                                   std::pair(SceneNames::Arena, arenaSceneModelRoot), std::pair(SceneNames::Gacha, gachaSceneModelRoot)})
    root->SetActive(name == sceneName);
}

}  // namespace Radez::QV::SceneManagements
