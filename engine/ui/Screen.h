#pragma once
// The device's screen, and where its pixels lie on the canvases.
//
// Screen points are pixels from the bottom left, y up. Canvas units count from the centre of the screen: 720 x 1280 of them fit in, and
// the longer side gets more.
#include <filesystem>
#include <optional>

#include "engine/core/Component.h"
#include "engine/maths/Rect.h"
#include "engine/render/Fwd.h"
#include "engine/ui/Fwd.h"

namespace Engine {

struct Screen {
  static int Width();
  static int Height();
  static float DotsPerInch();  // 0 when unknown
  static Rect SafeArea();      // in pixels: what no rounding or camera covers
  static Rect WholeArea() { return {vec2(0), vec2(Width(), Height())}; }

  // By the window, and by tests. Without a safe area it is the whole screen.
  static void Set(int width, int height, float dotsPerInch = 0, std::optional<Rect> safeArea = {});

  // Every frame is drawn there from now on, until it is none. Its size has to be told by Set.
  static void ShowOn(Display* display);
  static bool IsShown();
  // Writes what the window shows at the end of this frame, as PNG. Throws DisplayError without a window.
  static void Capture(const std::filesystem::path& file);
  // What the window shows now stays in this texture, in the window's size. False, and the texture empty, when nothing is shown.
  static bool Keep(RenderTexture& texture);

  static constexpr vec2 LeastUnits{720, 1280};
  static float PixelsPerUnit();
  static Rect CanvasArea();                 // in canvas units
  static void Follow(RectTransform& root);  // which is marked stale when the area changes
  static vec2 ToCanvas(vec2 screenPoint) { return (screenPoint - vec2(Width(), Height()) * 0.5f) / PixelsPerUnit(); }
  static vec2 FromCanvas(vec2 point) { return point * PixelsPerUnit() + vec2(Width(), Height()) * 0.5f; }
};

namespace Ui {

// Where a screen point lies on a rectangle, from its pivot; none when that is seen edge on. All cameras of canvases see the same, so
// there is no need to name one.
std::optional<vec2> ScreenPointToLocal(const RectTransform& rectangle, vec2 screenPoint, const Ref<Component>& camera = {});
vec2 LocalToScreenPoint(const RectTransform& rectangle, vec2 point);

// Places what waits for its layout, and tells those whose size changed. Reading needs no such call.
void ForceLayout();

}  // namespace Ui

}  // namespace Engine
