/*
 * Checks the life of pooled objects: made, preloaded, rented, returned, cleared and destroyed.
 * Spark writes each callback into a journal, so a test can compare the order of calls as text. The
 * pools belong to the fixture and are new for each test.
 */
#include "game/foundation/objects/ObjectPools.h"

#include <gtest/gtest.h>

#include "engine/core/Scenes.h"
#include "tests/support/Trace.h"

namespace Radez::QV::ObjectPooling {
namespace {

// Global, because the pool creates the Sparks itself and nobody can hand them a journal.
Trace journal;

class Spark : public Poolable<Spark> {
  void AwakeByObjectPool() override { journal.Add("awake"); }
  void OnDestroyByObjectPool() override { journal.Add("destroy"); }
  void OnEnableByObjectPool() override { journal.Add("enable"); }
  void OnDisableByObjectPool() override { journal.Add("disable"); }
  void OnPreloadByObjectPool() override { journal.Add("preload"); }
};

class Pools : public testing::Test {
protected:
  void SetUp() override {
    fire->SetActive(false);
    // The journal outlives a test, so what the one before left behind is thrown away.
    journal.Take();
  }
  Ref<SceneObject> fire = Engine::NewObject("fire");
  ObjectPools<Spark> pools;
};

TEST_F(Pools, TellTheirObjectsWhatHappensToThem) {
  const auto pool = pools.GetPool(fire);
  Trace loading;
  // Three objects, two at a time: two are made at once and the third in a later frame.
  loading.Follow(pool->Preload(3, 2));
  EXPECT_EQ(journal.Take(), "awake preload awake preload");
  Engine::FrameLoop::Steps(2);
  EXPECT_EQ(journal.Take(), "awake preload");
  EXPECT_EQ(loading.Take(), ". |");

  const Ref<Spark> first = pools.Rent(fire);
  EXPECT_FALSE(first->IsPooledInstance());
  EXPECT_TRUE(first->Host()->ActiveSelf());
  first->ReturnToPool();
  EXPECT_FALSE(first->Host()->ActiveSelf());
  EXPECT_EQ(journal.Take(), "enable disable");
  EXPECT_NE(pools.Rent(fire), first);  // it rests for the shortest time
  pools.Clear();
  // The "enable" comes from the rent just above. Of the three objects two were resting and are
  // destroyed, while the rented one is left alone.
  EXPECT_EQ(journal.Take(), "enable destroy destroy");
  EXPECT_EQ(pools.Rent({}), Ref<Spark>());
}

TEST_F(Pools, KeepTheCopiesOfEachTemplateApart) {
  const Ref<SceneObject> ice = Engine::NewObject("ice");
  pools.Rent(fire)->ReturnToPool();
  EXPECT_EQ(pools.Rent(ice)->Name(), "ice");
}

TEST_F(Pools, NeverGiveOneObjectToTwoNorOneThatIsGone) {
  const Ref<Spark> spark = pools.Rent(fire);
  spark->ReturnToPool();
  {
    // The second return is refused with one log entry. Accepted, it would put the object in the
    // pool twice, and the two rents below would both get it.
    Engine::Log::Recording log;
    spark->ReturnToPool();
    EXPECT_EQ(log.Take().size(), 1u);
  }
  EXPECT_EQ(pools.Rent(fire), spark);
  EXPECT_NE(pools.Rent(fire), spark);

  spark->ReturnToPool();
  // Destruction takes effect with the next frame. A rent before that must already avoid the dying
  // object, or other would be gone after the step.
  Engine::Destroy(spark->Host());
  const Ref<Spark> other = pools.Rent(fire);
  Engine::FrameLoop::Step();
  EXPECT_TRUE(other);
  other->ReturnToPool();
  Engine::Destroy(other->Host());
  Engine::FrameLoop::Step();
  EXPECT_TRUE(pools.Rent(fire));
}

TEST_F(Pools, TakeBackWhatWasRentedBeforeTheyWereCleared) {
  const Ref<Spark> spark = pools.Rent(fire);
  pools.Clear();
  // A late return is accepted, but the next rent gives a different object.
  spark->ReturnToPool();
  EXPECT_TRUE(spark->IsPooledInstance());
  EXPECT_NE(pools.Rent(fire), spark);
}

}  // namespace
}  // namespace Radez::QV::ObjectPooling
