#pragma once
// Shops that trade for what is won in the game.
#include "protocol/api/Endpoint.h"

namespace Radez::QV::Protocol {

struct ShopsInitRequest {
  ENDPOINT(Get, "/shops/init", Player, ResponseBase)
  FIELDS(ShopsInitRequest, (std::uint32_t, ShopId))
};

struct ShopsBuyRequest {
  ENDPOINT(Post, "/shops/buy", Player, ResponseBase)
  FIELDS(ShopsBuyRequest, (std::uint32_t, ShopProductId))
};

}  // namespace Radez::QV::Protocol
