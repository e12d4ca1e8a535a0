/*
 * Turns the items and quad batches of a picture into runs of instances for one view. Build empties
 * the lists, lets Sort drop what the view does not show and spread the rest over four lists, then
 * makes runs of them through Add and AddMixed. The order of these calls is the order of the runs:
 * solid items, rims, fading items, then mixed things by order and depth. Add can join an item only
 * to the last run, so Sort puts like items side by side.
 */
#include "engine/render/DrawList.h"

namespace Engine {
namespace {

// A mesh that covers fewer pixels from its middle to its edge shows the next stand-in: a ball may lose a pixel of its outline.
constexpr std::array SmallPixels{30.0f, 12.0f, 5.0f};

std::uint8_t LevelOf(const MeshShape* shape, float pixels) {
  std::uint8_t level = 0;
  for (; level < SmallPixels.size() && shape->small && pixels < SmallPixels[level]; ++level) shape = shape->small.get();
  return level;
}

// The sides of what a camera sees, pointing inwards.
struct Frustum {
  // A visible point has x, y and z between -w and w in clip space, so each side is the fourth row
  // of the matrix plus or minus another one. Dividing by the length of the normal turns the
  // results into world distances, which Sees can compare with a radius.
  explicit Frustum(const mat4& toClip) {
    const mat4 rows = glm::transpose(toClip);
    sides = {rows[3] + rows[0], rows[3] - rows[0], rows[3] + rows[1], rows[3] - rows[1], rows[3] + rows[2], rows[3] - rows[2]};
    for (vec4& side : sides) side /= std::max(glm::length(vec3(side)), std::numeric_limits<float>::min());
  }
  bool Sees(vec3 centre, float radius) const {
    for (const vec4& side : sides)
      if (glm::dot(vec3(side), centre) + side.w < -radius) return false;
    return true;
  }
  std::array<vec4, 6> sides;
};

// The sort key: mesh from bit 32, texture from bit 4, then mirrored, lit and the level in the
// lowest two bits, where Build reads it back. Texture 5, lit, at level 1 gives 80 + 4 + 1 = 85 in
// the lower half.
std::uint64_t Likeness(const Picture::Item& item, int level) {
  const bool isMirrored = glm::determinant(glm::mat3(item.world)) < 0;
  return std::uint64_t(item.mesh) << 32 | std::uint64_t(item.texture & 0xfffffff) << 4 | isMirrored << 3 | int(item.lit) << 2 | level;
}

bool IsMixed(const Picture::Item& item) { return item.surface != Picture::Item::Surface::Solid || item.colour.a < 1; }

}  // namespace

void DrawList::Build(const Picture& picture, const Picture::View& view, float pixelsHigh) {
  solid.clear();
  rims.clear();
  fading.clear();
  mixed.clear();
  runs.clear();
  instances.clear();
  Sort(picture, view, pixelsHigh);

  for (const Entry& entry : solid) Add(picture, Way::Solid, entry.item, entry.order & 3);
  for (const Entry& entry : rims) Add(picture, Way::Rim, entry.item, entry.order & 3);
  solidRuns = runs.size();
  // Fading items go in twice, and all their veils come before the first of them is drawn in its
  // colours.
  for (const Entry& entry : fading) Add(picture, Way::Veil, entry.item, entry.order & 3);
  for (const Entry& entry : fading) Add(picture, Way::Fading, entry.item, entry.order & 3);
  AddMixed(picture);
}

void DrawList::Sort(const Picture& picture, const Picture::View& view, float pixelsHigh) {
  const mat4 toClip = view.projection * view.toCamera;
  const Frustum frustum(toClip);
  const vec4 depth = glm::transpose(view.toCamera)[2];
  const vec3 eye = glm::inverse(view.toCamera)[3];

  for (std::uint32_t i = 0; i < picture.items.size(); ++i) {
    const Picture::Item& item = picture.items[i];
    if (!(view.layers >> item.layer & 1) || item.visibility <= 0 || item.mesh == 0 || item.mesh > picture.resources->Meshes().size())
      continue;
    const DrawResources::MeshEntry& mesh = picture.resources->Meshes()[item.mesh - 1];
    if (!mesh.shape) continue;

    vec3 centre = item.world * vec4(mesh.bounds.centre, 1);
    const vec2 away(centre.x - eye.x, centre.z - eye.z);
    // The bend lowers things by the square of their level distance from the eye: 0.001 at 100
    // units makes 10. The instance carries the same bend, so the test against the frustum has to
    // allow for it.
    centre.y -= item.bend * glm::dot(away, away);
    const vec3 stretch(glm::length(vec3(item.world[0])), glm::length(vec3(item.world[1])), glm::length(vec3(item.world[2])));
    const vec3 half = mesh.bounds.extents * stretch;
    if (!frustum.Sees(centre, glm::length(half))) continue;
    // Its middle measure: of an arm or a post the thickness, in which it is round.
    const float size = std::max(std::min(half.x, half.y), std::min(std::max(half.x, half.y), half.z));

    const float distance = glm::dot(vec3(depth), centre) + depth.w;
    // This is w in clip space, by which the projection divides. Half a unit with a projection
    // factor of 2, 1000 pixels high and w at 50, covers 10 pixels. The lower limit of 0.001 keeps
    // things at or behind the eye from dividing by zero or turning negative.
    const float shrink = glm::dot(glm::transpose(view.projection)[3], vec4(0, 0, distance, 1));
    const std::uint8_t level = LevelOf(mesh.shape.get(), size * view.projection[1][1] * pixelsHigh * 0.5f / std::max(shrink, 0.001f));
    if (IsMixed(item)) {
      mixed.push_back({item.order, distance, i, false, level});
      continue;
    }
    const Entry entry{Likeness(item, level), i};
    (item.visibility < 1 ? fading : solid).push_back(entry);
    // Of the whole mesh: only its corners hang together where the line runs round them.
    if (item.rimWidth > 0 && item.visibility == 1) rims.push_back({Likeness(item, 0), i});
  }
  for (std::uint32_t i = 0; i < picture.world.batches.size(); ++i) {
    const Picture::Batch& batch = picture.world.batches[i];
    if (!(view.layers >> batch.layer & 1) || batch.count == 0) continue;
    // Quads have four vertices each, and the first corner of the first quad stands for the depth
    // of the whole batch.
    const vec3 place = picture.world.vertices[batch.first * 4].position;
    mixed.push_back({batch.order, glm::dot(vec3(depth), place) + depth.w, i, true, 0});
  }

  // The sort is not stable by itself, so the item number settles ties and keeps like items in the
  // order of the picture.
  for (std::vector<Entry>* entries : {&solid, &rims, &fading})
    std::ranges::sort(*entries, {}, [](const Entry& entry) { return std::pair(entry.order, entry.item); });
  // Within one order the greatest depth comes first, so that nearer things blend over farther
  // ones. At equal depth items precede quads.
  std::ranges::sort(mixed, {}, [](const Mixed& one) { return std::tuple(one.order, -one.distance, one.isQuads, one.number); });
}

void DrawList::AddMixed(const Picture& picture) {
  for (const Mixed& one : mixed) {
    if (!one.isQuads) {
      Add(picture, Way::Mixed, one.number, one.level);
      continue;
    }
    const Picture::Batch& batch = picture.world.batches[one.number];
    // Here first and count are quads in the picture, while in the runs that Add makes they are
    // instances.
    runs.push_back({.way = Way::Quads,
                    .texture = batch.texture,
                    .adds = batch.blend == Picture::Blend::Add,
                    .first = batch.first,
                    .count = batch.count});
  }
}

void DrawList::Add(const Picture& picture, Way way, std::uint32_t number, int level) {
  const Picture::Item& item = picture.items[number];
  const Run run{.way = way,
                .mesh = item.mesh,
                .texture = item.texture,
                .level = static_cast<std::uint8_t>(level),
                .isMirrored = glm::determinant(glm::mat3(item.world)) < 0,
                .isLit = item.lit,
                .adds = item.surface == Picture::Item::Surface::Add};
  const auto isLike = [&run](const Run& last) {
    return last.way == run.way && last.mesh == run.mesh && last.texture == run.texture && last.level == run.level &&
           last.isMirrored == run.isMirrored && last.isLit == run.isLit && last.adds == run.adds;
  };
  // A run needs its instances in one unbroken row. That holds because each call appends exactly
  // one instance, and a new run begins at the current end.
  if (runs.empty() || !isLike(runs.back())) {
    runs.push_back(run);
    runs.back().first = instances.size();
  }
  ++runs.back().count;

  // Three rows are enough, since the last row of a world matrix is 0, 0, 0, 1.
  const mat4 rows = glm::transpose(item.world);
  Instance& instance = instances.emplace_back();
  instance.rows = {rows[0], rows[1], rows[2]};
  instance.textureArea = item.textureArea;
  if (way == Way::Rim) {
    instance.colour = item.rimColour;
    instance.flash = vec4(item.rimWidth, 0, 0, item.bend);
  } else {
    instance.colour = item.colour.WithAlpha(item.colour.a * item.visibility);
    instance.flash = vec4(item.flash.r, item.flash.g, item.flash.b, item.bend);
  }
}

}  // namespace Engine
