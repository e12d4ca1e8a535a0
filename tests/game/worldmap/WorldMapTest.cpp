// Where the world map opens, and what its screens must survive. With the game's own tables: world 1, region 11, area 1101, level 11011,
// location 1101101, quest 110110101.
#include "driver/Road.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/display/Mannequin.h"
#include "game/data/quests/UserQuests.h"
#include "game/data/quests/UserWorlds.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/screens/quests/QuestSelect.h"
#include "game/screens/worldmap/QuestHelperManager.h"
#include "game/screens/worldmap/QuestSceneArguments.h"
#include "game/screens/worldmap/WorldController.h"

namespace Radez::QV::World {
namespace {

using Address = Protocol::QuestCompleteAddressViewModelData;
using OpenType = WorldInitializeData::OpenType;
using SceneManagements::QuestSceneArgument;
using UI::UnlockQuestInfo;

// Derives the location, the level and the area by cutting digits off the quest's number: 110110101
// gives 1101101, 11011 and 1101. This holds only for quests numbered in this way; a number such as
// 7 gives zeros.
Address AddressOf(std::uint32_t quest) {
  return {quest, quest / 100, static_cast<std::uint16_t>(quest / 10000), static_cast<std::uint16_t>(quest / 100000)};
}

// What the game knows after a clear. Without a next quest nothing can unlock but the shrines that
// are named.
UnlockQuestInfo Cleared(std::uint32_t quest, std::optional<Address> next = {}, std::vector<std::uint32_t> shrines = {}) {
  return UnlockQuestInfo({.CurrentQuest = AddressOf(quest), .NextQuest = next, .OpenedShrineIds = std::move(shrines)});
}

// A missing row counts as 0, so a 0 in the tables below means that there must be none.
template <class Row>
std::uint32_t IdOf(const Models::RowPtr<Row>& row) {
  return row ? row->Id : 0;
}

// Starts the whole game for each test and drives it by written steps. Enter goes straight to the
// quest scene with an argument of the test's choosing, while Go does what a player would do, along
// with changes to the data and to the connection.
class WorldMap : public testing::Test {
protected:
  // Opens a second level of area 1101 and a first one of area 1102, but no place in 1102. Place
  // 1101203 has the higher number but belongs to level 11012, so the farthest place of level 11011
  // remains 1101102.
  WorldMap() {
    Go(R"(follow common/home
          add UserAreaLevels AreaLevelId=11012
          add UserAreaLevels AreaLevelId=11021
          add UserLocations LocationId=1101102 Status=1
          add UserLocations LocationId=1101203 Status=1)");
  }
  void Go(const std::string& steps) { Roads::Go(driver, steps); }
  // Returns only when the named screen has come, which need not be the first one that the scene
  // shows.
  void Enter(QuestSceneArgument argument, std::string_view screen) {
    SceneManagements::SceneRootManager::Instance().LoadNextScene("QuestScene", std::make_shared<QuestSceneArgument>(std::move(argument)));
    driver.WaitFor(screen);
  }
  // The name of the point where he is seen; empty when he is not.
  static std::string HeroStandsAt() {
    // The mannequin must exist, since it is used without a check. Whether he is seen is read from
    // his renderer, because a hidden hero still has a parent.
    const auto hero = Engine::FindObject<Mannequin::Mannequin>();
    return hero->GetComponentInChildren<Engine::SkinnedMeshRenderer>()->Enabled() ? hero->Transform()->Parent()->Name() : "";
  }

  Roads::Driver driver{HOUSE_ROOT};
};

TEST_F(WorldMap, AClearUnlocksAnAreaOrAPlaceOrNothing) {
  // A new area takes precedence: its row reports no new place, although the place changes as well.
  // With the unknown area 9 the place still unlocks and only the area is missing. When nothing
  // unlocks, the rows of the next quest are filled in all the same.
  const struct {
    const char* what;
    UnlockQuestInfo info;
    bool unlocksArea, unlocksLocation;
    std::uint32_t area, location;
  } cases[] = {
      {"another area", Cleared(110110313, AddressOf(110210101)), true, false, 1102, 0},
      {"another place", Cleared(110110101, AddressOf(110110201)), false, true, 1101, 1101102},
      {"the same place", Cleared(110110101, AddressOf(110110102)), false, false, 1101, 1101101},
      {"an unknown area", Cleared(110110101, Address{110110201, 1101102, 11011, 9}), false, true, 0, 1101102},
      {"no next quest", Cleared(110110101), false, false, 0, 0},
      {"an unknown quest was cleared", Cleared(7, AddressOf(110210101)), false, false, 0, 0},
  };
  for (const auto& [what, info, unlocksArea, unlocksLocation, area, location] : cases)
    EXPECT_EQ(std::tuple(info.UnlockArea, info.UnlockLocation, IdOf(info.Area), IdOf(info.Location)),
              std::tuple(unlocksArea, unlocksLocation, area, location))
        << what;

  // The unknown shrine 5 is dropped and the others keep the order in which they were given.
  const auto shrines = Cleared(110110101, {}, {1102104, 5, 1101104}).OpenedShrineLocations;
  EXPECT_EQ(std::tuple(shrines.size(), IdOf(shrines[0]), IdOf(shrines[1])), std::tuple(2, 1102104, 1101104));
}

TEST_F(WorldMap, OpensWhereItIsWanted) {
  using Data = WorldInitializeData;
  // The stored place must be written before the data is made, because the data reads it when it is
  // constructed. The rows are built from top to bottom, so after(0) leaves 0 behind for all rows
  // below it.
  const auto after = [](std::int32_t lastLocation) {
    Serialization::PlayerPrefsSerializer::SetInt(Data::LastFocusLocationKey, lastLocation);
    return Data();
  };
  const auto on = [](std::uint32_t quest, OpenType type) { return Data(Models::Quests::First<&Models::Quest::Id>(quest), type); };
  // Where he stands when neither the stored place nor the wanted quest decides: the farthest open
  // place of level 11011.
  constexpr std::uint32_t openEventQuest = 301001, closedEventQuest = 302001, standing = 1101102;
  // Quest 110210101 lies at 1102101, which is not open: its list falls back to the standing place,
  // but its region can still be shown. A new place starts from the old one, 1101101, so that the
  // unlocking can be shown; a new region starts in the new area, 1201.
  const struct {
    const char* what;
    Data data;
    std::string_view screen;
    std::uint32_t area, location;
  } cases[] = {
      {"where he was last", after(1101203), "AreaScreen", 1101, 1101203},
      {"he was last where this account has never been", after(1202101), "AreaScreen", 1101, standing},
      {"the farthest place of Normal", after(0), "AreaScreen", 1101, standing},
      {"a quest's list", on(110120301, OpenType::QuestSelect), "QuestSelectScreen", 1101, 1101203},
      {"a quest at a place that has not opened", on(110210101, OpenType::QuestSelect), "AreaScreen", 1101, standing},
      {"the quest of a locked shrine", on(110110401, OpenType::QuestSelect), "AreaScreen", 1101, standing},
      {"a quest's region", on(110210101, OpenType::Region), "RegionScreen", 1102, 0},
      {"a preparation", on(110110101, OpenType::Prepare), "QuestPrepareScreen", 1101, 1101101},
      {"a preparation without the quest's record", on(110120301, OpenType::Prepare), "QuestSelectScreen", 1101, 1101203},
      {"a quest beyond his road", on(120110101, OpenType::QuestSelect), "AreaScreen", 1101, standing},
      {"an open event", on(openEventQuest, OpenType::QuestSelect), "EventQuestSelectScreen", 1101, standing},
      {"a closed event", on(closedEventQuest, OpenType::Prepare), "EventTopScreen", 1101, standing},
      {"a new place", Data(Cleared(110110101, AddressOf(110110201))), "QuestUnlockScreen", 1101, 1101101},
      {"a new area", Data(Cleared(110110313, AddressOf(110210101))), "QuestUnlockScreen", 1101, 0},
      {"a new region", Data(Cleared(110210301, AddressOf(120110101))), "QuestUnlockScreen", 1201, 0},
      {"nothing new", Data(Cleared(110110101)), "QuestSelectScreen", 1101, 1101101},
      {"the event has closed meanwhile", Data(Cleared(closedEventQuest)), "EventTopScreen", 1101, standing},
      {"an unknown quest was cleared", Data(Cleared(7)), "AreaScreen", 1101, standing},
  };
  for (const auto& [what, data, screen, area, location] : cases)
    EXPECT_EQ(std::tuple(data.ScreenName(), IdOf(data.StartArea()), IdOf(data.StartLocation())), std::tuple(screen, area, location))
        << what;
  // Now a place in area 1102 is open too, and it goes before 1101103, the farther place on the
  // first island.
  Go("add UserLocations LocationId=1101103 Status=3\nadd UserLocations LocationId=1102101 Status=1");
  EXPECT_EQ(IdOf(after(0).StartLocation()), 1102101) << "on a new device, on the farthest island";
}

TEST(WorldScroll, TheRegionFollowsTheListPastItsEnds) {
  // Three regions span 600, which is 300 for each one after the first, and the offset is (1 -
  // position) * 600: at 1.25 it is -150. Positions outside 0 to 1 are not clamped. A single region
  // has no span and stays at 0.
  for (const auto& [position, z] : {std::pair(0.0f, 600), {0.5f, 300}, {1, 0}, {1.25f, -150}, {-0.25f, 750}})
    EXPECT_FLOAT_EQ(WorldController::ScrollOffset(3, position), static_cast<float>(z)) << position;
  EXPECT_EQ(WorldController::ScrollOffset(1, 0.7f), 0);
}

TEST_F(WorldMap, AnUnlockLeadsToWhatHasOpened) {
  // The unlock begins on its own screen, as the table above shows, so waiting for the area screen
  // also checks that it comes to its end by itself.
  Enter(QuestSceneArgument(Cleared(110110101, AddressOf(110110201), {1101104})), "AreaScreen");
  Go("wait \"Wind Shrine has opened\"");
  EXPECT_EQ(HeroStandsAt(), "stand2");
  Enter(QuestSceneArgument(Cleared(110110313, AddressOf(110210101), {1101104})), "RegionScreen");
  Go("wait \"Dappled Woods\"\nwait \"Wind Shrine has opened\"\ngone \"Wind Shrine has opened\"\n"
     "wait \"A story still waits at Reedpipe Hill\"");
}

TEST_F(WorldMap, AnUnlockThatIsCutShortBlocksNoLinks) {
  // Waits for the unlock screen only, so that the change of scene falls into the middle of the
  // unlock. The link afterwards must still be able to open the map.
  Enter(QuestSceneArgument(Cleared(110110101, AddressOf(110110201))), "QuestUnlockScreen");
  Go("scene HomeScene\nwait HomeTopScreen\nlink scene?name=QuestScene&type=Area&id=110110101\nwait AreaScreen");
}

TEST_F(WorldMap, TheHeroIsNotLostBetweenALevelChangeAndTheWayBack) {
  Enter({}, "AreaScreen");
  Go("tap levelSelectButton\ntap @Words/LevelHard\ngone levelSelectPopup");
  // The level change moves the focus to the Hard place; the departure must come after that, or the
  // test would not cover the two together.
  driver.WaitUntil("the level", [] { return WorldController::Instance()->NowFocusLocationInfo()->Location()->Id == 1101203; });
  Events::DepartureAreaEvent::Get().PublishScene();
  Go("seconds 1");
  // Makes sure that the departure did hide him, since otherwise his return below would prove
  // nothing.
  EXPECT_EQ(HeroStandsAt(), "");
  Go("tap areaSelectButton\nwait RegionScreen\ntap 360,800\nwait AreaScreen");
  EXPECT_EQ(HeroStandsAt(), "stand2");
}

TEST_F(WorldMap, HelpersAreAskedForOnceAStay) {
  // Chooses a quest, checks that the default party has got a helper, and returns the number of
  // requests since the game started. The results therefore add up: 1, 1, 2 means that the second
  // stay asked for nothing and the third asked once.
  const auto choose = [&] {
    QuestSelect(Models::UserQuests::All().First());
    driver.WaitFor("QuestPrepareScreen");
    EXPECT_TRUE(QuestHelperManager::Instance().TryGetPartyAssignedHelper(*Models::UserParties::GetDefaultParty()));
    return driver.CountRequests("/quests/friends");
  };
  Enter({}, "AreaScreen");
  EXPECT_EQ(choose(), 1);
  QuestSceneArgument fromTheParty;
  // Coming back from the party counts as the same stay, so the helpers already fetched are kept.
  fromTheParty.IsIgnoreClearHelperCache = true;
  Enter(fromTheParty, "AreaScreen");
  EXPECT_EQ(choose(), 1);
  Enter({}, "AreaScreen");
  EXPECT_EQ(choose(), 2);
}

TEST_F(WorldMap, WhoLeavesBeforeHisHelperIsKnownIsNotLedToThePreparation) {
  Enter({}, "AreaScreen");
  // Set before the quest is chosen, so that the answer is still on its way when he leaves. The
  // final count shows that the request was really made.
  Go("lag 60");
  QuestSelect(Models::UserQuests::All().First());
  Go("scene HomeScene\nwait HomeTopScreen\nseconds 3\nwait HomeTopScreen\nexpect /quests/friends == 1");
}

TEST_F(WorldMap, AWorldThatCannotBeBuiltLeadsHome) {
  // The error is allowed beforehand, as it is expected here. The two places of level 11011 get
  // numbers that belong to no area, and the last tap shows that the home screen still answers
  // after the return.
  Go(R"(allow "The world map cannot be built"
        set UserLocations[LocationId=1101101].LocationId 1
        set UserLocations[LocationId=1101102].LocationId 2
        tap questIcon
        wait QuestScene
        wait HomeTopScreen
        tap menuButton)");
}

}  // namespace
}  // namespace Radez::QV::World
