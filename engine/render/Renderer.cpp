#include "engine/render/Renderer.h"

#include "engine/core/Single.h"
#include "engine/core/Transform.h"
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
  std::vector<Renderer*> all;
};

// The drawing half's numbers for meshes of the game: made when they are first shown.
struct ShownMeshes {
  struct Entry {
    MeshId id = 0;
    int revision = -1;
  };
  std::unordered_map<Ref<Mesh>, Entry> meshes;
  std::array<MeshId, 8> shapes{};
};

std::shared_ptr<const MeshShape> ShapeOf(const Mesh& mesh) {
  auto shape = std::make_shared<MeshShape>();
  for (std::size_t i = 0; i < mesh.Vertices().size(); ++i)
    shape->vertices.push_back({.position = mesh.Vertices()[i],
                               .normal = i < mesh.Normals().size() ? mesh.Normals()[i] : Axis::Up,
                               .uv = i < mesh.Uvs().size() ? mesh.Uvs()[i] : vec2(0)});
  shape->triangles.assign(mesh.Triangles().begin(), mesh.Triangles().end());
  return shape;
}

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

void WriteLights(Picture& picture) {
  for (const Ref<Light>& light : FindObjects<Light>()) {
    if (!light->IsActiveAndEnabled()) continue;
    const Colour colour = light->Colour();
    picture.lights.push_back(
        {.direction = light->Transform()->Forward(),
         .position = light->Transform()->Position(),
         .reach = light->Reach(),
         .colour = Colour(colour.r * light->Intensity(), colour.g * light->Intensity(), colour.b * light->Intensity(), 1)});
  }
  const SceneFog& fog = SceneFog::Current();
  picture.fog = {.on = fog.Enabled, .colour = fog.Colour, .start = fog.Start, .end = fog.End};
}

// Cameras first: canvases look for theirs among them.
const FrameLoop::Hook worldHook(
    Phase::Drawing,
    [] {
      if (!Screen::IsShown()) return;
      Picture& picture = Single<Picture>();
      for (const Camera* camera : CamerasInOrder()) picture.views.push_back(camera->View());
      if (Single<Renderers>().all.empty()) return;
      WriteLights(picture);
      for (Renderer* renderer : Single<Renderers>().all)
        if (renderer->IsActiveAndEnabled()) renderer->Write(picture);
    },
    0);

}  // namespace

void Renderer::OnCreated() { Single<Renderers>().all.push_back(this); }
void Renderer::OnDestroyed() { std::erase(Single<Renderers>().all, this); }

Bounds Renderer::Bounds() const {
  const Engine::Bounds local = LocalBounds();
  const mat4& toWorld = Transform()->LocalToWorld();
  const vec3 reach = glm::abs(vec3(toWorld[0])) * local.extents.x + glm::abs(vec3(toWorld[1])) * local.extents.y +
                     glm::abs(vec3(toWorld[2])) * local.extents.z;
  return {vec3(toWorld * vec4(local.centre, 1)), reach};
}

bool Renderer::IsVisible() const {
  if (!IsActiveAndEnabled()) return false;
  const std::uint32_t layer = 1u << Host()->Layer();
  const Engine::Bounds bounds = Bounds();
  return std::ranges::any_of(CamerasInOrder(),
                             [&](const Camera* camera) { return (camera->CullingMask() & layer) && camera->Sees(bounds); });
}

int Renderer::DrawOrder() const { return SortingLayers::ValueOf(sortingLayer) * 100'000 + sortingOrder; }

Picture::Item Renderer::MakeItem(std::size_t index) const {
  Picture::Item item{.world = Transform()->LocalToWorld(), .order = DrawOrder(), .layer = static_cast<std::uint8_t>(Host()->Layer())};
  if (const Ref<Material> material = index < sharedMaterials.size() ? sharedMaterials[index] : Ref<Material>()) {
    if (material->Texture()) item.texture = material->Texture()->Id();
    item.colour = material->Colour();
    item.textureArea = material->TextureArea();
    item.surface = static_cast<Picture::Item::Surface>(material->Surface());
    item.lit = material->IsLit();
  }
  if (properties.IsEmpty()) return item;
  if (const Ref<Texture> texture = properties.GetTexture(ShaderProperty::MainTexture)) item.texture = texture->Id();
  item.textureArea = properties.GetVector(ShaderProperty::MainTextureArea, item.textureArea);
  item.flash = properties.GetColor(ShaderProperty::Flash);
  item.visibility = properties.GetFloat(ShaderProperty::Visibility, 1);
  item.bend = properties.GetFloat(ShaderProperty::Bend);
  if (properties.GetFloat(ShaderProperty::OutlineSwitch, 1) != 0) {
    item.rimColour = properties.GetColor(ShaderProperty::OutlineColor);
    item.rimWidth = properties.GetFloat(ShaderProperty::OutlineSlider);
  }
  return item;
}

MeshId MeshRenderer::Id() const {
  auto& shown = Single<ShownMeshes>();
  auto& resources = Single<DrawResources>();
  if (!mesh) {
    MeshId& id = shown.shapes[static_cast<std::size_t>(shape)];
    if (id == 0 && shape != ShapeKind::None) id = resources.AddMesh(MakeShape(shape));
    return id;
  }
  ShownMeshes::Entry& entry = shown.meshes[mesh];
  if (entry.revision == mesh->Revision()) return entry.id;
  if (entry.id == 0) {
    entry.id = resources.AddMesh(ShapeOf(*mesh));
    mesh->WhenDestroyed().Subscribe([mesh = mesh] {
      auto& meshes = Single<ShownMeshes>().meshes;
      Single<DrawResources>().RemoveMesh(meshes[mesh].id);
      meshes.erase(mesh);
    });
  } else {
    resources.ChangeMesh(entry.id, ShapeOf(*mesh));
  }
  entry.revision = mesh->Revision();
  return entry.id;
}

Bounds MeshRenderer::ShapeBounds() const {
  if (mesh) return mesh->Bounds();
  const vec3 half = shape == ShapeKind::Capsule ? vec3(0.5f, 1, 0.5f) : shape == ShapeKind::Plane ? vec3(0.5f, 0, 0.5f) : vec3(0.5f);
  return {vec3(0), shape == ShapeKind::None ? vec3(0) : half};
}

void MeshRenderer::Write(Picture& picture) {
  Picture::Item item = MakeItem();
  item.mesh = Id();
  item.colour = {item.colour.r * colour.r, item.colour.g * colour.g, item.colour.b * colour.b, item.colour.a * colour.a};
  if (item.mesh != 0 && item.visibility > 0) picture.items.push_back(item);
  if (shadow > 0) picture.shadows.push_back({.position = Transform()->Position(), .radius = shadow, .layer = item.layer});
}

Bounds SpriteRenderer::ShapeBounds() const {
  if (!sprite) return {};
  const vec2 size = sprite->Size();
  return {vec3(size * (0.5f - sprite->Pivot()), 0), vec3(size * 0.5f, 0)};
}

void SpriteRenderer::Write(Picture& picture) {
  if (!sprite || !sprite->Texture()) return;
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
  corners[0] = corner(0, 0);
  corners[1] = corner(0, 1);
  corners[2] = corner(1, 1);
  corners[3] = corner(1, 0);
}

}  // namespace Engine
