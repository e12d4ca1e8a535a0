#include "game/ui/lists/ScrollGestureHandler.h"

#include "engine/input/Input.h"
#include "engine/ui/Hits.h"
#include "engine/ui/Screen.h"

namespace Radez::QV::UI {

REGISTER(DragScrollHandler)
REGISTER(PointerScrollHandler)

void ScrollGestureHandler::OnCreated() {
  OnStartScrollAsObservable()
      .Subscribe([this](const Engine::PointerEventRef& start) {
        clickedPosition = start->Position;
        clickedTime = start->Time;
      })
      .AddTo(this);
  OnEndScrollAsObservable().Subscribe([this](const Engine::PointerEventRef& end) { Judge(*end); }).AddTo(this);
}

void ScrollGestureHandler::Judge(const Engine::PointerEvent& end) const {
  if (!end.HasMoved || end.IsCancelled) return released.OnNext();
  const vec2 way = (end.Position - clickedPosition) / Engine::Screen::PixelsPerUnit();
  const bool isHorizontal = gestureDirectionType == GestureDirectionType::Horizontal;
  const float along = isHorizontal ? way.x : way.y, across = std::abs(isHorizontal ? way.y : way.x), distance = std::abs(along);
  // In no time at all it was as fast as can be.
  const bool isFast = distance > flickVelocityThreshould * (end.Time - clickedTime);
  if (swipeEnabled && distance > swipeDistanceThreshould)
    swiped.OnNext(along < 0);
  else if (flickEnabled && isFast && distance > flickVelocityThreshouldMinOffset && across < flickVelocityThreshouldAnotherAxisMaxOffset)
    flicked.OnNext(along < 0);
  else
    released.OnNext();
}

void PointerScrollHandler::OnCreated() {
  ScrollGestureHandler::OnCreated();
  Engine::Input::OnWheel().Subscribe([this](const Engine::WindowEvent& event) { TurnWheel(event.position, event.notches); }).AddTo(this);
}

// Also over what stands there, but not over a popup or the header.
void PointerScrollHandler::TurnWheel(vec2 screenPoint, float notches) {
  const std::vector<Engine::TouchHit> hits = Engine::HitsAt(screenPoint);
  const auto own = std::ranges::find(hits, Ref<SceneObject>(Host()), &Engine::TouchHit::Object);
  if (own == hits.end() || hits.front().Module != own->Module) return;
  turned += notches;
  if (std::abs(turned) >= 1) Flick(std::exchange(turned, 0.0f) < 0);
}

}  // namespace Radez::QV::UI
