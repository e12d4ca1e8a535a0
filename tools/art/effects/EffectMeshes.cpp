/*
 * Builds the shapes of the effects in code, as meshes whose colour and alpha sit in their
 * vertices. Most grow from two roots: Strips, which bends a sheet of bands by a function and takes
 * the alpha from the bands, and Filled, which fills an outline with triangles. Small helpers
 * repeat, fade and turn what these give, upright shapes first and those on the ground made from
 * them by Lying. MakeEffectMeshes gathers the results by name, and EffectMeshes keeps that one map
 * for the whole run.
 */
#include "tools/art/effects/EffectMeshes.h"

namespace Radez::QV::Tools {
namespace {

using Engine::MeshVertex;

// Half a turn in radians; Around doubles it, and Crescent uses it for one arch of a sine.
constexpr float halfRound = 3.14159265f;

// A row of a shape: where it lies across it, and how dense it is there.
struct Band {
  // What `at` measures is up to the function that places the corners: a radius in Rings, a height
  // in Curtain, a share of the width in Crescent.
  float at, alpha;
};

// Clockwise from the top, in parts of a whole turn.
vec2 Around(float part) { return {std::sin(part * 2 * halfRound), std::cos(part * 2 * halfRound)}; }

// Strips between the bands. `place` gets how far along (0 to 1) and across a corner is.
MeshBuilder Strips(int steps, const std::vector<Band>& bands, const std::function<vec3(float along, float across)>& place) {
  // The rows of the sheet lie between the bands, so there must be at least two bands: three bands
  // make two rows.
  const auto last = static_cast<float>(bands.size() - 1);
  // Corners come as a fraction of the sheet and are rounded back to a band: with three bands, 0.5
  // * 2 gives band 1. The paint finds its band in the same way from uv.y, so it needs the sheet's
  // own position to be kept there.
  const auto bandAt = [&](float row) { return bands[static_cast<std::size_t>(std::lround(row * last))]; };
  return MeshBuilder::Sheet(steps, static_cast<int>(last), [&](vec2 at) { return place(at.x, bandAt(at.y).at); })
      .Paint([&](const MeshVertex& vertex) { return Colour::White.WithAlpha(bandAt(vertex.uv.y).alpha); });
}

// Rings about the middle, upright. The outline gives the radius for each step round.
MeshBuilder Rings(int steps, const std::vector<Band>& bands, const std::function<float(int step)>& outline = {}) {
  return Strips(steps, bands, [&](float along, float radius) {
    // The last corner lies on the first, so its step wraps to 0 and gets the same radius. With 8
    // steps, along = 1 gives step 8, which becomes 0; without that the ring would not close, and
    // an outline that looks up a list would run past its end.
    const int step = static_cast<int>(std::lround(along * steps)) % steps;
    return vec3(Around(along) * radius * (outline ? outline(step) : 1), 0);
  });
}

// Two steps for each length: even ones reach out to a tip, odd ones fall back to the waist. Four
// lengths make 8 steps, and step 2, a quarter turn clockwise from the top, takes lengths[1].
MeshBuilder Spikes(const std::vector<float>& lengths, float waist, const std::vector<Band>& bands = {{0, 1}, {1, 1}}) {
  return Rings(static_cast<int>(lengths.size()) * 2, bands, [&](int step) { return step % 2 ? waist : lengths[step / 2]; });
}

// For outlines that no ring or strip can give, hollow ones too, such as the bolt and the dart's
// head. The colour is the same at all corners, so any shading is painted on afterwards.
MeshBuilder Filled(const std::vector<vec2>& outline, const Colour& colour = Colour::White) {
  MeshBuilder shape;
  for (const auto& [a, b, c] : Triangulate(outline)) shape.AddTriangle({outline[a], 0}, {outline[b], 0}, {outline[c], 0}, colour);
  return shape;
}

// A quarter turn about x, which lays what pointed up along z. The mesh is taken by value, so that
// glow and burst can be used upright and lying.
MeshBuilder Lying(MeshBuilder upright) { return upright.Turn({90, 0, 0}); }

// Turns about z, the axis that upright shapes face along, so it has to come before Lying. Each
// turn starts from a fresh copy, since turning one piece again and again would add the angles up.
MeshBuilder Repeated(const MeshBuilder& piece, int times) {
  MeshBuilder all;
  for (int i = 0; i < times; ++i) all.Add(MeshBuilder(piece).Turn({0, 0, 360.0f * i / times}));
  return all;
}

// Multiplies the alpha that is there already, so the fade across the bands stays. It reads uv.x,
// so it suits shapes from Strips, where that runs from 0 to 1 along the sheet.
MeshBuilder FadedAlong(MeshBuilder shape, const std::function<float(float along)>& alpha) {
  return shape.Paint([&](const MeshVertex& vertex) { return Engine::Unpacked(vertex.colour) * Colour(1, 1, 1, alpha(vertex.uv.x)); });
}

// What a blade leaves: thin where it began, widest just behind its head, which is clockwise.
MeshBuilder Crescent(float turns, float width, float innerAlpha) {
  const auto place = [=](float along, float across) {
    // The power pushes the widest place towards the head: the sine peaks where along^1.9 is 0.5,
    // at about 0.69 instead of the middle. At both ends it is 0, so the crescent runs out to
    // points.
    const float swell = std::sin(halfRound * std::pow(along, 1.9f));
    // The outer edge stays at radius 1 and just the inner one moves: a width of 0.2 brings it to
    // 0.8 at the widest place. For 0.6 turns the arc goes from 0.33 of a turn before the top to
    // 0.27 after it.
    return vec3(Around((along - 0.55f) * turns) * (1 - width * swell * across), 0);
  };
  // The tail fades in over the first third, and from there on the bands alone set the alpha.
  return FadedAlong(Strips(16, {{0, 1}, {0.45f, 1}, {1, innerAlpha}}, place), [](float along) { return std::min(along * 3, 1.0f); });
}

// The radius is that of the outer edge; the width goes inwards, so a hoop of radius 1 stays within
// one metre.
MeshBuilder Hoop(float radius, float width) { return Rings(40, {{radius - width, 1}, {radius, 1}}); }

// The two points must differ, as a way of no length cannot be normalized. Half the width goes to
// each side of the line.
MeshBuilder Stroke(vec2 from, vec2 to, float width) {
  const vec2 way = glm::normalize(to - from), aside = vec2(way.y, -way.x) * width / 2.0f;
  return Filled({from - aside, to - aside, to + aside, from + aside});
}

// The compass rose that every skyfarer's magic stands on.
MeshBuilder Sigil() {
  MeshBuilder sigil = Hoop(1, 0.05f);
  sigil.Add(Hoop(0.8f, 0.02f)).Add(Hoop(0.3f, 0.025f));
  // These diamonds reach from 0.83 to 0.92, which fits between the hoop that ends at 0.8 and the
  // one that begins at 0.95.
  sigil.Add(Repeated(Filled({{0, 0.83f}, {0.04f, 0.875f}, {0, 0.92f}, {-0.04f, 0.875f}}), 16));
  // Each stroke spans three eighths of a turn, so eight of them, 45 degrees apart, close into a
  // star of eight points. Their middles pass at 0.79 * cos(67.5°), about 0.3 from the centre, and
  // so touch the innermost hoop.
  return sigil.Add(Repeated(Stroke(Around(0) * 0.79f, Around(0.375f) * 0.79f, 0.022f), 8));
}

MeshBuilder Sight() {
  // The arc runs from 0.045 to 0.205 of a turn, the middle of its quarter. The four copies leave
  // gaps about the top, the right, the foot and the left, where the arrowheads sit and point
  // inwards.
  MeshBuilder bracket =
      Strips(8, {{0.925f, 1}, {1, 1}}, [](float along, float radius) { return vec3(Around(0.045f + along * 0.16f) * radius, 0); });
  return Repeated(bracket.Add(Filled({{0, 0.86f}, {0.11f, 1.1f}, {0, 1.04f}, {-0.11f, 1.1f}})), 4);
}

MeshBuilder Puff() {
  // Both waves must fit the 24 steps of the ring, or a seam would show at the top: the first
  // repeats after 4 steps and gives six lumps, the second after 12 and makes them uneven.
  const auto lumps = [](int step) {
    return 0.82f + 0.18f * std::abs(std::sin(step * halfRound / 4)) + 0.1f * std::sin(step * halfRound / 6);
  };
  return Rings(24, {{0, 1}, {1, 1}}, lumps).Paint(Colour(0.72f, 0.68f, 0.8f), Colour::White);
}

// Paper, brightest just above its flame, in a haze of its own light.
MeshBuilder SkyLantern() {
  MeshBuilder paper = Filled(
      {{0, 1}, {0.42f, 0.9f}, {0.66f, 0.6f}, {0.66f, 0.2f}, {0.4f, -0.8f}, {-0.4f, -0.8f}, {-0.66f, 0.2f}, {-0.66f, 0.6f}, {-0.42f, 0.9f}});
  paper.Paint(Colour(1, 1, 0.85f), Colour(1, 0.62f, 0.3f));
  // The haze is tinted by multiplying, so that the fade from 0.5 to 0 in its bands survives. It
  // goes into the mesh before the paper, which lies in the same plane and belongs over it.
  MeshBuilder haze = Rings(8, {{0.35f, 0.5f}, {2.2f, 0}});
  haze.Paint([](const MeshVertex& vertex) { return Engine::Unpacked(vertex.colour) * Colour(1, 0.72f, 0.35f); });
  return haze.Add(paper).Add(Filled({{0.3f, -0.72f}, {0.2f, -0.92f}, {-0.2f, -0.92f}, {-0.3f, -0.72f}, {0, -0.6f}}));
}

// A metre of the light that bars a way: dense at its foot, with a row of diamonds, and fading upwards.
MeshBuilder Curtain() {
  // Centred on its origin and exactly a metre wide, so that curtains set a metre apart join
  // without a gap. The diamonds at -0.25 and 0.25 then keep an even half metre from one curtain to
  // the next.
  MeshBuilder curtain = Strips(1, {{0, 0.75f}, {0.3f, 0.3f}, {1, 0}}, [](float side, float up) { return vec3(side - 0.5f, up, 0); });
  for (const float x : {-0.25f, 0.25f})
    curtain.Add(Filled({{x, 0.62f}, {x + 0.08f, 0.52f}, {x, 0.42f}, {x - 0.08f, 0.52f}}, Colour::White.WithAlpha(0.8f)));
  return curtain.Add(Stroke({-0.5f, 0.33f}, {0.5f, 0.33f}, 0.02f));
}

// Lines that rush to the middle, of uneven lengths.
MeshBuilder Rays() {
  MeshBuilder rays;
  constexpr int count = 26;
  for (int i = 0; i < count; ++i) {
    // Sines of the index stand in for chance, so the mesh comes out the same at each build. A ray
    // strays from its place by 0.35 of a step at most, which keeps the rays in order, and its half
    // width stays between 0.001 and 0.007 of a turn.
    const float part = (i + 0.35f * std::sin(i * 2.4f)) / count, width = 0.004f + 0.003f * std::sin(i * 4.1f);
    rays.AddTriangle({.position = vec3(Around(part) * (0.24f + 0.1f * std::sin(i * 1.7f)), 0), .colour = Engine::Pack({1, 1, 1, 0.3f})},
                     {.position = vec3(Around(part - width), 0)}, {.position = vec3(Around(part + width), 0)});
  }
  return rays;
}

// Soft shafts of light from the middle, no two alike.
MeshBuilder Beams() {
  MeshBuilder beams;
  constexpr int count = 13;
  for (int i = 0; i < count; ++i) {
    const float part = (i + 0.25f * std::sin(i * 2.9f)) / count, width = 0.016f + 0.008f * std::sin(i * 4.3f),
                length = 0.8f + 0.2f * std::cos(i * 2.1f);
    // At out = 0 both corners fall on the middle, which makes the strip a wedge. It opens
    // clockwise from `part` by twice the width, at most 0.048 of a turn.
    beams.Add(Strips(1, {{0, 1}, {0.45f, 0.55f}, {1, 0}},
                     [=](float side, float out) { return vec3(Around(part + side * 2 * width) * out * length, 0); }));
  }
  return beams;
}

// What a lamp leaves on water: its shine, and dashes that come nearer from below it, each narrower and paler.
MeshBuilder Gleam() {
  MeshBuilder gleam = Rings(12, {{0, 0.6f}, {0.45f, 0.25f}, {1, 0}}).Scale({0.8f, 0.6f, 1});
  constexpr int count = 6;
  for (int i = 0; i < count; ++i) {
    // `left` falls from 1 to 1/6. For i = 3 it is 0.5, so that dash is 0.35 * 0.8 = 0.28 to each
    // side and lies 0.5 below the lamp. Scaling has to come before moving, or it would shrink the
    // distance as well.
    const float left = 1 - static_cast<float>(i) / count, aside = 0.05f * std::sin(i * 2.3f);
    gleam.Add(Rings(10, {{0, left}, {0.5f, 0.8f * left}, {1, 0}})
                  .Scale({(0.2f + 0.3f * left) * (i % 2 ? 0.8f : 1), 0.085f, 1})
                  .Move({aside, -static_cast<float>(i) / count, 0}));
  }
  return gleam;
}

MeshBuilder Square(const std::vector<Band>& bands) {
  // The eighth of a turn puts the four corners on the diagonals, where taking the signs turns
  // (0.7, 0.7) into (1, 1). A band's `at` is thus half the side of a square.
  return Strips(4, bands, [](float along, float radius) { return vec3(glm::sign(Around(along + 0.125f)) * radius, 0); });
}

// An open wall about the upright axis, a metre high, that fades towards its top.
MeshBuilder Wall(int steps, float flare, const std::function<float(int step)>& height) {
  return Strips(steps, {{0, 1}, {0.35f, 0.7f}, {1, 0}}, [&](float along, float up) {
    // The step is not wrapped as in Rings, so a height has to give the same for the last step as
    // for 0, or the wall does not close. The crown's 24 does: both give 1.
    const float reached = up * height(static_cast<int>(std::lround(along * steps)));
    // The flare follows the height reached, so tall points lean out further: at 0.45 a point of
    // height 1 ends at radius 1.45, one of 0.35 at about 1.16.
    const vec2 out = Around(along) * (1 + flare * reached);
    return vec3(out.x, reached, out.y);
  });
}

// A flat shape that points up, and its twin across it, both pointing forwards: seen from any side.
MeshBuilder Crossed(const MeshBuilder& upright) { return Lying(upright).Add(Lying(upright).Turn({0, 0, 90})); }

MeshBuilder Streak() {
  // Half as wide as 0.1 at its clear tail, 0.82 at the second band, then drawn to a point. The
  // comparison with 1 is exact because `up` is the band's own number, not one worked out.
  return Strips(1, {{0, 0}, {0.72f, 1}, {1, 1}},
                [](float side, float up) { return vec3((side * 2 - 1) * (up == 1 ? 0 : 0.1f + up), up, 0); });
}

std::map<std::string, MeshBuilder> MakeEffectMeshes() {
  const Colour underside(0.6f, 0.55f, 0.7f);
  const MeshBuilder glow = Rings(10, {{0, 1}, {0.45f, 0.4f}, {1, 0}}), shock = Rings(32, {{0.68f, 0}, {0.93f, 0.85f}, {1, 1}});
  const MeshBuilder burst = Spikes({1, 0.62f, 0.9f, 0.55f, 1, 0.7f, 0.85f, 0.58f, 0.95f, 0.66f}, 0.34f);
  const MeshBuilder head = Filled({{0, 1},
                                   {0.2f, 0.45f},
                                   {0.04f, 0.55f},
                                   {0.04f, -0.6f},
                                   {0.16f, -1},
                                   {0, -0.85f},
                                   {-0.16f, -1},
                                   {-0.04f, -0.6f},
                                   {-0.04f, 0.55f},
                                   {-0.2f, 0.45f}});
  // The names are an interface: each becomes a file in resources/Effects, and an effect's `mesh`
  // is checked against them, so a new name here needs the descriptions changed too. Two entries of
  // one name would leave just one in the map.
  return {
      // Upright, for the camera
      {"glow", glow},
      {"dot", Rings(14, {{0, 1}, {1, 1}})},
      {"halo", Rings(64, {{0.82f, 0}, {0.95f, 1}, {1, 1}})},
      {"bubble", Rings(14, {{0, 0.15f}, {0.75f, 0.4f}, {0.8f, 1}, {1, 1}})},
      {"star", Spikes({1, 0.75f, 1, 0.75f}, 0.2f)},
      {"flare", Rings(16, {{0, 0.9f}, {0.2f, 0.45f}, {0.55f, 0}}).Add(Spikes({1, 0.75f, 1, 0.75f}, 0.13f, {{0, 1}, {0.4f, 0.9f}, {1, 0}}))},
      {"burst", burst},
      {"spark", Filled({{0, 1}, {0.3f, 0.45f}, {0, -1}, {-0.3f, 0.45f}})},
      {"puff", Puff()},
      {"flame", Filled({{-0.12f, 1.15f},
                        {0.2f, 0.6f},
                        {0.24f, 0.15f},
                        {0.5f, 0.5f},
                        {0.62f, -0.2f},
                        {0.5f, -0.62f},
                        {0.2f, -0.85f},
                        {-0.2f, -0.85f},
                        {-0.52f, -0.6f},
                        {-0.62f, -0.2f},
                        {-0.55f, 0.25f},
                        {-0.34f, 0},
                        {-0.14f, 0.5f}})},
      {"leaf", Filled({{0, 1}, {0.4f, 0.4f}, {0.42f, -0.3f}, {0, -1}, {-0.3f, -0.3f}, {-0.34f, 0.4f}})},
      {"bolt", Filled({{0.3f, 1}, {0.02f, 0.22f}, {0.36f, 0.3f}, {-0.3f, -1}, {-0.02f, -0.12f}, {-0.36f, -0.2f}})},
      {"plus", Repeated(Filled({{0, 0}, {-0.3f, 0.3f}, {-0.3f, 1}, {0.3f, 1}, {0.3f, 0.3f}}), 4)},
      {"chevron", Filled({{0, 0.7f}, {0.9f, -0.1f}, {0.9f, -0.7f}, {0, 0.05f}, {-0.9f, -0.7f}, {-0.9f, -0.1f}})},
      {"lantern", SkyLantern()},
      {"curtain", Curtain()},
      {"rays", Rays()},
      {"sunburst", Beams()},
      {"frame", Square({{0.72f, 0}, {0.9f, 0.35f}, {1, 1}, {2.5f, 1}})},
      {"band", Strips(1, {{-1, 0}, {-0.7f, 1}, {0.7f, 1}, {1, 0}}, [](float side, float up) { return vec3(side * 2 - 1, up, 0); })},
      {"swish", Crescent(0.6f, 0.2f, 0.2f)},
      // Lying, forwards
      {"pool", Lying(glow)},
      {"shock", Lying(shock)},
      {"gleam", Lying(Gleam())},
      {"hoop", Lying(Hoop(1, 0.06f))},
      {"disc", Lying(Rings(40, {{0, 0.45f}, {1, 1}}))},
      {"splash", Lying(burst)},
      {"shine", Lying(Beams())},
      {"sigil", Lying(Sigil())},
      {"sight", Lying(Sight())},
      {"arc", Lying(Crescent(0.52f, 0.7f, 0))},
      {"edge", Lying(Crescent(0.5f, 0.22f, 1))},
      {"swirl", Lying(Repeated(Crescent(0.4f, 0.3f, 0), 3))},
      // A metre wide, from its origin a metre forwards; the lane stands upright, so that it can grow in height
      {"lane", Strips(1, {{0, 0.6f}, {1, 1}}, [](float side, float up) { return vec3(side - 0.5f, up, 0); })},
      {"rails", Lying(Stroke({-0.47f, 0}, {-0.47f, 1}, 0.06f).Add(Stroke({0.47f, 0}, {0.47f, 1}, 0.06f)))},
      {"lance", Crossed(Streak())},
      // Bodies
      {"column", Wall(12, 0, [](int) { return 1.0f; })},
      {"crown", Wall(24, 0.45f, [](int step) { return step % 2   ? 0.35f
                                                      : step % 4 ? 0.75f
                                                                 : 1.0f; })},
      {"dart", Crossed(head)},
      {"ball", MeshBuilder::Ball(vec3(2), 10).Paint(underside, Colour::White)},
      {"rock", MeshBuilder::Ball(vec3(2), 4).Roughen(0.25f, 7).Flat()},
      {"crystal", MeshBuilder::Lathe({{0, -0.3f}, {0.3f, 0.55f}, {0, 1}}, 4).Flat().Paint(underside, Colour::White)},
  };
}

}  // namespace

const std::map<std::string, MeshBuilder>& EffectMeshes() {
  // Built once, at the first call, and kept to the end of the run. PlanEffects counts on that: its
  // planned work holds references to these meshes.
  static const std::map<std::string, MeshBuilder> meshes = MakeEffectMeshes();
  return meshes;
}

}  // namespace Radez::QV::Tools
