/*
 * Follows battle numbers from table rows to what an actor ends up with: grown enemy stats, the hit
 * behind a motion, cooldowns, passive skills and party bonuses. The fixture fills a small set of
 * tables on top of the sparring room, and each test adds the rows it is about before it builds
 * actors from them. The participant supplies the hero's stats, while the holder finds the hit that
 * belongs to the motion he shows. His attack comes to 100, so a bonus in percent can be read
 * straight off an expected damage. Giving a table again makes the new rows count instead of the
 * old.
 */
#include <gmock/gmock.h>

#include "game/battle/skills/AdditionalEffect.h"
#include "game/battle/skills/SkillHolder.h"
#include "game/data/account/GlobalLimits.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/battle/Enemies.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "protocol/tables/Equips.h"
#include "protocol/tables/Skills.h"
#include "tests/game/mechanics/Sparring.h"
#include "tests/support/GameTables.h"

namespace Radez::QV::Battle {
namespace {

// Heroes 1 and 2 are red, a saber and a mage; 3 is a blue mage. Each has one stage, numbered like him, with 100 attack.
struct SkillsTest : testing::Test, Sparring {
  // Sparring is a base class, so the content is open and the room exists before the members below,
  // holder among them, are made.
  SkillsTest() {
    tables.Give<Protocol::Hero>({{.Id = 1, .HeroPersonalId = 11, .JobType = 1, .ElementType = 1},
                                 {.Id = 2, .HeroPersonalId = 12, .JobType = 2, .ElementType = 1},
                                 {.Id = 3, .HeroPersonalId = 13, .JobType = 2, .ElementType = 2}});
    tables.Give<Protocol::HeroSkin>({{.Id = 1, .SkinCode = 4}});
    Protocol::HeroLevelupExp curve;
    curve.MaxLevel = 20;
    tables.Give(std::vector{curve});
    std::vector<Protocol::HeroEvolution> stages(3);
    // The counter goes up before it is used, so the stages get ids 1 to 3 and each belongs to the
    // hero of the same number.
    for (std::uint16_t id = 0; auto& stage : stages) {
      stage.Id = stage.HeroId = ++id;
      stage.MinAttack = stage.MaxAttack = 100;
      stage.EnhanceCurveCoefficient = stage.DamageFactor = 1;
    }
    tables.Give(stages);
    Protocol::EquipEvolution weapon;
    weapon.Id = 1;
    tables.Give(std::vector{weapon});

    // Stage, skin and weapon all refer to the rows with id 1 given above.
    participant.HeroEvolutionId = participant.SelectedHeroSkinId = participant.Weapon.EquipEvolutionId = 1;
    // These 80 and the 20 from awakening add up, so a joined hero strikes with the same 100 attack
    // as a plain one.
    participant.NormalStatus = {.Hp = 1000, .Attack = 80, .CooltimeOnAttack = 1};
    participant.AwakeningStatus = {.Attack = 20};
  }

  // Holder and actor are both fed from the same participant. Rows that a test wants to see at work
  // have to be given before this call.
  Ref<Actor> Join() {
    holder->Set(participant);
    return Hero(CharacterSpec(participant));
  }

  // The owner is a pointer to member, so one helper serves the effects of passive and of party
  // skills, whose owner columns have different names. The row's own id equals the owner's, which
  // leaves room for one effect per skill. The default maximum of 999 is high enough not to cap the
  // percentages used here.
  template <class Effect>
  static Effect EffectOf(std::uint32_t Effect::*owner, std::uint32_t skill, Type type, float percent, float most = 999) {
    Effect row;
    row.*owner = row.Id = skill;
    row.Effect = static_cast<std::uint8_t>(type);
    row.EffectValue = percent;
    row.MaxEffectValue = most;
    row.IsMultiply = true;
    return row;
  }

  GameTables tables;
  Models::Battle::Hero participant;
  Ref<SkillHolder> holder = Engine::NewObject("skills")->AddComponent<SkillHolder>();
};

// Growth counts from level 1, so level 10 adds nine steps: 1000 + 9 * 50 = 1450 hit points and a
// critical rate of 3 + 9 * 0.5 = 7.5.
TEST_F(SkillsTest, AnEnemyGrowsInAStraightLine) {
  tables.Give<Protocol::AilmentResist>({{.StatusAilmentId = 3, .MinResistValue = 50, .MaxResistValue = 200, .ExtendResistValue = 25}});
  Models::Enemy row;
  row.BaseHp = 1000;
  row.GrowHp = 50;
  // Durability is whole, and both parts lose their fractions before they are combined: 10 + 9 * 2
  // = 28, where 10.7 + 9 * 2.9 would have come to 36.
  row.BlastDurability = 10.7f;
  row.GrowBlastDurability = 2.9f;
  row.CriticalRate = 3;
  row.GrowCriticalRate = 0.5f;
  // A value of 2 must not pass for true, which a plain conversion to bool would make of it.
  row.HasSuperArmor = 2;
  const CharacterSpec spec(row, 10);
  const StatusParameter& stats = spec.CharacterStatusParameter;
  EXPECT_EQ(std::tuple(stats.HP, stats.BlastDurability, stats.CriticalRate), std::tuple(1450, 28, 7.5f));
  EXPECT_FALSE(spec.HasSuperArmor);
  const AilmentResist& resist = spec.AilmentResists.at(0);
  EXPECT_EQ(std::tuple(resist.AilmentType, resist.Resist, resist.ResistIncreases, resist.MaxResist),
            std::tuple(Type::Paralysis, 50, 25, 200));
}

TEST_F(SkillsTest, AHitIsThatOfWhatTheActorDoes) {
  // The power tells the rows apart.
  const auto step = []<class Row>(Row row, std::uint8_t index, std::uint8_t order, float power) {
    row.JobType = 1;
    row.CombinationIndex = index;
    row.HitIndex = order;
    row.Power = power;
    return row;
  };
  // Given out of order on purpose of the lookup: the second hit of the second combination comes
  // first, so taking rows by position would return the wrong power.
  tables.Give(std::vector{step(Protocol::Attack(), 2, 2, 22), step(Protocol::Attack(), 1, 1, 11), step(Protocol::Attack(), 2, 1, 21)});
  tables.Give(std::vector{step(Protocol::FeverAttack(), 2, 1, 121)});
  tables.Give(std::vector{step(Protocol::FlickAttack(), 0, 1, 30), step(Protocol::FlickAttack(), 2, 1, 32)});
  tables.Give<Protocol::AttackMove>({{.Id = 1, .JobType = 1}});
  Protocol::AttackMoveCollider leap;
  leap.AttackMoveId = 1;
  leap.Power = 40;
  tables.Give(std::vector{leap});
  tables.Give<Protocol::Skill>({{.Id = 7, .SkillType = 2}});
  tables.Give<Protocol::EquipEvolutionSkill>({{.EquipEvolutionId = 1, .SkillId = 7}});
  tables.Give<Protocol::ActiveSkill>({{.Id = 70, .SkillId = 7}});
  // The collider hangs on the active skill row 70, which in turn hangs on skill 7 of the weapon,
  // so the lookup has to pass through both.
  Protocol::SkillCollider whirl;
  whirl.ActiveSkillId = 70;
  whirl.HitType = 4;
  tables.Give(std::vector{whirl});

  const Ref<Actor> hero = Join();
  const auto powerOf = [&](AnimationName motion, std::int32_t order = 1) {
    // The holder takes the motion from the actor, so it has to be shown before the hit is asked
    // for. A result of -1 means that there is no hit.
    Show(hero, motion);
    const HitDataPtr hit = holder->GetHitData(hero, order);
    return hit ? hit->Power : -1;
  };
  using enum AnimationName;
  EXPECT_EQ(powerOf(FlickAttack0), 30);
  // An order of 0 yields the first hit, just as 1 does.
  EXPECT_EQ(powerOf(Combination1, 0), 11);
  // Neither a combination without rows nor an order past the last hit falls back to another row.
  EXPECT_EQ(powerOf(Combination3), -1);
  EXPECT_EQ(powerOf(Combination2, 2), 22);
  EXPECT_EQ(powerOf(Combination2, 3), -1);
  EXPECT_EQ(powerOf(FlickAttack2), 32);
  EXPECT_EQ(powerOf(AnimationName::AttackMove), 40);
  // A full gauge of 100 starts the fever, and from then on the same motion takes its hit from the
  // fever rows: 121 instead of 21.
  hero->StatusController()->ChargeFever(100);
  EXPECT_EQ(powerOf(Combination2), 121);

  Show(hero, ActiveSkillStart1);
  const HitDataPtr ofWeapon = holder->GetHitData(hero, 1);
  ASSERT_TRUE(ofWeapon);
  // The hit carries the id of the skill, 7, and not that of the active skill row, 70. The
  // collider's hit type of 4 shows up as a pull.
  EXPECT_EQ(std::tuple(ofWeapon->ActiveSkillId, ofWeapon->HitAttackType, ofWeapon->HasPull),
            std::tuple(7, HitData::AttackType::ActiveSkill, true));
}

TEST_F(SkillsTest, HeroesChargeByAttacksAndEnemiesByTime) {
  tables.Give<Protocol::Skill>({{.Id = 1}, {.Id = 2}});
  tables.Give<Protocol::ActiveSkill>({{.SkillId = 1, .CoolTime = 10}});
  tables.Give<Protocol::EnemySkill>({{.Id = 1, .CoolTime = 2}});
  tuning->FeverSettings->SkillCooldownRate = 3;
  CharacterSpec spec = Plain();
  // Twenty percent off the cool time of 10 leaves 8, the number that the rates further down are
  // measured against.
  spec.CharacterStatusParameter.CooltimeReduction = 20;
  spec.CharacterSkills.ActiveSkillIDs = {1, 1, 99, 2};
  const Ref<Actor> hero = Hero(spec);
  ActorSkill& skills = *hero->Skill();

  // Slots count from 1, so the last of the four ids is in slot 4.
  EXPECT_EQ(skills.GetSkillId(4), 2) << "a repeated and an unknown skill keep their slots";
  EXPECT_FALSE(skills.CanCastActiveSkill(99));
  EXPECT_EQ(skills.GetCoolTimeRate(2), 1) << "it has no cool time";
  EXPECT_TRUE(skills.CanCastActiveSkill(1));

  spec.CharacterStatusParameter.CooltimeReduction = 0;
  spec.CharacterSkills.ActiveSkillIDs = {1};
  const Ref<Actor> enemy = Enemy(spec), beaten = Enemy(spec);
  beaten->Status()->SetRemainHP(0);
  // Skills start out ready, so they are emptied first to make any recharging visible.
  for (const Ref<Actor>& actor : {hero, enemy, beaten}) actor->Skill()->ResetCoolTime(1);
  // One second is half of the enemy skill's cool time of 2. The hero gains nothing from it, nor
  // does an enemy without hit points.
  Wait(1);
  EXPECT_EQ(skills.GetCoolTimeRate(1), 0);
  EXPECT_EQ(enemy->Skill()->GetCoolTimeRate(1), 0.5f);
  EXPECT_EQ(beaten->Skill()->GetCoolTimeRate(1), 0);

  // The first attack is worth 1 from the hero's stats, the second 3 from the fever's rate,
  // together 4 of 8.
  skills.ReduceCooldownOnAttack();
  hero->StatusController()->ChargeFever(100);
  skills.ReduceCooldownOnAttack();
  EXPECT_FLOAT_EQ(skills.GetCoolTimeRate(1), 0.5f) << "1 and 3 of 8";
  EXPECT_FALSE(skills.CanCastActiveSkill(1));
  skills.Revive();
  EXPECT_TRUE(skills.CanCastActiveSkill(1));
}

TEST_F(SkillsTest, PassiveSkillsHoldForWhomAndWhenTheySay) {
  struct Case {
    const char* what;
    Protocol::PassiveSkill skill;
    // What a blow of power 1 must deal; 100 means that the effect did not apply.
    std::int32_t damage;
    Type type = Type::DamageIncreases;
    float most = 999;
  };
  // A red saber at half his hit points, with an effect of 50 percent, against a purple enemy of race 5.
  const Case cases[] = {
      {"a stat", {.EffectTarget = 1, .LimitConditionType = 1}, 150, Type::Attack},
      {"within its maximum", {.EffectTarget = 1, .LimitConditionType = 1}, 125, Type::DamageIncreases, 25},
      {"for his element", {.EffectTarget = 3, .EffectTargetValue = 1, .LimitConditionType = 1}, 150},
      {"for another job", {.EffectTarget = 4, .EffectTargetValue = 2, .LimitConditionType = 1}, 100, Type::Attack},
      {"against this race", {.EffectTarget = 1, .SlayerTarget = 2, .SlayerTargetValue = 5, .LimitConditionType = 1}, 150},
      {"against another element", {.EffectTarget = 1, .SlayerTarget = 1, .SlayerTargetValue = 2, .LimitConditionType = 1}, 100},
      {"from half upwards", {.EffectTarget = 1, .LimitConditionType = 2, .LimitConditionValue1 = 0.5f}, 150},
      {"when nearly unhurt", {.EffectTarget = 1, .LimitConditionType = 2, .LimitConditionValue1 = 0.8f}, 100},
      {"from half downwards", {.EffectTarget = 1, .LimitConditionType = 3, .LimitConditionValue1 = 0.5f}, 150},
      {"when nearly beaten", {.EffectTarget = 1, .LimitConditionType = 3, .LimitConditionValue1 = 0.2f}, 100},
      {"without a condition", {.EffectTarget = 1}, 150},
      {"a limit skill gives no stats", {.EffectTarget = 1}, 100, Type::Attack},
  };
  // Skill 1 is tied to the first hero's stage, so each case only has to swap the passive skill and
  // its effect.
  tables.Give<Protocol::Skill>({{.Id = 1, .SkillType = 3}});
  tables.Give<Protocol::HeroEvolutionSkill>({{.HeroEvolutionId = 1, .SkillId = 1}});
  const auto joinWith = [this](Protocol::PassiveSkill skill, Type type, float value, float most) {
    skill.Id = skill.SkillId = 1;
    tables.Give(std::vector{skill});
    tables.Give(std::vector{EffectOf(&Protocol::PassiveSkillEffect::PassiveSkillId, 1, type, value, most)});
    // A new holder for each case keeps what the last one gathered out of the next.
    holder = Engine::NewObject("skills")->AddComponent<SkillHolder>();
    return Join();
  };
  CharacterSpec purple = Plain();
  // Purple leaves a red attacker's damage as it is, so no affinity factor blurs the results.
  purple.Element = Protocol::ElementType::ElementPurple;
  purple.RaceNo = 5;
  for (const Case& each : cases) {
    const Ref<Actor> hero = joinWith(each.skill, each.type, 50, each.most);
    // Exactly 500 of 1000, so the conditions "from half upwards" and "from half downwards" both
    // meet their limit, which counts as inside.
    hero->Status()->SetRemainHP(500);
    EXPECT_EQ(Judge(hero, Enemy(purple), Blow(1)).Damage, each.damage) << each.what;
  }

  // Blaze is kept off and Poison gets through, so a single name is left in the text.
  const Ref<Actor> fireproof = joinWith({.EffectTarget = 1, .LimitConditionType = 1}, Type::AilmentReduction, 2.9f, 3);
  for (const Type type : {Type::Blaze, Type::Poison}) Give(fireproof, Ailment(type));
  EXPECT_EQ(ActorExtentions::GetAilmentText(fireproof), "Poison");
}

TEST_F(SkillsTest, ALineUpGivesByElementAndByPartySkills) {
  // This limit is the full party score: scores of 30 and 50 make a rate of 0.8.
  tables.Give<Protocol::GlobalLimit>({{.KeyId = 5, .Value = 100}});
  tables.Give<Protocol::PartyElementBonus>({{.Id = 1, .Number = 2, .Description = "two"}});
  tables.Give<Protocol::PartyElementBonusEffect>({{.PartyElementBonusId = 1, .Effect = 3, .EffectValue = 5}});
  // The first hero helps mages, the second red mages, the third nobody.
  tables.Give<Protocol::Skill>({{.Id = 1, .SkillType = 4}, {.Id = 2, .SkillType = 4}, {.Id = 3, .SkillType = 4}});
  tables.Give<Protocol::HeroEvolutionSkill>(
      {{.HeroEvolutionId = 1, .SkillId = 1}, {.HeroEvolutionId = 2, .SkillId = 2}, {.HeroEvolutionId = 3, .SkillId = 3}});
  // All three targets have to fit. Here 2 lets everyone pass, 3 asks for an element and 4 for a
  // job; the last skill leaves its third target unset, which fits nobody, so its 40 percent and
  // score of 7 appear nowhere.
  tables.Give<Protocol::PartySkill>(
      {{.Id = 1, .SkillId = 1, .EffectTarget1 = 4, .EffectTargetValue1 = 2, .EffectTarget2 = 2, .EffectTarget3 = 2, .Score = 30},
       {.Id = 2,
        .SkillId = 2,
        .EffectTarget1 = 2,
        .EffectTarget2 = 3,
        .EffectTargetValue2 = 1,
        .EffectTarget3 = 4,
        .EffectTargetValue3 = 2,
        .Score = 50},
       {.Id = 3, .SkillId = 3, .EffectTarget1 = 2, .EffectTarget2 = 2, .Score = 7}});
  const auto owner = &Protocol::PartySkillEffect::PartySkillId;
  tables.Give(
      std::vector{EffectOf(owner, 1, Type::Attack, 10), EffectOf(owner, 2, Type::Attack, 20), EffectOf(owner, 3, Type::Attack, 40)});

  std::vector<BaseHeroSpec> party;
  // Personal ids 11 to 13, as in the hero table; the shares of single members are looked up by
  // them.
  for (const auto stage : Models::HeroEvolutions::All()) party.push_back({10 + stage->HeroId, 1, 0, stage});
  const std::vector<AdditionalEffectPtr> effects = AdditionalEffects::Get(party);
  const auto summary = [&](std::size_t index) {
    const AdditionalEffect& effect = *effects.at(index);
    return std::tuple(effect.FormationNumber(), effect.FormationDescription(), std::lround(effect.FormationParameter().Attack),
                      std::lround(effect.PartySkillParameter().Attack), effect.PartySkillScoreRate());
  };
  // Two red heroes reach the bonus for a number of 2. The blue one counts only himself and gets an
  // empty description.
  EXPECT_EQ(summary(0), std::tuple(2, "two", 5, 0, 0.0f));
  EXPECT_EQ(summary(1), std::tuple(2, "two", 5, 30, 0.8f));
  EXPECT_EQ(summary(2), std::tuple(1, "", 0, 10, 0.3f));
  EXPECT_FLOAT_EQ(effects[1]->PersonalPartySkillParameters().at(12).Attack, 20);
  EXPECT_EQ(effects[1]->GetPersonalParytSkillScore(13), 0);

  const Ref<Actor> mage = Hero();
  // Bonuses are summed before they are applied: 100 plus 5 and 30 percent is 135, while one after
  // the other would give 136.5.
  EXPECT_FLOAT_EQ(ActorStatus(mage, *mage->Skill(), mage->Status()->Spec(), effects[1]).Attack(), 135);

  // The limit is read when the rate is asked for, not when the effects are built, and a limit of 0
  // gives a rate of 0 instead of a division by zero.
  tables.Give<Protocol::GlobalLimit>({{.KeyId = 5}});
  EXPECT_EQ(effects[1]->PartySkillScoreRate(), 0);
}

}  // namespace
}  // namespace Radez::QV::Battle
