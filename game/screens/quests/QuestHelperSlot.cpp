#include "game/screens/quests/QuestHelperSlot.h"

#include "engine/data/Localization.h"
#include "game/screens/worldmap/QuestHelperManager.h"
#include "game/screens/worldmap/WorldController.h"

namespace Radez::QV::UI {

REGISTER(QuestHelperSlot)

void QuestHelperSlot::OnCreated() {
  helperButton->OnClick().Subscribe([] { World::WorldController::Instance()->OpenHelperSelectPopup(); }).AddTo(this);
}

std::optional<Models::Battle::User> QuestHelperSlot::Show(const Models::UserParty& party, const Models::Quest& quest) const {
  const bool isAlone = quest.IsMatchHelperType(Protocol::HelperType::NoHelper);
  helperRoot->SetActive(!isAlone);
  noHelperIcon->SetActive(isAlone);
  if (isAlone) return {};

  const bool isChosen = quest.IsMatchHelperType(Protocol::HelperType::FriendHelper);
  helperTitle->SetText(Engine::Localize(isChosen ? "Words/Friend" : "Words/Helper"));
  helperButton->SetInteractable(isChosen);
  changeMark->SetActive(isChosen);
  auto helper = World::QuestHelperManager::Instance().TryGetPartyAssignedHelper(party);
  helperView->SetIcons(helper);
  return helper;
}

}  // namespace Radez::QV::UI
