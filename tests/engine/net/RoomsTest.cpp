/*
 * Drives several room clients in one process over a RoomHub and checks what each of them sees of
 * the same room. The game's own client is the service behind RoomService::Get(); an Ear on the
 * object with view 7 writes its callbacks and calls into the shared journal, which tests compare
 * as one line of words. Other clients come from AddPeer, while a bare Link lets a test append
 * events by hand. With a hub, what one client sends reaches the others when Deliver, Pass or a
 * frame runs, so calls written between two of these travel together. Taking the journal empties
 * it, so an expectation covers what came since the last one.
 */
#include <gtest/gtest.h>

#include "engine/audio/Audio.h"
#include "engine/audio/SoundDevice.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Transform.h"
#include "engine/net/RoomHub.h"
#include "engine/net/RoomLimits.h"
#include "engine/net/RoomMoments.h"
#include "engine/net/RoomPlaces.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/SoundSheets.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

Trace journal;

// Writes each event as a short word, so that a test can check content and order in one comparison:
// "+4" is a member who came, "-1/9" one who left with rank 9, "~1" one who fell silent and "^1"
// one who is back.
class Ear : public Component, public RoomListener, public RoomPlaceListener {
public:
  void OnCreated() override { RoomService::Get().Listen(this); }
  void OnConnected() override { journal.Add("connected"); }
  void OnDisconnected() override { journal.Add("disconnected"); }
  void OnConnectionFailed(RoomFailure failure) override { Note("lost", failure); }
  void OnJoinedLobby() override { journal.Add("lobby"); }
  // The length is read from the service at the time of the callback, so "list1" also shows that
  // the list was up to date before listeners were told.
  void OnRoomListChanged() override { journal.Add("list" + std::to_string(RoomService::Get().Rooms().size())); }
  void OnJoinRoomFailed(RoomFailure failure) override { Note("refused", failure); }
  void OnCreateRoomFailed(RoomFailure failure) override { Note("unmade", failure); }
  void OnRandomJoinFailed(RoomFailure failure) override { Note("unmatched", failure); }
  void OnJoinedRoom() override { journal.Add("joined"); }
  void OnLeftRoom() override { journal.Add("left"); }
  void OnMemberJoined(const RoomMemberPtr& member) override { journal.Add("+" + member->AccountId()); }
  // Reads a property of somebody who has just left, so his table must still be there during this
  // callback. Without a rank it writes 0, as in "-1/0".
  void OnMemberLeft(const RoomMemberPtr& member) override {
    journal.Add("-" + member->AccountId() + "/" + std::to_string(member->Get<std::int32_t>("rank").value_or(0)));
  }
  void OnMemberRests(const RoomMemberPtr& member) override { journal.Add("~" + member->AccountId()); }
  void OnMemberBack(const RoomMemberPtr& member) override { journal.Add("^" + member->AccountId()); }
  void OnMasterChanged(const RoomMemberPtr& member) override { journal.Add("master" + member->AccountId()); }
  // Writes its argument, then the room's "rs" as it stands when the call runs, then the sender.
  // "start42/42by1" therefore shows that a property written before the call was in place first; an
  // unset "rs" gives 0, as in "start1/0by1".
  void Start(std::int64_t seed, const RoomMember& sender) {
    const auto inRoom = RoomService::Get().GetRoom<std::int64_t>("rs");
    journal.Add("start" + std::to_string(seed) + "/" + std::to_string(inRoom.value_or(0)) + "by" + sender.AccountId());
    if (const auto sound = GetComponent<SoundSource>()) sound->Play();
  }

  // Marked as of the moment below, so it keeps no order with plain calls such as Start and is
  // dropped rather than kept when the line is broken.
  void Flash(std::int64_t number) { journal.Add("flash" + std::to_string(number)); }

private:
  // Uses the value of the failure as an index into its table of names, which holds as long as the
  // values count up from zero without gaps. The result is a word such as "refusedMissing".
  static void Note(const std::string& what, RoomFailure failure) {
    journal.Add(what + std::string(EnumNamesOf(failure)[static_cast<int>(failure)].Name));
  }
};
REGISTER(Ear)
REMOTE_CALLS(Ear, Start, Flash)
OF_THE_MOMENT("Flash")

class RoomsTest : public testing::Test {
protected:
  // The journal outlives a single test, so it is emptied before the new Ear can write to it. Id 7
  // is the number by which the tests' calls find this object.
  RoomsTest() {
    journal.Take();
    const Ref<SceneObject> object = NewObject("ear");
    object->AddComponent<Ear>();
    object->AddComponent<NetworkView>()->SetId(7);
  }
  RoomService& own = RoomService::Get();
};

// Who is in the room as this client sees it, the master with a star: "1* 2".
std::string Seats(const RoomService& client) {
  Trace seats;
  for (const RoomMemberPtr& member : client.Members()) seats.Add(member->AccountId() + (member->IsMaster() ? "*" : ""));
  return seats.Take();
}

// The room "r" of the accounts 1 to 3; the game's own client is 2.
class FullRoomTest : public RoomsTest {
protected:
  // The room must exist before anybody can join it, hence the delivery after CreateRoom. The own
  // client asks before the third, which gives the seats their order 1, 2, 3. The journal is
  // emptied last, so the tests do not see the words of these arrivals.
  FullRoomTest() {
    own.Connect(hub.Link("2"), "2", "1");
    host->CreateRoom("r");
    hub.Deliver();
    own.JoinRoom("r");
    third->JoinRoom("r");
    hub.Deliver();
    journal.Take();
  }
  // Declared before the peers because they are made from it: members are built in this order and
  // released in the reverse one. Both peers exist by the time the constructor's body runs.
  RoomHub hub;
  std::shared_ptr<RoomService> host = hub.AddPeer("1"), third = hub.AddPeer("3");
};

TEST_F(RoomsTest, AloneEverythingIsTrueWhenTheCallReturns) {
  // Set before going offline; the end of the test checks that this rank outlives leaving the room.
  own.SetLocal({{"rank", std::int32_t(3)}});
  own.Disconnect();
  own.SetOffline(true);
  own.JoinRoom("offlineroom");
  EXPECT_TRUE(own.InRoom() && own.IsReady() && own.LocalMember()->IsMaster());
  EXPECT_TRUE(own.OtherMembers().empty());
  own.SetRoom({{"rs", std::int64_t(5)}});
  // Four targets give three words: alone, the client is both everybody and the master, but there
  // are no others to call.
  for (const RpcTarget target : {RpcTarget::All, RpcTarget::Others, RpcTarget::Master, RpcTarget::AllInOrder})
    own.Call(7, "Start", target, {std::int64_t(5)});
  EXPECT_EQ(journal.Take(), "start5/5by0 start5/5by0 start5/5by0");
  // Three calls that must do nothing at all: an argument of 32 bits where Start takes 64, a view
  // that does not exist, and a method that was never registered.
  own.Call(7, "Start", RpcTarget::All, {std::int32_t(5)});
  own.Call(8, "Start", RpcTarget::All, {std::int64_t(5)});
  own.Call(7, "Unknown", RpcTarget::All, {});
  EXPECT_EQ(journal.Take(), "");
  // The state changed within JoinRoom, but listeners are told in the next frame. That is why
  // "joined" was not among the words above.
  FrameLoop::Step();
  EXPECT_EQ(journal.Take(), "joined");
  // Disconnecting offline ends the room and keeps the offline mode, so the next JoinRoom works
  // without a connection. SetOffline(false) is what brings the state to Disconnected.
  own.Disconnect();
  EXPECT_TRUE(own.IsOffline());
  EXPECT_FALSE(own.InRoom());
  EXPECT_EQ(own.LocalMember()->Get<std::int32_t>("rank"), 3) << "one's own table stays";
  own.JoinRoom("offlineroom");
  EXPECT_TRUE(own.InRoom());
  own.SetOffline(false);
  EXPECT_EQ(own.State(), RoomState::Disconnected);
}

TEST_F(RoomsTest, WhatOneSendsArrivesInItsOrder) {
  RoomHub hub;
  const auto master = hub.AddPeer("1");
  own.Connect(hub.Link("2"), "2", "1");
  hub.Deliver();
  // Set before there is a room, so it has to travel with the member when he takes his seat. The
  // "-1/9" further down shows that it reached the other client.
  master->SetLocal({{"rank", std::int32_t(9)}});
  master->CreateRoom("12345", {.MaxMembers = 2});
  hub.Deliver();
  own.JoinRoom("12345");
  EXPECT_EQ(own.State(), RoomState::JoiningRoom);
  hub.Deliver();
  ASSERT_TRUE(own.InRoom());
  EXPECT_EQ(own.Members()[0]->AccountId(), "1");
  EXPECT_EQ(master->Members().size(), 2u);
  journal.Take();

  // Property and call go out with no delivery between them. Were the call to overtake the
  // property, the word would read "start42/0by1".
  master->SetRoom({{"rs", std::int64_t(42)}});
  master->Call(7, "Start", RpcTarget::Others, {std::int64_t(42)});
  hub.Deliver();
  EXPECT_EQ(journal.Take(), "start42/42by1");

  const auto late = hub.AddPeer("3");
  late->JoinRoom("12345");
  hub.Deliver();
  EXPECT_FALSE(late->InRoom()) << "there were two places";
  EXPECT_EQ(own.Members().size(), 2u);

  // The leaving is told before the new master, so a listener who hears "master2" no longer counts
  // member 1.
  hub.Cut(master);
  hub.Deliver();
  EXPECT_EQ(journal.Take(), "-1/9 master2");
  EXPECT_TRUE(own.LocalMember()->IsMaster());
  own.LeaveRoom();
  hub.Deliver();
  EXPECT_EQ(own.State(), RoomState::Connected);
  // Asking for a room that is not there ends in a callback with the reason Missing and not in a
  // new room.
  own.JoinRoom("nowhere");
  hub.Deliver();
  EXPECT_EQ(journal.Take(), "left refusedMissing");
}

// Shows when an object made over the network knows whose it is. BornAs is filled in OnCreated,
// although the template names Wanderer before NetworkView, so number and owner must be set before
// any component is told of its creation.
class Wanderer : public Component, public RoomStreamer {
public:
  float Height = 0;
  std::string BornAs;
  void OnCreated() override {
    const Ref<NetworkView> view = GetComponent<NetworkView>();
    BornAs = std::to_string(view->Id()) + (view->IsMine() ? " mine" : " his");
  }
  // One line serves both directions: on the owner's side the height goes out, on a copy it is
  // overwritten with what came in.
  void OnRoomSerializeView(RoomStream& stream) override { stream.Pass(Height); }
  // Runs on each client, but calls Land only where the sender is local. Without that check each
  // client would call Land for all, and it would run once per client.
  void Leap(const RoomMember& sender) {
    Steps.Add("leap");
    if (sender.IsLocal()) GetComponent<NetworkView>()->Call("Land", RpcTarget::All);
  }
  void Land() { Steps.Add("land"); }
  // Each object has its own, because the original and its copy live in the same process and would
  // mix their words in the journal.
  Trace Steps;
};
REGISTER(Wanderer)
REMOTE_CALLS(Wanderer, Leap, Land)

TEST_F(RoomsTest, AnObjectIsMadeForAllAndTellsOfItself) {
  ContentFolder folder;
  folder.Write("templates/Hero.yaml", "name: Hero\ncomponents: [Wanderer, NetworkView]");
  // Counts by name, since views of other objects, such as the Ear's, may stand beside the Hero.
  const auto objects = [] { return std::ranges::count(NetworkView::All(), "Hero", [](const auto& view) { return view->Name(); }); };
  RoomHub hub;
  const auto host = hub.AddPeer("1");
  host->CreateRoom("r");
  hub.Deliver();
  own.Connect(hub.Link("2"), "2", "1");
  hub.Deliver();
  own.JoinRoom("r");
  hub.Deliver();

  // The maker gets his object at once; the others get theirs when their client reads the event,
  // here in the next frame.
  const Ref<SceneObject> made = host->Create("Hero", {1, 2, 3});
  ASSERT_TRUE(made);
  const int id = made->GetComponent<NetworkView>()->Id();
  FrameLoop::Step();
  // Original and copy share one id. Find gives the own client's copy, as the owner "1" and IsMine
  // being false confirm.
  const Ref<NetworkView> copy = NetworkView::Find(id);
  ASSERT_TRUE(copy);
  EXPECT_EQ(copy->Transform()->Position(), vec3(1, 2, 3));
  EXPECT_EQ(copy->Owner()->AccountId(), "1");
  EXPECT_FALSE(copy->IsMine());
  EXPECT_FALSE(own.CreateRoomObject("Hero", {})) << "the master's alone";

  EXPECT_EQ(made->GetComponent<Wanderer>()->BornAs, std::to_string(id) + " mine");
  EXPECT_EQ(copy->GetComponent<Wanderer>()->BornAs, std::to_string(id) + " his");

  made->GetComponent<Wanderer>()->Height = 2.5f;
  hub.Pass(0.5s);
  EXPECT_EQ(copy->GetComponent<Wanderer>()->Height, 2.5f);
  // On the host, Leap runs and calls Land while the call to Leap is still under way. The copy must
  // nevertheless get Leap first.
  made->GetComponent<NetworkView>()->Call("Leap", RpcTarget::All);
  hub.Deliver();
  EXPECT_EQ(copy->GetComponent<Wanderer>()->Steps.Take(), "leap land") << "what a call sets off arrives behind it";
  Destroy(made);

  // The own client asks twice for the same thing. The first time the owner is still in the room
  // and the copy stays; after the host is cut off, the own client is the master and the copy goes.
  own.Destroy(Ref<SceneObject>(copy->Host()));
  FrameLoop::Step();
  EXPECT_TRUE(copy) << "its owner is still here";
  hub.Cut(host);
  hub.Deliver();
  own.Destroy(Ref<SceneObject>(copy->Host()));
  FrameLoop::Step();
  EXPECT_EQ(objects(), 0);
}

TEST_F(FullRoomTest, WhatIsOfTheMomentComesInItsOrderAndNeverLate) {
  const auto say = [&](const char* method) { host->Call(7, method, RpcTarget::Others, {std::int64_t(1)}); };
  FrameLoop::Step(100ms);
  hub.SetDelay(100ms);
  say("Flash");
  say("Start");
  hub.Pass(0.5s);
  // Flash was said first and arrives second. Start takes the ordered way, while Flash waits for
  // the next stream.
  EXPECT_EQ(journal.Take(), "start1/0by1 flash1") << "it goes with the streams, behind what was said before them";
  hub.BreakLine("2");
  say("Flash");
  say("Start");
  hub.Pass(1.5s);
  hub.MendLine("2");
  hub.Pass(0.5s);
  // Both were said while the line was broken. Start was kept and delivered after the mending,
  // Flash was dropped, as it would have come late.
  EXPECT_EQ(journal.Take(), "start1/0by1");
}

TEST_F(FullRoomTest, WhoIsNotReadyForObjectsReadsOnLater) {
  ContentFolder folder;
  folder.Write("templates/Stone.yaml", "name: Stone\ncomponents: [NetworkView]");
  const std::size_t before = NetworkView::All().size();
  // Reading stops at the first event that makes an object and does not skip it. Otherwise the
  // client would see "rs" as 2 before it has the Stone that was made earlier.
  RoomPlaces::HoldObjects(true);
  host->SetRoom({{"rs", std::int64_t(1)}});
  host->Create("Stone", {});
  host->SetRoom({{"rs", std::int64_t(2)}});
  hub.Deliver();
  EXPECT_EQ(own.GetRoom<std::int64_t>("rs"), 1);
  EXPECT_EQ(NetworkView::All().size(), before);
  // Reading goes on where it stopped: first the Stone, then the second write, with nothing lost.
  RoomPlaces::HoldObjects(false);
  hub.Deliver();
  EXPECT_EQ(own.GetRoom<std::int64_t>("rs"), 2);
  EXPECT_EQ(NetworkView::All().size(), before + 1);
}

TEST_F(RoomsTest, ARandomRoomPassesTheFilter) {
  RoomHub hub;
  const auto host = [&](const char* account, const char* name, std::int32_t level, int size) {
    const auto peer = hub.AddPeer(account);
    peer->JoinLobby("PvE");
    peer->CreateRoom(name, {.MaxMembers = size, .Properties = {{"C1", std::uint8_t(0)}, {"C3", level}}, .LobbyProperties = {"C1", "C3"}});
    hub.Deliver();
    return peer;
  };
  // Just one room fits: "high" has level 40, above the 25 asked for, "small" has two places where
  // four are wanted, and "right" sits exactly on the limit, which counts as inside.
  const auto a = host("1", "high", 40, 4), b = host("2", "small", 5, 2), c = host("3", "right", 25, 4);
  const auto peer = hub.AddPeer("4");
  peer->JoinLobby("PvE");
  hub.Deliver();
  EXPECT_EQ(peer->Rooms().size(), 3u);
  peer->JoinRandomRoom(4, "PvE", "C1 = 0 AND C3 <= 25");
  hub.Deliver();
  EXPECT_EQ(peer->RoomName(), "right");
  const auto other = hub.AddPeer("5");
  // The part before the semicolon alone would fit "high" and "right". Staying outside shows that a
  // filter with a wrong end is refused as a whole.
  other->JoinRandomRoom(4, "PvE", "C1 = 0; DROP");
  hub.Deliver();
  EXPECT_FALSE(other->InRoom());
}

TEST_F(RoomsTest, EachBusyStateIsSeenForAFrame) {
  RoomHub hub;
  const auto host = hub.AddPeer("1");
  // Steps two frames by hand and expects the busy state after the first and the result after the
  // second. Code that asks for the state once a frame thus cannot miss it. Deliver would run past
  // it.
  const auto passes = [&](RoomState busy, RoomState after) {
    FrameLoop::Step();
    EXPECT_EQ(own.State(), busy);
    FrameLoop::Step();
    EXPECT_EQ(own.State(), after);
  };
  own.Connect(hub.Link("2"), "2", "1");
  passes(RoomState::Connecting, RoomState::Connected);
  own.JoinLobby("PvE");
  hub.Deliver();
  host->CreateRoom("r", {}, "PvE");
  hub.Deliver();
  // Entering the lobby gives a list at once, even an empty one, and a second when the host's room
  // appears.
  EXPECT_EQ(journal.Take(), "connected lobby list0 list1");
  // A search that finds nothing falls back to the lobby, whereas leaving a room further down ends
  // in Connected and not in the lobby.
  own.JoinRandomRoom(6, "PvE", "");
  passes(RoomState::JoiningRoom, RoomState::InLobby);
  own.JoinRoom("r");
  passes(RoomState::JoiningRoom, RoomState::InRoom);
  own.LeaveRoom();
  passes(RoomState::LeavingRoom, RoomState::Connected);
  own.Disconnect();
  passes(RoomState::Disconnecting, RoomState::Disconnected);
  EXPECT_EQ(journal.Take(), "unmatchedMissing joined left disconnected");

  // The room "r" still stands, but a client that connected with another third argument does not
  // find it.
  own.Connect(hub.Link("2"), "2", "another version");
  hub.Deliver();
  own.JoinRoom("r");
  hub.Deliver();
  EXPECT_EQ(journal.Take(), "connected refusedMissing");
}

TEST_F(FullRoomTest, WhoComesBackLeavesNoGhost) {
  // The host is gone before the own client leaves, so for a moment the own client is master, and
  // the third takes over afterwards. Coming back gives a new seat at the end: "3* 2".
  hub.Cut(host);
  own.LeaveRoom();
  hub.Deliver();
  own.JoinRoom("r");
  own.SetLocal({{"rank", std::int32_t(4)}});
  hub.Deliver();
  EXPECT_EQ(journal.Take(), "-1/0 master2 left joined") << "the room's past is no news";
  EXPECT_EQ(Seats(own), "3* 2");
  EXPECT_EQ(third->Members().back()->Get<std::int32_t>("rank"), 4) << "written on the way in";

  // After a crash he is back before anybody has missed him.
  const auto again = hub.AddPeer("3");
  again->JoinRoom("r");
  hub.Deliver();
  EXPECT_EQ(Seats(own), "2* 3");
  EXPECT_EQ(Seats(*again), "2* 3");
  EXPECT_EQ(third->State(), RoomState::Disconnected);

  // Join and farewell are both sent before anything is delivered. The farewell must undo the join
  // even though he never saw himself in the room.
  const auto fickle = hub.AddPeer("4");
  fickle->JoinRoom("r");
  fickle->Disconnect();
  hub.Deliver();
  EXPECT_EQ(Seats(own), "2* 3");
}

TEST_F(FullRoomTest, ANameIsTakenUntilItsRoomIsEmpty) {
  host->SetRoom({{"rs", std::int64_t(1)}});
  own.LeaveRoom();
  hub.Deliver();
  // The refused room brings its own "rs" of 2. The host must still read 1, so a create that fails
  // may not touch the room that has the name.
  own.CreateRoom("r", {.MaxMembers = 1, .Properties = {{"rs", std::int64_t(2)}}});
  hub.Deliver();
  EXPECT_EQ(journal.Take(), "left unmadeNameTaken");
  EXPECT_EQ(Seats(*host), "1* 3");
  EXPECT_EQ(host->GetRoom<std::int64_t>("rs"), 1);
  hub.Cut(host);
  hub.Cut(third);
  // With both remaining members cut off the name is free again. The new room starts with an empty
  // table and does not inherit the old "rs".
  own.CreateRoom("r");
  hub.Deliver();
  EXPECT_EQ(Seats(own), "2*");
  EXPECT_TRUE(own.RoomProperties().empty());
}

TEST_F(FullRoomTest, UnderDelayAllComeToTheSameResult) {
  hub.SetDelay(150ms);
  const auto justInTime = hub.AddPeer("4"), late = hub.AddPeer("5");
  // The order of sending decides: 4 asks before the door is closed and gets in, 5 asks after it
  // and stays outside, although none of them has seen the closing yet.
  justInTime->JoinRoom("r");
  host->SetOpen(false);
  late->JoinRoom("r");
  host->SetRoom({{"rs", std::int64_t(1)}});
  own.SetLocal({{"urs", true}});
  hub.Pass(100ms);
  host->SetRoom({{"rs", std::int64_t(2)}});
  own.SetRoom({{"rs", std::int64_t(3)}});
  own.SetLocal({{"urs", false}});
  hub.Pass(100ms);
  // At 200 ms the writes of 0 ms have arrived and those of 100 ms have not. The host must keep
  // reading its newer 2 and not jump back to 1, while the own client sees 1 and not the 3 it tried
  // to write.
  EXPECT_EQ(host->GetRoom<std::int64_t>("rs"), 2) << "an older write does not come between";
  EXPECT_EQ(own.LocalMember()->Get<bool>("urs"), false);
  EXPECT_EQ(own.GetRoom<std::int64_t>("rs"), 1) << "he is not the master";
  hub.Pass(100ms);
  for (const RoomService* client : {host.get(), &own, third.get(), justInTime.get()}) {
    EXPECT_EQ(Seats(*client), "1* 2 3 4");
    EXPECT_EQ(client->GetRoom<std::int64_t>("rs"), 2);
    EXPECT_FALSE(client->Options().IsOpen);
  }
  EXPECT_EQ(late->State(), RoomState::Connected);
}

TEST_F(FullRoomTest, NobodySpeaksOrLeavesInAnothersName) {
  using Kind = RoomEvent::Kind;
  const auto cheat = hub.Link("4");
  cheat->Follow("1/r");
  // Reads the room's events from the beginning up to the first Seated and takes the token from it.
  // This is the host's, as he made the room. The events below carry this token but come from the
  // link of account 4.
  std::int32_t hostsToken = 0;
  while (hostsToken == 0)
    if (const RoomEvent event = cheat->Next().value(); event.What == Kind::Seated) hostsToken = std::get<std::int32_t>(event.Arguments[0]);
  // The seat goes to the account of the link and not to the owner of the token: the journal says
  // "+4".
  cheat->Append({.What = Kind::Joined, .Token = hostsToken});
  for (const Kind kind : {Kind::Gone, Kind::Doubted, Kind::Gone}) cheat->Append({.What = kind, .Token = hostsToken, .Member = 1});
  cheat->Append({.What = Kind::Master, .Token = hostsToken, .Member = 4});
  cheat->Append({.What = Kind::Flags, .Token = hostsToken, .Options = {.IsOpen = false}});
  // The same number twice counts as one call, and the sender is the link's account, whatever
  // Account says. Hence a single "start1/0by4".
  for (int twice = 0; twice < 2; ++twice)
    cheat->Append({.What = Kind::Call,
                   .Token = hostsToken,
                   .Number = 9,
                   .View = 7,
                   .Method = "Start",
                   .Arguments = {std::int64_t(1)},
                   .Account = "1"});
  cheat->Append({.What = Kind::RoomProperties, .Token = hostsToken, .Properties = {{"rs", std::int64_t(4)}}});
  cheat->Append({.What = Kind::Banned, .Token = hostsToken, .Method = "1"});
  cheat->Append({.What = Kind::Record, .Token = hostsToken, .Arguments = {std::int64_t(0)}});
  hub.Pass(5s);
  cheat->Append({.What = Kind::Gone, .Token = hostsToken, .Member = 1});
  // Names member 1 and account "1", yet takes out the sender himself: "-4/0". The host keeps his
  // seat and the mastership.
  cheat->Append({.What = Kind::Left, .Token = hostsToken, .Member = 1, .Account = "1"});
  hub.Deliver();
  EXPECT_EQ(journal.Take(), "+4 start1/0by4 -4/0");
  EXPECT_EQ(Seats(own), "1* 2 3");
  EXPECT_TRUE(own.Options().IsOpen);
  EXPECT_TRUE(own.RoomProperties().empty());
}

TEST_F(FullRoomTest, TheDoorkeeperNamesAndBans) {
  const auto door = hub.Link(RoomDoorkeeper);
  door->Follow("1/r");
  third->SetLocal({{"rank", std::int32_t(2)}});
  // Together with "rank" these fill the table up to RoomLimits::Properties entries. The
  // doorkeeper's name must find room even then.
  for (std::size_t count = 1; count < RoomLimits::Properties; ++count) third->SetLocal({{std::to_string(count), true}});
  hub.Deliver();
  door->Append({.What = RoomEvent::Kind::Vouched, .Properties = {{"un", std::string("Aoi")}}, .Method = "3"});
  // One write with two fates: "un" has been vouched for and stays "Aoi", while "rank" in the same
  // table is taken over.
  third->SetLocal({{"un", std::string("Admin")}, {"rank", std::int32_t(3)}});
  hub.Deliver();
  EXPECT_EQ(own.Members()[2]->Get<std::string>("un"), "Aoi");
  EXPECT_EQ(own.Members()[2]->Get<std::int32_t>("rank"), 3);
  door->Append({.What = RoomEvent::Kind::Banned, .Method = "3"});
  hub.Deliver();
  EXPECT_EQ(Seats(own), "1* 2");
  EXPECT_EQ(third->State(), RoomState::Disconnected);
}

TEST_F(FullRoomTest, WhoFloodsTheRoomIsLetGo) {
  const std::pair<RoomEvent::Kind, int> floods[] = {{RoomEvent::Kind::Here, RoomLimits::EventsOfMember},
                                                    {RoomEvent::Kind::Made, RoomLimits::ObjectsOfMember}};
  // The limit itself is still allowed: after `most` events there are four members, and one more
  // event costs the sender his seat. Each kind gets a new link and a new seat.
  for (const auto& [kind, most] : floods) {
    const auto flood = hub.Link("4");
    flood->Follow("1/r");
    flood->Append({.What = RoomEvent::Kind::Joined, .Token = 4});
    const RoomEvent event{.What = kind, .Token = 4, .Method = "Nothing", .Arguments = {vec3(0), 1.f, vec3(0)}};
    for (int count = 0; count < most; ++count) flood->Append(event);
    hub.Deliver();
    EXPECT_EQ(own.Members().size(), 4u);
    flood->Append(event);
    hub.Deliver();
    EXPECT_EQ(own.Members().size(), 3u);
  }
}

TEST_F(FullRoomTest, NobodyFillsTheRoomLittleByLittle) {
  ContentFolder folder;
  folder.Write("templates/Stone.yaml", "name: Stone\ncomponents: [NetworkView]");
  const auto builder = hub.Link("4");
  builder->Follow("1/r");
  builder->Append({.What = RoomEvent::Kind::Joined, .Token = 4});
  hub.Deliver();
  // Each member makes views in a block of numbers of his own, so a member with Id 4 starts at
  // 400001. Counting on through both turns keeps the numbers from repeating.
  int id = own.Members().back()->Id() * 100'000;
  const std::size_t before = NetworkView::All().size();
  for (int turn = 0; turn < 2; ++turn) {
    for (int count = 0; count < RoomLimits::ObjectsOfMember; ++count)
      builder->Append({.What = RoomEvent::Kind::Made, .Token = 4, .View = ++id, .Method = "Stone", .Arguments = {vec3(0), 1.f, vec3(0)}});
    hub.Deliver();
    EXPECT_EQ(NetworkView::All().size(), before + RoomLimits::ObjectsOfMember);
    // Waits until the count of events starts anew, so the second turn is not too quick. Its
    // objects are still not made, because the limit also holds for those that stand at the same
    // time.
    hub.Pass(RoomLimits::Period + 1s);
  }
  EXPECT_EQ(own.Members().size(), 4u) << "he has not been too quick";
}

TEST_F(FullRoomTest, ABrokenLineKeepsItsPlaceForAWhile) {
  hub.BreakLine("1");
  hub.Pass(3s);
  EXPECT_EQ(Seats(own), "1* 2 3");
  EXPECT_TRUE(RoomPlaces::IsReconnecting(*host));
  // Three seconds of silence change nothing, the fourth costs the mastership but not the seat.
  // "~1" comes before "master2".
  hub.Pass(1s);
  EXPECT_EQ(journal.Take(), "~1 master2") << "nobody waits long for a master";
  const auto door = hub.Link(RoomDoorkeeper);
  door->Follow("1/r");
  door->Append({.What = RoomEvent::Kind::Master, .Member = 1});  // for whom the silence was a moment shorter
  hub.Deliver();
  EXPECT_EQ(Seats(own), "1 2* 3");
  // Only the first of these two writes counts, since 2 is master now. The host's rank and call are
  // his own affair and are kept until his line is mended; Start then finds "rs" at 1 and writes
  // "start8/1by1".
  own.SetRoom({{"rs", std::int64_t(1)}});
  host->SetRoom({{"rs", std::int64_t(2)}});  // he does not know yet that he is no master
  host->SetLocal({{"rank", std::int32_t(5)}});
  host->Call(7, "Start", RpcTarget::Others, {std::int64_t(8)});
  hub.Pass(25s);
  hub.MendLine("1");
  hub.Pass(1s);
  EXPECT_EQ(journal.Take(), "^1 start8/1by1") << "what he has said meanwhile is heard, and once";
  EXPECT_FALSE(RoomPlaces::IsReconnecting(*host));
  for (const RoomService* client : {host.get(), &own, third.get()}) {
    EXPECT_EQ(Seats(*client), "1 2* 3");
    EXPECT_EQ(client->GetRoom<std::int64_t>("rs"), 1);
    EXPECT_EQ(client->Members()[0]->Get<std::int32_t>("rank"), 5);
  }

  // Somebody who is not the master may be silent for nine seconds without a word. After 47 seconds
  // in all he has lost his seat, and mending the line does not give it back.
  hub.BreakLine("3");
  hub.Pass(9s);
  EXPECT_EQ(journal.Take(), "");
  hub.Pass(38s);
  EXPECT_EQ(journal.Take(), "~3 -3/0");
  hub.MendLine("3");
  hub.Pass(1s);
  EXPECT_EQ(third->State(), RoomState::Disconnected);
}

TEST_F(FullRoomTest, WhatOneHasMissedDoesNotSoundAllAtOnce) {
  // A sound device that counts how many sounds are begun. The counter is a reference because the
  // device itself is handed over to Audio.
  struct Card final : SoundDevice {
    explicit Card(int& begun) : begun(begun) {}
    void Start(std::uint32_t, const CueSheetPtr&, const Cue&, bool, float) override { ++begun; }
    void SetVolume(std::uint32_t, float) override {}
    void Pause(std::uint32_t, bool) override {}
    void Stop(std::uint32_t, Seconds) override {}
    void FreeUnused() override {}
    int& begun;
  };
  int begun = 0;
  Audio::PlayOn(std::make_unique<Card>(begun));
  Audio::AddCueSheet("calls", SheetOf({"SE_1"}));
  const auto source = own.FindView(7)->Host()->AddComponent<SoundSource>();
  source->SetCueSheet("calls");
  source->SetCueName("SE_1");

  hub.BreakLine("2");
  // Three calls, a second apart, wait for the broken line and arrive in one go. All of them run,
  // as the journal shows, but none may sound.
  for (int count = 0; count < 3; ++count) {
    host->Call(7, "Start", RpcTarget::Others, {std::int64_t(1)});
    hub.Pass(1s);
  }
  hub.MendLine("2");
  hub.Pass(0.1s);
  EXPECT_EQ(journal.Take(), "start1/0by1 start1/0by1 start1/0by1");
  EXPECT_EQ(begun, 0);
  // A few ordinary frames later the client has caught up, and the same call sounds again.
  FrameLoop::Steps(3, 0.1s);
  host->Call(7, "Start", RpcTarget::Others, {std::int64_t(1)});
  hub.Pass(0.1s);
  EXPECT_EQ(begun, 1);
  // The device refers to a local variable of this test, so it has to go before that variable does.
  Audio::PlayOn(nullptr);
}

TEST_F(FullRoomTest, ARoomGoesOnWhenTwoFallSilentAtOnce) {
  hub.Mute("1");
  hub.Mute("2");
  // The next in line after 1 is 2, who is silent as well, so the mastership must move on to 3.
  hub.Pass(11s);
  EXPECT_EQ(Seats(*third), "1 2 3*");
  hub.Pass(36s);
  EXPECT_EQ(Seats(*third), "3*");
  // Seen by the muted client 2 itself: it takes over, hears that 3 has done so, and at last is
  // told that its own line is lost, followed by "left" and "disconnected".
  EXPECT_EQ(journal.Take(), "~1 master2 master3 -1/0 lostLostLine left disconnected");
}

TEST_F(FullRoomTest, TheRoomsObjectsFollowANewMasterAtOnce) {
  ContentFolder folder;
  folder.Write("templates/Foe.yaml", "name: Foe\ncomponents: [NetworkView, Wanderer]");
  const int id = host->CreateRoomObject("Foe", {})->GetComponent<NetworkView>()->Id();
  FrameLoop::Step();
  hub.Pass(20s);
  // Gives a reference, so the same lambda reads and writes the height. Each client has its own
  // copy of the object under this id.
  const auto height = [id](const RoomService& client) -> float& { return client.FindView(id)->GetComponent<Wanderer>()->Height; };

  const auto cheat = hub.Link("4");
  cheat->Follow("1/r");
  cheat->Append({.What = RoomEvent::Kind::Joined, .Token = 4});
  // A very high number makes this stream look like the newest. It is passed over all the same,
  // because the sender does not own the view.
  cheat->Stream({.Token = 4, .Number = 1'000'000, .Views = {{id, {9.f}}}});
  own.Dispatch();
  EXPECT_EQ(height(own), 0) << "it is not his";

  // The object stays the same and only its owner changes: from now on the height set on the third
  // client goes out to the others.
  host->SetMaster(host->Members()[2]);
  hub.Deliver();
  height(*third) = 7;
  hub.Pass(0.5s);
  EXPECT_EQ(height(own), 7);
}

}  // namespace
}  // namespace Engine
