#pragma once
#include <string>
#include <string_view>

#include "engine/maths/Colour.h"

namespace Radez::QV::UI {

// Rows of small signs within a text, as markup for labels: the stars of a rarity, the levels of a skill.
struct SpriteSheetUtility {
  static constexpr std::string_view ActiveSkillIconSpriteName = R"(<sprite name="skill_1">)";
  static constexpr std::string_view PassiveSkillIconSpriteName = R"(<sprite name="skill_2">)";
  static constexpr std::string_view EquipSkillIconSpriteName = R"(<sprite name="skill_3">)";
  static constexpr std::string_view OffSkillIconSpriteName = R"(<sprite name="skill_4">)";
  static constexpr std::string_view OnCombinationIconSpriteName = R"(<sprite name="rarity_icon_4">)";
  static constexpr std::string_view OffCombinationIconSpriteName = R"(<sprite name="rarity_icon_3">)";
  static constexpr std::string_view ScenarioProgressOn = EquipSkillIconSpriteName;
  static constexpr std::string_view ScenarioProgressOff = OffSkillIconSpriteName;

  // As many stars as the rarity is high; with a maximum, dark ones up to that. Empty for a rarity that has no star: 1 to 7 have. Those in
  // white are made once and kept.
  static const std::string& RaritySpriteText(int rarity) { return RaritySpriteText(rarity, rarity); }
  static const std::string& RaritySpriteText(int nowRarity, int maxRarity);
  static std::string RaritySpriteText(int rarity, const Engine::Colour& colour) { return RaritySpriteText(rarity, rarity, colour); }
  static std::string RaritySpriteText(int nowRarity, int maxRarity, const Engine::Colour& colour);
  static std::string OneRaritySpriteText(int rarity);
  static std::string EvolveRaritySpriteText(int baseRarity, int targetRarity);  // the stars kept, then those gained

  // The first sign as often as there is, the second for what is missing to the other number.
  static std::string BaseToTargetSpriteText(int baseAmount, int targetAmount, std::string_view baseSprite, std::string_view targetSprite);
  static std::string CombinationSpriteText(int baseCombination, int targetCombination);
  static std::string ActiveSkillSpriteText(int skill, int maxSkill);
  static std::string PassiveSkillSpriteText(int skill, int maxSkill);
  static std::string EquipSkillSpriteText(int skill, int maxSkill);
  static std::string ScenarioProgressText(int progress, int total);  // "-" where there is nothing to read
};

}  // namespace Radez::QV::UI
