// What the lists of quests, enemies, parties and players make of their rows.
#include <gmock/gmock.h>

#include "driver/Road.h"
#include "engine/data/content/BuiltIn.h"
#include "game/data/battle/Enemies.h"
#include "game/data/quests/UserQuests.h"
#include "game/foundation/time/Times.h"
#include "game/menus/friends/OtherUserView.h"
#include "game/screens/quests/QuestCells.h"
#include "game/screens/quests/QuestEnemyList.h"
#include "game/screens/worldmap/QuestHelperManager.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {
namespace {

// Checks how rows of the tables become what the player sees: the order and choice of quest and
// enemy cells, the card of a quest, the party and helper at the preparation, and the text for a
// last login. The first tests call the list functions directly and compare the cells. The card is
// set up by hand under the popup root and read through road steps, and the preparation is reached
// through the home scene. The fixture goes there first, which also provides the tables that the
// lookups need.
class QuestLists : public testing::Test {
protected:
  QuestLists() { Go("follow common/home"); }

  void Go(std::string_view steps) { Roads::Go(driver, steps); }
  static Models::RowPtr<Models::Quest> Quest(std::uint32_t id) { return Models::Quests::First<&Models::Quest::Id>(id); }

  Roads::Driver driver{HOUSE_ROOT};
};

TEST_F(QuestLists, TheHigherListOrderComesFirstAndAnUnknownQuestIsLeftOut) {
  Models::RowList<Models::UserQuest> records;
  // No quest has the id 4242, so its record yields no cell. The order expected below is neither
  // that of the records nor that of the ids, so it can come only from the list order.
  for (const std::uint32_t id : {110110201, 4242, 110110101, 110110102}) {
    const auto record = std::make_shared<Models::UserQuest>();
    record->QuestId = id;
    records.Add(Models::RowPtr<Models::UserQuest>(record));
  }
  std::vector<std::uint32_t> listed;
  for (const QuestCellData& cell : QuestCellData::ListOf(records)) listed.push_back(cell.Quest->Id);
  EXPECT_THAT(listed, testing::ElementsAre(110110102, 110110201, 110110101));
}

TEST_F(QuestLists, TheBossLeadsTheEnemiesWhoFollowByElementAndNoBoxIsAmongThem) {
  const std::vector<QuestEnemyCellData> cells = QuestEnemyCellData::ListOf(*Quest(110110313));
  // With at least two enemies after the boss, the check of their order has something to compare.
  ASSERT_GT(cells.size(), 2u);
  EXPECT_TRUE(cells[0].QuestEnemy->IsMatchEnemyRank(Protocol::EnemyRank::Boss));
  // Starts behind the boss, who leads whatever his element is.
  EXPECT_TRUE(
      std::ranges::is_sorted(cells.begin() + 1, cells.end(), {}, [](const auto& cell) { return cell.QuestEnemy->Enemy()->ElementType; }));
  EXPECT_LT(cells.size(), Quest(110110313)->QuestEnemies().size());
}

TEST_F(QuestLists, AGuestOfARoomSeesNoCostRewardsOrMissionsAndAQuestMayLackItsBoss) {
  const auto card = Engine::Instantiate(Engine::BuiltIn::Load<SceneObject>("quests/PvEQuestView"), Popup::PopupManager::Instance().Root());
  // False makes this the card of a guest. He still sees the boss, but no mission and no rewards,
  // and a stamina of 0.
  card->GetComponent<PvEQuestView>()->Initialize(QuestCellData(Quest(501001), false));
  Go("wait pveQuest/bossIconView 0\ngone pveQuest/mission1 0\ngone pveQuest/uiRoot 0");
  EXPECT_EQ(Roads::Sight::Find("pveQuest/stamina").at(0)->GetComponent<Engine::Label>()->Text(), "0");
  // The same card is filled again, so the boss icon of the first quest must be taken away, not
  // merely left unset.
  card->GetComponent<PvEQuestView>()->Initialize(QuestCellData(Quest(110110101), true));
  Go("gone pveQuest/bossIconView 0");
}

TEST_F(QuestLists, ThePreparationOpensAtThePartyLastUsedAndEachPartyKeepsItsHelper) {
  // Party 77 has one hero and is made the default, so the preparation must open at it. Party 78
  // gets no heroes and comes last in the table.
  Go("add UserParties Id=77 Name=Seventh\nadd UserParties Id=78 Name=Vacant\n"
     "add UserPartyHeroes Id=770 UserPartyId=77 UserHeroId=2 HeroSkinId=21\nset UserDefaultParties.UserPartyId 77\n"
     "tap questIcon\ntap \"Village Path\"\ntap battleQuest\nwait QuestPrepareScreen\nseconds 1\nwait \"Seventh\" 0\n"
     "tap helperButton\ntap selectButton#3\ngone HelperSelectPopup");
  const auto& helpers = World::QuestHelperManager::Instance();
  const auto helperOf = [&](std::uint64_t id) {
    return helpers.TryGetPartyAssignedHelper(*Models::UserParties::First<&Models::UserParty::Id>(id)).value().AccountId;
  };
  // The steps count the buttons from one, so selectButton#3 is the helper at index 2.
  EXPECT_EQ(helperOf(77), helpers.FriendHelpers()[2].AccountId);
  EXPECT_NE(helperOf(78), helperOf(77));

  // The last party is 78. With its helper taken away, the swipe to it must bring the message that
  // one is missing.
  World::QuestHelperManager::Instance().AssignPartyHelper(*Models::UserParties::All().Last(), {});
  Go("swipe member4 -300 0\nwait \"Vacant\"\nwait @Messages/HelperMissing");
}

TEST_F(QuestLists, TheLastLoginIsToldInItsCoarsestUnit) {
  // Units are cut off, not rounded: 90 minutes are 1h, and 92 hours, almost four days, are 3d. Up
  // to 5 minutes count as online, and so does a login that lies in the future.
  const std::pair<std::chrono::minutes, std::string_view> cases[] = {
      {-2min, "Online"}, {5min, "Online"},        {6min, "6m ago"}, {59min, "59m ago"},
      {90min, "1h ago"}, {24h - 1min, "23h ago"}, {24h, "1d ago"},  {92h, "3d ago"},
  };
  for (const auto& [away, text] : cases) EXPECT_EQ(LastLoginText::Convert(TimeManagements::Times::Now() - away), text);
}

}  // namespace
}  // namespace Radez::QV::UI
