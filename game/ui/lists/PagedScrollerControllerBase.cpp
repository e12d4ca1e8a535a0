#include "game/ui/lists/PagedScrollerControllerBase.h"

#include "game/ui/lists/GridScrollerControllerBase.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::UI {

void PagedScroller::InitializeIndicator() {
  pageIndicator.Initialize(scroller);
  pageIndicator.SetIndex(scroller->StartDataIndex());
  pageChange.Initialize(scroller);
}

Observable<int> PagedScroller::ChosenPage() const {
  return scroller->OnAimed()
      .Select([](const Engine::ListSnap& snap) { return snap.dataIndex; })
      .StartWith(scroller->AimedIndex())
      .Where([](int page) { return page >= 0; });
}

void PagedScroller::MoveNext(bool isForward) {
  const int before = scroller->AimedIndex();
  scroller->SnapToAdjacent(isForward);
  if (scroller->AimedIndex() != before) Media::PlayBuiltin("SE_0004");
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
