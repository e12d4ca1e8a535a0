#pragma once
// The screens of the hero scene, and what they tell each other.
//
//   ChangeScreen(HeroScreens::HeroDetail, true, std::make_shared<Screens::HeroDetailArgument>(hero, false, false));
#include <memory>
#include <string_view>

#include "game/app/scenes/IScreenArgument.h"
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/records/Equips.h"
#include "protocol/tables/Equips.h"

namespace Radez::QV::Mannequin {
class MannequinCharacter;
}

namespace Radez::QV::UI {

struct HeroScreens {
  static constexpr std::string_view HeroTop = "HeroTopScreen", HeroSelect = "HeroSelectScreen", HeroDetail = "HeroDetailScreen",
                                    HeroEquip = "HeroEquipScreen", HeroGrowup = "HeroGrowupScreen";
  static constexpr std::string_view PartyEdit = "PartyEditScreen", PartyEditParlor = "PartyEditParlorScreen";
  static constexpr std::string_view EquipTop = "EquipTopScreen", EquipSelect = "EquipSelectScreen", EquipGrowup = "EquipGrowupScreen",
                                    EquipSell = "EquipSellScreen", EquipExchange = "EquipExchangeScreen";
  static constexpr std::string_view GrowupAnimation = "GrowupAnimationScreen";
};

}  // namespace Radez::QV::UI

namespace Radez::QV::Screens {

enum class GrowupType : std::int32_t { Enhancement, Evolution, Awakening };

// What a hero or a piece of equipment of the player's needs next. One that has it all is shown its levels.
template <class Owned>
GrowupType NextGrowupOf(const Owned& owned) {
  if (!owned.IsMaxLevel()) return GrowupType::Enhancement;
  if (!owned.IsMaxEvolve()) return GrowupType::Evolution;
  return owned.IsMaxAwakeningLevel() ? GrowupType::Enhancement : GrowupType::Awakening;
}

using Character = std::shared_ptr<Mannequin::MannequinCharacter>;

struct HeroDetailArgument : IScreenArgument {
  HeroDetailArgument(Models::RowPtr<Models::UserHero> hero, Character character, bool isInParty, bool isResetModel)
      : UserHero(std::move(hero)), MannequinCharacter(std::move(character)), IsInParty(isInParty), IsResetModel(isResetModel) {}
  HeroDetailArgument(Models::RowPtr<Models::UserHero> hero, bool isInParty, bool isResetModel)
      : HeroDetailArgument(std::move(hero), nullptr, isInParty, isResetModel) {}

  Models::RowPtr<Models::UserHero> UserHero;
  Character MannequinCharacter;  // none: the screen makes one
  bool IsInParty;                // the one that is being edited
  bool IsResetModel;             // that party is first taken from the stage, and the stage is brought up to date in the end
};

struct HeroEquipArgument : IScreenArgument {
  HeroEquipArgument(Models::RowPtr<Models::UserHero> hero, Character character, bool isNeedResetModel, bool isRequestAPI)
      : UserHero(std::move(hero)),
        MannequinCharacter(std::move(character)),
        IsNeedResetModel(isNeedResetModel),
        IsRequestAPI(isRequestAPI) {}

  Models::RowPtr<Models::UserHero> UserHero;
  Character MannequinCharacter;
  bool IsNeedResetModel;
  bool IsRequestAPI;  // the screen saves the party itself
};

struct HeroGrowupArgument : IScreenArgument {
  using GrowupType = Screens::GrowupType;
  HeroGrowupArgument(Models::RowPtr<Models::UserHero> hero, GrowupType type, Character character, bool isHeroTop)
      : UserHero(std::move(hero)), SelectGrowupType(type), MannequinCharacter(std::move(character)), IsHeroTop(isHeroTop) {}

  Models::RowPtr<Models::UserHero> UserHero;
  GrowupType SelectGrowupType;
  Character MannequinCharacter;
  bool IsHeroTop;
};

struct EquipGrowupSelectArgument : IScreenArgument {
  enum class EquipType : std::int32_t { Weapon, Accessory };
  explicit EquipGrowupSelectArgument(EquipType type) : SelectedEquipType(type) {}

  EquipType SelectedEquipType;
};

struct EquipGrowupArgument : IScreenArgument {
  using GrowupType = Screens::GrowupType;
  EquipGrowupArgument(GrowupType type, Models::RowPtr<Models::UserEquip> equip, bool isWeapon)
      : Growup(type), BaseEquip(std::move(equip)), IsWeapon(isWeapon) {}

  GrowupType Growup;
  Models::RowPtr<Models::UserEquip> BaseEquip;
  bool IsWeapon;
};

struct EquipExchangeArgument : IScreenArgument {
  explicit EquipExchangeArgument(Protocol::ExchangeType type) : SelectedDismantleType(type) {}

  Protocol::ExchangeType SelectedDismantleType;
};

}  // namespace Radez::QV::Screens
