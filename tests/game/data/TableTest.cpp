#include "game/data/Table.h"

#include <gtest/gtest.h>

#include "engine/data/Crypto.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "protocol/tables/Heroes.h"
#include "tests/support/GameTables.h"

namespace Radez::QV::Models {
namespace {

struct TestStage;
struct TestHero : Row<Protocol::Hero> {
  RowList<TestStage> Stages() const { return Every<TestStage, &Protocol::HeroEvolution::HeroId>(Id); }
  RowPtr<TestStage> FirstStage() const { return First<TestStage, &Protocol::HeroEvolution::HeroId>(Id); }
  RowPtr<TestStage> NeededStage() const { return Need<TestStage, &Protocol::HeroEvolution::HeroId>(Id); }
};
struct TestStage : Row<Protocol::HeroEvolution> {
  RowPtr<TestHero> Hero() const { return First<TestHero, &Protocol::Hero::Id>(HeroId); }
};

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
  // As the server's writer does it, for tables that no room of the game has registered.
  template <class TableRow, class Row>
  void Give(const std::vector<Row>& rows) {
    tables.Give(rows);
    Table<TableRow>::ClearCache();
  }
};

TEST_F(TableTest, IsReadOnceAndLooksRowsUpInTheOrderOfTheFile) {
  EXPECT_TRUE(Table<TestStage>::All().empty());
  Give<TestStage>(std::vector{StageOf(3, 7), StageOf(1, 8), StageOf(2, 7)});
  const RowList<TestStage> all = Table<TestStage>::All();
  ASSERT_EQ(all.size(), 3u);
  EXPECT_EQ(Table<TestStage>::All()[0], all[0]);
  const RowList<TestStage> stages = Table<TestStage>::Every<&TestStage::HeroId>(7);
  ASSERT_EQ(stages.size(), 2u);
  EXPECT_EQ(stages[0]->Id, 3u);
  EXPECT_EQ(stages[1]->Id, 2u);
  EXPECT_FALSE(Table<TestStage>::First<&TestStage::Id>(9));
}

TEST_F(TableTest, RelationsFollowTheVersionOfTheOtherTableAndRowsOutliveTheirs) {
  Give<TestHero>(std::vector{HeroOf(7), HeroOf(8)});
  Give<TestStage>(std::vector{StageOf(1, 7)});
  const RowPtr<TestHero> hero = Table<TestHero>::First<&Protocol::Hero::Id>(7);
  const RowPtr<TestStage> stage = hero->FirstStage();
  EXPECT_EQ(stage->Hero(), hero);
  EXPECT_EQ(hero->Stages()[0], stage);

  Give<TestStage>(std::vector{StageOf(1, 8), StageOf(4, 7)});
  EXPECT_EQ(hero->FirstStage()->Id, 4u);
  EXPECT_EQ(stage->HeroId, 7u) << "whoever keeps a row keeps it as it was";
  EXPECT_THROW(
      {
        Give<TestStage>(std::vector<Protocol::HeroEvolution>{});
        hero->NeededStage();
      },
      MissingRowException);

  const std::weak_ptr<const TestHero> old = hero;
  const RowPtr<TestHero> other = Table<TestHero>::First<&Protocol::Hero::Id>(8);
  Table<TestStage>::ClearCache();
  Table<TestHero>::ClearCache();
  EXPECT_FALSE(old.expired());
}

TEST_F(TableTest, ThatCannotBeReadIsAskedOfTheServerAgain) {
  Give<TestHero>(std::vector{HeroOf(7)});
  Engine::WriteFile(GameTables::FileOf<Protocol::Hero>(), "damaged");
  Table<TestHero>::ClearCache();
  EXPECT_ANY_THROW(Table<TestHero>::All());
  EXPECT_FALSE(SyncableVersions::Master().Get("h"));
  EXPECT_EQ(Serialization::PlayerPrefsSerializer::GetString("Syncable.MasterVersions"), "");
  EXPECT_ANY_THROW(Table<TestHero>::All()) << "a failure never looks like an empty table";

  Give<TestHero>(std::vector{HeroOf(7)});
  EXPECT_TRUE(Table<TestHero>::ValidateCache(Engine::Sha256(Engine::ReadFile(GameTables::FileOf<Protocol::Hero>()))));
  EXPECT_FALSE(Table<TestHero>::ValidateCache(Engine::Bytes(32)));
  EXPECT_FALSE(SyncableVersions::Master().Get("h"));
}

TEST(SyncableVersionTest, ReadsAndWritesItsPairs) {
  const auto read = [](std::string_view stored) {
    Serialization::PlayerPrefsSerializer::SetString("key", stored);
    return SyncableVersion("key").ToString();
  };
  const Engine::TemporaryFolders folders;
  EXPECT_EQ(read(""), "");
  EXPECT_EQ(read("a=1,,b=FF"), "a=1,b=ff");
  EXPECT_EQ(read("a,a=1=2,=5,c=xyz,d=ffffffff"), "=5,d=ffffffff");
  SyncableVersion versions("key");
  versions.Set("h", "0");
  versions.Set("h", "");
  EXPECT_EQ(versions.Get("h"), 0u);
  EXPECT_THROW(versions.Set("h", "1g"), Engine::FormatError);
  EXPECT_THROW(versions.Set("h", "100000000"), Engine::FormatError);
  EXPECT_FALSE(versions.Remove("gl"));
}

}  // namespace
}  // namespace Radez::QV::Models
