/*
 * Works out what a line-up gives to each hero in it. A hero is reduced to a BaseHeroSpec; an
 * AdditionalEffect then counts the party's elements for the formation bonus and collects the party
 * skills whose conditions he meets. The bonuses are kept as layers for the battle and turned into
 * absolute numbers against his own base values for the screens. Every spec must carry a
 * HeroEvolution, since it is dereferenced without a check.
 */
#include "game/battle/skills/AdditionalEffect.h"

#include "game/data/account/GlobalLimits.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/battle/Skills.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"

namespace Radez::QV::Battle {
namespace {

// A template, because the battle's hero and the user's hero are separate types that offer the same
// members.
BaseHeroSpec BaseSpecOf(const auto& hero) {
  const auto evolution = hero.HeroEvolution();
  return {evolution->Hero()->HeroPersonalId, hero.Level, hero.AwakeningLevel, evolution};
}

// A condition that a skill does not need is written as `Party`.
bool MeetsCondition(const Models::Hero& hero, std::uint8_t target, std::uint8_t value) {
  switch (EffectTargetType{target}) {
    case EffectTargetType::Party: return true;
    case EffectTargetType::Element: return value == hero.ElementType;
    case EffectTargetType::Job: return value == hero.JobType;
    case EffectTargetType::Sex: return value == hero.Sex;
    case EffectTargetType::CharacterSize: return value == hero.CharacterSize;
    case EffectTargetType::ParameterType: return value == hero.ParameterType;
    // A kind of target that is not handled here fails the condition, and with it the whole skill.
    default: return false;
  }
}

}  // namespace

BaseHeroSpec BaseHeroSpec::Of(const Models::Battle::Hero& hero) { return BaseSpecOf(hero); }
BaseHeroSpec BaseHeroSpec::Of(const Models::UserHero& hero) { return BaseSpecOf(hero); }

std::int32_t Formation::GetFormationNumber(const BaseHeroSpec& self, std::span<const BaseHeroSpec> party) {
  const auto elementOf = [](const BaseHeroSpec& member) { return member.HeroEvolution->Hero()->ElementType; };
  // For a party with the elements 1, 1 and 2, the first two heroes get 2 and the third gets 1. He
  // counts himself only because he is in the party that is passed in.
  return static_cast<std::int32_t>(std::ranges::count(party, elementOf(self), elementOf));
}

Models::RowPtr<Models::PartyElementBonus> Formation::GetFormation(std::int32_t formationNumber) {
  // The number must match exactly; a count without a row of its own gives no bonus, not that of
  // the next lower one.
  return Models::PartyElementBonuses::All().First([=](const Models::PartyElementBonus& bonus) { return bonus.Number == formationNumber; });
}

Models::RowList<Models::PartySkill> PartySkill::GetActivePartySkills(const Models::HeroEvolution& owner,
                                                                     const Models::HeroEvolution& other) {
  Models::RowList<Models::PartySkill> active;
  for (const auto skill : owner.GetPartySkills())
    if (const auto row = skill->PartySkills().First(); row && IsActive(*row, other)) active.Add(row);
  return active;
}

bool PartySkill::IsActive(const Models::PartySkill& skill, const Models::HeroEvolution& evolution) {
  const auto hero = evolution.Hero();
  // All three conditions must hold, and unused ones pass as Party.
  return MeetsCondition(*hero, skill.EffectTarget1, skill.EffectTargetValue1) &&
         MeetsCondition(*hero, skill.EffectTarget2, skill.EffectTargetValue2) &&
         MeetsCondition(*hero, skill.EffectTarget3, skill.EffectTargetValue3);
}

AdditionalEffect::AdditionalEffect(const Battle::BaseHeroSpec& baseSpec, std::span<const Battle::BaseHeroSpec> party)
    : baseHeroSpec(baseSpec),
      baseParameter(StatusParameter::OfGrowth(baseSpec.Level, baseSpec.AwakeLevel, *baseSpec.HeroEvolution)),
      formationNumber(Formation::GetFormationNumber(baseSpec, party)) {
  // Without a bonus the formation layer stays as it was constructed and the description stays
  // empty.
  if (const auto bonus = Formation::GetFormation(formationNumber)) {
    formation = StatusParameter::OfFormation(*bonus);
    formationDescription = bonus->Description;
  }

  Models::RowList<Models::PartySkill> all;
  for (const Battle::BaseHeroSpec& member : party) {
    // The member is the giver and this hero the receiver. The hero is in the party himself, so his
    // own party skills count too if he meets their conditions.
    const auto given = PartySkill::GetActivePartySkills(*member.HeroEvolution, *baseSpec.HeroEvolution);
    float score = 0;
    for (const auto skill : given) {
      all.Add(skill);
      score += skill->Score;
    }
    // Keyed by CharacterID, so the ids within a party should differ: a repeated one replaces the
    // earlier entry, though its score still goes into the total. Absolute may be called here
    // because baseParameter was set in the initializer list.
    personalPartySkillParameters[member.CharacterID] = Absolute(StatusParameter::OfPartySkills(given));
    personalPartySkillScores[member.CharacterID] = score;
    partySkillScore += score;
  }
  // Built once from the skills of all members together, not by adding up the personal parameters,
  // which are already absolute.
  partySkill = StatusParameter::OfPartySkills(all);
}

float AdditionalEffect::GetPersonalParytSkillScore(std::int32_t characterId) const {
  const auto found = personalPartySkillScores.find(characterId);
  // A character who is not in the party gives 0.
  return found == personalPartySkillScores.end() ? 0 : RateOf(found->second);
}

StatusParameter AdditionalEffect::Absolute(const StatusParameter& bonus) const {
  StatusParameter absolute;
  absolute.Apply(baseParameter, bonus);
  return absolute;
}

float AdditionalEffect::RateOf(float score) {
  const std::int32_t limit = Models::GlobalLimit::PartySkillLimit();
  // Scores of 30 and 20 against a limit of 100 fill 0.5 of the gauge. A limit of 0 or less gives 0
  // and no division.
  return limit > 0 ? score / static_cast<float>(limit) : 0;
}

std::vector<AdditionalEffectPtr> AdditionalEffects::Get(std::span<const BaseHeroSpec> party) {
  std::vector<AdditionalEffectPtr> effects;
  // Each member is weighed against the whole party, himself included, so any change of the line-up
  // means computing all of them anew.
  for (const BaseHeroSpec& member : party) effects.push_back(std::make_shared<const AdditionalEffect>(member, party));
  return effects;
}

}  // namespace Radez::QV::Battle
