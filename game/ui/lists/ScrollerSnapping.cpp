#include "game/ui/lists/ScrollerSnapping.h"

#include "engine/input/Input.h"
#include "engine/ui/Hits.h"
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
  scroller->OnSnapped().Subscribe([this](const Engine::ListSnap& snap) { snappedDataIndex = snap.dataIndex; }).AddTo(this);
  // A turn of the wheel is a page: it would leave the list between two.
  Engine::Input::OnWheel()
      .Where([this](const Engine::WindowEvent& turn) {
        if (scroller->IsTweening() || !scroller->IsActiveAndEnabled()) return false;
        const std::vector<Engine::TouchHit> hits = Engine::HitsAt(turn.position);
        return !hits.empty() && hits.front().Object->GetComponentInParents<Engine::ScrollRect>() == scroller->Scroll();
      })
      .Subscribe([this](const Engine::WindowEvent& turn) {
        OnSnap((turn.notches < 0) == (scroller->Direction() == Engine::ListDirection::Horizontal));
      })
      .AddTo(this);
}

void ScrollerSnapping::OnSnap(bool isForward) {
  if (!scroller->Scroll()->Horizontal() && !scroller->Scroll()->Vertical()) return;
  scroller->SnapToAdjacent(isForward, scroller->Loop());
  if (scroller->CellCount() >= 2 && (scroller->Loop() || HasPage(isForward))) Media::PlayBuiltin(snapCueName);
}

// While the finger pulls, the neighbour is in sight already.
bool ScrollerSnapping::HasPage(bool isForward) const {
  return isForward != isInverse ? snappedDataIndex + 1 <= scroller->EndDataIndex() : snappedDataIndex - 1 >= scroller->StartDataIndex();
}

}  // namespace Radez::QV::UI
