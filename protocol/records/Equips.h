/*
 * Holds the player's own pieces of equipment and the equipment skins he has, with a 64-bit Id for
 * each row.
 */
#pragma once
// The player's weapons and accessories.
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

// DeletedAt is not optional, so a piece still in use holds a value there too.
struct UserEquip {
  TABLE(UserEquips, "ue", Player)
  FIELDS(UserEquip, (std::uint64_t, Id), (std::uint32_t, EquipEvolutionId), (std::uint16_t, Level), (std::uint32_t, Exp),
         (std::uint16_t, AwakeningLevel), (Engine::DateTime, DeletedAt))
};

struct UserEquipSkin {
  TABLE(UserEquipSkins, "ues", Player)
  FIELDS(UserEquipSkin, (std::uint64_t, Id), (std::uint32_t, EquipSkinId))
};

}  // namespace Radez::QV::Protocol
