#include "game/ui/lists/TermCellViewBase.h"

#include "game/foundation/time/TimeCounter.h"
#include "game/foundation/time/Times.h"

namespace Radez::QV::UI {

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
    // It may begin while it is in sight.
    TimeCounter::Instance()
        .TimeCountAsObservable()
        .Where([this](Unit) { return Times::IsBetween(startedAt, endedAt); })
        .First()
        .Subscribe([this] { SetData(cellData); })
        .AddTo(this)
        .AddTo(timerCountDisposable);
    return;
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

void TermCellViewBase::OnFinishedTerm() {
  timerCountDisposable.Clear();
  if (button) button->SetInteractable(false);
  if (status) status->SetText("");
  if (remainingTimerRoot) remainingTimerRoot->Host()->SetActive(false);
  if (closedMark) closedMark->SetActive(true);
}

}  // namespace Radez::QV::UI
