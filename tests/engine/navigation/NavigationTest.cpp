#include <gtest/gtest.h>

#include "engine/navigation/NavAgent.h"
#include "engine/navigation/NavLink.h"
#include "engine/navigation/NavMesh.h"
#include "engine/navigation/NavObstacle.h"
#include "engine/navigation/Navigation.h"
#include "tests/engine/physics/Bodies.h"

namespace Engine {
namespace {

constexpr int ground = 15, fence = 18;

class Agents : public testing::Test {
protected:
  // A hall of 20 by 20, parted by a fence that leaves a way of 2 at its right end.
  Agents() {
    StandBox("floor", {0, -0.5f, 0}, {20, 1, 20}, ground);
    const auto wall = StandFence("wall", {-1, 0, 0}, {18, 100, 1});
    wall->Host()->SetLayer(fence);
    Bake();
    agent = Stand<NavAgent>("agent", start);
  }
  void Bake() { Navigation::Bake(1u << ground, 1u << fence); }

  // What came or went is walked round, or over, when its tiles are laid anew: one in each frame, while somebody asks for ways.
  void Settle() {
    for (int frame = 0; frame < 5; ++frame) {
      agent->IsOnMesh();
      FrameLoop::Step();
    }
  }

  // Walks as the game does until it has no wish left. Tells how far it came.
  float Walk() {
    float walked = 0;
    for (int i = 0; i < 600; ++i) {
      FrameLoop::Step();
      const vec3 step = agent->DesiredVelocity() * Clock::FrameTime();
      if (step == vec3(0)) break;
      agent->Transform()->SetPosition(agent->Transform()->Position() + step);
      agent->SetNextPosition(agent->Transform()->Position());
      walked += glm::length(step);
    }
    return walked;
  }
  float DistanceTo(vec3 goal) const { return glm::distance(agent->Transform()->Position(), goal); }

  const vec3 start{0, 0, -5}, behind{0, 0, 5};
  Ref<NavAgent> agent;
};

TEST_F(Agents, CrossALinkOnlyWhileItIsThere) {
  const auto link = Stand<NavLink>("link", {0, 0, -1.5f});
  link->SetEnd(Stand<NavLink>("end", {0, 0, 1.5f})->Transform());
  Settle();
  ASSERT_TRUE(agent->SetDestination(behind));
  EXPECT_NEAR(agent->RemainingDistance(), 10, 0.3f);

  const auto step = [&] {
    FrameLoop::Step();
    agent->SetNextPosition(agent->NextPosition() + agent->DesiredVelocity() * Clock::FrameTime());
  };
  for (int i = 0; i < 60 && !agent->IsOnLink(); ++i) step();
  ASSERT_TRUE(agent->IsOnLink());
  EXPECT_NEAR(agent->NextPosition().z, -1.5f, 0.35f);
  EXPECT_NEAR(agent->LinkEnd().z, 1.5f, 0.1f);
  agent->SetNextPosition(agent->LinkEnd());
  EXPECT_TRUE(agent->IsOnLink()) << "it never completes a link by itself";
  agent->CompleteLink();
  for (int i = 0; i < 60; ++i) step();
  EXPECT_NEAR(glm::distance(agent->NextPosition(), behind), 0, 0.2f);

  link->SetEnabled(false);
  Settle();
  ASSERT_TRUE(agent->SetDestination(start));
  EXPECT_GT(agent->RemainingDistance(), 18);
}

TEST_F(Agents, WalkRoundWhatIsInTheWay) {
  agent->SetStoppingDistance(0.001f);
  ASSERT_TRUE(agent->SetDestination(behind));
  EXPECT_EQ(agent->PathStatus(), PathStatus::Complete);
  const float planned = agent->RemainingDistance();
  EXPECT_NEAR(planned, 2 * glm::distance(behind, {8.5f, 0, 0}), 1);
  const vec3 wish = agent->DesiredVelocity();
  EXPECT_NEAR(glm::length(wish), agent->Speed(), 1e-4f);
  EXPECT_GT(wish.x, 2);

  // Held up, it keeps its plan; the same destination changes nothing.
  FrameLoop::Steps(10);
  agent->SetNextPosition(start);
  ASSERT_TRUE(agent->SetDestination(behind));
  EXPECT_EQ(agent->DesiredVelocity(), wish);
  agent->SetStopped(true);
  EXPECT_EQ(agent->DesiredVelocity(), vec3(0));
  agent->SetStopped(false);

  EXPECT_NEAR(Walk(), planned, 0.2f);
  EXPECT_NEAR(DistanceTo(behind), 0, 0.06f);
  EXPECT_EQ(agent->RemainingDistance(), 0);

  // Thrown back over the fence it finds its way once more.
  agent->SetNextPosition(start);
  EXPECT_NEAR(agent->RemainingDistance(), planned, 0.01f);
}

TEST_F(Agents, BakedGroundWithAnyByteDamagedIsRefusedOrCanBeWalkedOn) {
  const Bytes file = Navigation::BakeFile({{{vec3(-5, 0, -5), {-5, 0, 5}, {5, 0, 5}}, true}});
  std::size_t refused = 0;
  for (std::size_t place = 0; place < file.size(); ++place) {
    Bytes damaged = file;
    damaged[place] = std::byte{0x7F};
    try {
      Navigation::Load(damaged);
      if (agent->Warp({-3, 0, 0})) agent->SetDestination({0, 0, 3});
    } catch (const std::exception&) { ++refused; }
  }
  EXPECT_GT(refused, file.size() / 10);
}

TEST_F(Agents, WalkOnGroundThatWasBakedAheadAndRoundWhatComesLater) {
  const Bytes file =
      Navigation::BakeFile({{{vec3(-9, 0, -9), {-9, 0, 9}, {9, 0, 9}}, true}, {{vec3(-9, 0, -9), {9, 0, 9}, {9, 0, -9}}, true}});
  Navigation::Load(file);
  EXPECT_ANY_THROW(Navigation::Load(std::span(file).first(file.size() / 2)));
  ASSERT_TRUE(agent->Warp(start) && agent->SetDestination(behind));
  EXPECT_NEAR(agent->RemainingDistance(), 10, 0.1f);

  Navigation::Block(1, {.centre = {0, 1, 0}, .halfSize = {4, 1, 1}});
  EXPECT_GT(Walk(), 13);
  EXPECT_NEAR(DistanceTo(behind), 0, 0.1f);
}

TEST_F(Agents, GoAsNearAsTheyCan) {
  StandBox("island", {30, -0.5f, 0}, {4, 1, 4}, ground);
  Bake();
  const vec3 island(30, 0, 0), sky(5, 40, -5);
  ASSERT_TRUE(agent->SetDestination(island));
  EXPECT_EQ(agent->Destination(), island);
  EXPECT_EQ(agent->PathStatus(), PathStatus::Partial);
  Walk();
  EXPECT_NEAR(DistanceTo({9.5f, 0, 0}), 0, 0.5f);
  ASSERT_TRUE(agent->SetDestination(sky));
  EXPECT_EQ(agent->PathStatus(), PathStatus::Complete);
  Walk();
  EXPECT_NEAR(DistanceTo({5, 0, -5}), 0, 0.3f);
}

TEST_F(Agents, MayBeAskedAnythingAnyTime) {
  const auto expectNoWay = [&] {
    EXPECT_FALSE(agent->SetDestination(behind));
    EXPECT_FALSE(agent->Warp(behind));
    EXPECT_FALSE(agent->IsOnMesh());
    EXPECT_FALSE(agent->HasPath());
    EXPECT_EQ(agent->RemainingDistance(), 0);
    EXPECT_EQ(agent->DesiredVelocity(), vec3(0));
  };
  ASSERT_TRUE(agent->SetDestination(behind));
  agent->SetEnabled(false);
  expectNoWay();
  agent->SetEnabled(true);
  EXPECT_FALSE(agent->HasPath()) << "switched off, it forgot its way";
  EXPECT_TRUE(agent->Warp({3, 0.5f, 9.8f}));
  EXPECT_NEAR(glm::distance(agent->NextPosition(), {3, 0, 9.5f}), 0, 0.3f);
  EXPECT_FALSE(agent->Warp({50, 0, 0}));
  agent->SetNextPosition({50, 0, 0});
  EXPECT_FALSE(agent->SetDestination(behind));
  EXPECT_EQ(agent->PathStatus(), PathStatus::Invalid);
  Navigation::Clear();
  expectNoWay();
}

TEST_F(Agents, WalkRoundObstaclesThatStandStill) {
  const vec3 corner(9, 0, -9), besideGap(9, 0, 5);
  const auto obstacle = Stand<NavObstacle>("enemy", {9, 0, 0});
  obstacle->SetCapsule({0, 1, 0}, 0.5f, 2);
  const auto isOpen = [&] {
    EXPECT_TRUE(agent->Warp(corner));
    EXPECT_TRUE(agent->SetDestination(besideGap));
    return agent->PathStatus() == PathStatus::Complete;
  };
  FrameLoop::Steps(10);
  EXPECT_TRUE(isOpen()) << "it may walk on";
  FrameLoop::Steps(10);
  EXPECT_EQ(agent->PathStatus(), PathStatus::Partial) << "the way that was planned is blocked meanwhile";
  EXPECT_FALSE(isOpen());
  obstacle->Transform()->SetPosition({0, 0, -7});
  Settle();
  EXPECT_TRUE(isOpen());
  obstacle->Transform()->SetPosition({9, 0, 0});
  obstacle->SetBox({0, 1, 0}, {2, 2, 0.2f});
  FrameLoop::Steps(20);
  EXPECT_FALSE(isOpen());
  obstacle->SetEnabled(false);
  Settle();
  EXPECT_TRUE(isOpen());

  // One that lies across all tiles, which are laid one after the other.
  obstacle->SetBox({0, 1, 1}, {40, 2, 3});
  obstacle->SetEnabled(true);
  FrameLoop::Steps(20);
  EXPECT_FALSE(isOpen());
  obstacle->SetEnabled(false);
  Settle();
  EXPECT_EQ(agent->PathStatus(), PathStatus::Complete) << "who waits before it goes on by himself";
}

TEST_F(Agents, SetOutFromWhereTheyStoodInTheWay) {
  const auto obstacle = agent->AddComponent<NavObstacle>();
  for (const auto& [id, radius] : Navigation::AgentTypes()) {
    agent->SetAgentType(id);
    obstacle->SetCapsule({0, radius, 0}, radius, 2 * radius);
    agent->SetEnabled(false);
    obstacle->SetEnabled(true);
    FrameLoop::Steps(60);
    obstacle->SetEnabled(false);
    agent->SetEnabled(true);
    agent->SetNextPosition(start);
    ASSERT_TRUE(agent->SetDestination({6, 0, -5})) << id;
    Settle();
    EXPECT_NEAR(agent->RemainingDistance(), 6, 0.1f) << id;
  }
}

TEST_F(Agents, FitTheirMesh) {
  ASSERT_GE(Navigation::AgentTypes().size(), 2u);
  for (const auto& [id, radius] : Navigation::AgentTypes()) {
    agent->SetAgentType(id);
    ASSERT_TRUE(agent->SetDestination(behind) && agent->Warp(start) && agent->SetDestination(behind)) << id;
    EXPECT_EQ(agent->PathStatus(), radius <= 0.5f ? PathStatus::Complete : PathStatus::Partial) << "the way is 2 wide";
  }
}

TEST_F(Agents, ClimbWhatTheMoversClimb) {
  struct Case {
    const char* what;
    float slope, step;
    bool isReached;
  };
  float x = 100;
  for (const auto& [what, slope, step, isReached] :
       {Case{"a slope", 40, 0, true}, {"a steep slope", 50, 0, false}, {"a step", 0, 0.3f, true}, {"a high step", 0, 0.5f, false}}) {
    StandBox("below", {x, -0.5f, 0}, {6, 1, 6}, ground);
    const float rise = slope > 0 ? 4 * std::tan(glm::radians(slope)) : step, length = slope > 0 ? 4 : 0;
    if (slope > 0) {
      const auto ramp = StandMesh("ramp", {{-3, 0, 0}, {3, 0, 0}, {3, rise, 4}, {-3, rise, 4}}, {0, 2, 1, 0, 3, 2}, ground);
      ramp->Transform()->SetPosition({x, 0, 3});
    }
    StandBox("above", {x, rise - 0.5f, 6 + length}, {6, 1, 6}, ground);
    Bake();
    ASSERT_TRUE(agent->Warp({x, 0, 0})) << what;
    ASSERT_TRUE(agent->SetDestination({x, rise, 6 + length})) << what;
    EXPECT_EQ(agent->PathStatus() == PathStatus::Complete, isReached) << what;
    x += 20;
  }
}

}  // namespace
}  // namespace Engine
