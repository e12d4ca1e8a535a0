#pragma once
// What a finger does to the objects under it.
//
//   PointerTrigger::Of(plusButton)->OnPointerUp().Subscribe([this] { list->Scroll()->SetEnabled(true); }).AddTo(this);
#include <array>
#include <memory>
#include <optional>

#include "engine/core/SceneObject.h"
#include "engine/maths/Vectors.h"
#include "engine/reactive/Subject.h"

namespace Engine {

// One record a gesture, shared and live from press to release: whoever keeps it sees where the finger is now. Writing the targets hands
// the running gesture to another object: that gets the drags and the release, the old one its up.
struct PointerEvent {
  static constexpr float Tremble = 10;  // canvas units: within them a finger rests

  int Id = 0;                 // steady while the finger is down; the mouse is one finger
  vec2 Position{0};           // pixels from the bottom left of the screen
  vec2 PressPosition{0};      // where it came down
  vec2 Delta{0};              // since the event before
  double Time = 0;            // seconds, of the touch itself and not of the frame: compare it with that of other events only
  double DeltaTime = 0;       // since the event before
  Ref<SceneObject> Selected;  // what was hit by the press
  Ref<SceneObject> PressTarget;
  Ref<SceneObject> DragTarget;
  bool IsDragging = false;
  bool HasMoved = false;    // it has left its press, though it may be back: it turns, scrolls or flicks, and lifts nothing
  bool IsHandedOn = false;  // somebody behind the pressed object follows its way as well
  bool HasEnded = false;
  bool IsCancelled = false;  // it ended without the finger being lifted: the system took the touch away
};
using PointerEventRef = std::shared_ptr<PointerEvent>;

enum class PointerKind : unsigned char { Enter, Exit, Down, Up, Click, BeginDrag, Drag, EndDrag, Drop };

// Makes its object hear of fingers. The object handles a kind of event while somebody listens to it here, or when a control on it always
// does; what it does not handle goes to the nearest object above that does.
class PointerTrigger : public Component {
  // How far a finger strays before it drags, in canvas units. The smallest on an object holds.
  FIELDS(PointerTrigger, (float, dragThreshold, PointerEvent::Tremble))

public:
  // The one beside a component or on an object, added when there is none.
  static Ref<PointerTrigger> Of(const Ref<Component>& component);
  static Ref<PointerTrigger> Of(const Ref<SceneObject>& object);

  Observable<PointerEventRef> OnPointerEnter() { return Stream(PointerKind::Enter); }
  Observable<PointerEventRef> OnPointerExit() { return Stream(PointerKind::Exit); }
  Observable<PointerEventRef> OnPointerDown() { return Stream(PointerKind::Down); }
  Observable<PointerEventRef> OnPointerUp() { return Stream(PointerKind::Up); }  // once for each down, wherever the finger is then
  Observable<PointerEventRef> OnPointerClick() { return Stream(PointerKind::Click); }
  Observable<PointerEventRef> OnBeginDrag() { return Stream(PointerKind::BeginDrag); }
  Observable<PointerEventRef> OnDrag() { return Stream(PointerKind::Drag); }
  Observable<PointerEventRef> OnEndDrag() { return Stream(PointerKind::EndDrag); }
  Observable<PointerEventRef> OnDrop() { return Stream(PointerKind::Drop); }  // the record names the dragged object

  float DragThreshold() const { return dragThreshold; }
  void SetDragThreshold(float units) { dragThreshold = units; }

protected:
  // For controls: what they always handle, and what they do then, before anybody who listens hears of it.
  virtual bool Takes(PointerKind /*kind*/) const { return false; }
  virtual void React(PointerKind /*kind*/, const PointerEventRef& /*event*/) {}
  virtual void OnTouchedInside() {}  // a finger came down on the object or on something in it
  virtual bool AllowsClicks() const { return true; }

private:
  friend struct Pointer;
  const Subject<PointerEventRef>& Stream(PointerKind kind);
  bool Handles(PointerKind kind) const;

  std::array<std::optional<Subject<PointerEventRef>>, 9> streams;
};

struct Pointer {
  // Hands an event on, at once: to the object or the nearest above it that handles the kind. Gives who took it, or none.
  static Ref<SceneObject> Send(const PointerEventRef& event, PointerKind kind, const Ref<SceneObject>& object);

  // --- For gestures ---
  static Ref<SceneObject> FindHandler(PointerKind kind, const Ref<SceneObject>& object);
  static Ref<SceneObject> FindDragHandler(const Ref<SceneObject>& object);  // of any part of a drag
  static void Tell(const PointerEventRef& event, PointerKind kind, const Ref<SceneObject>& object);
  static void TellTouched(const Ref<SceneObject>& object);
  static bool AllowsClicks(const SceneObject& object);
  static float DragThreshold(const SceneObject& object);
};

}  // namespace Engine
