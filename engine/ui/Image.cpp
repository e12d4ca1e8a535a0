/*
 * Draws a picture in a rectangle: BuildMesh prefers the sprite, then the shape, then a plain
 * coloured quad, and trims the result if the kind is Filled. DrawSprite stretches one quad or cuts
 * the sprite into nine parts, which Tile may fill with repeated quads. Setters store a value and
 * call Refresh; a new sprite also marks the wanted size, which is derived from it.
 */
#include "engine/ui/RectTransform.h"
#include "engine/ui/quads/Fill.h"
#include "engine/ui/quads/Shape.h"

namespace Engine {

REGISTER(Image)

namespace {

// Repeats a part of a texture from the bottom left on; the last ones are cut off.
void Tile(CanvasMesh& mesh, TextureId texture, const Rect& place, const Rect& uv, vec2 tile, PackedColour colour) {
  constexpr float most = 100;  // along a side: beyond that nobody sees the tiles
  // A side of 1000 with tiles of 2 gets tiles of 10. This also lifts a tile size of 0, with which
  // the loops would never advance.
  tile = glm::max(tile, place.Size() / most);
  for (vec2 at = place.min; at.y < place.max.y - 0.01f; at.y += tile.y)
    for (at.x = place.min.x; at.x < place.max.x - 0.01f; at.x += tile.x) {
      const vec2 size = glm::min(tile, place.max - at);
      mesh.AddQuad(texture, Rect::Sized(at, size), Rect::Sized(uv.min, uv.Size() * size / tile), colour);
    }
}

}  // namespace

void Image::SetSprite(const Ref<Engine::Sprite>& value) {
  if (sprite == value) return;
  sprite = value;
  Refresh();
  Rectangle()->MarkWantedSize();
}
void Image::SetShape(const Ref<ShapeStyle>& value) {
  shape = value;
  Refresh();
}
void Image::SetKind(ImageKind value) {
  kind = value;
  Refresh();
}
void Image::SetWay(FillWay value) {
  fillWay = value;
  Refresh();
}
void Image::SetFillAmount(float value) {
  // Clamped before the comparison, so 1.5 on a full image changes nothing.
  value = std::clamp(value, 0.0f, 1.0f);
  if (fillAmount == value) return;
  fillAmount = value;
  Refresh();
}

// With both anchors on one point the size delta is the whole size.
void Image::SetNativeSize() {
  if (!sprite) return;
  Rectangle()->SetAnchorMax(Rectangle()->AnchorMin());
  Rectangle()->SetSizeDelta(sprite->Size());
}

WantedSize Image::WantedWidth() const {
  if (!sprite) return {};
  const float border = (sprite->Border().x + sprite->Border().z) / sprite->PixelsPerUnit();
  return kind == ImageKind::Sliced ? WantedSize{0, border} : WantedSize{0, sprite->Size().x};
}
WantedSize Image::WantedHeight(float) const {
  if (!sprite) return {};
  const float border = (sprite->Border().y + sprite->Border().w) / sprite->PixelsPerUnit();
  return kind == ImageKind::Sliced ? WantedSize{0, border} : WantedSize{0, sprite->Size().y};
}

void Image::BuildMesh(CanvasMesh& mesh) {
  const Rect place = Rectangle()->Rect();
  if (sprite)
    DrawSprite(mesh, place);
  else if (shape)
    DrawShape(mesh, place, *shape, Color());
  else
    mesh.AddQuad(0, place, {vec2(0), vec2(1)}, Pack(Color()));
  if (kind == ImageKind::Filled) KeepFilled(mesh, place, fillWay, fillAmount);
}

void Image::DrawSprite(CanvasMesh& mesh, Rect place) const {
  const TextureId texture = sprite->Texture() ? sprite->Texture()->Id() : 0;
  const PackedColour colour = Pack(Color());
  const Rect uv = sprite->UvArea();
  const vec2 size = sprite->Size();
  if (size.x <= 0 || size.y <= 0) return;
  if (keepsAspect) {
    // A 100 by 50 sprite in a 200 by 200 place grows by min(2, 4) = 2 to 200 by 100, centred.
    const vec2 fitting = size * std::min(place.Size().x / size.x, place.Size().y / size.y);
    place = Rect::Sized(place.Centre() - fitting * 0.5f, fitting);
  }
  if (kind != ImageKind::Sliced && kind != ImageKind::Tiled) {
    mesh.AddQuad(texture, place, uv, colour);
    return;
  }

  // Where the borders do not fit they shrink together, so that round corners stay round.
  const vec4 border = sprite->Border() / sprite->PixelsPerUnit();
  const vec2 low(border.x, border.w), high(border.z, border.y), borders = low + high;
  // One factor serves both axes: borders of 20 in a width of 10 give 0.5 if the height has room.
  // The floor of 0.001 keeps missing borders from dividing by zero.
  const float scale = std::min({1.0f, place.Size().x / std::max(borders.x, 0.001f), place.Size().y / std::max(borders.y, 0.001f)});
  const vec2 toUv = uv.Size() / size;
  const NineParts parts{{place.min, place.min + low * scale, place.max - high * scale, place.max},
                        {uv.min, uv.min + low * toUv, uv.max - high * toUv, uv.max}};
  parts.ForEach([&](const Rect& part, const Rect& partUv, bool) {
    // Dividing by toUv turns the part's texture area back into canvas units, the size of one tile.
    if (kind == ImageKind::Tiled)
      Tile(mesh, texture, part, partUv, partUv.Size() / toUv * scale, colour);
    else
      mesh.AddQuad(texture, part, partUv, colour);
  });
}

}  // namespace Engine
