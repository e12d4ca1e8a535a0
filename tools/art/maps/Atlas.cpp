/*
 * Reads all battle maps into an atlas, finds the one that a quest is fought on, and checks that a
 * map can be walked. The constructor fills the kits and enemies first, because reading a map draws
 * on them. `MapOf` then matches quests with maps by theme and geography, a pair that `ReadMap`
 * keeps unique. `CheckGround` is a separate step that reading does not run: it floods the open
 * ground from the starts and holds the gimmicks, floors and ways against it.
 */
#include "tools/art/maps/Atlas.h"

#include "engine/data/Text.h"
#include "tools/Tables.h"

namespace Radez::QV::Tools::MapKit {
namespace {

// Called while the atlas is still being filled: its kits and enemies must be complete, and `maps`
// holds only the files read before this one.
Map ReadMap(const Description& description, const Atlas& atlas) {
  return description.Read([&] {
    const Entry file(description.node, {"theme", "geography", "lanterns", "sky", "seed", "floors", "ways", "banks", "ponds", "pits",
                                        "props", "goal", "start", "together", "lastStand", "hard", "extreme", "triggers", "gimmicks"});
    // Gathers the text that shapes the land, each piece behind its key. A new pond changes the
    // hash, a new goal or sky does not. A key that starts to shape the scenery has to join this
    // list.
    std::string land = atlas.kit.hash.ToText();
    for (const char* key : {"theme", "seed", "floors", "ways", "banks", "ponds", "pits", "props"})
      if (file.Find(key)) land += key + Written(file.At(key));
    Map map{.name = description.name,
            .file = description.file,
            .geography = file.Need<int>("geography"),
            .hasLanterns = file.Get("lanterns", true),
            .sky = file.Find("sky") ? Mention{file.Need<std::string>("sky"), description.file, file.At("sky").line} : Mention{},
            .island = Island::Read(file, atlas.kit),
            .play = Play::Read(file, description.file, atlas.gimmickKit, atlas.enemies)};
    for (const Gimmick& gimmick : map.play.gimmicks)
      if (gimmick.kind == "belt") {
        // A belt clears a strip of the island along its way, though gimmicks are not among the
        // keys above. So its text must join `land` before the hash is taken.
        map.island.clearings.push_back({.points = gimmick.places, .halfWidth = 1.2f});
        land += Written(gimmick.node);
      }
    map.landHash = Engine::Hash128::Of(Engine::AsBytes(land));
    // Each map is held against those before it, which covers every pair once; the refusal falls on
    // the file read later.
    for (const Map& other : atlas.maps)
      if (other.island.theme == map.island.theme && other.geography == map.geography)
        file.At("geography").Refuse(other.file + " has the same theme and geography");
    return map;
  });
}

// The open ground to which heroes can walk from somewhere, in cells of half a metre.
class Reach {
public:
  explicit Reach(const Island& island) : island(island) {}

  // Floods from cell to cell until no new one is found. Calls add to the same cells, so several
  // starts join into one reach; a place off the open ground adds nothing.
  void SpreadFrom(vec2 place) {
    std::vector<Cell> edge{CellAt(place)};
    while (!edge.empty()) {
      const Cell cell = edge.back();
      edge.pop_back();
      // Above 0 is outside the open ground. A cell that was inserted before is skipped as well,
      // without which the flood would go round for ever.
      if (island.ToOpenGround(vec2(cell.first, cell.second) * size) > 0 || !cells.insert(cell).second) continue;
      const auto [x, z] = cell;
      edge.insert(edge.end(), {{x - 1, z}, {x + 1, z}, {x, z - 1}, {x, z + 1}});
    }
  }
  bool Has(vec2 place) const { return cells.contains(CellAt(place)); }

private:
  using Cell = std::pair<int, int>;
  static constexpr float size = 0.5f;
  // The nearest cell: (1.3, -0.2) becomes (3, 0), whose middle is (1.5, 0).
  static Cell CellAt(vec2 place) { return {std::lround(place.x / size), std::lround(place.y / size)}; }

  const Island& island;
  std::set<Cell> cells;
};

}  // namespace

void Map::CheckGround(const GimmickKit& kit) const {
  // Heroes climb 45 degrees, and are half a metre thick.
  constexpr float steepest = 0.78f, room = 0.5f;
  const Land& land = island.land;
  Reach reach(island);
  // Ground that no walk joins to the start still counts as reached when the last place of a spring
  // lies on it.
  for (const Gimmick& gimmick : play.gimmicks)
    if (gimmick.kind == "start" || gimmick.kind == "spring") reach.SpreadFrom(gimmick.places.back());
  Engine::InContentFile(file, [&] {
    for (const Gimmick& gimmick : play.gimmicks) {
      std::vector<vec2> places = gimmick.places;
      // The other members' starts are written in no file, so they are tested here along with the
      // start they derive from.
      if (gimmick.kind == "start") std::ranges::copy(MemberStarts(), std::back_inserter(places));
      for (const vec2& place : places) {
        if (kit.kinds.at(gimmick.kind).isReached) {
          const auto refuse = [&](const std::string& why) {
            gimmick.node.Refuse("this " + gimmick.kind + ' ' + why + ", at " + Engine::ToText(place));
          };
          // Distances are negative inside. A place 0.3 from the edge gives -0.3, more than -0.5,
          // and is refused; one at 0.7 passes.
          if (land.ToWalkable(place) > -room) refuse("is off the walkable ground");
          if (const Placed* prop = island.PropAt(place, room)) refuse("stands in the prop " + prop->prop);
          if (!reach.Has(place)) refuse("is out of reach: no way leads there from the start");
        }
        // The opposite test: the places of a wall must come close to the edge of the open ground.
        // One that lies 0.4 inside it leaves a gap to walk through, unless the wall is marked
        // `short`.
        if (gimmick.kind == "wall" && !gimmick.node.Find("short") && island.ToOpenGround(place) < -room / 2)
          gimmick.node.Refuse("there is a way round this wall, at " + Engine::ToText(place));
      }
    }
  });
  const auto lineOf = [this](const Shape& shape) { return file + ':' + std::to_string(shape.line); };
  for (const Land::Floor& floor : land.floors)
    if (floor.height < 0) throw Engine::FormatError(lineOf(floor.shape), "a floor lies below 0, where the border does not reach");
  // Each side is tested at eight shares from 0 to 0.875, so every 2 metres on a side of 16. The y
  // of a unit normal is the cosine of the slope: 0.78 is about 39 degrees, a little under what
  // heroes climb.
  for (const Land::Way& way : land.ways)
    for (std::size_t index = 1; index < way.shape.points.size(); ++index)
      for (float share = 0; share < 1; share += 0.125f)
        if (const vec2 point = glm::mix(way.shape.points[index - 1], way.shape.points[index], share); land.NormalAt(point).y < steepest)
          throw Engine::FormatError(lineOf(way.shape), "a way is too steep at " + Engine::ToText(point));
}

std::vector<vec2> Map::MemberStarts() const {
  if (!play.isPlayedTogether) return {};
  // Counts on the start being the first gimmick. From (10, 4) the members get (9.2, 4.6), (10.8,
  // 4.6), (8, 3.4) and (12, 3.4).
  const vec2 start = play.gimmicks[0].places[0];
  return {start + vec2(-0.8f, 0.6f), start + vec2(0.8f, 0.6f), start + vec2(-2, -0.6f), start + vec2(2, -0.6f)};
}

// Enemies come before maps, as `ReadMap` hands them to the gimmicks. Story quests are kept out of
// `battles`.
Atlas::Atlas(const Engine::Path& content) : content(content), kit(content), gimmickKit(content) {
  for (const Protocol::Enemy& enemy : ReadRows<Protocol::Enemy>(content)) enemies[enemy.Id] = enemy;
  for (const Protocol::Quest& quest : ReadRows<Protocol::Quest>(content))
    if (quest.QuestType != static_cast<std::uint8_t>(Protocol::QuestType::Story)) battles.push_back(quest);
  for (const Description& file : ReadDescriptions(content, "maps")) maps.push_back(ReadMap(file, *this));
}

// The rows are searched only now, to name the place of the quest. It must come from this content's
// own table, since the row found is used without a test.
void Refuse(const Engine::Path& content, const Protocol::Quest& quest, const std::string& why) {
  const std::vector<WrittenRow> rows = FindWrittenRows(content, Protocol::InfoOf<Protocol::Quest>());
  throw Engine::FormatError(std::ranges::find(rows, quest.Id, &WrittenRow::id)->place, "quest " + std::to_string(quest.Id) + ' ' + why);
}

const Map& Atlas::MapOf(const Protocol::Quest& quest) const {
  const auto map = std::ranges::find_if(
      maps, [&](const Map& each) { return each.island.theme->number == quest.ThemeNo && each.geography == quest.GeographyNo; });
  if (map == maps.end() || quest.GraphicNo != quest.GeographyNo)
    Refuse(content, quest, "names no map by its ThemeNo, GeographyNo and GraphicNo");
  // Time zones count from 1: with four daylights, 1 to 4 are taken.
  if (quest.TimezoneNo < 1 || quest.TimezoneNo > kit.daylights.size()) Refuse(content, quest, "has a TimezoneNo without a daylight");
  if (quest.QuestType == static_cast<std::uint8_t>(Protocol::QuestType::Pve) && !map->play.isPlayedTogether)
    Refuse(content, quest, "is played together, but " + map->file + " has one start only");
  return *map;
}

}  // namespace Radez::QV::Tools::MapKit
