/*
 * Builds rows of signs as label markup by repeating one sign for what is reached and another for
 * what is still open. Most of the functions only choose the two signs and leave the counting to
 * BaseToTargetSpriteText; star rows in a colour build their signs themselves, and the white ones
 * are cached by rarity and maximum.
 */
#include "game/ui/icons/SpriteSheetUtility.h"

#include <map>

#include "engine/core/Single.h"
#include "engine/data/Log.h"
#include "engine/data/Text.h"

namespace Radez::QV::UI {
namespace {

// A count of zero or less adds nothing, so callers may pass a plain difference.
void Repeat(std::string& text, std::string_view sign, int count) {
  for (int i = 0; i < count; ++i) text += sign;
}
std::string Sign(std::string_view name, int number, std::string_view colour) {
  return Engine::Format(R"(<sprite name="{0}_{1}", color=#{2}>)", name, number, colour);
}

// The key is present rarity, then maximum. A map does not move its entries when it grows, so the
// references handed out stay valid.
struct WhiteStars {
  std::map<std::pair<int, int>, std::string> Texts;
};

}  // namespace

const std::string& SpriteSheetUtility::RaritySpriteText(int nowRarity, int maxRarity) {
  auto& texts = Engine::Single<WhiteStars>().Texts;
  const auto [place, isNew] = texts.try_emplace({nowRarity, maxRarity});
  // An out-of-range rarity is kept too, as empty text, so its warning comes once for each pair
  // here.
  if (isNew) place->second = RaritySpriteText(nowRarity, maxRarity, Engine::Colour::White);
  return place->second;
}

std::string SpriteSheetUtility::RaritySpriteText(int nowRarity, int maxRarity, const Engine::Colour& colour) {
  std::string text;
  if (nowRarity < 1 || nowRarity > 7) {
    Engine::Log::Warn("No star stands for the rarity {}", nowRarity);
    return text;
  }
  const std::string tint = colour.ToHex();
  // The number in the sign's name is the present rarity, for the dark stars as well. Rarity 3 of 5
  // gives three signs rarity_icon_3 and two signs rarity_icon_blank_3.
  Repeat(text, Sign("rarity_icon", nowRarity, tint), nowRarity);
  if (nowRarity < maxRarity) Repeat(text, Sign("rarity_icon_blank", nowRarity, tint), maxRarity - nowRarity);
  return text;
}

std::string SpriteSheetUtility::OneRaritySpriteText(int rarity) { return Engine::Format(R"(<sprite name="rarity_icon_{0}">)", rarity); }

// From 3 to 5 this gives three stars of rarity 3, then two of rarity 5.
std::string SpriteSheetUtility::EvolveRaritySpriteText(int baseRarity, int targetRarity) {
  return BaseToTargetSpriteText(baseRarity, targetRarity, OneRaritySpriteText(baseRarity), OneRaritySpriteText(targetRarity));
}

// The target is a total, not an addition: 2 and 5 give two first signs and three second ones. A
// target below the base does not shorten the row.
std::string SpriteSheetUtility::BaseToTargetSpriteText(int baseAmount, int targetAmount, std::string_view baseSprite,
                                                       std::string_view targetSprite) {
  std::string text;
  Repeat(text, baseSprite, baseAmount);
  Repeat(text, targetSprite, targetAmount - baseAmount);
  return text;
}

std::string SpriteSheetUtility::CombinationSpriteText(int baseCombination, int targetCombination) {
  return BaseToTargetSpriteText(baseCombination, targetCombination, OnCombinationIconSpriteName, OffCombinationIconSpriteName);
}
std::string SpriteSheetUtility::ActiveSkillSpriteText(int skill, int maxSkill) {
  return BaseToTargetSpriteText(skill, maxSkill, ActiveSkillIconSpriteName, OffSkillIconSpriteName);
}
std::string SpriteSheetUtility::PassiveSkillSpriteText(int skill, int maxSkill) {
  return BaseToTargetSpriteText(skill, maxSkill, PassiveSkillIconSpriteName, OffSkillIconSpriteName);
}
std::string SpriteSheetUtility::EquipSkillSpriteText(int skill, int maxSkill) {
  return BaseToTargetSpriteText(skill, maxSkill, EquipSkillIconSpriteName, OffSkillIconSpriteName);
}
std::string SpriteSheetUtility::ScenarioProgressText(int progress, int total) {
  // Only zero of zero counts as nothing to read; zero of three still shows three unlit signs.
  if (progress == 0 && total == 0) return "-";
  return BaseToTargetSpriteText(progress, total, ScenarioProgressOn, ScenarioProgressOff);
}

}  // namespace Radez::QV::UI
