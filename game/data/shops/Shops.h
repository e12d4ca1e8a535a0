#pragma once
#include "game/data/Table.h"
#include "protocol/tables/Shops.h"

namespace Radez::QV::Models {

struct Shop : Protocol::Shop {};
struct Shops : Table<Shop> {
  using Shop = Models::Shop;
};

// What a shop gives for its price.
struct ShopProduct : Protocol::ShopProduct {
  RowPtr<Models::Shop> Shop() const { return Shops::First<&Models::Shop::Id>(ShopId); }
};
struct ShopProducts : Table<ShopProduct> {
  using ShopProduct = Models::ShopProduct;
};

}  // namespace Radez::QV::Models
