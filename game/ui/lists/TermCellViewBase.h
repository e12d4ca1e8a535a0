#pragma once
#include "engine/data/DateTime.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "game/ui/lists/ScrollerCellViewBase.h"

namespace Radez::QV::UI {

struct ICellData {
  virtual ~ICellData() = default;
};

// A cell for what is open for a limited time: an event, a draw, a shop. It says how long it still is, closes when that is over, and
// says when it opens again. A derived cell fills in the term and its banner:
//
//   void ShopCellView::SetData(std::shared_ptr<const ICellData> data) {
//     TermCellViewBase::SetData(data);
//     ...
//     ViewRemainingTimer(shop.StartedAt, shop.EndedAt);
//   }
class TermCellViewBase : public ScrollerCellViewBase {
  FIELDS(TermCellViewBase, (Ref<Engine::Button>, button), (Ref<Engine::RawImage>, banner), (Ref<Engine::Transform>, remainingTimerRoot),
         (Ref<Engine::Image>, gauge), (Ref<Engine::Label>, status),  // the gauge shows how much of the term is left
         (Ref<SceneObject>, closedMark), (Ref<Engine::Label>, closedReason))

public:
  void OnCreated() override {
    ScrollerCellViewBase::OnCreated();
    Prepare();
  }
  void OnAppPaused(bool isPaused) override;

  virtual void SetData(std::shared_ptr<const ICellData> data);
  const std::shared_ptr<const ICellData>& CellData() const { return cellData; }

protected:
  // Both ends in the same kind of time. Without one of them there is nothing to count.
  void ViewRemainingTimer(Engine::DateTime from, Engine::DateTime to);
  void OnFinishedTerm();

  const Ref<Engine::Button>& Button() const { return button; }
  const Ref<Engine::RawImage>& Banner() const { return banner; }
  virtual void Prepare() {}  // once, when the cell is made

  Subscriptions disposable;           // what lasts until the cell is filled anew
  SubscriptionSlot bannerDisposable;  // the banner that is being loaded

private:
  void Refresh();
  void RefreshOpening();

  std::shared_ptr<const ICellData> cellData;
  Engine::DateTime startedAt, endedAt;
  SubscriptionSlot timerCountDisposable;
};

}  // namespace Radez::QV::UI
