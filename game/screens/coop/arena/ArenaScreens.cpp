/*
 * Checks an invitation before it becomes the argument of the party screen, and covers the arena
 * for the screens that lie over it.
 */
#include "game/screens/coop/arena/ArenaScreens.h"

#include "game/coop/rooms/ArenaController.h"
#include "game/data/quests/UserQuests.h"
#include "game/ui/menu/GlobalMenuUI.h"

namespace Radez::QV {

std::shared_ptr<Screens::PvEPartySelectScreenArgument> Screens::PvEPartySelectScreenArgument::Find(std::string roomName,
                                                                                                   std::int64_t questId) {
  constexpr std::size_t digits = 6;
  // "012345" passes, "12345" and "12a456" do not. An empty name is let through by the next test,
  // as it stands for no particular room.
  const bool isNumber = roomName.size() == digits && roomName.find_first_not_of("0123456789") == std::string::npos;
  if (!roomName.empty() && !isNumber) return nullptr;
  const auto quest = Models::Quests::All().First([=](const Models::Quest& each) { return each.Id == questId; });
  if (!quest || !quest->IsMatchQuestType(Protocol::QuestType::Pve)) return nullptr;
  // Without a record of the player's, the cell is built from the quest alone.
  const auto record = quest->UserQuests().First();
  return std::make_shared<PvEPartySelectScreenArgument>(std::move(roomName),
                                                        record ? UI::QuestCellData(record, true) : UI::QuestCellData(quest, true));
}

Observable<Unit> UI::CoverArena() {
  // The filter is changed at once; only the menu has to be waited for.
  Coop::ArenaController::Instance()->ChangeVisibleFilter(true);
  return GlobalMenuUI::Instance()->SwitchAll(true, false, GlobalMenuUIFadeType::Tween);
}

}  // namespace Radez::QV
