#include "game/ui/menu/Rooms.h"

#include "engine/data/Content.h"
#include "engine/data/Localization.h"
#include "game/ui/popup/PopupManager.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::UI {
namespace {

bool HasContent(const std::string& file) {
  if (Engine::Content::FindFile(file)) return true;
  Toast::Toaster::RegisterSystemToastMessage(Engine::Localize("Messages/ComingSoon"));
  return false;
}

}  // namespace

bool Rooms::HasScene(std::string_view sceneName) { return HasContent(Engine::Format("scenes/{0}.yaml", sceneName)); }
bool Rooms::HasPopup(std::string_view category, std::string_view label) {
  return HasContent(Engine::Format("templates/ui/popups/{0}/{1}.yaml", category, label));
}

void Rooms::OpenPopup(const Popup::PopupInitializeBaseData& data) {
  if (HasPopup(data.Category, data.Label)) Popup::PopupManager::Instance().OpenPopup<Popup::PopupBase>(data).Subscribe();
}

}  // namespace Radez::QV::UI
