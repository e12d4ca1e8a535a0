/*
 * Registers the player's record tables, publishes a global event when either of two of them is
 * cleared, and judges the tutorial by quest progress.
 */
#include "game/data/Users.h"

#include "game/data/Quests.h"
#include "game/foundation/events/App.h"

namespace Radez::QV::Models {

REGISTER_TABLE(User)
REGISTER_TABLE(UserProfile)
REGISTER_TABLE(UserTransfer)

void User::AfterClear() { Events::UsersReloaded::Get().PublishGlobal(); }
void UserProfile::AfterClear() { Events::UserProfilesReloaded::Get().PublishGlobal(); }

bool Users::IsTutorialCompleted() {
  if (!IsLogin()) return false;
  // Progress without a known quest is passed over; no progress rows at all count as completed.
  const RowPtr<UserQuest> open = UserQuests::All().First([](const UserQuest& progress) {
    const RowPtr<Quest> quest = progress.Quest();
    return quest && quest->IsTutorial() && !progress.IsMatchStatus(UserQuests::Status::Cleared) &&
           !progress.IsMatchStatus(UserQuests::Status::Completed);
  });
  return !open;
}

}  // namespace Radez::QV::Models
