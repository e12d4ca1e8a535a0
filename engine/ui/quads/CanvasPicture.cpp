/*
 * Turns the ordered list of graphics into batches of world-space quads in the frame's picture.
 * Write first works out fades, clip areas and views by index, then copies the mesh of each visible
 * item, and finally compares the front part with that of the previous picture. One shared Writer
 * holds the state between frames, so RestBehind affects the next WriteCanvases, and IsWorthDrawing
 * answers for the last one.
 */
#include "engine/ui/quads/CanvasPicture.h"

#include "engine/core/Single.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Screen.h"
#include "engine/ui/quads/CanvasOrder.h"

namespace Engine {
namespace {

// Alpha sits in the top byte, and adding 127 rounds to the nearest: 255 faded by 128 gives 32767 /
// 255, which is 128.
PackedColour Faded(PackedColour colour, std::uint32_t alpha) { return (colour & 0xffffffu) | ((colour >> 24) * alpha + 127) / 255 << 24; }

class Writer {
public:
  void Write(Picture& picture) {
    const CanvasOrder& order = CanvasOrder::Now();
    // What many graphics share is worked out once. Place 0 is that of graphics with nothing above them.
    fades.clear();
    areas.clear();
    for (int i = CanvasOrder::None; i < static_cast<int>(order.Groups().size()); ++i)
      fades.push_back(static_cast<std::uint32_t>(std::clamp(order.AlphaOf(i), 0.0f, 1.0f) * 255 + 0.5f));
    for (int i = CanvasOrder::None; i < static_cast<int>(order.Clips().size()); ++i) areas.push_back(order.ClipOf(i));
    views.clear();
    // View numbers are places in this picture's list, so the one from the last frame must not be
    // carried over.
    ownView = NoView;
    for (const CanvasOrder::Section& section : order.Sections())
      views.push_back(order.IsShown(section) ? ViewOf(section, picture) : NoView);
    if (picture.views.empty()) AddView(picture);  // wipes what the last frame showed
    std::optional<std::size_t> firstInFront;
    for (const CanvasOrder::Item& item : order.Items()) {
      // Items are sorted by layer, so from the first that reaches the resting layer on, all later
      // vertices belong to the front. It is noted before the item can be skipped as invisible.
      if (restLayer && !firstInFront && order.Sections()[item.Section].Layer >= *restLayer) firstInFront = picture.canvas.vertices.size();
      const std::uint32_t fade = fades[item.Group + 1];
      if (fade == 0 || views[item.Section] == NoView) continue;
      Write(picture.canvas, item, {.view = views[item.Section], .clip = areas[item.Clip + 1]}, fade);
    }
    // A texture may have gone while the graphic that showed it stayed as it was.
    const auto& resources = Single<DrawResources>();
    // Emptied in place rather than removed, so the vertices and the other batches' positions stay
    // as they are.
    for (Picture::Batch& batch : picture.canvas.batches)
      if (batch.texture && !resources.Texture(batch.texture)) batch.count = 0;
    Compare(picture, firstInFront);
  }

  std::optional<int> restLayer;
  bool isWorthDrawing = true;

private:
  // Without a resting layer, or with nothing in front of it, the front is empty and the picture
  // counts as worth drawing.
  void Compare(const Picture& picture, std::optional<std::size_t> firstInFront) {
    const std::size_t first = firstInFront.value_or(picture.canvas.vertices.size());
    const auto front = std::span(picture.canvas.vertices).subspan(first);
    // What a camera draws into a texture moves while its quad stands still.
    const auto isFilmedInFront = [&](const Picture::Batch& batch) {
      // Batches count in quads but first counts in vertices: 3 quads from quad 2 on end at vertex
      // 20, which reaches into a front that begins at 12.
      return batch.texture && (batch.first + batch.count) * 4 > first &&
             std::ranges::count(picture.views, batch.texture, &Picture::View::target) > 0;
    };
    isWorthDrawing = front.empty() || !std::ranges::equal(front, lastFront) || std::ranges::any_of(picture.canvas.batches, isFilmedInFront);
    lastFront.assign(front.begin(), front.end());
  }

  static constexpr std::uint16_t NoView = 0xffff;

  // A section whose camera has no view in this picture falls back to the view shared by canvases
  // without a camera, which is added at most once.
  std::uint16_t ViewOf(const CanvasOrder::Section& section, Picture& picture) {
    if (const std::int32_t camera = CanvasOrder::CameraOf(section).InstanceId()) {
      const auto view = std::ranges::find(picture.views, camera, &Picture::View::camera);
      if (view != picture.views.end()) return static_cast<std::uint16_t>(view - picture.views.begin());
    }
    if (ownView == NoView) ownView = AddView(picture);
    return ownView;
  }

  // The camera of the interface sees exactly the canvases, and lets the world stand behind them where one is shown.
  static std::uint16_t AddView(Picture& picture) {
    const Rect area = Screen::CanvasArea();
    // Only a view that wipes the colour of target 0 counts; without one, the canvas view has to
    // wipe the colour itself.
    const bool hasWorld = std::ranges::any_of(
        picture.views, [](const Picture::View& view) { return view.target == 0 && view.wipe == Picture::Wipe::Colour; });
    picture.views.push_back({.projection = glm::orthoLH_NO(area.min.x, area.max.x, area.min.y, area.max.y, -1.0f, 1.0f),
                             .wipe = hasWorld ? Picture::Wipe::Depth : Picture::Wipe::Colour,
                             .layers = 0});
    return static_cast<std::uint16_t>(picture.views.size() - 1);
  }

  static void Write(Picture::Quads& quads, const CanvasOrder::Item& item, Picture::Batch look, std::uint32_t fade) {
    const CanvasMesh& mesh = item.Graphic->Mesh();
    if (mesh.Runs().empty()) return;
    const mat4& toWorld = item.Place->LocalToWorld();
    // The matrix is reduced to its flat part: where the x and y axes point, and the origin. Depth
    // is dropped.
    const vec2 x(toWorld[0]), y(toWorld[1]), origin(toWorld[3]);
    const Rect& bounds = item.Graphic->MeshBounds();
    const vec2 middle = bounds.Centre(), half = bounds.Size() * 0.5f;
    // The upright box around the turned bounds: half sizes of 2 and 1 under a quarter turn reach 1
    // across and 2 up. Graphics wholly outside their clip area are skipped before any vertex is
    // copied.
    const vec2 centre = x * middle.x + y * middle.y + origin, reach = glm::abs(x) * half.x + glm::abs(y) * half.y;
    if (glm::any(glm::greaterThan(centre - reach, look.clip.max)) || glm::any(glm::lessThan(centre + reach, look.clip.min))) return;

    // Runs on through all runs without a reset, so the vertices must lie in the order of the runs.
    const Picture::Vertex* from = mesh.Vertices().data();
    for (const CanvasMesh::Run& run : mesh.Runs()) {
      look.texture = run.Texture;
      look.blend = run.Blend;
      for (Picture::Vertex& vertex : quads.Add(look, run.Quads)) {
        vertex = *from++;
        vertex.position = vec3(x * vertex.position.x + y * vertex.position.y + origin, 0);
        // A fade of 255 would leave the colour unchanged, so the work is spared.
        if (fade != 255) vertex.colour = Faded(vertex.colour, fade);
      }
    }
  }

  std::vector<std::uint32_t> fades;
  std::vector<Rect> areas;
  std::vector<Picture::Vertex> lastFront;
  std::vector<std::uint16_t> views;  // of the sections
  std::uint16_t ownView = NoView;    // of canvases without a camera
};

}  // namespace

void WriteCanvases(Picture& picture) { Single<Writer>().Write(picture); }

void RestBehind(std::optional<int> layer) { Single<Writer>().restLayer = layer; }
bool IsWorthDrawing() { return Single<Writer>().isWorthDrawing; }

}  // namespace Engine
