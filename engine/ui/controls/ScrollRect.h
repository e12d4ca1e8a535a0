#pragma once
#include "engine/input/Pointer.h"
#include "engine/ui/Fwd.h"

namespace Engine {

enum class ScrollMovement : std::uint8_t {
  Elastic,  // pulled past an end it follows at half the way, and springs back
  Clamped,
  Free,
};
ENUM_NAMES(ScrollMovement, Elastic, Clamped, Free)

// Lets the finger move a larger rectangle behind its own. It runs on real time, also when the game stands still.
class ScrollRect : public PointerTrigger {
  FIELDS(ScrollRect, (Ref<RectTransform>, content), (bool, horizontal, true), (bool, vertical, true), (ScrollMovement, movement))

public:
  void OnCreated() override;
  void OnDisabled() override;
  void OnFrame() override;
  const ClassInfo* NeededTransform() const override;

  // What is moved: a child. Its place may be written at any time.
  const Ref<RectTransform>& Content() const { return content; }
  void SetContent(const Ref<RectTransform>& value) { content = value; }
  // The directions in which a finger moves it; code always may.
  bool Horizontal() const { return horizontal; }
  void SetHorizontal(bool value) { horizontal = value; }
  bool Vertical() const { return vertical; }
  void SetVertical(bool value) { vertical = value; }
  ScrollMovement Movement() const { return movement; }
  void SetMovement(ScrollMovement value) { movement = value; }

  // 0 to 1 from the left, and from the bottom: the top is 1.
  vec2 Position() const;
  void SetPosition(vec2 position);
  vec2 Velocity() const { return velocity; }  // units a second; while dragged that of the finger
  void SetVelocity(vec2 value) { velocity = value; }

  bool IsDragging() const { return isDragging; }
  bool IsMoving() const;  // dragged, rolling out or springing back

  // --- For lists ---
  Observable<Unit> OnGrabbed() const { return grabbed; }  // a drag begins; nothing has moved yet
  Observable<Unit> OnMoved() const { return moved; }      // also when it stops
  // While another moves the content, this one does not: a dragging finger has lost it, and nothing rolls on.
  void SetSteered(bool value);

protected:
  bool Takes(PointerKind kind) const override;
  void React(PointerKind kind, const PointerEventRef& event) override;
  void OnTouchedInside() override { velocity = vec2(0); }

private:
  struct Way {
    double end;
    double seconds;
    vec2 units;
  };
  RectTransform& View() const;
  vec2 Beyond(vec2 place) const;
  vec2 WithoutLocked(vec2 vector) const { return {horizontal ? vector.x : 0, vertical ? vector.y : 0}; }
  void Follow(const PointerEvent& finger);
  vec2 FingerSpeed(double now) const;
  void TurnWheel(vec2 screenPoint, float notches);
  void RollOn(float seconds);
  void Put(vec2 place);

  vec2 velocity{0};
  Subject<Unit> grabbed, moved;
  bool isDragging = false;
  bool isSteered = false;
  // While it is dragged: where the content would be if it had no ends, where we put it, and the finger's last ways.
  vec2 loosePlace{0};
  vec2 shownPlace{0};
  std::vector<Way> ways;
  double lastTime = 0;
  double restTime = 0;
  bool hasFollowed = false;
};

}  // namespace Engine
