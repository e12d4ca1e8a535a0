#pragma once
#include "engine/input/Pointer.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

enum class GestureDirectionType : std::int32_t { Vertical, Horizontal };
ENUM_NAMES(GestureDirectionType, Vertical, Horizontal)

// Tells what a finger meant that moved along a list: each gesture ends in exactly one of swipe, flick and release. Lengths are canvas
// units, so that all screens feel alike.
class ScrollGestureHandler : public Engine::Component {
  FIELDS(ScrollGestureHandler, (GestureDirectionType, gestureDirectionType, GestureDirectionType::Horizontal), (bool, swipeEnabled, true),
         (float, swipeDistanceThreshould, 240),                              // at least that far, however slowly
         (bool, flickEnabled, true), (float, flickVelocityThreshould, 300),  // a second
         (float, flickVelocityThreshouldMinOffset, 24),                      // at least that far along the list
         (float, flickVelocityThreshouldAnotherAxisMaxOffset, 160),          // and less than that across
         (Ref<Engine::PointerTrigger>, startScrollTrigger), (Ref<Engine::PointerTrigger>, endScrollTrigger))  // none: its own object

public:
  void OnCreated() override;

  // True: to the left or down, which is "forward" for whoever turns pages.
  Observable<bool> OnSwipeAsObservable() const { return swiped; }
  Observable<bool> OnFlickAsObservable() const { return flicked; }
  Observable<Unit> OnReleaseAsObservable() const { return released; }

  virtual Observable<Engine::PointerEventRef> OnStartScrollAsObservable() = 0;
  virtual Observable<Engine::PointerEventRef> OnEndScrollAsObservable() = 0;

protected:
  void Flick(bool isForward) const { flicked.OnNext(isForward); }
  Engine::PointerTrigger& Start() {
    return *(startScrollTrigger ? startScrollTrigger : Engine::PointerTrigger::Of(Ref<SceneObject>(Host())));
  }
  Engine::PointerTrigger& End() { return *(endScrollTrigger ? endScrollTrigger : Engine::PointerTrigger::Of(Ref<SceneObject>(Host()))); }

private:
  void Judge(const Engine::PointerEvent& end) const;

  Subject<bool> flicked, swiped;
  Subject<Unit> released;
  vec2 clickedPosition{0};
  double clickedTime = 0;
};

// From the begin of a drag to its end.
class DragScrollHandler : public ScrollGestureHandler {
  FIELDS(DragScrollHandler)

public:
  Observable<Engine::PointerEventRef> OnStartScrollAsObservable() override { return Start().OnBeginDrag(); }
  Observable<Engine::PointerEventRef> OnEndScrollAsObservable() override { return End().OnEndDrag(); }
};

// From the press to the release. A notch of the mouse's wheel is a flick, too.
class PointerScrollHandler : public ScrollGestureHandler {
  FIELDS(PointerScrollHandler)

public:
  void OnCreated() override;

  Observable<Engine::PointerEventRef> OnStartScrollAsObservable() override { return Start().OnPointerDown(); }
  Observable<Engine::PointerEventRef> OnEndScrollAsObservable() override { return End().OnPointerUp(); }

private:
  void TurnWheel(vec2 screenPoint, float notches);

  float turned = 0;  // of a notch: a touchpad sends small parts
};

}  // namespace Radez::QV::UI
