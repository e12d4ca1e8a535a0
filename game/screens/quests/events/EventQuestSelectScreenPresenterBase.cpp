#include "game/screens/quests/events/EventQuestSelectScreenPresenterBase.h"

#include "engine/data/Localization.h"
#include "game/data/quests/UserQuests.h"
#include "game/data/shops/Shops.h"
#include "game/foundation/time/TimeCounter.h"
#include "game/foundation/time/Times.h"
#include "game/menus/notices/AnnouncePopup.h"
#include "game/net/WebAsset.h"
#include "game/screens/shops/TradeShops.h"
#include "game/screens/worldmap/WorldMessages.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(EventQuestRemainingView)

using TimeManagements::TimeCounter;
using TimeManagements::Times;

// --- The time left ---

void EventQuestRemainingView::Initialize(Models::RowPtr<Models::EventQuest> event) {
  eventQuest = std::move(event);
  Refresh();
}

void EventQuestRemainingView::Dispose() {
  eventQuest = nullptr;
  disposable.Clear();
}

// Nobody counted while the player was away.
void EventQuestRemainingView::OnAppPaused(bool isPaused) {
  if (!isPaused && eventQuest) Refresh();
}

void EventQuestRemainingView::Refresh() {
  const Models::RowPtr<Models::EventQuestOpenTerm> term = eventQuest->NearestOpenTerm();
  if (!term && !eventQuest->HasPeriod()) return OnFinishedTerm();
  startedAt = term ? term->NearestStartedAt() : eventQuest->StartedAt;
  endedAt = term ? term->NearestEndedAt() : eventQuest->EndedAt;
  canvasGroup->SetAlpha(1);
  TimeCounter::Instance().TimeCountAsObservable().Subscribe([this] { RefreshRemainingTime(); }).AddTo(this).AddTo(disposable);
  RefreshRemainingTime();
}

void EventQuestRemainingView::RefreshRemainingTime() {
  if (!Times::IsBetween(startedAt, endedAt)) return eventQuest->IsAccessible() ? Refresh() : OnFinishedTerm();
  gauge->SetFillAmount(static_cast<float>(Seconds(Times::Future(endedAt)) / Seconds(endedAt - startedAt)));
  status->SetText(TimeCounter::Instance().GetTimeText(endedAt, TimeCounter::TextType::Remining));
}

void EventQuestRemainingView::OnFinishedTerm() {
  disposable.Clear();
  gauge->SetFillAmount(0);
  status->SetText(Engine::Localize("Messages/EventQuestStatus02"));
  canvasGroup->SetAlpha(0);
}

// --- The screen ---

Routine EventQuestSelectScreenPresenterBase::ShowQuests(std::vector<QuestCellData> cells) {
  scrollerController.Initialize();
  scrollerController.Register(std::move(cells));
  Networking::WebAsset::Show(topicBanner, selectEventQuest->TopicBannerPath()).AddTo(Disposable());
  remainingView->Initialize(selectEventQuest);
  Subscription::Of([view = remainingView] {
    if (view) view->Dispose();
  }).AddTo(Disposable());
  BindButtons();
  co_await scrollerController.LoadIcons();
}

Models::RowList<Models::UserQuest> EventQuestSelectScreenPresenterBase::QuestsOfFirstLevel() const {
  Models::RowList<Models::UserQuest> records;
  if (const auto level = selectEventQuest->NoAreaEventQuestLevels().First())
    for (const auto quest : level->Quests())
      for (const auto record : quest->UserQuests()) records.Add(record);
  return records;
}

void EventQuestSelectScreenPresenterBase::BindButtons() {
  Postman::SceneBroker()
      .Receive<Events::SelectQuestEvent>()
      .Subscribe([this](const auto& selected) { OnSelectQuest(selected.SelectedQuest()); })
      .AddTo(Disposable());
  detailButton->Host()->SetActive(selectEventQuest->Announce().has_value());
  WhenClicked(detailButton, [this] { OpenDetail(); });
  const auto shop = selectEventQuest->Shop();
  tradeShopButton->Host()->SetActive(shop && shop->InSession());
  WhenClicked(tradeShopButton, [this] { OpenTradeShop(selectEventQuest->Shop()); });
  WhenClicked(backButton, [this] { OnClickedBackButton(); });
}

void EventQuestSelectScreenPresenterBase::OpenDetail() const {
  using namespace Popup;
  Show<AnnouncePopup>({AnnouncePopupInitializeData::OpenType::Direct, {selectEventQuest->Announce().value()}}).Subscribe();
}

}  // namespace Radez::QV::UI
