/*
 * Gathers window events and delivers them once a frame, in the input phase, in the order they
 * came. Finger events go to one Gesture per finger; keys, text and the wheel go to their subjects.
 * The same pass keeps the simple state of the primary finger and the back key, which holds until
 * the next frame's delivery. The public functions at the end read or set this one shared state.
 */
#include "engine/input/Input.h"

#include "engine/core/ErrorHook.h"
#include "engine/core/Single.h"

namespace Engine {
namespace {

// Gestures keep a reference to this object. SetSurface swaps its contents and not the object, so
// running gestures use the new surface at once.
TouchSurface& Surface() {
  static auto* surface = new TouchSurface();
  return *surface;
}

struct InputState {
  std::vector<WindowEvent> waiting;
  std::vector<std::pair<std::int64_t, std::unique_ptr<Gesture>>> gestures;  // by the window's name for the finger
  // Taken by a finger that comes down while there is none. When it lifts, a second finger already
  // down does not move up; the next press takes the place.
  std::optional<std::int64_t> primaryFinger;
  Input::Touch primary;
  bool backReleased = false;
  bool multiTouch = true;
  Subject<WindowEvent> keyboard, wheel;
  Subject<PointerEventRef> pressed;
  std::optional<Rect> typingArea;

  void Deliver();

private:
  void Deliver(const WindowEvent& event);
  void Press(const WindowEvent& event);
  void End(std::int64_t finger, const std::function<void(Gesture&)>& end);
  Gesture* Find(std::int64_t finger);
  int FreeId() const;
};

void InputState::Deliver() {
  primary.WentDown = primary.WentUp = false;
  primary.IsHeld = primaryFinger.has_value();
  backReleased = false;
  // Gestures are stepped before the new events, so a button that vanished since the last frame is
  // given up before a release could click it.
  for (std::size_t i = 0; i < gestures.size(); ++i) Guarded([&] { gestures[i].second->StepFrame(); });
  // The queue is emptied first: what receivers put in during delivery waits for the next frame.
  for (const WindowEvent& event : std::exchange(waiting, {})) Guarded([&] { Deliver(event); });
}

void InputState::Deliver(const WindowEvent& event) {
  using enum WindowEvent::Kind;
  // This must come before the switch, as End forgets the primary finger and the place of its
  // release would be lost.
  if (event.finger == primaryFinger && (event.kind == FingerMoved || event.kind == FingerUp)) primary.Position = event.position;
  switch (event.kind) {
    case FingerDown: return Press(event);
    case FingerMoved:
      // A finger without a gesture, such as one turned away while multi-touch is off, is passed
      // over.
      if (Gesture* gesture = Find(event.finger)) gesture->Move(event.position, event.time);
      return;
    case FingerUp: return End(event.finger, [&](Gesture& gesture) { gesture.Release(event.position, event.time); });
    case Wheel: return wheel.OnNext(event);
    case FingerLost: return End(event.finger, [](Gesture& gesture) { gesture.Cancel(); });
    case Hidden:
      while (!gestures.empty()) End(gestures.front().first, [](Gesture& gesture) { gesture.Cancel(); });
      return;
    case KeyUp: backReleased = backReleased || event.key == Key::Back; return;
    case KeyDown:
    case Typed:
    case Composing: return keyboard.OnNext(event);
    case Resized:
    case Left:
    case Returned:
    case Shown:
    case Quit: return;
  }
}

void InputState::Press(const WindowEvent& event) {
  End(event.finger, [](Gesture& gesture) { gesture.Cancel(); });  // its release got lost
  // A finger turned away here does not become the primary one either.
  if (!gestures.empty() && !multiTouch) return;
  if (!primaryFinger) {
    primaryFinger = event.finger;
    primary.WentDown = primary.IsHeld = true;
    primary.Position = event.position;
  }
  const auto& [finger, gesture] =
      gestures.emplace_back(event.finger, std::make_unique<Gesture>(Surface(), FreeId(), event.position, event.time));
  // The gesture's constructor has already told the Down, so these listeners hear of the press
  // after its receivers.
  pressed.OnNext(gesture->Event());
}

void InputState::End(std::int64_t finger, const std::function<void(Gesture&)>& end) {
  const auto found = std::find_if(gestures.begin(), gestures.end(), [&](const auto& each) { return each.first == finger; });
  if (found == gestures.end()) return;
  // The gesture leaves the list before its receivers are told, so it is gone even if one of them
  // throws.
  const std::unique_ptr<Gesture> ending = std::move(found->second);
  gestures.erase(found);
  if (finger == primaryFinger) {
    primaryFinger.reset();
    primary.WentUp = true;
    // A finger that came and went within one frame leaves all three flags true; one that came down
    // earlier is no longer held.
    primary.IsHeld = primary.WentDown;
  }
  end(*ending);
}

Gesture* InputState::Find(std::int64_t finger) {
  for (const auto& [name, gesture] : gestures)
    if (name == finger) return gesture.get();
  return nullptr;
}

// The smallest free number: with 0 and 2 in use it gives 1.
int InputState::FreeId() const {
  int id = 0;
  while (std::any_of(gestures.begin(), gestures.end(), [id](const auto& each) { return each.second->Event()->Id == id; })) ++id;
  return id;
}

const FrameLoop::Hook hook(Phase::Input, [] { Single<InputState>().Deliver(); });

}  // namespace

void Input::Put(WindowEvent event) { Single<InputState>().waiting.push_back(std::move(event)); }
const Input::Touch& Input::Primary() { return Single<InputState>().primary; }
bool Input::BackReleased() { return Single<InputState>().backReleased; }
bool Input::MultiTouch() { return Single<InputState>().multiTouch; }
void Input::SetMultiTouch(bool value) { Single<InputState>().multiTouch = value; }
Observable<WindowEvent> Input::OnKeyboard() { return Single<InputState>().keyboard; }
Observable<WindowEvent> Input::OnWheel() { return Single<InputState>().wheel; }
Observable<PointerEventRef> Input::OnPress() { return Single<InputState>().pressed; }
const std::optional<Rect>& Input::TypingArea() { return Single<InputState>().typingArea; }
void Input::SetTypingArea(const std::optional<Rect>& area) { Single<InputState>().typingArea = area; }

// Returns the former surface, so a caller can put it back later.
TouchSurface Input::SetSurface(TouchSurface surface) { return std::exchange(Surface(), std::move(surface)); }

}  // namespace Engine
