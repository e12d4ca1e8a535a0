#pragma once
// One kind of cell for those whom the player follows, those who follow him, and those whom he has found.
#include "game/foundation/QVEvent.h"
#include "game/menus/friends/OtherUserView.h"
#include "game/ui/ButtonFace.h"
#include "game/ui/lists/ScrollerControllerBase.h"

namespace Radez::QV::UI {

// Of the scene.
struct FriendUnfollowerEvents : QVEvent<FriendUnfollowerEvents> {};

// The relation in his record changes with what the player does to him here.
struct FriendListCellData {
  enum class ListType : std::uint8_t { Follow, Follower, Search };
  using FollowType = Protocol::Battle::FollowType;

  bool IsFollowing() const { return User.IsMatchFollowType(FollowType::Follow) || User.IsMatchFollowType(FollowType::MutualFollow); }
  bool IsFollower() const { return User.IsMatchFollowType(FollowType::Followed) || User.IsMatchFollowType(FollowType::MutualFollow); }
  void SetRelation(bool isFollowing, bool isFollower);

  Models::Battle::User User;
  ListType SelectedListType;
};
using FriendPtr = std::shared_ptr<FriendListCellData>;

class FriendListCellView : public ScrollerCellViewBase {
  FIELDS(FriendListCellView, (OtherUserView, view), (Ref<Engine::Button>, iconButton), (OtherUserView::ButtonView, followButtonView),
         (OtherUserView::ButtonView, unfollowerButtonView), (UI::ButtonFace, followingFace), (UI::ButtonFace, strangerFace))

public:
  void OnCreated() override;
  void SetData(const FriendPtr& data);

private:
  void RefreshFollowButton() const;
  // By the answer, the cell may show somebody else.
  Routine ChangeFollowStatus(FriendPtr other);
  Routine RemoveFollower(FriendPtr other);

  FriendPtr cellData;
};

struct FriendListScrollerController : ScrollerControllerBase<FriendListCellView, FriendPtr> {};

}  // namespace Radez::QV::UI
