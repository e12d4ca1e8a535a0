// What the players of a room may tell each other about their battle, and what none is believed.
#include <gtest/gtest.h>

#include "engine/core/FrameLoop.h"
#include "engine/data/Log.h"
#include "engine/net/RoomHub.h"
#include "game/battle/runtime/BattleDrops.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/BattleRecords.h"
#include "game/battle/runtime/BattleSynchronizer.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/EventReceiver.h"
#include "game/battle/runtime/PauseController.h"
#include "game/battle/setup/DevelopmentSetup.h"
#include "game/data/account/Users.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/quests/Quests.h"
#include "game/foundation/time/TimeScale.h"
#include "game/world/maps/MapMessages.h"
#include "tests/support/GameTables.h"
#include "tests/support/Trace.h"

namespace Radez::QV::Battle {
namespace {

using Engine::RpcTarget;
using Maps::MapResult;
using Models::Battle::AccountBytes;
using TimeManagements::TimeScales;

// A battle that has begun to load. This player has account 20; in a room, 30 is the master and 10 a guest.
class RoomRules : public testing::Test {
protected:
  // The local view and the calls of the peers must use the same id, or what they say would not
  // reach the synchronizer.
  static constexpr int viewId = 2;

  // Gives the tables a quest row of this type, then starts a battle on it with three users. In a
  // room the joining must come first, because the battle starts at the end of this method.
  void Begin(Protocol::QuestType type) {
    Protocol::Quest row;
    row.Id = 1;
    row.QuestType = static_cast<std::uint8_t>(type);
    tables.Give(std::vector{row});
    auto quest = std::make_shared<Models::Battle::Quest>();
    quest->QuestId = row.Id;
    for (const std::uint64_t account : {30, 10, 20}) quest->Users.emplace_back().AccountId = account;
    // Account 20 is the last of the three in the list, so this player's index is 2.
    quest->MyIndex = 2;

    // The view, the synchronizer and the pause controller share one object, and the view has its
    // id before the others are added.
    const Ref<SceneObject> driver = Engine::NewObject("Driver");
    driver->AddComponent<Engine::NetworkView>()->SetId(viewId);
    sync = driver->AddComponent<BattleSynchronizer>();
    pause = driver->AddComponent<PauseController>();
    driver->AddComponent<BattleManager>()->StartBattle(std::make_shared<BattleSetupController>(quest));
    Postman::SceneBroker()
        .Receive<Events::Maps::MapFinish>()
        .Subscribe([this](const auto& finish) {
          // "Lose" is a finish after which the battle can continue, "Lose!" one after which it
          // cannot. The tests compare these short texts.
          finishes.Add(Engine::Format("{0}{1}", Detail::TextOf(finish.Result()), finish.CanBattleContinue() ? "" : "!"));
        })
        .AddTo(sync);
  }
  void BeginAlone() { Begin(Protocol::QuestType::Battle); }
  // The master creates the room, so it is his; the guest joins next and this player last. Each
  // delivery lets the step before it take effect before the next relies on it.
  void BeginInRoom() {
    master = hub.AddPeer("30");
    guest = hub.AddPeer("10");
    Engine::RoomService::Get().Connect(hub.Link("20"), "20", "1");
    hub.Deliver();
    master->CreateRoom("room");
    hub.Deliver();
    guest->JoinRoom("room");
    Engine::RoomService::Get().JoinRoom("room");
    hub.Deliver();
    Begin(Protocol::QuestType::Pve);
  }
  // Speaks as one of the peers to everybody but himself and delivers at once, so the effect can be
  // checked on the next line.
  void Say(Engine::RoomService& peer, const std::string& method, std::vector<Engine::CallValue> arguments) {
    peer.Call(viewId, method, RpcTarget::Others, std::move(arguments));
    hub.Deliver();
  }
  static const BattleResult& Yield() { return Environment::Instance().Drops().Result(); }

  GameTables tables;
  Engine::RoomHub hub;
  std::shared_ptr<Engine::RoomService> master, guest;
  Ref<BattleSynchronizer> sync;
  Ref<PauseController> pause;
  Trace finishes;
};

TEST_F(RoomRules, ABarrierHoldsUntilTheSlowestHasComeOrGone) {
  using enum BattleManager::Phase;
  BeginInRoom();
  EXPECT_TRUE(Environment::Instance().IsMultiPlay());
  // Sets one peer's phase and asks whether the barrier is open. It accepts only the three phases
  // named, so both an earlier and a later one keep it closed, and what a peer told before stays in
  // force.
  const auto isOpenAfter = [&](Engine::RoomService& peer, BattleManager::Phase phase) {
    peer.SetLocal({{"p", static_cast<std::int32_t>(phase)}});
    hub.Deliver();
    return BattleManager::AreOtherPlayersReached({Loaded, Deploying, Deployed});
  };
  EXPECT_FALSE(isOpenAfter(*master, Deployed)) << "the guest has not told his phase";
  EXPECT_FALSE(isOpenAfter(*guest, Loading));
  EXPECT_TRUE(isOpenAfter(*guest, Loaded));
  EXPECT_FALSE(isOpenAfter(*guest, Spawned)) << "that is left over from his last battle";
  // The guest's last word was Spawned, which would hold the barrier. Once he is cut off it no
  // longer counts, and the master alone decides.
  hub.Cut(guest);
  EXPECT_TRUE(isOpenAfter(*master, Loaded));
  EXPECT_FALSE(isOpenAfter(*master, Loading));
  {
    const Engine::Log::Recording ofHisOwnLoading;  // this battle has nothing to load
    // After 200 seconds a master who is still Loading is no longer waited for. The recording
    // catches what this player's own loading logs in that time.
    Engine::FrameLoop::Step(200s);
  }
  EXPECT_TRUE(isOpenAfter(*master, Loading)) << "he would keep them from their battle for ever";

  // This player is 1 although he stands last among the users. The master is 2, and an account that
  // is not there gets 0.
  EXPECT_EQ(BattleManager::GetMemberCode(20), 1);
  EXPECT_EQ(BattleManager::GetMemberCode(30), 2);
  EXPECT_EQ(BattleManager::GetMemberCode(99), 0);
}

TEST_F(RoomRules, NobodyEndsTheBattleOfAnother) {
  BeginInRoom();
  // The master is the speaker each time; the account is the one he speaks for. A retirement in
  // this player's name is ignored, and so is a win, which has to come with the battle result
  // instead.
  const auto finish = [&](MapResult result, std::uint64_t account) {
    Say(*master, "SyncFinishMapRPC", {static_cast<std::int32_t>(result), false, AccountBytes(account), std::string()});
    return finishes.Take();
  };
  EXPECT_EQ(finish(MapResult::Lose, 30), "Lose") << "his own loss lets this player fight on";
  EXPECT_EQ(finish(MapResult::Retire, 20), "");
  EXPECT_EQ(finish(MapResult::Win, 30), "");

  // As a guest this player cannot declare the win, but his own loss ends the battle for him at
  // once.
  sync->SyncFinishMap(MapResult::Win, false, "");
  hub.Deliver();
  EXPECT_EQ(finishes.Take(), "") << "the win is the master's to tell";
  sync->SyncFinishMap(MapResult::Lose, false, "");
  hub.Deliver();
  EXPECT_EQ(finishes.Take(), "Lose!");
}

TEST_F(RoomRules, ClockAndResultAreTheMasters) {
  BeginInRoom();
  // The guest sends a clock and a complete result. Both must leave no mark, and the battle must
  // not finish.
  Say(*guest, "SyncTimeRPC", {500.0f});
  Say(*guest, "SyncBattleResultRPC", {999, 999, std::vector<std::int32_t>{1}, 1});
  EXPECT_EQ(sync->CurrentTime(), 0);
  EXPECT_EQ(Yield().Gold, 0u);
  EXPECT_EQ(finishes.Take(), "");

  Say(*master, "SyncTimeRPC", {12.5f});
  EXPECT_EQ(sync->CurrentTime(), 12.5f);
  // Treasures 2 and 4 are opened six seconds before the result comes, 5 immediately before it. The
  // age decides which of them are added to the master's list.
  Environment::Instance().Drops().OpenTreasure(2);
  Environment::Instance().Drops().OpenTreasure(4);
  {
    const Engine::Log::Recording ofHisOwnLoading;
    Engine::FrameLoop::Step(6s);
  }
  Environment::Instance().Drops().OpenTreasure(5);  // the master has not seen it yet
  Engine::Log::Recording log;
  // Gold of -5 becomes 0, and a clear time of 70000 becomes 65535. Of the treasures, -1 and 70000
  // do not fit 16 bits and are dropped, 3 and 2 stay, and the long opened 4 is added behind them.
  // All this makes a single log entry.
  Say(*master, "SyncBattleResultRPC", {-5, 40, std::vector<std::int32_t>{3, -1, 70000, 2}, 70000});
  EXPECT_EQ(finishes.Take(), "Win!") << "impossible numbers must not hang the battle";
  EXPECT_EQ(std::tuple(Yield().Gold, Yield().Mana, Yield().ClearTime), std::tuple(0u, 40u, 65535));
  EXPECT_EQ(Yield().TreasureSourceIDs, (std::vector<std::uint16_t>{3, 2, 4})) << "he cannot keep from the others what they have long seen";
  EXPECT_EQ(log.Take().size(), 1u);
}

TEST_F(RoomRules, AWinThatTheMasterDidNotLiveToTellIsToldOnceByTheNext) {
  BeginInRoom();
  // No frame is stepped in this test, so the start is called by hand.
  sync->OnStarted();
  // Hands the room to the last of the master's fellow members, who is this player, and announces
  // it to the scene. The second call announces it again, and the win must not be told twice.
  const auto takeOver = [&] {
    master->SetMaster(master->OtherMembers().back());
    hub.Deliver();
    Events::Battle::BecameRoomMaster::Get().PublishScene();
    return finishes.Take();
  };
  Environment::Instance().Drops().OpenTreasure(4);
  // Not yet the master, he finishes nothing with this. The win is only remembered, with the
  // treasures opened up to now.
  sync->SyncFinishMap(MapResult::Win, false, "");
  EXPECT_EQ(takeOver(), "Win!");
  EXPECT_EQ(takeOver(), "");
  Environment::Instance().Drops().OpenTreasure(5);
  EXPECT_EQ(Yield().TreasureSourceIDs, std::vector<std::uint16_t>{4}) << "what falls after the win counts for nobody";
}

TEST_F(RoomRules, EachTellsOnlyHisOwnProgress) {
  BeginInRoom();
  // The first report is about another's account and the second is out of range. Both are dropped
  // altogether, not cut down to fit, so no entry appears until the third.
  Say(*guest, "SyncLoadingProgressRPC", {AccountBytes(30), 0.5f});
  Say(*guest, "SyncLoadingProgressRPC", {AccountBytes(10), 7.0f});
  EXPECT_EQ(sync->LoadingProgress().Count(), 0u);
  Say(*guest, "SyncLoadingProgressRPC", {AccountBytes(10), 0.5f});
  EXPECT_TRUE(sync->LoadingProgress().Has(10));
}

TEST_F(RoomRules, LoadingProgressNeverGoesBack) {
  BeginAlone();
  // A progress of 0 makes no entry, so having one means that loading has moved.
  sync->SyncLoadingProgress(20, 0);
  EXPECT_FALSE(sync->LoadingProgress().Has(20));
  // 0.4 comes after 0.5 and is ignored.
  for (const float progress : {0.2f, 0.5f, 0.4f}) sync->SyncLoadingProgress(20, progress);
  EXPECT_EQ(*sync->LoadingProgress().Find(20), 0.5f);
}

TEST_F(RoomRules, ThePauseStopsTimeOnlyForOneWhoIsAlone) {
  BeginAlone();
  // Neither 0 nor 1, so that giving back the earlier value can be told from a reset to 1. Unpause
  // without a pause before it must leave it alone.
  TimeScales::Root()->SetRawValue(0.5f);
  pause->Unpause();
  EXPECT_EQ(TimeScales::Root()->RawValue(), 0.5f);
  pause->Pause();
  pause->Pause();
  EXPECT_EQ(TimeScales::Root()->RawValue(), 0);
  pause->Toggle();
  EXPECT_EQ(TimeScales::Root()->RawValue(), 0.5f) << "the second pause must not keep the 0 of the first";

  // The pause for a continue stops the three sides. Toggle then adds the ordinary pause, and
  // lifting the first leaves QuestPausing, so the two are kept apart and may end in either order.
  pause->ContinuePause();
  for (const auto& side : {TimeScales::Quest(), TimeScales::Enemy(), TimeScales::Gimmicks()}) EXPECT_EQ(side->Value(), 0);
  pause->Toggle();
  pause->ContinueUnpause();
  EXPECT_EQ(pause->CurrentStatus(), PauseStatus::QuestPausing);
  for (const auto& side : {TimeScales::Quest(), TimeScales::Enemy(), TimeScales::Gimmicks()}) EXPECT_EQ(side->RawValue(), 1);
}

TEST_F(RoomRules, InARoomThePauseIsToldButTimeGoesOn) {
  BeginInRoom();
  int told = 0;
  // In a room the pause is a message only: it is told once, and the time scales remain at 1.
  Postman::SceneBroker().Receive<Events::Battle::PauseStatusChanged>().Subscribe([&told] { ++told; }).AddTo(pause);
  pause->Pause();
  EXPECT_EQ(told, 1);
  pause->ContinuePause();
  for (const auto& side : {TimeScales::Root(), TimeScales::Enemy(), TimeScales::Gimmicks()}) EXPECT_EQ(side->RawValue(), 1);
}

TEST_F(RoomRules, RecordsAreSearchedBackToTheEdgeOfTheWindow) {
  BeginInRoom();
  BattleRecords& records = Environment::Instance().Records();
  // The master's clock is moved before each entry, so the skills 7, 8 and 9 are recorded at 1, 3
  // and 4 seconds, and the search starts from 4.
  for (const auto& [time, skill] : {std::pair{1.0f, 7}, {3.0f, 8}, {4.0f, 9}}) {
    Say(*master, "SyncTimeRPC", {time});
    records.LogActiveSkill({}, skill, 1);
  }
  const auto finds = [&](std::int32_t skill, float seconds) {
    return records.FindLastWithinSeconds(seconds, [skill](const auto& record) { return record.NumberParam == skill; }).has_value();
  };
  // Skill 8 is 4 - 3 = 1 second old and a window of 1 still includes it. Skill 7 is 3 seconds old:
  // 2.9 is too short, 3 is just enough.
  EXPECT_TRUE(finds(8, 1)) << "exactly as old as the window, behind a newer one";
  EXPECT_FALSE(finds(7, 2.9f));
  EXPECT_TRUE(finds(7, 3));
}

}  // namespace
}  // namespace Radez::QV::Battle
