/*
 * Turns the ordered items of all canvases into quads of the frame's picture. Items in hidden
 * sections or with no alpha left are dropped first. The rest have their mesh copied run by run,
 * with vertices moved into the world and faded by their group.
 */
#include "engine/ui/CanvasPicture.h"

#include "engine/ui/CanvasOrder.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"

namespace Engine {
namespace {

// Alpha lies in the top 8 bits; adding 127 rounds the division: 200 faded by 128 is 25727 / 255,
// so 100.
PackedColour Faded(PackedColour colour, std::uint32_t alpha) { return (colour & 0xffffffu) | ((colour >> 24) * alpha + 127) / 255 << 24; }

void Write(Picture::Quads& quads, const CanvasOrder::Item& item, Picture::Batch look, float alpha) {
  const CanvasMesh& mesh = item.Graphic->Mesh();
  if (mesh.Runs().empty()) return;
  const mat4& toWorld = item.Place->LocalToWorld();
  const vec2 x(toWorld[0]), y(toWorld[1]), origin(toWorld[3]);
  const auto faded = static_cast<std::uint32_t>(std::clamp(alpha, 0.0f, 1.0f) * 255 + 0.5f);
  // Runs on across all runs, so the vertices must lie in the order of the runs.
  const Picture::Vertex* from = mesh.Vertices().data();
  for (const CanvasMesh::Run& run : mesh.Runs()) {
    look.texture = run.Texture;
    look.blend = run.Blend;
    for (Picture::Vertex& vertex : quads.Add(look, run.Quads)) {
      vertex = *from++;
      vertex.position = vec3(x * vertex.position.x + y * vertex.position.y + origin, 0);
      if (faded != 255) vertex.colour = Faded(vertex.colour, faded);
    }
  }
}

}  // namespace

void WriteCanvases(Picture& picture) {
  const CanvasOrder& order = CanvasOrder::Now();
  for (const CanvasOrder::Item& item : order.Items()) {
    if (!order.IsShown(order.Sections()[item.Section])) continue;
    const float alpha = order.AlphaOf(item.Group);
    if (alpha > 0) Write(picture.canvas, item, {.clip = order.ClipOf(item.Clip)}, alpha);
  }
}

}  // namespace Engine
