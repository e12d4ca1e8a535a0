/*
 * Builds the meshes of graphics only when they are asked for. Setters merely mark the mesh stale
 * through Refresh, and the next call of Mesh rebuilds it together with its bounds.
 */
#include "engine/ui/Graphic.h"

#include "engine/ui/RectTransform.h"

namespace Engine {

REGISTER(Graphic)
REGISTER(ShapeStyle)
REGISTER(RawImage)
REGISTER(RaycastArea)
REGISTER(RectMask)

void Graphic::SetColor(const Colour& value) {
  if (color == value) return;
  color = value;
  Refresh();
}

const CanvasMesh& Graphic::Mesh() {
  const vec2 size = Rectangle()->Size();
  // The size is compared here because a resized rectangle does not call Refresh.
  if (!isStale && size == builtSize) return mesh;
  isStale = false;
  builtSize = size;
  mesh.Clear();
  if (color.a > 0) BuildMesh(mesh);
  bounds = mesh.Bounds();
  return mesh;
}

void Graphic::Enlist(RectParts& parts) {
  // Cleared first, since a link from an earlier enlisting could close the chain into a loop.
  next = nullptr;
  Graphic** last = &parts.Graphic;
  while (*last) last = &(*last)->next;
  *last = this;
}

void RawImage::SetTexture(const Ref<Engine::Texture>& value) {
  texture = value;
  Refresh();
}

void RawImage::SetUvRect(const Rect& value) {
  uvRect = value;
  Refresh();
}

void RawImage::SetNativeSize() {
  if (!texture) return;
  // With both anchors equal, the size delta alone gives the size.
  Rectangle()->SetAnchorMax(Rectangle()->AnchorMin());
  Rectangle()->SetSizeDelta(vec2(texture->Width(), texture->Height()));
}

void RawImage::BuildMesh(CanvasMesh& mesh) {
  if (texture) mesh.AddQuad(texture->Id(), Rectangle()->Rect(), uvRect, Pack(Color()));
}

}  // namespace Engine
