/*
 * Lays shops and their products over the protocol's rows and links them both ways by id, from a
 * shop to its products and from a product back to its shop.
 */
#pragma once
#include "game/data/Table.h"
#include "protocol/tables/Shops.h"

namespace Radez::QV::Models {

struct ShopProduct;

struct Shop : Protocol::Shop {
  bool InSession() const;
  bool IsMatchCurrencyType(Protocol::ShopCurrency type) const { return IsMember(CurrencyType, type); }
  RowList<ShopProduct> ShopProducts() const;

  // On the content server.
  bool HasBanner() const { return !Digest.empty(); }
  std::string ShopAssetPath(std::string_view fileName) const;
  std::string BannerPath() const;
};
struct Shops : Table<Shop> {
  using Shop = Models::Shop;
};

// What a shop gives for its price.
struct ShopProduct : Protocol::ShopProduct {
  // The type is written as Models::Shop because this method's own name hides it here.
  RowPtr<Models::Shop> Shop() const { return Shops::First<&Models::Shop::Id>(ShopId); }
  RowPtr<ShopProduct> FromShopProduct() const;
};
struct ShopProducts : Table<ShopProduct> {
  using ShopProduct = Models::ShopProduct;
};

}  // namespace Radez::QV::Models
