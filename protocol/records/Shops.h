/*
 * Counts the player's purchases by product and by price, with a time of reset in each row.
 */
#pragma once
// What the player has bought.
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

struct UserShopProduct {
  TABLE(UserShopProducts, "usp", Player)
  FIELDS(UserShopProduct, (std::uint64_t, Id), (std::uint32_t, ShopProductId), (std::uint32_t, CurrentShopPriceId),
         (std::uint32_t, CurrentShopPriceAmount), (std::uint32_t, TotalShopPriceAmount), (Engine::DateTime, ResetAt))
};

// ShopPriceId has 16 bits here, while CurrentShopPriceId in UserShopProduct has 32.
struct UserShopPriceBuyAmount {
  TABLE(UserShopPriceBuyAmounts, "usa", Player)
  FIELDS(UserShopPriceBuyAmount, (std::uint64_t, Id), (std::uint16_t, ShopPriceId), (std::uint32_t, Amount), (Engine::DateTime, ResetAt))
};

}  // namespace Radez::QV::Protocol
