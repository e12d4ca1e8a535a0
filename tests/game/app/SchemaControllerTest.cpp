/*
 * Checks how SchemaController turns links into scene changes, popups and web pages, and when it
 * ignores them. Links given to Execute are plain, while those that arrive by push message,
 * received link or launch intent must be encrypted. Faults in scene links and in links from
 * outside are gathered through the error hook; the other bad links here make Execute throw. The
 * fixture starts in HomeScene with a user in the tables, which is the state in which links are
 * followed.
 */
#include "game/app/links/SchemaController.h"

#include <gtest/gtest.h>

#include "engine/core/ErrorHook.h"
#include "engine/device/App.h"
#include "engine/device/Device.h"
#include "engine/device/PhoneServices.h"
#include "engine/device/StandIn.h"
#include "engine/net/Http.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/data/account/Users.h"
#include "game/net/ApiQueue.h"
#include "protocol/Ciphers.h"
#include "protocol/api/Endpoint.h"
#include "tests/game/app/TestScreens.h"
#include "tests/support/GameTables.h"

namespace Radez::QV::UriSchema {
namespace {

// Lives outside the fixture because testPopup is registered once for the whole program; SetUp sets
// it back. It adds up the count of each link, so count=3 gives 3.
int popups = 0;
const PopupLink testPopup("Test", "Popup", [](const UriSchema& link) { popups += static_cast<int>(link.Number("count")); });

// A player whose tutorial is over, behind the title.
class DeepLinks : public testing::Test {
protected:
  void SetUp() override {
    Engine::SetErrorHook([this](const std::exception_ptr& error) { errors.Add(Engine::MessageOf(error)); });
    // One user in the table means that somebody plays; ComeEncryptedFromOutside empties it again
    // to show the difference.
    tables.Give<Models::User>({{}});
    // Any request succeeds with a bare response that carries only the server's time.
    Engine::Http::SetTransport([](const Engine::HttpRequest&) {
      Protocol::ResponseBase response;
      response.Meta = Protocol::MetaData{.Now = 1'700'000'000};
      return Engine::Return(Engine::HttpResponse{.Status = 200, .Body = Engine::Pack(response)});
    });
    game.Start();
    game.Manager().LoadNextScene("HomeScene");
    game.After(25);
    // Begins to listen when HomeScene has been reached; the counters are cleared after that, so
    // tests see only their own links.
    ReceiveLinks();
    popups = 0;
    Engine::StandIn::Get().TakeCalls();
  }
  // The hook holds a pointer to this fixture and must go before it does.
  void TearDown() override { Engine::SetErrorHook({}); }

  // The scene that a link leads to, and its argument's class.
  template <class Argument>
  std::shared_ptr<Argument> Follow(const std::string& link) {
    SchemaController::Instance().Execute(link);
    // Enough frames for the whole scene change. The result is null when the scene carries no
    // argument of the class that is asked for.
    game.After(25);
    return game.Manager().NowSceneRoot()->TransferredDataAs<Argument>();
  }
  static std::string Encrypted(const std::string& link, int key = 5) {
    const auto bytes = Protocol::Encrypt(std::as_bytes(std::span(link)), Protocol::ApplicationPad(), key);
    return "https://share.example/" + std::to_string(key) + "/" + Engine::Base64Url(bytes);
  }

  GameTables tables;
  SceneManagements::TestGame game;
  Trace errors;
};

TEST_F(DeepLinks, LeadToScenesWithWhatTheyNeed) {
  using SceneManagements::ArenaSceneArgument;
  using SceneManagements::HeroSceneArgument;
  const auto rooms = Follow<ArenaSceneArgument>("scene?name=ArenaScene&type=PvEPartySelect&room_id=ab&quest_id=7");
  EXPECT_EQ(game.Manager().NowSceneName().Value(), "ArenaScene");
  ASSERT_TRUE(rooms);
  EXPECT_EQ(rooms->Type, ArenaSceneArgument::OpenType::PvEPartySelect);
  EXPECT_EQ(rooms->QuestId, 7u);
  EXPECT_EQ(rooms->RoomId, "ab");
  EXPECT_FALSE(Follow<ArenaSceneArgument>("scene?name=HomeScene&type=x"));
  EXPECT_EQ(game.Manager().NowSceneName().Value(), "HomeScene");
  // Of two names the later one decides, and the qv.local prefix changes nothing.
  const auto weapons = Follow<HeroSceneArgument>("qv.local://scene?name=HomeScene&name=HeroScene&type=WeaponGrowup");
  ASSERT_TRUE(weapons);
  EXPECT_EQ(weapons->StartOpenType, HeroSceneArgument::OpenType::WeaponGrowup);
  EXPECT_EQ(errors.Take(), "");

  // The first lacks its type and the second has a quest_id that is not a number; both are
  // reported.
  for (const char* link : {"scene?name=HomeScene", "scene?name=ArenaScene&type=PvEPartySelect&room_id=a&quest_id=x"}) {
    Follow<ArenaSceneArgument>(link);
    EXPECT_NE(errors.Take(), "") << link;
  }
  Follow<ArenaSceneArgument>("other?name=HomeScene&type=x");
  // An unknown kind of link moves nobody: this is still the scene of the last good link.
  EXPECT_EQ(game.Manager().NowSceneName().Value(), "HeroScene");
}

TEST_F(DeepLinks, OpenPopupsAndPagesOfTheWebButNothingElse) {
  SchemaController& links = SchemaController::Instance();
  links.Execute("popup?category=Test&label=Popup&count=3");
  // A label that nobody registered opens nothing and does not throw, so the sum stays at 3.
  links.Execute("popup?category=Test&label=Other&count=3");
  EXPECT_EQ(popups, 3);
  links.Execute("https://example.org/a?b=c");
  EXPECT_EQ(Engine::StandIn::Get().TakeCalls(), std::vector<std::string>{"OpenUrl https://example.org/a?b=c"});
  for (const char* link : {"file:///etc/passwd", "mailto:a@example.org", "youtube?name=a%22%3E", "popup?category=Test", "popup?a=1&a=2"})
    EXPECT_THROW(links.Execute(link), LinkException) << link;
  EXPECT_TRUE(Engine::StandIn::Get().TakeCalls().empty());
}

TEST_F(DeepLinks, ComeEncryptedFromOutside) {
  const std::string link = "popup?category=Test&label=Popup&count=1";
  Engine::StandIn::Get().PushMessage.OnNext({{"link", Encrypted(link)}});
  // The smallest key there is, whose negative does not fit into 32 bits.
  Engine::StandIn::Get().ReceivedLink.OnNext(Encrypted(link, std::numeric_limits<std::int32_t>::min()));
  // The launch link carries the encrypted one as a parameter and is picked up when the app comes
  // back, hence the pause. Each of the three ways opens the popup once, which makes 3.
  Engine::LaunchIntent::SetLink("qv.local://link?deep_link_id=" + Encrypted(link));
  Engine::App::SetPaused(true);
  Engine::App::SetPaused(false);
  EXPECT_EQ(popups, 3);
  EXPECT_EQ(errors.Take(), "");
  // A plain link, a payload with something added, a key that is not a number, and an address
  // without a payload.
  for (const std::string& bad :
       {link, Encrypted(link) + "AAAA", std::string("https://share.example/x/AAAA"), std::string("https://share.example/5")}) {
    Engine::StandIn::Get().ReceivedLink.OnNext(bad);
    EXPECT_NE(errors.Take(), "") << bad;
  }
  tables.Give<Models::User>({});  // nobody plays yet
  Engine::StandIn::Get().ReceivedLink.OnNext(Encrypted(link));
  EXPECT_EQ(popups, 3);
}

TEST_F(DeepLinks, WaitForNobodyWhoIsBusy) {
  // Tells whether a link is followed right now. The counter is set to 0 for the attempt and then
  // restored, so attempts do not disturb each other.
  const auto follow = [] {
    const int before = std::exchange(popups, 0);
    SchemaController::Instance().Execute("popup?category=Test&label=Popup&count=1");
    return std::exchange(popups, before) == 1;
  };
  EXPECT_TRUE(follow());
  SchemaController::Instance().ChangeExecutableStatus(false);
  EXPECT_FALSE(follow());
  SchemaController::Instance().ChangeExecutableStatus(true);
  Networking::ApiTicket request(false);
  EXPECT_FALSE(follow());
  // Must be over before the next attempt, which would otherwise be refused because of the request
  // and prove nothing about the scene change.
  request.Leave();
  game.Manager().LoadNextScene("TalkScene");
  EXPECT_FALSE(follow());
  game.After(15);
  EXPECT_EQ(game.Manager().NowSceneName().Value(), "TalkScene");
  // The change is finished by now, so it is TalkScene itself that refuses links.
  EXPECT_FALSE(follow());
}

}  // namespace
}  // namespace Radez::QV::UriSchema
