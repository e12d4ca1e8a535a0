/*
 * Runs the notice popup, which switches between an index page and a detail page. Initialize
 * chooses the first page by the open type, then subscribes to global events through which the
 * cells and pages ask for an article, the way back or a link. Opening the index also stores the
 * time, which ForceShowAnnounceScreenPresenter later compares with publishing times to count new
 * notices.
 */
#include "game/menus/notices/AnnouncePopup.h"

#include "game/app/links/SchemaController.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/PrefsKeys.h"
#include "game/foundation/events/Inbox.h"
#include "game/foundation/time/Times.h"

namespace Radez::QV::UI::Popup {

REGISTER(AnnouncePopup)

using namespace Events::Announce;

AnnouncePopupInitializeData::AnnouncePopupInitializeData(OpenType openType, std::vector<Protocol::Announce> announces)
    : PopupInitializeBaseData("Menu", "Announce"), Type(openType), Announces(std::move(announces)) {
  // Sorts by descending ticks, and stable, so notices of the same moment keep their given order:
  // 5, 9a, 9b becomes 9a, 9b, 5.
  std::ranges::stable_sort(Announces, std::greater(), [](const Protocol::Announce& each) { return each.PublishedAt.Ticks; });
}

void AnnouncePopup::Initialize(const AnnouncePopupInitializeData& data) {
  indexPage->Initialize();
  if (data.Type == AnnouncePopupInitializeData::OpenType::Direct) {
    if (data.Announces.empty()) {
      CloseWhenOpened();
    } else {
      VisibleDetailPage(data.Announces.front(), false);
      // Must follow VisibleDetailPage, since the wanted height is that of the article just filled
      // in.
      ShrinkToArticle();
    }
  } else {
    Serialization::PlayerPrefsSerializer::SetString(Serialization::PrefsKeys::LastPageAccessTime,
                                                    TimeManagements::Times::Now().TicksText());
    AnnounceViewStatus::NewBadgeCount().Set(0);
    // The notices are registered before VisibleIndexPage, which reloads the list from them.
    indexPage->Refresh(data.Announces);
    VisibleIndexPage();
  }
  auto& broker = Postman::GlobalBroker();
  broker.Receive<SelectedAnnounceEvent>()
      .Subscribe([this](const auto& selected) { VisibleDetailPage(selected.SelectedAnnounce(), true); })
      .AddTo(Disposables());
  broker.Receive<BackToAnnounceIndexPageEvent>().Subscribe([this](const auto&) { VisibleIndexPage(); }).AddTo(Disposables());
  broker.Receive<JumpToAnnounceLinkOrderEvent>()
      .Subscribe([](const auto& order) { UriSchema::SchemaController::Instance().Execute(order.Link()); })
      .AddTo(Disposables());
}

void AnnouncePopup::VisibleIndexPage() {
  detailPage->ChangeVisible(false);
  indexPage->ChangeVisible(true);
  indexPage->Reload();
}

void AnnouncePopup::VisibleDetailPage(const Protocol::Announce& announce, bool isVisibleBackButton) {
  indexPage->ChangeVisible(false);
  detailPage->ChangeVisible(true);
  detailPage->Refresh(announce, isVisibleBackButton);
}

// A short notice needs no tall panel.
void AnnouncePopup::ShrinkToArticle() const {
  // The present preferred height is the upper limit: with 900, an article of 400 gives 400 and one
  // of 1200 stays at 900.
  const float tallest = pages->PreferredSize().y;
  pages->SetPreferredSize({-1, std::min(tallest, detailPage->WantedHeight())});
}

void AnnouncePopup::OnClickedBackButton() {
  // Set before the base class handles the button, so that OnClosed finds it. A popup that closes
  // itself through CloseWhenOpened leaves it false.
  isCloseButtonClicked = true;
  PopupBase::OnClickedBackButton();
}

// Who shows one notice after the other goes on only when the player has closed this one himself.
void AnnouncePopup::OnClosed() {
  if (isCloseButtonClicked) ClosedAnnouncePopupEvent::Get().PublishGlobal();
}

}  // namespace Radez::QV::UI::Popup
