#pragma once
#include "game/data/heroes/Growth.h"
#include "game/data/heroes/HeroLooks.h"
#include "protocol/tables/Heroes.h"

namespace Radez::QV::Models {

// A stage of a hero: the range of his stats, his skills, and the skin that he wears unless the player chooses another.
struct HeroEvolution : Protocol::HeroEvolution, Evolution<HeroEvolution>, HeroLooks<HeroEvolution> {
  std::string DisplayName() const;
  RowPtr<HeroEvolution> MaxHeroEvolution() const { return LastStage(); }
  RowPtr<HeroEvolution> NextHeroEvolution() const { return NextStage(); }
  std::int64_t BlustDifference(std::int32_t before, std::int32_t after) const { return BlastDifference(before, after); }
  bool IsMatchEnhanceType(Protocol::EnhanceType type) const { return IsMember(EnhanceType, type); }
  bool IsMatchAwakeningType(Protocol::AwakeningType type) const { return IsMember(AwakeningType, type); }

  RowList<Skill> GetActiveSkills() const { return GetSkills(Protocol::SkillType::Active); }
  RowList<Skill> GetPartySkills() const { return GetSkills(Protocol::SkillType::Party); }
  RowList<Skill> GetPassiveSkills() const;  // with those for the party
  // Of the last stage: what the hero can still learn.
  RowList<HeroEvolutionSkill> GetMaxActiveSkills() const;
  RowList<HeroEvolutionSkill> GetMaxPassiveSkills() const;
  std::int32_t MaxActiveSkillCount() const { return static_cast<std::int32_t>(GetMaxActiveSkills().size()); }
  std::int32_t MaxPassiveSkillCount() const { return static_cast<std::int32_t>(GetMaxPassiveSkills().size()); }

  std::string GetFacialIconAssetBundleName(std::uint8_t facialType) const { return FacialIcon(facialType); }
  std::string IconAssetBundleName() const { return FacialIcon(1); }

  RowPtr<Models::Hero> Hero() const;
  RowPtr<Models::HeroSkin> HeroSkin() const;
  RowPtr<Models::HeroLevelupExp> HeroLevelupExp() const;
  RowList<HeroEvolutionSkill> HeroEvolutionSkills() const;
  RowList<HeroEvolutionItem> HeroEvolutionItems() const;  // what it takes to get here
  RowList<UserHero> UserHeroes() const;
};
struct HeroEvolutions : Table<HeroEvolution> {
  using HeroEvolution = Models::HeroEvolution;
  using EnhanceType = Protocol::EnhanceType;
  using AwakeningType = Protocol::AwakeningType;
};

}  // namespace Radez::QV::Models
