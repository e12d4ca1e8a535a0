/*
 * Builds a ridge of hills and a starry sky out of coloured quads, without any texture. Each
 * BuildMesh starts a new Chance from the seed and takes its random numbers from that one sequence,
 * so an added or dropped draw changes everything that is placed after it. Hills adds its firs and
 * houses first and the ground last, so that the ground covers their feet.
 */
#include "game/menus/scenery/Scenery.h"

#include <random>

#include "engine/ui/RectTransform.h"
#include "engine/ui/quads/CanvasMesh.h"
#include "engine/ui/quads/Shape.h"

namespace Radez::QV::UI {

REGISTER(Hills)
REGISTER(Stars)

namespace {

using Engine::Pack;
using Engine::PackedColour;
using Engine::Picture;

class Chance {
public:
  // Seeds 0 and 1 give the same sequence, because this engine cannot start from 0 and takes 1
  // instead.
  explicit Chance(int seed) : engine(static_cast<unsigned>(seed)) {}
  // Scales one number of the engine to the range: a draw at half of the engine's maximum makes
  // Between(0.6, 1.2) return 0.9.
  float Between(float from, float to) {
    return from + (to - from) * static_cast<float>(engine()) / static_cast<float>(std::minstd_rand::max());
  }

private:
  std::minstd_rand engine;
};

Colour Mix(const Colour& from, const Colour& to, float share) { return from * (1 - share) + to * share; }

// Bottom left, top left, top right, bottom right.
void PutShaded(Engine::CanvasMesh& mesh, std::array<vec2, 4> corners, std::array<PackedColour, 4> colours) {
  const std::span<Picture::Vertex> quad = mesh.Add(0, 1);
  for (std::size_t i = 0; i < 4; ++i) quad[i] = {.position = vec3(corners[i], 0), .colour = colours[i]};
}
void Put(Engine::CanvasMesh& mesh, std::array<vec2, 4> corners, const Colour& colour) {
  const PackedColour packed = Pack(colour);
  PutShaded(mesh, corners, {packed, packed, packed, packed});
}
void PutBox(Engine::CanvasMesh& mesh, vec2 min, vec2 max, const Colour& colour) {
  Put(mesh, {min, vec2(min.x, max.y), max, vec2(max.x, min.y)}, colour);
}

// A fir: three tiers, each narrower than the one below.
void PutFir(Engine::CanvasMesh& mesh, vec2 foot, float height, const Colour& colour) {
  // For a height of 100 the tiers start at 0, 26 and 52, are 24, 18.5 and 13 wide to each side,
  // and end at 48, 74 and 100. They overlap, and the last tip is exactly the height of the tree.
  for (int tier = 0; tier < 3; ++tier) {
    const float bottom = foot.y + height * 0.26f * static_cast<float>(tier), half = height * (0.24f - 0.055f * static_cast<float>(tier));
    const vec2 tip(foot.x, bottom + height * 0.48f);
    // The tip is given twice, which folds the quad into a triangle.
    Put(mesh, {vec2(foot.x - half, bottom), tip, tip, vec2(foot.x + half, bottom)}, colour);
  }
}

void PutHouse(Engine::CanvasMesh& mesh, vec2 foot, float size, const Colour& wall, const Colour& light, Chance& chance) {
  const float half = size * chance.Between(0.42f, 0.6f), eaves = foot.y + size * chance.Between(0.6f, 0.95f);
  // The wall reaches a whole size below the foot, so that no gap shows where the ground falls away
  // beside the house.
  PutBox(mesh, {foot.x - half, foot.y - size}, {foot.x + half, eaves}, wall);
  // The roof is a trapezoid that juts out a quarter beyond each wall. With size 40 it rises 24.8
  // above the eaves.
  Put(mesh,
      {vec2(foot.x - half * 1.25f, eaves), vec2(foot.x - half * 0.15f, eaves + size * 0.62f),
       vec2(foot.x + half * 0.15f, eaves + size * 0.62f), vec2(foot.x + half * 1.25f, eaves)},
      wall);
  const float pane = size * 0.17f;
  for (const float side : {-0.45f, 0.45f}) {
    // About one window in four stays dark. The draw is made for dark windows too, so both kinds
    // use up the same share of the sequence.
    if (chance.Between(0, 1) < 0.25f) continue;  // somebody sleeps already
    const vec2 middle(foot.x + half * side, eaves - size * 0.32f);
    PutBox(mesh, middle - vec2(pane * 0.8f, pane), middle + vec2(pane * 0.8f, pane), light);
  }
}

}  // namespace

// The three weights add up to 1, and 1 is taken off the sum, so the result lies between minus
// twice waveHeight and 0. With 60 the ridge runs 0 to 120 below the top of the area and never
// above it. waveLength must not be 0, since x is divided by it.
float Hills::HeightAt(float x) const {
  const float at = x / waveLength * 6.2832f, phase = static_cast<float>(seed) * 1.7f;
  return waveHeight *
         (0.55f * std::sin(at + phase) + 0.3f * std::sin(at * 2.3f + phase * 2.1f) + 0.15f * std::sin(at * 5.1f + phase * 0.7f) - 1);
}

void Hills::BuildMesh(Engine::CanvasMesh& mesh) {
  constexpr float step = 12, soft = 1.5f;
  const Engine::Rect& area = Rectangle()->Rect();
  const Colour crest = Color();
  Chance chance(seed);
  const auto place = [&] {
    const float x = chance.Between(area.min.x, area.max.x);
    return vec2(x, area.max.y + HeightAt(x));
  };
  for (int i = 0; i < firs; ++i) {
    const vec2 foot = place();
    // Sunk by 4, so that the flat bottom of a fir does not hang in the air on a slope.
    PutFir(mesh, foot - vec2(0, 4), firHeight * chance.Between(0.6f, 1.2f), crest);
  }
  for (int i = 0; i < houses; ++i) PutHouse(mesh, place(), houseSize * chance.Between(0.8f, 1.2f), crest, lightColor, chance);

  // The clear colour is the crest with alpha 0, not a transparent black, so the soft edge keeps
  // its hue while it fades.
  const PackedColour top = Pack(crest), bottom = Pack(footColor), clear = Pack(crest.WithAlpha(0));
  for (float x = area.min.x; x < area.max.x; x += step) {
    // The last strip is cut at the edge: an area 100 wide ends with a strip from 96 to 100.
    // Neighbouring strips take their shared height from the same x and so meet without a gap.
    const float end = std::min(x + step, area.max.x);
    const vec2 left(x, area.max.y + HeightAt(x)), right(end, area.max.y + HeightAt(end));
    PutShaded(mesh, {vec2(x, area.min.y), left, right, vec2(end, area.min.y)}, {bottom, top, top, bottom});
    // A thin band over the ridge fades out and hides the steps of the slanted edge.
    PutShaded(mesh, {left, left + vec2(0, soft), right + vec2(0, soft), right}, {top, clear, clear, top});
  }
}

void Stars::BuildMesh(Engine::CanvasMesh& mesh) {
  const Engine::Rect& area = Rectangle()->Rect();
  Chance chance(seed);
  for (int i = 0; i < count; ++i) {
    const float depth = chance.Between(0, 1), size = chance.Between(smallest, largest) * chance.Between(0.5f, 1);
    // Squaring the depth crowds the stars at the top: a draw of 0.5 lands a quarter of the way
    // down, so about half of them lie in the upper quarter.
    const vec2 middle(chance.Between(area.min.x, area.max.x), area.max.y - area.Size().y * depth * depth);
    // Between the graphic's own colour and a warmer one, and at least 0.35 as opaque as that
    // colour, so that no star vanishes entirely.
    const Colour light =
        Mix(Color(), Color() * Colour{1, 0.86f, 0.62f, 1}, chance.Between(0, 1)) * Colour{1, 1, 1, chance.Between(0.35f, 1)};
    // Left, top, right and bottom point: the quad stands on its corner as a diamond.
    Put(mesh, {middle - vec2(size * 0.5f, 0), middle + vec2(0, size * 0.5f), middle + vec2(size * 0.5f, 0), middle - vec2(0, size * 0.5f)},
        light);
  }
}

}  // namespace Radez::QV::UI
