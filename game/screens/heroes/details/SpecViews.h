#pragma once
// Blocks of labels that say what a hero or a piece of equipment is. Plain members of a screen or popup, which has those labels that it has
// room for: templates/heroes/HeroSpec and EquipStatus have them all.
#include "engine/ui/controls/Button.h"
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "game/ui/icons/Icon.h"

namespace Radez::QV::UI {

class HeroSpecView {
  using Text = Ref<Engine::Label>;
  FIELDS(HeroSpecView, (Ref<SceneObject>, levelRoot), (Ref<Icons::IconView>, iconView), (Text, nameText), (Text, parameterTypeText),
         (Text, levelText), (Text, awakenlevelText), (Text, specLevelText), (Text, characterVoiceText), (Text, rarity), (Text, attackText),
         (Text, defenseText), (Text, hpText), (Text, blastText), (Text, smashText), (Ref<Engine::Button>, skillButton))

public:
  // None empties it.
  void SetHeroSpec(const Models::RowPtr<Models::UserHero>& hero);
  void SetHeroSpecWithParameter(const Models::RowPtr<Models::UserHero>& hero);

private:
  SubscriptionSlot skillTaps;
};

class EquipStatusView {
  using Text = Ref<Engine::Label>;
  FIELDS(EquipStatusView, (Ref<SceneObject>, equipLevelRoot), (Text, equipNameText), (Text, weaponLevelText), (Text, rarity),
         (Text, weaponAttackText), (Text, weaponDefenseText), (Text, weaponHPText), (Text, weaponBlastText), (Text, weaponSmashText),
         (Text, weaponAwakenlevelText), (Text, weaponSpecLevelText), (Text, sellPrice), (Text, sellPoint),
         (Ref<Engine::Button>, skillButton))

public:
  // None empties it; so does an accessory what only weapons have.
  void SetEquipStatusTop(const Models::RowPtr<Models::UserEquip>& equip);
  void SetWeaponStatusAll(const Models::RowPtr<Models::UserEquip>& equip);
  void SetHeroEquipStatusAll(const Models::RowPtr<Models::UserEquip>& equip);  // as what it adds to a hero
  void SetEquipSellStatus(const Models::RowPtr<Models::UserEquip>& equip) const;

private:
  void SetStats(const Models::RowPtr<Models::UserEquip>& equip, std::string_view format) const;

  SubscriptionSlot skillTaps;
};

// The heart that marks a hero as one of the player's favourites.
class FavoriteButton {
  FIELDS(FavoriteButton, (Ref<Engine::Button>, button), (Ref<Engine::Image>, buttonImage))

public:
  void SetEnabled(bool isEnabled) const { button->Host()->SetActive(isEnabled); }
  [[nodiscard]] Subscription BindToHero(const Models::RowPtr<Models::UserHero>& hero) const;
};

}  // namespace Radez::QV::UI
