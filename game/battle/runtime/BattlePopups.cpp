/*
 * Builds what the result popup opens with: the server's response, the players' records and the
 * quest found by the response's id.
 */
#include "game/battle/runtime/BattlePopups.h"

namespace Radez::QV::UI::Popup {

// ClearQuest reads the member Response, since the parameter has been moved from; Response must
// therefore stay declared before it.
ResultPopupInitializeData::ResultPopupInitializeData(Protocol::QuestsCompleteResponse response,
                                                     std::vector<Models::Battle::User> otherUsers,
                                                     std::optional<Models::Battle::User> helper)
    : PopupInitializeBaseData("Battle", "QuestResult"),
      Response(std::move(response)),
      OtherUsers(std::move(otherUsers)),
      Helper(std::move(helper)),
      ClearQuest(Models::Quests::First<&Models::Quest::Id>(Response.Payload.QuestId)) {
  ForceHideFilterImage();
}

}  // namespace Radez::QV::UI::Popup
