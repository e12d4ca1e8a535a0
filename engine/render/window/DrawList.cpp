#include "engine/render/window/DrawList.h"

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
  explicit Frustum(const mat4& toClip) {
    const mat4 rows = glm::transpose(toClip);
    sides = {rows[3] + rows[0], rows[3] - rows[0], rows[3] + rows[1], rows[3] - rows[1], rows[3] + rows[2], rows[3] - rows[2]};
    for (vec4& side : sides) side /= std::max(glm::length(vec3(side)), std::numeric_limits<float>::min());
  }
  // What reaches so far from its middle along each of its axes.
  bool Sees(vec3 centre, const glm::mat3& reach) const {
    return std::ranges::none_of(sides, [&](const vec4& side) {
      const vec3 towards = glm::abs(vec3(side) * reach);
      return glm::dot(vec3(side), centre) + side.w < -(towards.x + towards.y + towards.z);
    });
  }
  bool Sees(vec3 centre, float radius) const {
    return std::ranges::none_of(sides, [&](const vec4& side) { return glm::dot(vec3(side), centre) + side.w < -radius; });
  }
  std::array<vec4, 6> sides;
};

DrawList::Look LookOf(const Picture::Item& item, std::uint8_t level) {
  return {.mesh = item.mesh,
          .texture = item.texture,
          .level = level,
          .shading = item.shading,
          .isSkinned = item.boneCount > 0,
          .isMirrored = glm::determinant(glm::mat3(item.world)) < 0,
          .isTwoSided = item.isTwoSided,
          .isLit = item.lit,
          .adds = item.surface == Picture::Item::Surface::Add};
}

// Where the bones have taken a mesh, roughly: around all places that they would take its middle to.
Bounds PosedBounds(const Bounds& shaped, std::span<const Picture::Bone> bones) {
  if (bones.empty()) return shaped;
  const vec4 middle(shaped.centre, 1);
  vec3 min(std::numeric_limits<float>::max()), max = -min;
  for (const Picture::Bone& bone : bones) {
    const vec3 place(glm::dot(bone[0], middle), glm::dot(bone[1], middle), glm::dot(bone[2], middle));
    min = glm::min(min, place), max = glm::max(max, place);
  }
  return Bounds::FromCorners(min - shaped.extents, max + shaped.extents);
}

Colour HueOf(const Picture::Air& air) {
  const Colour light = air.skyLight + air.sun.value_or(Picture::Light{}).colour * 0.65f;
  return (light * (1 / std::max({light.r, light.g, light.b, 0.01f}))).WithAlpha(1);
}

bool IsMixed(const Picture::Item& item) { return item.surface != Picture::Item::Surface::Solid || item.colour.a < 1; }
bool IsMark(const Picture::Item& item) {
  return item.order >= DrawList::FirstOrderOfMarks && item.order < DrawList::FirstOrderOfMarks + 100;
}

}  // namespace

void DrawList::Build(const Picture& picture, const Picture::View& view, float pixelsHigh) {
  solid.clear();
  marks.clear();
  rims.clear();
  fading.clear();
  fadingRims.clear();
  mixed.clear();
  runs.clear();
  instances.clear();
  lightHue = HueOf(view.air);
  Sort(picture, view, pixelsHigh);

  const auto add = [&](std::span<const Entry> entries, Way way) {
    for (const Entry& entry : entries) Add(picture.items[entry.item], way, entry.look);
  };
  const auto isScenery = [](const Entry& entry) { return entry.look.shading != Picture::Shading::Toon; };
  const auto figures = marks.empty() ? solid.end() : std::ranges::stable_partition(solid, isScenery).begin();
  add({solid.begin(), figures}, Way::Solid);
  add(marks, Way::Mark);
  add({figures, solid.end()}, Way::Solid);
  add(rims, Way::Rim);
  solidRuns = runs.size();
  add(fading, Way::Veil);
  add(fadingRims, Way::FadingRim);
  add(fading, Way::Fading);
  AddMixed(picture);
}

void DrawList::Sort(const Picture& picture, const Picture::View& view, float pixelsHigh) {
  const mat4 toClip = view.projection * view.toCamera;
  const Frustum frustum(toClip);
  const vec4 depth = glm::transpose(view.toCamera)[2];
  const vec3 eye = glm::inverse(view.toCamera)[3];

  for (std::uint32_t i = 0; i < picture.items.size(); ++i) {
    const Picture::Item& item = picture.items[i];
    if (!(view.layers >> item.layer & 1) || item.visibility <= 0) continue;
    const DrawResources::MeshEntry* mesh = picture.resources->FindMesh(item.mesh);
    if (!mesh) continue;

    const Bounds bounds = PosedBounds(mesh->bounds, std::span(picture.bones).subspan(item.firstBone, item.boneCount));
    vec3 centre = item.world * vec4(bounds.centre, 1);
    const vec2 away(centre.x - eye.x, centre.z - eye.z);
    centre.y -= item.bend * glm::dot(away, away);
    const vec3 stretch(glm::length(vec3(item.world[0])), glm::length(vec3(item.world[1])), glm::length(vec3(item.world[2])));
    const vec3 half = bounds.extents * stretch;
    // The box of scenery that is seen past its edge would be drawn in vain. Bends and outlines reach out of it.
    const bool isBoxed = item.bend == 0 && item.rimWidth == 0;
    const glm::mat3 reach(vec3(item.world[0]) * bounds.extents.x, vec3(item.world[1]) * bounds.extents.y,
                          vec3(item.world[2]) * bounds.extents.z);
    if (isBoxed ? !frustum.Sees(centre, reach) : !frustum.Sees(centre, glm::length(half))) continue;
    // Its middle measure: of an arm or a post the thickness, in which it is round.
    const float size = std::max(std::min(half.x, half.y), std::min(std::max(half.x, half.y), half.z));

    const float distance = glm::dot(vec3(depth), centre) + depth.w;
    const float shrink = glm::dot(glm::transpose(view.projection)[3], vec4(0, 0, distance, 1));
    const float pixels = size * view.projection[1][1] * pixelsHigh * 0.5f / std::max(shrink, 0.001f);
    const std::uint8_t level = LevelOf(mesh->shape.get(), pixels);
    if (IsMixed(item)) {
      if (IsMark(item))
        marks.push_back({false, true, LookOf(item, level), i});
      else
        mixed.push_back({item.order, distance, i, false, level});
      continue;
    }
    // Grounds go first: their many pixels are being filled while the corners of the rest are still reckoned.
    const bool isSmall = pixels < pixelsHigh * 0.5f;
    const Entry entry{item.isBackdrop, isSmall, LookOf(item, level), i};
    (item.visibility < 1 ? fading : solid).push_back(entry);
    // Of the whole mesh: only its corners hang together where the line runs round them.
    if (item.rimWidth > 0) (item.visibility < 1 ? fadingRims : rims).push_back({false, isSmall, LookOf(item, 0), i});
  }
  for (std::uint32_t i = 0; i < picture.world.batches.size(); ++i) {
    const Picture::Batch& batch = picture.world.batches[i];
    if (!(view.layers >> batch.layer & 1) || batch.count == 0) continue;
    const vec3 place = picture.world.vertices[batch.first * 4].position;
    mixed.push_back({batch.order, glm::dot(vec3(depth), place) + depth.w, i, true, 0});
  }

  for (std::vector<Entry>* entries : {&solid, &rims, &fading, &fadingRims})
    std::ranges::sort(*entries, {}, [](const Entry& entry) { return std::tie(entry.isBackdrop, entry.isSmall, entry.look, entry.item); });
  std::ranges::sort(marks, {}, [&](const Entry& mark) { return std::pair(picture.items[mark.item].order, mark.item); });
  std::ranges::sort(mixed, {}, [](const Mixed& one) { return std::tuple(one.order, -one.distance, one.isQuads, one.number); });
}

void DrawList::AddMixed(const Picture& picture) {
  for (const Mixed& one : mixed) {
    if (!one.isQuads) {
      const Picture::Item& item = picture.items[one.number];
      Add(item, Way::Mixed, LookOf(item, one.level));
      continue;
    }
    const Picture::Batch& batch = picture.world.batches[one.number];
    runs.push_back({{.texture = batch.texture, .adds = batch.blend == Picture::Blend::Add}, Way::Quads, batch.first, batch.count});
  }
}

void DrawList::Add(const Picture::Item& item, Way way, const Look& look) {
  if (runs.empty() || runs.back().way != way || static_cast<const Look&>(runs.back()) != look)
    runs.push_back({look, way, static_cast<std::uint32_t>(instances.size()), 0});
  ++runs.back().count;

  const mat4 rows = glm::transpose(item.world);
  Instance& instance = instances.emplace_back();
  instance.rows = {rows[0], rows[1], rows[2]};
  instance.textureArea = item.textureArea;
  instance.finish = vec4(item.isFogged ? 1 : 0, item.rimLight, item.firstBone, 0);
  if (way == Way::Rim || way == Way::FadingRim) {
    // The line goes last: it alone tells the shape of what is half gone.
    instance.colour = item.rimColour.WithAlpha(std::min(2 * item.visibility, 1.0f));
    instance.flash = vec4(item.rimWidth, 0, 0, item.bend);
  } else {
    instance.colour = item.colour * Lerp(Colour::White, lightHue, item.lightShare).WithAlpha(item.visibility);
    instance.flash = vec4(item.flash.r, item.flash.g, item.flash.b, item.bend);
  }
}

}  // namespace Engine
