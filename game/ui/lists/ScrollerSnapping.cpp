#include "game/ui/lists/ScrollerSnapping.h"

#include "game/ui/media/UiSounds.h"

namespace Radez::QV::UI {

REGISTER(ScrollerSnapping)

void ScrollerSnapping::OnCreated() {
  handler->OnStartScrollAsObservable()
      .Subscribe([this] {
        scroller->SetSnapping(false);
        scroller->StopTween();
      })
      .AddTo(this);
  Merge(handler->OnSwipeAsObservable(), handler->OnFlickAsObservable())
      .Subscribe([this](bool isForward) { OnSnap(isForward); })
      .AddTo(this);
  handler->OnReleaseAsObservable()
      .Subscribe([this] {
        scroller->SetSnapping(true);
        scroller->SnapToNearest();
      })
      .AddTo(this);
}

void ScrollerSnapping::OnSnap(bool isForward) {
  if (!scroller->Scroll()->Horizontal() && !scroller->Scroll()->Vertical()) return;
  const int before = scroller->AimedIndex();
  scroller->SnapToAdjacent(isForward, scroller->Loop());
  if (scroller->AimedIndex() != before) Media::PlayBuiltin(snapCueName);
}

}  // namespace Radez::QV::UI
