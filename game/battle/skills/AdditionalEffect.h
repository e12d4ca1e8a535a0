#pragma once
// What a hero gains from the line-up that he stands in: from the others of his element, and from everybody's party skills.
#include <map>

#include "game/battle/skills/PassiveSkill.h"
#include "game/battle/status/StatusParameter.h"
#include "game/data/Table.h"

namespace Radez::QV::Battle {

// As much of a hero as these sums need.
struct BaseHeroSpec {
  static BaseHeroSpec Of(const Models::Battle::Hero& hero);
  static BaseHeroSpec Of(const Models::UserHero& hero);

  std::int32_t CharacterID = 0;  // the hero's personal id
  std::int32_t Level = 0, AwakeLevel = 0;
  Models::RowPtr<Models::HeroEvolution> HeroEvolution;
};

struct Formation {
  static std::int32_t GetFormationNumber(const BaseHeroSpec& self, std::span<const BaseHeroSpec> party);  // the hero counts himself
  static Models::RowPtr<Models::PartyElementBonus> GetFormation(std::int32_t formationNumber);            // or none
};

struct PartySkill {
  // Those of the owner's party skills that the other hero meets all three conditions of.
  static Models::RowList<Models::PartySkill> GetActivePartySkills(const Models::HeroEvolution& owner, const Models::HeroEvolution& other);
  static bool IsActive(const Models::PartySkill& skill, const Models::HeroEvolution& evolution);
};

class AdditionalEffect {
public:
  AdditionalEffect(const Battle::BaseHeroSpec& baseSpec, std::span<const Battle::BaseHeroSpec> party);

  const Battle::BaseHeroSpec& BaseHeroSpec() const { return baseHeroSpec; }
  std::int32_t FormationNumber() const { return formationNumber; }

  // --- For the battle: layers with their percentages ---
  const StatusParameter& GetIngameFormation() const { return formation; }
  const StatusParameter& GetIngamePartySkill() const { return partySkill; }

  // --- For the screens: in absolute numbers ---
  const StatusParameter& BaseParameter() const { return baseParameter; }
  StatusParameter FormationParameter() const { return Absolute(formation); }
  const std::string& FormationDescription() const { return formationDescription; }  // empty without a bonus
  StatusParameter PartySkillParameter() const { return Absolute(partySkill); }
  // What each member gives him, by CharacterID.
  const std::map<std::int32_t, StatusParameter>& PersonalPartySkillParameters() const { return personalPartySkillParameters; }
  // Shares of the gauge; they may pass 1.
  float PartySkillScoreRate() const { return RateOf(partySkillScore); }
  float GetPersonalParytSkillScore(std::int32_t characterId) const;

private:
  StatusParameter Absolute(const StatusParameter& bonus) const;
  static float RateOf(float score);

  Battle::BaseHeroSpec baseHeroSpec;
  StatusParameter baseParameter, formation, partySkill;
  std::int32_t formationNumber;
  std::string formationDescription;
  float partySkillScore = 0;
  std::map<std::int32_t, StatusParameter> personalPartySkillParameters;
  std::map<std::int32_t, float> personalPartySkillScores;
};

struct AdditionalEffects {
  static std::vector<AdditionalEffectPtr> Get(std::span<const BaseHeroSpec> party);  // one for each, in their order
};

}  // namespace Radez::QV::Battle
