#pragma once
// Whose hero the pages of details show.
#include <variant>

#include "game/data/battle/BattleRecords.h"

namespace Radez::QV::UI {

// One of the player's, with what he is to be shown with; either piece may be none.
struct UserDataDetail {
  Models::RowPtr<Models::UserHero> UserHero;
  Models::RowPtr<Models::UserEquip> Weapon, Accessory;
};

// A member of one of the player's parties.
struct PartyDetail {
  Models::RowPtr<Models::UserPartyHero> UserPartyHero;
  Models::RowPtr<Models::UserPartyHeroEquip> Weapon, Accessory;
};

// Another player's, who carries his equipment with him.
struct BattleDetail {
  Models::Battle::Hero Hero;
  std::string UserName;
};

using DetailModel = std::variant<UserDataDetail, PartyDetail, BattleDetail>;

// None for another player's hero.
std::optional<UserDataDetail> OwnedOf(const DetailModel& model);

}  // namespace Radez::QV::UI
