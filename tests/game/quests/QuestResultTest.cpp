// The result, fed with answers that no ordinary win gives. An ordinary one is in tests/roads/results.road.
#include <gmock/gmock.h>

#include "driver/Road.h"
#include "engine/ui/Label.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/events/App.h"
#include "game/screens/results/QuestResultPopup.h"
#include "game/screens/results/QuestResultRewardView.h"
#include "game/screens/worldmap/WorldInitializeData.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {
namespace {

using Protocol::RewardReason;
using testing::ElementsAre;
using Display = Protocol::QuestsCompleteResponse::RoundRewardDisplayType;
using FollowType = Protocol::Battle::FollowType;

// Feeds the result popup with made-up answers of the server and follows it from view to view. A
// test fills the payload, the other players and the helper first and then calls Open, which puts
// them into a response and shows the popup. Road steps then tap or go back through the views, and
// finishedViews counts those that report their end. The defaults describe a known quest without a
// change of rank, so a test sets only what it is about.
class QuestResult : public testing::Test {
protected:
  QuestResult() {
    Go("follow common/home");
    payload.QuestId = payload.CurrentQuest.QuestId = 110110101;
    payload.BeforeUserRank = payload.AfterUserRank = 1;
    Postman::SceneBroker().Receive<Events::FinishedResultViewEvent>().Subscribe([this] { ++finishedViews; }).AddTo(subscriptions);
  }

  void Go(std::string_view steps) { Roads::Go(driver, steps); }
  void Open() {
    Protocol::QuestsCompleteResponse response;
    response.Payload = payload;
    Popup::Show<Popup::QuestResultPopup>(ResultPopupInitializeData(response, others, helper)).Subscribe().AddTo(subscriptions);
  }

  static Protocol::RewardViewModelData Whetstones(std::uint32_t amount) { return {1, 501, amount}; }
  void Give(RewardReason reason) { payload.FirstQuestRewards.push_back({static_cast<std::uint8_t>(reason), {Whetstones(1)}}); }
  void Drop(Display display, std::uint32_t amount) {
    payload.RoundQuestRewards.push_back({static_cast<std::uint8_t>(display), Whetstones(amount)});
  }
  // The leader is the evolution id of his one hero; an id that no hero has gives a player who
  // cannot be shown.
  static Models::Battle::User Player(std::string name, FollowType relation, std::uint32_t leader = 20) {
    Models::Battle::User user;
    user.Name = std::move(name);
    user.FollowType = static_cast<std::uint8_t>(relation);
    user.Heroes.emplace_back().HeroEvolutionId = leader;
    return user;
  }

  // The amount of each drop that is open, and "?" for each that is not.
  static std::vector<std::string> Drops() {
    std::vector<std::string> drops;
    for (const auto& slot : Popup::PopupManager::Instance().Root()->GetComponentsInChildren<DropRewardView>())
      drops.push_back(slot->IsOpened().Value() ? slot->GetComponentInChildren<Icons::IconView>()->Icon().Shown().Value : "?");
    return drops;
  }

  Roads::Driver driver{HOUSE_ROOT};
  Protocol::QuestsCompleteResponse::PayloadData payload;
  std::vector<Models::Battle::User> others;
  std::optional<Models::Battle::User> helper;
  int finishedViews = 0;
  // Members are destroyed in reverse order, so this one goes first, before the counter that its
  // handler raises and before the driver.
  Subscriptions subscriptions;
};

TEST_F(QuestResult, StampsOnlyWhatIsAchievedAndOpensHiddenDropsInTurnOrAllAtATap) {
  // 605 seconds are 10 minutes and 5, shown as "10m 05s".
  payload.ClearTime = 605;
  // The second numbers make the three cases: 3 has its crown first, 2 is stamped a little later,
  // and 1 gets none even after another second.
  payload.Missions = {{1, 1}, {2, 2}, {4, 3}};
  payload.Gold = 1234;
  // The amounts 1 to 5 serve as names for the drops. Appeared and HeadcountBonus lie open from the
  // start and come first, so 2 and 4 lead; Silver, Gold and Rainbow follow hidden, as 1, 3 and 5.
  Drop(Display::Silver, 1), Drop(Display::Appeared, 2), Drop(Display::Gold, 3), Drop(Display::HeadcountBonus, 4), Drop(Display::Rainbow, 5);
  Open();
  Go("wait \"10m 05s\"\nwait mission3/crown\ngone mission2/crown 0\nwait mission2/crown\nseconds 1\ngone mission1/crown 0");

  Go("tap resultMission/button\nwait \"1234\"\nwait @Words/HeadcountBonus");
  EXPECT_THAT(Drops(), ElementsAre("2", "4", "?", "?", "?"));
  driver.WaitUntil("the first hidden drop", [] { return Drops()[2] != "?"; });
  EXPECT_THAT(Drops(), ElementsAre("2", "4", "1", "?", "?"));
  // A tap beside the buttons opens what is still hidden, here 3 and 5, within two frames and
  // without waiting for their turn.
  driver.Tap(vec2(360, 900));
  driver.Frames(2);
  EXPECT_THAT(Drops(), ElementsAre("2", "4", "1", "3", "5"));
  Go("seconds 2\nwait resultReward/button 0");
}

TEST_F(QuestResult, OneTapShowsAllOfAPageAndTheNextLeavesIt) {
  payload.Missions = {{1, 2}, {2, 2}, {4, 2}};
  payload.Gold = 1234;
  Drop(Display::Gold, 3);
  Open();
  // The first tap must bring the last crown within 0.2 s, sooner than the stamps would come by
  // themselves. The second one leaves the page.
  Go("tap resultMission/button\nwait mission3/crown 0.2\ntap resultMission/button");
  Go("tap resultReward/button\nwait \"1234\" 0.2\nframes 5");
  EXPECT_THAT(Drops(), ElementsAre("3"));
}

TEST_F(QuestResult, AnImpatientPlayerMissesNoViewAndNoLevel) {
  // The first hero rises from level 1 to 4, which makes the three level-ups expected below. The
  // second has an id that no hero has and adds none.
  payload.UserHeroes = {{10, 1, 0, 4, 10}, {999999, 1, 0, 2, 0}};
  helper = Player("Pip", FollowType::NotFollow);
  int levels = 0;
  Postman::GlobalBroker().Receive<Events::LevelUpEvent>().Subscribe([&] { ++levels; }).AddTo(subscriptions);
  Open();
  // The condition itself presses back each time it is asked, so the views are hurried as fast as
  // the driver polls. The check for at least five ends the wait even if one too many has finished,
  // and the exact count below would then tell.
  driver.WaitUntil("the last view", [&] {
    Events::PopupBackButtonOrderEvent::Get(Popup::PopupManager::Instance().ForegroundPopupID()).PublishGlobal();
    return finishedViews >= 5;
  });
  Go("wait \"Pip\"\nseconds 2\nwait followButton 0");
  EXPECT_EQ(finishedViews, 5);
  EXPECT_EQ(levels, 3);
}

TEST_F(QuestResult, AStoryShowsOnlyItsFirstRewardsFromTheQuestToTheArea) {
  // A story quest. The helper is set but gets no view: one view finishes in all.
  payload.QuestId = 110110102;
  helper = Player("Pip", FollowType::NotFollow);
  // Given as area, quest, stage, but shown as quest, stage, area, so the popup has to sort them
  // itself.
  for (const RewardReason reason : {RewardReason::AreaFirstClear, RewardReason::QuestFirstClear, RewardReason::StageFirstClear})
    Give(reason);
  Open();
  Go("wait @Messages/RewardDescription_FirstQuestClear\ntap button until @Words/StageClear\ntap button until @Words/AreaClear\n"
     "tap button until QuestScene");
  EXPECT_EQ(finishedViews, 1);
}

TEST_F(QuestResult, OffersToFollowOnlyThoseWhoAreNotFollowedYet) {
  others = {Player("Ann", FollowType::MutualFollow), Player("Bo", FollowType::Followed), Player("Cy", FollowType::Follow)};
  helper = Player("Guide", FollowType::CantFollow);
  Open();
  // The helper cannot be followed and gets no fourth place in the list.
  Go("back until user3\nseconds 1\ngone user4 0");
  // Bo follows the player without being followed back, so he alone gets the button. Ann and Cy are
  // followed already.
  for (const auto& [slot, isOffered] : {std::pair("user1", false), std::pair("user2", true), std::pair("user3", false)})
    EXPECT_EQ(Roads::Sight::FindTouch(std::string(slot) + "/followButton").Point.has_value(), isOffered) << slot;

  // The server knows no such player: the button stays for another try.
  Go("tap user2/followButton\nwait Common/SingleButton");
  EXPECT_TRUE(Roads::Sight::Find("user2/followButton").at(0)->GetComponent<Engine::Button>()->Interactable());
}

TEST_F(QuestResult, GoesOnPastWhatCannotBeShown) {
  // The quest, the reward and Ann's leader all have ids that the tables lack. The lines this
  // leaves in the log are allowed before the popup opens, and the five views must still run to
  // their end.
  payload.QuestId = payload.CurrentQuest.QuestId = 4242;
  payload.Missions = {{1, 2}, {2, 2}};
  payload.RoundQuestRewards = {{1, {1, 4242, 1}}};
  payload.ScenarioOpenedHeroIds = {2};
  others = {Player("Ann", FollowType::NotFollow, 999999)};
  Go("allow \"resultFriend, which is left out\"\nallow 4242");
  Open();
  Go("back until QuestScene");
  EXPECT_EQ(finishedViews, 5);
}

TEST_F(QuestResult, TheFirstClearOfTheTutorialLeadsHomeAndTheMapWillOpenAtTheNextQuest) {
  payload.QuestId = Models::Quests::TutorialQuestIds[0];
  // The next quest matters for its location: that is what the map must remember, although the
  // player does not go there now.
  payload.NextQuest = {.QuestId = 110110201, .LocationId = 1101102};
  Give(RewardReason::QuestFirstClear), Give(RewardReason::TutorialClear);
  bool isTold = false;
  Postman::GlobalBroker().Receive<Events::CompletedTutorialEvent>().Subscribe([&] { isTold = true; }).AddTo(subscriptions);
  // The popup opens over the area screen, so arriving at HomeScene shows that the end of the
  // tutorial leads elsewhere than back to the map.
  Go("tap questIcon\nwait AreaScreen");
  Open();
  Go("back until @Words/TutorialClear\ntap button until HomeScene");
  EXPECT_TRUE(isTold);
  EXPECT_EQ(Serialization::PlayerPrefsSerializer::GetInt(World::WorldInitializeData::LastFocusLocationKey), 1101102);
}

}  // namespace
}  // namespace Radez::QV::UI
