#pragma once
#include "engine/ui/controls/ListView.h"
#include "game/ui/lists/ScrollGestureHandler.h"

namespace Radez::QV::UI {

// Makes a list go page by page: a swipe or a flick takes it to the next cell, whatever else the finger does to the nearest.
class ScrollerSnapping : public Engine::Component {
  FIELDS(ScrollerSnapping, (Ref<Engine::ListView>, scroller), (Ref<DragScrollHandler>, handler), (std::string, snapCueName, "SE_0004"))

public:
  void OnCreated() override;

  void OnSnap(bool isForward);
};

}  // namespace Radez::QV::UI
