/*
 * Drives the game's global menu, its header and footer strips, on a staged scene and checks what a
 * player would see. LogIn fills the account tables and MakeMenu builds the menu from its template;
 * the two can come in either order, because the menu follows later table changes and published
 * events by itself. Opening and closing are asynchronous, so a Trace follows them, noting "." for
 * a result and "|" for the end, while Open and Text read the widgets directly. Stage frames are
 * what move the animations forward.
 */
#include "game/ui/menu/GlobalMenuUI.h"

#include <gtest/gtest.h>

#include "game/data/account/Currencies.h"
#include "game/data/account/GlobalLimits.h"
#include "game/data/account/StaminaManager.h"
#include "game/data/account/UserParams.h"
#include "game/data/account/Users.h"
#include "game/foundation/events/App.h"
#include "game/foundation/events/Home.h"
#include "game/foundation/time/Times.h"
#include "game/net/AnnounceAsset.h"
#include "game/ui/menu/FooterUI.h"
#include "game/ui/menu/HeaderUI.h"
#include "protocol/tables/Quests.h"
#include "tests/support/GameStage.h"
#include "tests/support/GameTables.h"
#include "tests/support/Trace.h"

namespace Radez::QV::UI {
namespace {

using Fade = GlobalMenuUIFadeType;
using TimeManagements::Times;

class GlobalMenu : public testing::Test {
protected:
  // The numbers are picked to be checked later: 30 of 120 experience fills a quarter of the gauge,
  // and the amount of wallet type 1 is what the gold label shows.
  void LogIn() {
    tables.Give<Protocol::RankParam>({{.Id = 7, .Rank = 7, .MaxStamina = 40, .NextRankExp = 120}});
    tables.Give<Protocol::User>({{.Exp = 30, .Rank = 7}});
    tables.Give<Protocol::UserProfile>({{.Name = "Aoi"}});
    tables.Give<Protocol::UserParam>({{.Stamina = 12, .PresentCount = 2}});
    tables.Give<Protocol::UserWallet>({{.WalletType = 1, .Amount = 1000}, {.WalletType = 2, .Amount = 50}});
  }
  void MakeMenu() { menu = GameStage::Add("ui/GlobalMenuUI")->GetComponent<GlobalMenuUI>(); }
  // "header footer", those that can be seen.
  std::string Open() const {
    // The blank after "header" stays even when the footer is closed, so expectations for the
    // header alone read "header " with the blank.
    return std::string(menu->Header()->IsEnable() ? "header " : "") + (menu->Footer()->IsEnable() ? "footer" : "");
  }
  // Thirty frames pass before the label is read, so that a text which changes late or step by step
  // has come to its final value. Inactive labels are searched too.
  std::string Text(const char* name) {
    stage.Frames(30);
    return stage.Find(name)->GetComponentInChildren<Engine::Label>(Engine::IncludeInactive)->Text();
  }

  // Members are destroyed in reverse order, so the tables outlive the stage whose scene reads
  // them.
  GameTables tables;
  GameStage stage;
  Ref<GlobalMenuUI> menu;
  Trace trace;
};

TEST_F(GlobalMenu, ItsStripsComeAndGo) {
  LogIn();
  MakeMenu();
  trace.Follow(menu->OpenAll(Fade::Tween));
  // Both strips count as enabled from the moment the fade starts; the result comes only when it
  // has ended, after Settle.
  EXPECT_EQ(Open(), "header footer");
  EXPECT_EQ(trace.Take(), "");
  stage.Settle();
  EXPECT_EQ(trace.Take(), ". |");
  // The flags are for header and footer in that order: the header stays and the footer goes, and
  // both together give one result.
  trace.Follow(menu->SwitchAll(true, false, Fade::Tween));
  stage.Settle();
  EXPECT_EQ(Open(), "header ");
  EXPECT_EQ(trace.Take(), ". |");
  // Without a fade the closing is complete within the call, so no frame is needed before the
  // check.
  trace.Follow(menu->CloseAll(Fade::None));
  EXPECT_EQ(trace.Take(), ". |");
  EXPECT_EQ(Open(), "");

  // Opened at once, a strip is ready but waits for the motion that brings it in.
  menu->OpenAll(Fade::None).Subscribe();
  EXPECT_EQ(Open(), "");
}

TEST_F(GlobalMenu, WhoWaitsForAChangeThatIsOvertakenGoesOn) {
  LogIn();
  MakeMenu();
  trace.Follow(menu->Footer()->Open(Fade::Tween));
  stage.Frames(2);
  trace.Follow(menu->Footer()->Close(Fade::Tween));
  // The overtaken opening ends without a result, "|" instead of ". |", so whoever waits for it is
  // released but can tell that it didn't run to its end.
  EXPECT_EQ(trace.Take(), "|");
  trace.Follow(menu->Footer()->Open(Fade::Tween));  // it still counts as open
  EXPECT_EQ(trace.Take(), "|");
  // The second Open ended at once and did not cancel the closing, which now gives its own result
  // and leaves the footer shut.
  stage.Settle();
  EXPECT_EQ(trace.Take(), ". |");
  EXPECT_EQ(Open(), "");
}

TEST_F(GlobalMenu, WaitsForTheTutorial) {
  MakeMenu();
  // Free means that both a button of the footer and the one named menuButton can be pressed; one
  // locked button is enough to make this false.
  const auto isFree = [this] {
    return menu->Footer()->GetComponentInChildren<Engine::Button>(Engine::IncludeInactive)->Interactable() &&
           stage.Find("menuButton")->GetComponent<Engine::Button>()->Interactable();
  };
  EXPECT_FALSE(isFree());
  menu->OpenAll(Fade::Tween).Subscribe();
  EXPECT_EQ(Open(), "footer") << "without an account there is no header";
  Events::CompletedTutorialEvent::Get().PublishGlobal();
  EXPECT_TRUE(isFree());

  LogIn();
  EXPECT_TRUE(isFree());
  // A user row with nothing filled in counts as a new game and locks the buttons again, whereas
  // the row from LogIn, with rank 7, left them free.
  tables.Give<Protocol::User>({});
  EXPECT_FALSE(isFree()) << "a new game";
  Events::CompletedTutorialEvent::Get().PublishGlobal();
  EXPECT_TRUE(isFree());
}

TEST_F(GlobalMenu, TheHeaderFollowsThePlayersTables) {
  // This is a handle on the shared count and not a private copy: what is set through it reaches
  // the header's badge.
  const ReactiveProperty<int> notices = Networking::AnnounceAsset::NewBadgeCount();
  notices.Set(1);
  MakeMenu();
  // With no tables given yet the header falls back to rank 1 and no gold.
  EXPECT_EQ(Text("userRank"), "1");
  EXPECT_EQ(Text("gold"), "0");
  LogIn();
  EXPECT_EQ(Text("userName"), "Aoi");
  EXPECT_EQ(Text("userRank"), "7");
  EXPECT_EQ(Text("gold"), "1000");
  EXPECT_EQ(Text("maxStamina"), "40");
  // 30 / 120 = 0.25, which a float holds exactly, so a plain comparison will do.
  EXPECT_EQ(stage.Find("userRankExpGauge")->GetComponent<Engine::Image>()->FillAmount(), 0.25f);
  // NextRankExp is left out this time, so there is nothing to divide the 30 experience by, and the
  // gauge is simply full.
  tables.Give<Protocol::RankParam>({{.Id = 7, .Rank = 7, .MaxStamina = 40}});
  tables.Give<Protocol::User>({{.Exp = 30, .Rank = 7}});
  tables.Give<Protocol::UserParam>({{.Stamina = 12, .PresentCount = 2}});
  EXPECT_EQ(stage.Find("userRankExpGauge")->GetComponent<Engine::Image>()->FillAmount(), 1) << "the last rank";
  const auto badge = menu->Header()->Host()->FindBelow("badgeIcon")->FindBelow("value");
  // 2 presents and 1 notice add up to 3.
  EXPECT_EQ(badge->GetComponent<Engine::Label>()->Text(), "3");

  // What the town gathered shows before the server has credited it.
  menu->Header()->RefreshGoldLocal(150, false);
  // 1000 in the wallet and 150 gathered locally.
  EXPECT_EQ(Text("gold"), "1150");
  // The event takes back the local 150. The wallet table hasn't changed in the meantime, so the
  // label returns to 1000.
  Events::ZadezedeSystems::PostedZadezedeGather::Get(150, 0, 1).PublishGlobal();
  EXPECT_EQ(Text("gold"), "1000");

  // The badge goes before the mark: with one notice still counted, a new follower doesn't show.
  // Once the count is 0 the badge hides and the mark takes its place.
  tables.Give<Protocol::UserParam>({{.NewFollower = true}});
  EXPECT_FALSE(stage.Find("newMark")->ActiveSelf());
  notices.Set(0);
  EXPECT_TRUE(stage.Find("newMark")->ActiveSelf());
  EXPECT_FALSE(badge->ActiveInHierarchy());
  notices.Set(1);
  tables.Give<Protocol::UserParam>({{.NewFollower = false}});
  EXPECT_FALSE(stage.Find("newMark")->ActiveSelf()) << "he has looked at them, whatever else is new";
}

TEST_F(GlobalMenu, TheArenaSaysWhenItOpens) {
  LogIn();
  // Noon in local time, the same clock kind as the events below, so that the weekday and the hours
  // agree whatever the time zone of the machine.
  Times::SetServerUnixTime(Engine::DateTime::Of(2026, 3, 10, 12, 0, 0, Engine::ClockKind::Local).ToUnixSeconds());
  const auto at = [](int day, int hour) { return Engine::DateTime::Of(2026, 3, day, hour, 0, 0, Engine::ClockKind::Local); };
  // From one day to another, and open each week on a day from 19 to 21 o'clock, or always. The 10th is a Tuesday.
  struct Event {
    int From, To;
    std::optional<Protocol::DayOfWeek> Day;
  };
  using enum Protocol::DayOfWeek;
  MakeMenu();
  Events::CompletedTutorialEvent::Get().PublishGlobal();
  // Replaces both tables with what is asked for, refreshes the icon and returns the label's text
  // followed by each view that is active, so a second active view would show up in the comparison.
  // Ids count from 1, and a term is written only for an event with a weekday.
  const auto ask = [&](std::vector<Event> now) {
    std::vector<Protocol::EventQuest> events;
    std::vector<Protocol::EventQuestOpenTerm> terms;
    for (const Event& each : now) {
      const auto id = static_cast<std::uint16_t>(events.size() + 1);
      const auto category = static_cast<std::uint8_t>(Protocol::EventCategory::CategoryPve);
      events.push_back({.Id = id, .EventCategory = category, .StartedAt = at(each.From, 8), .EndedAt = at(each.To, 8)});
      if (each.Day) terms.push_back({id, id, static_cast<std::uint8_t>(*each.Day), 0, 19, 0, 21, 0});
    }
    tables.Give(events);
    tables.Give(terms);
    menu->Footer()->RefreshArenaIcon();
    std::string seen = stage.Find("nextOpenTime")->GetComponent<Engine::Label>()->Text();
    for (const char* view : {"nextOpenView", "waitingView", "inSessionView"})
      if (stage.Find(view)->ActiveSelf()) seen += std::string(" ") + view;
    return seen;
  };
  const std::string closed = "Words/Footer_ArenaStatus_03", later = "Words/Footer_ArenaStatus_02";
  EXPECT_EQ(ask({}), closed + " waitingView");
  // The event is running, but it opens on Wednesdays and today is Tuesday.
  EXPECT_EQ(ask({{1, 30, Wednesday}}), closed + " waitingView");
  // At noon the Tuesday event is still to open at 19 o'clock the same day; the second event, which
  // begins on the 12th, doesn't disturb that.
  EXPECT_EQ(ask({{10, 30, Tuesday}, {12, 30}}), later + " nextOpenView");
  EXPECT_EQ(ask({{12, 30, Tuesday}}), closed + " waitingView") << "the event begins later";
  EXPECT_EQ(ask({{1, 9, Tuesday}}), closed + " waitingView");
  // Without a weekday the running event is open now. Only the end is compared, as the label has
  // another text in this state.
  EXPECT_TRUE(ask({{1, 30}}).ends_with("inSessionView"));
}

}  // namespace
}  // namespace Radez::QV::UI
