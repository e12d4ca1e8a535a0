/*
 * Connects the buttons of the header menu with popups, web pages and the way back to the title,
 * and keeps its badges and the friend points up to date. Initialize does the wiring and ends with
 * FollowCounters, which fills the counters once and again after each reload. Its subscriptions go
 * into Disposables(), because their callbacks touch members of this popup.
 */
#include "game/menus/HeaderMenuPopup.h"

#include "engine/data/Localization.h"
#include "engine/device/PhoneServices.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Currencies.h"
#include "game/data/account/UserParams.h"
#include "game/foundation/events/App.h"
#include "game/menus/notices/AnnounceList.h"
#include "game/menus/options/OptionPopups.h"
#include "game/net/AnnounceAsset.h"
#include "game/net/ApiRequest.h"
#include "game/net/Hosts.h"
#include "game/net/WebLinks.h"
#include "game/screens/shops/TradeShops.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/OpenPopup.h"
#include "game/ui/popup/PopupManager.h"
#include "game/ui/popup/WebViewPopup.h"
#include "protocol/api/Friends.h"

namespace Radez::QV::UI {

REGISTER(HeaderMenuPopup)

using Engine::Localize;
using Networking::WebLinks;
using Popup::PopupManager;

void HeaderMenuPopup::Initialize(const Popup::PopupInitializeBaseData& /*data*/) {
  WhenClicked(noticeButton, [] { AnnounceList::Open(AnnounceList::Which::All); });
  WhenClicked(presentButton, [] { Popup::Open({"Menu", "PresentBox"}); });
  // The address is asked for at the click and not when the popup is set up, here as for the
  // community page.
  WhenClicked(helpButton, [] { Popup::WebViewPopup::Open(WebLinks::Help()); });
  WhenClicked(friendButton, [] { OpenFriends(); });
  WhenClicked(tradeShopListButton, [] { OpenTradeShopList(); });
  WhenClicked(statusButton, [] { Popup::Open({"Menu", "Status"}); });
  WhenClicked(itemButton, [] { Popup::Open({"Menu", "PossessionItems"}); });
  WhenClicked(settingButton, [] { Popup::Open(OptionPopupInitializeData::OptionTopPopup(OptionPopupInitializeData::OpenType::Header)); });
  WhenClicked(titleButton, [] { ReturnToTitle(); });
  // Without a community host there is no page to open, so the button is hidden instead of being
  // left without effect.
  communityButton->Host()->SetActive(!Networking::Hosts::Get().Community.empty());
  WhenClicked(communityButton, [] { Engine::OpenUrl(WebLinks::CommunityPage()); });
  // Takes the same way as the back button, so a change to that handler also changes this button.
  WhenClicked(closeButton, [this] { OnClickedBackButton(); });
  FollowCounters();
}

void HeaderMenuPopup::FollowCounters() {
  using Models::UserParams;
  Broker& broker = Postman::GlobalBroker();
  // StartWith runs the refresh on subscribing, so nothing stays blank until the first reload. The
  // refresh is captured by value, because later events call it when this function has long
  // returned.
  const auto follow = [this](const Observable<Unit>& changes, auto refresh) {
    changes.StartWith(Unit{}).Subscribe([refresh] { refresh(); }).AddTo(Disposables());
  };
  follow(broker.Receive<Events::UserWalletsReloaded>().AsUnit(),
         [this] { friendPointText->SetText(std::to_string(Models::UserWallets::FrindPointCount())); });
  follow(broker.Receive<Events::UserParamsReloaded>().AsUnit(), [this] {
    // There may be no parameters yet: the badge then gets 0, and the && keeps the null pointer
    // from being read.
    const auto parameters = UserParams::My();
    presentBoxBadge.ChangeValue(parameters ? parameters->PresentCount : 0);
    friendBadge->SetActive(parameters && parameters->NewFollower);
  });
  // Counts of 2, 2 and 3 change the badge twice, not three times.
  Networking::AnnounceAsset::NewBadgeCount()
      .DistinctUntilChanged()
      .Subscribe([this](int count) { announceBadge.ChangeValue(count); })
      .AddTo(Disposables());
}

// The list is there before the popup that shows it appears. When the request ends without an answer, there is nothing to show.
Routine HeaderMenuPopup::OpenFriends() {
  if (co_await Networking::Ask(Protocol::FriendsInitRequest{})) Popup::Open({"Menu", "FriendTop"});
}

Routine HeaderMenuPopup::ReturnToTitle() {
  const auto answer = co_await Popup::CommonPopupUtility::OpenDoubleButtonPopup("", Localize("Messages/ConfirmBackToTitle"),
                                                                                Localize("Words/No"), Localize("Words/Yes"));
  // Yes stands on the right. Any other outcome leaves the popups and the scene as they are.
  if (answer != Popup::CommonPopupButtonPosition::Right) co_return;
  PopupManager::Instance().CloseAll(true);
  SceneManagements::SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Title);
}

}  // namespace Radez::QV::UI
