#pragma once
// What makes an object seen in the world.
#include "engine/core/Asset.h"
#include "engine/maths/Bounds.h"
#include "engine/render/CanvasGuest.h"
#include "engine/render/Mesh.h"
#include "engine/render/Picture.h"
#include "engine/render/PropertyBlock.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Texture.h"

namespace Engine {

enum class Surface : std::uint8_t { Solid, Mix, Add };
ENUM_NAMES(Surface, Solid, Mix, Add)

using Shading = Picture::Shading;
ENUM_NAMES(Shading, Smooth, Corners, Toon)

// Its colour is multiplied with those of the vertices and the texture. The usual ones are built in, below "Materials/". The outline's
// width is in pixels of a screen 1280 high.
class Material : public Asset {
  FIELDS(Material, (Ref<Engine::Texture>, texture), (Engine::Colour, colour, Engine::Colour::White), (Engine::Surface, surface),
         (bool, isLit, true), (vec4, textureArea, 1, 1, 0, 0), (Engine::Shading, shading), (float, rimLight, 0.3f), (float, outlineWidth),
         (Engine::Colour, outlineColour), (bool, isTwoSided), (bool, isFogged, true), (bool, isBackdrop), (vec2, scroll))

public:
  const Ref<Engine::Texture>& Texture() const { return texture; }
  void SetTexture(const Ref<Engine::Texture>& value) { texture = value; }
  Engine::Colour Colour() const { return colour; }
  void SetColour(Engine::Colour value) { colour = value; }
  Engine::Surface Surface() const { return surface; }
  void Dress(Picture::Item& item) const;
};

class Renderer : public Component {
  FIELDS(Renderer, (std::vector<Ref<Material>>, sharedMaterials), (std::string, sortingLayer), (int, sortingOrder),
         (std::optional<Engine::Bounds>, ownBounds))

public:
  void OnCreated() override;
  void OnDestroyed() override;

  const std::vector<Ref<Material>>& SharedMaterials() const { return sharedMaterials; }
  void SetSharedMaterials(std::vector<Ref<Material>> value) { sharedMaterials = std::move(value); }
  const std::string& SortingLayer() const { return sortingLayer; }
  int SortingOrder() const { return sortingOrder; }

  Engine::Bounds LocalBounds() const { return ownBounds.value_or(ShapeBounds()); }
  void SetLocalBounds(const Engine::Bounds& value) { ownBounds = value; }
  Engine::Bounds Bounds() const;  // in the world
  // Enabled, active, on a layer of a camera that is at work, and within its view. Worked out, not observed from drawing.
  bool IsVisible() const;

  // The renderer's whole block is replaced by a copy; getting overwrites the given one. So those who each change a value share one block.
  void SetPropertyBlock(const PropertyBlock& block) { properties = block; }
  void GetPropertyBlock(PropertyBlock& block) const { block = properties; }

  // Once a frame: into the world or, while it stands below a canvas, in its place there.
  void Show(Picture& picture);
  virtual void Write(Picture& picture) = 0;

protected:
  virtual Engine::Bounds ShapeBounds() const = 0;
  const PropertyBlock& Properties() const { return properties; }
  // What material, properties and place say of a thing that is drawn.
  Picture::Item MakeItem(std::size_t material = 0) const;
  int DrawOrder() const;

private:
  PropertyBlock properties;
  CanvasGuest guest;
};

enum class ShapeKind : std::uint8_t { None, Box, Sphere, Capsule, Cylinder, Cone, Plane, Quad };
ENUM_NAMES(ShapeKind, None, Box, Sphere, Capsule, Cylinder, Cone, Plane, Quad)

// A mesh, or one of the engine's plain shapes.
class MeshRenderer : public Renderer {
  // `shadow` is the radius of a soft dark spot at its place, on the ground.
  FIELDS(MeshRenderer, (Ref<Engine::Mesh>, mesh), (ShapeKind, shape), (Engine::Colour, colour, Engine::Colour::White), (float, shadow))

public:
  const Ref<Engine::Mesh>& Mesh() const { return mesh; }
  void SetMesh(const Ref<Engine::Mesh>& value) { mesh = value; }
  void SetShape(ShapeKind value) { shape = value; }
  Engine::Colour Colour() const { return colour; }
  void SetColour(Engine::Colour value) { colour = value; }
  void Write(Picture& picture) override;

protected:
  Engine::Bounds ShapeBounds() const override;

  void WriteParts(Picture& picture, std::uint32_t firstBone = 0, std::uint32_t boneCount = 0);
};

// Bends with the bones that its mesh names: the objects of those names below `rootBone`, or else below its parent. One that is missing
// stays as it was shaped.
class SkinnedMeshRenderer : public MeshRenderer {
  FIELDS(SkinnedMeshRenderer, (Ref<Engine::Transform>, rootBone))

public:
  void Write(Picture& picture) override;

private:
  void FindBones();

  Ref<Engine::Mesh> boundMesh;
  std::vector<Ref<Engine::Transform>> bones;
};

class SpriteRenderer : public Renderer {
  FIELDS(SpriteRenderer, (Ref<Engine::Sprite>, sprite), (Engine::Colour, colour, Engine::Colour::White))

public:
  const Ref<Engine::Sprite>& Sprite() const { return sprite; }
  void SetSprite(const Ref<Engine::Sprite>& value) { sprite = value; }
  Engine::Colour Color() const { return colour; }
  void SetColor(Engine::Colour value) { colour = value; }
  void Write(Picture& picture) override;

protected:
  Engine::Bounds ShapeBounds() const override;
};

}  // namespace Engine
