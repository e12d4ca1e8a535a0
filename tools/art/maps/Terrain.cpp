/*
 * Turns an island's plan into one painted mesh, and makes the sea of clouds in which islands lie.
 * The top starts as a flat piece cut along the land's edge. Fields that are negative within a
 * region split it further, and whatever one cut takes is gone for the next, so the order of the
 * cuts decides which ground wins. Heights, normals and the light of the spots are added only when
 * a piece is laid. Cliffs, paving and ways come before the ground. Noise depends on the place and
 * the seed, but random draws come from one sequence, so that a further draw changes what is built
 * after it.
 */
#include "tools/art/maps/Terrain.h"

#include "tools/art/maps/Chance.h"

namespace Radez::QV::Tools::MapKit {
namespace {

using Engine::Lerp;
using Engine::MeshVertex;

class TerrainBuilder {
public:
  // Land, theme and spots are kept by reference and must outlive the builder. Build() gives its
  // mesh away, so a builder serves for one call.
  TerrainBuilder(const Land& land, const Theme& theme, const std::vector<Spot>& spots)
      : land(land), theme(theme), spots(spots), chance(land.seed + 3), lamplight(theme["light"]) {}

  MeshBuilder Build(float spacing) {
    Cutout top = land.Cut([&](vec2 point) { return land.ToEdge(point); }, spacing);
    // The outlines have to be read before the top is moved into AddGround(), which cuts it to
    // pieces.
    for (const Loop& edge : top.Outlines()) {
      AddFringe(edge);
      AddCliff(Paced(edge, 1.15f));
    }
    for (const Land::Floor& floor : land.floors)
      if (floor.isPaved) floor.shape.isRound ? PaveInRings(floor.shape) : PaveInRows(floor.shape);
    for (const Land::Way& way : land.ways) AddWay(way);
    // Last, so that only what lies on it leaves of it is filled.
    AddGround(std::move(top));
    return std::move(mesh);
  }

private:
  // `kind` chooses one of 16 noises that belong to this seed. It has to stay below 16: with seed
  // 2, a kind of 16 would read the same noise as seed 3 with kind 0.
  float Hills(vec2 point, float size, std::uint32_t kind) const { return Chance::Hills(point, size, land.seed * 16 + kind); }

  // The shadows of clouds lie on all that is level.
  float Dapple(vec2 point) const { return 0.09f - 0.3f * glm::smoothstep(0.3f, 0.75f, Hills(point, 6, 1)); }

  // With the shadows and the lamplight that fall there. Lamplight is glow, so it shows the more the darker the day is.
  MeshVertex Painted(vec3 position, vec3 normal, Colour colour) const {
    // Where spots overlap, the strongest counts and they do not add up, so the glow stays at 230
    // or below and fits its byte. Halfway out from a lantern `near` is 0.75, light 0.5625 and glow
    // 129. A shadow is at its full depth until `near` falls below 0.625, so it has a dark core and
    // a soft rim.
    float shade = 0, light = 0;
    for (const Spot& spot : spots) {
      const float x = position.x - spot.centre.x, z = position.z - spot.centre.y;
      const float near = 1 - (x * x + z * z) / (spot.radius * spot.radius);
      if (near <= 0) continue;
      if (spot.isLight)
        light = std::max(light, near * near);
      else
        shade = std::max(shade, std::min(near * 1.6f, 1.0f));
    }
    // Lamplight weakens the shadow before it adds its own tint, so a shadow vanishes right below a
    // lantern.
    colour = Lerp(Toned(colour, -0.46f * shade * (1 - light)), lamplight * Colour{1, 0.78f, 0.62f}, 0.48f * light);
    return {.position = position, .normal = normal, .colour = Engine::Pack(colour), .glow = static_cast<std::uint8_t>(light * 230)};
  }

  // --- The top ---

  void Lay(const Cutout& piece, const Colour& colour, float mottling = 1) {
    const Colour rock = theme["rock"];
    std::vector<MeshVertex> vertices;
    for (const vec2& point : piece.points) {
      const vec3 normal = land.NormalAt(point);
      const float tone = Dapple(point) + (Hills(point, 1.6f, 2) - 0.5f) * 0.14f;
      // Steep ground shows rock: the share is 0 where normal.y is 0.8, and 1 at 0.675.
      const Colour bare = Lerp(Toned(colour, tone * mottling), rock, (0.8f - normal.y) * 8);
      vertices.push_back(Painted(land.At(point), normal, bare));
    }
    for (const auto& [a, b, c] : piece.triangles) mesh.AddTriangle(vertices[a], vertices[b], vertices[c]);
  }

  void AddGround(Cutout rest) {
    // Added to a field, this bends the border of a region. Noise of 1 moves it inwards by 0.35,
    // noise of 0 outwards by as much.
    const auto wavy = [&](vec2 point) { return (Hills(point, 1.5f, 3) - 0.5f) * 0.7f; };
    if (!land.ponds.empty()) {
      // The shore is cut 0.35 wider than the water, with the same waves, so that a band of even
      // width is left around it once the water is taken out. The deep part is then cut from the
      // water, and what remains of that is the shallows.
      Cutout pond = rest.CutOut([&](vec2 point) { return land.ToPond(point) + wavy(point) * 0.5f - 0.35f; });
      Cutout water = pond.CutOut([&](vec2 point) { return land.ToPond(point) + wavy(point) * 0.5f; });
      Lay(water.CutOut([&](vec2 point) { return land.ToPond(point) + wavy(point) + 0.55f; }), theme["water"]);
      Lay(water, Lerp(theme["water"], Colour::White, 0.3f));
      Lay(pond, Toned(theme["trail"], -0.2f));
    }
    // Bare ground for the joints and the missing slabs. It begins about 0.4 within the paving's
    // border, so turf grows in among the outermost slabs.
    Lay(rest.CutOut([&](vec2 point) { return land.ToPaving(point) + 0.4f + wavy(point); }),
        Toned(Lerp(theme["paving"], theme["turf"], 0.6f), -0.28f));
    const auto toTrail = [&](vec2 point) { return land.ToWay(point, WayKind::Trail) + 0.85f + wavy(point); };
    // Each cut is made in the piece before it: the trail, the trodden part of it, and the worn
    // middle of that. They are laid from the inside out, since Lay() must get what the inner cut
    // has left.
    Cutout trail = rest.CutOut(toTrail);
    Cutout trodden = trail.CutOut([&](vec2 point) { return toTrail(point) + 0.12f + 0.3f * Hills(point, 1.2f, 10); });
    Lay(trodden.CutOut([&](vec2 point) { return toTrail(point) + 0.1f + 1.5f * Hills(point, 1.7f, 11); }), Toned(theme["trail"], 0.09f));
    Lay(trodden, theme["trail"]);
    Lay(trail, Lerp(Toned(theme["trail"], -0.15f), theme["turf"], 0.35f));
    // The verge is wilder than the ground that is trodden.
    Cutout verge = rest.CutOut([&](vec2 point) { return 0.15f - land.ToFence(point) + wavy(point) * 1.2f; });
    // The weights 0.68 and 0.32 add up to 1, so this is negative where the mean of a broad and a
    // fine noise is above 0.53. Crests need more than 0.66. Where the mean is below 0.31 the turf
    // is laid darker.
    const auto toPatch = [&](vec2 point) { return 0.53f - 0.68f * Hills(point, 2.7f, 4) - 0.32f * Hills(point, 1.1f, 5); };
    Lay(verge.CutOut(toPatch), Lerp(theme["verge"], theme["patch"], 0.4f));
    Lay(verge, theme["verge"]);
    Cutout patches = rest.CutOut(toPatch);
    Lay(patches.CutOut([&](vec2 point) { return toPatch(point) + 0.13f; }), theme["crest"]);
    Lay(patches, theme["patch"]);
    Lay(rest.CutOut([&](vec2 point) { return 0.22f - toPatch(point); }), Toned(theme["turf"], -0.14f));
    Lay(rest, theme["turf"]);
  }

  // --- The sides ---

  void AddQuad(vec3 a, vec3 b, vec3 c, vec3 d, const Colour& colour) {
    // Each half draws a tone of its own, so that the rock looks faceted.
    mesh.AddTriangle(a, b, c, Toned(colour, chance.Between(-0.07f, 0.07f)));
    mesh.AddTriangle(a, c, d, Toned(colour, chance.Between(-0.07f, 0.07f)));
  }

  // The turf hangs over the edge like icing.
  void AddFringe(const Loop& edge) {
    const Colour colour = theme["verge"];
    std::vector<std::pair<MeshVertex, MeshVertex>> strips;
    // The upper row stands on the very points of the ground's outline, so no gap opens between
    // turf and fringe. The hem hangs at least 0.22 below, and further where the noise is higher.
    for (std::size_t index = 0; index < edge.size(); ++index) {
      const vec2 flat = Outwards(edge, index);
      const vec3 top = land.At(edge[index]), out(flat.x, 0, flat.y);
      const vec3 hem = top + out * 0.14f - vec3(0, 0.22f + 0.5f * Hills(edge[index], 0.8f, 6), 0);
      strips.push_back({{.position = top, .normal = glm::normalize(out + vec3(0, 2, 0)), .colour = Engine::Pack(Toned(colour, 0.12f))},
                        {.position = hem, .normal = out, .colour = Engine::Pack(Toned(colour, -0.3f))}});
    }
    for (std::size_t index = 0; index < strips.size(); ++index) {
      const auto& [top, hem] = strips[index];
      // The remainder leads from the last strip back to the first and closes the loop.
      const auto& [nextTop, nextHem] = strips[(index + 1) % strips.size()];
      mesh.AddTriangle(top, hem, nextHem).AddTriangle(top, nextHem, nextTop);
    }
  }

  // Ring below ring, each drawn further in under the land, until they meet below its middle.
  void AddCliff(Loop ring) {
    struct Stratum {
      float drop, inwards, tone;
    };
    // The first row draws no faces. It only places the upper rim of the rock slightly below and
    // within the turf's edge, where the fringe covers it.
    constexpr Stratum strata[] = {{0.05f, 0.16f, 0},    {1, 0.05f, -0.12f},   {0.9f, 0.2f, 0.1f},
                                  {1.3f, 0.7f, -0.14f}, {1.6f, 1.4f, -0.28f}, {2.2f, 4, -0.45f}};
    // Small islands get a shallower cliff: an outline of 30 points has 0.75 of the full size, and
    // one of 22 or fewer 0.55.
    const float size = std::clamp(static_cast<float>(ring.size()) / 40, 0.55f, 1.0f);
    std::vector<vec3> above;
    for (const vec2& point : ring) above.push_back(land.At(point));
    for (const Stratum& stratum : strata) {
      const bool isFirst = &stratum == strata;
      std::vector<vec3> below;
      for (std::size_t index = 0; index < ring.size(); ++index) {
        ring[index] = Inland(ring[index], stratum.inwards * size * (isFirst ? 1 : chance.Between(0.5f, 1.5f)));
        // The jitter goes into the corner but not back into the ring, so sideways shifts do not
        // pile up from row to row. Heights do build on the row above.
        const vec2 point = ring[index] + (isFirst ? vec2(0) : chance.Around(0.16f));
        below.emplace_back(point.x, above[index].y - stratum.drop * size * chance.Between(0.7f, 1.3f), point.y);
      }
      // The second stratum is the uppermost that is drawn, and is mixed with bark.
      const Colour colour = Toned(&stratum == strata + 1 ? Lerp(theme["rock"], theme["bark"], 0.55f) : theme["rock"], stratum.tone);
      for (std::size_t index = 0; index < ring.size() && !isFirst; ++index) {
        const std::size_t next = (index + 1) % ring.size();
        AddQuad(above[index], below[index], below[next], above[next], colour);
      }
      above = std::move(below);
    }
  }

  // Walks against the slope of ToEdge(), measured over 0.3 in x and z. The slope is taken anew at
  // each step, so the path bends with the island, and points that pass the middle are turned back.
  // A reach of 2 is walked as 0.8, 0.8 and 0.4.
  vec2 Inland(vec2 point, float reach) const {
    for (; reach > 0; reach -= 0.8f) {
      const float here = land.ToEdge(point);
      const vec2 out(land.ToEdge(point + vec2(0.3f, 0)) - here, land.ToEdge(point + vec2(0, 0.3f)) - here);
      point -= Engine::Normalized(out) * std::min(reach, 0.8f);
    }
    return point;
  }

  // --- Slabs, stairs and bridges ---

  void AddFan(const std::vector<MeshVertex>& rim) {
    // Expects a rim without dents, as all triangles start from its first corner. Fewer than three
    // corners give nothing.
    for (std::size_t index = 1; index + 1 < rim.size(); ++index) mesh.AddTriangle(rim[0], rim[index], rim[index + 1]);
  }

  // The corners run clockwise. Towards the edge of the paving more and more slabs are missing.
  void AddSlab(std::array<vec2, 4> corners, const Colour& colour) {
    const vec2 middle = (corners[0] + corners[1] + corners[2] + corners[3]) / 4.0f;
    // More than 0.9 within the paving this test drops no slab, and from 0.4 outside it drops them
    // all. At 0.25 within, about half are missing. The second draw takes out single slabs
    // anywhere.
    if (land.ToPaving(middle) > -0.9f + chance.Between(0, 1.3f) || chance.Happens(0.035f)) return;
    // One corner over the cliff or in a pond is enough to leave the slab out, since it would float
    // there.
    if (std::ranges::any_of(corners, [&](vec2 corner) { return land.ToEdge(corner) > 0.1f || land.ToPond(corner) < 0; })) return;
    const float tone = chance.Between(-0.12f, 0.08f) + Dapple(middle) * 0.8f;
    const vec3 normal = land.NormalAt(middle);
    std::vector<MeshVertex> rim;
    for (std::size_t index = 0; index < corners.size(); ++index) {
      // Each corner is drawn in towards the middle, which leaves the joints between slabs.
      const vec2 corner = corners[index] + Engine::Normalized(middle - corners[index]) * chance.Between(0.05f, 0.1f);
      const Colour mossy = Lerp(Toned(colour, tone), theme["patch"], (Hills(corner, 3, 8) - 0.62f) * 2);
      // Every other corner is chipped.
      const float chip = index % 2 == 0 ? chance.Between(0.06f, 0.22f) : 0;
      // `index + 3` is the corner before, counted round by the remainder. A chipped corner becomes
      // two points, the one towards the corner before it first, which keeps the rim in order. The
      // others give one point, so a slab has six in all.
      for (const std::size_t neighbour : {index + 3, index + 1})
        if (chip > 0 || neighbour == index + 1)
          rim.push_back(
              Painted(land.At(corner + Engine::Normalized(corners[neighbour % 4] - corners[index]) * chip, 0.012f), normal, mossy));
    }
    AddFan(rim);
  }

  void PaveInRings(const Shape& shape) {
    const vec2 radii = (shape.most - shape.least) / 2.0f;
    // A radius of 4 gives 4 rings, with 4, 9, 14 and 19 slabs.
    const int rings = static_cast<int>(radii.x / 1.05f) + 1;
    for (int ring = 0; ring < rings; ++ring) {
      const int slabs = 4 + ring * 5;
      const auto corner = [&](int outer, int slab) {
        // Every ring is turned by half a slab more than the one within it.
        const float angle = glm::radians(360.0f * (slab + 0.5f * ring) / slabs);
        return shape.Centre() + radii * vec2(std::sin(angle), std::cos(angle)) * ((ring + outer + 0.1f) / rings);
      };
      const Colour colour = ring % 3 == 0 ? theme["inlay"] : theme["paving"];
      for (int slab = 0; slab < slabs; ++slab)
        AddSlab({corner(0, slab), corner(1, slab), corner(1, slab + 1), corner(0, slab + 1)}, colour);
    }
  }

  void PaveInRows(const Shape& shape) {
    constexpr float depth = 1.15f;
    for (float z = shape.least.y; z < shape.most.y; z += depth)
      for (float x = shape.least.x - chance.Share(), width = 0; x < shape.most.x; x += width) {
        width = chance.Between(1, 1.7f);
        const vec2 middle(x + width / 2, z + depth / 2);
        // A way leaves out the slabs that a paved floor lays already, or two layers would cover
        // each other where they meet. The shape is told apart by its address, so a floor must be
        // passed as it stands in the land and not as a copy.
        const bool isLaid = std::ranges::any_of(land.floors, [&](const Land::Floor& floor) {
          return floor.isPaved && &floor.shape != &shape && shape.halfWidth > 0 && floor.shape.Distance(middle) < 0.3f;
        });
        if (shape.Distance(middle) < 0.3f && !isLaid)
          AddSlab({vec2(x, z), {x, z + depth}, {x + width, z + depth}, {x + width, z}}, theme["paving"]);
      }
  }

  // Calls with places at equal steps along the way, and its heading there.
  template <class Action>
  static void Follow(const Shape& way, float step, Action action) {
    // What is left over at a bend is carried into the next line. With steps of 0.6 along lines of
    // length 1, the places are at 0 and 0.6, then at 0.2 and 0.8 of the second. Two equal points
    // in a row give no place, so a line without length is never normalized.
    float ahead = 0;
    for (std::size_t index = 1; index < way.points.size(); ++index) {
      const vec2 from = way.points[index - 1], line = way.points[index] - from;
      for (; ahead < glm::length(line); ahead += step) action(from + glm::normalize(line) * ahead, glm::normalize(line));
      ahead -= glm::length(line);
    }
  }

  void AddBoard(vec3 top, vec2 heading, vec3 size, const Colour& colour) {
    // The angle is counted from +z towards +x, hence x comes first.
    const float turn = glm::degrees(std::atan2(heading.x, heading.y)) + chance.Between(-1.5f, 1.5f);
    const Colour toned = Toned(colour, chance.Between(-0.2f, 0.14f));
    mesh.Add(MeshBuilder::Box(size).Paint(Toned(toned, -0.5f), toned).Turn({0, turn, 0}).Move(top - vec3(0, size.y / 2, 0)));
  }

  // Three stones side by side, bright at their worn nose and dark where the next step shades them.
  void AddStep(vec3 top, vec2 heading, float width) {
    const vec3 ahead(heading.x, 0, heading.y), right(heading.y, 0, -heading.x), up = Engine::Axis::Up;
    // Shares of the step's width. Joints at -0.2 and 0.2 in a step 2 wide give stones of 0.57,
    // 0.77 and 0.57, as each is 0.03 narrower than its share.
    const float joints[] = {-0.5f, chance.Between(-0.3f, -0.06f), chance.Between(0.06f, 0.3f), 0.5f};
    for (int stone = 0; stone < 3; ++stone) {
      const vec3 middle = top + right * width * (joints[stone] + joints[stone + 1]) / 2.0f + ahead * chance.Between(-0.03f, 0.03f);
      const Colour colour = Toned(Lerp(theme["paving"], theme["stone"], 0.4f), chance.Between(-0.1f, 0.06f));
      // The stones are 0.66 deep while steps follow each other every 0.6, so no gap shows between
      // them.
      MeshBuilder block = MeshBuilder::Box({width * (joints[stone + 1] - joints[stone]) - 0.03f, 0.5f, 0.66f});
      // Turned and moved before it is painted, because the paint compares the corners with where
      // the stone finally lies.
      block.Turn({0, glm::degrees(std::atan2(heading.x, heading.y)), 0}).Move(middle - up * 0.25f);
      mesh.Add(block.KeepTriangles([](vec3, vec3 facing) { return facing.y > -0.5f; }).Paint([&](const MeshVertex& corner) {
        if (corner.normal.y < 0.5f) return Toned(colour, -0.3f);
        return Toned(colour, glm::dot(corner.position - middle, ahead) > 0 ? -0.2f : 0.1f);
      }));
    }
  }

  void AddCobble(vec2 middle) {
    if (Hills(middle, 3, 9) < 0.3f || land.ToPaving(middle) < 0.5f || land.ToPond(middle) < 0.6f) return;
    const Colour colour = Toned(Lerp(theme["trail"], theme["stone"], 0.4f), chance.Between(-0.22f, 0.16f));
    // Cobbles may overlap. Heights that differ a little keep them from flickering through each
    // other.
    const float radius = chance.Between(0.12f, 0.36f), above = chance.Between(0.008f, 0.018f);
    const vec3 normal = land.NormalAt(middle);
    std::vector<MeshVertex> rim;
    // Ends at 6, short of a full turn of about 6.28, so the last corner cannot pass the first.
    // Starting at 0.4 with steps of 1.1 makes six corners.
    for (float angle = chance.Share(); angle < 6; angle += chance.Between(0.9f, 1.3f))
      rim.push_back(Painted(land.At(middle + radius * vec2(std::sin(angle), 0.8f * std::cos(angle)), above), normal, colour));
    AddFan(rim);
  }

  void AddWay(const Land::Way& way) {
    const float width = way.shape.halfWidth * 2;
    if (way.kind == WayKind::Trail) Follow(way.shape, 0.5f, [&](vec2 point, vec2) { AddCobble(point + chance.Around(width / 2 - 1)); });
    if (way.kind == WayKind::Paved) PaveInRows(way.shape);
    if (way.kind == WayKind::Stairs)
      Follow(way.shape, 0.6f, [&](vec2 point, vec2 heading) {
        // Stairs end where a floor begins: no steps are laid further than 0.3 into one.
        if (std::ranges::any_of(land.floors, [&](const Land::Floor& floor) { return floor.shape.Distance(point) < -0.3f; })) return;
        // Takes the higher ground at the front and back of the step, 0.3 either way, so that a
        // slope does not rise through the flat stone.
        const float top = std::max(land.HeightAt(point + heading * 0.3f), land.HeightAt(point - heading * 0.3f));
        AddStep({point.x, top + 0.01f, point.y}, heading, width + chance.Between(-0.2f, 0.3f));
      });
    if (way.kind == WayKind::Bridge) AddBridge(way.shape);
  }

  void AddBridge(const Shape& way) {
    std::vector<MeshBuilder::Joint> ropes[2];
    Follow(way, 0.55f, [&](vec2 point, vec2 heading) {
      // The bridge rests on the outermost 1.6 of each island and is left out further inland.
      if (land.ToEdge(point) < -1.6f) return;
      AddBoard(land.At(point, 0.02f), heading, {way.halfWidth * 2 + chance.Between(0.3f, 0.7f), 0.14f, 0.48f}, theme["wood"]);
      for (const int side : {0, 1}) {
        const vec3 foot = land.At(point + vec2(heading.y, -heading.x) * (way.halfWidth + 0.1f) * (side ? 1.0f : -1.0f));
        // Counts the joints so far, so it must be read before the next one is added. Every fourth
        // board has a post, 2.2 apart. Between posts the rope hangs at 0.75, 0.68 and 0.75, down
        // from 0.95.
        const std::size_t sincePost = ropes[side].size() % 4;
        ropes[side].push_back({foot + vec3(0, sincePost == 0 ? 0.95f : sincePost == 2 ? 0.68f : 0.75f, 0), 0.045f});
        if (sincePost != 0) continue;
        mesh.Add(MeshBuilder::Cylinder(0.1f, 1.5f, 5).Flat().Paint(theme["bark"]).Move(foot - vec3(0, 0.4f, 0)));
        mesh.Add(MeshBuilder::Ball(vec3(0.24f), 4).Paint(lamplight).Glow().Move(foot + vec3(0, 1.2f, 0)));
      }
    });
    for (const auto& rope : ropes) mesh.Add(MeshBuilder::Tube(rope, 3).Paint(theme["straw"]));
  }

  const Land& land;
  const Theme& theme;
  const std::vector<Spot>& spots;
  Chance chance;
  const Colour lamplight;
  MeshBuilder mesh;
};

}  // namespace

MeshBuilder BuildTerrain(const Land& land, const Theme& theme, const std::vector<Spot>& spots, float spacing) {
  return TerrainBuilder(land, theme, spots).Build(spacing);
}

MeshBuilder BuildCloudSea(const Daylight& light, float side, bool isFar) {
  const vec2 least(-side / 2), most(side / 2);
  constexpr float deep = -3.5f, spacing = 9;
  const vec3 toSun = Engine::FromEuler(vec3(light.sunAngles, 0)) * -Engine::Axis::Forward;
  const auto colourOf = [&](const MeshVertex& vertex) {
    // At the foot this is 0 and gives plain shade. At height 0 a face towards the sun gets about
    // 0.78, and one turned away 0.19.
    const float lit = (vertex.position.y - deep) / 4.5f * (0.62f + 0.38f * glm::dot(vertex.normal, toSun));
    return Lerp(light.cloudShade, light.cloud, lit);
  };
  std::vector<vec2> puff{{1, 0}, {0.9f, 0.45f}, {0.56f, 0.84f}, {0, 1}};
  if (isFar) puff = {{1.02f, 0}, {0.74f, 0.74f}, {0, 1.02f}};
  MeshBuilder sea;
  std::vector<MeshBuilder::Dome> domes;
  // The seed is fixed and no draw depends on `isFar`, so a near and a far sea of the same side
  // have their puffs in the same places.
  Chance chance(5);
  for (float z = least.y; z < most.y; z += spacing)
    for (float x = least.x; x < most.x; x += spacing) {
      const vec2 centre = vec2(x, z) + chance.Around(spacing / 2);
      const float size = 1.9f + 3.4f * Chance::Hills(centre, 17, 2);
      // Each cell gets a large puff and beside it a smaller one.
      for (const float share : {1.0f, 0.68f}) {
        const vec2 place = centre + chance.Around(share == 1 ? 0 : size * 1.1f);
        const vec3 radii = vec3(1.3f, 0.8f, 1.05f) * size * share, foot(place.x, deep, place.y);
        sea.Add(MeshBuilder::Lathe(puff, share == 1 ? 9 : 7).Scale(radii).Turn({0, chance.Between(0, 40), 0}).Move(foot));
        // Takes the smaller of the two flat radii, so the dome never reaches out of its puff and
        // cuts away nothing that should cover a gap.
        domes.push_back({foot, vec3(radii.z, radii.y, radii.z)});  // whichever way it is turned
      }
    }
  // Done before the sheet is added, so that the cut concerns the puffs alone.
  sea.CutOutDomes(domes);
  // Last, so that only what the puffs leave of it is filled.
  sea.Add(MeshBuilder::Sheet(3, 3, [&](vec2 at) {
    const vec2 point = glm::mix(least, most, at);
    return vec3(point.x, deep, point.y);
  }));
  return std::move(sea.Paint(colourOf).Glow());
}

}  // namespace Radez::QV::Tools::MapKit
