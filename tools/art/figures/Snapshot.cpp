/*
 * Draws a mesh into a square picture, triangle by triangle. The vertices are first posed by their
 * bones, turned and mirrored into the viewer's space, then scaled so that the picture spans -1 to
 * 1. The film keeps the nearest hit at three by three places in each pixel, so nearness and not
 * the order of the triangles decides what is seen, and lined triangles are exposed a second time
 * as their outline. Only then are the samples averaged to pixels with alpha.
 */
#include "tools/art/figures/Snapshot.h"

#include "tools/art/DeliveredModels.h"

namespace Radez::QV::Tools::Figures {
namespace {

using Engine::vec2;
using Engine::vec3;
using Engine::vec4;

constexpr int samplesASide = 3;         // of a pixel
// Added after the division by the reach, so a line is as thick in a close portrait as in a full
// figure: 1.9 pixels at 200 a side.
constexpr float outlineWidth = 0.019f;  // of the reach
constexpr vec3 shadeTint(0.8f, 0.7f, 0.84f), rimTint(1, 0.9f, 0.7f), outlineTint(0.34f, 0.22f, 0.34f);

// As the viewer has it: x to his right, z towards him.
struct SeenVertex {
  vec3 position, normal, colour;
  vec2 uv;
  float glow;
};

std::vector<SeenVertex> See(const Engine::MeshData& mesh, const SnapshotView& view) {
  // Bones beyond those of the view stay at rest. The mesh must have a bind pose for each bone the
  // view brings.
  const auto skinOf = [&](std::size_t bone) {
    return bone < view.bones.size() ? view.bones[bone] * mesh.bones[bone].bindPose : Engine::mat4(1);
  };
  constexpr vec3 facing(-1, 1, 1);
  std::vector<SeenVertex> seen;
  for (const Engine::MeshVertex& vertex : mesh.vertices) {
    const float share = static_cast<float>(vertex.otherShare) / 255;
    const Engine::mat4 skin = skinOf(vertex.bone) * (1 - share) + skinOf(vertex.otherBone) * share;
    const Engine::Colour colour = Engine::Unpacked(vertex.colour);
    // The focus is taken off before the turn, so it is a place in the figure and the figure turns
    // about it.
    seen.push_back({view.turn * (vec3(skin * vec4(vertex.position, 1)) - view.focus) * facing,
                    view.turn * Engine::Normalized(glm::mat3(skin) * vertex.normal) * facing,
                    {colour.r, colour.g, colour.b},
                    vertex.uv,
                    static_cast<float>(vertex.glow) / 255});
  }
  return seen;
}

// Brings what the picture shows between -1 and 1.
void FitIntoPicture(std::vector<SeenVertex>& vertices, float reach) {
  vec3 middle(0);
  if (reach <= 0) {
    vec3 lowest(std::numeric_limits<float>::max()), highest = -lowest;
    for (const SeenVertex& vertex : vertices) lowest = glm::min(lowest, vertex.position), highest = glm::max(highest, vertex.position);
    middle = (lowest + highest) / 2.0f;
    // A little more than half the larger side leaves a margin for the outline: the vertices reach
    // to 0.91 at most.
    reach = std::max({highest.x - lowest.x, highest.y - lowest.y, 1e-3f}) * 0.55f;
  }
  for (SeenVertex& vertex : vertices) vertex.position = (vertex.position - middle) / reach;
}

vec3 Lit(vec3 colour, vec3 normal, float glow) {
  static const vec3 sun = glm::normalize(vec3(-0.42f, 0.5f, 0.76f)), rim = glm::normalize(vec3(0.85f, 0.4f, -0.35f));
  const float light = glm::dot(normal, sun);
  // Full shade up to 0.1 and full light from 0.2 on make the two tones; the narrow step between
  // keeps their border smooth.
  vec3 lit = colour * glm::mix(shadeTint, vec3(0.96f + 0.07f * light), glm::smoothstep(0.1f, 0.2f, light));
  lit = glm::mix(lit, rimTint, 0.3f * glm::smoothstep(0.55f, 0.65f, glm::dot(normal, rim)));
  return glm::mix(lit, colour, glow);
}

class Film {
public:
  explicit Film(int pixels) : side(pixels * samplesASide), samples(static_cast<std::size_t>(side * side)) {}

  // The outline is the back of the figure, grown a little.
  void Expose(const SeenVertex& a, const SeenVertex& b, const SeenVertex& c, const Engine::Pixels* picture, bool isOutline) {
    const auto placeOf = [&](const SeenVertex& vertex) {
      const vec3 place = vertex.position + (isOutline ? vertex.normal * outlineWidth : vec3(0));
      return vec3(vec2(1 + place.x, 1 - place.y) * (static_cast<float>(side) / 2), place.z);
    };
    const auto area = [](vec2 from, vec2 to, vec2 point) {
      return (to.x - from.x) * (point.y - from.y) - (to.y - from.y) * (point.x - from.x);
    };
    const vec3 first = placeOf(a), second = placeOf(b), third = placeOf(c);
    const float whole = area(first, second, third);
    // Mirroring x and turning over y cancel out, so fronts have an area above 0. The grown figure
    // shows only its backs, which lie behind the fronts and so come into sight just past a rim.
    // Triangles without area go in both cases, before the division by it.
    if (isOutline ? whole >= 0 : whole <= 0) return;
    const glm::ivec2 from = glm::max(vec2(glm::min(first, glm::min(second, third))), vec2(0));
    const glm::ivec2 to = glm::min(vec2(glm::max(first, glm::max(second, third))), vec2(static_cast<float>(side - 1)));
    for (int y = from.y; y <= to.y; ++y)
      for (int x = from.x; x <= to.x; ++x) {
        const vec2 point = vec2(x, y) + 0.5f;
        // Also above 0 inside a back, as both areas are negative then.
        const vec3 shares = vec3(area(second, third, point), area(third, first, point), area(first, second, point)) / whole;
        if (shares.x < 0 || shares.y < 0 || shares.z < 0) continue;
        Sample& sample = samples[static_cast<std::size_t>(y * side + x)];
        const float nearness = glm::dot(shares, vec3(first.z, second.z, third.z));
        if (nearness <= sample.nearness) continue;
        const auto mixed = [&](auto value) { return a.*value * shares.x + b.*value * shares.y + c.*value * shares.z; };
        const Engine::Colour texel = picture ? ColourAt(*picture, mixed(&SeenVertex::uv)) : Engine::Colour::White;
        // Before the sample is written, so what lies behind a cut-out part still shows through.
        if (texel.a < 0.5f) continue;
        const vec3 colour = mixed(&SeenVertex::colour) * vec3(texel.r, texel.g, texel.b);
        sample = {vec4(isOutline ? colour * outlineTint : Lit(colour, Engine::Normalized(mixed(&SeenVertex::normal)), a.glow), 1),
                  nearness};
      }
  }

  Engine::Pixels Develop() const {
    Engine::Pixels picture{side / samplesASide, side / samplesASide, {}};
    for (int y = 0; y < picture.height; ++y)
      for (int x = 0; x < picture.width; ++x) {
        vec4 sum(0);
        for (int row = y * samplesASide; row < (y + 1) * samplesASide; ++row)
          for (int column = x * samplesASide; column < (x + 1) * samplesASide; ++column)
            sum += samples[static_cast<std::size_t>(row * side + column)].colour;
        // Dividing by the covered samples alone keeps an edge from darkening. With 3 of 9 covered
        // the colour is the mean of the 3, and the alpha byte is 85.
        const vec4 colour(vec3(sum) / std::max(sum.a, 1.0f), sum.a / (samplesASide * samplesASide));
        for (int channel = 0; channel < 4; ++channel)
          picture.bytes.push_back(static_cast<std::uint8_t>(std::clamp(colour[channel], 0.0f, 1.0f) * 255 + 0.5f));
      }
    return picture;
  }

private:
  struct Sample {
    vec4 colour{0};
    float nearness = std::numeric_limits<float>::lowest();
  };
  int side;
  std::vector<Sample> samples;
};

}  // namespace

Engine::Pixels TakeSnapshot(const Engine::MeshData& mesh, const SnapshotView& view, int pixelsASide) {
  std::vector<SeenVertex> vertices = See(mesh, view);
  FitIntoPicture(vertices, view.reach);
  Film film(pixelsASide);
  for (std::size_t first = 0; first < mesh.triangles.size(); first += 3) {
    const SeenVertex &a = vertices[mesh.triangles[first]], &b = vertices[mesh.triangles[first + 1]],
                     &c = vertices[mesh.triangles[first + 2]];
    const Engine::Pixels* picture = nullptr;
    // A part counts triangles, not corners. Material 1 takes the first picture, and material 0
    // none.
    for (const Engine::SubMesh& part : mesh.subMeshes)
      if (part.material > 0 && part.material <= view.pictures.size() && first / 3 >= part.first && first / 3 < part.first + part.count)
        picture = &view.pictures[part.material - 1];
    film.Expose(a, b, c, picture, false);
    if (mesh.vertices[mesh.triangles[first]].IsLined()) film.Expose(a, b, c, picture, true);
  }
  return film.Develop();
}

}  // namespace Radez::QV::Tools::Figures
