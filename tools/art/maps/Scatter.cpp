/*
 * Decides where a theme's props stand on an island, and builds them. Props placed by hand are in
 * the list from the start and so keep their room; lanterns and rails follow along the fence, then
 * tall and low props on the verges, and litter last. All but litter pass TryPlace. The draws come
 * from one Chance with the land's seed, so an added or moved draw changes all that come after it.
 */
#include "tools/art/maps/Scatter.h"

namespace Radez::QV::Tools::MapKit {
namespace {

class Scatterer {
public:
  Scatterer(const Island& island, PropShelf& shelf)
      : island(island), land(island.land), theme(*island.theme), shelf(shelf), chance(land.seed), placed(island.props) {}

  void AlongFences() {
    for (const Loop& fence : land.Cut([&](vec2 point) { return land.ToFence(point) - 0.55f; }, 1).Outlines()) {
      const Loop posts = Paced(fence, railLength);
      for (std::size_t index = 0; index < posts.size(); ++index) {
        const vec2 point = posts[index], out = Outwards(posts, index);
        // Distances are negative inside: this drops posts in a pond, off the land or within 0.25
        // of its edge.
        if (land.ToEdge(point) > -0.25f || land.ToPond(point) < 0) continue;
        // Props face -z: these turn that side to the walkers.
        const float turn = glm::degrees(std::atan2(out.x, out.y));
        if (IsFarFromLanterns(point) && TryPlace({theme.lantern, land.At(point), turn})) continue;
        // Also tried where a lantern was refused. The ground must be nearly flat: a normal with y
        // above 0.98 leans less than about 11.5 degrees.
        if (Chance::Hills(point, 5, land.seed + 7) > 0.56f && land.NormalAt(point).y > 0.98f) TryPlace({theme.rail, land.At(point), turn});
      }
    }
  }

  void OnVerges(const Theme::Picks& picks, float perSquareMetre) {
    ForPlaces(perSquareMetre, [&](vec2 point) {
      const float toFence = land.ToFence(point);
      if (toFence < 0.3f || land.ToEdge(point) > -0.35f || land.ToPond(point) < 0.3f) return;
      // Braces fix the order of the draws from left to right, which parentheses would not.
      const Placed prop{Pick(picks, chance), land.At(point, -0.03f), chance.Between(0, 360), chance.Between(0.75f, 1.25f)};
      // The whole foot must keep clear of the fence: a prop with a foot of 1 has to stand more
      // than 1.15 away.
      if (toFence > island.FootOf(prop) + 0.15f) TryPlace(prop);
    });
  }

  // Flowers stand in drifts of one kind, thickly at the edges and thinly where the fights are.
  void Litter() {
    ForPlaces(0.6f, [&](vec2 centre) {
      const float toFence = land.ToFence(centre);
      if (toFence > 6 || !chance.Happens(toFence > 1.2f ? 0.3f : toFence > -1.5f ? 0.85f : 0.7f)) return;
      const std::string& kind = Pick(theme.litter, chance);
      for (int count = 1 + static_cast<int>(chance.Next() % 3); count > 0; --count) {
        const vec2 point = centre + chance.Around(0.55f);
        if (land.ToEdge(point) > -0.2f || land.ToPond(point) < 0.2f || land.ToWay(point, WayKind::Stairs) < 0) continue;
        if (land.ToWay(point, WayKind::Trail) < -1 || (land.ToPaving(point) < -0.6f && chance.Happens(0.9f))) continue;
        if (land.ToWay(point, WayKind::Bridge) < 0.3f) continue;
        if (IsInClearing(point)) continue;
        placed.push_back({kind, land.At(point), chance.Between(0, 360), chance.Between(0.7f, 1.25f)});
      }
    });
  }

  std::vector<Placed> Take() { return std::move(placed); }

private:
  static constexpr float railLength = 1.6f;

  template <class Action>
  void ForPlaces(float perSquareMetre, Action action) {
    const vec2 least = land.Least(), most = land.Most();
    // The density counts tries, not props: 40 by 30 metres at 0.4 gives 480 tries, and the action
    // may refuse each.
    for (auto count = static_cast<int>((most - least).x * (most - least).y * perSquareMetre); count > 0; --count)
      action(chance.Within(least, most));
  }

  bool IsInClearing(vec2 point) const {
    return std::ranges::any_of(island.clearings, [&](const Shape& shape) { return shape.Distance(point) < 0; });
  }

  bool IsFarFromLanterns(vec2 point) const {
    return std::ranges::none_of(
        placed, [&](const Placed& other) { return other.prop == theme.lantern && glm::distance(other.Place(), point) < 7.5f; });
  }

  // The camera looks along z, give or take a little, and sinks by two metres in three.
  bool Hides(const Placed& prop) {
    if (island.isSeenFromWithin) return false;
    const vec2 size = shelf.SizeOf(prop);
    // Samples the ground behind the prop in a strip that widens by 0.16 to each side per metre. On
    // level ground a prop 3 high hides walkers while 3 - 0.64 * behind is above 0.9: at 2.9 behind
    // it still does, at 3.7 no longer.
    for (float behind = 0.5f; behind < 14; behind += 0.8f)
      for (const float aside : {-1.0f, -0.5f, 0.0f, 0.5f, 1.0f}) {
        const vec2 point = prop.Place() + vec2(aside * (size.x * 0.65f + behind * 0.16f), behind);
        const float shadowTop = prop.at.y + size.y - behind * 0.64f;
        if (land.ToFence(point) < -0.15f && shadowTop > land.HeightAt(point) + 0.9f) return true;
      }
    return false;
  }

  bool TryPlace(const Placed& prop) {
    const float foot = island.FootOf(prop);
    // A neighbour's foot counts as at least 0.3, so a prop with a foot of 1 keeps 1.3 away from
    // even the smallest.
    const bool isTaken = std::ranges::any_of(placed, [&](const Placed& other) {
      const float away = glm::distance(other.Place(), prop.Place());
      return away < 9 && away < foot + std::max(island.FootOf(other), 0.3f);
    });
    if (isTaken || IsInClearing(prop.Place()) || Hides(prop)) return false;
    placed.push_back(prop);
    return true;
  }

  const Island& island;
  const Land& land;
  const Theme& theme;
  PropShelf& shelf;
  Chance chance;
  std::vector<Placed> placed;
};

}  // namespace

// Builds a prop at its first use. The reference stays good, as std::map does not move its entries.
// The first variation's size serves for all four.
const PropShelf::Built& PropShelf::Find(const std::string& name) {
  Built& found = built[name];
  if (found.variations.empty()) {
    for (std::uint32_t seed = 0; seed < 4; ++seed) found.variations.push_back(kit.props.at(name).Build(theme.palette, seed));
    const Engine::Bounds bounds = found.variations[0].Bounds();
    found.size = {std::max(bounds.extents.x, bounds.extents.z), bounds.Max().y};
  }
  return found;
}

MeshBuilder PropShelf::Build(const Placed& placed) {
  const std::vector<MeshBuilder>& variations = Find(placed.prop).variations;
  // The place picks the variation, so a spot looks the same at each build: x 2 and z 1 give 165,
  // and 165 % 4 is 1.
  MeshBuilder copy = variations[static_cast<std::size_t>(std::abs(placed.at.x * 37 + placed.at.z * 91)) % variations.size()];
  return std::move(copy.Scale(placed.scale).Turn({0, placed.turn, 0}).Move(placed.at));
}

vec2 PropShelf::SizeOf(const Placed& placed) { return Find(placed.prop).size * placed.scale; }

// Draws by weight: with weights 3 and 1, a draw of 3.5 leaves 0.5 and then -0.5, which takes the
// second. The last one answers if rounding leaves nothing below 0, so picks must not be empty.
const std::string& Pick(const Theme::Picks& picks, Chance& chance) {
  float all = 0;
  for (const Theme::Pick& pick : picks) all += pick.weight;
  float drawn = chance.Between(0, all);
  for (const Theme::Pick& pick : picks)
    if ((drawn -= pick.weight) < 0) return pick.prop;
  return picks.back().prop;
}

std::vector<Placed> Scatter(const Island& island, PropShelf& shelf) {
  Scatterer scatterer(island, shelf);
  scatterer.AlongFences();
  scatterer.OnVerges(island.theme->tall, 0.4f);
  scatterer.OnVerges(island.theme->low, 0.45f);
  // Must stay last, as TryPlace would count each flower as taken room and refuse props beside it.
  scatterer.Litter();
  return scatterer.Take();
}

std::vector<vec2> OpenSkyBeside(const Island& island, float perSquareMetre) {
  const Land& land = island.land;
  const auto isBeforeWalkers = [&](vec2 point) {
    for (float behind = 0; behind < 20; ++behind)
      if (land.ToFence(point + vec2(0, behind)) < 1.8f) return true;
    return false;
  };
  Chance chance(land.seed + 13);
  // Reaches 8 further on the far side, since sky on the near side tends to have walkers behind it.
  const vec2 least = land.Least(), most = land.Most() + vec2(0, 8);
  std::vector<vec2> places;
  for (auto count = static_cast<int>((most - least).x * (most - least).y * perSquareMetre); count > 0; --count) {
    const vec2 point = chance.Within(least, most);
    if (const float toEdge = land.ToEdge(point); toEdge > 0.8f && toEdge < 8 && !isBeforeWalkers(point)) places.push_back(point);
  }
  return places;
}

}  // namespace Radez::QV::Tools::MapKit
