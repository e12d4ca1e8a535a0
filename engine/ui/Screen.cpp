/*
 * Holds the size of the screen and runs the picture of each frame. Three hooks of the drawing
 * phase share one Picture: it is emptied, the canvases write into it, and the display draws it.
 * Set changes the size and marks the root canvases stale; they take CanvasArea anew when they
 * resolve, and enlist again by Follow.
 */
#include "engine/ui/Screen.h"

#include "engine/core/Single.h"
#include "engine/device/App.h"
#include "engine/render/Display.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Texture.h"
#include "engine/ui/quads/CanvasPicture.h"

namespace Engine {
namespace {

struct ScreenState {
  int width = 720;
  int height = 1280;
  float dotsPerInch = 0;
  std::optional<Rect> safeArea;
  std::vector<Ref<RectTransform>> roots;  // those that have taken their size from it
  Display* display = nullptr;
  bool mustDraw = false;  // whatever rests
};

// The frame's picture: cameras, canvases and all others write it in between.
const FrameLoop::Hook beginHook(
    Phase::Drawing,
    [] {
      auto& picture = Single<Picture>();
      picture.Clear();
      picture.resources = &Single<DrawResources>();
    },
    -1000);
const FrameLoop::Hook canvasHook(
    Phase::Drawing,
    [] {
      if (Screen::IsShown()) WriteCanvases(Single<Picture>());
    },
    100);
const FrameLoop::Hook showHook(
    Phase::Drawing,
    [] {
      auto& screen = Single<ScreenState>();
      // The flag is taken down only while something is shown, so a drawing that was asked for
      // before waits until then.
      if (Screen::IsShown() && (std::exchange(screen.mustDraw, false) || IsWorthDrawing())) screen.display->Draw(Single<Picture>());
    },
    1000);

}  // namespace

int Screen::Width() { return Single<ScreenState>().width; }
int Screen::Height() { return Single<ScreenState>().height; }
float Screen::DotsPerInch() { return Single<ScreenState>().dotsPerInch; }
Rect Screen::SafeArea() { return Single<ScreenState>().safeArea.value_or(WholeArea()); }

void Screen::Set(int width, int height, float dotsPerInch, std::optional<Rect> safeArea) {
  auto& screen = Single<ScreenState>();
  // At least 1, because the conversions to canvas units divide by PixelsPerUnit, which must not be
  // 0.
  screen.width = std::max(width, 1);
  screen.height = std::max(height, 1);
  screen.dotsPerInch = dotsPerInch;
  screen.safeArea = safeArea;
  screen.mustDraw = true;
  // The list is emptied first, since each root adds itself again when it next resolves.
  for (const Ref<RectTransform>& root : std::exchange(screen.roots, {}))
    if (root) root->MarkStale();
}

// Only the pointer is kept: it has to be replaced or set to null before the display goes.
void Screen::ShowOn(Display* display) { Single<ScreenState>().display = display; }

bool Screen::IsShown() { return Single<ScreenState>().display && !App::IsHidden(); }

void Screen::Capture(const std::filesystem::path& file) {
  Display* display = Single<ScreenState>().display;
  if (!display) throw DisplayError("A picture of the screen needs a window.");
  display->Capture(file);
  Single<ScreenState>().mustDraw = true;
}

bool Screen::Keep(RenderTexture& texture) {
  if (!IsShown()) return texture.Release(), false;
  texture.Resize(Width(), Height());
  return Single<ScreenState>().display->Keep(texture.Id());
}

// The tighter side decides: 1080 x 2400 pixels give the smaller of 1.5 and 1.875, so 1.5, and a
// canvas area of 720 x 1600 units.
float Screen::PixelsPerUnit() { return std::min(Width() / LeastUnits.x, Height() / LeastUnits.y); }

Rect Screen::CanvasArea() {
  const vec2 half = vec2(Width(), Height()) * 0.5f / PixelsPerUnit();
  return {-half, half};
}

void Screen::Follow(RectTransform& root) {
  auto& roots = Single<ScreenState>().roots;
  const Ref<RectTransform> ref(&root);
  std::erase_if(roots, [](const Ref<RectTransform>& other) { return !other; });
  if (std::ranges::find(roots, ref) == roots.end()) roots.push_back(ref);
}

std::optional<vec2> Ui::ScreenPointToLocal(const RectTransform& rectangle, vec2 screenPoint, const Ref<Component>&) {
  const mat4& toWorld = rectangle.LocalToWorld();
  const vec2 x(toWorld[0]), y(toWorld[1]), away = Screen::ToCanvas(screenPoint) - vec2(toWorld[3]);
  // Solves away = a * x + b * y by determinants. With x = (2, 0), y = (0, 2) and away = (10, 4)
  // the area is 4 and the point (5, 2). Near 0 both axes fall on one line, and there is no single
  // answer.
  const float area = x.x * y.y - x.y * y.x;
  if (std::abs(area) < 1e-7f) return std::nullopt;
  return vec2(away.x * y.y - away.y * y.x, x.x * away.y - x.y * away.x) / area;
}

vec2 Ui::LocalToScreenPoint(const RectTransform& rectangle, vec2 point) {
  return Screen::FromCanvas(vec2(rectangle.PointToWorld(vec3(point, 0))));
}

}  // namespace Engine
