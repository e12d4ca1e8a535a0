/*
 * Takes an effect pool through its whole life, from a preload with nothing to do over import,
 * spawning and return to both ways of clearing, on a small content folder written by the test
 * itself.
 */
#include "game/battle/effects/EffectSpawners.h"

#include <gtest/gtest.h>

#include "engine/data/content/BuiltIn.h"
#include "tests/support/ContentFolder.h"

namespace Radez::QV::EffectControllers {
namespace {

TEST(EffectSpawners, FillTheirPoolsByTheFirstSettingAndClearWhatTheyAreTold) {
  const Engine::ContentFolder content;
  content.Write("templates/Spark.yaml", "name: Spark");
  content.Write("resources/Sparks.yaml", R"(
type: EffectPackage
contents: [setting: {effect: {template: Spark}, preloadingCount: 3}, setting: {effect: {template: Spark}, preloadingCount: 9}])");
  int preloads = 0;
  EffectSpawners::PreloadAsync().Subscribe([&] { ++preloads; });
  EXPECT_EQ(preloads, 1) << "with nothing to do, at once";

  const auto package = Engine::BuiltIn::Load<EffectPackage>("Sparks");
  const Ref<SceneObject> spark = package->Contents()[0].setting->Effect();
  EffectSpawners::Import(package);
  EffectSpawners::PreloadAsync().Subscribe([&] { ++preloads; });
  Engine::FrameLoop::Steps(3, Seconds(0.1));
  EXPECT_EQ(preloads, 2);

  const PoolableEffectSpawnerPtr spawner = EffectSpawners::Get(spark);
  const auto kept = EffectSpawners::Spawn(spark), returned = EffectSpawners::Spawn(spark);
  returned->ReturnToPool();
  // The first entry's 3 were preloaded, not the second's 9; two went out and one came back, so 1
  // is out and 3 - 2 + 1 = 2 rest.
  EXPECT_EQ(std::pair(spawner->SpawnedCount(), kept->Pool()->RestingCount()), std::pair(1, 2));
  EffectSpawners::Clear(false);
  Engine::FrameLoop::Steps(1, Seconds(0.1));
  EXPECT_TRUE(kept && !returned);
  EXPECT_FALSE(EffectSpawners::Get(spark)->Setting()) << "the next one is made on the spot";
  // The spawner held since before the clearing still has kept out, and true makes it destroy that
  // one as well.
  spawner->Clear(true);
  Engine::FrameLoop::Steps(1, Seconds(0.1));
  EXPECT_FALSE(kept);
}

}  // namespace
}  // namespace Radez::QV::EffectControllers
