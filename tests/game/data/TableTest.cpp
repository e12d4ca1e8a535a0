/*
 * Checks how tables are read from their files, looked up, replaced and dropped when damaged, and
 * how the stored versions follow. A table is read when first asked for and then kept until it is
 * given anew or its cache is cleared. Rows hold ids rather than fixed links, so going from one row
 * to another looks into the table of that moment.
 */
#include "game/data/Table.h"

#include <gmock/gmock.h>

#include "engine/data/Crypto.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "tests/support/GameTables.h"

namespace Radez::QV::Models {
namespace {

Protocol::Hero HeroOf(std::uint32_t id) {
  Protocol::Hero hero;
  hero.Id = id;
  return hero;
}
Protocol::HeroEvolution StageOf(std::uint32_t id, std::uint32_t hero) {
  Protocol::HeroEvolution stage;
  stage.Id = id;
  stage.HeroId = hero;
  return stage;
}

class TableTest : public testing::Test {
protected:
  GameTables tables;
};

TEST_F(TableTest, IsReadOnceAndLooksRowsUpInTheOrderOfTheFile) {
  EXPECT_TRUE(HeroEvolutions::All().empty());
  tables.Give(std::vector{StageOf(3, 7), StageOf(1, 8), StageOf(2, 7)});
  const RowList<HeroEvolution> all = HeroEvolutions::All();
  ASSERT_EQ(all.size(), 3u);
  EXPECT_EQ(HeroEvolutions::All()[0], all[0]);
  const RowList<HeroEvolution> stages = HeroEvolutions::Every<&HeroEvolution::HeroId>(7);
  ASSERT_EQ(stages.size(), 2u);
  // Rows 3 and 2 come back as they stand in the file, not sorted by id.
  EXPECT_EQ(stages[0]->Id, 3u);
  EXPECT_EQ(stages[1]->Id, 2u);
  EXPECT_FALSE(HeroEvolutions::First<&HeroEvolution::Id>(9));
}

TEST_F(TableTest, IsNotReadAgainUntilItIsReplacedAlsoWhenItHasNoRows) {
  tables.Give(std::vector<Protocol::HeroEvolution>{});
  EXPECT_TRUE(HeroEvolutions::All().empty());
  Engine::WriteFile(GameTables::FileOf<HeroEvolution>(), "damaged");
  EXPECT_TRUE(HeroEvolutions::All().empty());
  tables.Give(std::vector{StageOf(3, 7)});
  EXPECT_EQ(HeroEvolutions::All().size(), 1u);
}

TEST_F(TableTest, RowsOutliveTheirTableAndLeadToTheNewOnes) {
  tables.Give(std::vector{HeroOf(7)});
  tables.Give(std::vector{StageOf(1, 7)});
  const RowPtr<Hero> hero = Heroes::First<&Hero::Id>(7);
  const RowPtr<HeroEvolution> stage = hero->HeroEvolutions().First();
  EXPECT_EQ(stage->Hero(), hero);
  EXPECT_EQ(hero->HeroEvolutions()[0], stage);

  // Stage 1 now belongs to hero 8, so the old hero row finds stage 4, while the stage row held
  // from before still names hero 7.
  tables.Give(std::vector{StageOf(1, 8), StageOf(4, 7)});
  EXPECT_EQ(hero->HeroEvolutions().First()->Id, 4u);
  EXPECT_EQ(stage->HeroId, 7u) << "whoever keeps a row keeps it as it was";

  tables.Give(std::vector<Protocol::Hero>{});
  EXPECT_FALSE(stage->Hero());
  try {
    // An empty row pointer can be tested, but following it throws, and the message names the table
    // and the id that was sought.
    [[maybe_unused]] const auto rarity = stage->Hero()->Rarity;
    FAIL();
  } catch (const MissingRowException& error) {
    EXPECT_THAT(error.what(), testing::AllOf(testing::HasSubstr("Heroes"), testing::HasSubstr("7")));
  }
}

TEST_F(TableTest, ThatCannotBeReadIsAskedOfTheServerAgain) {
  tables.Give(std::vector{HeroOf(7)});
  Engine::WriteFile(GameTables::FileOf<Protocol::Hero>(), "damaged");
  // The rows may already be in memory, so the damaged file is noticed only once the cache is
  // cleared. The failed read gives an empty list and also drops the version.
  Heroes::ClearCache();
  EXPECT_TRUE(Heroes::All().empty());
  EXPECT_FALSE(SyncableVersions::Master().Get("h"));
  EXPECT_EQ(Serialization::PlayerPrefsSerializer::GetString("Syncable.MasterVersions"), "");

  tables.Give(std::vector{HeroOf(7)});
  Engine::DeleteIfThere(GameTables::FileOf<Protocol::Hero>());
  Reloader::ForgetDamaged();
  EXPECT_FALSE(SyncableVersions::Master().Get("h"));

  tables.Give(std::vector{HeroOf(7)});
  EXPECT_TRUE(Heroes::ValidateCache(Engine::Sha256(Engine::ReadFile(GameTables::FileOf<Protocol::Hero>()))));
  // A hash that does not match the file drops the version as well, even though the file itself can
  // be read.
  EXPECT_FALSE(Heroes::ValidateCache(Engine::Bytes(32)));
  EXPECT_FALSE(SyncableVersions::Master().Get("h"));
}

TEST_F(TableTest, OfTheDeviceAloneStartsAnewWhenItCannotBeRead) {
  Engine::WriteFile(UserHeroEquips::BinaryPath(), "damaged");
  EXPECT_TRUE(UserHeroEquips::All().empty());
  EXPECT_FALSE(std::filesystem::exists(UserHeroEquips::BinaryPath()));
}

TEST(SyncableVersionTest, ReadsAndWritesItsPairs) {
  const auto read = [](std::string_view stored) {
    Serialization::PlayerPrefsSerializer::SetString("key", stored);
    return SyncableVersion("key").ToString();
  };
  const Engine::TemporaryFolders folders;
  EXPECT_EQ(read(""), "");
  // Values are hexadecimal and come out in lower case, and empty entries are skipped. In the next
  // line "a", "a=1=2" and "c=xyz" are dropped, while an empty key is kept.
  EXPECT_EQ(read("a=1,,b=FF"), "a=1,b=ff");
  EXPECT_EQ(read("a,a=1=2,=5,c=xyz,d=ffffffff"), "=5,d=ffffffff");
  SyncableVersion versions("key");
  versions.Set("h", "0");
  versions.Set("h", "");
  EXPECT_EQ(versions.Get("h"), 0u);
  EXPECT_THROW(versions.Set("h", "1g"), Engine::FormatError);
  // This is 2 to the power of 32, one more than the ffffffff read above. Set throws on a bad
  // value, whereas reading stored text passes over it.
  EXPECT_THROW(versions.Set("h", "100000000"), Engine::FormatError);
  EXPECT_FALSE(versions.Remove("gl"));
}

}  // namespace
}  // namespace Radez::QV::Models
