#include "game/app/links/NotificationManager.h"

#include <gtest/gtest.h>

#include "engine/data/WallClock.h"
#include "engine/device/App.h"
#include "engine/device/StandIn.h"
#include "game/data/town/Town.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/events/App.h"
#include "game/foundation/time/Times.h"
#include "tests/support/GameTables.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::Notification {
namespace {

using Engine::WallClock;
using TimeManagements::Times;
using enum NotificationType;

// The device's clock is an hour behind the server's.
class Notifications : public testing::Test {
protected:
  void SetUp() override {
    WallClock::SetForTests(Engine::DateTime::Of(2024, 5, 1, 12, 0, 0, Engine::ClockKind::Universal));
    // Derived from the clock set in the line above, so the order matters.
    Times::SetServerUnixTime((WallClock::Now() + 1h).ToUnixSeconds());
    start = WallClock::Now();
    NotificationManager::ClearLocalNotifications();
  }
  static bool Add(NotificationType type, Seconds in) {
    const auto span = std::chrono::duration_cast<std::chrono::seconds>(in);
    return NotificationManager::RegisterLocalNotification({type, std::to_string(span.count()), Times::UtcNow() + span});
  }
  static void Pass(Seconds time) {
    // The clock moves before the frame runs, so that the frame already sees the new time.
    WallClock::Advance(time);
    Engine::FrameLoop::Step(time);
  }
  static std::string Queue() {
    std::string messages;
    for (const auto& [time, payload] : NotificationManager::FutureNotifications()) messages += payload.Message + " ";
    return messages;
  }
  std::string OnThePhone() const {
    std::string messages;
    // Times are counted from the start on the device's clock. What is due at 13:00:10 by the
    // server is due at 12:00:10 here and reads "@10"; without the conversion it would read
    // "@3610".
    for (const Engine::LocalNotification& each : Engine::StandIn::Get().Notifications)
      messages += each.Text + "@" + std::to_string(each.UnixSeconds - static_cast<std::int64_t>(start.ToUnixSeconds())) + " ";
    return messages;
  }

  Engine::TemporaryFolders folders;
  Engine::DateTime start;
};

TEST_F(Notifications, ComeAtTheirTimeWhileThePlayerIsThere) {
  EXPECT_TRUE(Add(LOCAL_STAMINA_CHARGED, 20s) && Add(LOCAL_MANA_CHARGED, 10s) && Add(LOCAL_PLACEMENT_CONSTRUCTION, 30s));
  // The twentieth second is already held by the stamina message, and a different type does not
  // help.
  EXPECT_FALSE(Add(REMOTE_ANNOUNCE, 20s));  // two at a time
  EXPECT_FALSE(Add(REMOTE_ANNOUNCE, -1s));
  // Registered as 20, 10, 30, but kept in order of time.
  EXPECT_EQ(Queue(), "10 20 30 ");
  Pass(9s);
  EXPECT_EQ(Queue(), "10 20 30 ");
  Pass(1s);
  EXPECT_EQ(Queue(), "20 30 ");
  NotificationManager::CancelLocalNotifications(LOCAL_STAMINA_CHARGED);
  int badges = 0;
  Postman::GlobalBroker().Receive<Events::RefreshHomeFooterBadgeEvent>().Subscribe([&] { ++badges; });
  Pass(10s);
  EXPECT_EQ(Queue(), "30 ");
  // The cancelled message would have been due at this moment, so a badge event here would mean
  // that it was told after all.
  EXPECT_EQ(badges, 0);
  Pass(10s);
  EXPECT_EQ(Queue(), "");
  EXPECT_EQ(badges, 1);
}

// Buildings that are ready at the same second, or while a frame takes long.
TEST_F(Notifications, AreToldOneByOneWhenSeveralAreDueTogether) {
  for (int building = 0; building < 3; ++building) {
    EXPECT_TRUE(Add(LOCAL_PLACEMENT_CONSTRUCTION, 10s));
    // Equal times are refused, so the three lie a millisecond apart: 10.000, 10.001 and 10.002
    // seconds. The long step below ends at 10.003, when they are due together.
    WallClock::Advance(1ms);
  }
  int badges = 0;
  Postman::GlobalBroker().Receive<Events::RefreshHomeFooterBadgeEvent>().Subscribe([&] { ++badges; });
  Pass(10s);
  for (int frame = 0; frame < 3; ++frame) Pass(33ms);
  EXPECT_EQ(badges, 3);
}

// An answer tells whole seconds, so after it the server's clock may be a little behind.
TEST_F(Notifications, WaitUntilTheServersClockSeesTheWorkDone) {
  Add(LOCAL_PLACEMENT_CONSTRUCTION, 10s);
  const Engine::DateTime end = Times::UtcNow() + 10s;
  Engine::TimeSpan leftWhenTold{-1};
  Postman::GlobalBroker().Receive<Events::RefreshHomeFooterBadgeEvent>().Subscribe([&] { leftWhenTold = Times::Future(end); });
  Pass(5.3s);
  // The server's clock falls from 5.3 back to 5 seconds. After 4.7 more the device has counted 10,
  // but the server only 9.7, so the message must wait; one second later, at 10.7, it is told.
  Times::SetServerUnixTime(Times::ToUnixTime(Times::UtcNow()));
  Pass(4.7s);
  EXPECT_EQ(Queue(), "10 ");
  Pass(1s);
  EXPECT_EQ(Queue(), "");
  // Future gives zero once the end has passed. The starting value of -1 would remain if nothing
  // had been told.
  EXPECT_EQ(leftWhenTold, 0s);
}

TEST_F(Notifications, AreThePhonesWhileThePlayerIsAwayIfHeWantsThem) {
  Add(LOCAL_STAMINA_CHARGED, 20s);
  Add(LOCAL_MANA_CHARGED, 10s);
  Add(LOCAL_PLACEMENT_CONSTRUCTION, 30s);
  Serialization::PlayerPrefsSerializer::SetBool("Option.Push.Stamina", false);
  Engine::App::SetPaused(true);
  Add(REMOTE_ANNOUNCE, 40s);  // his town counts its visitors when he has left
  // The 20 is absent because its push option is off, and the 40 is there although it was
  // registered after the pause.
  EXPECT_EQ(OnThePhone(), "10@10 30@30 40@40 ");
  WallClock::Advance(25s);
  // Empties the record, so that the comparison below sees only what ShowDue does. Two calls show
  // the one message that is due at 25 seconds just once.
  Engine::StandIn::Get().TakeCalls();
  Engine::LocalNotifications::ShowDue();
  Engine::LocalNotifications::ShowDue();
  EXPECT_EQ(Engine::StandIn::Get().TakeCalls(), std::vector<std::string>{"LocalNotifications.Show 10"});
  Engine::App::SetPaused(false);
  EXPECT_EQ(OnThePhone(), "");
  // Coming back takes the messages from the phone again, and those whose time passed meanwhile, 10
  // and 20, are not told late.
  EXPECT_EQ(Queue(), "30 40 ");
}

TEST_F(Notifications, AreRenewedFromWhatTheTownSays) {
  GameTables tables;
  const auto ending = [](Protocol::PlacementStatus status, std::chrono::seconds in) {
    return Protocol::UserPlacement{.PlacementLevelId = 1, .Status = static_cast<std::uint8_t>(status), .EndedAt = Times::UtcNow() + in};
  };
  using enum Protocol::PlacementStatus;
  tables.Give<Protocol::Placement>({{.Id = 1, .Name = "Inn"}});
  tables.Give<Protocol::PlacementLevel>({{.Id = 1, .PlacementId = 1}});
  // The third building ended a second ago and gets no message, which leaves 10 and 20 seconds with
  // the other message at 15 between them.
  tables.Give<Protocol::UserPlacement>({ending(Build, 10s), ending(Enhance, 20s), ending(Build, -1s)});
  NotificationManager::RefreshLocalNotification(LOCAL_PLACEMENT_CONSTRUCTION);
  NotificationManager::RefreshLocalZadezedeChargedNotification(Times::UtcNow() + 15s);
  EXPECT_EQ(Queue(), "Messages/Placement_Completed Messages/ZadezedeSpawnCompleted Messages/Placement_Completed ");
  tables.Give<Protocol::UserPlacement>({});
  // A refresh replaces the messages of its own type: with no building left both go, and the other
  // type stays.
  NotificationManager::RefreshLocalNotification(LOCAL_PLACEMENT_CONSTRUCTION);
  EXPECT_EQ(Queue(), "Messages/ZadezedeSpawnCompleted ");
}

}  // namespace
}  // namespace Radez::QV::Notification
