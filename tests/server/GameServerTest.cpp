/*
 * Drives a whole game server through the calls a device would make and checks the refusal, the
 * answer or the stored rows that result. Create registers a player and leaves his number in
 * account and his key in own, with which later calls are signed, so a test plays another device by
 * replacing own. The server is rebuilt over the same settings wherever something must outlast a
 * restart. Time passes by moving the wall clock, so steps that depend on age must keep their
 * order.
 */
#include "server/GameServer.h"

#include <gtest/gtest.h>

#include "engine/data/WallClock.h"
#include "protocol/Version.h"
#include "protocol/api/Account.h"
#include "protocol/api/Friends.h"
#include "protocol/api/Missions.h"
#include "protocol/api/Presents.h"
#include "protocol/api/Syncs.h"
#include "protocol/api/Town.h"
#include "protocol/records/Account.h"
#include "protocol/records/Heroes.h"
#include "protocol/records/Items.h"
#include "protocol/tables/Account.h"
#include "protocol/tables/Heroes.h"
#include "protocol/tables/Items.h"
#include "protocol/tables/Missions.h"
#include "protocol/tables/ServerOwn.h"
#include "server/player/Rewards.h"
#include "tests/server/ServerTest.h"

namespace Radez::QV::Server {
namespace {

using namespace Protocol;

using GameServerTest = ServerTest;

TEST_F(GameServerTest, KnowsAPlayerAgainAfterARestart) {
  Create();
  EXPECT_EQ(Table<UserProfile>(Send(SyncsAllRequest{}))[0].Name, "アリス");
  // Destroys the running server and builds another over the same settings. The login below can
  // only succeed if the account and its key were read back from the records.
  server.emplace(settings);
  EXPECT_FALSE(Send(UsersLoginRequest{}).Error);
  EXPECT_EQ(Refusal(Send(UsersCreateRequest{.Name = "", .GachaToken = ""})), "Name");
  // To another device and no further.
  const std::string code = Table<UserTransfer>(Send(TransfersCreateRequest{}))[0].Code;
  const std::uint64_t id = std::stoull(account);
  // The code is good for one account number only. A right code with the next number gets the same
  // refusal as a wrong code.
  EXPECT_EQ(Refusal(Send(TransfersUpdateRequest{.AccountId = id + 1, .Code = code})), "Transfer");
  const TransfersUpdateResponse taken = Send(TransfersUpdateRequest{.AccountId = id, .Code = code});
  EXPECT_TRUE(Table<UserTransfer>(taken).empty());
  // Until own is replaced below, calls are still signed with the key from before the transfer.
  // Both calls are made before the loop body runs.
  for (const auto& refused : {Send(UsersLoginRequest{}), Send(SyncsAllRequest{})}) {
    EXPECT_EQ(Refusal(refused), "Moved") << "the old device's key";
    EXPECT_EQ(refused.Error->Code, MovedAccount);
  }
  // Now the test is the new device. Its first login spends the code, which is why the same
  // transfer is refused afterwards.
  own.emplace(UnpackUserKey(taken.Payload.Key));
  EXPECT_EQ(Refusal(Send(UsersLoginRequest{})), "");
  EXPECT_EQ(Refusal(Send(TransfersUpdateRequest{.AccountId = id, .Code = code})), "Transfer");

  EXPECT_EQ(Table<UserTransfer>(Send(TransfersCreateRequest{})).size(), 1u);
  // A code lasts more than 89 and less than 91 days, as ACodeThatNobodyUsesEndsSomeDay shows. Here
  // no login follows, so the dawn call alone must remove the row.
  Engine::WallClock::Advance(std::chrono::hours(24 * 91));
  EXPECT_EQ(Refusal(Send(UsersDawnRequest{})), "");
  EXPECT_TRUE(Records<UserTransfer>().empty()) << "it has ended, also for who never goes back to the title";
}

TEST_F(GameServerTest, NobodyTakesThePlaceOfANewcomerWhoseDayIsLost) {
  Create();
  // The copy knows the first player but not the second, who is created after it. He is the
  // newcomer whose number is lost with the damaged records.
  DailyCopy::Make(settings.Database);
  Create();
  // The server has to be gone before its database file is overwritten, and the next one then
  // starts on the damaged file.
  server.reset();
  Engine::WriteFile(settings.Database, "damaged beyond all reading");
  server.emplace(settings);
  Send(UsersCreateRequest{.Name = "Bob", .GachaToken = ""});
  // The call still bears the second player's number and key. If Bob had been given that number,
  // the refusal would be "Signature", as for another player's number; "Account" means that nobody
  // has it.
  EXPECT_EQ(Refusal(Send(UsersLoginRequest{})), "Account") << "which offers him a new game";
}

TEST_F(GameServerTest, ACopyThatFailsLeavesNothingOnTheDisk) {
  Create();
  const std::string records = settings.Database.native();
  // This makes a directory that isn't empty under the copy's own name, so no file can take that
  // name and the copy must fail at its last step. The half-made ".copying" file may not stay
  // behind.
  std::filesystem::create_directories(records + ".copy/in the way");
  DailyCopy::Make(settings.Database);
  EXPECT_FALSE(std::filesystem::exists(records + ".copying"));
}

TEST_F(GameServerTest, AnOverheardSignatureFetchesNoTransferCode) {
  Create();
  const auto now = static_cast<std::int32_t>(Engine::WallClock::Now().ToUnixSeconds());
  // The signature covers the fields, the time and the key but not the path, so calls without
  // fields agree in it within one second. CallSignature adds the path on top of it.
  const std::string overheard = Sign({}, now, *own);
  const auto bound = [&](std::string_view path) {
    // The function is called after bound has returned, so it holds its own copies of the path, the
    // signature and the time. The key is read through this at the time of the call.
    return [=, this](Engine::HttpRequest& call) { call.Headers.emplace_back("CallSignature", SignCall(overheard, path, "", now, *own)); };
  };
  // Puts the earlier time and signature into the headers that the call already has, and leaves the
  // others as they are.
  const auto replayed = [&](Engine::HttpRequest& call) {
    for (auto& [name, value] : call.Headers) value = name == "TT" ? std::to_string(now) : name == "ST" ? overheard : value;
  };
  // All these calls have no fields and come in one second, so they bear one signature.
  EXPECT_EQ(Refusal(Send(UsersLoginRequest{})), "");
  EXPECT_EQ(Refusal(Send(TransfersCreateRequest{})), "") << "an honest client that binds nothing";
  Engine::WallClock::Advance(std::chrono::seconds(30));
  // Within its second an unbound signature may serve several calls, as the two above. Half a
  // minute later the same one is refused, though it matches its own time.
  EXPECT_EQ(Refusal(Send(TransfersCreateRequest{}, replayed)), "Repeated");
  // Back to the second of now, so that the calls below are signed with the overheard signature
  // again.
  Engine::WallClock::Advance(std::chrono::seconds(-30));

  EXPECT_EQ(Refusal(Send(UsersLoginRequest{}, bound(UsersLoginRequest::Path))), "");
  EXPECT_EQ(Refusal(Send(TransfersCreateRequest{}, bound(TransfersCreateRequest::Path))), "") << "an honest game";
  // One signature serves once for each path it is bound to: login and transfer both passed, and
  // the second transfer is a repetition.
  EXPECT_EQ(Refusal(Send(TransfersCreateRequest{}, bound(TransfersCreateRequest::Path))), "Repeated");
  EXPECT_EQ(Refusal(Send(TransfersCreateRequest{}, bound(UsersLoginRequest::Path))), "Signature");
  // After bound calls have used the signature, it is refused without a binding too, even within
  // the same second in which unbound calls passed before.
  EXPECT_EQ(Refusal(Send(TransfersCreateRequest{})), "Repeated") << "the game's signature without its binding";
  EXPECT_EQ(Refusal(Send(UsersDawnRequest{})), "Repeated") << "nor does it serve for any other call";
}

TEST_F(GameServerTest, AnAnswerThatIsGivenAgainDoesNotSetTheClockBack) {
  Create();
  // Both calls bear the same key, so the second gets the stored answer of the first, with the old
  // time in it.
  const auto keyed = [](Engine::HttpRequest& request) { request.Headers.emplace_back("Idempotency-Key", "once"); };
  const std::int64_t first = Send(UsersLoginRequest{}, keyed).Meta->Now;
  Engine::WallClock::Advance(std::chrono::hours(1));
  EXPECT_EQ(Send(UsersLoginRequest{}, keyed).Meta->Now, first);
  // The header tells how old the answer is, so that a client can add it to the stored time: one
  // hour is 3600 seconds, with a minute's tolerance for a slow run.
  EXPECT_NEAR(std::stod(*Engine::FindHeader(last.Headers, "X-Runtime")), 3600, 60);
}

TEST_F(GameServerTest, SendsAllTablesOfAnAccountThatTakesThePlaceOfAnother) {
  Create();
  // The number must be kept before the next Create, which overwrites account and own with those of
  // the second player.
  const std::uint64_t moved = std::stoull(account);
  const std::string code = Table<UserTransfer>(Send(TransfersCreateRequest{}))[0].Code;
  // The new device has an account too, whose tables have changed just as often.
  Create();
  std::string held;
  // Builds the list of name=version pairs by which a device tells what it holds. The call below
  // proves the list complete, since nothing is left to send.
  for (const SyncableData& table : Send(UsersLoginRequest{}).UserData) held += table.Name + "=" + table.Version + ",";
  const auto holding = [&](Engine::HttpRequest& call) { call.Headers.push_back({"UserDataVersions", held}); };
  EXPECT_TRUE(Send(SyncsAllRequest{}, holding).UserData.empty());

  // The versions held belong to the second account but may equal those of the first. Comparing
  // them alone would leave out tables, so a transfer has to send them whatever the device claims
  // to hold.
  const auto users = Table<User>(Send(TransfersUpdateRequest{.AccountId = moved, .Code = code}, holding));
  ASSERT_EQ(users.size(), 1u) << "the device would keep the new key for its old account";
  EXPECT_EQ(users[0].AccountId, moved);
}

TEST_F(GameServerTest, ATransferWhoseAnswerWasLostCanBeTriedAgain) {
  Create();
  const std::string code = Table<UserTransfer>(Send(TransfersCreateRequest{}))[0].Code;
  // The inner function keeps its own copy of the key, as the parameter is gone by the time Send
  // calls it.
  const auto as = [](std::string id) { return [id](Engine::HttpRequest& call) { call.Headers.emplace_back("Idempotency-Key", id); }; };
  const TransfersUpdateRequest transfer{.AccountId = std::stoull(account), .Code = code};
  Send(transfer, as("first"));
  // A key that was used before doesn't bring back the stored answer for other content: with a
  // wrong code the transfer is judged anew and refused.
  EXPECT_EQ(Refusal(Send(TransfersUpdateRequest{transfer.AccountId, "aaaaaaaa"}, as("first"))), "Transfer");

  const TransfersUpdateResponse again = Send(transfer, as("first"));
  ASSERT_EQ(Refusal(again), "");
  // Only the repeated answer is used, as if the first had never arrived. The login takes another
  // idempotency key, and it is this login that ends the repetition of the transfer.
  own.emplace(UnpackUserKey(again.Payload.Key));
  EXPECT_EQ(Refusal(Send(UsersLoginRequest{}, as("login"))), "");
  EXPECT_EQ(Refusal(Send(transfer, as("first"))), "Transfer") << "once the key is in use, it is handed out no more";
}

TEST_F(GameServerTest, ACodeServesUntilTheNewKeyHasLoggedIn) {
  Create();
  const TransfersUpdateRequest transfer{std::stoull(account), Table<UserTransfer>(Send(TransfersCreateRequest{}))[0].Code};
  EXPECT_EQ(Refusal(Send(UsersLoginRequest{})), "") << "the old device's logins spend nothing";
  const TransfersUpdateResponse lost = Send(transfer);
  ASSERT_EQ(Refusal(lost), "");
  // The old key is shut out by the transfer itself, not by the new key's first login.
  EXPECT_EQ(Refusal(Send(UsersLoginRequest{})), "Moved") << "the old device is out at once";

  // The restart shows that the code, still unspent, is kept in the records and not just in memory.
  server.emplace(settings);
  const TransfersUpdateResponse kept = Send(transfer);
  ASSERT_EQ(Refusal(kept), "");
  // The second transfer made a new key and thereby ended the first one, which never logged in. The
  // login with the later key then spends the code.
  own.emplace(UnpackUserKey(lost.Payload.Key));
  EXPECT_EQ(Refusal(Send(UsersLoginRequest{})), "Moved") << "one key at a time";
  own.emplace(UnpackUserKey(kept.Payload.Key));
  EXPECT_EQ(Refusal(Send(UsersLoginRequest{})), "");
  EXPECT_EQ(Refusal(Send(transfer)), "Transfer");
}

TEST_F(GameServerTest, ACodeThatNobodyUsesEndsSomeDay) {
  Create();
  const TransfersUpdateRequest transfer{std::stoull(account), Table<UserTransfer>(Send(TransfersCreateRequest{}))[0].Code};
  Engine::WallClock::Advance(std::chrono::days(89));
  EXPECT_EQ(Refusal(Send(transfer)), "") << "its first use is no end yet: the answer may be lost";
  // 89 and 2 days make 91 since the code was made. Its use on day 89 didn't prolong it.
  Engine::WallClock::Advance(std::chrono::days(2));
  EXPECT_EQ(Refusal(Send(transfer)), "Transfer");

  // Nor does the old device show it as if it were good.
  Create();
  EXPECT_EQ(Table<UserTransfer>(Send(TransfersCreateRequest{})).size(), 1u);
  Engine::WallClock::Advance(std::chrono::days(91));
  // Here the login removes the row that has run out, as the dawn call does in the first test.
  Send(UsersLoginRequest{});
  EXPECT_TRUE(Records<UserTransfer>().empty());
}

TEST_F(GameServerTest, KeepsOnlyNamesThatOthersCanBeShown) {
  Create();
  // The names hold control characters, nothing but blanks, markup, a byte that is not UTF-8, a
  // mark that turns the writing direction, and characters that show as nothing. The first needs
  // its length given, or it would end at the zero byte.
  for (const std::string& name : {std::string("a\0b", 3), std::string("a\nb"), std::string(" "), std::string("<b>a"), std::string("\xff"),
                                  std::string("\u202ebA"), std::string("A\u200b"), std::string("\u3164"), std::string("\u2003")})
    EXPECT_EQ(Refusal(Send(ProfilesRenameRequest{name})), "Name") << name;
  EXPECT_EQ(Refusal(Send(ProfilesRenameRequest{"あお i"})), "");
  EXPECT_EQ(Refusal(Send(ProfilesTwitterRequest{1, std::string(1000, 'a')})), "BadCall");
  // Names the comment field a second time in the body. That is refused as a bad call, rather than
  // letting one of the two values win.
  const auto doubled = [](Engine::HttpRequest& request) {
    std::ranges::copy(Engine::AsBytes("&comment=b"), std::back_inserter(request.Body));
  };
  EXPECT_EQ(Refusal(Send(ProfilesCommentRequest{"a"}, doubled)), "BadCall");
}

TEST_F(GameServerTest, RefusesWhoeverCannotProveHimself) {
  Create();
  // Makes a change that overwrites a header the request already has; a name that isn't there
  // changes nothing.
  const auto with = [](std::string_view name, std::string value) {
    return [=](Engine::HttpRequest& request) {
      for (auto& [each, old] : request.Headers)
        if (each == name) old = value;
    };
  };
  const SecureSessionPad first = *own;
  // After the second Create the calls are signed with the second player's key, so this number
  // belongs to somebody but doesn't fit the signature.
  const std::string firstAccount = account;
  Create();
  // The reason is the word that Refusal finds, the code is what the error itself bears. The code
  // stays empty except where the number is unknown or the clock is wrong.
  const struct {
    const char* what;
    std::string reason;
    std::function<void(Engine::HttpRequest&)> change;
    std::string_view code = "";
  } cases[] = {
      {"a forged signature", "Signature", with("ST", "AAAA")},
      {"another player's number", "Signature", with("AccountId", firstAccount)},
      {"a number that nobody has", "Account", with("AccountId", "99"), UnknownAccount},
      {"a call from long ago", "Time", with("TT", "1000"), WrongClock},
      {"another comment than the signed one", "Signature",
       [](Engine::HttpRequest& request) {
         const auto body = Engine::AsBytes("comment=changed");
         request.Body.assign(body.begin(), body.end());
       }},
  };
  for (const auto& each : cases) {
    const auto response = Send(ProfilesCommentRequest{.Comment = "hello"}, each.change);
    ASSERT_TRUE(response.Error) << each.what;
    EXPECT_EQ(Refusal(response), each.reason) << each.what;
    EXPECT_EQ(response.Error->Code, each.code) << each.what;
  }
  // None of the refused calls may have written its comment on the way.
  EXPECT_EQ(Table<UserProfile>(Send(SyncsAllRequest{}))[0].Comment, "");
}

TEST_F(GameServerTest, SendsTheTablesThatTheDeviceDoesNotHold) {
  RankParam rank;
  rank.Rank = 1;
  server->Masters().Give(std::vector{rank});
  const auto masters = [this] {
    std::vector<std::string> names;
    for (const SyncableData& table : Send(SyncsMasterRequest{}).Masters) names.push_back(table.Name);
    return names;
  };
  EXPECT_EQ(masters().size(), 101u);
  // The fixture's versions go along with the calls that follow, so the next one finds that the
  // device holds everything.
  for (const SyncableData& table : Send(SyncsMasterRequest{}).Masters) versions += table.Name + "=" + table.Version + ",";
  EXPECT_TRUE(masters().empty());
  // One changed value gives its table another version. Only that table, named "rp", is sent again,
  // and the other hundred are not.
  rank.Rank = 2;
  server->Masters().Give(std::vector{rank});
  EXPECT_EQ(masters(), std::vector<std::string>{"rp"});
}

TEST_F(GameServerTest, AsksGamesToBeUpdatedThatWouldMisreadIt) {
  // The oldest version allowed lies above 1.0.9 and not above 1.10.0. A number with only two parts
  // is understood too, and the game's present version must pass.
  for (const auto& [version, isTooOld] : {std::pair("1.0.9", true), {"0.11", true}, {"1.10.0", false}, {GameVersion.data(), false}}) {
    const auto answer = Send(SyncsMasterRequest{}, [&](Engine::HttpRequest& call) { call.Headers.emplace_back("ClientVersion", version); });
    EXPECT_EQ(answer.Meta->ForceUpdate, isTooOld ? "Refusals/Outdated" : "") << version;
    // Tables and the demand to update exclude each other: a game that is too old gets no tables it
    // might misread.
    EXPECT_EQ(answer.Masters.empty(), isTooOld) << version;
  }
}

TEST_F(GameServerTest, GivesABonusEachDayThatTheBoxHoldsUntilItIsTaken) {
  server->Masters().Give(std::vector{LoginSheet{.Id = 1}});
  server->Masters().Give(std::vector{LoginStamp{1, 1, NumberOf(PresentType::Wallet), NumberOf(WalletType::Gold), 5000}});
  Create();
  // The day on which the account is made doesn't count as a new one, so there is no bonus yet.
  EXPECT_FALSE(Send(TownInitRequest{}).Payload.NewDay);
  EXPECT_TRUE(Send(UsersDawnRequest{}).Payload.LoginBonusSheets.empty());
  Engine::WallClock::Advance(Engine::Seconds(24 * 3600));
  // Asking for the town only reports the new day. The dawn call uses it up and gives the bonus,
  // after which the town reports none.
  EXPECT_TRUE(Send(TownInitRequest{}).Payload.NewDay);
  const auto sheets = Send(UsersDawnRequest{}).Payload.LoginBonusSheets;
  ASSERT_EQ(sheets.size(), 1u);
  EXPECT_EQ(sheets[0].Day, 1);
  EXPECT_FALSE(Send(TownInitRequest{}).Payload.NewDay);

  const auto box = Send(PresentsAcceptableRequest{.Page = 1, .PresentFilter = 1}).Payload;
  ASSERT_EQ(box.Presents.size(), 1u);
  // A number that is not in the box, here 77, is passed over and doesn't spoil the call: of two
  // presents asked for, one is accepted.
  const auto accepted = Send(PresentsAcceptRequest{.PresentIds = {box.Presents[0].Id, 77}});
  EXPECT_EQ(accepted.Payload.AcceptedCount, 1);
  const auto wallets = Table<UserWallet>(accepted);
  ASSERT_EQ(wallets.size(), 1u);
  EXPECT_EQ(wallets[0].Amount, 5000u);
  EXPECT_EQ(Send(PresentsAcceptRequest{.PresentIds = {box.Presents[0].Id}}).Payload.AcceptedCount, 0) << "once is enough";
}

TEST_F(GameServerTest, PaysAMissionOnceAndOpensTheNext) {
  Mission greet, again;
  greet.Id = 1;
  greet.MissionType = 5;
  greet.GoalAmount = 1;
  greet.PresentType = 5;
  greet.Amount = 10;
  // The second mission is the first one but for its number and its predecessor, so it stays out of
  // the list until mission 1 has been paid.
  again = greet;
  again.Id = 2;
  again.FromMissionId = 1;
  server->Masters().Give(std::vector{greet, again});
  Create();
  EXPECT_FALSE(Send(MissionsListRequest{}).Payload.Missions.at(0).Acceptable);
  // Writing a comment is the deed this mission counts. Its goal is 1, so a single comment makes it
  // acceptable.
  Send(ProfilesCommentRequest{.Comment = "hello"});
  const auto missions = Send(MissionsListRequest{}).Payload.Missions;
  ASSERT_EQ(missions.size(), 1u);
  EXPECT_TRUE(missions[0].Acceptable);
  const MissionsAcceptRewardsRequest accept{.UserMissionIds = {missions[0].UserMissionId}};
  Send(accept);
  // The second call finds the reward already taken and must add nothing to the box.
  Send(accept);
  const auto box = Send(PresentsAcceptableRequest{.Page = 1, .PresentFilter = 1}).Payload.Presents;
  ASSERT_EQ(box.size(), 1u) << "once is enough";
  EXPECT_EQ(box[0].Amount, 10u);
  EXPECT_EQ(box[0].ReasonId, 1u);
  EXPECT_EQ(Send(MissionsListRequest{}).Payload.Missions.at(0).MissionId, 2u);
}

TEST_F(GameServerTest, GivesEveryPieceOfAReward) {
  HeroEvolution stage;
  stage.Id = 70;
  stage.HeroId = 3;
  server->Masters().Give(std::vector{stage});
  Create();
  // A generator without a seed gives the same numbers on each run.
  std::mt19937_64 luck;
  Call call(server->Records(), server->Masters(), 0, luck);
  call.Account = std::stoull(account);
  const std::size_t before = call.Load<UserHero>().size();
  // The reward names the stage, 70, and not the hero, 3. With an amount of 2 it must add two rows.
  EXPECT_TRUE(Pay(call, {static_cast<std::uint8_t>(PresentType::Hero), stage.Id, 2}));
  EXPECT_EQ(call.Load<UserHero>().size(), before + 2);
}

TEST_F(GameServerTest, AHeroWhoHasComeAlreadyLiesInTheBoxAsHisMemories) {
  HeroEvolution stage;
  stage.Id = 70;
  stage.HeroId = 7;
  HeroToAwakeningItem memories;
  memories.HeroId = 7;
  memories.ItemId = 407;
  memories.Amount = 2;
  server->Masters().Give(std::vector{stage});
  server->Masters().Give(std::vector{memories});
  Create();
  const Reward hero{NumberOf(PresentType::Hero), stage.Id, 1};
  server->AsPlayer(std::stoull(account), [&](Call& call) { PutIntoBox(call, hero, PresentReason::Mission); });
  const auto present = [this] { return Send(PresentsAcceptableRequest{.Page = 1, .PresentFilter = 1}).Payload.Presents.at(0); };
  // What a present is gets decided when the box is read. The same entry shows stage 70 while the
  // hero is missing, and item 407 once he has been paid out directly.
  EXPECT_EQ(present().PresentId, stage.Id);
  server->AsPlayer(std::stoull(account), [&](Call& call) { Pay(call, hero); });
  EXPECT_EQ(present().PresentId, memories.ItemId);
  const auto accepted = Send(PresentsAcceptRequest{.PresentIds = {present().Id}}).Payload.Presents.at(0);
  EXPECT_EQ(accepted.TypeName, "Item");
  // The one hero became the two memories that the table sets for hero 7.
  EXPECT_EQ(accepted.Count, 2u);
}

TEST_F(GameServerTest, HostsContentAndNothingElse) {
  Engine::WriteFile(Engine::Folders::Cache() / "webassets" / "banner.png", "picture");
  Engine::WriteFile(Engine::Folders::Cache() / "secret", "secret");
  // Goes to the server directly, without the signed headers of a player's call.
  const auto get = [this](const std::string& path) { return server->Answer({.Method = "GET", .Url = "http://127.0.0.1" + path}).Status; };
  EXPECT_EQ(get("/webassets/banner.png?x=1"), 200);
  // One path hides the step upwards in escapes, which decode to two dots. The folder itself is no
  // content either.
  for (const char* path :
       {"/webassets/../secret", "/webassets/%2e%2e/secret", "/secret", "/players.sqlite", "/", "/webassets/none", "/webassets"})
    EXPECT_EQ(get(path), 404) << path;
  // For such a name the file system reports an error instead of a missing file, and that too must
  // end as 404.
  EXPECT_EQ(get("/webassets/" + std::string(300, 'x')), 404) << "longer than a file's name can be";
}

}  // namespace
}  // namespace Radez::QV::Server
