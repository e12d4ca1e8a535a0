#include "game/data/shops/Shops.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Shop)
REGISTER_TABLE(ShopProduct)

}  // namespace Radez::QV::Models
