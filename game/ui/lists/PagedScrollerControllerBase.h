#pragma once
#include "game/ui/lists/PageIndicator.h"
#include "game/ui/lists/ScrollerControllerBase.h"

namespace Radez::QV::UI {

// A list that turns page by page, with its dots and arrows; either may be missing. For the finger it takes a ScrollerSnapping, or somebody
// who calls MoveNext.
class PagedScroller : public ScrollerController {
public:
  // Until the list is disabled.
  void InitializeIndicator();
  // The page that a tap means: at once, and each time when one begins to come. Nothing before it is filled.
  Observable<int> ChosenPage() const;
  // To the neighbour, with the sound of a page when there is one.
  void MoveNext(bool isForward);

protected:
  FIELDS(PagedScroller, (ScrollerPageIndicator, pageIndicator), (ScrollerPageChange, pageChange))
};

template <class TCellView, class TCellData>
class PagedScrollerControllerBase : public ScrollerControllerBase<TCellView, TCellData, PagedScroller> {
public:
  void Register(std::vector<TCellData> newCells) override {
    ScrollerControllerBase<TCellView, TCellData, PagedScroller>::Register(std::move(newCells));
    this->InitializeIndicator();
    this->scroller->SnapToNearest();
  }
};

}  // namespace Radez::QV::UI
