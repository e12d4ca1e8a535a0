#pragma once
// Heroes: what does not change while they grow, what is told about them, and how they dress.
#include "game/data/Table.h"
#include "game/data/equipment/WeaponModels.h"
#include "game/data/heroes/HeroLooks.h"
#include "protocol/tables/Heroes.h"

namespace Radez::QV::Models {

struct Hero : Protocol::Hero, HeroLooks<Hero> {
  // What only enemies have: the battle asks both alike.
  static constexpr std::uint8_t MoveType = 0, RaceNo = 0, EnemyRank = 0;
  static constexpr float DamageGravityScale = 0, DeathGravityScale = 0;

  std::string JobName() const;
  std::string SexName() const;
  std::string CharacterSizeName() const;
  std::string ParameterTypeName() const;
  bool IsMatchJobType(Protocol::JobType type) const { return IsMember(JobType, type); }
  bool IsMatchElementType(Protocol::ElementType type) const { return IsMember(ElementType, type); }
  bool IsMatchSex(Protocol::Sex sex) const { return IsMember(Sex, sex); }
  bool IsMatchParameterType(Protocol::ParameterType type) const { return IsMember(ParameterType, type); }

  std::int32_t MaxRarity() const;
  RowPtr<HeroSkin> DefaultHeroSkin() const;            // that of the first stage
  RowPtr<HeroEvolution> OriginalEvolution() const;     // the first stage
  RowPtr<HeroEvolution> SkinChangedEvolution() const;  // the first one in the last new skin

  std::string GetFacialIconAssetBundleName(std::uint8_t facialType) const { return FacialIcon(facialType); }
  std::string IconAssetBundleName() const { return FacialIcon(1); }
  // The weapon of the hero's job, for those that are shown without one of their own.
  std::string DefaultRightWeaponModelAssetBundleName() const;
  std::string DefaultLeftWeaponModelAssetBundleName() const;
  std::vector<AssetManagements::AssetBundleDescriptorPtr> WeaponModelAssetBundleDescriptors() const;
  std::string DefaultWeaponCueSheetPackageAssetBundleName() const;

  RowList<HeroEvolution> HeroEvolutions() const;
  RowList<HeroAwakeningItem> HeroAwakeningItems() const;
  RowPtr<Models::HeroToAwakeningItem> HeroToAwakeningItem() const;
  RowList<HeroScenario> HeroScenarios() const;
  RowPtr<Models::HeroText> HeroText() const;
  RowList<UserHero> UserHeroes() const;
};
struct Heroes : Table<Hero> {
  using Hero = Models::Hero;
  using JobType = Protocol::JobType;
  using ElementType = Protocol::ElementType;
  using Sex = Protocol::Sex;
  using CharacterSize = Protocol::CharacterSize;
  using ParameterType = Protocol::ParameterType;

  // Empty for what has no name.
  static std::string JobName(std::uint8_t type);
  static std::string ElementName(std::uint8_t type);
  static std::string SexName(std::uint8_t type);
  static std::string CharacterSizeName(std::uint8_t type);
  static std::string ParameterTypeName(std::uint8_t type);
  // The first hero is the player himself, and goes by the name that he chose.
  static std::string DisplayName(std::uint16_t heroId, const std::string& name);
};

struct HeroText : Protocol::HeroText {
  std::string DisplayName() const { return Heroes::DisplayName(HeroId, FullName); }
  RowPtr<Models::Hero> Hero() const;
};
struct HeroTexts : Table<HeroText> {
  using HeroText = Models::HeroText;
};

struct HeroScenario : Protocol::HeroScenario {
  bool IsMatchScenarioPhase(Protocol::ScenarioPhase phase) const { return IsMember(ScenarioPhase, phase); }
  RowPtr<Models::Hero> Hero() const;
  RowList<UserHeroScenario> UserHeroScenarios() const;
};
struct HeroScenarios : Table<HeroScenario> {
  using HeroScenario = Models::HeroScenario;
  using ScenarioPhase = Protocol::ScenarioPhase;
};

struct HeroSkin : Protocol::HeroSkin {
  bool IsMatchSkinType(Protocol::SkinType type) const { return IsMember(SkinType, type); }
  RowList<UserHeroSkin> UserHeroSkins() const;
  RowList<UserPartyHero> UserPartyHeroes() const;
  RowList<HeroEvolution> HeroEvolutions() const;
};
struct HeroSkins : Table<HeroSkin> {
  using HeroSkin = Models::HeroSkin;
  using SkinType = Protocol::SkinType;
};

}  // namespace Radez::QV::Models
