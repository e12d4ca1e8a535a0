/*
 * Checks the records that a battle works with: a helper is packed, sealed and read back, a run
 * finds its players by index and account, and heroes and weapons turn their ids into rows, icons
 * and models. The records carry ids and look up the rows when they are asked, so a test fills the
 * tables first or expects a MissingRowException. Row order and the hand of a weapon are part of
 * what is promised here.
 */
#include "game/data/account/Users.h"
#include "game/data/battle/BattleRecords.h"

#include <gmock/gmock.h>

#include "game/data/battle/Skills.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/quests/Quests.h"
#include "game/net/Keychain.h"
#include "protocol/tables/Equips.h"
#include "tests/support/GameTables.h"

namespace Radez::QV::Models::Battle {
namespace {

using testing::ElementsAre;
using testing::SizeIs;

class BattleRecordsTest : public testing::Test {
protected:
  // The ids 10, 2 and 30 match rows that a later test gives. Packing does not need those rows, so
  // the helper also works with empty tables.
  static User Helper() {
    User user;
    user.AccountId = 0x0102030405060708;
    user.Name = "ノア";
    Hero hero;
    hero.HeroEvolutionId = 10;
    hero.SelectedHeroSkinId = 2;
    hero.NormalStatus.Hp = 900;
    hero.Weapon.EquipEvolutionId = 30;
    hero.Accessories.resize(2);
    user.Heroes = {hero};
    user.lastLoginedAt = 1'700'000'000;
    return user;
  }
  GameTables tables;
};

TEST_F(BattleRecordsTest, AHelperGoesBackToTheServerAsHeCame) {
  const User helper = Helper();
  const Engine::Bytes packed = Engine::Pack(helper);
  const std::string_view text = Engine::AsText(packed);
  EXPECT_EQ(text.find("comment"), text.npos) << "he has none, and not an empty one";
  EXPECT_LT(text.find("account_id"), text.find("last_logined_at"));

  // The key must be in the keychain before the helper is sealed. Opening him needs the same key
  // and the same number 110110101.
  Security::Keychain::SetUserKey(Protocol::PackUserKey(Engine::Bytes(256, std::byte{3})), 1);
  const Engine::Bytes sealed = helper.ToMsgPack(110110101);
  // Padding is added even to a full block: 40 bytes become 48, and 48 become 64.
  EXPECT_EQ(sealed.size(), (packed.size() / 16 + 1) * 16);
  // As the server reads it.
  const Engine::Bytes opened = Protocol::Decrypt(sealed, Security::Keychain::Of(Protocol::KeyOwner::Player), 110110101);
  EXPECT_EQ(opened, packed);
  const auto read = Engine::Unpack<Protocol::Battle::User>(opened);
  EXPECT_FALSE(read.Comment);
  EXPECT_THAT(read.Heroes.at(0).Accessories, SizeIs(2));
  EXPECT_EQ(Engine::Pack(read), packed);

  Protocol::Battle::User talker;
  talker.Comment = "";
  EXPECT_EQ(Engine::Unpack<User>(Engine::Pack(talker)).Comment, "");
}

TEST_F(BattleRecordsTest, ARunKnowsItsPlayers) {
  Quest quest;
  quest.Users.resize(3);
  for (std::uint64_t i = 0; i < 3; ++i) quest.Users[i].AccountId = i + 1;
  quest.MyIndex = 1;
  quest.Helper = Helper();
  // The pointers are compared, so the lists must refer to the quest's own users and not to copies.
  // The helper comes last.
  EXPECT_THAT(quest.AllUsers(), ElementsAre(&quest.Users[0], &quest.Users[1], &quest.Users[2], &*quest.Helper));
  EXPECT_THAT(quest.OtherUsers(), ElementsAre(&quest.Users[0], &quest.Users[2]));
  EXPECT_EQ(quest.Get(3), &quest.Users[2]);
  EXPECT_FALSE(quest.Get(quest.Helper->AccountId));

  Engine::Bytes mine = quest.My().AccoutIDBytes();
  EXPECT_EQ(mine[0], std::byte{2});
  EXPECT_TRUE(quest.IsMyAccount(mine));
  // Only the first eight bytes are compared, so a longer buffer still matches, while seven bytes
  // or none do not.
  mine.push_back(std::byte{1});
  EXPECT_TRUE(quest.IsMyAccount(mine));
  EXPECT_FALSE(quest.IsMyAccount(std::span(mine).first(7)));
  EXPECT_FALSE(quest.IsMyAccount({}));
  // Index 3 is one past the three users: asking about an account then just says no, but asking for
  // the player himself throws.
  quest.MyIndex = 3;
  EXPECT_FALSE(quest.IsMyAccount(mine));
  EXPECT_THROW(quest.My(), std::out_of_range);
  EXPECT_THROW(User().LeaderHero(), std::out_of_range);

  const Quest alone = Quest::Dummy(2);
  EXPECT_EQ(alone.Difficulty, 2);
  EXPECT_EQ(alone.TargetQuest()->BossLevel, 1);
  EXPECT_TRUE(alone.QuestEnemies().empty());
  EXPECT_THROW(quest.TargetQuest(), MissingRowException);
}

TEST_F(BattleRecordsTest, HeroesKeepTheRowsThatTheBattleBeganWith) {
  tables.Give<Protocol::Hero>({{.Id = 1, .HeroPersonalId = 12, .JobType = 3}});
  tables.Give<Protocol::HeroSkin>({{.Id = 1, .SkinCode = 45, .BoneType = 3}, {.Id = 2, .SkinCode = 46, .BoneType = 4}});
  Protocol::HeroEvolution stage;
  stage.Id = 10;
  stage.HeroId = stage.DefaultHeroSkinId = 1;
  tables.Give(std::vector{stage});
  tables.Give<Protocol::Skill>({{.Id = 5, .SkillType = 2}, {.Id = 6, .SkillType = 3}, {.Id = 8, .SkillType = 2}});
  tables.Give<Protocol::HeroEvolutionSkill>({{.HeroEvolutionId = 10, .SkillId = 5}, {.HeroEvolutionId = 10, .SkillId = 6}});
  // Skill 5 has two rows, and their icons 1 and 2 are expected in the order given, though the ids
  // are 7 and 3. Skill 8 belongs to the weapon and follows.
  tables.Give<Protocol::ActiveSkill>(
      {{.Id = 7, .SkillId = 5, .Icon = 1}, {.Id = 3, .SkillId = 5, .Icon = 2}, {.Id = 4, .SkillId = 8, .Icon = 3}});
  Protocol::EquipEvolution weapon;
  weapon.Id = 30;
  tables.Give(std::vector{weapon});
  tables.Give<Protocol::EquipEvolutionSkill>({{.EquipEvolutionId = 30, .SkillId = 8}});
  std::vector<Protocol::Attack> attacks(4);
  for (std::size_t i = 0; i < 4; ++i) {
    // Attack 5 belongs to job 4 and must drop out; the others have to come back sorted by id.
    attacks[i].Id = std::array{12, 3, 5, 7}[i];
    attacks[i].JobType = i == 2 ? 4 : 3;
  }
  tables.Give(attacks);

  const Hero hero = Helper().Heroes[0];
  std::vector<std::uint32_t> ids;
  for (const auto attack : hero.AttackHitData()) ids.push_back(attack->Id);
  EXPECT_THAT(ids, ElementsAre(3, 7, 12));
  EXPECT_TRUE(hero.FeverAttackHitData().empty());
  EXPECT_THAT(hero.ActiveSkillButtonIconNames(),
              ElementsAre(testing::HasSubstr("skic_00001"), testing::HasSubstr("skic_00002"), testing::HasSubstr("skic_00003")))
      << "the last is his weapon's";
  // The chosen skin 2 supplies bone type 4 and skin code 46; the stage's default skin would give
  // 003 and 45.
  EXPECT_THAT(hero.ModelAssetBundleName(), testing::HasSubstr("ch_0012_004_00000046")) << "as he is dressed";
  EXPECT_EQ(hero.IconAssetBundleName(), hero.HeroEvolution()->IconAssetBundleName()) << "as he always looks";

  // This hero has looked up his stage before and keeps it when the table is emptied. A newly made
  // one has nothing to keep and throws.
  tables.Give(std::vector<Protocol::HeroEvolution>());
  EXPECT_EQ(hero.HeroEvolution()->Id, 10u);
  EXPECT_THROW(Helper().Heroes[0].HeroEvolution(), MissingRowException);
}

TEST_F(BattleRecordsTest, WeaponsLieInTheHandsOfTheirKind) {
  struct Case {
    std::uint8_t type;
    std::vector<std::string> models;
  };
  tables.Give<Protocol::EquipSkin>({{.Id = 8, .EquipType = 1, .SkinCode = 21}});  // the look of another kind
  Protocol::EquipEvolution stage;
  stage.Id = 30;
  tables.Give(std::vector{stage});
  // The equip's type decides the hands, and the skin supplies the name, hence 01 throughout. The
  // ending 1 is the right hand and 2 the left: type 3 has both, type 6 the left alone, and the
  // unknown 99 has no model at all.
  for (const Case& each :
       {Case{1, {"we_01_00021_1"}}, {3, {"we_01_00021_1", "we_01_00021_2"}}, {6, {"we_01_00021_2"}}, {9, {"we_01_00021_1"}}, {99, {}}}) {
    tables.Give<Protocol::Equip>({{.EquipType = each.type}});
    Equip weapon;
    EXPECT_FALSE(weapon.EquipEvolution());
    EXPECT_THROW(weapon.IconAssetBundleName(), MissingRowException);
    weapon.EquipEvolutionId = 30;
    weapon.SelectedEquipSkinId = 8;
    std::vector<std::string> models;
    for (const auto& model : weapon.WeaponModelAssetBundleDescriptors()) {
      const std::string& path = model->Path();
      models.push_back(path.substr(path.find("we_"), 13));
    }
    EXPECT_EQ(models, each.models) << int{each.type};
    EXPECT_FALSE(weapon.WeaponCueSheetAssetBundleName().empty());
  }
}

}  // namespace
}  // namespace Radez::QV::Models::Battle
