#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

REGISTER(Image)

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
  value = std::clamp(value, 0.0f, 1.0f);
  if (fillAmount == value) return;
  fillAmount = value;
  Refresh();
}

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
    mesh.AddQuad(sprite->Texture() ? sprite->Texture()->Id() : 0, place, sprite->UvArea(), Pack(Color()));
  else
    mesh.AddQuad(0, place, {vec2(0), vec2(1)}, Pack(Color()));
}

}  // namespace Engine
