#include "game/data/Table.h"

#include <gmock/gmock.h>

#include "engine/data/Crypto.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "protocol/tables/Heroes.h"
#include "tests/support/GameTables.h"

namespace Radez::QV::Models {
namespace {

struct TestStage;
struct TestHero : Protocol::Hero {
  RowList<TestStage> Stages() const;
  RowPtr<TestStage> FirstStage() const;
};
struct TestStage : Protocol::HeroEvolution {
  RowPtr<TestHero> Hero() const { return Table<TestHero>::First<&TestHero::Id>(HeroId); }
};
RowList<TestStage> TestHero::Stages() const { return Table<TestStage>::Every<&TestStage::HeroId>(Id); }
RowPtr<TestStage> TestHero::FirstStage() const { return Table<TestStage>::First<&TestStage::HeroId>(Id); }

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

TEST_F(TableTest, IsNotReadAgainUntilItIsReplacedAlsoWhenItHasNoRows) {
  Give<TestStage>(std::vector<Protocol::HeroEvolution>{});
  EXPECT_TRUE(Table<TestStage>::All().empty());
  Engine::WriteFile(GameTables::FileOf<TestStage>(), "damaged");
  EXPECT_TRUE(Table<TestStage>::All().empty());
  Give<TestStage>(std::vector{StageOf(3, 7)});
  EXPECT_EQ(Table<TestStage>::All().size(), 1u);
}

TEST_F(TableTest, RowsOutliveTheirTableAndLeadToTheNewOnes) {
  Give<TestHero>(std::vector{HeroOf(7)});
  Give<TestStage>(std::vector{StageOf(1, 7)});
  const RowPtr<TestHero> hero = Table<TestHero>::First<&TestHero::Id>(7);
  const RowPtr<TestStage> stage = hero->FirstStage();
  EXPECT_EQ(stage->Hero(), hero);
  EXPECT_EQ(hero->Stages()[0], stage);

  Give<TestStage>(std::vector{StageOf(1, 8), StageOf(4, 7)});
  EXPECT_EQ(hero->FirstStage()->Id, 4u);
  EXPECT_EQ(stage->HeroId, 7u) << "whoever keeps a row keeps it as it was";

  Give<TestStage>(std::vector<Protocol::HeroEvolution>{});
  EXPECT_FALSE(hero->FirstStage());
  try {
    [[maybe_unused]] const auto id = hero->FirstStage()->Id;
    FAIL();
  } catch (const MissingRowException& error) {
    EXPECT_THAT(error.what(), testing::AllOf(testing::HasSubstr("HeroEvolutions"), testing::HasSubstr("7")));
  }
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
