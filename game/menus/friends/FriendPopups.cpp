/*
 * Runs the friend menus: a top page with counts, paged lists of follows and followers, a search by
 * id with its result, and invitations by link. Players from a response pass through PlayersIn,
 * which also starts loading their leaders' icons, and then become shared records for the cells.
 * The follow lists gather the pages read so far in friendList and show a slice of it. A removed
 * follower comes back as a scene event, upon which the list starts over.
 */
#include "game/menus/friends/FriendPopups.h"

#include "engine/data/Localization.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/links/SchemaController.h"
#include "game/app/links/ShareSNS.h"
#include "game/app/links/ShareUri.h"
#include "game/data/account/Currencies.h"
#include "game/data/account/GlobalLimits.h"
#include "game/data/account/UserParams.h"
#include "game/data/account/Users.h"
#include "game/foundation/events/App.h"
#include "game/net/ApiRequest.h"
#include "game/net/Hosts.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/PopupManager.h"
#include "protocol/api/Friends.h"

namespace Radez::QV::UI::Popup {

REGISTER(FriendTopPopup)
REGISTER(FriendListPopup)
REGISTER(FriendIdSearchPopup)
REGISTER(FriendSearchResultPopup)
REGISTER(FriendInvitePopup)

using Engine::Localize;
using ListType = FriendListCellData::ListType;

namespace {

// The account_id of the link becomes the popup's starting text, so a link with an id searches by
// itself once the popup is open, and one with an empty id only opens it.
const UriSchema::PopupLink searchLink("Friend", "IDSearch", [](const UriSchema::UriSchema& link) {
  Show<FriendIdSearchPopup>({link.Text("account_id")}).Subscribe();
});

// Their leaders' pictures are on their way when this returns.
std::vector<Models::Battle::User> PlayersIn(const Protocol::FriendsFollowsResponse& response) {
  auto players = Engine::Unpack<std::vector<Models::Battle::User>>(response.Payload.Friends);
  std::vector<std::string> icons;
  for (const Models::Battle::User& player : players) icons.push_back(player.LeaderHero().IconAssetBundleName());
  AssetManagements::AssetBundleManager::Instance().LoadAll(icons).Subscribe();
  return players;
}

std::string OutOfLimit(std::uint16_t count, Protocol::LimitKey key) {
  const auto limit = Models::GlobalLimit::Get(key);
  // A count of 12 with a limit of 50 reads "12 / 50"; without a row for the key the limit reads 0.
  return Engine::Format("{0} / {1}", count, limit ? limit->Value : 0);
}

}  // namespace

// --- The top page ---

void FriendTopPopup::Initialize(const PopupInitializeBaseData& /*data*/) {
  InitializeUI();
  // Only the texts and the badge are redrawn on a reload. The clicks are connected outside
  // InitializeUI, as each repeat would otherwise add another handler and open a popup more.
  Postman::GlobalBroker().Receive<Events::UserParamsReloaded>().Subscribe([this] { InitializeUI(); }).AddTo(Disposables());
  WhenClicked(followButton, [] { Show<FriendListPopup>({ListType::Follow}).Subscribe(); });
  WhenClicked(followerButton, [] { Show<FriendListPopup>({ListType::Follower}).Subscribe(); });
  WhenClicked(searchButton, [] { Show<FriendIdSearchPopup>({""}).Subscribe(); });
  WhenClicked(inviteFriendButton, [] { Show<FriendInvitePopup>({"Friend", "Invite"}).Subscribe(); });
}

void FriendTopPopup::InitializeUI() const {
  const auto parameters = Models::UserParams::My();
  friendPointText->SetText(std::to_string(Models::UserWallets::FrindPointCount()));
  followAmountText->SetText(OutOfLimit(parameters->FollowsCount, Protocol::LimitKey::MaxFollowsCount));
  followerAmountText->SetText(OutOfLimit(parameters->FollowersCount, Protocol::LimitKey::MaxFollowersCount));
  badge->SetActive(parameters->NewFollower);
}

// --- The lists ---

void FriendListPopup::Initialize(const FriendListPopupInitializeData& data) {
  // Has to be set first: ListsFollowers reads it for the title, the requests and the messages.
  listType = data.ListType;
  title->SetText(Localize(ListsFollowers() ? "Words/Followers" : "Words/Follows"));
  WhenClicked(previousButton, [this] { RequestPage(currentPage - 1); });
  WhenClicked(nextButton, [this] { RequestPage(currentPage + 1); });
  Postman::SceneBroker().Receive<FriendUnfollowerEvents>().Subscribe([this] { Restart(); }).AddTo(Disposables());
  listController.Initialize();
  RequestPage(1);
  // Sent for the follower list only. Nothing waits for the answer, so the list appears whether or
  // not it succeeds.
  if (ListsFollowers()) Networking::Ask(Protocol::FriendsConfirmNewRequest{}).Subscribe().AddTo(Disposables());
}

// A follower has gone, and the pages behind him have moved up.
Routine FriendListPopup::Restart() {
  co_await CommonPopupUtility::OpenSingleButtonPopup("", Localize("Messages/FollowerReleased"), Localize("Words/Yes"));
  // The records must go before the new request, since RequestPage skips accounts it already holds
  // and would keep the released follower among them.
  friendList.clear();
  // A negative total makes RequestPage take the count from the user's parameters again.
  total = -1;
  co_await RequestPage(1);
}

Routine FriendListPopup::RequestPage(int page) {
  // Whom he has unfollowed meanwhile stays in this list, and the players behind have moved up to pages that were read before: those are
  // read again until this one is full.
  for (int asked = page, earlier = 1;; asked = earlier++) {
    const auto number = static_cast<std::uint16_t>(asked);
    // The page asked for comes first, then the earlier ones from 1 upwards, each at most once. For
    // page 3 the order is 3, 1, 2, and it stops as soon as enough players are held.
    const auto response = co_await (ListsFollowers() ? Networking::Ask(Protocol::FriendsFollowersRequest{.Page = number})
                                                     : Networking::Ask(Protocol::FriendsFollowsRequest{.Page = number}));
    // currentPage is not yet changed here, so a failed request leaves page number and buttons as
    // they were. Players from requests that did succeed stay in friendList.
    if (!response) co_return;
    // A player already known keeps his old record, and with it the relation the cells may have
    // changed. Reading a page twice therefore adds nobody twice.
    for (Models::Battle::User& player : PlayersIn(*response))
      if (std::ranges::none_of(friendList, [&](const FriendPtr& known) { return known->User.AccountId == player.AccountId; }))
        friendList.push_back(std::make_shared<FriendListCellData>(FriendListCellData{std::move(player), listType}));
    // Taken once and then held, so that unfollowing somebody does not shrink the page count while
    // his record stays in the list.
    if (total < 0) total = ListsFollowers() ? Models::UserParams::My()->FollowersCount : Models::UserParams::My()->FollowsCount;
    // Page 1 ends after one request, since earlier starts at 1. Further pages end when the list is
    // filled up to them, or up to total on a short last page, or when the earlier pages are used
    // up.
    if (earlier >= page || std::ssize(friendList) >= std::min(page * Protocol::FriendsOnAPage, total)) break;
  }
  currentPage = page;
  ShowPage();
}

void FriendListPopup::ShowPage() {
  const auto startOf = [this](int page) {
    // Clamped to the end of the list, so a short or absent page gives a shorter or empty range and
    // no iterator past the end. With 20 to a page and 45 players, page 3 runs from 40 to 45.
    return friendList.begin() + std::min<std::ptrdiff_t>((page - 1) * Protocol::FriendsOnAPage, std::ssize(friendList));
  };
  listController.Register({startOf(currentPage), startOf(currentPage + 1)});
  emptyCaution->Host()->SetActive(friendList.empty());
  emptyCaution->SetText(Localize(ListsFollowers() ? "Messages/EmptyFollowerUser" : "Messages/EmptyFollowUser"));
  // Rounds up: with 20 to a page, 45 players make (45 + 19) / 20 = 3 pages. No players would make
  // 0, which is raised to 1 so that "1 / 1" holds and both buttons stay hidden.
  const int maxPage = std::max((total + Protocol::FriendsOnAPage - 1) / Protocol::FriendsOnAPage, 1);
  pageText->SetText(Engine::Format("{0} / {1}", currentPage, maxPage));
  pageText->Host()->SetActive(maxPage > 1);
  previousButton->Host()->SetActive(currentPage > 1);
  nextButton->Host()->SetActive(currentPage < maxPage);
}

// --- Searching ---

void FriendIdSearchPopup::Initialize(const FriendIDSearchPopupInitializeData& data) {
  constexpr int longestId = 10;
  inputField->SetCharacterLimit(longestId);
  inputField->AddCharacterCheck([](const std::string&, int, char32_t letter) { return letter <= 0xffff ? letter : U'\0'; });
  inputField->SetText(data.AccountId);
  // StartWith sends the starting text through the same handler, so the button is already disabled
  // for an empty field before anything is typed.
  inputField->OnValueChanged()
      .StartWith(data.AccountId)
      .Subscribe([this](const std::string& text) { okButton->SetInteractable(!text.empty()); })
      .AddTo(Disposables());
  inputField->OnEditEnded()
      .Subscribe([this](std::string text) {
        // Only ASCII digits stay, and only when editing ends: "12a-3" becomes "123".
        std::erase_if(text, [](char letter) { return letter < '0' || letter > '9'; });
        inputField->SetText(text);
      })
      .AddTo(Disposables());
  WhenClicked(okButton, [this] { RequestSearch(); });
  // Waits for Opened, so that the result popup does not come up while this one is still opening.
  if (!data.AccountId.empty()) WhenReached(StatusType::Opened).Subscribe([this] { RequestSearch(); }).AddTo(Disposables());
}

Routine FriendIdSearchPopup::RequestSearch() {
  // Text that gives no number clears the field and sends nothing. A failed request leaves the text
  // as it is, so it can be tried again.
  const auto account = Engine::Parse<std::uint64_t>(inputField->Text());
  if (!account)
    inputField->SetText("");
  else if (const auto response = co_await Networking::Ask(Protocol::FriendsFindByIdRequest{.AccountId = *account}))
    Show<FriendSearchResultPopup>({PlayersIn(*response)}).Subscribe();
}

void FriendSearchResultPopup::Initialize(const FriendSearchResultPopupInitializeData& data) {
  std::vector<FriendPtr> cells;
  // The data is const, so each cell gets its own copy of the player. The Search type keeps the
  // remove-follower button hidden in FriendListCellView.
  for (const Models::Battle::User& player : data.Friends)
    cells.push_back(std::make_shared<FriendListCellData>(FriendListCellData{player, ListType::Search}));
  // An answer without players still opens this popup, and this text then stands in for the list.
  NoFriendText->SetActive(cells.empty());
  listController.Initialize();
  listController.Register(std::move(cells));
}

// --- Inviting ---

void FriendInvitePopup::Initialize(const PopupInitializeBaseData& /*data*/) {
  using Social::ShareSNS;
  // The label is also the source of the id in the invitation message, so it must be filled before
  // a click on a button.
  userId->SetText(std::to_string(Models::Users::My()->AccountId));
  lineButton->Host()->SetActive(!Networking::Hosts::Get().Messenger.empty());
  twitterButton->Host()->SetActive(Networking::Hosts::Get().HasPosts);
  WhenClicked(lineButton, [this] { Invite([](const std::string& message) { ShareSNS::Line(message); }); });
  WhenClicked(copyButton, [this] { CopyLink(); });
  WhenClicked(mailButton, [this] { Invite([](const std::string& message) { ShareSNS::Mail("", Localize("Words/Title"), message); }); });
  WhenClicked(twitterButton, [this] {
    Invite([](const std::string& message) { ShareSNS::TwitterConnector::Tweet(message, {"#Gravelhorn"}).Subscribe(); });
  });
}

// Takes a plain function pointer, so the lambdas passed in must not capture anything. When no link
// can be made, nothing is sent.
Routine FriendInvitePopup::Invite(void (*send)(const std::string& message)) {
  if (const auto link = co_await Social::ShareUri::GenerateInviteFriendUri())
    send(Localize("Messages/Friend_InviteFriend", *link, userId->Text()));
}

Routine FriendInvitePopup::CopyLink() {
  if (const auto link = co_await Social::ShareUri::GenerateInviteFriendUri()) Social::ShareSNS::CopyLink(*link);
}

}  // namespace Radez::QV::UI::Popup
