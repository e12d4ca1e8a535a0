/*
 * Checks the popups that bring a player his rewards and news, with a game server running inside
 * the test. Requests go straight from the transport to that server, so missions, presents and
 * jewels are booked as real answers and not made up. Most reward tests follow one path: Begin
 * creates missions and an account and fulfils them, TakeAllMissions moves the rewards into the
 * present box, and OpenPresentBox shows them. Frames have to pass after each step before its
 * result can be read.
 */
#include <gmock/gmock.h>

#include "engine/net/Http.h"
#include "game/data/account/Currencies.h"
#include "game/data/account/Users.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/events/App.h"
#include "game/foundation/events/Inbox.h"
#include "game/menus/inbox/LoginBonusPopup.h"
#include "game/menus/inbox/PresentBoxPopup.h"
#include "game/menus/inbox/ReapingRewardsPopup.h"
#include "game/menus/inbox/UserRankUpPopup.h"
#include "game/menus/missions/MissionsButton.h"
#include "game/menus/notices/AnnouncePopup.h"
#include "game/net/ApiRequest.h"
#include "game/net/ErrorPrompts.h"
#include "game/net/Keychain.h"
#include "protocol/api/Friends.h"
#include "protocol/tables/Missions.h"
#include "server/GameServer.h"
#include "tests/support/FixedKeys.h"
#include "tests/support/GameStage.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::UI::Popup {
namespace {

using Serialization::PlayerPrefsSerializer;

// A new player with his own server, and the popups of the game.
class Inbox : public testing::Test {
protected:
  explicit Inbox() {
    // The handler reaches the server through this, so it may only be used while the fixture lives.
    Engine::Http::SetTransport([this](const Engine::HttpRequest& request) { return Engine::Return(server.Answer(request)); });
    // Whoever is told of an error gives up.
    Networking::ErrorPrompts::Get().OpenErrorPopup = [](const std::string&, const Protocol::ErrorData&) { return Engine::Return(false); };
  }

  // Some missions are done with the first comment.
  void Begin(std::uint32_t missionCount) {
    // The missions are given to the server before the account is created. Each has a goal of 1, so
    // the single comment at the end fulfils them all, and each is worth 250 jewels.
    std::vector<Protocol::Mission> missions;
    for (std::uint32_t id = 1; id <= missionCount; ++id) {
      Protocol::Mission mission;
      mission.Id = id;
      mission.Name = "mission " + std::to_string(id);
      mission.MissionType = static_cast<std::uint16_t>(Protocol::MissionType::CountEditComment);
      mission.MissionCategory = 1;
      mission.GoalAmount = 1;
      mission.PresentType = static_cast<std::uint8_t>(Protocol::PresentType::Jewel);
      mission.Amount = 250;
      missions.push_back(mission);
    }
    server.Masters().Give(missions);
    Networking::Send(Protocol::UsersCreateRequest{.Name = "me", .GachaToken = "t"}).Subscribe([](const auto& created) {
      Security::Keychain::SetUserKey(created.Payload.Key, 1);
    });
    // The user's key is stored when the answer arrives, and the comment is sent as that user, so
    // the creation has to be finished first.
    stage.Settle();
    Networking::Send(Protocol::ProfilesCommentRequest{.Comment = "hello"}).Subscribe();
    stage.Settle();
  }
  // Takes the rewards of all finished missions and closes the message about them. The mission
  // popup stays open, so callers press back once more.
  void TakeAllMissions() {
    MissionsButton::OpenGeneralMissionPopup();
    stage.Settle();
    stage.Click("mainButton");
    stage.Settle();
    stage.Click("allReceiveButton");
    Settle();
    GameStage::PressBack();  // the message
    Settle();
  }
  void OpenPresentBox() {
    PopupManager::Instance().OpenPopup<PresentBoxPopup>({"Menu", "PresentBox"}).Subscribe();
    Settle();
  }
  void Settle() { stage.Frames(60); }
  std::string Text(std::string_view name) { return stage.Find(name)->GetComponent<Engine::Label>()->Text(); }
  static bool IsOpened(std::string_view category, std::string_view label) { return PopupManager::Instance().IsOpened(category, label); }

  // The folders come first because the server takes its paths from them while it is being built.
  // Being destroyed in reverse order, they also outlast it.
  Engine::TemporaryFolders folders;
  GameStage stage;
  Server::GameServer server{{Engine::Folders::Data() / "server", Engine::Folders::Cache() / "content"}};
};

TEST_F(Inbox, LeadsARewardFromItsMissionIntoThePurse) {
  Begin(1);
  TakeAllMissions();
  EXPECT_TRUE(stage.Find("emptyCaution")->ActiveSelf());
  GameStage::PressBack();
  Settle();
  EXPECT_FALSE(PopupManager::Instance().IsOpened());

  OpenPresentBox();
  EXPECT_EQ(Text("maxPageNumber"), "1");
  stage.Click("allReceiveButton");
  Settle();
  EXPECT_TRUE(IsOpened("Menu", "PresentBoxReceive"));
  // One mission of 250 jewels arrives in the purse only now, when the present is received, not
  // when the mission was taken.
  EXPECT_EQ(Models::UserJewels::TotalJewels(), 250u);
  EXPECT_FALSE(PlayerPrefsSerializer::GetBoolOrDefault("InstantTalkTutorial.Present", true)) << "the first jewels are explained once";
  GameStage::PressBack();
  Settle();
  EXPECT_TRUE(stage.Find("emptyCaution")->ActiveSelf());
  EXPECT_FALSE(stage.Find("allReceiveButton")->GetComponent<Engine::Button>()->Interactable());
}

// A full disk on the device: the server has booked it, and its answer cannot be kept.
TEST_F(Inbox, TellsThePlayerOfWhatCannotBeKept) {
  Begin(1);
  TakeAllMissions();
  GameStage::PressBack();
  Settle();
  OpenPresentBox();
  std::string told;
  // Replaces the fixture's silent handler to keep the message. It still gives up, so nothing is
  // tried again.
  Networking::ErrorPrompts::Get().OpenErrorPopup = [&](const std::string&, const Protocol::ErrorData& error) {
    told = error.Message;
    return Engine::Return(false);
  };
  const Engine::Path tables = Models::SyncableFile("uj").parent_path();
  // A plain file takes the place of the folder, so anything written below it must fail, while the
  // server has its own folder and goes on.
  std::filesystem::rename(tables, tables.native() + "-away");
  Engine::WriteFile(tables, "no folder");
  // The recording has to begin before the click to catch what is logged about the failure.
  Engine::Log::Recording log;
  stage.Click("allReceiveButton");
  Settle();
  EXPECT_EQ(told, "Messages/UnexpectedError_Message");
  EXPECT_FALSE(log.Take().empty());
}

TEST_F(Inbox, StaysOnThePageThatItShowsAndLeavesAnEmptyOne) {
  Begin(35);  // two pages
  TakeAllMissions();
  GameStage::PressBack();
  Settle();
  OpenPresentBox();
  EXPECT_EQ(Text("maxPageNumber"), "2");
  // The failure hits one request: the first click leaves the page at 1, and the same click
  // afterwards reaches page 2.
  server.Break({.Status = 500});
  stage.Click("nextButton");
  Settle();
  EXPECT_EQ(Text("pageNumber"), "1") << "it could not be loaded";
  stage.Click("nextButton");
  Settle();
  EXPECT_EQ(Text("pageNumber"), "2");
  // Only the presents of the shown page are received. That empties the second page, so the popup
  // goes back to the first, which still has its presents.
  stage.Click("allReceiveButton");
  Settle();
  EXPECT_EQ(Text("pageNumber"), "1") << "nothing was left on the second one";
  EXPECT_EQ(Text("maxPageNumber"), "1");
}

TEST_F(Inbox, PresentsEachRewardBeforeItCloses) {
  const auto reward = [](const char* name) { return Present::PresentInfo{.Amount = 2, .Name = name}; };
  PopupManager::Instance()
      .OpenPopup<ReapingRewardsPopup>({ReapingRewardsPopup::RewardType::NewbiePresent, {reward("a"), reward("b")}})
      .Subscribe();
  // After ten frames the first reward is still arriving, and going back is ignored. The same holds
  // for the second one right after the click, so neither can be skipped unseen.
  stage.Frames(10);
  GameStage::PressBack();  // too early
  Settle();
  EXPECT_EQ(Text("getRewardName"), "a");
  stage.Click("button");
  GameStage::PressBack();  // it is still on its way
  Settle();
  EXPECT_EQ(Text("getRewardName"), "b");
  GameStage::PressBack();
  Settle();
  EXPECT_FALSE(PopupManager::Instance().IsOpened());
}

TEST_F(Inbox, StampsADayAndClosesAlsoWithoutOne) {
  int closed = 0;
  Postman::SceneBroker().Receive<Events::ClosedLoginBonusPopup>().Subscribe([&](const auto&) { ++closed; });
  // The sheet has seven stamps. Day 2 is on it and shows a reward; day 9 is past its end, so the
  // amount stays empty, but the popup must still open and close.
  for (const std::int8_t day : {2, 9}) {
    Protocol::LoginBonusSheetViewModelData sheet;
    sheet.LoginBonusType = 1;
    sheet.Digest = "daily";
    sheet.Day = day;
    for (std::int8_t each = 1; each <= 7; ++each) sheet.LoginBonusStamps.push_back({each, 5, 0, static_cast<std::uint32_t>(each * 10)});
    PopupManager::Instance().OpenPopup<LoginBonusPopup>(LoginBonusPopupInitializeData(sheet)).Subscribe();
    stage.Frames(12);
    GameStage::PressBack();  // the player shall see what he got
    Settle();
    ASSERT_TRUE(PopupManager::Instance().IsOpened());
    EXPECT_EQ(Text("getRewardAmount").empty(), day == 9);
    EXPECT_FALSE(stage.Find("day8")->ActiveSelf());
    // Days before the current one carry a mark: 3 lies before 9 but not before 2.
    EXPECT_EQ(stage.Find("day3")->FindBelow("stampMark")->ActiveSelf(), day == 9);
    GameStage::PressBack();
    Settle();
  }
  EXPECT_EQ(closed, 2);
}

TEST_F(Inbox, ShowsTheNewestNoticeFirstAndWhatIsInIt) {
  Protocol::Announce older, newer, bare;
  older.AnnounceId = 1;
  older.TitleElements = {{.Type = 2, .Body = "older"}};
  // The copy is taken after the title was set, so both notices share the id 1 and differ in title,
  // date and content.
  newer = older;
  newer.TitleElements[0].Body = "newer";
  newer.PublishedAt = Engine::DateTime::Of(2024, 2, 1);
  newer.ArticleElements = {{.Type = 4, .Height = 20}, {.Type = 9}, {.Type = 3, .Body = "go", .Link = "popup?category=a&label=b"}};
  bare.ViewType = 7;
  AnnounceViewStatus::NewBadgeCount().Set(3);
  using Data = AnnouncePopupInitializeData;
  // The newest notice is passed last and has to come out first. The bare one has neither title nor
  // date and must not disturb the list.
  PopupManager::Instance().OpenPopup<AnnouncePopup>(Data(Data::OpenType::Index, {bare, older, newer})).Subscribe();
  Settle();
  EXPECT_EQ(AnnounceViewStatus::NewBadgeCount().Value(), 0);
  EXPECT_EQ(stage.Find("indexPage")
                ->FindBelow("scroller")
                ->GetComponentInChildren<AnnounceCellView>()
                ->Host()
                ->FindBelow("title")
                ->GetComponent<Engine::Label>()
                ->Text(),
            "newer");
  // The notice is chosen by its event instead of a click on the cell. Of its three parts, type 9
  // is dropped, which leaves two children.
  Events::Announce::SelectedAnnounceEvent::Get(newer).PublishGlobal();
  Settle();
  EXPECT_EQ(Text("heading"), "newer");
  EXPECT_EQ(stage.Find("scrollRoot")->Transform()->ChildCount(), 2u) << "an unknown part is left out";
  GameStage::PressBack();
  Settle();
  // Direct goes to a notice at once. With an empty list there is none, so the popup has to close
  // by itself.
  PopupManager::Instance().OpenPopup<AnnouncePopup>(Data(Data::OpenType::Direct, {})).Subscribe();
  Settle();
  EXPECT_FALSE(PopupManager::Instance().IsOpened()) << "there is nothing to show";
}

}  // namespace
}  // namespace Radez::QV::UI::Popup
