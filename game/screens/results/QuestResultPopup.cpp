#include "game/screens/results/QuestResultPopup.h"

#include "engine/data/Localization.h"
#include "game/app/scenes/SceneRootManager.h"

namespace Radez::QV::UI::Popup {

REGISTER(QuestResultPopup)

void QuestResultPopup::Initialize(const ResultPopupInitializeData& data) {
  const auto& paid = data.Response.Payload;
  pay->SetText(Engine::Format("{0} {1}<br>{2} {3}", Engine::Localize("Words/Gold"), paid.Gold, Engine::Localize("Words/Mana"), paid.Mana));
  WhenClicked(okButton, [] { SceneManagements::SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Home); });
}

}  // namespace Radez::QV::UI::Popup
