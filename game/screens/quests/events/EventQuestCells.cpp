#include "game/screens/quests/events/EventQuestCells.h"

#include "game/net/WebAsset.h"

namespace Radez::QV::UI {

REGISTER(EventQuestCellView)
REGISTER(EventQuestTopicCellView)

std::vector<EventQuestCellData> EventQuestCellData::ListOf(const Models::RowList<Models::EventQuest>& events) {
  std::vector<EventQuestCellData> cells;
  for (const auto event : events) cells.emplace_back(event);
  return cells;
}

// --- The list ---

void EventQuestCellView::Prepare() {
  Button()->OnClick().Subscribe([this] { Events::SelectEventQuestEvent::Get(event).PublishScene(); }).AddTo(this);
}

void EventQuestCellView::SetData(std::shared_ptr<const ICellData> data) {
  event = dynamic_cast<const EventQuestCellData&>(*data).EventQuest;
  TermCellViewBase::SetData(std::move(data));
  bannerDisposable.Clear();
  Networking::WebAsset::Show(Banner(), PathOfBanner(*event)).AddTo(bannerDisposable);

  if (!event->HasTerm()) return ViewRemainingTimer(event->StartedAt, event->EndedAt);
  const Models::RowPtr<Models::EventQuestOpenTerm> term = event->NearestOpenTerm();
  if (!term) return OnFinishedTerm();
  const Engine::DateTime closing = term->NearestEndedAt();
  ViewRemainingTimer(term->NearestStartedAt(), event->HasPeriod() ? std::min(closing, event->EndedAt) : closing);
}

void EventQuestCellView::SyncFlash() const {
  if (!flash) return;
  flash->Host()->SetActive(sharedFlashTween && Button()->Interactable());
  if (sharedFlashTween) flash->SetLocalPosition(sharedFlashTween->LocalPosition());
}

void EventQuestScrollerController::Register(std::vector<EventQuestCellData> events) {
  ScrollerControllerBase::Register(std::move(events));
  sharedFlashTween->Tween().Restart();
}

void EventQuestScrollerController::Fill(EventQuestCellView& view, const EventQuestCellData& data) {
  view.SetData(std::make_shared<const EventQuestCellData>(data));
  view.SetFlashTween(sharedFlashTween->Transform());
}

// --- The carousel ---

void EventQuestTopicScrollerController::Register(std::vector<EventQuestCellData> events) {
  PagedScrollerControllerBase::Register(std::move(events));
  scroller->Scroll()->SetHorizontal(CellCount() > 1);
}

void EventQuestTopicScrollerController::Fill(EventQuestTopicCellView& view, const EventQuestCellData& data) {
  view.SetData(std::make_shared<const EventQuestCellData>(data));
}

}  // namespace Radez::QV::UI
