#include "game/ui/lists/TermCellViewBase.h"

#include "engine/data/Localization.h"
#include "game/foundation/time/TimeCounter.h"
#include "game/foundation/time/Times.h"

namespace Radez::QV::UI {

using Engine::Localize;
using TimeManagements::TimeCounter;
using TimeManagements::Times;

// Nobody counted while the player was away.
void TermCellViewBase::OnAppPaused(bool isPaused) {
  if (!isPaused && cellData) SetData(cellData);
}

void TermCellViewBase::SetData(std::shared_ptr<const ICellData> data) {
  disposable.Clear();
  cellData = std::move(data);
  timerCountDisposable.Clear();
  if (gauge) gauge->SetFillAmount(0);
  if (button) button->SetInteractable(true);
  if (status) status->SetText("");
  if (closedMark) closedMark->SetActive(false);
}

void TermCellViewBase::ViewRemainingTimer(Engine::DateTime from, Engine::DateTime to) {
  startedAt = from;
  endedAt = to;
  const bool hasTerm = startedAt != Engine::DateTime() && endedAt != Engine::DateTime();
  if (remainingTimerRoot) remainingTimerRoot->Host()->SetActive(hasTerm);
  if (!hasTerm) return;
  if (!Times::IsBetween(startedAt, endedAt)) {
    OnFinishedTerm();
    TimeCounter::Instance().TimeCountAsObservable().Subscribe([this] { RefreshOpening(); }).AddTo(this).AddTo(timerCountDisposable);
    return RefreshOpening();
  }
  TimeCounter::Instance().TimeCountAsObservable().Subscribe([this] { Refresh(); }).AddTo(this).AddTo(timerCountDisposable);
  Refresh();
}

void TermCellViewBase::Refresh() {
  const Engine::TimeSpan remaining = Times::Future(endedAt);
  if (remaining <= 0s) return SetData(cellData);  // the next term may follow at once
  if (gauge) gauge->SetFillAmount(static_cast<float>(Seconds(remaining) / Seconds(endedAt - startedAt)));
  if (status) status->SetText(TimeCounter::Instance().GetTimeText(endedAt, TimeCounter::TextType::Remining));
}

// It may begin while it is in sight.
void TermCellViewBase::RefreshOpening() {
  if (Times::IsBetween(startedAt, endedAt)) return SetData(cellData);
  if (!closedReason || Times::IsPast(startedAt)) return;
  closedReason->SetText(Localize("Words/EventOpensIn", TimeCounter::Instance().GetTimeText(startedAt, TimeCounter::TextType::Time)));
}

void TermCellViewBase::OnFinishedTerm() {
  timerCountDisposable.Clear();
  if (button) button->SetInteractable(false);
  if (status) status->SetText("");
  if (remainingTimerRoot) remainingTimerRoot->Host()->SetActive(false);
  if (closedMark) closedMark->SetActive(true);
  if (closedReason) closedReason->SetText(Localize("Words/EventClosed"));
}

}  // namespace Radez::QV::UI
