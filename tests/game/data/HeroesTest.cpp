/*
 * Checks how heroes pass through their stages and what follows from the stage, skin, job, weapon
 * and town: names, asset paths, skills, attack, parties and stories. The fixture gives two heroes,
 * their skins and one curve of experience; each test adds the rows it needs and reads them back
 * through the models. Many rows are given out of order or twice on purpose, since the first or the
 * last match, or the order of the rows, is what is being checked. A row pointer held over a new
 * Give still shows the old row.
 */
#include "game/data/heroes/Heroes.h"

#include <gmock/gmock.h>

#include "game/data/account/Users.h"
#include "game/data/battle/Skills.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/HeroGrowth.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/heroes/UserParties.h"
#include "game/data/town/Town.h"
#include "tests/support/GameTables.h"

namespace Radez::QV::Models {
namespace {

using testing::ElementsAre;

// Both curve values are set because the tests reckon levels with them; the experience id 1 points
// to the curve that the fixture gives.
Protocol::HeroEvolution StageOf(std::uint32_t id, std::uint16_t hero, std::uint8_t level, std::uint16_t skin = 1) {
  Protocol::HeroEvolution stage;
  stage.Id = id;
  stage.HeroId = hero;
  stage.EvolutionLevel = level;
  stage.DefaultHeroSkinId = skin;
  stage.HeroLevelupExpId = 1;
  stage.EnhanceCurveCoefficient = 1;
  return stage;
}

class HeroesTest : public testing::Test {
protected:
  HeroesTest() {
    tables.Give<Protocol::Hero>({{.Id = 1, .HeroPersonalId = 12, .Rarity = 3, .JobType = 3, .ElementType = 1}, {.Id = 2, .JobType = 6}});
    tables.Give<Protocol::HeroSkin>({{.Id = 1, .SkinCode = 45, .BoneType = 3, .MotionCode = 7}, {.Id = 2, .SkinCode = 46}});
    Protocol::HeroLevelupExp curve;
    curve = {{.Id = 1, .MaxLevel = 10, .TotalExp = 900, .CurveCoefficient = 0.5f}};
    tables.Give<Protocol::HeroLevelupExp>({curve});
  }
  static RowPtr<HeroEvolution> Stage(std::uint32_t id) { return HeroEvolutions::First<&HeroEvolution::Id>(id); }
  // The hero's stage in which the last new skin comes, when his stages wear these.
  std::uint32_t SkinChangedWith(std::initializer_list<std::uint16_t> skins) {
    // A stage's level is also its id, so the number returned is a position in the list. The whole
    // table is replaced on each call.
    std::vector<Protocol::HeroEvolution> stages;
    for (const std::uint16_t skin : skins) {
      const auto level = static_cast<std::uint8_t>(stages.size());
      stages.push_back(StageOf(level, 1, level, skin));
    }
    tables.Give(stages);
    return Heroes::All()[0]->SkinChangedEvolution()->Id;
  }
  GameTables tables;
};

TEST_F(HeroesTest, PassThroughTheirStages) {
  // Hero 1 has two stages of level 0, 10 and 14, and two of level 2, 12 and 13. Stage 20 has a
  // higher level but belongs to hero 2, so it must not count. His rarity of 3 and the last level
  // of 2 make 5.
  tables.Give(
      std::vector{StageOf(12, 1, 2), StageOf(20, 2, 3), StageOf(10, 1, 0), StageOf(11, 1, 1), StageOf(13, 1, 2), StageOf(14, 1, 0)});
  const RowPtr<Hero> hero = Heroes::First<&Hero::Id>(1);
  EXPECT_EQ(hero->MaxRarity(), 5);
  EXPECT_EQ(hero->OriginalEvolution()->Id, 10u);
  EXPECT_EQ(Stage(10)->NextHeroEvolution()->Id, 11u);
  EXPECT_EQ(Stage(11)->NextHeroEvolution()->Id, 12u);
  EXPECT_EQ(Stage(10)->MaxHeroEvolution()->Id, 13u) << "the later one of two last stages";
  EXPECT_FALSE(Stage(13)->NextHeroEvolution());
  // Stage 13 is the last one and has no next, but stage 12 is not, and as there is no level 3 to
  // follow it, the search throws.
  EXPECT_THROW(Stage(12)->NextHeroEvolution(), MissingRowException);
  EXPECT_EQ(Stage(12)->Rarity(), 5);

  EXPECT_EQ(SkinChangedWith({1, 1, 2}), 2u);
  // Wearing the same new skin for longer moves nothing, and neither does going back to the first
  // skin in the next case. Where the skin stays the same, the answer is the first stage.
  EXPECT_EQ(SkinChangedWith({1, 2, 2}), 1u);
  EXPECT_EQ(SkinChangedWith({1, 2, 1}), 1u);
  EXPECT_EQ(SkinChangedWith({1, 1, 1}), 0u);
}

TEST_F(HeroesTest, AHeroWithoutAStageIsACatchableError) {
  const RowPtr<Hero> hero = Heroes::First<&Hero::Id>(2);
  // Asking for the stage itself gives null, while whatever needs a stage to reckon with throws.
  EXPECT_FALSE(hero->OriginalEvolution());
  EXPECT_THROW(hero->MaxRarity(), MissingRowException);
  EXPECT_THROW(hero->ModelAssetBundleName(), MissingRowException);
}

TEST_F(HeroesTest, HaveNamesAndTheFirstThatOfThePlayer) {
  EXPECT_EQ(Heroes::JobName(6), "Words/Job_Archer");
  EXPECT_EQ(Heroes::JobName(9), "Words/Job_HeavyGunner");
  // The names are joined so that one comparison shows that all of them are empty.
  EXPECT_EQ(Heroes::JobName(10) + Heroes::JobName(99) + Heroes::ElementName(0) + Heroes::ElementName(7), "");
  EXPECT_EQ(Heroes::DisplayName(1, "Own"), "Own");
  tables.Give<Protocol::UserProfile>({{.Name = "Player"}});
  // Hero 1 bears the player's name once there is a profile; until then, and for hero 2, the given
  // name is used.
  EXPECT_EQ(Heroes::DisplayName(1, "Own"), "Player");
  EXPECT_EQ(Heroes::DisplayName(2, "Own"), "Own");
}

TEST_F(HeroesTest, AreShownInTheirSkinWithTheWeaponOfTheirJob) {
  tables.Give(std::vector{StageOf(10, 1, 0)});
  const RowPtr<Hero> hero = Heroes::First<&Hero::Id>(1);
  // The parts are the hero's personal id 12, the bone type 3 and the skin code 45, padded with
  // zeros to four, three and eight digits.
  EXPECT_EQ(hero->ModelAssetBundleName(), "artassets/models/characters/quelms/ch_0012_003_00000045.quelm");
  EXPECT_EQ(hero->AnimatorControllerAssetBundleName(), "artassets/animations/characters/animationcontrollers/007_003.controller");
  EXPECT_EQ(Stage(10)->IconAssetBundleName(), "artassets/textures/characters/icch_0012_003_00000045_01.png");

  // In which hands the weapons of each job lie, for heroes without one of their own and for equipment.
  const auto handsOf = [](std::uint8_t job) {
    // Hides the hero of the test on purpose or not, this one has nothing but a job, as the skin
    // below has nothing but a type. Before the stroke stand the hands of the hero's default
    // weapons, after it those of the equipment.
    Hero hero;
    hero.JobType = job;
    EquipSkin skin;
    skin.EquipType = job;
    return std::string(hero.DefaultRightWeaponModelAssetBundleName().empty() ? "" : "r") +
           (hero.DefaultLeftWeaponModelAssetBundleName().empty() ? "" : "l") + "/" +
           (skin.RightWeaponModelAssetBundleName().empty() ? "" : "r") + (skin.LeftWeaponModelAssetBundleName().empty() ? "" : "l");
  };
  std::vector<std::string> hands;
  for (const std::uint8_t job : {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 99}) hands.push_back(handsOf(job));
  EXPECT_THAT(hands, ElementsAre("r/r", "r/r", "rl/rl", "rl/rl", "r/r", "l/l", "rl/rl", "r/r", "r/r", "/", "/"));
  EXPECT_EQ(hero->WeaponModelAssetBundleDescriptors().at(1)->Path(), "artassets/models/weapons/quelms/we_03_00011_2.quelm");
}

TEST_F(HeroesTest, KnowTheSkillsOfTheirStageAndOfTheLastOne) {
  tables.Give(std::vector{StageOf(10, 1, 0), StageOf(11, 1, 1)});
  tables.Give<Protocol::Skill>(
      {{.Id = 1, .SkillType = 1}, {.Id = 2, .SkillType = 2}, {.Id = 3, .SkillType = 3}, {.Id = 4, .SkillType = 4}});
  tables.Give<Protocol::HeroEvolutionSkill>({{.Id = 1, .HeroEvolutionId = 10, .SkillId = 4},
                                             {.Id = 2, .HeroEvolutionId = 10, .SkillId = 2},
                                             {.Id = 3, .HeroEvolutionId = 10, .SkillId = 3},
                                             {.Id = 4, .HeroEvolutionId = 11, .SkillId = 2},
                                             {.Id = 5, .HeroEvolutionId = 11, .SkillId = 2}});
  EXPECT_THAT(Ids(Stage(10)->GetActiveSkills()), ElementsAre(2));
  // Types 3 and 4 both count as passive here, in the order of the stage's rows. Asking for the
  // type Passive itself gives type 3 alone.
  EXPECT_THAT(Ids(Stage(10)->GetPassiveSkills()), ElementsAre(4, 3));
  EXPECT_THAT(Ids(Stage(10)->GetSkills(Skills::SkillType::Passive)), ElementsAre(3));
  // The maxima are counted on the last stage, 11. It names skill 2 twice, which counts as two, and
  // it has no passive skill, although stage 10 has two.
  EXPECT_EQ(Stage(10)->MaxActiveSkillCount(), 2);
  EXPECT_EQ(Stage(10)->MaxPassiveSkillCount(), 0);
}

TEST_F(HeroesTest, FightWithWhatTheirTownAndTheirWeaponAdd) {
  Protocol::HeroEvolution stage = StageOf(10, 1, 0);
  // With the least and the greatest value equal, the level has no effect on the attack: 1200 and
  // the 34 for full awakening make 1234.
  stage.MinAttack = stage.MaxAttack = 1200;
  stage.AwakeAttack = 34;
  stage.MaxAwakeningLevel = 5;
  stage.MinDefense = stage.MaxDefense = 57;
  tables.Give(std::vector{stage});
  tables.Give<Protocol::UserHero>({{.Id = 7, .HeroId = 1, .HeroEvolutionId = 10, .Level = 3, .Exp = 60, .AwakeningLevel = 5}});
  // The first two rows both fit this hero and add up to 15 percent of attack: 185.1 of 1234, cut
  // to 185. The third is 7 percent of a defence of 57, which is 3.99.
  tables.Give<Protocol::UserTownBuff>({{.Target = 3001, .Parameter = 2001, .Amount = 10},
                                       {.Target = 2003, .Parameter = 2001, .Amount = 5},
                                       {.Target = 2003, .Parameter = 2002, .Amount = 7}});
  const RowPtr<UserHero> hero = UserHeroes::All()[0];
  EXPECT_EQ(hero->Attack(), 1234);
  EXPECT_EQ(hero->AttackTownBuff(), 185);
  EXPECT_EQ(hero->DefenseTownBuff(), 3) << "3.99 is cut";
  EXPECT_EQ(hero->SmashTownBuff(), 0);
  EXPECT_EQ(hero->CurrentLevelExp(), 270);
  EXPECT_EQ(hero->RateOfCurrentExp(), 0.5f);

  Protocol::EquipEvolution weapon;
  weapon.Id = 20;
  weapon.EquipLevelupExpId = 1;
  weapon.MinAttack = weapon.MaxAttack = 300;
  weapon.EnhanceCurveCoefficient = 1;
  tables.Give(std::vector{weapon});
  Protocol::EquipLevelupExp curve;
  curve = {{.Id = 1, .MaxLevel = 10}};
  tables.Give<Protocol::EquipLevelupExp>({curve});
  tables.Give<Protocol::UserEquip>({{.Id = 8, .EquipEvolutionId = 20, .Level = 1}});
  tables.Give<Protocol::UserPartyHero>({{.Id = 5, .UserPartyId = 1, .UserHeroId = 7, .HeroSkinId = 2}});
  const RowPtr<UserPartyHero> member = UserPartyHeroes::All()[0];
  EXPECT_EQ(member->Attack(), 1234 + 185);
  // Only the first weapon counts, and no accessory.
  tables.Give<Protocol::UserPartyHeroEquip>({{.UserPartyHeroId = 5, .UserEquipId = 8, .EquipPositionType = 2},
                                             {.UserPartyHeroId = 5, .UserEquipId = 8, .EquipPositionType = 1},
                                             {.UserPartyHeroId = 5, .UserEquipId = 8, .EquipPositionType = 1}});
  // One weapon of position 1 adds its 300; the second row of that position and the one of position
  // 2 add nothing. The town's share stays 185, so it is not reckoned from the weapon.
  EXPECT_EQ(member->Attack(), 1234 + 185 + 300);
  // The party's skin 2 has code 46 and no bone type, hence 000. The icon below still follows the
  // hero's own stage.
  EXPECT_THAT(member->ModelAssetBundleName(), testing::HasSubstr("ch_0012_000_00000046"));
  EXPECT_EQ(member->IconAssetBundleName(), hero->IconAssetBundleName());

  tables.Give<Protocol::UserHero>({{.Id = 7, .HeroId = 1, .HeroEvolutionId = 10, .Level = 10, .Exp = 60, .AwakeningLevel = 6}});
  // The held row keeps level 3; RefreshedInstance finds the new one. At level 10, the highest of
  // the curve, the rate is 1 whatever the experience.
  EXPECT_EQ(hero->Level, 3);
  EXPECT_EQ(hero->RefreshedInstance()->RateOfCurrentExp(), 1);
  EXPECT_FALSE(hero->RefreshedInstance()->IsMaxAwakeningLevel());
}

TEST_F(HeroesTest, StandInPartiesInTheOrderOfTheirSlots) {
  tables.Give<Protocol::UserParty>({{.Id = 1}, {.Id = 2}});
  tables.Give<Protocol::UserDefaultParty>({{.UserPartyId = 2}, {.UserPartyId = 1}});
  tables.Give<Protocol::UserHero>({{.Id = 7}, {.Id = 8}, {.Id = 9}});
  // The order of these rows is the order in the party, not that of their ids: hero 8 comes first
  // and leads.
  tables.Give<Protocol::UserPartyHero>(
      {{.Id = 5, .UserPartyId = 2, .UserHeroId = 8}, {.Id = 4, .UserPartyId = 2, .UserHeroId = 7}, {.Id = 3, .UserPartyId = 1}});
  const RowPtr<UserParty> party = UserParties::GetDefaultParty();
  EXPECT_EQ(party->Id, 2u);
  EXPECT_EQ(party->LeaderHero()->Id, 8u);
  EXPECT_THAT(Ids(party->UserHeroes()), ElementsAre(8, 7));
  // The party is still the one fetched before, yet its heroes are looked up anew on this call.
  tables.Give<Protocol::UserPartyHero>({{.Id = 5, .UserPartyId = 2, .UserHeroId = 9}});
  EXPECT_THAT(Ids(party->UserHeroes()), ElementsAre(9));
  tables.Give<Protocol::UserDefaultParty>({{.UserPartyId = 3}});
  EXPECT_FALSE(UserParties::GetDefaultParty());
}

TEST_F(HeroesTest, HaveStoriesThatThePlayerOpens) {
  tables.Give<Protocol::HeroScenario>({{.Id = 1, .HeroId = 1}, {.Id = 2, .HeroId = 1}, {.Id = 3, .HeroId = 1}, {.Id = 4, .HeroId = 2}});
  // Two of these rows belong to hero 1's three stories, and only one of the two counts as opened.
  // Story 4 is another hero's, and story 9 has no row of its own.
  tables.Give<Protocol::UserHeroScenario>(
      {{.HeroScenarioId = 2, .Status = 1}, {.HeroScenarioId = 4, .Status = 1}, {.HeroScenarioId = 1, .Status = 2}, {.HeroScenarioId = 9}});
  tables.Give<Protocol::UserHero>({{.Id = 7, .HeroId = 1}});
  const RowPtr<UserHero> hero = UserHeroes::All()[0];
  EXPECT_EQ(hero->TotalScenarioCount(), 3);
  EXPECT_EQ(hero->ScenarioPhaseCount(), 2);
  EXPECT_EQ(hero->OpenedScenarioCount(), 1);
}

TEST_F(HeroesTest, CarryWeaponsOfTheirJob) {
  tables.Give(std::vector{StageOf(10, 1, 0)});
  tables.Give<Protocol::Equip>({{.Id = 1, .EquipType = 3}, {.Id = 2, .EquipType = 4}, {.Id = 3, .EquipType = 99}});
  std::vector<Protocol::EquipEvolution> stages(3);
  for (std::uint32_t i = 0; i < 3; ++i) stages[i].Id = stages[i].EquipId = i + 1;
  tables.Give(stages);
  // The ids run against each other: stack 1 is of type 99, stack 2 of type 4 and stack 3 of type
  // 3. The hero's job is 3, found through his stage, so stack 3 alone fits him.
  tables.Give<Protocol::UserEquip>({{.Id = 1, .EquipEvolutionId = 3}, {.Id = 2, .EquipEvolutionId = 2}, {.Id = 3, .EquipEvolutionId = 1}});
  tables.Give<Protocol::UserHero>({{.Id = 7, .HeroEvolutionId = 10}});
  EXPECT_THAT(Ids(UserHeroes::All()[0]->EquippableWeapons()), ElementsAre(3));
  EXPECT_THAT(Ids(UserEquips::UserWeapons()), ElementsAre(2, 3));
  EXPECT_THAT(Ids(UserEquips::UserAccessorys()), ElementsAre(1));
  // A default weapon's id is its type times 10000 plus 10, as 90010 for type 9. The id 10010 would
  // belong to type 1, and for 99 and 0 the sum fits but neither is a weapon's type.
  EXPECT_TRUE(EquipEvolutions::IsDefaultWeapon(90010, 9));
  EXPECT_FALSE(EquipEvolutions::IsDefaultWeapon(10010, 2));
  EXPECT_FALSE(EquipEvolutions::IsDefaultWeapon(990010, 99));
  EXPECT_FALSE(EquipEvolutions::IsDefaultWeapon(10, 0));
  EXPECT_EQ(Equips::EquipTypeName(7) + Equips::EquipTypeName(99) + Equips::EquipTypeName(10),
            "Words/Job_DoubleSaberWords/AccessoryWords/Weapon");
}

}  // namespace
}  // namespace Radez::QV::Models
