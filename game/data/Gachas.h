/*
 * Gives the protocol's row of previewed gacha equipment a type and a table in the game's own
 * namespace.
 */
#pragma once
#include "game/data/Table.h"
#include "protocol/tables/Gachas.h"

namespace Radez::QV::Models {

struct GachaRewardPreviewEquip : Protocol::GachaRewardPreviewEquip {};
struct GachaRewardPreviewEquips : Table<GachaRewardPreviewEquip> {
  using GachaRewardPreviewEquip = Models::GachaRewardPreviewEquip;
};

}  // namespace Radez::QV::Models
