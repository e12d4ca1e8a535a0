/*
 * Lets a component that draws into a Picture appear within a canvas when it lies below one. Choose
 * hands it either the world's picture or one kept by a graphic that is added to the same object.
 * BuildMesh later turns that picture, models and loose vertices alike, into canvas corners in the
 * object's own space. Each call of Choose empties the graphic's picture, so the owner has to write
 * all of it again.
 */
#include "engine/render/CanvasGuest.h"

#include "engine/core/Single.h"
#include "engine/core/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"

namespace Engine {

// Shows what its guest wrote last.
class GuestGraphic : public Graphic {
  FIELDS(GuestGraphic)

public:
  Picture& Begin(Component& writer) {
    owner = &writer;
    written.Clear();
    Refresh();
    return written;
  }
  void OnLateFrame() override {
    // A writer that is disabled or gone may not call Begin again, so the graphic refreshes itself;
    // BuildMesh then adds nothing and the old picture disappears.
    if (!owner || !owner->IsActiveAndEnabled()) Refresh();
  }

protected:
  void BuildMesh(CanvasMesh& mesh) override {
    if (!owner || !owner->IsActiveAndEnabled()) return;
    const mat4 toOwn = Transform()->WorldToLocal();
    for (const Picture::Item& item : written.items) AddModel(mesh, item, toOwn * item.world);
    // Runs on from batch to batch, so the vertices must lie in the order of the batches, without
    // gaps.
    const Picture::Vertex* from = written.world.vertices.data();
    for (const Picture::Batch& batch : written.world.batches)
      for (Picture::Vertex& corner : mesh.Add(batch.texture, batch.count, batch.blend)) {
        corner = *from++;
        corner.position = toOwn * vec4(corner.position, 1);
      }
  }

private:
  // Its triangles from the farthest to the nearest; a lit one is darker where it is turned from the player.
  static void AddModel(CanvasMesh& mesh, const Picture::Item& item, const mat4& toOwn) {
    const MeshShape* shape = Single<DrawResources>().Mesh(item.mesh);
    if (!shape) return;
    std::vector<std::array<Picture::Vertex, 3>> triangles(shape->triangles.size() / 3);
    for (std::size_t i = 0; i < shape->triangles.size(); ++i) {
      const MeshVertex& vertex = shape->vertices[shape->triangles[i]];
      // The light direction has length 1, so a face turned to it gets 1, one side-on 0.7 and one
      // turned away 0.4.
      const float light =
          item.lit ? 0.7f + 0.3f * glm::dot(Normalized(vec3(item.world * vec4(vertex.normal, 0))), vec3(0, 0.6f, -0.8f)) : 1;
      triangles[i / 3][i % 3] = {.position = toOwn * vec4(vertex.position, 1),
                                 .uv = vertex.uv * vec2(item.textureArea) + vec2(item.textureArea.z, item.textureArea.w),
                                 .colour = Pack(Unpacked(vertex.colour) * item.colour * Colour(light, light, light, item.visibility))};
    }
    // Negated because the sort is ascending: a depth sum of 6 becomes -6 and comes before -3, the
    // farther triangle first.
    const auto nearness = [](const auto& corners) { return -(corners[0].position.z + corners[1].position.z + corners[2].position.z); };
    std::ranges::stable_sort(triangles, {}, nearness);
    const auto blend = item.surface == Picture::Item::Surface::Add ? Picture::Blend::Add : Picture::Blend::Mix;
    auto next = mesh.Add(item.texture, triangles.size(), blend).begin();
    for (const auto& corners : triangles)
      for (const int corner : {0, 1, 2, 2}) *next++ = corners[corner];
  }

  Ref<Component> owner;
  Picture written;
};
REGISTER(GuestGraphic)

namespace {

bool IsBelowCanvas(const Component& component) {
  for (Transform* place = component.Transform(); place; place = place->Parent())
    if (const RectTransform* rectangle = RectTransform::Of(place); rectangle && rectangle->Parts().Canvas) return true;
  return false;
}

}  // namespace

Picture& CanvasGuest::Choose(Component& owner, Picture& world) {
  // A model in a popup has a camera of its own.
  constexpr int modelLayer = 24;
  isOnCanvas = owner.Host()->Layer() != modelLayer && IsBelowCanvas(owner);
  if (isOnCanvas && !graphic) {
    // Noted and put back, so the object stays in place whatever adding the graphic does to its
    // position.
    const vec3 place = owner.Transform()->LocalPosition();
    graphic = owner.AddComponent<GuestGraphic>();
    graphic->SetTakesTouches(false);
    owner.Transform()->SetLocalPosition(place);
  }
  // Also called when the owner has left the canvas: this empties the graphic, which would
  // otherwise go on showing the old picture beside the one in the world.
  Picture* own = graphic ? &graphic->Begin(owner) : nullptr;
  return isOnCanvas ? *own : world;
}

}  // namespace Engine
