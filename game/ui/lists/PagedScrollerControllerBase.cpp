#include "game/ui/lists/PagedScrollerControllerBase.h"

#include "game/ui/lists/GridScrollerControllerBase.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::UI {

void PagedScroller::InitializeIndicator() {
  pageIndicator.Initialize(scroller);
  pageIndicator.SetIndex(scroller->StartDataIndex());
  pageChange.Initialize(scroller);
  paging.Clear();
  scroller->OnAimed().Subscribe([this](const Engine::ListSnap& snap) { Choose(snap.dataIndex); }).AddTo(paging);
}

Observable<int> PagedScroller::ChosenPage() const {
  return pageChosen.StartWith(page).Where([](int chosen) { return chosen != none; });
}

void PagedScroller::Choose(int dataIndex) {
  page = dataIndex;
  pageChosen.OnNext(dataIndex);
}

void PagedScroller::MoveNext(bool isForward) {
  const int before = page;
  scroller->SnapToAdjacent(isForward);
  if (page != before) Media::PlayBuiltin("SE_0004");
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
