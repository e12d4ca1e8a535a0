/*
 * Turns the renderers of the world into entries of the frame's Picture. Each renderer joins a
 * shared list when created and leaves it when destroyed; the drawing hook adds camera views and
 * lights, then shows those that are active and enabled. Show passes the picture that the guest
 * chooses to Write. There meshes become items dressed by material and then property block, skinned
 * ones add their bones first, and sprites fill in corners directly.
 */
#include "engine/render/Renderer.h"

#include "engine/core/Single.h"
#include "engine/core/Transform.h"
#include "engine/data/content/Wiring.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Mesh.h"
#include "engine/render/Shapes.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Texture.h"

namespace Engine {

REGISTER(Material)
REGISTER(MeshRenderer)
REGISTER(SkinnedMeshRenderer)
REGISTER(SpriteRenderer)

namespace {

struct Renderers {
  // Plain pointers that own nothing: OnDestroyed has to take each one out before its renderer is
  // gone.
  std::vector<Renderer*> all;
};

// The drawing half's numbers for the plain shapes: made when they are first shown.
struct ShownShapes {
  // Indexed by ShapeKind, so there must be a place for every kind, None included. An id of 0 means
  // not made yet.
  std::array<MeshId, 8> ids{};
};

std::shared_ptr<const MeshShape> MakeShape(ShapeKind kind) {
  switch (kind) {
    case ShapeKind::Box: return Shapes::Box();
    case ShapeKind::Sphere: return Shapes::Sphere();
    case ShapeKind::Capsule: return Shapes::Capsule();
    case ShapeKind::Cylinder: return Shapes::Cylinder();
    case ShapeKind::Cone: return Shapes::Cone();
    case ShapeKind::Plane: return Shapes::Plane();
    case ShapeKind::Quad: return Shapes::Quad();
    case ShapeKind::None: break;
  }
  return std::make_shared<MeshShape>();
}

// Cameras first: canvases look for theirs among them.
const FrameLoop::Hook worldHook(
    Phase::Drawing,
    [] {
      if (!Screen::IsShown()) return;
      Picture& picture = Single<Picture>();
      for (const Camera* camera : CamerasInOrder()) picture.views.push_back(camera->View());
      WriteLights(picture);
      // The list is walked in place, so neither Show nor Write may create or destroy a renderer.
      for (Renderer* renderer : Single<Renderers>().all)
        if (renderer->IsActiveAndEnabled()) renderer->Show(picture);
    },
    0);

}  // namespace

void Material::Dress(Picture::Item& item) const {
  if (texture) item.texture = texture->Id();
  item.colour = colour;
  item.textureArea = textureArea;
  // Only the fraction is added, which keeps the shift small however long the clock runs: a scroll
  // of 0.25 at time 10 makes 2.5 and shifts by 0.5.
  if (scroll != vec2(0)) item.textureArea += vec4(0, 0, glm::fract(scroll * Clock::Time()));
  // Cast by number: both enums must list their kinds in the same order.
  item.surface = static_cast<Picture::Item::Surface>(surface);
  item.lit = isLit;
  item.shading = shading;
  item.rimLight = rimLight;
  item.rimWidth = outlineWidth;
  item.rimColour = outlineColour;
  item.isTwoSided = isTwoSided;
  item.isFogged = isFogged;
  item.isBackdrop = isBackdrop;
}

void Renderer::OnCreated() { Single<Renderers>().all.push_back(this); }
void Renderer::OnDestroyed() { std::erase(Single<Renderers>().all, this); }

Bounds Renderer::Bounds() const {
  const Engine::Bounds local = LocalBounds();
  const mat4& toWorld = Transform()->LocalToWorld();
  // The upright box around the turned one: each local axis adds its length along x, y and z,
  // whatever its sign. Extents of 1 turned 45 degrees about y reach 0.707 + 0.707 = 1.414 along x
  // and z, and 1 along y.
  const vec3 reach = glm::abs(vec3(toWorld[0])) * local.extents.x + glm::abs(vec3(toWorld[1])) * local.extents.y +
                     glm::abs(vec3(toWorld[2])) * local.extents.z;
  return {vec3(toWorld * vec4(local.centre, 1)), reach};
}

bool Renderer::IsVisible() const {
  if (!IsActiveAndEnabled()) return false;
  // One bit per layer, so the number must lie from 0 to 31.
  const std::uint32_t layer = 1u << Host()->Layer();
  const Engine::Bounds bounds = Bounds();
  return std::ranges::any_of(CamerasInOrder(),
                             [&](const Camera* camera) { return (camera->CullingMask() & layer) && camera->Sees(bounds); });
}

// The layer outweighs the order as long as orders differ by less than 100,000: value 2 with order
// 5 gives 200,005.
int Renderer::DrawOrder() const { return SortingLayers::ValueOf(sortingLayer) * 100'000 + sortingOrder; }

Picture::Item Renderer::MakeItem(std::size_t index) const {
  Picture::Item item{.world = Transform()->LocalToWorld(), .order = DrawOrder(), .layer = static_cast<std::uint8_t>(Host()->Layer())};
  if (const Ref<Material> material = index < sharedMaterials.size() ? sharedMaterials[index] : Ref<Material>()) material->Dress(item);
  // Without a block, flash, visibility and the like keep the defaults of Picture::Item. As soon as
  // one value is set, the missing ones take the fallbacks below.
  if (properties.IsEmpty()) return item;
  if (const Ref<Texture> texture = properties.GetTexture(ShaderProperty::MainTexture)) item.texture = texture->Id();
  item.textureArea = properties.GetVector(ShaderProperty::MainTextureArea, item.textureArea);
  item.textureArea.z += properties.GetFloat(ShaderProperty::PanOffset);
  item.textureArea.w -= glm::fract(properties.GetFloat(ShaderProperty::PanSpeed) * Clock::Time());  // the picture moves up its surface
  item.colour = properties.GetColor(ShaderProperty::Color, item.colour);
  item.flash = properties.GetColor(ShaderProperty::Flash);
  item.visibility = properties.GetFloat(ShaderProperty::Visibility, 1);
  item.lightShare = properties.GetFloat(ShaderProperty::BlendWeight);
  item.bend = properties.GetFloat(ShaderProperty::Bend);
  // The line around a target takes the place of the material's own.
  const float outline = properties.GetFloat(ShaderProperty::OutlineSlider);
  // A missing switch counts as on. Set to 0 it removes the material's outline too, while a slider
  // of 0 leaves that one as it is.
  if (properties.GetFloat(ShaderProperty::OutlineSwitch, 1) == 0) {
    item.rimWidth = 0;
  } else if (outline > 0) {
    item.rimColour = properties.GetColor(ShaderProperty::OutlineColor);
    item.rimWidth = outline;
  }
  return item;
}

void Renderer::Show(Picture& picture) { Write(guest.Choose(*this, picture)); }

Bounds MeshRenderer::ShapeBounds() const {
  if (mesh) return mesh->Bounds();
  // Half sizes, to match the shapes that MakeShape returns: the capsule is two units high and the
  // plane has no height.
  const vec3 half = shape == ShapeKind::Capsule ? vec3(0.5f, 1, 0.5f) : shape == ShapeKind::Plane ? vec3(0.5f, 0, 0.5f) : vec3(0.5f);
  return {vec3(0), shape == ShapeKind::None ? vec3(0) : half};
}

void MeshRenderer::Write(Picture& picture) { WriteParts(picture); }

void MeshRenderer::WriteParts(Picture& picture, std::uint32_t firstBone, std::uint32_t boneCount) {
  const auto write = [&](const Mesh::Shown& part) {
    Picture::Item item = MakeItem(part.material);
    item.mesh = part.id;
    item.colour = item.colour * colour;
    item.firstBone = firstBone;
    item.boneCount = boneCount;
    if (item.visibility > 0) picture.items.push_back(item);
  };
  if (mesh) {
    for (const Mesh::Shown& part : mesh->Show()) write(part);
  } else if (shape != ShapeKind::None) {
    MeshId& id = Single<ShownShapes>().ids[static_cast<std::size_t>(shape)];
    // The id is a reference into the shared table, so a kind is made once and then serves all
    // renderers.
    if (id == 0) id = Single<DrawResources>().AddMesh(MakeShape(shape));
    write({.id = id, .material = 0});
  }
  if (shadow > 0)
    picture.shadows.push_back({.position = Transform()->Position(),
                               .radius = shadow * Transform()->WorldScale().x,
                               .layer = static_cast<std::uint8_t>(Host()->Layer())});
}

void SkinnedMeshRenderer::FindBones() {
  boundMesh = Mesh();
  bones.assign(boundMesh->Bones().size(), {});
  Engine::Transform* root = rootBone ? rootBone.Get() : Transform()->Parent() ? Transform()->Parent() : Transform();
  // Its own come first: two figures may have one parent.
  for (Engine::Transform* from : {rootBone ? root : Transform(), root})
    FindNearest(*from->Host(), [this](SceneObject& object) {
      // Filled places are skipped, so the first object found with a name keeps it.
      for (std::size_t i = 0; i < bones.size(); ++i)
        if (!bones[i] && boundMesh->Bones()[i].name == object.Name()) bones[i] = object.Transform();
      return false;
    });
}

void SkinnedMeshRenderer::Write(Picture& picture) {
  if (!Mesh()) return WriteParts(picture);
  // Names are searched only when the mesh or its number of bones changes, not every frame.
  if (boundMesh != Mesh() || bones.size() != Mesh()->Bones().size()) FindBones();
  // Taken before the bones are added: with 40 already in the picture, this figure's begin at 40.
  const auto first = static_cast<std::uint32_t>(picture.bones.size());
  const mat4 toOwn = Transform()->WorldToLocal();
  for (std::size_t i = 0; i < bones.size(); ++i) {
    // Read from the right: from the mesh's space into the bone's, out to the world, and back into
    // this object's own, because the item's world matrix is still to come. Transposed, the first
    // three columns are the rows to keep; the fourth row of such a matrix is 0, 0, 0, 1.
    const mat4 rows = bones[i] ? glm::transpose(toOwn * bones[i]->LocalToWorld() * boundMesh->Bones()[i].bindPose) : mat4(1);
    picture.bones.push_back({rows[0], rows[1], rows[2]});
  }
  WriteParts(picture, first, bones.size());
}

Bounds SpriteRenderer::ShapeBounds() const {
  if (!sprite) return {};
  const vec2 size = sprite->Size();
  // The pivot is a share of the size and lies at the origin: size 2 by 4 with pivot (0.5, 0) gives
  // centre (0, 2) and extents (1, 2).
  return {vec3(size * (0.5f - sprite->Pivot()), 0), vec3(size * 0.5f, 0)};
}

// Does not go through MakeItem, so materials and the property block have no say here.
void SpriteRenderer::Write(Picture& picture) {
  if (!sprite || !sprite->Texture() || colour.a <= 0) return;
  const Engine::Bounds place = ShapeBounds();
  const Rect uv = sprite->UvArea();
  const mat4& toWorld = Transform()->LocalToWorld();
  const PackedColour packed = Pack(colour);
  const auto corners =
      picture.world.Add({.texture = sprite->Texture()->Id(), .layer = static_cast<std::uint8_t>(Host()->Layer()), .order = DrawOrder()}, 1);
  const auto corner = [&](float x, float y) {
    const vec3 at = place.centre + place.extents * vec3(x * 2 - 1, y * 2 - 1, 0);
    return Picture::Vertex{.position = vec3(toWorld * vec4(at, 1)), .uv = uv.min + uv.Size() * vec2(x, y), .colour = packed};
  };
  // Round the edge from the lower left: up, across, down.
  corners[0] = corner(0, 0);
  corners[1] = corner(0, 1);
  corners[2] = corner(1, 1);
  corners[3] = corner(1, 0);
}

}  // namespace Engine
