// Rooms over a real broker.
#include <arpa/inet.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "engine/device/App.h"
#include "engine/net/RoomPlaces.h"
#include "engine/net/RoomWire.h"
#include "engine/net/broker/RoomSubjects.h"
#include "protocol/api/Rooms.h"
#include "server/SharedServer.h"
#include "tests/server/Gathering.h"
#include "tests/server/ServerTest.h"
#include "tests/support/Trace.h"

namespace Radez::QV::Server {
namespace {

using namespace Engine;

class Witness : public Component, public RoomListener {
public:
  void OnConnectFailed(RoomFailure failure) override { Note("cannot connect:", failure); }
  void OnConnectionFailed(RoomFailure failure) override { Note("lost:", failure); }
  void OnJoinRoomFailed(RoomFailure failure) override { Note("refused:", failure); }
  void OnLeftRoom() override { Heard.Add("left"); }
  void OnDisconnected() override { Heard.Add("disconnected"); }
  void OnMemberPropertiesChanged(const RoomMemberPtr&, const PropertyTable& changed) override {
    for (const auto& [key, value] : changed) Keys.push_back(key);
  }
  Trace Heard;
  std::vector<std::string> Keys;

private:
  void Note(const std::string& what, RoomFailure failure) {
    Heard.Add(what + std::string(EnumNamesOf(failure)[static_cast<int>(failure)].Name));
  }
};
REGISTER(Witness)

Ref<Witness> WitnessOf(RoomService& client) {
  const Ref<Witness> witness = NewObject("witness")->AddComponent<Witness>();
  client.Listen(witness);
  return witness;
}

// Speaks the broker's protocol by hand, until the broker has dealt with it or hung up.
void SayRaw(const BrokerLogin& login, const std::string& orders) {
  const auto port = static_cast<std::uint16_t>(std::stoi(login.Address.substr(login.Address.rfind(':') + 1)));
  const sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
  const int line = socket(AF_INET, SOCK_STREAM, 0);
  ASSERT_EQ(connect(line, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
  const std::string said = R"(CONNECT {"headers":true,"verbose":false,"jwt":")" + login.Token + "\"}\r\n" + orders + "PING\r\n";
  send(line, said.data(), said.size(), MSG_NOSIGNAL);
  std::string heard;
  for (char letter; !heard.ends_with("PONG") && read(line, &letter, 1) == 1;) heard += letter;
  close(line);
}

class BrokerTest : public ServerTest {
protected:
  void Start(RoomBroker::Settings wanted = {}) {
    wanted.Folder = Folders::Data() / "broker";
    if (wanted.Port == 0) std::filesystem::remove_all(wanted.Folder);  // else it goes on with the rooms that are there
    broker.emplace(wanted);
  }
  // The accounts 1 and 2 in the room "r".
  void Meet(const BrokerLinkSettings& link = {}) {
    host = &players.Add(*broker, 1, link);
    guest = &players.Add(*broker, 2, link);
    ASSERT_TRUE(players.Settle());
    host->CreateRoom("r", {.Properties = {{"C2", std::int64_t(501)}}, .LobbyProperties = {"C2"}}, "PvE");
    ASSERT_TRUE(players.Until([&] { return host->InRoom(); }));
    guest->JoinRoom("r");
    ASSERT_TRUE(players.Until([&] { return guest->InRoom() && host->Members().size() == 2; }));
  }
  // Both write so many keys, one a frame; both must hear all, once, and in the same order.
  void Converse(std::size_t count, Seconds frame) {
    const Ref<Witness> atHost = WitnessOf(*host), atGuest = WitnessOf(*guest);
    std::size_t said = 0;
    ASSERT_TRUE(players.Until(
        [&] {
          if (++said <= count)
            for (RoomService* client : {host, guest})
              client->SetLocal({{client->LocalMember()->AccountId() + std::to_string(1000 + said), true}});
          return std::min(atHost->Keys.size(), atGuest->Keys.size()) >= 2 * count;
        },
        frame));
    EXPECT_EQ(atHost->Keys.size(), 2 * count);
    EXPECT_EQ(atHost->Keys, atGuest->Keys);
    std::erase_if(atGuest->Keys, [](const std::string& key) { return key[0] != '1'; });
    EXPECT_TRUE(std::ranges::is_sorted(atGuest->Keys));
  }

  std::optional<RoomBroker> broker;
  Gathering players;
  RoomService *host = nullptr, *guest = nullptr;
};

TEST_F(BrokerTest, PlayersFindEachOtherAndAgreeOnOneOrder) {
  Start();
  ASSERT_NO_FATAL_FAILURE(Meet());
  Converse(300, 0s);

  RoomService& third = players.Add(*broker, 3);
  const Ref<Witness> witness = WitnessOf(third);
  ASSERT_TRUE(players.Settle());
  third.JoinLobby("PvE");
  ASSERT_TRUE(players.Until([&] { return third.InLobby(); }));
  ASSERT_EQ(third.Rooms().size(), 1u) << "the list is complete at once";
  EXPECT_EQ(third.Rooms()[0].MemberCount, 2);
  third.JoinRoom("no.such room*");
  ASSERT_TRUE(players.Settle());
  EXPECT_EQ(witness->Heard.Take(), "refused:Missing");
  third.JoinRandomRoom(4, "PvE", "C2 = 501");
  ASSERT_TRUE(players.Settle());
  EXPECT_EQ(third.RoomProperties(), host->RoomProperties());

  third.LeaveRoom();
  ASSERT_TRUE(players.Settle());
  third.JoinLobby("PvE");
  host->Disconnect();
  EXPECT_TRUE(
      players.Until([&] { return guest->LocalMember()->IsMaster() && third.Rooms().size() == 1 && third.Rooms()[0].MemberCount == 1; }));
  guest->Disconnect();
  EXPECT_TRUE(players.Until([&] { return third.InLobby() && third.Rooms().empty(); }));
}

TEST_F(BrokerTest, WhoComesInIsToldWhatTheRoomIsAndNotWhatHasHappened) {
  Start();
  ASSERT_NO_FATAL_FAILURE(Meet());
  Converse(100, 0s);
  for (int count = 0; count < 1000; ++count) host->Call(7, "Strike", RpcTarget::Others, {std::string(100, 'x')});
  host->SetRoom({{"C2", std::int64_t(502)}, {"long", std::string(1'000, 'x')}});
  host->SetLocal({{"un", std::string("Aoi")}});
  host->SetMaster(host->Members()[1]);
  ASSERT_TRUE(players.Until([&] { return guest->LocalMember()->IsMaster(); }));

  const std::string room = Hex(AsBytes("1/r"));
  BrokerConnection reader(broker->Admit(9, room), {});
  const auto log = reader.Subscribe(RoomSubjects::Inbox("log", "9"));
  reader.Publish(RoomSubjects::Read(room, "log", "9"));
  std::size_t size = 0;
  for (auto message = log->Next(30s); message; message = log->Next(300ms)) size += message->Body.size();
  EXPECT_GT(size, 0u);
  EXPECT_LT(size, 10'000u);

  RoomService& third = players.Add(*broker, 3);
  ASSERT_TRUE(players.Settle());
  third.JoinRoom("r");
  ASSERT_TRUE(players.Until([&] { return third.InRoom() && host->Members().size() == 3 && guest->Members().size() == 3; }));
  EXPECT_TRUE(third.Members()[1]->IsMaster() && !third.Members()[0]->IsMaster());
  EXPECT_EQ(third.Members()[0]->Properties(), guest->Members()[0]->Properties());
  EXPECT_EQ(third.RoomProperties(), (PropertyTable{{"C2", std::int64_t(502)}}));
  third.Call(7, "Strike", RpcTarget::Others, {});
  host->LeaveRoom();
  ASSERT_TRUE(players.Until([&] { return third.Members().size() == 2 && guest->Members().size() == 2; }));
}

TEST_F(BrokerTest, ARoomThatStandsLongerThanItsLogIsStillFoundAsItIs) {
  Start({.LogLifetime = 2s});
  ASSERT_NO_FATAL_FAILURE(Meet());
  const Stopwatch sinceThen;
  ASSERT_TRUE(players.Until([&] { return sinceThen.Elapsed() > 5s; }));
  RoomService& third = players.Add(*broker, 3);
  ASSERT_TRUE(players.Settle());
  third.JoinRoom("r");
  ASSERT_TRUE(players.Until([&] { return third.InRoom() && third.Members().size() == 3 && host->Members().size() == 3; }));
  EXPECT_EQ(third.RoomProperties(), host->RoomProperties());
}

TEST_F(BrokerTest, WhoseRoomHasGoneMeanwhileIsToldAtOnce) {
  Start();
  ASSERT_NO_FATAL_FAILURE(Meet());
  const int port = std::stoi(broker->Admit(1).Address.substr(std::string("nats://127.0.0.1:").size()));
  broker.reset();
  std::filesystem::remove_all(Folders::Data() / "broker");
  Start({.Port = port});
  const Stopwatch sinceThen;
  ASSERT_TRUE(players.Until([&] { return !host->InRoom() && !guest->InRoom(); }));
  EXPECT_LT(sinceThen.Elapsed(), 15s);
}

// Others play on while he mends his line, and the server may write a record with him in it.
TEST_F(BrokerTest, WhoseLineBreaksBeforeHeHearsBackIsWhereTheOthersSeeHim) {
  for (const int wordsMeanwhile : {0, 100}) {
    SCOPED_TRACE(wordsMeanwhile);
    Start();
    const BrokerLinkSettings slow{.Delay = 200ms};  // nobody hears himself in the frame in which he speaks
    ASSERT_NO_FATAL_FAILURE(Meet(slow));
    const Ref<Witness> atGuest = WitnessOf(*guest);
    const auto playOn = [&](Seconds time) {
      for (const Stopwatch past; past.Elapsed() < time; std::this_thread::sleep_for(5ms)) host->Dispatch();
    };
    const auto breakLineOf = [&](std::uint64_t account, std::size_t membersThen) {
      for (int count = 0; host->Members().size() != membersThen && count < 100; ++count) playOn(50ms);
      ASSERT_EQ(host->Members().size(), membersThen);
      for (int count = 0; count < wordsMeanwhile; ++count) host->SetLocal({{"said", std::string(200, 'x')}});
      broker->Dismiss(account);
      playOn(1s);
    };
    playOn(100ms);  // what is said next goes out at once
    guest->LeaveRoom();
    for (int frame = 0; frame < 2; ++frame) guest->Dispatch();
    ASSERT_NO_FATAL_FAILURE(breakLineOf(2, 1));
    ASSERT_TRUE(players.Settle());
    EXPECT_EQ(atGuest->Heard.Take(), "left");

    host->SetRoom({{"last", true}});
    RoomService& third = players.Add(*broker, 3, slow);
    ASSERT_TRUE(players.Settle());
    third.JoinRoom("r");
    ASSERT_TRUE(players.Until([&] { return third.RoomProperties().contains("last"); }));
    third.Dispatch();
    ASSERT_NO_FATAL_FAILURE(breakLineOf(3, 2));
    ASSERT_FALSE(third.InRoom());
    ASSERT_TRUE(players.Until([&] { return third.InRoom(); }));
    EXPECT_EQ(third.LocalMember()->Id(), host->Members().back()->Id());
    EXPECT_EQ(third.Members().size(), 2u);
    players.Clients.clear();
  }
}

TEST_F(BrokerTest, TheLoginOfTheGameServerIsGoodForOneRoomAndOnesOwnName) {
  Start();
  settings.Broker = &*broker;
  server.emplace(settings);
  while (account.empty() || account == "1" || account == "2" || account == "3") Create();
  ASSERT_NO_FATAL_FAILURE(Meet());
  const std::string room = Hex(AsBytes("1/r")), hosts = RoomSubjects::Log(room, "1"), own = RoomSubjects::Log(room, account);
  const RoomsLogin login = Opened(Send(RoomsLoginRequest{room}));
  EXPECT_EQ(AsText(last.Body).find(login.Token), std::string::npos);

  BrokerConnection cheat({login.Address, login.Token}, {});
  const auto log = cheat.Subscribe(RoomSubjects::Inbox("log", account));
  cheat.Publish(RoomSubjects::Read(room, "log", account));
  const auto hear = [&] {
    for (;;)
      if (const auto message = log->Next(30s).value(); RoomSubjects::Words(message.Subject).back() != RoomDoorkeeper) return message;
  };
  const Bytes leaving = WriteRoomMessage(RoomEvent{.What = RoomEvent::Kind::Left, .Token = AdmitRoomEvents(hear().Body, "").at(0).Token});
  for (const std::string& foreign : {hosts, RoomSubjects::Say(hosts), own}) cheat.Publish(foreign, leaving);
  for (const std::string order : {"$JS.API.STREAM.DELETE.room-", "$JS.API.STREAM.PURGE.room-"}) cheat.Publish(order + room);
  cheat.Publish(RoomSubjects::Log(room, RoomDoorkeeper), WriteRoomMessage(RoomEvent{.What = RoomEvent::Kind::Banned, .Method = "1"}));
  // He has been let in, but has no seat.
  cheat.Publish(RoomSubjects::Say(own), leaving, hosts);  // a receipt would land there
  cheat.Publish(RoomSubjects::Say(own), AsBytes("no event"));
  cheat.Flush(30s);

  RoomService& third = players.Add(*broker, 3);
  ASSERT_TRUE(players.Settle());
  third.JoinRoom("r");
  ASSERT_TRUE(players.Until([&] { return !third.IsBusy() && guest->Members().size() == 3; }));
  EXPECT_EQ(third.Members().size(), 3u);
  Trace senders;
  for (int count = 0; count < 2; ++count) senders.Add(RoomSubjects::Words(hear().Subject).back());
  EXPECT_EQ(senders.Take(), "2 3");
  EXPECT_EQ(ReadText(Folders::Data() / "broker/broker.log").find(login.Token.substr(login.Token.rfind('.'))), std::string::npos);

  // Who is in the lobby, or in another room, hears nothing of this one; and its door closes.
  for (const std::string& elsewhere : {std::string(), Hex(AsBytes("1/s"))}) {
    BrokerConnection stranger(broker->Admit(8, elsewhere), {});
    const auto heard = stranger.Subscribe(RoomSubjects::Inbox("*", "8")), live = stranger.Subscribe(RoomSubjects::Live(room, "*"));
    stranger.Publish(RoomSubjects::Read(room, "log", "8"));
    stranger.Flush(30s);
    EXPECT_FALSE(heard->Next(1500ms) || live->Next());
  }
  // A name that would be a pattern, or more than a name, opens none; nor does it close the others.
  for (const std::string pattern : {"*", "a.b", "a\",\"log.>"}) EXPECT_EQ(Opened(Send(RoomsLoginRequest{pattern})).Token, "");
  EXPECT_NE(broker->Admit(8, Hex(AsBytes("1/t"))).Token, "");

  host->SetOpen(false);
  std::uint64_t late = 100;
  ASSERT_TRUE(players.Until([&] { return broker->Admit(++late, room).Token.empty(); }));
  EXPECT_FALSE(broker->Admit(2, room).Token.empty()) << "he has been inside, and may come back";
}

TEST_F(BrokerTest, ALoginEndsWithTheKeyOfItsDevice) {
  Start();
  settings.Broker = &*broker;
  server.emplace(settings);
  Create();
  const RoomsLogin login = Opened(Send(RoomsLoginRequest{}));
  const auto letsIn = [&] {
    try {
      BrokerConnection({login.Address, login.Token}, {}).Flush(30s);
      return true;
    } catch (const BrokerError&) { return false; }
  };
  EXPECT_TRUE(letsIn());
  const std::string code = Table<UserTransfer>(Send(TransfersCreateRequest{}))[0].Code;
  Send(TransfersUpdateRequest{std::stoull(account), code});
  EXPECT_TRUE(players.Until([&] { return !letsIn(); })) << "the old device still speaks for him";
}

TEST_F(BrokerTest, WhatAHostilePlayerSendsCostsNobodyHisLine) {
  const std::string room = Hex(AsBytes("1/r"));
  const auto withStatus = [](const std::string& subject) { return "HPUB " + subject + " 16 16\r\nNATS/1.0 503\r\n\r\n\r\n"; };
  const std::pair<const char*, std::function<void()>> attacks[] = {
      {"a status of the broker's among the signs of life",
       [&] { SayRaw(broker->Admit(9, room), withStatus(RoomSubjects::Say(RoomSubjects::Live(room, "9")))); }},
      {"the same in the log", [&] { SayRaw(broker->Admit(9, room), withStatus(RoomSubjects::Say(RoomSubjects::Log(room, "9")))); }},
      {"a wish for a room whose name has no end",
       [&] {
         const std::string name(5000, 'a');
         SayRaw(broker->Admit(9), "PUB " + RoomSubjects::Read("cards", "a", "9") + " 5000\r\n" + name + "\r\n");
         EXPECT_EQ(broker->Admit(9, name.substr(0, 256)).Token, "");
       }},
      {"wishes for a log from behind the last place that there can be",
       [&] {
         std::string wishes;
         for (int count = 0; count < 30; ++count)
           wishes += "PUB " + RoomSubjects::Read(room, std::to_string(count), "9") + " 20\r\n18446744073709551615\r\n";
         SayRaw(broker->Admit(9, room), wishes);
       }},
      {"thousands of signs of life beside long messages, more than go into one",
       [&] {
         const std::string live = "PUB " + RoomSubjects::Say(RoomSubjects::Live(room, "2")) + ' ';
         const std::string longOne = live + "31744\r\n" + std::string(31'744, 'x') + "\r\n";
         std::string signs;
         for (int count = 0; count < 900; ++count) signs += live + "0\r\n\r\n";
         SayRaw(broker->Admit(2, room), longOne + signs + longOne + signs + longOne + signs);
       }},
      {"a property that makes the master's card too long",
       [&] {
         host->SetRoom({{"C2", Bytes(LongestRoomMessage - 22)}});
       }},
  };
  for (const auto& [name, attack] : attacks) {
    SCOPED_TRACE(name);
    Start();
    ASSERT_NO_FATAL_FAILURE(Meet());
    const int process = broker->ProcessId();
    attack();
    RoomService& third = players.Add(*broker, 3);
    ASSERT_TRUE(players.Settle());
    third.JoinRoom("r");
    ASSERT_TRUE(players.Settle());
    third.SetLocal({{"last", true}});
    ASSERT_TRUE(players.Until([&] { return !third.InRoom() || !host->InRoom() || host->Members().back()->Get<bool>("last"); }));
    EXPECT_EQ(host->Members().size(), 3u);
    EXPECT_EQ(broker->ProcessId(), process);
    players.Clients.clear();
  }
}

TEST_F(BrokerTest, WhoFloodsHisRoomIsPutOutAndTheOthersPlayOn) {
  Start();
  ASSERT_NO_FATAL_FAILURE(Meet());
  const std::string room = Hex(AsBytes("1/r"));
  players.Add(*broker, 9).JoinRoom("r");
  ASSERT_TRUE(players.Settle());
  players.Clients.back().JoinRoom("r");
  ASSERT_TRUE(players.Until([&] { return host->Members().size() == 3; }));
  // None of his lines says too much, but all together do.
  std::list<BrokerConnection> flood;
  for (int count = 0; count < 8; ++count) flood.emplace_back(broker->Admit(9, room), BrokerConnection::Trust{});
  const Bytes event = WriteRoomMessage(RoomEvent{.What = RoomEvent::Kind::Here});
  const std::jthread flooding([&](const std::stop_token& stop) {
    try {
      for (; !stop.stop_requested(); std::this_thread::sleep_for(10ms))
        for (BrokerConnection& line : flood)
          for (int count = 0; count < 10; ++count) line.Publish(RoomSubjects::Say(RoomSubjects::Log(room, "9")), event);
    } catch (const BrokerError&) {}
  });
  const auto isOut = [&] { return std::ranges::all_of(flood, [](const BrokerConnection& line) { return line.IsBroken(); }); };
  ASSERT_TRUE(players.Until([&] { return isOut() && host->Members().size() == 2 && guest->Members().size() == 2; }));
  EXPECT_TRUE(broker->Admit(9, room).Token.empty());
  Converse(100, 0s);
}

// As fast as he can, and without a seat.
TEST_F(BrokerTest, WhoFloodsTheServerIsPutOutToo) {
  Start();
  ASSERT_NO_FATAL_FAILURE(Meet());
  const std::string room = Hex(AsBytes("1/r"));
  std::atomic<int> out = 0;
  std::list<BrokerConnection> flood;
  for (int count = 0; count < 4; ++count) flood.emplace_back(broker->Admit(9, room), BrokerConnection::Trust{});
  std::list<std::jthread> lines;
  for (BrokerConnection& line : flood)
    lines.emplace_back([&](const std::stop_token& stop) {
      try {
        while (!stop.stop_requested()) line.Publish(RoomSubjects::Say(RoomSubjects::Live(room, "9")), Bytes(LongestRoomMessage));
      } catch (const BrokerError&) { ++out; }
    });
  ASSERT_TRUE(players.Until([&] { return out == 4; }));
  Converse(100, 0s);
}

TEST_F(BrokerTest, NobodyIsSentALogAsOftenAsHeLikes) {
  Start();
  ASSERT_NO_FATAL_FAILURE(Meet());
  BrokerConnection cheat(broker->Admit(9, Hex(AsBytes("1/r"))), {});
  const auto inboxes = cheat.Subscribe(RoomSubjects::Inbox("*", "9"));
  for (int count = 0; count < 500; ++count) cheat.Publish(RoomSubjects::Read(Hex(AsBytes("1/r")), std::to_string(count), "9"));
  cheat.Flush(30s);
  RoomService& third = players.Add(*broker, 3);
  ASSERT_TRUE(players.Settle());
  third.JoinRoom("r");
  ASSERT_TRUE(players.Until([&] { return third.InRoom(); })) << "he has waited behind them";
  int logs = 0;
  while (const auto message = inboxes->Next(300ms)) logs += message->Number == 1;
  EXPECT_LT(logs, 100);
}

TEST_F(BrokerTest, HundredsOfRoomsAreOpenAtOnceAndThereIsALogForEach) {
  Start();
  const auto space = static_cast<std::int64_t>(std::filesystem::space(Folders::Data()).available) / Limits::PartOfTheDisk;
  const std::size_t rooms = std::min(Limits::Rooms, static_cast<std::size_t>(space / Limits::LeastForARoom));
  for (std::uint64_t count = 1; count < rooms; ++count) broker->Admit(100 + count, std::to_string(count));
  ASSERT_NO_FATAL_FAILURE(Meet());
  EXPECT_EQ(broker->Admit(3, "another").Token, "");
}

TEST_F(BrokerTest, TheLobbyShowsRoomsAsTheyAreWhateverIsSaidOfThem) {
  Start();
  ASSERT_NO_FATAL_FAILURE(Meet());
  RoomService& third = players.Add(*broker, 3);
  ASSERT_TRUE(players.Settle());
  third.JoinLobby("PvE");
  ASSERT_TRUE(players.Until([&] { return third.Rooms().size() == 1 && third.Rooms()[0].MemberCount == 2; }));

  // One who was let in closes the door, one who is a guest does so too, and one tells of a room where nobody is.
  const std::string room = Hex(AsBytes("1/r")), nowhere = Hex(AsBytes("1/n"));
  const RoomEvent closing{.What = RoomEvent::Kind::Flags, .Number = 2, .Options = {.IsOpen = false}};
  BrokerConnection stranger(broker->Admit(9, room), {}), visitor(broker->Admit(8, room), {}), liar(broker->Admit(7, nowhere), {});
  stranger.Publish(RoomSubjects::Say(RoomSubjects::Log(room, "9")), WriteRoomMessage(closing));
  visitor.Publish(RoomSubjects::Say(RoomSubjects::Log(room, "8")),
                  WriteRoomMessage(RoomEvent{.What = RoomEvent::Kind::Joined, .Number = 1}));
  visitor.Publish(RoomSubjects::Say(RoomSubjects::Log(room, "8")), WriteRoomMessage(closing));
  const Bytes card = WriteRoomMessage(RoomCard{.Name = "n", .Lobby = "1/PvE", .MemberCount = 3, .MaxMembers = 4});
  liar.Publish(RoomSubjects::Lobby(RoomSubjects::OpenCards, nowhere, RoomDoorkeeper), card);
  liar.Publish(RoomSubjects::Say(RoomSubjects::Log(nowhere, "7")), card);
  ASSERT_TRUE(players.Until([&] { return third.Rooms().size() == 1 && third.Rooms()[0].MemberCount == 3; }));
  EXPECT_TRUE(third.Rooms()[0].IsOpen);
  host->SetOpen(false);
  EXPECT_TRUE(players.Until([&] { return !third.Rooms()[0].IsOpen; }));
}

TEST_F(BrokerTest, NobodyHoldsMoreThanOneRoom) {
  Start();
  for (int count = 0; count < 50; ++count) EXPECT_NE(broker->Admit(9, std::to_string(count)).Token, "");
  int known = 0;
  for (int count = 0; count < 50; ++count) known += broker->Knows(std::to_string(count));
  EXPECT_EQ(known, 1);
}

TEST(RoomBook, ARoomStaysAsLongAsAMembersLineStands) {
  RoomBook book([](const std::string&, std::span<const std::byte>) {});
  ASSERT_TRUE(book.Admit("1", "r", {}));
  book.Announce(book.NextAnnouncement().value());
  book.HearLine("1", true);
  book.HearEvent("1", "r",
                 WriteRoomMessage(RoomEvent{.What = RoomEvent::Kind::Created, .Token = 1, .Number = 1, .Options = {.MaxMembers = 4}}));
  auto now = RoomBook::Clock::now();
  const auto isThereAfter = [&](Seconds time) {
    book.LookRound(now += std::chrono::duration_cast<RoomBook::Clock::duration>(time));
    return book.Knows("r");
  };
  EXPECT_TRUE(isThereAfter(400s)) << "he has minimised his game to call his friends";
  book.HearLine("1", false);
  EXPECT_TRUE(isThereAfter(100s));
  EXPECT_FALSE(isThereAfter(100s));
}

TEST_F(BrokerTest, ARoomOutlastsItsLogins) {
  Start({.LoginLifetime = 8s});
  const BrokerLogin first = broker->Admit(3);
  ASSERT_NO_FATAL_FAILURE(Meet());
  Converse(600, 15ms);
  const Ref<Witness> witness = WitnessOf(players.Add("3", [&](const std::string&) { return first; }));
  ASSERT_TRUE(players.Settle());
  EXPECT_EQ(witness->Heard.Take(), "cannot connect:Refused disconnected");
}

TEST_F(BrokerTest, AMasterWhoseGameEndsIsGoneAndWhoIsQuietOrCutOffIsNot) {
  Start();
  ASSERT_NO_FATAL_FAILURE(Meet({.Delay = 50ms}));
  RoomService& third = players.Add(*broker, 3);
  ASSERT_TRUE(players.Settle());
  third.JoinRoom("r");
  ASSERT_TRUE(players.Settle());
  // The fourth's line is cut. When it closes at last, he may still find another.
  std::optional<BrokerConnection> cut(std::in_place, broker->Admit(4, Hex(AsBytes("1/r"))), BrokerConnection::Trust{});
  cut->Publish(RoomSubjects::Say(RoomSubjects::Log(Hex(AsBytes("1/r")), "4")),
               WriteRoomMessage(RoomEvent{.What = RoomEvent::Kind::Joined, .Number = 1}));
  const Stopwatch together;
  ASSERT_TRUE(players.Until([&] { return together.Elapsed() > 7s; }));
  cut.reset();
  ASSERT_TRUE(players.Until([&] { return together.Elapsed() > 9s; })) << "the server looks once a second who is there";
  players.Clients.pop_front();  // without a word
  const Stopwatch sinceHisEnd;
  ASSERT_TRUE(players.Until([&] { return guest->Members().size() == 3 && third.Members().size() == 3; }));
  EXPECT_LT(sinceHisEnd.Elapsed(), 20s) << "they wait for him as for one who may come back";
  EXPECT_TRUE(guest->LocalMember()->IsMaster() && third.Master()->AccountId() == "2");
  EXPECT_FALSE(RoomPlaces::IsResting(*third.Members()[0], third));
  EXPECT_EQ(third.Members().back()->AccountId(), "4");
}

TEST_F(BrokerTest, AMasterWhoPausesHandsOverTheLeadAndFindsHisPlaceAgain) {
  Start();
  ASSERT_NO_FATAL_FAILURE(Meet());
  host->SetLocal({{"said", true}});
  App::SetPaused(true);
  host->Dispatch();  // the frame in which he pauses goes on to its end
  const Stopwatch pause;
  while (!guest->LocalMember()->IsMaster() && pause.Elapsed() < 30s) {
    guest->Dispatch();
    std::this_thread::sleep_for(5ms);
  }
  EXPECT_LT(pause.Elapsed(), 12s) << "he still speaks, as in a long frame";
  EXPECT_TRUE(guest->Members()[0]->Get<bool>("said").has_value()) << "his last words are kept back";
  App::SetPaused(false);
  ASSERT_TRUE(players.Until([&] { return !RoomPlaces::IsResting(*guest->Members()[0], *guest) && !host->LocalMember()->IsMaster(); }));
  EXPECT_EQ(host->Members().size(), 2u);
}

TEST_F(BrokerTest, ABrokerThatHangsOrEndsIsStartedAgainUnderItsRooms) {
  Start();
  ASSERT_NO_FATAL_FAILURE(Meet());
  const Ref<Witness> witness = WitnessOf(*guest);
  for (const int signal : {SIGSTOP, SIGKILL}) {
    const auto process = static_cast<id_t>(broker->ProcessId());
    kill(broker->ProcessId(), signal);
    siginfo_t end;
    waitid(P_PID, process, &end, WSTOPPED | WEXITED | WNOWAIT);  // else what follows may still pass
    host->SetLocal({{"said", std::int32_t(signal)}});
    ASSERT_TRUE(
        players.Until([&] { return guest->Members()[0]->Get<std::int32_t>("said") == signal && !RoomPlaces::IsReconnecting(*guest); }));
    EXPECT_EQ(host->Members().size(), 2u);
  }
  // So it is when the server itself has ended.
  const int port = std::stoi(broker->Admit(1).Address.substr(std::string("nats://127.0.0.1:").size()));
  broker.reset();
  Start({.Port = port});
  EXPECT_TRUE(broker->AreTogether(1, 2));
  host->SetLocal({{"said", std::int32_t(0)}});
  ASSERT_TRUE(players.Until([&] { return guest->Members()[0]->Get<std::int32_t>("said") == 0 && !RoomPlaces::IsReconnecting(*host); }));
  EXPECT_EQ(witness->Heard.Take(), "");
}

TEST_F(BrokerTest, WithACertificateOnlyWhoKnowsItAndItsAddressGetsIn) {
  const Path certificate = Folders::Data() / "server.crt", key = Folders::Data() / "server.key";
  ChildProcess maker("/usr/bin/openssl",
                     {"req", "-x509", "-newkey", "ec", "-pkeyopt", "ec_paramgen_curve:P-256", "-nodes", "-subj", "/CN=server", "-addext",
                      "subjectAltName=IP:127.0.0.1", "-keyout", key, "-out", certificate},
                     "/dev/null");
  ASSERT_TRUE(players.Until([&] { return maker.ExitCode().has_value(); }));
  Start({.Where = {.Certificate = certificate, .Key = key}});
  ASSERT_NO_FATAL_FAILURE(Meet({.Authority = certificate}));

  BrokerLogin elsewhere = broker->Admit(4);
  elsewhere.Address.replace(elsewhere.Address.find("127.0.0.1"), 9, "localhost");
  const RoomService& unknowing = players.Add(*broker, 3);
  const RoomService& misled = players.Add("4", [&](const std::string&) { return elsewhere; }, {.Authority = certificate});
  ASSERT_TRUE(players.Settle());
  EXPECT_FALSE(unknowing.IsConnected());
  EXPECT_FALSE(misled.IsConnected());
}

TEST_F(BrokerTest, TheSharedServerTurnsDownWhatNoGameAsksFor) {
  WriteFile(Folders::Cache() / "webassets/a.png", "picture");
  const SharedServer shared({.Folder = Folders::Data() / "shared", .Content = Folders::Cache()});
  const auto statusOf = [&](HttpRequest request) {
    request.Url = shared.Url() + "/webassets/a.png";
    request.Headers.emplace_back("Connection", "close");  // else the server waits for it at its end
    int status = -1;
    Http::Send(request).Subscribe([&](const HttpResponse& answer) { status = answer.Status; });
    EXPECT_TRUE(players.Until([&] { return FrameLoop::Step(), status >= 0; }));
    return status;
  };
  EXPECT_EQ(statusOf({}), 200);
  EXPECT_GE(statusOf({.Headers = {{"Range", "bytes=0-,0-,0-"}}}), 400);
  EXPECT_EQ(statusOf({.Method = "PUT"}), 400);
  EXPECT_EQ(statusOf({.Method = "POST"}), 405) << "it would be read into memory whole";
}

}  // namespace
}  // namespace Radez::QV::Server
