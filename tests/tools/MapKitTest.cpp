/*
 * Builds one small map in a content folder of its own and checks what the Atlas, the derived
 * tables and the bundles make of it. The mistakes are tested by changing a single spot of that map
 * and reading everything again. Tests without the fixture look at the camera's visible faces, the
 * water of the home island and the game's own maps, which together must use the triggers that the
 * registry knows.
 */
#include <gmock/gmock.h>

#include "tests/support/TemporaryFolders.h"
#include "tools/Bundles.h"
#include "tools/Tables.h"
#include "tools/art/maps/BattleView.h"
#include "tools/art/maps/MapScenes.h"
#include "tools/art/town/HomeIsland.h"

namespace Radez::QV::Tools::MapKit {
namespace {

using testing::ElementsAre;
using testing::FieldsAre;
using testing::HasSubstr;

const Engine::Path houseContent = Engine::Path(HOUSE_ROOT) / "content";

// One small map with the game's own kit and enemies, and a quest on it at each difficulty.
class MapKitTest : public testing::Test {
protected:
  // Kit and enemies are copied from the game, so a change there can move these tests. The quests 1
  // and 2 differ in difficulty and levels but share geography 1, the one that the small map
  // claims.
  MapKitTest() {
    for (const char* file : {"maps/kit/Props.yaml", "maps/kit/Themes.yaml", "maps/kit/Gimmicks.yaml", "tables/Enemies.yaml"})
      Engine::WriteFile(content / file, Engine::ReadText(houseContent / file));
    Engine::WriteFile(content / "tables/WinConditions.yaml", "rows: [{Id: 3}]");
    Engine::WriteFile(content / "tables/Quests.yaml", R"(
columns: [Id, Difficulty, MinionBrokenLevel, MinionLevel, KeyLevel]
all: {QuestType: 2, ThemeNo: 1, GeographyNo: 1, GraphicNo: 1, TimezoneNo: 1}
rows: [[1, 1, 2, 3, 4], [2, 2, 20, 30, 40]])");
    WriteMap();
  }

  // Replaces the first place where `from` stands. With both left empty nothing changes; a `from`
  // that the text does not contain makes replace throw, so an outdated slip cannot pass unnoticed.
  // The tests count the lines of this text, so a line added here shifts the places they expect.
  void WriteMap(const std::string& from = "", const std::string& to = "") const {
    std::string text = R"(theme: meadow
geography: 1
floors: [{round: [0, 0], radius: 4}, {corners: [[-4, 12], [-4, 20], [4, 20], [4, 12]], height: 2}]
ways: [{through: [[0, 0], [0, 14]]}]
props: [{well: [2, 1]}]
goal: 3
start: [0, 0]
hard: {101: 301}
gimmicks:
  - {box: [-2, 0]}
  - {wall: [[-3, 5], [3, 5]], name: gate}
  - {wave: [[101, 0, 2], {enemy: 101, at: [-1, 2], count: 3, every: 2}], waiting: true, then: [open: gate, start: last]}
  - {name: last, wave: [{enemy: 102, at: [0, 16], rank: Key, weaker: 1}, {enemy: 102, at: [1, 16], only: Hard}], then: [win]}
)";
    Engine::WriteFile(content / "maps/Small.yaml", text.replace(text.find(from), from.size(), to));
  }

  // Goes the whole way from reading to packing and gives the first message, or "none". The order
  // matters: a mistake in the files hides one in the ground, and that hides one in the triggers.
  std::string Mistake() const {
    try {
      const Atlas atlas(content);
      for (const Protocol::Quest& quest : atlas.battles) atlas.MapOf(quest).CheckGround(atlas.gimmickKit);
      PackTriggers(atlas.maps.at(0));
    } catch (const Engine::FormatError& error) { return error.what(); }
    return "none";
  }

  // Their fields are known only to the game's classes, which read them as the bundles are made.
  void PackTriggers(const Map& map) const {
    OutputFolder output(Engine::Folders::Data() / "packed", "1");
    BundleBuild bundles(output, content);
    // Each gimmick's triggers are put into the same timer component, whatever the gimmick is, as
    // only the triggers are to be read.
    for (const Gimmick& gimmick : map.play.gimmicks)
      bundles.AddContent(gimmick.name, "{name: Timer, components: [GimmickBehaviorTimer: {triggerSettings: " + gimmick.triggers + "}]}");
    bundles.Make();
  }

  Engine::TemporaryFolders folders;
  const Engine::Path content = Engine::Folders::Data() / "content";
};

TEST_F(MapKitTest, AMistakeIsNamedWithItsFileAndLine) {
  // The unchanged map must pass first, or the messages below could come from something other than
  // the slip.
  ASSERT_EQ(Mistake(), "none");
  const struct {
    const char *from, *to, *place, *words;
  } slips[] = {
      {"theme: meadow", "theme: swamp", "Small.yaml:1", "one of meadow"},
      {"[-4, 20], [4, 20]", "[4, 20], [-4, 20]", "Small.yaml:3", "crosses itself"},
      {"[-4, 20], [4, 20]", "[-4, 20], [4000, 20]", "Small.yaml:3", "within 400 m"},
      {"height: 2", "hieght: 2", "Small.yaml:3", "no hieght"},
      {"height: 2", "height: 9", "Small.yaml:4", "too steep"},
      {"height: 2", "height: -1", "Small.yaml:3", "below 0"},
      {"{well:", "{wall:", "Small.yaml:5", "a prop of the kit"},
      {"start: [0, 0]", "start: [9, 0]", "Small.yaml:7", "start is off the walkable ground"},
      {"box: [-2, 0]", "box: [2, 1]", "Small.yaml:10", "box stands in the prop well"},
      {"[0, 14]]", "[0, 8]]", "Small.yaml:13", "enemy is out of reach"},
      {", start: last", "", "Small.yaml:13", "no trigger starts this wave"},
      {"[[-3, 5], [3, 5]]", "[[-3, 5], [1, 5]]", "Small.yaml:11", "a way round"},
      {"name: last", "name: gate", "Small.yaml:13", "two gimmicks are named gate"},
      {"open: gate", "open: door", "Small.yaml:12", "door"},
      {"open: gate", "open: last", "Small.yaml:12", "last is no wall"},
      {"[101, 0, 2]", "[199, 0, 2]", "Small.yaml:12", "no enemy 199"},
      {", every: 2", "", "Small.yaml:12", "`every`"},
      {"[win]", "[type: Finish]", "Small.yaml:13", "expected a task"},
      {"[win]", "[win,\n{type: FinishMap, resolt: Win}]", "Small.yaml:14", "no field resolt"},
      {"[win]", "[win, music: waltz]", "Small.yaml:13", "finds no Sonneta/BGM/waltz"},
      {"then: [win]", "triggers: [{when: {type: Timer, duration: long},\ndo: [win]}]", "Small.yaml:13", "a number"},
      {"[win]", "[win,\n{type: SetCameraman, pitch: 15}]", "Small.yaml:14", "pitch is from 27 to 33"},
      {"[win]", "[win, {type: SetCameraman, pitch: 30, yaw: 90}]", "Small.yaml:13", "whose yaw is"},
      {"[win]", "[win, {type: SetCameraman, pitch: 30, yawLimit: 180}]", "Small.yaml:13", "whose yawLimit is"},
      {"[win]", "[]", "Small.yaml:1", "no trigger wins"},
      {"geography: 1", "geography: 2", "Quests.yaml", "quest 1 names no map"},
  };
  for (const auto& slip : slips) {
    // Starts from the whole text each time, so the slips do not add up.
    WriteMap(slip.from, slip.to);
    EXPECT_THAT(Mistake(), testing::AllOf(HasSubstr(slip.place), HasSubstr(slip.words))) << slip.to;
  }
}

TEST_F(MapKitTest, AQuestListsWhatItsMapHoldsAtItsDifficulty) {
  std::vector<std::tuple<int, int, int, int, int>> rows;
  for (const auto& row : ReadRows<Protocol::QuestEnemy>(content))
    rows.emplace_back(row.QuestId, row.EnemyId, row.EnemyRank, row.Amount, row.Level);
  // Quest, enemy, rank, amount, level. Both waves of 101 are added up, 1 + 3 = 4. On the second
  // quest `hard` turns them into 301, and the enemy marked `only: Hard` appears. Rank 1 has the
  // MinionBrokenLevel, rank 2 the MinionLevel and rank 3 the KeyLevel, less what `weaker` takes
  // off: 4 - 1 = 3 and 40 - 1 = 39.
  EXPECT_THAT(
      rows, ElementsAre(FieldsAre(1, 1, 1, 1, 2), FieldsAre(1, 101, 1, 4, 2), FieldsAre(1, 102, 3, 1, 3),  //
                        FieldsAre(2, 1, 1, 1, 20), FieldsAre(2, 102, 2, 1, 30), FieldsAre(2, 102, 3, 1, 39), FieldsAre(2, 301, 1, 4, 20)));
  std::vector<std::pair<int, int>> treasures;
  for (const auto& row : ReadRows<Protocol::TreasureLineup>(content)) treasures.emplace_back(row.TreasureId, row.Weight);
  EXPECT_THAT(treasures, ElementsAre(FieldsAre(1, 20), FieldsAre(1, 100), FieldsAre(2, 20), FieldsAre(2, 100)))
      << "the box, then the key enemy";
  // The map's `goal: 3` reaches the second quest too, and refers to the one row of
  // WinConditions.yaml.
  EXPECT_EQ(ReadRows<Protocol::QuestWinCondition>(content).at(1).WinConditionId, 3);
}

TEST_F(MapKitTest, WhatEnemiesCannotFollowFromIsNamed) {
  const Engine::Path file = content / "tables/Quests.yaml";
  const std::string whole = Engine::ReadText(file);
  for (const std::string column : {"Difficulty", "MinionBrokenLevel", "KeyLevel"}) {
    std::string text = whole;
    // Renames the column, so its numbers are still there but under another name. Each pass begins
    // with the whole text again.
    Engine::WriteFile(file, text.replace(text.find(column), column.size(), "ClearTime"));
    EXPECT_THAT([&] { ReadRows<Protocol::QuestEnemy>(content); },
                testing::ThrowsMessage<Engine::FormatError>(HasSubstr("quest 1 has no " + column)));
  }
}

// From its extremes, through the corners of its picture, the camera grazes faces that are turned every way.
TEST(BattleViewTest, AMapKeepsEveryFaceThatItsCameraCanSee) {
  // Half the picture's height at a distance of 1, for a view of 45 degrees from top to bottom:
  // about 0.41. The phone of 9 to 16 is then about 0.23 wide to each side; the longer one, 9 to
  // 21, is as wide and sees more above and below.
  const float halfHeight = std::tan(glm::radians(22.5f));
  const vec2 phone(halfHeight * 9 / 16, halfHeight), longPhone = phone * vec2(1, 21.0f / 16);
  const auto expectSeenFrom = [&](vec3 eye) {
    // The camera looks at the point one above the origin, whatever its place.
    const quat toChest = Engine::LookRotation(Engine::Axis::Up - eye);
    for (const vec2& half : {phone, longPhone})
      for (const vec2& corner : {vec2(-1, -1), vec2(1, -1), vec2(-1, 1), vec2(1, 1)}) {
        // Turns z along the line of sight through this corner, so that the normals below can be
        // given as seen from the eye.
        const quat ray = Engine::LookRotation(toChest * vec3(corner * half, 1));
        const vec3 place = eye + ray * vec3(0, 0, 10);
        // The normals stand almost square to the line of sight and lean towards the eye by just
        // 0.01. They are the faces that are barely visible, and so the first that a rule drawn too
        // tight would drop. The loop takes them all round in steps of 0.1.
        for (float turn = 0; turn < 6.28f; turn += 0.1f)
          ASSERT_TRUE(BattleView::Meets(place, ray * vec3(std::cos(turn), std::sin(turn), -0.01f))) << eye.x << ' ' << eye.y << ' ' << turn;
      }
  };
  // Two pitches, three turns and two distances make twelve eyes, each with the eight corners of
  // both phones.
  for (const float pitch : {BattleView::LowestPitch, BattleView::HighestPitch})
    for (const float yaw : {-BattleView::WidestTurn, 0.0f, BattleView::WidestTurn})
      for (const float distance : {BattleView::Nearest, 26.0f}) expectSeenFrom(Engine::FromEuler(pitch, yaw, 0) * vec3(0, 0, -distance));
  // These two keep Meets from passing by saying yes to everything.
  EXPECT_FALSE(BattleView::Meets({0, 1, 0}, {0, 0, 1})) << "a back";
  EXPECT_FALSE(BattleView::Meets({0, 1, 0}, {0, -1, 0})) << "a bottom";
}

TEST_F(MapKitTest, TheSameFileGivesTheSameIsland) {
  // Reads the files anew for each build, so the comparison covers the reading as well as the
  // building.
  const auto build = [&] { return Engine::WriteMesh(Atlas(content).maps[0].island.BuildScenery().Build()); };
  const Engine::Bytes first = build();
  EXPECT_TRUE(first == build());
  // Another seed must change the island, which shows that the bytes compared above do depend on
  // it.
  WriteMap("geography: 1", "geography: 1\nseed: 2");
  EXPECT_FALSE(first == build());
}

TEST(GameMaps, UseEveryGimmickConditionAndTask) {
  const Atlas atlas(houseContent);
  // What the maps play, written out as one text in which the names of the classes are searched.
  std::string all;
  for (const Map& map : atlas.maps) all += WritePlay(map, atlas);
  // These two never signal, so maps must not use them.
  const std::set<std::string_view> unused{"CharacterChanged", "AnyUserDisconnected"};
  int count = 0;
  for (const Engine::ClassInfo* info : Engine::Registry::All()) {
    const bool isOfMaps =
        info->FullName.find("::Gimmicks::Triggers::") != std::string::npos || info->ShortName.starts_with("GimmickBehavior");
    if (!isOfMaps || unused.contains(info->ShortName)) continue;
    const std::string name(info->ShortName);
    // The sign behind the name matters: without it a class would count as used when only a longer
    // name that begins alike is there.
    EXPECT_TRUE(std::ranges::any_of(std::array{name + ':', name + '}', name + '"'}, [&](const std::string& word) {
      return all.find(word) != std::string::npos;
    })) << name;
    ++count;
  }
  // Guards the filter above: if it matched nothing, the loop would check nothing and pass.
  EXPECT_GE(count, 55);
}

TEST(HomeIslandTest, WaterMirrorsTheHorizonFarOffAndTheHeightsNearBy) {
  HomeIsland::Sky sky{};
  // Three plain colours, so that each channel of the water tells which part of the sky it mirrors:
  // red for the horizon, blue for the heights.
  sky.colours = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
  Colour farther(0, 0, 0), nearer(0, 0, 0);
  for (const Engine::MeshVertex& vertex : sky.BuildWater({0, 0, 0}).Build().vertices) {
    EXPECT_GT(vertex.normal.y, 0.9f) << "it is seen from above";
    // Adds up the colours of each half. Only channels of the same half are compared, so it does
    // not matter that the halves may have different numbers of vertices.
    Colour& half = vertex.position.z > 0 ? farther : nearer;
    half = half + Engine::Unpacked(vertex.colour);
  }
  EXPECT_GT(farther.r, 2 * farther.b);
  EXPECT_GT(nearer.b, 2 * nearer.r);
}

}  // namespace
}  // namespace Radez::QV::Tools::MapKit
