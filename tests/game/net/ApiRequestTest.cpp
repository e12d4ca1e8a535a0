/*
 * Drives API calls from the request object to the subscriber with a fake transport in place of the
 * network. Each request is recorded and then handed to a replaceable answer function, and each
 * error popup is recorded and answered by a flag, so a test scripts the server and the player and
 * then compares requests, popups and results. Nothing moves without frames: a test sends, steps
 * the frame loop and only then looks. The tests cover signing, the queue, the data an answer
 * brings, the popups, retries, forced updates and sealed payloads.
 */
#include "game/net/ApiRequest.h"

#include <gmock/gmock.h>

#include "engine/data/Localization.h"
#include "engine/data/WallClock.h"
#include "engine/data/content/Content.h"
#include "engine/device/Device.h"
#include "engine/net/Http.h"
#include "game/app/boot/AppInfo.h"
#include "game/data/account/GlobalLimits.h"
#include "game/data/account/Users.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/time/Times.h"
#include "game/net/ErrorPrompts.h"
#include "game/net/Hosts.h"
#include "game/net/Keychain.h"
#include "game/net/QVResponseException.h"
#include "protocol/api/Account.h"
#include "protocol/api/Gachas.h"
#include "protocol/api/Quests.h"
#include "protocol/api/Shops.h"
#include "protocol/api/Syncs.h"
#include "protocol/api/Town.h"
#include "server/ContentHost.h"
#include "tests/support/GameTables.h"

namespace Radez::QV::Networking {
namespace {

using Engine::FrameLoop;
using Engine::HttpRequest;
using Engine::HttpResponse;
using Protocol::ErrorAction;
using Protocol::ResponseBase;
using Serialization::PlayerPrefsSerializer;
using testing::ElementsAre;

// The test clock starts here and Good() answers with the same second, so unless a test changes one
// of them the game and the server agree on the time.
constexpr std::int64_t now = 1'700'000'000;

// Gives the smallest answer that counts as a success: the meta data must be there, since a bare
// ResponseBase fails.
template <class Response = ResponseBase>
Response Good() {
  Response response;
  response.Meta = Protocol::MetaData{.Now = now};
  return response;
}
template <class Response>
HttpResponse Answer(const Response& response, int status = 200) {
  return {.Status = status, .Body = Engine::Pack(response)};
}

// Holds the scripted server and player. The transport and the popup handler capture this object
// and read its fields at the time of the call, so a test may swap the answer or the flag between
// two requests.
class ApiRequestTest : public testing::Test {
protected:
  ApiRequestTest() {
    Engine::WallClock::SetForTests(Engine::DateTime::FromUnixSeconds(now));
    Engine::Http::SetTransport([this](const HttpRequest& request) {
      // The request is stored before the answer function runs, so inside that function
      // requests.size() already counts the current request: the first call sees 1, not 0.
      requests.push_back(request);
      return answer(request);
    });
    ErrorPrompts::Get().OpenErrorPopup = [this](const std::string& title, const Protocol::ErrorData& error) {
      // One popup becomes one string of title, number of the action and message, such as
      // "Messages/ApplicationError 4 closed", which lets a test compare all three at once.
      popups.push_back(title + " " + std::to_string(static_cast<int>(error.Action)) + " " + error.Message);
      return Engine::Return(isToTryAgain);
    };
  }

  // What a call ends in: "ok", or the message of its error.
  template <class Request>
  std::string Outcome(const Request& request, ApiRequestOption option = {}) {
    // Both callbacks append instead of assigning, so a call that ended twice would show as "okok",
    // and one that never ends leaves the string empty.
    std::string outcome;
    Networking::Send(request, option)
        .Subscribe([&](const auto&) { outcome += "ok"; }, [&](const std::exception_ptr& error) { outcome += Engine::MessageOf(error); });
    // A result must not arrive while Subscribe is still running; it may come only with the frames
    // stepped below.
    EXPECT_EQ(outcome, "") << "inside the call";
    FrameLoop::Steps(8);
    return outcome;
  }

  GameTables tables;
  Protocol::FixedKeys keys;
  std::vector<HttpRequest> requests;
  std::function<Observable<HttpResponse>(const HttpRequest&)> answer = [](const HttpRequest&) { return Engine::Return(Answer(Good())); };
  std::vector<std::string> popups;
  bool isToTryAgain = false;
};

TEST_F(ApiRequestTest, IsSignedAndTellsWhatTheDeviceHas) {
  Hosts::Get().Api = "https://game.example";
  PlayerPrefsSerializer::SetString("AssetBundle.Key", "k1");
  Engine::Device::Facts().AppVersion = "1.0.0";
  EXPECT_EQ(Outcome(Protocol::SyncsMasterRequest()), "ok");
  // A GET keeps its question mark even when it has no parameters.
  EXPECT_EQ(requests[0].Method + " " + requests[0].Url, "GET https://game.example/syncs/master?");
  // No player is logged in yet, so the signature is made with the application's pad, over an empty
  // parameter list and the time that is also sent as TT.
  const std::string signature = Protocol::Sign({}, now, Protocol::ApplicationPad());
  EXPECT_THAT(
      requests[0].Headers,
      ElementsAre(std::pair("Accept", "application/msgpack"), std::pair("ClientVersion", "1.0.0"), std::pair("Platform", "Android"),
                  std::pair("AssetBundleKey", "k1"), std::pair("MasterVersions", ""), std::pair("UserDataVersions", ""),
                  std::pair("AccountId", ""), std::pair("TT", "1700000000"), std::pair("ST", signature), std::pair("UtcOffset", "0"),
                  std::pair("CallSignature", Protocol::SignCall(signature, "/syncs/master", "/0", now, Protocol::ApplicationPad()))));

  // Without his key nothing can be asked in a player's name; and the others go on.
  EXPECT_THAT(Outcome(Protocol::ShopsBuyRequest{5}), testing::HasSubstr("No such file"));

  // The keychain takes the packed form of a 256-byte key; a plain run of 32 bytes is refused with
  // an exception.
  const Engine::Bytes key = Protocol::PackUserKey(Engine::Bytes(256, std::byte{7}));
  EXPECT_ANY_THROW(Security::Keychain::SetUserKey(Engine::Bytes(32), 1));
  Security::Keychain::SetUserKey(key, 1);
  Protocol::User user;
  // The id is 2 to the power of 40, 1099511627776, which does not fit into 32 bits, so a narrowing
  // on the way to the header would be seen.
  user.AccountId = 1ull << 40;
  tables.Give(std::vector{user});
  EXPECT_EQ(Outcome(Protocol::ShopsBuyRequest{5}), "ok");
  // The call that failed for want of a key sent nothing, so this one is the second request and has
  // index 1.
  EXPECT_EQ(requests[1].Method + " " + requests[1].Url, "POST https://game.example/shops/buy");
  EXPECT_EQ(Engine::AsText(requests[1].Body), "shop_product_id=5");
  EXPECT_EQ(Engine::FindHeader(requests[1].Headers, "AccountId"), "1099511627776");
  EXPECT_EQ(Engine::FindHeader(requests[1].Headers, "UserDataVersions"), "u=1");
  // Now the player's own key signs, and the form field of the body is part of what is signed.
  EXPECT_EQ(Engine::FindHeader(requests[1].Headers, "ST"), Protocol::Sign({{"shop_product_id", "5"}}, now, Protocol::UnpackUserKey(key)));
}

TEST_F(ApiRequestTest, RunsAloneAndInOrder) {
  // Keeps the first request open until the test sends its answer by hand, so the calls behind it
  // have to queue.
  Subject<HttpResponse> first;
  answer = [&](const HttpRequest&) -> Observable<HttpResponse> {
    if (requests.size() == 1) return first;
    return Engine::Return(Answer(Good()));
  };
  std::vector<int> ended;
  const auto send = [&](int number, ApiRequestOption option = {}) {
    return Networking::Send(Protocol::SyncsMasterRequest(), option).Subscribe([&ended, number](const ResponseBase&) {
      ended.push_back(number);
    });
  };
  const ReadOnlyProperty<bool> isConnecting = ApiRequestCounter::IsConnecting();
  EXPECT_FALSE(isConnecting.Value());
  send(1);
  const Subscription dropped = send(2);
  send(3);
  // A background call takes its place in the queue like the others but does not count for
  // IsConnecting.
  send(4, {.IsBackgroundConnection = true});
  Networking::Send(Protocol::SyncsMasterRequest());  // nobody wants it
  FrameLoop::Steps(3);
  // Five calls were made, yet only one is on the wire, because the next starts when the one before
  // has ended.
  EXPECT_EQ(requests.size(), 1u);
  EXPECT_TRUE(isConnecting.Value());

  // The second call is dropped while it still waits, so it is never sent. With the unsubscribed
  // one also left out, calls 1, 3 and 4 make the three requests counted below.
  dropped.Dispose();
  first.OnNext(Answer(Good()));
  first.OnCompleted();
  EXPECT_TRUE(isConnecting.Value()) << "the player still waits for the third";
  FrameLoop::Steps(5);
  EXPECT_THAT(ended, ElementsAre(1, 3, 4));
  EXPECT_EQ(requests.size(), 3u);
  EXPECT_FALSE(isConnecting.Value());

  // One that is dropped while it runs makes room too.
  answer = [](const HttpRequest&) { return Engine::Never<HttpResponse>(); };
  // Call 5 hangs for good and only disposing it can free the queue. The answer is swapped before
  // that, so that call 6 gets a real one.
  const Subscription running = send(5);
  send(6, {.IsBackgroundConnection = true});
  FrameLoop::Steps(2);
  answer = [](const HttpRequest&) { return Engine::Return(Answer(Good())); };
  running.Dispose();
  // Turns false at once, without a frame, since the only call left is a background one.
  EXPECT_FALSE(isConnecting.Value());
  FrameLoop::Steps(3);
  EXPECT_THAT(ended, ElementsAre(1, 3, 4, 6));
}

TEST_F(ApiRequestTest, AnswersBringTheClockTheTablesAndTheAssets) {
  Protocol::GlobalLimit limit;
  limit.Id = 1;
  // Serves a real manifest from the built content, so this test needs the content build to have
  // run.
  const Server::ContentHost content(Engine::Path(HOUSE_ROOT) / "build" / "content");
  Subject<HttpResponse> manifest;
  std::string manifestUrl;
  AppInfo::PrepareDirectories();
  answer = [&](const HttpRequest& request) -> Observable<HttpResponse> {
    if (request.Url.ends_with("/assetbundles")) {
      manifestUrl = request.Url;
      // The manifest is held back until the test releases it, which makes visible what the game
      // does before its assets are known and what only after.
      return manifest.First();
    }
    auto response = Good();
    response.Meta->Now = now + 100;
    response.Meta->NewAssetBundleKey = "new";
    // The version "1A" is kept in lower case as "1a". The table "zz" comes without rows, and its
    // version is remembered all the same.
    response.Masters = {{"gl", "1A", Protocol::PackTable(std::vector{limit})}, {"zz", "1", {}}};
    HttpResponse http = Answer(response);
    // The server's running time is added to its clock: 100 seconds ahead plus 2.5 gives 102 whole
    // seconds in the check below.
    http.Headers = {{"x-runtime", "2.5"}};
    return Engine::Return(http);
  };
  std::size_t rows = 0;
  Networking::Send(Protocol::SyncsMasterRequest()).Subscribe([&](const ResponseBase& response) {
    rows = Models::GlobalLimits::All().size();
    // The tables are taken out of the answer before the subscriber sees it; he finds their rows in
    // the models instead.
    EXPECT_TRUE(response.Masters.empty());
  });
  FrameLoop::Steps(6);
  EXPECT_TRUE(manifestUrl.ends_with("/new/assetbundles"));
  EXPECT_EQ(TimeManagements::Times::ToUnixTime(TimeManagements::Times::UtcNow()), now + 102);
  EXPECT_EQ(PlayerPrefsSerializer::GetString("Syncable.MasterVersions"), "gl=1a,zz=1");
  EXPECT_FALSE(PlayerPrefsSerializer::HasKey("Syncable.UserVersions"));
  EXPECT_EQ(rows, 0u) << "the answer waits for its assets";
  // The file is served under the content host's own key, whatever key the game asked for, because
  // the answer function passes on this one subject.
  manifest.OnNext(content.Answer("/assetbundles/" + content.AssetBundleKey() + "/assetbundles"));
  FrameLoop::Steps(12);
  EXPECT_EQ(rows, 1u);

  // A version that is none leaves all tables as they are.
  answer = [&](const HttpRequest&) {
    auto response = Good();
    // The valid "gl" stands before the bad "h" and still must not be applied, so the versions have
    // to be checked before the first table is changed.
    response.Masters = {{"gl", "1b", {}}, {"h", "../x", {}}};
    return Engine::Return(Answer(response));
  };
  EXPECT_THAT(Outcome(Protocol::SyncsMasterRequest()), testing::HasSubstr("hexadecimal"));
  EXPECT_EQ(Models::GlobalLimits::All().size(), 1u);
  EXPECT_EQ(PlayerPrefsSerializer::GetString("Syncable.MasterVersions"), "gl=1a,zz=1");
}

TEST_F(ApiRequestTest, EachKindOfTroubleHasItsPopup) {
  const auto wrong = [](std::string code, ErrorAction action, std::string message) {
    ResponseBase response;
    response.Error = Protocol::ErrorData{.Code = std::move(code), .Action = action, .Message = std::move(message)};
    return response;
  };
  // Both ends are seconds relative to now. The answer's meta data also says now, so the span is
  // judged against a known time.
  const auto maintenance = [](double from, double to) {
    ResponseBase response;
    response.Maintenance = Protocol::MaintenanceData{
        .Message = "m", .From = Engine::DateTime::FromUnixSeconds(now + from), .To = Engine::DateTime::FromUnixSeconds(now + to)};
    response.Meta = Protocol::MetaData{.Now = now};
    return response;
  };
  const Engine::Bytes page(3, std::byte{'<'});
  // An error object in the answer decides before the status, so 500 and 200 both give
  // ApplicationError with its own message. A readable answer without one gives ServerError at 500
  // but succeeds at 503 or 302. Maintenance counts from its start up to, but not including, its
  // end: -10 to 10 stops the call, while -10 to 0 is already over and 10 to 20 has not begun.
  const struct {
    HttpResponse answer;
    const char* popup;  // none: the call succeeds
  } cases[] = {
      {{.Error = "Request timeout"}, "Words/Timeout -1 Messages/Busy"},
      {{.Error = "Couldn't connect to server"}, "Messages/ResponseError -1 Messages/Busy"},
      {{.Status = 200}, "Messages/ResponseError -1 Messages/Busy"},
      {{.Status = 502, .Body = page}, "Messages/ResponseError -1 Messages/Busy"},
      {Answer(Good(), 500), "Messages/ServerError -1 Messages/Busy"},
      {Answer(wrong("E1", ErrorAction::Popup, "no gold"), 500), "Messages/ApplicationError 0 no gold"},
      {Answer(wrong("", ErrorAction::Arena, "closed"), 200), "Messages/ApplicationError 4 closed"},
      {Answer(maintenance(-10, 10), 503), "Words/Maintenance 1 Messages/MaintenanceDescription"},
      {Answer(maintenance(-10, 0), 503), nullptr},
      {Answer(maintenance(10, 20), 200), nullptr},
      {Answer(Good(), 503), nullptr},
      {Answer(Good(), 302), nullptr},
  };
  for (const auto& [answered, popup] : cases) {
    answer = [&answered = answered](const HttpRequest&) { return Engine::Return(answered); };
    popups.clear();
    const std::string outcome = Outcome(Protocol::SyncsMasterRequest());
    if (!popup) {
      EXPECT_EQ(outcome, "ok");
      EXPECT_TRUE(popups.empty());
      continue;
    }
    EXPECT_THAT(popups, ElementsAre(popup));
    // The caller's error carries the popup's title as its message, so the outcome has to be the
    // beginning of the recorded string.
    EXPECT_EQ(outcome, std::string_view(popup).substr(0, outcome.size())) << "the title";
    popups.clear();
    // With the error action disabled the caller gets the same error, but no popup opens.
    EXPECT_EQ(Outcome(Protocol::SyncsMasterRequest(), {.DisableErrorAction = true}), outcome);
    EXPECT_TRUE(popups.empty());
  }
  // These are the server's own faults: no popup helps.
  for (const HttpResponse& answered : {HttpResponse{.Status = 200, .Body = page}, Answer(ResponseBase())}) {
    answer = [&answered](const HttpRequest&) { return Engine::Return(answered); };
    popups.clear();
    // The page fails while its bytes are read, the empty response for lack of meta data; either
    // message will do.
    EXPECT_THAT(Outcome(Protocol::SyncsMasterRequest()), testing::AnyOf(testing::HasSubstr("meta"), testing::HasSubstr("byte")));
    EXPECT_TRUE(popups.empty());
  }
}

TEST_F(ApiRequestTest, MaintenanceSaysHowLong) {
  // The real texts are loaded because this test compares the finished English sentence and not the
  // keys of the texts.
  Engine::Content::Open({Engine::Path(HOUSE_ROOT) / "content"});
  Engine::Localization::Use("en");
  ResponseBase response;
  // The start, 1,700,000,000 seconds, is shown as 2023-11-14 22:13. An end in the year 9999 stands
  // for an unknown one and is shown as "to be announced".
  response.Maintenance = Protocol::MaintenanceData{
      .Message = "Moving house", .From = Engine::DateTime::FromUnixSeconds(now), .To = Engine::DateTime::Of(9999, 1, 1)};
  answer = [&](const HttpRequest&) { return Engine::Return(Answer(response, 503)); };
  EXPECT_EQ(Outcome(Protocol::SyncsMasterRequest()), "Maintenance");
  EXPECT_THAT(popups, ElementsAre("Maintenance 1 Moving house\n2023-11-14 22:13 - to be announced"));
}

TEST_F(ApiRequestTest, GoesOutAgainAsOftenAsThePlayerWants) {
  isToTryAgain = true;
  answer = [&](const HttpRequest&) {
    // Each try costs one second, so the time stamp of a later try can be told from that of the
    // first.
    Engine::WallClock::Advance(1s);
    // The network goes away during the third try. From then on the player's retries end in the
    // NetworkError popup without a request, which is why the count stays at 3 for the rest of the
    // 30 frames.
    if (requests.size() == 3) Engine::Device::SetNetworkReachable(false);
    return Engine::Return(requests.size() < 4 ? HttpResponse{.Error = "Request timeout"} : Answer(Good()));
  };
  std::string order;
  Networking::Send(Protocol::UsersCreateRequest{.Name = "me"}).Subscribe([&](const auto&) { order += "1"; });
  Networking::Send(Protocol::SyncsMasterRequest()).Subscribe([&](const auto&) { order += "2"; });
  FrameLoop::Steps(30);
  EXPECT_EQ(requests.size(), 3u);
  EXPECT_EQ(popups.back(), "Messages/NetworkError -1 Messages/NetworkError_Message");
  Engine::Device::SetNetworkReachable(true);
  FrameLoop::Steps(10);
  // The fourth request is the first call succeeding at last, the fifth is the second call, which
  // had to wait all that time.
  ASSERT_EQ(requests.size(), 5u);
  EXPECT_EQ(order, "12") << "the queue waits for the popups of the first";
  // A retry repeats the body but is stamped anew: after three answers of one second each, TT has
  // gone from 1700000000 to 1700000003.
  EXPECT_EQ(requests[3].Body, requests[0].Body);
  EXPECT_EQ(Engine::FindHeader(requests[0].Headers, "TT"), "1700000000");
  EXPECT_EQ(Engine::FindHeader(requests[3].Headers, "TT"), "1700000003");
}

TEST_F(ApiRequestTest, AServerThatIsAMomentBehindIsWaitedFor) {
  // IsUnsent marks a request that never reached the server, so repeating it cannot do anything
  // twice and the game retries without asking the player.
  const HttpResponse away{.Error = "Couldn't connect to server", .IsUnsent = true};
  // The first three tries find no server and the fourth is answered, all without a popup.
  answer = [&](const HttpRequest&) { return Engine::Return(requests.size() < 4 ? away : Answer(Good())); };
  bool isAnswered = false;
  Networking::Send(Protocol::SyncsMasterRequest()).Subscribe([&](const auto&) { isAnswered = true; });
  FrameLoop::Steps(100);
  EXPECT_TRUE(isAnswered);
  EXPECT_TRUE(popups.empty());

  // One that does not come is no secret for long.
  answer = [&](const HttpRequest&) { return Engine::Return(away); };
  Networking::Ask(Protocol::SyncsMasterRequest()).Subscribe();
  // The silent retries are limited: after 120 frames the player has heard nothing, after 180 he
  // has seen exactly one popup.
  FrameLoop::Steps(120);
  EXPECT_TRUE(popups.empty());
  FrameLoop::Steps(60);
  EXPECT_THAT(popups, ElementsAre("Messages/ResponseError -1 Messages/Busy"));
}

TEST_F(ApiRequestTest, AForcedUpdateIsTheLastThingThatHappens) {
  std::string message;
  ErrorPrompts::Get().OpenForceUpdatePopup = [&](const std::string& text) { message = text; };
  answer = [](const HttpRequest&) {
    auto response = Good();
    response.Meta->ForceUpdate = "new version";
    response.Meta->NewAssetBundleKey = "new";
    response.UserData = {{"u", "5", {}}};
    return Engine::Return(Answer(response));
  };
  // Also where the request wants a payload, which a newer server may leave out or write in another way.
  EXPECT_EQ(Outcome(Protocol::GachasTutorialRequest()), "");
  EXPECT_EQ(message, "new version");
  // The versions are still stored, but the new asset key is not followed up: the only request is
  // the call itself, and the later one is never sent.
  EXPECT_EQ(PlayerPrefsSerializer::GetString("Syncable.UserVersions"), "u=5");
  EXPECT_EQ(Outcome(Protocol::SyncsMasterRequest()), "");
  EXPECT_EQ(requests.size(), 1u);
}

TEST_F(ApiRequestTest, WhatCannotBeOpenedIsAFailedRequest) {
  auto good = Good<Protocol::QuestsTutorialResponse>();
  good.Payload.Quest = Engine::Pack(Protocol::Battle::Quest{.QuestId = 5});
  // Sealing comes before the copy, so the bad answer carries a seal made for the whole battle
  // while its last byte is missing.
  Protocol::Seal(good, Protocol::ApplicationPad());
  auto bad = good;
  bad.Payload.Quest.pop_back();
  answer = [&](const HttpRequest&) { return Engine::Return(Answer(requests.size() == 1 ? good : bad)); };
  Networking::Send(Protocol::QuestsTutorialRequest()).Subscribe([](const Protocol::QuestsTutorialResponse& response) {
    // The subscriber gets the battle already opened and can unpack it directly.
    EXPECT_EQ(Engine::Unpack<Protocol::Battle::Quest>(response.Payload.Quest).QuestId, 5u);
  });
  FrameLoop::Steps(3);
  EXPECT_TRUE(popups.empty());
  EXPECT_EQ(Outcome(Protocol::QuestsTutorialRequest()), "Messages/ResponseError");
  EXPECT_EQ(popups.size(), 1u);

  answer = [](const HttpRequest&) { return Engine::Return(Answer(Good<Protocol::GachasLotResponse>())); };
  EXPECT_EQ(Outcome(Protocol::GachasTutorialRequest()), "Messages/ResponseError") << "without a token nobody gets what he drew";

  answer = [](const HttpRequest&) { return Engine::Return(Answer(Good<Protocol::QuestsTutorialResponse>())); };
  EXPECT_EQ(Outcome(Protocol::QuestsTutorialRequest()), "Messages/ResponseError") << "no battle";
}

TEST_F(ApiRequestTest, NoCallIsLostOrDoubledWhateverHappensOnTheWay) {
  isToTryAgain = true;
  int good = 0, ended = 0;
  answer = [&](const HttpRequest&) -> Observable<HttpResponse> {
    // Of seven requests in a row the first, third and fifth fail, each in another way; the fifth
    // has both a body and an error, and the error must win. Four of seven succeed, so 1000 calls
    // need 1750 requests.
    switch (requests.size() % 7) {
      case 1: return Engine::Return(HttpResponse{.Error = "Request timeout"});
      case 3: return Engine::Return(HttpResponse{.Status = 502, .Body = Engine::Bytes(1)});
      case 5: return Engine::Return(HttpResponse{.Body = Engine::Bytes(1, std::byte{0x81}), .Error = "cut"});
      default: ++good; return Engine::Return(Answer(Good()));
    }
  };
  for (int call = 0; call < 1000; ++call) Networking::Send(Protocol::SyncsMasterRequest()).Subscribe([&](const auto&) { ++ended; });
  // The limit on frames turns a lost call into a failed check instead of an endless loop.
  for (int frame = 0; frame < 10'000 && ended < 1000; ++frame) FrameLoop::Step();
  EXPECT_EQ(ended, 1000);
  // Were a call sent again after its success, there would be more good answers than calls.
  EXPECT_EQ(good, 1000);
  EXPECT_FALSE(ApiRequestCounter::IsConnecting().Value());
}

}  // namespace
}  // namespace Radez::QV::Networking
