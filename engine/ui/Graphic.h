#pragma once
#include "engine/maths/Colour.h"
#include "engine/maths/Rect.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiComponent.h"
#include "engine/ui/quads/CanvasMesh.h"

namespace Engine {

// What is seen on a canvas. A touch counts inside its rectangle, turned and scaled as that is.
class Graphic : public UiComponent {
  FIELDS(Graphic, (Colour, color, Colour::White), (bool, takesTouches, true))

public:
  const Colour& Color() const { return color; }
  void SetColor(const Colour& value);
  bool TakesTouches() const { return takesTouches; }
  void SetTakesTouches(bool value) { takesTouches = value; }

  // For canvases.
  const CanvasMesh& Mesh();
  const Rect& MeshBounds() const { return bounds; }
  Graphic* Next() const { return next; }  // on the same object

protected:
  // Called when Refresh was, or the size has changed. Nothing is asked of one that is fully transparent.
  virtual void BuildMesh(CanvasMesh& /*mesh*/) {}
  void Refresh() { isStale = true; }
  void Enlist(RectParts& parts) override;

private:
  CanvasMesh mesh;
  Rect bounds;
  Graphic* next = nullptr;
  vec2 builtSize{0};
  bool isStale = true;
};

// The look of a shape that is drawn without a sprite. Many share one, so that the game looks made by one hand.
class ShapeStyle : public Asset {
  FIELDS(ShapeStyle, (float, cornerRadius), (Colour, topColor, Colour::White), (Colour, bottomColor, Colour::White), (float, lineWidth),
         (Colour, lineColor, Colour::White), (Colour, shadowColor, Colour::Clear), (vec2, shadowOffset, 0, -4), (float, shadowSize, 12))

public:
  float CornerRadius() const { return cornerRadius; }  // kept within half the smaller side
  const Colour& TopColor() const { return topColor; }  // both are multiplied with the image's
  const Colour& BottomColor() const { return bottomColor; }
  float LineWidth() const { return lineWidth; }  // a line along the inside of the edge
  const Colour& LineColor() const { return lineColor; }
  const Colour& ShadowColor() const { return shadowColor; }
  vec2 ShadowOffset() const { return shadowOffset; }
  float ShadowSize() const { return shadowSize; }  // the width over which it fades
};

enum class ImageKind : std::uint8_t {
  Simple,
  Sliced,  // the border keeps its size, the rest is stretched
  Tiled,   // the same, but the rest is repeated
  Filled,  // only the filled part shows
};
ENUM_NAMES(ImageKind, Simple, Sliced, Tiled, Filled)

enum class FillWay : std::uint8_t {
  Right,  // from the left edge to the right one
  Left,
  Up,
  Down,
  Clockwise,  // around the middle, from the top
  CounterClockwise,
};
ENUM_NAMES(FillWay, Right, Left, Up, Down, Clockwise, CounterClockwise)

// A sprite, else a shape, else a plain rectangle in its colour.
class Image : public Graphic {
  FIELDS(Image, (Ref<Engine::Sprite>, sprite), (Ref<ShapeStyle>, shape), (ImageKind, kind), (FillWay, fillWay), (float, fillAmount, 1),
         (bool, keepsAspect))

public:
  const Ref<Engine::Sprite>& Sprite() const { return sprite; }
  void SetSprite(const Ref<Engine::Sprite>& value);
  const Ref<ShapeStyle>& Shape() const { return shape; }
  void SetShape(const Ref<ShapeStyle>& value);
  ImageKind Kind() const { return kind; }
  void SetKind(ImageKind value);
  FillWay Way() const { return fillWay; }
  void SetWay(FillWay value);
  float FillAmount() const { return fillAmount; }  // 0 to 1
  void SetFillAmount(float value);
  // The rectangle gets the size of the sprite.
  void SetNativeSize();

  WantedSize WantedWidth() const override;
  WantedSize WantedHeight(float width) const override;

protected:
  void BuildMesh(CanvasMesh& mesh) override;

private:
  void DrawSprite(CanvasMesh& mesh, Rect place) const;
};

// A whole texture, such as a picture from the web or one that a camera draws. Without a texture nothing is drawn.
class RawImage : public Graphic {
  FIELDS(RawImage, (Ref<Engine::Texture>, texture), (Rect, uvRect, vec2(0), vec2(1)))

public:
  const Ref<Engine::Texture>& Texture() const { return texture; }
  void SetTexture(const Ref<Engine::Texture>& value);
  const Rect& UvRect() const { return uvRect; }
  void SetUvRect(const Rect& value);
  void SetNativeSize();  // that of the texture, a unit a pixel

protected:
  void BuildMesh(CanvasMesh& mesh) override;
};

// Unseen, but takes touches over its whole rectangle.
class RaycastArea : public Graphic {
  FIELDS(RaycastArea)
};

// Cuts off pictures and touches of all below it at its rectangle. A turned one cuts along the upright rectangle about it.
class RectMask : public UiComponent {
  FIELDS(RectMask)

protected:
  void Enlist(RectParts& parts) override { parts.Mask = this; }
};

}  // namespace Engine
