#pragma once
// Following is one-sided; two who follow each other lend their heroes longest.
#include "engine/ui/controls/TextField.h"
#include "game/menus/friends/FriendList.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

// The counts, and the ways to the others.
class FriendTopPopup : public PopupOf<PopupInitializeBaseData> {
  using Text = Ref<Engine::Label>;
  FIELDS(FriendTopPopup, (Ref<Engine::Button>, followButton), (Ref<Engine::Button>, followerButton), (Ref<Engine::Button>, searchButton),
         (Ref<Engine::Button>, inviteFriendButton), (Text, friendPointText), (Text, followAmountText), (Text, followerAmountText),
         (Ref<SceneObject>, badge))

protected:
  void Initialize(const PopupInitializeBaseData& data) override;

private:
  void InitializeUI() const;
};

struct FriendListPopupInitializeData : PopupInitializeBaseData {
  FriendListPopupInitializeData(FriendListCellData::ListType type) : PopupInitializeBaseData("Friend", "List"), ListType(type) {}

  FriendListCellData::ListType ListType;
};

// Those whom the player follows, or his followers, page by page.
class FriendListPopup : public PopupOf<FriendListPopupInitializeData> {
  FIELDS(FriendListPopup, (Ref<Engine::Button>, previousButton), (Ref<Engine::Button>, nextButton), (Ref<Engine::Label>, title),
         (Ref<Engine::Label>, pageText), (Ref<Engine::Label>, emptyCaution), (FriendListScrollerController, listController))

protected:
  void Initialize(const FriendListPopupInitializeData& data) override;

private:
  bool ListsFollowers() const { return listType == FriendListCellData::ListType::Follower; }
  Routine Restart();
  Routine RequestPage(int page);  // the one that is shown stays when it does not come
  void ShowPage();

  FriendListCellData::ListType listType{};
  std::vector<FriendPtr> friendList;  // of all pages so far
  int currentPage = 1;
  int total = -1;  // players, when the list was opened
};

struct FriendIDSearchPopupInitializeData : PopupInitializeBaseData {
  FriendIDSearchPopupInitializeData(std::string accountId)
      : PopupInitializeBaseData("Friend", "IDSearch"), AccountId(std::move(accountId)) {}

  std::string AccountId;  // looked for at once; empty for none
};

class FriendIdSearchPopup : public PopupOf<FriendIDSearchPopupInitializeData> {
  FIELDS(FriendIdSearchPopup, (Ref<Engine::TextField>, inputField), (Ref<Engine::Button>, okButton))

protected:
  void Initialize(const FriendIDSearchPopupInitializeData& data) override;

private:
  Routine RequestSearch();
};

struct FriendSearchResultPopupInitializeData : PopupInitializeBaseData {
  FriendSearchResultPopupInitializeData(std::vector<Models::Battle::User> friends)
      : PopupInitializeBaseData("Friend", "SearchResult"), Friends(std::move(friends)) {}

  std::vector<Models::Battle::User> Friends;
};

class FriendSearchResultPopup : public PopupOf<FriendSearchResultPopupInitializeData> {
  FIELDS(FriendSearchResultPopup, (Ref<SceneObject>, NoFriendText), (FriendListScrollerController, listController))

protected:
  void Initialize(const FriendSearchResultPopupInitializeData& data) override;
};

// Sends a link that opens the search for this player.
class FriendInvitePopup : public PopupOf<PopupInitializeBaseData> {
  FIELDS(FriendInvitePopup, (Ref<Engine::Button>, copyButton), (Ref<Engine::Button>, lineButton), (Ref<Engine::Button>, twitterButton),
         (Ref<Engine::Button>, mailButton), (Ref<Engine::Label>, userId))

protected:
  void Initialize(const PopupInitializeBaseData& data) override;

private:
  Routine CopyLink();
  Routine Invite(void (*send)(const std::string& message));
};

}  // namespace Radez::QV::UI::Popup
