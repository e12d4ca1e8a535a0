/*
 * Checks how a hit becomes damage, guard loss, smash, force and hit stop. FormulasTest feeds plain
 * numbers and fixed dice straight into BattleCalculator, so results can be worked out by hand.
 * CalculatorTest makes actors through Sparring and checks that their specs, effects and
 * animations, and the tuning in force, reach the same calculation. A plain blow of power 1 does
 * 100 damage to a target with 1000 points, which the expected figures build on. Where defaults
 * would prove nothing, the shipped tuning is read instead.
 */
#include <gmock/gmock.h>

#include "game/battle/hits/HitReturn.h"
#include "game/foundation/objects/Tags.h"
#include "tests/game/mechanics/Sparring.h"

namespace Radez::QV::Battle {
namespace {

using enum Protocol::ElementType;

// The formulas by themselves: numbers in, numbers out. Every noise is 1, and of a few points the least are drawn.
struct FormulasTest : testing::Test {
  // The three numbers are the factors for advantage, disadvantage and opposition, here the same
  // for both sides, for blast and for smash.
  FormulasTest() { elements.PlayerAttack = elements.EnemyAttack = elements.Blast = elements.Smash = {1.5f, 0.75f, 1.25f}; }

  static Combatant Plain(bool isAlly) {
    return {.IsAlly = isAlly, .Stats = Sparring::Plain().CharacterStatusParameter, .RemainHP = 1000, .RemainBlastDurability = 1000};
  }
  static HitData Blow(float power, float blast = 0, float smash = 0) { return Sparring::Blow(power, blast, smash); }
  StrikeResult Judge(const Combatant& attacker, const Combatant& target, const HitData& blow, bool isCritical = false) const {
    return BattleCalculator::CalculateHitResult({.HitData = blow, .Attacker = attacker, .HitActor = target, .IsCriticalHit = isCritical},
                                                rules);
  }

  Adjusters::BattleCalculatorAdjuster calculator;
  Adjusters::DamageReaction reaction;
  Adjusters::ElementAffinity elements;
  Adjusters::FeverSettings fever;
  Adjusters::StatusModifiers ailments;
  // Tests change the adjusters after this is built and expect the change to count, so rules must
  // refer to them, and they have to be declared before it. The end given to Among is exclusive, so
  // the highest draw is end - 1.
  BattleRules rules{calculator, reaction, elements,
                    fever,      ailments, {.Between = [](float, float) { return 1.0f; }, .Among = [](int first, int) { return first; }}};
  const Combatant hero = Plain(true), enemy = Plain(false);
};

TEST_F(FormulasTest, DamageFollowsPowerElementsAndDefence) {
  using Affinity = ElementMatrix::AffinityType;
  struct Case {
    const char* what;
    Protocol::ElementType from = ElementNone, to = ElementNone;
    float defence = 0, damageFactor = 1;
    bool isCritical = false;
    std::uint8_t strikes = 1;
    std::int32_t damage;
    Affinity affinity = Affinity::Normal;
    HitEffectType effect = HitEffectType::HitM;
  };
  // A blow of 3 does 300. A defence of 60 takes off 30 and leaves 270; a critical makes it 450
  // first and leaves 420. Three strikes share the 300 as 100 each, and each loses the whole 30,
  // leaving 70. The elements multiply by 1.5, 0.75 or 1.25, and the affinity also picks the
  // effect: large for advantage and opposition, small for disadvantage.
  const Case cases[] = {
      {.what = "half the defence is taken off", .defence = 60, .damage = 270},
      {.what = "a critical counts before the defence", .defence = 60, .isCritical = true, .damage = 420},
      {.what = "the target's factor", .damageFactor = 0.5f, .damage = 150},
      {.what = "each strike has its share, and meets the whole defence", .defence = 60, .strikes = 3, .damage = 70},
      {.what = "no strikes are one", .strikes = 0, .damage = 300},
      {.what = "red on green",
       .from = ElementRed,
       .to = ElementGreen,
       .damage = 450,
       .affinity = Affinity::Advantage,
       .effect = HitEffectType::HitL},
      {.what = "green on blue",
       .from = ElementGreen,
       .to = ElementBlue,
       .damage = 450,
       .affinity = Affinity::Advantage,
       .effect = HitEffectType::HitL},
      {.what = "red on blue",
       .from = ElementRed,
       .to = ElementBlue,
       .damage = 225,
       .affinity = Affinity::Disadvantage,
       .effect = HitEffectType::HitS},
      {.what = "purple on yellow",
       .from = ElementPurple,
       .to = ElementYellow,
       .damage = 375,
       .affinity = Affinity::Opposition,
       .effect = HitEffectType::HitL},
      {.what = "red on yellow", .from = ElementRed, .to = ElementYellow, .damage = 300},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.what);
    Combatant attacker = hero, target = enemy;
    attacker.Element = each.from;
    target.Element = each.to;
    target.Stats.Defence = each.defence;
    target.Stats.DamageFactor = each.damageFactor;
    HitData blow = Blow(3);
    blow.MultiHitNum = each.strikes;

    const StrikeResult result = Judge(attacker, target, blow, each.isCritical);
    EXPECT_EQ(result.Damage, each.damage);
    // A result stands for one strike, so the row with three strikes of 70 expects 930.
    EXPECT_EQ(result.ExpectedRemainHP, 1000 - each.damage);
    EXPECT_EQ(result.ElementAffinity, each.affinity);
    EXPECT_EQ(result.HitEffectType, each.effect);
  }
}

TEST_F(FormulasTest, AHitIsNeverForNothing) {
  Combatant shielded = enemy;
  shielded.Effect.ReduceDamage = 9999;
  ailments.PoisonDamage = 5;
  // The reduction would take the 100 far below zero, so a number from 1 to 5 is drawn instead,
  // here the least and further down the highest.
  EXPECT_EQ(Judge(hero, shielded, Blow(1)).Damage, 1);
  EXPECT_EQ(BattleCalculator::CalculatePoison(99, rules), 1);
  rules.Dice.Among = [](int, int end) { return end - 1; };
  EXPECT_EQ(Judge(hero, shielded, Blow(1)).Damage, 5);
  // 5 percent of 120 is 6, which needs no draw, while 99 gave less than 5 above and took the drawn
  // 1.
  EXPECT_EQ(BattleCalculator::CalculatePoison(120, rules), 6);
}

TEST_F(FormulasTest, ABrokenGuardOrTheLastBlowSmashes) {
  const auto ignoringSmash = [](HitData blow) { return blow.HasIgnoreSmash = true, blow; };
  struct Case {
    const char* what;
    HitData blow;
    SmashScale scale;
    std::int32_t remainHP;
    bool hasSuperArmor = false, isInFever = false;
  };
  // A blast of 9.995 takes 999 of the 1000 guard points, so nothing breaks. One of 10 breaks the
  // guard, and a smash of 2 then takes 200 in place of the 100 damage. What is left decides the
  // scale: 310 is above three tenths and gives Smash1, 300 gives Smash2, 0 gives Smash3.
  // HasIgnoreSmash keeps a plain last blow at Knockback but does not stop the smash of a broken
  // guard. Armour cancels a knockback, unless the attacker is in fever, but not a smash.
  const Case cases[] = {
      {"one point of guard is left", Blow(1, 9.995f, 2), SmashScale::Knockback, 900},
      {"the same hit breaks and smashes; the smash alone is taken", Blow(1, 10, 2), SmashScale::Smash1, 800},
      {"broken without smash power", Blow(1, 10), SmashScale::Knockback, 900},
      {"just above three tenths", Blow(1, 10, 6.905f), SmashScale::Smash1, 310},
      {"at three tenths", Blow(1, 10, 7), SmashScale::Smash2, 300},
      {"smashed out", ignoringSmash(Blow(1, 10, 10)), SmashScale::Smash3, 0},
      {"knocked out", Blow(10), SmashScale::Smash3, 0},
      {"knocked out where it stands", ignoringSmash(Blow(10)), SmashScale::Knockback, 0},
      {"armour", Blow(1, 1, 2), SmashScale::None, 900, true},
      {"armour against fever", Blow(1, 1, 2), SmashScale::Knockback, 900, true, true},
      {"armour does not stop a smash", Blow(1, 10, 2), SmashScale::Smash1, 800, true},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.what);
    Combatant attacker = hero, target = enemy;
    attacker.OnFever = each.isInFever;
    target.SuperArmor = each.hasSuperArmor;
    const StrikeResult result = Judge(attacker, target, each.blow);
    EXPECT_EQ(result.SmashScale, each.scale);
    EXPECT_EQ(result.ExpectedRemainHP, each.remainHP);
  }

  // Struck by an enemy, a hero takes the plain 100 damage; the blast and smash of the blow, though
  // strong enough to finish an enemy, count as 0.
  const auto onHero = Judge(enemy, hero, Blow(1, 10, 10));
  EXPECT_EQ(std::tuple(onHero.Damage, onHero.Blast, onHero.Smash, onHero.SmashScale), std::tuple(100, 0, 0, SmashScale::None));
}

TEST_F(FormulasTest, FeverStrengthensSkillsAndChargesWithTheCombo) {
  fever.MaxIncreaseAmount = 1;
  // Equal limits leave no range in which to place the 7 hits, and the amount stays 2 times 1.
  EXPECT_EQ(BattleCalculator::CalculateFeverChargeAmount(2, 7, fever), 2) << "equal limits";
  fever.MinComboLimit = 1;
  fever.MaxComboLimit = 3;
  fever.MinIncreaseAmount = 1;
  fever.MaxIncreaseAmount = 9;
  fever.ChargeAmountN = 2;
  // Hits are held between 1 and 3, so 0 counts as 1 and 99 as 3. The factors are 1, 4 and 9: with
  // ChargeAmountN at 2 the middle is 4 and not the 5 of a straight line, and 2 times 4 is 8.
  for (const auto& [hits, amount] : {std::pair(0, 2.0f), {1, 2.0f}, {2, 8.0f}, {3, 18.0f}, {99, 18.0f}})
    EXPECT_FLOAT_EQ(BattleCalculator::CalculateFeverChargeAmount(2, hits, fever), amount) << hits;

  fever.ActiveSkillDamageRate = 2;
  Combatant inFever = hero;
  inFever.OnFever = true;
  HitData skill = Blow(1);
  skill.HitAttackType = HitData::AttackType::ActiveSkill;
  EXPECT_EQ(Judge(hero, enemy, skill).Damage, 100);
  // The doubled rate needs both fever and an active skill; with one of them missing the damage
  // stays at 100.
  EXPECT_EQ(Judge(inFever, enemy, skill).Damage, 200);
  EXPECT_EQ(Judge(inFever, enemy, Blow(1)).Damage, 100);
}

// What two actors bring into them.
struct CalculatorTest : testing::Test, Sparring {};

TEST_F(CalculatorTest, TheNumbersAreThoseOfTheActorsAndTheirBattle) {
  CharacterSpec red = Plain(), green = Plain();
  red.Element = ElementRed;
  green.Element = ElementGreen;
  const Ref<Actor> hero = Hero(red), enemy = Enemy(green);
  ActorControllers::Hit critical = HitOf(hero, Blow(1, 1));
  critical.IsCriticalHit = true;
  const auto result = critical.ResultOn(enemy);
  // 100 times 1.5 for the element and 1.5 for the critical is 225. The blast of 100 becomes 150,
  // so just one of the two factors enters it.
  EXPECT_EQ(std::tuple(result.Damage, result.ExpectedRemainHP, result.ExpectedRemainBlastDurability), std::tuple(225, 775, 850));
  enemy->Status()->SetSuperArmor(true);
  EXPECT_EQ(Judge(hero, enemy, Blow(1)).SmashScale, SmashScale::None);
  hero->StatusController()->ChargeFever(100);
  EXPECT_EQ(Judge(hero, enemy, Blow(1)).SmashScale, SmashScale::Knockback);

  EXPECT_EQ(Judge(enemy, hero, Blow(1)).Damage, 75);
  // The tuning changes after the actors were made, and the next judgement must already use it: 100
  // times 0.5 is 50.
  Make(tuning->ElementAffinity);
  tuning->ElementAffinity->EnemyAttack.Disadvantage = 0.5f;
  EXPECT_EQ(Judge(enemy, hero, Blow(1)).Damage, 50);
}

TEST_F(CalculatorTest, ForcesPushPullAndThrow) {
  tuning->DamageReaction->smallSmashRegulation = {6, 11};
  CharacterSpec heavy = Plain();
  // Halves a knockback, so the distance of 4 below becomes 2. A smash takes its own numbers, 6
  // outwards and 11 upwards, and is not cut.
  heavy.KnockbackCutRate = 50;
  const Ref<Actor> hero = Hero(), enemy = Enemy(heavy);
  enemy->Transform()->SetPosition({2, 0, 0});
  const auto judge = [&](HitData blow, KnockbackType type, Ref<Engine::Transform> bullet = {}) {
    blow.KnockbackType = type;
    blow.KnockbackDistance = 4;
    ActorControllers::Hit hit = ActorControllers::Hit().Set(std::make_shared<const HitData>(blow), hero, nullptr, bullet);
    hit.PullPosition = {2, 0, -3};
    return hit.ResultOn(enemy);
  };
  const Ref<Engine::Transform> bomb = Engine::NewObject("bomb")->Transform();
  // The bomb lies beyond the enemy as seen from the hero, so it pushes along -x. Without it the
  // hero's own position is the centre, and the push goes along +x.
  bomb->SetPosition({5, 0, 0});

  EXPECT_EQ(judge(Blow(1), KnockbackType::PositionBased).Force, vec3(2, 0, 0));
  EXPECT_EQ(judge(Blow(1), KnockbackType::RotationBased).Force, vec3(0, 0, 2));
  EXPECT_EQ(judge(Blow(1), KnockbackType::Explosion, bomb).Force, vec3(-2, 0, 0));
  EXPECT_EQ(judge(Blow(1), KnockbackType::Explosion).Force, vec3(2, 0, 0)) << "the bomb is gone";
  EXPECT_EQ(judge(Blow(1), KnockbackType::None).Force, vec3(0));
  EXPECT_EQ(judge(Blow(1, 10, 1), KnockbackType::PositionBased).Force, vec3(6, 11, 0));

  // The pull point is 3 away from the enemy along -z, which gives the direction and
  // PullDestination. The force is again 4 cut to 2, although the knockback type is None.
  const auto pulled = judge({.HitType = HitType::Pull, .HasPull = true}, KnockbackType::None);
  EXPECT_EQ(pulled.SmashScale, SmashScale::Knockback) << "it deals nothing, and is no last blow for that";
  EXPECT_EQ(pulled.Force, vec3(0, 0, -2));
  EXPECT_EQ(pulled.PullDestination, 3);
}

TEST_F(CalculatorTest, OfRunningSpecialEffectsTheStrongestCounts) {
  const Ref<Actor> hero = Hero(), enemy = Enemy();
  // Effects of one type do not add up: 5 and 8 give 108 and not 113.
  for (const float points : {5.0f, 8.0f}) Give(hero, Flat(Type::DamageIncreases, points));
  EXPECT_EQ(Judge(hero, enemy, Blow(1)).Damage, 108);

  // The strongest is the one furthest from zero, so -50 counts. The percentage works on the 100
  // and the flat 8 comes after it: 50 + 8 is 58, where halving 108 would give 54.
  for (const float percent : {-25.0f, -50.0f}) Give(hero, Percent(Type::DamageIncreases, percent, 1));
  EXPECT_EQ(Judge(hero, enemy, Blow(1)).Damage, 58);
  // Lets the two percentages, given for 1 second, run out, while the flat 8 stays: the target's
  // reduction below then gives 75 + 8 = 83.
  Wait(1);

  Give(enemy, Percent(Type::DamageReduction, 25));
  Give(hero, Percent(Type::ActionSkillBlastIncreases, 50));
  EXPECT_EQ(Judge(hero, enemy, Blow(1)).Damage, 83);
  EXPECT_EQ(Judge(hero, enemy, Blow(1, 1)).Blast, 100);
  // The blast bonus counts while a skill's animation is shown, which turns 100 into 150.
  Show(hero, AnimationName::ActiveSkillLoop1);
  EXPECT_EQ(Judge(hero, enemy, Blow(1, 1)).Blast, 150);
}

// These have no defaults that could be played with.
TEST_F(CalculatorTest, TheShippedTuningTellsElementsApartAndThrowsEnemies) {
  const auto factors = Shipped<Adjusters::ElementAffinity>();
  using enum ElementMatrix::AffinityType;
  for (const bool isByHero : {true, false}) {
    EXPECT_EQ(ElementMatrix::GetElementAffinity(*factors, isByHero, ElementBlue, ElementRed), Advantage);
    EXPECT_EQ(ElementMatrix::GetElementAffinity(*factors, isByHero, ElementBlue, ElementGreen), Disadvantage);
    EXPECT_EQ(ElementMatrix::GetElementAffinity(*factors, isByHero, ElementYellow, ElementPurple), Opposition);
  }
  for (const SmashScale scale : {SmashScale::Smash1, SmashScale::Smash2, SmashScale::Smash3})
    EXPECT_GT(Shipped<Adjusters::DamageReaction>()->GetSmashRegulation(scale)->heightMagnitude, 0);
  EXPECT_GT(Shipped<Adjusters::FeverSettings>()->GetSmashCharge(EnemyRank::Minion, SmashScale::Smash1), 0);
  EXPECT_TRUE(Shipped<Adjusters::ActionSettings>()->FlickAttack);
  EXPECT_TRUE(Shipped<Adjusters::EnemyRankConfig>()->IsVisibleBlastGauge(EnemyRank::Boss));
}

TEST_F(CalculatorTest, AHitWeighsByJobActionAndTarget) {
  const auto weights = Shipped<Adjusters::HitReturn>();
  ASSERT_TRUE(weights);
  // The names are bound by position, so they depend on the order of the six members of
  // Regulations.
  const auto& [tick, light, medium, heavy, smash, last] = weights->Regulations;
  struct Case {
    Protocol::JobType job;
    AnimationName motion;
    EnemyRank rank;
    SmashScale scale;
    float stop;
  };
  using enum Protocol::JobType;
  using enum AnimationName;
  // Saber with Combination3 at Smash2 shows the target's part: medium on a broken minion, smash on
  // a boss. The motion has its say too: AttackMove stays heavy even at Smash3, and Combination10
  // gives no stop at all.
  const Case cases[] = {
      {Lancer, Combination1, EnemyRank::Minion, SmashScale::Knockback, light.HitStopDuration},
      {Gunner, Combination1, EnemyRank::Minion, SmashScale::None, tick.HitStopDuration},
      {Saber, Combination5, EnemyRank::Minion, SmashScale::Knockback, heavy.HitStopDuration},
      {Saber, Combination3, EnemyRank::MinionBroken, SmashScale::Smash2, medium.HitStopDuration},
      {Saber, Combination3, EnemyRank::Boss, SmashScale::Smash2, smash.HitStopDuration},
      {Saber, AnimationName::AttackMove, EnemyRank::Boss, SmashScale::Smash3, heavy.HitStopDuration},
      {Mage, ActiveSkillStart1, EnemyRank::Key, SmashScale::Smash3, last.HitStopDuration},
      {Saber, Combination10, EnemyRank::Boss, SmashScale::Smash1, 0},
      {Saber, Combination10, EnemyRank::Boss, SmashScale::Knockback, 0},
  };
  for (const Case& each : cases) {
    CharacterSpec attacker = Plain(), target = Plain();
    attacker.Job = each.job;
    target.EnemyRank = each.rank;
    const Ref<Actor> hero = Hero(attacker);
    Show(hero, each.motion);
    EXPECT_EQ(weights->GetRegulation(hero, Enemy(target), each.scale).HitStopDuration, each.stop) << &each - cases;
  }

  const Ref<Actor> hero = Hero();
  Show(hero, Combination5);
  const Ref<SceneObject> thing = Engine::NewObject("thing");
  // An untagged thing leaves Combination5 at its own weight, heavy, even at Smash3; with the tag
  // set below, the smash counts.
  EXPECT_EQ(weights->GetRegulationOnGimmick(hero, thing, SmashScale::Smash3).HitStopDuration, heavy.HitStopDuration);
  thing->SetTag(std::string(Tags::GimmickZadezedeLarge));
  EXPECT_EQ(weights->GetRegulationOnGimmick(hero, thing, SmashScale::Smash3).HitStopDuration, smash.HitStopDuration);
}

}  // namespace
}  // namespace Radez::QV::Battle
