/*
 * Writes the facts of a hero or a piece of equipment into whatever labels the owning view has, and
 * empties them when given no row. The fuller setters call the basic one first and then add stats
 * and levels. Writes to labels go through WriteSpec, which skips a missing one, and skill buttons
 * go through OfferSkills, which replaces the earlier tap handler. The heart stands apart: it sends
 * a request on a tap and repaints itself from the hero's refreshed row.
 */
#include "game/screens/heroes/details/SpecViews.h"

#include "engine/data/Localization.h"
#include "engine/ui/RichText.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/screens/equipment/DismantlePopups.h"
#include "game/screens/heroes/HeroRequest.h"
#include "game/screens/heroes/details/SkillDetailPopup.h"
#include "game/screens/heroes/lists/DragIcons.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/ui/icons/SpriteSheetUtility.h"

namespace Radez::QV::UI {
namespace {

using Models::Stat;

// Into a label that a view may lack.
void WriteSpec(const Ref<Engine::Label>& label, std::string_view text) {
  if (label) label->SetText(text);
}

// A skill button that the view may lack opens these skills from now on; without any, it rests.
void OfferSkills(const Ref<Engine::Button>& button, std::optional<Popup::SkillDetailPopupInitializeData> skills, SubscriptionSlot& taps) {
  // Cleared before the button is checked and before a new handler is added; without this, a view
  // set twice would open the skills of both heroes on one tap.
  taps.Clear();
  if (!button) return;
  button->SetInteractable(skills.has_value());
  // The lambda owns a copy of the skills, so a tap opens what was offered when the view was set.
  if (skills) button->OnClick().Subscribe([skills] { skills->Open(); }).AddTo(taps);
}

}  // namespace

// --- A hero ---

void HeroSpecView::SetHeroSpec(const Models::RowPtr<Models::UserHero>& hero) {
  if (levelRoot) levelRoot->SetActive(static_cast<bool>(hero));
  if (!hero) {
    // Only the labels that this method fills are emptied here; SetHeroSpecWithParameter empties
    // the stats and the other two level labels itself.
    for (const Text& label : {nameText, parameterTypeText, levelText, rarity, characterVoiceText}) WriteSpec(label, "");
    if (iconView) iconView->Icon().ChangeVisible(false);
    return OfferSkills(skillButton, std::nullopt, skillTaps);
  }
  if (iconView) {
    Icons::IconInfo icon = IconOf(*hero);
    // Type and value are changed before the icon is set up, so it carries the level: a hero of
    // level 40 gets "40".
    icon.ValueType = Icons::Icon::ValueType::Level;
    icon.Value = std::to_string(hero->Level);
    iconView->Icon().SetupBasicParts(icon);
  }
  const auto text = hero->Hero()->HeroText();
  WriteSpec(nameText, Engine::RichText::Escape(hero->HeroEvolution()->DisplayName()));
  WriteSpec(parameterTypeText, hero->Hero()->ParameterTypeName());
  WriteSpec(levelText, std::to_string(hero->Level));
  WriteSpec(rarity, SpriteSheetUtility::RaritySpriteText(hero->Rarity()));
  // A hero may have no text row, and the voice label is then empty.
  WriteSpec(characterVoiceText, text ? text->Cv : "");
  OfferSkills(skillButton, Popup::SkillDetailPopupInitializeData::Of(*hero->HeroEvolution()), skillTaps);
}

void HeroSpecView::SetHeroSpecWithParameter(const Models::RowPtr<Models::UserHero>& hero) {
  // Runs first and copes with an empty row by itself; each line below repeats the test, so stats
  // of an earlier hero do not linger.
  SetHeroSpec(hero);
  for (const auto& [label, stat] : {std::pair(attackText, Stat::Attack),
                                    {defenseText, Stat::Defense},
                                    {hpText, Stat::HP},
                                    {blastText, Stat::Blast},
                                    {smashText, Stat::Smash}})
    WriteSpec(label, hero ? std::to_string(hero->StatOf(stat)) : "");
  WriteSpec(awakenlevelText, hero ? std::to_string(hero->AwakeningLevel) : "");
  WriteSpec(specLevelText, hero ? std::to_string(hero->Level) : "");
}

// --- A piece of equipment ---

void EquipStatusView::SetEquipStatusTop(const Models::RowPtr<Models::UserEquip>& equip) {
  // The level block is for weapons only, though the level label below is filled for an accessory
  // too.
  if (equipLevelRoot) equipLevelRoot->SetActive(equip && equip->IsWeapon());
  WriteSpec(equipNameText, equip ? equip->EquipEvolution()->Name : "");
  WriteSpec(weaponLevelText, equip ? std::to_string(equip->Level) : "");
  WriteSpec(rarity, equip ? SpriteSheetUtility::RaritySpriteText(equip->Rarity()) : "");
  std::optional<Popup::SkillDetailPopupInitializeData> skills;
  if (equip) skills = Popup::SkillDetailPopupInitializeData::Of(*equip->EquipEvolution());
  // Judged by the maximum, not by what is learned: equipment that can never have a skill gets a
  // resting button, while one with a maximum of 1 and nothing learned still opens, showing a
  // locked slot.
  if (skills && skills->LeftTabSkills.MaxSkillCount == 0) skills.reset();
  OfferSkills(skillButton, std::move(skills), skillTaps);
}

void EquipStatusView::SetWeaponStatusAll(const Models::RowPtr<Models::UserEquip>& equip) {
  SetEquipStatusTop(equip);
  // The bare format writes the number alone, so an attack of 120 reads "120";
  // SetHeroEquipStatusAll passes a localized phrase to wrap the same number.
  SetStats(equip, "{0}");
  const bool isWeapon = equip && equip->IsWeapon();
  WriteSpec(weaponAwakenlevelText, isWeapon ? std::to_string(equip->AwakeningLevel) : "");
  WriteSpec(weaponSpecLevelText, isWeapon ? std::to_string(equip->Level) : "");
}

void EquipStatusView::SetHeroEquipStatusAll(const Models::RowPtr<Models::UserEquip>& equip) {
  SetEquipStatusTop(equip);
  SetStats(equip, Engine::Localize("Words/HeroEquipStatus"));
}

void EquipStatusView::SetStats(const Models::RowPtr<Models::UserEquip>& equip, std::string_view format) const {
  // The weapon test sits inside the loop so that an accessory, or no equipment at all, still
  // empties all five labels instead of leaving old numbers.
  for (const auto& [label, stat] : {std::pair(weaponAttackText, Stat::Attack),
                                    {weaponDefenseText, Stat::Defense},
                                    {weaponHPText, Stat::HP},
                                    {weaponBlastText, Stat::Blast},
                                    {weaponSmashText, Stat::Smash}})
    WriteSpec(label, equip && equip->IsWeapon() ? Engine::Format(format, equip->StatOf(stat)) : "");
}

void EquipStatusView::SetEquipSellStatus(const Models::RowPtr<Models::UserEquip>& equip) const {
  // The default price only fills the variable when there is no equipment; the labels are then
  // emptied, not set to 0.
  const SellPrice price = equip ? SellPrice::Of(*equip) : SellPrice();
  WriteSpec(sellPrice, equip ? std::to_string(price.Gold) : "");
  WriteSpec(sellPoint, equip ? std::to_string(price.AwakeSellPoint) : "");
}

// --- The heart ---

Subscription FavoriteButton::BindToHero(const Models::RowPtr<Models::UserHero>& hero) const {
  // Without a hero the caller gets an empty subscription, and the button keeps the sprite it had.
  if (!hero) return {};
  const auto toggle = [hero] {
    // The state is read again at each tap, because the row captured here may date from before an
    // earlier toggle; a second tap then undoes the first.
    return hero->RefreshedInstance()->Favorited ? HeroRequest::ExecuteUnFavoriteRequest(*hero) : HeroRequest::ExecuteFavoriteRequest(*hero);
  };
  // StartWith sends one value on subscribing, so the heart is painted before any tap; after that
  // it is repainted when a request gives its result. The lambda copies the image and the hero, so
  // it does not depend on this object.
  return button->OnClick().SelectMany(toggle).StartWith({}).Subscribe([hero, image = buttonImage] {
    image->SetSprite(
        SpritePackageManager::Instance().FindSprite(SpritePackageHash::FavoriteBackgrounds, hero->RefreshedInstance()->Favorited ? 1 : 2));
  });
}

}  // namespace Radez::QV::UI
