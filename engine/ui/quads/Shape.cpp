#include "engine/ui/quads/Shape.h"

#include "engine/core/Single.h"

namespace Engine {
namespace {

// Where the texture of circles has a disc and the line around one, and how large they are.
constexpr vec2 Disc(0.25f), Line(0.75f, 0.25f);
constexpr float Radius = 0.125f;

struct CircleTexture {
  TextureId id = Single<DrawResources>().AddTexture({.width = 1, .height = 1, .kind = TextureSource::Kind::Circles});
};

struct Brush {
  vec2 circle = Disc;
  Colour top, bottom;
  float radius = 0;
  float grow = 0;  // the edge moves out
  float fade = 0;  // the width over which it ends; 0 is a clear edge
};

// So many square units without an edge are filled plainly: there a machine without a graphics card would reckon circles in vain.
constexpr float LargeInside = 10'000;

void Fill(CanvasMesh& mesh, const Rect& place, const Rect& uv, const Rect& whole, const Brush& brush) {
  const auto colourAt = [&](float y) { return Pack(Lerp(brush.bottom, brush.top, (y - whole.min.y) / std::max(whole.Size().y, 0.001f))); };
  const bool isPlain = uv == Rect{Disc, Disc} && place.Size().x * place.Size().y > LargeInside;
  const std::span<Picture::Vertex> quad = mesh.AddQuad(isPlain ? 0 : Single<CircleTexture>().id, place, uv, 0);
  quad[0].colour = quad[3].colour = colourAt(place.min.y);
  quad[1].colour = quad[2].colour = colourAt(place.max.y);
  for (Picture::Vertex& vertex : quad) {
    vertex.grow = brush.grow / std::max(brush.radius, 0.001f);
    vertex.soft = std::max(brush.fade / std::max(brush.radius, 0.001f), 0.001f);
  }
}

void Draw(CanvasMesh& mesh, const Rect& place, Brush brush) {
  const vec2 size = place.Size();
  if (size.x <= 0 || size.y <= 0) return;
  brush.radius = std::min(brush.radius, std::min(size.x, size.y) / 2);
  if (brush.radius < 0.5f) return Fill(mesh, place, {Disc, Disc}, place, brush);
  // A little more than the shape, in which its edge ends.
  const float margin = std::min(brush.grow + std::max(brush.fade / 2, 1.0f), brush.radius * 0.96f);
  const vec2 reach = vec2(Radius * (1 + margin / brush.radius));
  const NineParts parts{{place.min - margin, place.min + brush.radius, place.max - brush.radius, place.max + margin},
                        {brush.circle - reach, brush.circle, brush.circle, brush.circle + reach}};
  parts.ForEach([&](const Rect& part, const Rect& uv, bool isMiddle) {
    if (!isMiddle || brush.circle == Disc) Fill(mesh, part, uv, place, brush);
  });
}

Rect Inside(const Rect& place, float by) { return {place.min + by, place.max - by}; }

void DrawLine(CanvasMesh& mesh, const Rect& place, float radius, float width, const Colour& colour) {
  const float half = width / 2;
  if (radius > half + 1) return Draw(mesh, Inside(place, half), {Line, colour, colour, radius - half, half});
  const Rect inner = Inside(place, width);
  const Brush brush{.top = colour, .bottom = colour};
  Draw(mesh, {place.min, {place.max.x, inner.min.y}}, brush);
  Draw(mesh, {{place.min.x, inner.max.y}, place.max}, brush);
  Draw(mesh, {{place.min.x, inner.min.y}, {inner.min.x, inner.max.y}}, brush);
  Draw(mesh, {{inner.max.x, inner.min.y}, {place.max.x, inner.max.y}}, brush);
}

}  // namespace

void DrawShape(CanvasMesh& mesh, const Rect& place, const ShapeStyle& style, const Colour& colour) {
  const float radius = std::min(style.CornerRadius(), std::min(place.Size().x, place.Size().y) / 2);
  if (style.ShadowColor().a > 0) {
    const Colour shadow = style.ShadowColor().WithAlpha(style.ShadowColor().a * colour.a);
    const float fade = style.ShadowSize();
    Draw(mesh, {place.min + style.ShadowOffset(), place.max + style.ShadowOffset()},
         {.top = shadow, .bottom = shadow, .radius = std::max(radius, fade / 2), .fade = fade});
  }
  // The body ends in the middle of its line, so that nothing shines through between them.
  const float line = style.LineWidth();
  Draw(mesh, Inside(place, line / 2),
       {.top = style.TopColor() * colour, .bottom = style.BottomColor() * colour, .radius = std::max(radius - line / 2, 0.0f)});
  if (line > 0) DrawLine(mesh, place, radius, line, style.LineColor() * colour);
}

}  // namespace Engine
