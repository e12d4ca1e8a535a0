#include "protocol/api/Quests.h"

#include "protocol/api/Coop.h"
#include "protocol/api/Friends.h"
#include "protocol/api/Missions.h"
#include "protocol/api/Town.h"
#include "protocol/records/Heroes.h"
#include "protocol/records/Items.h"
#include "protocol/records/Parties.h"
#include "protocol/records/Quests.h"
#include "protocol/records/Worlds.h"
#include "protocol/tables/Items.h"
#include "protocol/tables/Missions.h"
#include "protocol/tables/Quests.h"
#include "protocol/tables/Worlds.h"
#include "server/Records.h"
#include "server/player/Heroes.h"
#include "server/player/Rewards.h"
#include "server/quests/Progress.h"
#include "tests/server/ServerTest.h"

namespace Radez::QV::Server {
namespace {

constexpr std::uint32_t firstWalk = 110110101, secondQuest = 110110201;

class QuestsTest : public ServerWithContentTest {
protected:
  QuestsStartResponse Start(std::uint32_t quest, Engine::Bytes helper = {}) {
    return Send(QuestsStartRequest{quest, 1, std::move(helper), std::to_string(++tokens)});
  }
  QuestsCompleteResponse::PayloadData Win(std::uint32_t quest, const QuestsCompleteRequest& report = {}) {
    EXPECT_EQ(Refusal(Start(quest)), "");
    return Send(report).Payload;
  }
  std::uint32_t Gold() { return Records<UserWallet>().at(0).Amount; }
  std::uint32_t Jewels() { return Records<UserJewel>().at(0).Amount; }
  std::uint16_t Stamina() { return Records<UserParam>().at(0).Stamina; }
  const Quest& Row(std::uint32_t quest) { return server->Masters().Get<Quest>(quest); }

  int tokens = 0;
};

TEST_F(QuestsTest, TakesStaminaAtTheStartAndPaysAWinOnce) {
  EXPECT_EQ(Refusal(Send(QuestsCompleteRequest{})), "NoRun");
  EXPECT_EQ(Refusal(Start(secondQuest)), "QuestClosed");
  const std::uint16_t stamina = Stamina();
  const Battle::Quest battle = Opened(Start(firstWalk));
  EXPECT_EQ(Stamina(), stamina - Row(firstWalk).StaminaCost);
  EXPECT_EQ(battle.Digest.size(), 32 * BattleTables().size());
  ASSERT_EQ(battle.Users.at(0).Heroes.size(), 4u);
  EXPECT_GT(battle.Users[0].Heroes[0].Weapon.EquipStatus.Attack, 0);

  const std::uint32_t before = Gold();
  const QuestsCompleteRequest greedy{.Gold = 4'000'000'000, .TreasureSourceIds = {1, 1, 1, 999}};
  const auto result = Send(greedy).Payload;
  EXPECT_LT(result.Gold, 5000u);
  EXPECT_LE(std::ranges::count_if(result.RoundQuestRewards, [](const auto& drop) { return drop.DisplayType < 100; }), 1);
  EXPECT_EQ(result.NextQuest.value().QuestId, secondQuest);
  EXPECT_GT(result.UserHeroes.at(0).AfterLevel + result.UserHeroes[0].AfterExp, 1u);
  const std::uint32_t paid = Gold();
  EXPECT_GE(paid, before + result.Gold);

  // The answer was lost, and the game asks again.
  EXPECT_EQ(Engine::Pack(Send(greedy).Payload), Engine::Pack(result));
  EXPECT_EQ(Gold(), paid);
}

TEST_F(QuestsTest, FirstClearsAndMissionsArePaidOnlyOnce) {
  using enum QuestsCompleteResponse::MissionClearType;
  const auto first = Win(firstWalk, {.KnockoutHeroCount = 1});
  EXPECT_EQ(first.Missions.at(0).ClearStatus, NumberOf(NotCleared));
  EXPECT_EQ(first.FirstQuestRewards.at(0).RewardReason, NumberOf(RewardReason::QuestFirstClear));
  EXPECT_EQ(first.FirstQuestRewards[0].Rewards.size(), 1u) << "each wants a tap";
  EXPECT_EQ(first.RoundQuestRewards.at(0).Reward.Amount, 4u) << "three drops of the first win, and that of every win";
  const auto second = Win(firstWalk);
  EXPECT_EQ(second.Missions.at(0).ClearStatus, NumberOf(ClearJustNow));
  EXPECT_FALSE(second.NextQuest);
  const auto third = Win(firstWalk);
  EXPECT_EQ(third.Missions.at(0).ClearStatus, NumberOf(Cleared));
  EXPECT_TRUE(third.FirstQuestRewards.empty());
}

TEST_F(QuestsTest, TheMissionThatIsPickedOutCanBeDoneNow) {
  constexpr std::uint32_t levelUp = 51, build = 41, evolve = 52;
  const auto pickedOut = [this] {
    Send(MissionsListRequest{});
    const std::uint16_t pickup = Records<UserParam>().at(0).MissionPickupId;
    const Mission* mission = FindRow(server->Masters().Rows<Mission>(), &Mission::PickupId, pickup);
    return pickup ? mission->Id : 0;
  };
  Win(TutorialQuestId);
  EXPECT_EQ(pickedOut(), 0u) << "the road comes first";
  Win(firstWalk);
  EXPECT_EQ(pickedOut(), levelUp);
  server->AsPlayer(std::stoull(account), [&](Call& call) {
    std::vector<StoredMission> missions = call.Load<StoredMission>();
    for (StoredMission& mission : missions) mission.IsPaid |= mission.MissionId == levelUp || mission.MissionId == build;
    call.Save(missions);
  });
  EXPECT_EQ(pickedOut(), 0u) << "no hero has come far enough to evolve";
  server->AsPlayer(std::stoull(account), [](Call& call) {
    std::vector<UserHero> heroes = call.Load<UserHero>();
    heroes.at(0).Level = 99;
    call.Save(heroes);
  });
  EXPECT_EQ(pickedOut(), 0u) << "he lacks the gems of his colour";
  server->AsPlayer(std::stoull(account), [](Call& call) { Pay(call, Reward::Item(301, 5)); });
  EXPECT_EQ(pickedOut(), evolve);
  constexpr std::uint32_t price = 5000;
  constexpr std::uint64_t fountain = 3;
  server->AsPlayer(std::stoull(account), [gold = Gold()](Call& call) { Charge(call, Reward::Money(WalletType::Gold, gold - price)); });
  EXPECT_EQ(pickedOut(), evolve);
  Send(TownInitRequest{});
  EXPECT_EQ(Refusal(Send(TownBuildRequest{fountain})), "");
  EXPECT_EQ(Records<UserParam>().at(0).MissionPickupId, 0u) << "his gold went into the town";
  server->AsPlayer(std::stoull(account), [](Call& call) { Pay(call, Reward::Money(WalletType::Gold, price)); });
  EXPECT_EQ(pickedOut(), evolve);

  constexpr std::uint32_t lastBattle = 120210301, easiestHard = 61;
  const auto winRoadBut = [this](std::uint32_t left) {
    server->AsPlayer(std::stoull(account), [left](Call& call) {
      for (const Quest& quest : call.Masters.Rows<Quest>())
        if (quest.Difficulty == 1 && quest.LocationId != 0 && EventOf(call, quest) == 0 && quest.Id != left) Clear(call, quest, 0);
    });
  };
  winRoadBut(lastBattle);
  EXPECT_EQ(pickedOut(), evolve) << "the road is not at its end";
  std::vector<Quest> quests = server->Masters().Rows<Quest>();
  quests.push_back(Row(lastBattle));
  quests.back().Id = 120210309;
  quests.back().ListOrder += 1;
  server->Masters().Give(quests);
  winRoadBut(quests.back().Id);
  EXPECT_EQ(pickedOut(), easiestHard) << "a side quest may wait";
}

TEST_F(QuestsTest, WhatWasWonBeforeItsMissionCameCountsAsWell) {
  constexpr std::uint32_t reedpipeOnHard = 11012, mission = 61;
  server->AsPlayer(std::stoull(account), [](Call& call) {
    for (const Quest& quest : call.Masters.Rows<Quest>())
      if (AddressOf(call, quest).AreaLevelId == reedpipeOnHard) Clear(call, quest, 0);
    call.Save(std::vector<StoredMission>());
  });
  const auto missions = Send(MissionsListRequest{}).Payload.Missions;
  EXPECT_TRUE(std::ranges::find(missions, mission, &MissionViewModelData::MissionId)->Acceptable);
}

TEST_F(QuestsTest, WhatWasTriedIsNotNewAndWhoGotUpAgainHasFallen) {
  using enum QuestsCompleteResponse::MissionClearType;
  const auto status = [this] {
    const std::vector<UserQuest> records = Records<UserQuest>();
    return FindRow(records, &UserQuest::QuestId, firstWalk)->Status;
  };
  EXPECT_EQ(status(), NumberOf(QuestStatus::Newed));
  Start(firstWalk);
  EXPECT_EQ(status(), NumberOf(QuestStatus::Opened));
  EXPECT_EQ(Records<UserCurrentQuest>().at(0).QuestId, firstWalk);
  Send(QuestsContinueRequest{"again"});
  EXPECT_EQ(Send(QuestsCompleteRequest{}).Payload.Missions.at(0).ClearStatus, NumberOf(NotCleared));
  EXPECT_FALSE(Records<UserCurrentQuest>().at(0).Mission1Cleared);
  EXPECT_EQ(Win(firstWalk).Missions.at(0).ClearStatus, NumberOf(ClearJustNow));
}

TEST_F(QuestsTest, AWelcomeGiftWaitsOnceAfterTheSecondVictory) {
  const auto presents = [this] { return Records<UserParam>().at(0).PresentCount; };
  Win(firstWalk);
  Win(firstWalk);
  EXPECT_EQ(presents(), 0);
  for (int victory = 0; victory < 2; ++victory) {
    Win(secondQuest);
    EXPECT_EQ(presents(), 1);
  }
}

TEST_F(QuestsTest, AHelperCountsWhereAMissionAsksForHisColour) {
  constexpr std::uint32_t trial = 110210401;  // wants two red heroes, and a newcomer has one
  server->AsPlayer(std::stoull(account), [](Call& call) { call.Save(std::vector{UserQuest{.QuestId = trial}}); });
  const auto isRed = [this](const Battle::User& helper) {
    const auto& stage = server->Masters().Get<HeroEvolution>(helper.Heroes.at(0).HeroEvolutionId);
    return server->Masters().Get<Hero>(stage.HeroId).ElementType == NumberOf(ElementType::ElementRed);
  };
  const auto helpers = Opened(Send(QuestsFriendsRequest{}));
  const auto red = std::ranges::find_if(helpers, isRed);
  ASSERT_NE(red, helpers.end());
  const auto clearStatus = [&](const Engine::Bytes& helper) {
    Start(trial, helper);
    return Send(QuestsCompleteRequest{}).Payload.Missions.at(2).ClearStatus;
  };
  EXPECT_EQ(clearStatus({}), NumberOf(QuestsCompleteResponse::MissionClearType::NotCleared));
  EXPECT_EQ(clearStatus(Encrypt(Engine::Pack(*red), *own, trial)), NumberOf(QuestsCompleteResponse::MissionClearType::ClearJustNow));
}

TEST_F(QuestsTest, AHeroWhomThePlayerHasIsShownAsTheMemoriesThatHeBrings) {
  constexpr std::uint32_t vento = 120210301, noa = 80, noasMemory = 408;
  server->AsPlayer(std::stoull(account), [](Call& call) {
    Pay(call, {NumberOf(PresentType::Hero), noa, 1});
    call.Save(std::vector{UserQuest{.QuestId = vento}});
  });
  const auto result = Win(vento);
  EXPECT_TRUE(std::ranges::any_of(result.RoundQuestRewards, [](const auto& find) { return find.Reward.PresentId == noasMemory; }));
  for (const FirstQuestRewardViewModelData& group : result.FirstQuestRewards)
    for (const RewardViewModelData& reward : group.Rewards) EXPECT_NE(reward.PresentType, NumberOf(PresentType::Hero));
}

TEST_F(QuestsTest, TheWholeMapOpensQuestByQuest) {
  Engine::WallClock::SetForTests(Engine::DateTime::Of(2027, 1, 6));  // when the events that have an area are on
  std::set<std::uint32_t> won, shrines;
  for (bool hasWon = true; std::exchange(hasWon, false);)
    for (const UserQuest& open : Records<UserQuest>()) {
      if (Row(open.QuestId).LocationId == 0 || !won.insert(open.QuestId).second) continue;
      Engine::WallClock::Advance(std::chrono::hours(4));
      for (const std::uint32_t shrine : Win(open.QuestId).OpenedShrineIds) EXPECT_TRUE(shrines.insert(shrine).second);
      hasWon = true;
    }
  for (const Quest& quest : server->Masters().Rows<Quest>())
    EXPECT_TRUE(quest.LocationId == 0 || quest.Id == 110110501 || won.contains(quest.Id)) << quest.Name;
  EXPECT_EQ(shrines.size(), server->Masters().Rows<ShrineCondition>().size());
  for (const UserAreaLevel& level : Records<UserAreaLevel>()) EXPECT_EQ(level.ProgressAmount, 100);
}

TEST_F(QuestsTest, AnEventThatIsYoungerThanTheAccountOpensToo) {
  constexpr std::uint32_t trial = 303001;
  server->AsPlayer(std::stoull(account), [](Call& call) {
    call.Save(std::vector<UserQuest>{{firstWalk, NumberOf(QuestStatus::Newed), 0}});
  });
  EXPECT_NE(Refusal(Start(trial)), "");
  Send(QuestsInitRequest{});
  EXPECT_EQ(Refusal(Start(trial)), "");
}

TEST_F(QuestsTest, AQuestWithAnotherIdThanBeforeIsStillWon) {
  constexpr std::uint32_t former = 110110301, warden = 110110313, behind = 110210101;
  server->AsPlayer(std::stoull(account), [](Call& call) {
    const auto cleared = NumberOf(QuestStatus::Cleared);
    call.Save(std::vector<UserQuest>{
        {firstWalk, cleared, 0}, {secondQuest, cleared, 0}, {former, cleared, 0}, {behind, NumberOf(QuestStatus::Newed), 0}});
  });
  const std::vector<UserQuest> records = Table<UserQuest>(Send(QuestsInitRequest{}));
  EXPECT_FALSE(FindRow(records, &UserQuest::QuestId, former));
  EXPECT_EQ(FindRow(records, &UserQuest::QuestId, warden)->Status, NumberOf(QuestStatus::Cleared));
}

TEST_F(QuestsTest, AnEventsWindowClosesWhenTheGameShowsItClosed) {
  MasterData masters;
  masters.Give<EventQuestOpenTerm>({{.EventQuestId = 1, .DayOfWeek = NumberOf(DayOfWeek::Friday), .FromHour = 12, .ToHour = 14},
                                    {.EventQuestId = 1, .DayOfWeek = 0, .ToHour = 24}});
  const auto isOn = [&](int day, int hour, int minute, int second) {
    const auto time = Engine::DateTime::Of(2026, 5, day, hour, minute, second, Engine::ClockKind::Local).ToUniversal();
    bool answer = false;
    server->AsPlayer(std::stoull(account), [&](Call& call) {
      answer = IsOn(Call(call.database, masters, static_cast<std::int64_t>(time.ToUnixSeconds()), call.Luck), {.Id = 1});
    });
    return answer;
  };
  EXPECT_FALSE(isOn(1, 11, 59, 59));
  EXPECT_TRUE(isOn(1, 12, 0, 0));
  EXPECT_TRUE(isOn(1, 13, 59, 59));
  EXPECT_FALSE(isOn(1, 14, 0, 0));
  EXPECT_TRUE(isOn(3, 13, 0, 0)) << "what is no day is a Sunday";
}

TEST_F(QuestsTest, TheArenaOpensItsQuestsForWhoHasNeverSeenTheMap) {
  constexpr std::uint32_t warden = 501001;
  server->AsPlayer(std::stoull(account), [](Call& call) {
    call.Save(std::vector<UserQuest>{{firstWalk, NumberOf(QuestStatus::Newed), 0}});
  });
  const std::vector<UserQuest> records = Table<UserQuest>(Send(ArenaInitRequest{}));
  EXPECT_TRUE(FindRow(records, &UserQuest::QuestId, warden));
}

TEST_F(QuestsTest, BannersLeadToTheArenaAndInItsSeasonToAnAreaThatWasReached) {
  const auto leadsTo = [this](std::string_view place) {
    return std::ranges::any_of(Send(QuestsInitRequest{}).Payload.MiniBanners,
                               [&](const auto& banner) { return banner.DestinationUrl.ends_with(place); });
  };
  const auto june = [](int year) {
    Engine::WallClock::SetForTests(Engine::DateTime::Of(year, 6, 1, 12, 0, 0, Engine::ClockKind::Universal));
  };
  constexpr std::string_view works = "type=Area&id=210110101";
  june(2027);
  EXPECT_TRUE(leadsTo("ArenaScene&type=PvETop"));
  EXPECT_FALSE(leadsTo(works));
  for (const std::uint32_t quest : {firstWalk, secondQuest}) Win(quest);
  EXPECT_EQ(Win(110110313).NextQuest.value().QuestId, 110210101u);
  EXPECT_TRUE(leadsTo(works));
  june(2026);
  EXPECT_FALSE(leadsTo(works)) << "it has never been open yet";
  EXPECT_EQ(Refusal(Start(210110101)), "QuestClosed");
  for (const char* everOpen : {"type=PvETop", "tab=DayOfWeek", "tab=Event"}) EXPECT_TRUE(leadsTo(everOpen)) << everOpen;
}

TEST_F(QuestsTest, AHeroFightsInWhatHeWearsInHisParty) {
  constexpr std::uint16_t festival = 13, daybreak = 102;
  server->AsPlayer(std::stoull(account), [](Call& call) {
    call.Change<UserPartyHero>([](UserPartyHero& leader) { leader.HeroSkinId = festival; });
    call.Change<UserPartyHeroEquip>([](UserPartyHeroEquip& weapon) { weapon.EquipSkinId = daybreak; });
  });
  const Battle::Hero leader = Opened(Start(firstWalk)).Users.at(0).Heroes.at(0);
  EXPECT_EQ(leader.SelectedHeroSkinId, festival);
  EXPECT_EQ(leader.Weapon.SelectedEquipSkinId, daybreak);
}

TEST_F(QuestsTest, StaminaRunsOutAndComesBack) {
  const std::uint16_t cost = Row(firstWalk).StaminaCost;
  while (Stamina() >= cost) Start(firstWalk);
  EXPECT_EQ(Refusal(Start(firstWalk)), "TooLittleStamina");
  Engine::WallClock::Advance(std::chrono::seconds(SecondsPerStamina * (cost - Stamina()) - 1));
  EXPECT_EQ(Refusal(Start(firstWalk)), "TooLittleStamina");
  Engine::WallClock::Advance(std::chrono::seconds(1));
  EXPECT_EQ(Refusal(Start(firstWalk)), "");
}

TEST_F(QuestsTest, ARepeatedContinueCostsOnceAndARetiredRunPaysNothing) {
  Start(firstWalk);
  const std::uint32_t jewels = Jewels();
  for (int time = 0; time < 2; ++time) Send(QuestsContinueRequest{"again"});
  EXPECT_EQ(Jewels(), jewels - Row(firstWalk).ContinueCost);
  Send(QuestsRetireRequest{});
  EXPECT_EQ(Refusal(Send(QuestsCompleteRequest{})), "NoRun");
}

TEST_F(QuestsTest, AHelperComesAsTheServerKnowsHimAndStaysLongerOnceFollowed) {
  Battle::User helper = Opened(Send(QuestsFriendsRequest{})).at(0);
  const Battle::User honest = helper;
  helper.Heroes.at(0).NormalStatus.Attack = 999'999;
  Send(FriendsFollowRequest{helper.AccountId});
  const Battle::User come = Opened(Start(firstWalk, Encrypt(Engine::Pack(helper), *own, firstWalk))).Helper.value();
  EXPECT_EQ(come.Heroes.at(0).NormalStatus.Attack, honest.Heroes[0].NormalStatus.Attack);
  EXPECT_GT(come.AvailableTime, honest.AvailableTime);
  EXPECT_EQ(Records<UserParam>().at(0).FollowsCount, 1);
  EXPECT_EQ(Refusal(Send(FriendsFollowRequest{std::stoull(account)})), "NoSuchPlayer");
}

// As the server keeps them.
struct Fan {
  static constexpr std::string_view ShortName = "followers";
  FIELDS(Fan, (std::uint64_t, Id), (std::uint32_t, Since))
};

TEST_F(QuestsTest, WhomEverybodyFollowsMayFollowAsWell) {
  std::vector<Fan> fans(100);
  for (std::uint64_t id = 2; Fan & fan : fans) fan.Id = id++;
  server->AsPlayer(std::stoull(account), [&](Call& call) { call.Save(fans); });
  for (const Battle::User& resident : Opened(Send(QuestsFriendsRequest{})))
    EXPECT_EQ(Refusal(Send(FriendsFollowRequest{resident.AccountId})), "") << resident.Name;
  EXPECT_EQ(Records<Fan>().size(), fans.size());
}

}  // namespace
}  // namespace Radez::QV::Server
