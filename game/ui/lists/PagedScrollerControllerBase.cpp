#include "game/ui/lists/PagedScrollerControllerBase.h"

#include "game/ui/lists/GridScrollerControllerBase.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::UI {

void PagedScroller::InitializeIndicator() {
  pageIndicator.Initialize(scroller);
  pageIndicator.SetIndex(scroller->StartDataIndex());
  pageChange.Initialize(scroller);
  paging.Clear();
  scroller->OnSnapped().Subscribe([this](const Engine::ListSnap& snap) { snappedDataIndex = snap.dataIndex; }).AddTo(paging);
}

void PagedScroller::MoveNext(bool isForward) {
  scroller->SnapToAdjacent(isForward);
  const bool isOn = isForward == (scroller->Direction() == Engine::ListDirection::Horizontal);
  const int next = snappedDataIndex + (isOn ? 1 : -1), count = scroller->CellCount();
  if (count >= 2 && (scroller->Loop() || (next >= 0 && next < count))) Media::PlayBuiltin("SE_0004");
}

Subscription HandOnTouches(const Ref<Engine::Button>& button, const Ref<SceneObject>& list) {
  const auto handOn = [&](const Observable<Engine::PointerEventRef>& touches, Engine::PointerKind kind) {
    return touches.Subscribe([list, kind](const Engine::PointerEventRef& touch) { Engine::Pointer::Send(touch, kind, list); });
  };
  const Subscription down = handOn(button->OnPointerDown(), Engine::PointerKind::Down),
                     up = handOn(button->OnPointerUp(), Engine::PointerKind::Up);
  return Subscription::Of([down, up] {
    down.Dispose();
    up.Dispose();
  });
}

}  // namespace Radez::QV::UI
