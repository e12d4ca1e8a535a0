/*
 * Opens the inbox popups one by one, each from its own method. Presents and missions first wait
 * for Begin, which makes sure that a player is logged in or tries to create one. Rewards, login
 * bonus and rank-up need no such step, as they are filled with fixed values from this code.
 */
#include "tools/viewer/gallery/InboxGallery.h"

#include "engine/core/Methods.h"
#include "game/data/account/Users.h"
#include "game/menus/inbox/LoginBonusPopup.h"
#include "game/menus/inbox/PresentBoxPopup.h"
#include "game/menus/inbox/ReapingRewardsPopup.h"
#include "game/menus/inbox/UserRankUpPopup.h"
#include "game/menus/missions/MissionsButton.h"
#include "game/menus/notices/AnnounceList.h"
#include "game/net/ApiRequest.h"
#include "game/net/Keychain.h"
#include "game/ui/icons/Pictures.h"
#include "game/ui/popup/PopupManager.h"
#include "protocol/api/Friends.h"

namespace Radez::QV::UI {

REGISTER(InboxGallery)
METHODS(InboxGallery, OpenPresents, OpenMissions, OpenNews, OpenRewards, OpenLoginBonus, OpenRankUp)

using namespace Popup;
using Networking::Send;
using Present::PresentInfoGenerator;

namespace {
PopupManager& Popups() { return PopupManager::Instance(); }
// Shared by the rewards popup and the login bonus sheet. It must not become empty, because
// OpenLoginBonus takes a remainder by its size.
const std::vector<Protocol::RewardViewModelData> rewards{{5, 0, 250}, {7, 1, 5000}, {1, 101, 3}, {2, 70, 1}};
}  // namespace

Routine InboxGallery::Begin() {
  // Somebody already logged in is left as they are: no new user and no changed comment.
  if (Models::Users::IsLogin()) co_return;
  const auto created = co_await Send(Protocol::UsersCreateRequest{.Name = "アリス", .GachaToken = "gallery"});
  // A failed creation only skips the profile comment. Begin returns nothing to its callers, so
  // they go on to open their popup all the same.
  if (!created) co_return;

  // Waits for the request to finish but doesn't look at how it went; the popup opens either way.
  co_await Engine::Ended(Send(Protocol::ProfilesCommentRequest{.Comment = "..."}));
}

Routine InboxGallery::OpenPresents() {
  co_await Begin();
  Popups().OpenPopup<PresentBoxPopup>({"Menu", "PresentBox"}).Subscribe();
}
Routine InboxGallery::OpenMissions() {
  co_await Begin();
  MissionsButton::OpenGeneralMissionPopup();
}
void InboxGallery::OpenNews() { AnnounceList::Open(AnnounceList::Which::All); }

void InboxGallery::OpenRewards() {
  Popups()
      .OpenPopup<ReapingRewardsPopup>({ReapingRewardsPopup::RewardType::QuestFirstClear, PresentInfoGenerator::Generate(rewards)})
      .Subscribe();
}

void InboxGallery::OpenLoginBonus() {
  Protocol::LoginBonusSheetViewModelData sheet;
  sheet.LoginBonusType = static_cast<std::int8_t>(Protocol::UsersDawnResponse::LoginBonusType::Normal);
  sheet.Digest = "daily";
  sheet.Day = 3;
  for (std::int8_t day = 1; day <= 7; ++day) {
    // Seven days share four rewards: day 1 gets rewards[1], day 4 wraps round to rewards[0] and
    // day 7 ends on rewards[3].
    const auto& reward = rewards[static_cast<std::size_t>(day) % rewards.size()];
    sheet.LoginBonusStamps.push_back({day, reward.PresentType, reward.PresentId, reward.Amount});
  }
  // The sheet has to be complete by now, since the popup and the list of pictures to load both
  // come from this object.
  const LoginBonusPopupInitializeData data(sheet);
  LoadPictures(data.Icons()).Subscribe().AddTo(this);
  Popups().OpenPopup<LoginBonusPopup>(data).Subscribe();
}

void InboxGallery::OpenRankUp() { Popups().OpenPopup<UserRankUpPopup>({9, 10}).Subscribe(); }

}  // namespace Radez::QV::UI
