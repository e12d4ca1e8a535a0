/*
 * Registers the table of gacha preview equipment; opening it unregistered would raise.
 */
#include "game/data/Gachas.h"

namespace Radez::QV::Models {

REGISTER_TABLE(GachaRewardPreviewEquip)

}  // namespace Radez::QV::Models
