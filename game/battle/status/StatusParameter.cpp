/*
 * Gathers a character's stats as layers, one for each source, and reckons the effective ones from
 * them. The `Of...` functions turn game data, server figures, equipment and passive effects into
 * layers; Fold joins a list of them, the character's own first. Two tables tie each stat's flat
 * field to its percentage and its modifier type, and folding, applying and changing by effect all
 * walk them through ForEachStat. Flat values add up, while percentages are summed first and then
 * taken of the character's own value.
 */
#include "game/battle/status/StatusParameter.h"

#include "engine/maths/Rounding.h"
#include "game/battle/hits/BattleCalculator.h"
#include "game/battle/skills/PassiveSkill.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/battle/Enemies.h"
#include "game/data/battle/Skills.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"

namespace Radez::QV::Battle {
namespace {

// Where a stat lies in a layer, and the type of modifier that changes it.
template <class Value>
struct StatRule {
  StatusModifierType Type;
  Value StatusParameter::*Flat;
  float StatusParameter::*Percent;
  Value Least = 0;  // of the effective stat
};

using StatLayer = StatusParameter;
// The least of 1 keeps any sum of debuffs from folding HP to 0. Fold alone heeds it; Apply stops
// at 0 for each stat.
constexpr StatRule<std::int32_t> wholeStats[] = {
    {StatusModifierType::HP, &StatLayer::HP, &StatLayer::HPMultiply, 1},
    {StatusModifierType::BlastDurability, &StatLayer::BlastDurability, &StatLayer::BlastDurabilityMultiply},
};
// A stat that stands in neither table is passed over by Fold, Apply and the effects alike.
// RotateSpeed is one: Fold copies it from the first layer.
constexpr StatRule<float> realStats[] = {
    {StatusModifierType::Attack, &StatLayer::Attack, &StatLayer::AttackMultiply},
    {StatusModifierType::Blast, &StatLayer::Blast, &StatLayer::BlastMultiply},
    {StatusModifierType::Smash, &StatLayer::Smash, &StatLayer::SmashMultiply},
    {StatusModifierType::CriticalRate, &StatLayer::CriticalRate, &StatLayer::CriticalRateMultiply},
    {StatusModifierType::CriticalDamage, &StatLayer::CriticalDamage, &StatLayer::CriticalDamageMultiply},
    {StatusModifierType::Defence, &StatLayer::Defence, &StatLayer::DefenceMultiply},
    {StatusModifierType::MoveSpeed, &StatLayer::RunSpeed, &StatLayer::MoveSpeedMultiply},
    {StatusModifierType::None, &StatLayer::WalkSpeed, &StatLayer::MoveSpeedMultiply},  // shares the percentage of running
    {StatusModifierType::AttackSpeed, &StatLayer::AttackSpeed, &StatLayer::AttackSpeedMultiply},
    {StatusModifierType::BlastResist, &StatLayer::BlastResist, &StatLayer::BlastResistMultiply},
    {StatusModifierType::SmashResist, &StatLayer::SmashResist, &StatLayer::SmashResistMultiply},
    {StatusModifierType::DamageFactor, &StatLayer::DamageFactor, &StatLayer::DamageFactorMultiply},
    {StatusModifierType::BlastFactor, &StatLayer::BlastFactor, &StatLayer::BlastFactorMultiply},
    {StatusModifierType::SmashFactor, &StatLayer::SmashFactor, &StatLayer::SmashFactorMultiply},
    {StatusModifierType::CooltimeReduction, &StatLayer::CooltimeReduction, &StatLayer::CooltimeReductionMultiply},
    {StatusModifierType::CooltimeOnAttack, &StatLayer::CooltimeOnAttack, &StatLayer::CooltimeOnAttackMultiply},
};

void ForEachStat(auto visit) {
  for (const auto& stat : wholeStats) visit(stat);
  for (const auto& stat : realStats) visit(stat);
}

// Calls `change` with the field that an effect goes into, and with the effect's value as that field holds it.
void ChangeField(StatLayer& layer, StatusModifierType type, float value, bool isMultiply, auto change) {
  // The row of WalkSpeed bears `None` too. Without this return an effect of no type would change
  // the walking speed.
  if (type == StatusModifierType::None) return;
  ForEachStat([&]<class Value>(const StatRule<Value>& stat) {
    if (stat.Type != type) return;
    if (isMultiply)
      change(layer.*stat.Percent, value);
    else if constexpr (std::is_integral_v<Value>)
      change(layer.*stat.Flat, Engine::Truncate<Value>(value));
    else
      change(layer.*stat.Flat, value);
  });
}

// Whole stats are summed in double precision, which holds them exactly and cannot wrap round.
template <class Value>
using SumOf = std::conditional_t<std::is_integral_v<Value>, double, float>;

// `flat` is what the share is added to: Fold passes a sum that already holds `base`, Apply just
// the additions. For whole stats the share is rounded down first, also below zero: 10 percent of
// 333 adds 33, but -10 percent takes away 34.
template <class Value>
Value WithPercent(SumOf<Value> flat, Value base, float percent) {
  const float product = static_cast<float>(base) * percent;
  const float share = product * BattleCalculator::Reducer;
  if constexpr (std::is_integral_v<Value>)
    return Engine::Floor<Value>(flat + std::floor(share));
  else
    return flat + share;
}

// Adds and never replaces, so OfHero can call it once for the level and once for the awakening.
// Speeds, factors and percentages are left as they were.
void AddStatus(StatLayer& layer, const Protocol::Battle::Status& status) {
  layer.HP += status.Hp;
  layer.BlastDurability += Engine::Truncate<std::int32_t>(status.BlastDurability);
  layer.Attack += static_cast<float>(status.Attack);
  layer.Defence += static_cast<float>(status.Defense);
  layer.Blast += static_cast<float>(status.Blast);
  layer.Smash += static_cast<float>(status.Smash);
  layer.CooltimeReduction += static_cast<float>(status.CooltimeReduction);
  layer.CriticalRate += status.CriticalRate;
  layer.CriticalDamage += status.CriticalDamage;
  layer.CooltimeOnAttack += status.CooltimeOnAttack;
  layer.BlastResist += status.BlastResist;
  layer.SmashResist += status.SmashResist;
}

// Heroes' stages, pieces of equipment and enemies have these columns alike.
void AddSpeedsAndFactors(StatLayer& layer, const auto& row, float runSpeed, float walkSpeed) {
  layer.RunSpeed += runSpeed;
  layer.WalkSpeed += walkSpeed;
  layer.RotateSpeed += row.RotateSpeed;
  layer.AttackSpeed += row.AttackSpeed;
  layer.DamageFactor += row.DamageFactor;
  layer.BlastFactor += row.BlastFactor;
  layer.SmashFactor += row.SmashFactor;
}

// HP, Attack and the like are still 0 here. The two move speeds come from the hero, the other
// speeds and the factors from its evolution stage.
StatLayer BareHero(std::int32_t level, const Models::HeroEvolution& evolution) {
  StatLayer layer{.Level = level};
  const auto hero = evolution.Hero();
  AddSpeedsAndFactors(layer, evolution, hero->MoveSpeed, hero->BattleMoveSpeed);
  return layer;
}

// An effect number that matches no stat changes nothing, since ChangeField finds no row for it.
void AddEffects(StatLayer& layer, const auto& rows) {
  for (const auto row : rows) layer.SetPassiveEffect(StatusModifierType{row->Effect}, row->EffectValue, row->IsMultiply);
}

}  // namespace

StatusParameter StatusParameter::OfGrowth(std::int32_t level, std::int32_t awakeLevel, const Models::HeroEvolution& evolution) {
  using Protocol::Stat;
  const auto grown = [&](Stat stat) { return evolution.StatOnLevel(stat, level) + evolution.StatOnAwakening(stat, awakeLevel); };
  StatLayer layer = BareHero(level, evolution);
  AddStatus(layer, {.Hp = grown(Stat::HP),
                    .Attack = grown(Stat::Attack),
                    .Defense = grown(Stat::Defense),
                    .Blast = grown(Stat::Blast),
                    .Smash = grown(Stat::Smash)});
  return layer;
}

StatusParameter StatusParameter::OfHero(const Models::Battle::Hero& hero) {
  StatLayer layer = BareHero(hero.Level, *hero.HeroEvolution());
  AddStatus(layer, hero.NormalStatus);
  AddStatus(layer, hero.AwakeningStatus);
  return layer;
}

StatusParameter StatusParameter::OfHero(const Models::UserHero& hero) { return BareHero(hero.Level, *hero.HeroEvolution()); }

StatusParameter StatusParameter::OfStatus(const Protocol::Battle::Status& status) {
  StatLayer layer;
  AddStatus(layer, status);
  return layer;
}

// Level stays 0, so this layer is meant to be added to a character's own, not to stand first. The
// turning speeds of the pieces are summed too, but Fold takes that stat from the first layer
// alone.
StatusParameter StatusParameter::OfEquipment(const Models::Battle::Equip& weapon, std::span<const Models::Battle::Equip> accessories) {
  StatLayer layer;
  const auto add = [&layer](const Models::Battle::Equip& piece) {
    const auto stage = piece.EquipEvolution();
    AddSpeedsAndFactors(layer, *stage, stage->RunSpeed, stage->WalkSpeed);
    AddStatus(layer, piece.EquipStatus);
  };
  add(weapon);
  std::ranges::for_each(accessories, add);
  return layer;
}

// Growth is linear and level 1 is the bare base: with a base HP of 500 and a growth of 30, level
// 10 has 500 + 9 * 30 = 770. The product is taken in 64 bits, but the sum must fit into 32.
StatusParameter StatusParameter::OfEnemy(const Models::Enemy& enemy, std::int32_t level) {
  const std::int64_t steps = std::int64_t{level} - 1;
  const auto whole = [steps](std::int64_t base, std::int64_t growth) { return static_cast<std::int32_t>(base + steps * growth); };
  const auto real = [steps](auto base, auto growth) {
    const float grown = static_cast<float>(steps) * static_cast<float>(growth);
    return static_cast<float>(base) + grown;
  };
  // Base and growth of BlastDurability lose their fractions before they are multiplied: 12.9 and
  // 1.9 give 12 + 10 * 1 = 22 at level 11, not 31.
  StatLayer layer{
      .Level = level,
      .HP = whole(enemy.BaseHp, enemy.GrowHp),
      .BlastDurability =
          whole(Engine::Truncate<std::int32_t>(enemy.BlastDurability), Engine::Truncate<std::int32_t>(enemy.GrowBlastDurability)),
      .Attack = real(enemy.BaseAttack, enemy.GrowAttack),
      .Blast = real(enemy.Blast, enemy.GrowBlast),
      .Smash = real(enemy.Smash, enemy.GrowSmash),
      .CriticalRate = real(enemy.CriticalRate, enemy.GrowCriticalRate),
      .CriticalDamage = real(enemy.CriticalDamage, enemy.GrowCriticalDamage),
      .Defence = real(enemy.BaseDefense, enemy.GrowDefense),
      .BlastResist = static_cast<float>(whole(enemy.BaseBlastResist, enemy.GrowBlastResist)),
      .SmashResist = real(enemy.BaseSmashResist, enemy.GrowSmashResist),
  };
  AddSpeedsAndFactors(layer, enemy, enemy.RunSpeed, enemy.WalkSpeed);
  return layer;
}

StatusParameter StatusParameter::OfPartySkills(const Models::RowList<Models::PartySkill>& skills) {
  StatLayer layer;
  for (const auto skill : skills) AddEffects(layer, skill->PartySkillEffects());
  return layer;
}

StatusParameter StatusParameter::OfFormation(const Models::PartyElementBonus& bonus) {
  StatLayer layer;
  AddEffects(layer, bonus.PartyElementBonusEffects());
  return layer;
}

StatusParameter StatusParameter::OfPassiveSkills(const CharacterSpec& owner, std::span<const PassiveSkillPtr> skills) {
  StatLayer layer;
  for (const PassiveSkillPtr& skill : skills) {
    if (!skill->IsTarget(owner)) continue;
    for (const PassiveSkillEffect& effect : skill->Effects)
      layer.SetPassiveEffect(effect.EffectType, effect.EffectValue, effect.IsMultiply);
  }
  return layer;
}

// Needs at least one layer. With an own Attack of 1000, one layer of +200 and 10 percent and
// another of 15 percent, the result is 1000 + 200 + 250 = 1450: the 25 percent are not taken of
// the added 200.
StatusParameter StatusParameter::Fold(std::span<const StatusParameter> layers) {
  const StatLayer& base = layers.front();
  StatLayer folded{.Level = base.Level, .RotateSpeed = base.RotateSpeed};
  ForEachStat([&]<class Value>(const StatRule<Value>& stat) {
    SumOf<Value> flat = base.*stat.Flat;
    float percent = 0;
    // The first layer is left out, since `flat` starts with its value; a percentage set in that
    // layer has no effect.
    for (const StatLayer& layer : layers.subspan(1)) {
      flat += layer.*stat.Flat;
      percent += layer.*stat.Percent;
    }
    folded.*stat.Flat = std::max(stat.Least, WithPercent(flat, base.*stat.Flat, percent));
  });
  return folded;
}

// A flat change of a whole stat is cut to a whole number each time, so two effects of 1.5 HP add 2
// and not 3.
void StatusParameter::SetPassiveEffect(StatusModifierType effectType, float effectValue, bool isMultiply) {
  ChangeField(*this, effectType, effectValue, isMultiply, [](auto& field, auto value) { field += value; });
}

void StatusParameter::Overwrite(StatusModifierType effectType, float effectValue, bool isMultiply) {
  ChangeField(*this, effectType, effectValue, isMultiply, [](auto& field, auto value) { field = value; });
}

// Unlike Fold it leaves the base out of the result: +50 and 10 percent on a base Attack of 1000
// give 150. A net loss shows as 0. Level, RotateSpeed and the percentages of this object keep what
// they held.
void StatusParameter::Apply(const StatusParameter& baseParameter, const StatusParameter& additional) {
  ForEachStat([&]<class Value>(const StatRule<Value>& stat) {
    this->*stat.Flat = std::max(Value{0}, WithPercent<Value>(additional.*stat.Flat, baseParameter.*stat.Flat, additional.*stat.Percent));
  });
}

}  // namespace Radez::QV::Battle
