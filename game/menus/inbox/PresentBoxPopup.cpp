/*
 * Shows the presents page by page and has them received. Load asks for a page and, when the answer
 * comes, stores it in currentPage, maxPage and presents, from which the list and the buttons are
 * drawn. Rows and the button for the whole page publish a PresentReceiveEvent; Accept sends it,
 * OnAccepted tells the result, and a PresentReceivedEvent then leads to OnReceived, which loads
 * the page again and tells of a higher rank. Both events go through the global broker, so a second
 * open box would react to them as well.
 */
#include "game/menus/inbox/PresentBoxPopup.h"

#include "engine/data/Localization.h"
#include "game/app/links/SchemaController.h"
#include "game/data/account/Users.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/PrefsKeys.h"
#include "game/foundation/events/Inbox.h"
#include "game/foundation/time/Times.h"
#include "game/menus/inbox/PresentBoxReceivePopup.h"
#include "game/menus/inbox/UserRankUpPopup.h"
#include "game/net/ApiRequest.h"
#include "game/ui/icons/Pictures.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI::Popup {

REGISTER(PresentBoxPopup)

using namespace Protocol;
using Engine::Localize;
using Events::PresentReceivedEvent;
using Events::PresentReceiveEvent;
using Models::Users;

namespace {

// Two boxes would both ask for each present.
void OpenTheBox() {
  PopupManager& popups = PopupManager::Instance();
  if (!popups.IsOpened("Menu", "PresentBox")) popups.OpenPopup<PresentBoxPopup>({"Menu", "PresentBox"}).Subscribe();
}
// Links go through the same check as the button in TellSentToPresentBox, so neither opens a second
// box.
const UriSchema::PopupLink link("Menu", "PresentBox", [](const UriSchema::UriSchema&) { OpenTheBox(); });

}  // namespace

Subscription TellSentToPresentBox() {
  return CommonPopupUtility::OpenDoubleButtonPopup("", Localize("Messages/ItemReceived") + "<br>" + Localize("Messages/SentToPresentBox"),
                                                   Localize("Words/OK"), Localize("Words/OpenPresentBox"))
      .Where([](CommonPopupButtonPosition pressed) { return pressed == CommonPopupButtonPosition::Right; })
      .Subscribe([] { OpenTheBox(); });
}

void PresentBoxPopup::Initialize(const PopupInitializeBaseData&) {
  scrollerController.Initialize();
  // Remembered before anything can be received, as OnReceived compares the new rank with it.
  beforeReceiveUserRank = Users::My()->Rank;
  filterTabGroup->ChangeTab(0);
  // Nothing is loaded yet, so this shows page 1 of 1, hides the page buttons and locks
  // allReceiveButton until the answer is drawn.
  OnChangePageNumber();
  Load({});

  WhenClicked(allReceiveButton, [this] { AllReceive(); });
  WhenClicked(closeButton, [this] { OnClickedCloseButton(); });
  WhenClicked(nextButton, [this] { Load({currentPage.Number + 1, currentPage.Filter}); });
  WhenClicked(prevButton, [this] { Load({currentPage.Number - 1, currentPage.Filter}); });
  // Another filter starts from page 1, since the present page number may not exist under it. The
  // kind is copied into the handler, so it does not depend on the loop variable.
  for (const Filter& filter : filters) WhenClicked(filter.button, [this, kind = filter.presentFilter] { Load({1, kind}); });

  auto& broker = Postman::GlobalBroker();
  broker.Receive<PresentReceivedEvent>().Subscribe([this](const auto&) { OnReceived(); }).AddTo(Disposables());
  broker.Receive<PresentReceiveEvent>().Subscribe([this](const auto& order) { Accept(order.Parameter()); }).AddTo(Disposables());
}

// --- Pages ---

void PresentBoxPopup::Load(Page page) {
  // The comparison needs the old presents, so it has to come before they are replaced. If page 2
  // held presents 11 to 20 and all were taken, an answer with 21 to 30 shares none and the list
  // starts from the top; if just 11 was taken, 12 to 20 are found again and the list stays where
  // it was.
  const auto show = [this, page](const PresentsAcceptableResponse& response) {
    const auto wasHere = [this](const PresentsViewModelData& present) {
      return std::ranges::count(presents, present.Id, &PresentsViewModelData::Id) > 0;
    };
    // Another page, also under the same number when this one was taken as a whole, is seen from its first present on.
    if (std::exchange(currentPage, page) != page || std::ranges::none_of(response.Payload.Presents, wasHere))
      scrollerController.Initialize();
    maxPage = response.Payload.MaxPage;
    presents = response.Payload.Presents;
    RefreshList();
  };
  // Also where the player stays because it did not come.
  const auto mark = [this] {
    // Looked up by currentPage and not by the page asked for, so the tab agrees with the list. The
    // position in filters serves as the index of the tab: both must have the same order.
    const auto tab = std::ranges::find(filters, currentPage.Filter, &Filter::presentFilter);
    filterTabGroup->ChangeTab(static_cast<int>(tab - filters.begin()));
  };
  Networking::Ask(PresentsAcceptableRequest{.Page = page.Number, .PresentFilter = static_cast<std::uint8_t>(page.Filter)})
      .Subscribe(show, Engine::IgnoreErrors, mark)
      .AddTo(Disposables());
}

void PresentBoxPopup::RefreshList() {
  OnChangePageNumber();
  // The last presents of the last page were received.
  if (presents.empty() && currentPage.Number > 1) return Load({currentPage.Number - 1, currentPage.Filter});
  std::vector<PresentBoxCellData> cells(presents.begin(), presents.end());
  std::vector<Icons::IconInfo> icons;
  // The icons are collected, and emptiness is checked, before the cells are moved into the
  // controller below.
  for (const PresentBoxCellData& cell : cells) icons.push_back(cell.IconInfo);
  LoadPictures(icons).Subscribe().AddTo(Disposables());
  emptyCaution->SetActive(cells.empty());
  scrollerController.Renew(std::move(cells));
}

void PresentBoxPopup::OnChangePageNumber() {
  pageNumber->SetText(std::to_string(currentPage.Number));
  // An answer with no pages at all still reads as page 1 of 1.
  maxPageNumber->SetText(std::to_string(std::max<std::uint64_t>(maxPage, 1)));
  pages->SetActive(maxPage > 1);
  prevButton->SetInteractable(currentPage.Number > 1);
  nextButton->SetInteractable(currentPage.Number < maxPage);
  allReceiveButton->SetInteractable(!presents.empty());
}

// --- Receiving ---

void PresentBoxPopup::AllReceive() {
  // Takes the loaded page and not the whole box. The event comes back to Accept of this same
  // popup.
  PresentsAcceptRequest all;
  for (const PresentsViewModelData& present : presents) all.PresentIds.push_back(present.Id);
  PresentReceiveEvent::Get(all).PublishGlobal();
}

void PresentBoxPopup::Accept(const PresentsAcceptRequest& request) {
  // The request is copied into the handler, as the reference may be gone by the time the answer
  // arrives.
  Networking::Ask(request)
      .Subscribe([this, request](const PresentsAcceptResponse& response) { OnAccepted(request, response.Payload); })
      .AddTo(Disposables());
}

void PresentBoxPopup::OnAccepted(const PresentsAcceptRequest& request, const PresentsAcceptResponse::PayloadData& answer) {
  // The answer is matched with the presents of the loaded page, so this must happen before a
  // refresh replaces them. The receive popup needs these entries to show the single things.
  std::vector<PresentsViewModelData> requested;
  std::ranges::copy_if(presents, std::back_inserter(requested),
                       [&](const PresentsViewModelData& present) { return std::ranges::count(request.PresentIds, present.Id) > 0; });
  const auto isEquip = [](const PresentsViewModelData& present) { return Models::IsMember(present.PresentType, PresentType::Equip); };
  const auto refresh = [] { PresentReceivedEvent::Get().PublishGlobal(); };
  // A full bag is taken as the reason when nothing was accepted and equipment was among it. This
  // way plays no sound and does not load the page again.
  if (answer.AcceptedCount == 0 && std::ranges::any_of(requested, isEquip)) return TellEquipBoxIsFull();

  Media::PlayBuiltin("SE_0006");
  if (answer.AcceptedCount == 0) {
    // The text about expiry needs all of them to be over; one that still had time leads to the
    // general one.
    const bool areOver = std::ranges::all_of(requested, [](const auto& each) { return TimeManagements::Times::IsPast(each.ExpiredAt); });
    CommonPopupUtility::OpenSingleButtonPopup("", Localize(areOver ? "Messages/PresentsExpired" : "Messages/PresentNotReceived"),
                                              Localize("Words/Close"), {}, false)
        .Subscribe(refresh)
        .AddTo(Disposables());
    return;
  }
  // Set after the returns above, so a request of which nothing was accepted does not end the
  // guidance on closing.
  isPresentReceive = true;
  PopupManager::Instance()
      .OpenPopup<PresentBoxReceivePopup>({answer.AcceptedCount, answer.Presents, std::move(requested)})
      .Subscribe(refresh)
      .AddTo(Disposables());
}

void PresentBoxPopup::OnReceived() {
  Load(currentPage);
  const std::uint16_t rank = Users::My()->Rank;
  // The new rank is stored in the same step, so a rise is told once: from 9 to 11 opens one popup
  // with both numbers, and the next receipt is compared with 11.
  if (const std::uint16_t before = std::exchange(beforeReceiveUserRank, rank); before < rank) {
    UserRankUpPopupInitializeData rise(before, rank);
    rise.IgnoreOpenSE();
    PopupManager::Instance().OpenPopup<UserRankUpPopup>(rise).Subscribe();
  }
}

// Whoever has received something here needs no more guidance to the box.
void PresentBoxPopup::OnClickedCloseButton() {
  // PresentBoxReceivePopup reads the same key, with true as its default, before it shows its talk
  // about jewels.
  if (isPresentReceive) Serialization::PlayerPrefsSerializer::SetBool(Serialization::PrefsKeys::PresentGuidance, false);
  OnClickedBackButton();
}

}  // namespace Radez::QV::UI::Popup
