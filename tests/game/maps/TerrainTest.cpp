// What needs actors with all their states: on the game's own maps.
#include <numeric>

#include "driver/Dojo.h"
#include "driver/Road.h"
#include "engine/net/RoomHub.h"
#include "engine/physics/Collider.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/animation/AnimationName.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/battle/status/ActorStatus.h"
#include "game/data/battle/Enemies.h"
#include "game/world/ai/AIController.h"
#include "game/world/gimmicks/Enemies.h"
#include "game/world/gimmicks/Spring.h"
#include "game/world/gimmicks/Terrain.h"

namespace Radez::QV::Maps::Gimmicks {
namespace {

using Roads::Dojo;

class Terrain : public testing::Test {
protected:
  // Walks the game from home into the quest and goes on once the hero can move, with 60 seconds
  // allowed for it. The hero's existence is tested first, so StateOf is not asked about nobody.
  // The AI is paused after the start, so that enemies do not act on their own during a test.
  void Enter(const std::string& quest) {
    Roads::Go(driver, "follow common/home\nquest " + quest);
    driver.WaitUntil(
        "the battle's start", [] { return Dojo::Hero() && MapStatus::IsPlaying() && Dojo::StateOf(Dojo::Hero()) == Dojo::State::Move; },
        60s);
    AI::AIScheduler::GetScheduler()->SetPaused(true);
    hero = Dojo::Hero();
  }
  // From the first spawner that has such an enemy.
  Ref<Actor> Call(bool isFlier) {
    for (const auto& spawner : Engine::FindObjects<GimmickBehaviorEnemySpawner>()) {
      // Skipped are spawners with no part in this difficulty and those whose movement is not the
      // one asked for: fliers when isFlier is false, walkers when it is true.
      if (spawner->IsInactiveOnDifficulty() || Models::IsMember(spawner->CachedSpec()->MoveType, Battle::MoveType::Flying) != isFlier)
        continue;
      spawner->SpawnEnemy();
      // An enemy that was alive before satisfies this too, and front may then be that one. If no
      // spawner fits, the loop ends and the result is null.
      driver.WaitUntil("an enemy", [spawner] { return spawner->AliveEnemyCount() > 0; });
      return spawner->AliveEnemies().front();
    }
    return nullptr;
  }

  // dojo is built on driver, so driver must be declared before it.
  Roads::Driver driver{HOUSE_ROOT};
  Dojo dojo{driver};
  Ref<Actor> hero;
};

TEST_F(Terrain, ASpringThrowsTheHeroOntoItsTarget) {
  Enter("120210101");
  const auto spring = Engine::FindObject<GimmickBehaviorSpring>();
  const vec3 rest = spring->Position();
  // Kept from before the flight and compared exactly after it: the throw must give the hero back
  // his own gravity scale.
  const float weight = hero->CharacterLocomotion()->Physics()->GravityScale();
  hero->Transform()->SetPosition(rest);
  dojo.Await(hero, Dojo::State::Spring);
  EXPECT_TRUE(hero->Status()->Invincible());

  driver.Pass(500ms);
  // With the gimmicks' time at 0 the hero must hang still for three seconds, which shows that his
  // flight runs on this clock. It has to return to 1 below, or he would not land.
  TimeManagements::TimeScales::Gimmicks()->SetRawValue(0);
  const vec3 inTheAir = hero->Transform()->Position();
  driver.Pass(3s);
  EXPECT_GT(inTheAir.y, rest.y + 1);
  EXPECT_LT(glm::distance(hero->Transform()->Position(), inTheAir), 0.01f);
  TimeManagements::TimeScales::Gimmicks()->SetRawValue(1);

  dojo.Await(hero, Dojo::State::Move);
  driver.Pass(1s);
  EXPECT_LT(glm::distance(hero->Transform()->Position(), spring->Target()->Position()), 0.3f);
  EXPECT_FALSE(hero->Status()->Invincible());
  EXPECT_EQ(hero->CharacterLocomotion()->Physics()->GravityScale(), weight);
  EXPECT_EQ(spring->Position(), rest);
}

TEST_F(Terrain, NobodyThrowsAnothersHero) {
  Enter("120210101");
  Engine::RoomHub hub;
  const auto first = hub.AddPeer("1"), stranger = hub.AddPeer("2");
  hub.Deliver();
  first->CreateRoom("room");
  hub.Deliver();
  stranger->JoinRoom("room");
  hub.Deliver();
  const std::int32_t springId = Engine::FindObject<GimmickBehaviorSpring>()->ID();

  // The sender here is the stranger, since OtherMembers of one peer names the other. This call
  // must come first: once the call from the room's creator has made the hero invincible, a refusal
  // could no longer be told from a success.
  Engine::RemoteCalls::Run(hero->View(), "SyncGimmickSpringRPC", std::vector<Engine::CallValue>{springId}, *first->OtherMembers().at(0));
  EXPECT_EQ(Dojo::StateOf(hero), Dojo::State::Move);
  EXPECT_FALSE(hero->Status()->Invincible());
  Engine::RemoteCalls::Run(hero->View(), "SyncGimmickSpringRPC", std::vector<Engine::CallValue>{springId}, *stranger->OtherMembers().at(0));
  EXPECT_TRUE(hero->Status()->Invincible());
}

TEST_F(Terrain, APitSwallowsEnemiesAndGivesHeroesBack) {
  Enter("120110101");
  const auto pit = Engine::FindObject<GimmickBehaviorDeathArea>();
  const std::vector<vec2>& edge = pit->Polygon().Contour.Vertices;
  // The mean of the corners; the plane's y becomes the world's z below. Corners (0, 0), (4, 0),
  // (4, 2) and (0, 2) would give x = 2 and z = 1.
  const vec2 middle = std::accumulate(edge.begin(), edge.end(), vec2(0)) / static_cast<float>(edge.size());
  // Whoever falls passes its upper side.
  const Engine::Bounds bounds = pit->GetComponent<Engine::Collider>()->Bounds();
  const vec3 depth(middle.x, bounds.centre.y + bounds.extents.y - 0.5f, middle.y);

  // A flier hovers until it is knocked down.
  const Ref<Actor> walker = Call(false), flier = Call(true);
  for (const Ref<Actor>& enemy : {walker, flier}) enemy->Transform()->SetPosition(depth);
  driver.Frames(5);
  // An enemy that is gone and one that is merely dead both pass here.
  EXPECT_FALSE(walker && walker->IsAlive());
  ASSERT_TRUE(flier && flier->IsAlive());
  flier->Publish<ActorControllers::ChangeAnimation>(AnimationName::KnockUpStart);
  driver.Frames(5);
  EXPECT_FALSE(flier && flier->IsAlive());

  hero->Transform()->SetPosition(depth);
  driver.WaitUntil(
      "the hero's return", [this] { return glm::distance(hero->Transform()->Position(), hero->CheckPoint()) < 1; }, 1s);
  EXPECT_TRUE(hero->IsAlive());

  // So does the abyss beside the islands.
  const Ref<Actor> stray = Call(false);
  stray->Transform()->SetPosition({-30, 0, 20});
  driver.WaitUntil(
      "the stray's end", [&stray] { return !stray || !stray->IsAlive(); }, 5s);
}

}  // namespace
}  // namespace Radez::QV::Maps::Gimmicks
