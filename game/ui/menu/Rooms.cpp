/*
 * Checks that a scene has a content file before a button leads there, telling the player when it
 * has none, and opens popups whose result nobody awaits.
 */
#include "game/ui/menu/Rooms.h"

#include "engine/data/Content.h"
#include "engine/data/Localization.h"
#include "game/ui/popup/PopupManager.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::UI {

bool Rooms::HasScene(std::string_view sceneName) {
  // For the name Quest it looks for scenes/Quest.yaml.
  if (Engine::Content::FindFile(Engine::Format("scenes/{0}.yaml", sceneName))) return true;
  Toast::Toaster::RegisterSystemToastMessage(Engine::Localize("Messages/ComingSoon"));
  return false;
}

void Rooms::OpenPopup(const Popup::PopupInitializeBaseData& data) {
  Popup::PopupManager::Instance().OpenPopup<Popup::PopupBase>(data).Subscribe();
}

}  // namespace Radez::QV::UI
