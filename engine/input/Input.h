#pragma once
// Fingers, keys and typed text, in the order in which they came.
#include "engine/input/Gesture.h"
#include "engine/maths/Rect.h"
#include "engine/render/Display.h"

namespace Engine {

struct Input {
  // What the window tells, or a test. It is delivered in the next frame's input phase.
  static void Put(WindowEvent event);

  // The first finger, as this frame began. One that came and went since the frame before did all three.
  struct Touch {
    bool WentDown = false;
    bool IsHeld = false;  // also in the frame in which it went down
    bool WentUp = false;
    vec2 Position{0};
  };
  static const Touch& Primary();
  // The back key was let go since the frame before.
  static bool BackReleased();

  // Off: while one finger is down, others give no events at all.
  static bool MultiTouch();
  static void SetMultiTouch(bool value);

  static Observable<WindowEvent> OnWheel();

  // --- For text fields ---
  static Observable<WindowEvent> OnKeyboard();   // keys that went down, and text
  static Observable<PointerEventRef> OnPress();  // every press, when its own receivers have heard of it
  // Where text is being typed, in pixels: the window opens its keyboard beside it. None when nobody types.
  static const std::optional<Rect>& TypingArea();
  static void SetTypingArea(const std::optional<Rect>& area);

  // What fingers touch; it stays for the whole run. Gives the one before.
  static TouchSurface SetSurface(TouchSurface surface);
};

}  // namespace Engine
