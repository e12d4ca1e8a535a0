#include <gtest/gtest.h>

#include "engine/core/SceneObject.h"
#include "engine/core/Transform.h"
#include "engine/net/RoomHub.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

Trace journal;

class Ear : public Component, public RoomListener {
public:
  void OnCreated() override { RoomService::Get().Listen(this); }
  void OnConnected() override { journal.Add("connected"); }
  void OnDisconnected() override { journal.Add("disconnected"); }
  void OnJoinRoomFailed(RoomFailure) override { journal.Add("refused"); }
  void OnJoinedRoom() override { journal.Add("joined"); }
  void OnLeftRoom() override { journal.Add("left"); }
  void OnMemberJoined(const RoomMemberPtr& member) override { journal.Add("+" + member->AccountId()); }
  void OnMemberLeft(const RoomMemberPtr& member) override {
    journal.Add("-" + member->AccountId() + "/" + std::to_string(member->Get<std::int32_t>("rank").value_or(0)));
  }
  void OnMasterChanged(const RoomMemberPtr& member) override { journal.Add("master" + member->AccountId()); }
  void Start(std::int64_t seed, const RoomMember& sender) {
    const auto inRoom = RoomService::Get().GetRoom<std::int64_t>("rs");
    journal.Add("start" + std::to_string(seed) + "/" + std::to_string(inRoom.value_or(0)) + "by" + sender.AccountId());
  }
};
REGISTER(Ear)
REMOTE_CALLS(Ear, Start)

class RoomsTest : public testing::Test {
protected:
  RoomsTest() {
    journal.Take();
    const Ref<SceneObject> object = NewObject("ear");
    object->AddComponent<Ear>();
    object->AddComponent<NetworkView>()->SetId(7);
  }
  RoomService& own = RoomService::Get();
};

TEST_F(RoomsTest, AloneEverythingIsTrueWhenTheCallReturns) {
  own.SetLocal({{"rank", std::int32_t(3)}});
  own.Disconnect();
  own.SetOffline(true);
  own.JoinRoom("offlineroom");
  EXPECT_TRUE(own.InRoom() && own.IsReady() && own.LocalMember()->IsMaster());
  EXPECT_TRUE(own.OtherMembers().empty());
  own.SetRoom({{"rs", std::int64_t(5)}});
  for (const RpcTarget target : {RpcTarget::All, RpcTarget::Others, RpcTarget::Master, RpcTarget::AllInOrder})
    own.Call(7, "Start", target, {std::int64_t(5)});
  EXPECT_EQ(journal.Take(), "start5/5by0 start5/5by0 start5/5by0");
  own.Call(7, "Start", RpcTarget::All, {std::int32_t(5)});
  own.Call(8, "Start", RpcTarget::All, {std::int64_t(5)});
  own.Call(7, "Unknown", RpcTarget::All, {});
  EXPECT_EQ(journal.Take(), "");
  FrameLoop::Step();
  EXPECT_EQ(journal.Take(), "joined");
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

  master->SetRoom({{"rs", std::int64_t(42)}});
  master->Call(7, "Start", RpcTarget::Others, {std::int64_t(42)});
  hub.Deliver();
  EXPECT_EQ(journal.Take(), "start42/42by1");

  const auto late = hub.AddPeer("3");
  late->JoinRoom("12345");
  hub.Deliver();
  EXPECT_FALSE(late->InRoom()) << "there were two places";
  EXPECT_EQ(own.Members().size(), 2u);

  hub.Cut(master);
  hub.Deliver();
  EXPECT_EQ(journal.Take(), "-1/9 master2");
  EXPECT_TRUE(own.LocalMember()->IsMaster());
  own.LeaveRoom();
  hub.Deliver();
  EXPECT_EQ(own.State(), RoomState::Connected);
  own.JoinRoom("nowhere");
  hub.Deliver();
  EXPECT_EQ(journal.Take(), "left refused");
}

class Wanderer : public Component, public RoomStreamer {
public:
  float Height = 0;
  void OnRoomSerializeView(RoomStream& stream) override { stream.Pass(Height); }
};
REGISTER(Wanderer)

TEST_F(RoomsTest, AnObjectIsMadeForAllAndTellsOfItself) {
  ContentFolder folder;
  folder.Write("templates/Hero.yaml", "name: Hero\ncomponents: [NetworkView, Wanderer]");
  const auto objects = [] { return std::ranges::count(NetworkView::All(), "Hero", [](const auto& view) { return view->Name(); }); };
  RoomHub hub;
  const auto host = hub.AddPeer("1");
  host->CreateRoom("r");
  hub.Deliver();
  own.Connect(hub.Link("2"), "2", "1");
  hub.Deliver();
  own.JoinRoom("r");
  hub.Deliver();

  // What another member makes comes with the log; this process shows both copies, the later one under the common id.
  const Ref<SceneObject> made = host->Create("Hero", {1, 2, 3});
  ASSERT_TRUE(made);
  const int id = made->GetComponent<NetworkView>()->Id();
  Destroy(made);
  FrameLoop::Step();
  const Ref<NetworkView> copy = NetworkView::Find(id);
  ASSERT_TRUE(copy);
  EXPECT_EQ(copy->Transform()->Position(), vec3(1, 2, 3));
  EXPECT_EQ(copy->Owner()->AccountId(), "1");
  EXPECT_FALSE(copy->IsMine());
  EXPECT_FALSE(own.CreateRoomObject("Hero", {})) << "the master's alone";

  const auto link = hub.Link("1"), forger = hub.Link("3");
  link->Stream("r", {.View = id, .Number = 2, .Values = {2.5f}});
  own.Dispatch();
  EXPECT_EQ(copy->GetComponent<Wanderer>()->Height, 2.5f);
  forger->Stream("r", {.View = id, .Number = 3, .Values = {9.f}});
  own.Dispatch();
  link->Stream("r", {.View = id, .Number = 1, .Values = {1.f}});
  own.Dispatch();
  EXPECT_EQ(copy->GetComponent<Wanderer>()->Height, 2.5f) << "neither a stranger's nor an older one";

  own.Destroy(Ref<SceneObject>(copy->Host()));
  FrameLoop::Step();
  EXPECT_TRUE(copy) << "its owner is still here";
  hub.Cut(host);
  hub.Deliver();
  own.Destroy(Ref<SceneObject>(copy->Host()));
  FrameLoop::Step();
  EXPECT_EQ(objects(), 0);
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
  const auto a = host("1", "high", 40, 4), b = host("2", "small", 5, 2), c = host("3", "right", 25, 4);
  const auto peer = hub.AddPeer("4");
  peer->JoinLobby("PvE");
  EXPECT_EQ(peer->Rooms().size(), 3u);
  peer->JoinRandomRoom(4, "PvE", "C1 = 0 AND C3 <= 25");
  hub.Deliver();
  EXPECT_EQ(peer->RoomName(), "right");
  const auto other = hub.AddPeer("5");
  other->JoinRandomRoom(4, "PvE", "C1 = 0; DROP");
  hub.Deliver();
  EXPECT_FALSE(other->InRoom());
}

}  // namespace
}  // namespace Engine
