#include "tests/support/Finger.h"

#include <gtest/gtest.h>

#include "engine/core/Transform.h"
#include "engine/input/Input.h"
#include "engine/ui/Hits.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Screen.h"

namespace Engine {

using enum WindowEvent::Kind;

void Finger::Send(int kind) {
  Input::Put({.kind = static_cast<WindowEvent::Kind>(kind), .position = place, .time = Clock::RealTime()});
  FrameLoop::Step();
}

void Finger::Press(vec2 screenPoint) {
  place = screenPoint;
  Send(static_cast<int>(FingerDown));
}

void Finger::Move(vec2 screenPoint) {
  place = screenPoint;
  Send(static_cast<int>(FingerMoved));
}

void Finger::MoveBy(vec2 canvasUnits) { Move(place + canvasUnits * Screen::PixelsPerUnit()); }
void Finger::Release() { Send(static_cast<int>(FingerUp)); }

void Finger::Click(const Target& target) {
  const std::vector<TouchHit> hits = HitsAt(target.Middle());
  const std::string& name = target.Object->Name();
  if (hits.empty()) {
    ADD_FAILURE() << "Nothing takes a touch on the middle of " << name;
  } else if (const Transform& taker = *hits.front().Object->Transform(); !taker.IsBelow(*target.Object->Transform())) {
    std::string path = taker.Name();
    for (const Transform* above = taker.Parent(); above; above = above->Parent()) path = above->Name() + "/" + path;
    ADD_FAILURE() << "The touch on " << name << " was taken by " << path;
  }
  Press(target);
  Release();
}

void Finger::Drag(const Target& target, vec2 canvasUnits, int frames) {
  Press(target);
  for (int i = 0; i < frames; ++i) MoveBy(canvasUnits / static_cast<float>(frames));
  Release();
}

void Finger::Type(const std::string& text) {
  Input::Put({.kind = Typed, .text = text});
  FrameLoop::Step();
}

Finger::Target::Target(const char* name) {
  for (const SceneObject* root : Detail::ActiveRoots())
    if (!Object) Object = root->FindBelow(name);
  if (!Object) throw std::invalid_argument("there is no " + std::string(name));
}

vec2 Finger::Target::Middle() const {
  const RectTransform* rectangle = RectTransform::Of(Object);
  if (!rectangle) throw std::invalid_argument(Object->Name() + " stands on no canvas");
  return Ui::LocalToScreenPoint(*rectangle, rectangle->Rect().Centre());
}

}  // namespace Engine
