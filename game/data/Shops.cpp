/*
 * Registers the shop table; opening it unregistered would raise.
 */
#include "game/data/Shops.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Shop)

}  // namespace Radez::QV::Models
