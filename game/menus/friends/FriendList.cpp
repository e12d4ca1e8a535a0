/*
 * Draws one player's record in a friend list and turns clicks on it into follow, unfollow and
 * remove-follower requests. OnCreated connects the buttons once, and the handlers read cellData at
 * the moment of the click, so SetData has to come before it. The record is shared with the list,
 * so a changed relation is still there when another cell shows it later.
 */
#include "game/menus/friends/FriendList.h"

#include "engine/data/Localization.h"
#include "game/net/ApiRequest.h"
#include "game/screens/heroes/details/HeroDetailPopup.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/PopupManager.h"
#include "protocol/api/Friends.h"

namespace Radez::QV::UI {

REGISTER(FriendListCellView)

using Engine::Localize;

void FriendListCellData::SetRelation(bool isFollowing, bool isFollower) {
  using enum Protocol::Battle::FollowType;
  if (User.IsMatchFollowType(CantFollow)) return;
  // The two flags fold into one value: true and false give Follow, true and true MutualFollow,
  // false and true Followed. A CantFollow record has already left above, as none of these four
  // could express it.
  User.FollowType = static_cast<std::uint8_t>(isFollowing ? (isFollower ? MutualFollow : Follow) : (isFollower ? Followed : NotFollow));
}

void FriendListCellView::OnCreated() {
  ScrollerCellViewBase::OnCreated();
  iconButton->OnClick()
      .SelectMany([this] {
        return Popup::Show<Popup::HeroDetailPopup>({BattleDetail{cellData->User.LeaderHero(), cellData->User.Name}});
      })
      .Subscribe()
      .AddTo(this);
  followButtonView.Button->OnClick().Subscribe([this] { ChangeFollowStatus(cellData); }).AddTo(this);
  unfollowerButtonView.Button->OnClick().Subscribe([this] { RemoveFollower(cellData); }).AddTo(this);
}

void FriendListCellView::SetData(const FriendPtr& data) {
  cellData = data;
  view.Initialize(data->User);
  // Set on every call and not just when true, because the same cell can be handed records again.
  unfollowerButtonView.Button->Host()->SetActive(data->SelectedListType == FriendListCellData::ListType::Follower);
  RefreshFollowButton();
}

void FriendListCellView::RefreshFollowButton() const {
  const bool isFollowing = cellData->IsFollowing();
  view.RefreshFollowType(cellData->User.FollowType);
  followButtonView.Text->SetText(Localize(isFollowing ? "Words/Unfollow" : "Words/FollowUs"));
  (isFollowing ? followingFace : strangerFace).PutOn(*followButtonView.Button, {followButtonView.Text});
}

Routine FriendListCellView::ChangeFollowStatus(FriendPtr other) {
  const std::uint64_t account = other->User.AccountId;
  // Read before the wait, since it picks both the request and the state that is written after it.
  const bool wasFollowing = other->IsFollowing();
  const auto request = wasFollowing ? Networking::Ask(Protocol::FriendsUnfollowRequest{.AccountId = account})
                                    : Networking::Ask(Protocol::FriendsFollowRequest{.AccountId = account});
  if (!co_await request) co_return;
  // The follower half is read after the answer, so a removal made during the wait is kept. The
  // button is then redrawn from cellData, which is right even if the cell has moved on to another
  // record.
  other->SetRelation(!wasFollowing, other->IsFollower());
  RefreshFollowButton();
}

// He is shown as gone at once, and is back when the server says no.
Routine FriendListCellView::RemoveFollower(FriendPtr other) {
  if (!other->IsFollower()) co_return;
  const auto answer = co_await Popup::CommonPopupUtility::OpenDoubleButtonPopup("", Localize("Messages/ConfirmUnfollower"),
                                                                                Localize("Words/No"), Localize("Words/Yes"));
  if (answer != Popup::CommonPopupButtonPosition::Right) co_return;
  other->SetRelation(other->IsFollowing(), false);
  RefreshFollowButton();
  if (co_await Networking::Ask(Protocol::FriendsRemoveFollowerRequest{.AccountId = other->User.AccountId})) {
    // Published only on success; an open FriendListPopup answers by reading its list anew.
    FriendUnfollowerEvents::Get().PublishScene();
    co_return;
  }
  // Only the follower half is put back. The following half is read again, so a follow or unfollow
  // that finished during the request is not undone.
  other->SetRelation(other->IsFollowing(), true);
  RefreshFollowButton();
}

}  // namespace Radez::QV::UI
