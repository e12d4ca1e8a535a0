#include "game/screens/results/QuestResultFriendView.h"

#include "engine/data/Localization.h"
#include "game/net/ApiRequest.h"
#include "protocol/api/Friends.h"

namespace Radez::QV::UI {

REGISTER(ResultOtherUser)
REGISTER(QuestResultFriendView)

void ResultOtherUser::Initialize(const Models::Battle::User& user) {
  otherUserView.Initialize(user);
  accountId = user.AccountId;
  userFollowType = static_cast<FollowType>(user.FollowType);
  followButtonView.Button->OnClick().Subscribe([this] { OnClickButton(); }).AddTo(this);
  RefreshButton();
}

Routine ResultOtherUser::OnClickButton() {
  if (!co_await Networking::Ask(Protocol::FriendsFollowRequest{.AccountId = accountId})) co_return;
  userFollowType = userFollowType == FollowType::Followed ? FollowType::MutualFollow : FollowType::Follow;
  otherUserView.RefreshFollowType(static_cast<std::uint8_t>(userFollowType));
  RefreshButton();
}

void ResultOtherUser::RefreshButton() const {
  const bool isFollowing = userFollowType == FollowType::Follow || userFollowType == FollowType::MutualFollow;
  followButtonView.Button->SetInteractable(!isFollowing && userFollowType != FollowType::CantFollow);
  followButtonView.Text->SetText(Engine::Localize(isFollowing ? "Words/Result_Following" : "Words/Result_Follow"));
}

bool QuestResultFriendView::Setup(const ResultPopupInitializeData& data) {
  std::vector<Models::Battle::User> users = data.OtherUsers;
  if (data.Helper && !data.Helper->IsMatchFollowType(Protocol::Battle::FollowType::CantFollow)) users.push_back(*data.Helper);
  if (IsStory(data) || users.empty()) return false;
  followFriendsGroup.Setup(users);
  AddSubView(followFriendsGroup, Afterwards::WaitForTap);
  return true;
}

void QuestResultFriendView::FollowFriendsGroup::Setup(const std::vector<Models::Battle::User>& users) const {
  for (std::size_t i = 0; i < otherUsers.size(); ++i) {
    otherUsers[i]->Host()->SetActive(i < users.size());
    if (i < users.size()) otherUsers[i]->Initialize(users[i]);
  }
}

}  // namespace Radez::QV::UI
