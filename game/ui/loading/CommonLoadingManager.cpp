/*
 * Holds the loading lines of the battle and shows the download display only while there are none.
 * Add copies the template under this object; Remove merely forgets the copy.
 */
#include "game/ui/loading/CommonLoadingManager.h"

#include "game/ui/loading/LoadingUI.h"

namespace Radez::QV::UI {

REGISTER(CommonLoadingManager)

void CommonLoadingManager::OnCreated() { Present<CommonLoadingManager>() = this; }
Ref<SceneObject> CommonLoadingManager::Add(const Ref<SceneObject>& element) {
  LoadingUI::Instance()->SetActive(false);
  return elements.emplace_back(Engine::Instantiate(element, Ref<Engine::Transform>(Transform())));
}

bool CommonLoadingManager::Remove(const Ref<SceneObject>& element) {
  const bool wasHere = std::erase(elements, element) > 0;
  // Asked even when nothing was erased: an empty list brings the display back.
  LoadingUI::Instance()->SetActive(elements.empty());
  return wasHere;
}

}  // namespace Radez::QV::UI
