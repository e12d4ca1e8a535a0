#pragma once
#include "game/menus/friends/OtherUserView.h"
#include "game/screens/results/QuestResultView.h"

namespace Radez::QV::UI {

// Somebody who fought along, and the button to follow him.
class ResultOtherUser : public Engine::Component {
  FIELDS(ResultOtherUser, (OtherUserView, otherUserView), (OtherUserView::ButtonView, followButtonView))

public:
  void Initialize(const Models::Battle::User& user);

private:
  using FollowType = Protocol::Battle::FollowType;

  Routine OnClickButton();
  void RefreshButton() const;

  FollowType userFollowType = FollowType::CantFollow;
  std::uint64_t accountId = 0;
};

// Offers to follow the other players of the battle, and its helper.
class QuestResultFriendView : public QuestResultView {
public:
  class FollowFriendsGroup : public QuestResultSubView {
    FIELDS(FollowFriendsGroup, (std::vector<Ref<ResultOtherUser>>, otherUsers))

  public:
    void Setup(const std::vector<Models::Battle::User>& users) const;  // as many as there are slots

  protected:
    Routine WaitForPlaying() override { return MoveIn(); }
  };

private:
  FIELDS(QuestResultFriendView, (FollowFriendsGroup, followFriendsGroup))

public:
  bool Setup(const ResultPopupInitializeData& data) override;
};

}  // namespace Radez::QV::UI
