/*
 * Describes heroes as rows that refer to each other by id columns rather than by pointers. Texts,
 * scenarios, awakening rows and evolutions carry a HeroId, while the items and skills of an
 * evolution carry a HeroEvolutionId. Enhancement materials name no hero and are matched by element
 * instead. A column such as ElementType hides the enum of the same name inside its struct, so code
 * in a member function reads the column there.
 */
#pragma once
// Heroes, how they grow, and the player's own.
#include "protocol/tables/Growth.h"
#include "protocol/tables/Kinds.h"
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

struct Hero {
  TABLE(Heroes, "h", Master)
  FIELDS(Hero, (std::uint16_t, Id), (std::uint16_t, HeroPersonalId), (std::uint8_t, Rarity), (std::uint8_t, JobType),
         (std::uint8_t, ElementType), (std::uint8_t, Cost), (float, MoveSpeed), (float, BattleMoveSpeed), (std::uint8_t, HasSuperArmor),
         (float, KnockbackCutRate), (std::uint8_t, CharacterSize), (float, CharacterSizeX), (float, CharacterSizeY),
         (float, CharacterSizeZ), (std::uint8_t, Sex), (std::uint8_t, ParameterType))
};

struct HeroText {
  TABLE(HeroTexts, "ht", Master)
  FIELDS(HeroText, (std::uint16_t, Id), (std::uint16_t, HeroId), (std::string, FullName), (std::string, Cv), (std::string, Description))
};

struct HeroScenario {
  TABLE(HeroScenarios, "hc", Master)
  FIELDS(HeroScenario, (std::uint32_t, Id), (std::uint16_t, HeroId), (std::uint16_t, ScenarioPhase), (std::uint32_t, StoryCode))
};

// Holds no hero id: an evolution points here through its DefaultHeroSkinId.
struct HeroSkin {
  TABLE(HeroSkins, "hs", Master)
  FIELDS(HeroSkin, (std::uint16_t, Id), (std::string, Name), (std::uint8_t, SkinType), (std::uint32_t, SkinCode), (std::uint16_t, BoneType),
         (std::uint16_t, MotionCode))
};

struct HeroEnhancementItem {
  TABLE(HeroEnhancementItems, "hen", Master)
  FIELDS(HeroEnhancementItem, (std::uint32_t, Id), (std::uint32_t, ItemId), (std::uint8_t, ElementType), (std::uint32_t, Exp))
  static constexpr float ElementBonus = 50;  // percent
  // A material suits a hero of its own element, or any hero when it is ElementAll. With
  // ElementType 2, it gives the bonus to a hero of element 2 and plain Exp to one of element 3.
  // ElementAll is 6, the number that ElementNone has among heroes, so a hero without an element
  // gets the bonus from such materials alone.
  std::uint32_t ExpFor(const Hero& hero) const {
    // The cast is needed because a scoped enum does not compare with the column's plain number.
    const bool suits = ElementType == hero.ElementType || ElementType == static_cast<std::uint8_t>(MaterialElement::ElementAll);
    return suits ? ExpWithBonus(Exp, ElementBonus) : Exp;
  }
};

struct HeroAwakeningItem {
  TABLE(HeroAwakeningItems, "hai", Master)
  FIELDS(HeroAwakeningItem, (std::uint32_t, Id), (std::uint32_t, HeroId), (std::uint32_t, ItemId), (std::uint16_t, Amount))
};

struct HeroToAwakeningItem {
  TABLE(HeroToAwakeningItems, "hta", Master)
  FIELDS(HeroToAwakeningItem, (std::uint16_t, Id), (std::uint16_t, HeroId), (std::uint32_t, ItemId), (std::uint16_t, Amount))
};

struct HeroEvolution : GrowthStage {
  TABLE(HeroEvolutions, "he", Master)
  FIELDS(HeroEvolution, (std::uint32_t, Id), (std::uint16_t, HeroId), (std::uint16_t, HeroLevelupExpId),
         (std::uint32_t, MinCooltimeReduction), (std::uint32_t, MaxCooltimeReduction), (std::uint8_t, MaxCombinationState),
         (std::uint16_t, DefaultHeroSkinId))
};

struct HeroEvolutionItem {
  TABLE(HeroEvolutionItems, "hev", Master)
  FIELDS(HeroEvolutionItem, (std::uint32_t, Id), (std::uint32_t, HeroEvolutionId), (std::uint32_t, ItemId), (std::uint16_t, Amount))
};

struct HeroEvolutionSkill {
  TABLE(HeroEvolutionSkills, "hes", Master)
  FIELDS(HeroEvolutionSkill, (std::uint32_t, Id), (std::uint32_t, HeroEvolutionId), (std::uint32_t, SkillId), (std::uint8_t, AppearType))
};

// Adds no columns of its own; they come from GrowthCost.
struct HeroGrowupCost : GrowthCost {
  TABLE(HeroGrowupCosts, "hgc", Master)
};

// Likewise takes its columns from LevelCurve.
struct HeroLevelupExp : LevelCurve {
  TABLE(HeroLevelupExps, "hle", Master)
};

}  // namespace Radez::QV::Protocol
