/*
 * Describes exchange shops as a tree of rows: a shop has products by ShopId, and a product has
 * prices by ShopProductId. What is particular to a currency stands in side tables for items,
 * jewels and wallets, one set for the shop and one for the price. A reader takes the kind from the
 * parent row first and then looks in the side table for that kind.
 */
#pragma once
// Exchange shops and the player's trades.
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

// What a shop takes, and what a price is counted in.
enum class ShopCurrency : std::uint8_t { Wallet = 1, Item, Jewel };
// The same number means something else in JewelType of Kinds.h: 2 is Purchased here but Ios there.
// The JewelType columns below have the 32 bits of this enum.
enum class ShopJewelType : std::uint32_t { Every = 1, Purchased };
// How often a product's limit begins anew.
enum class ShopExpireType : std::uint8_t { Free = 1, Day, Week, Month };

struct Shop {
  TABLE(Shops, "sh", Master)
  FIELDS(Shop, (std::uint32_t, Id), (Engine::DateTime, PublishedAt), (Engine::DateTime, ExpiredAt), (std::string, Name),
         (std::uint8_t, CurrencyType), (std::string, Digest))
};

struct ShopCurrencyItem {
  TABLE(ShopCurrencyItems, "sci", Master)
  FIELDS(ShopCurrencyItem, (std::uint32_t, Id), (std::uint32_t, ShopId), (std::uint32_t, ItemId))
};

struct ShopCurrencyJewel {
  TABLE(ShopCurrencyJewels, "scj", Master)
  FIELDS(ShopCurrencyJewel, (std::uint32_t, Id), (std::uint32_t, ShopId), (std::uint32_t, JewelType))
};

struct ShopCurrencyWallet {
  TABLE(ShopCurrencyWallets, "scw", Master)
  FIELDS(ShopCurrencyWallet, (std::uint32_t, Id), (std::uint32_t, ShopId), (std::uint8_t, WalletType))
};

// ExpireType stands here, while the count that it applies to is LimitCount in the product's
// prices.
struct ShopProduct {
  TABLE(ShopProducts, "sp", Master)
  FIELDS(ShopProduct, (std::uint32_t, Id), (std::uint32_t, ShopId), (std::uint32_t, FromShopProductId), (std::uint8_t, ExpireType),
         (std::uint8_t, PresentType), (std::uint32_t, PresentId), (std::uint32_t, Amount), (std::optional<Engine::Bytes>, OptionalData))
};

// Has no amount itself. PriceType tells which side table holds it: 1 for ShopPriceWallet, 2 for
// ShopPriceItem, 3 for ShopPriceJewel.
struct ShopPrice {
  TABLE(ShopPrices, "spr", Master)
  FIELDS(ShopPrice, (std::uint32_t, Id), (std::uint32_t, ShopProductId), (std::uint32_t, FromShopPriceId), (std::uint8_t, PriceType),
         (std::uint32_t, LimitCount))
};

struct ShopPriceItem {
  TABLE(ShopPriceItems, "spi", Master)
  FIELDS(ShopPriceItem, (std::uint32_t, Id), (std::uint32_t, ShopPriceId), (std::uint32_t, ItemId), (std::uint32_t, Amount))
};

struct ShopPriceJewel {
  TABLE(ShopPriceJewels, "spj", Master)
  FIELDS(ShopPriceJewel, (std::uint32_t, Id), (std::uint32_t, ShopPriceId), (std::uint32_t, JewelType), (std::uint32_t, Amount))
};

struct ShopPriceWallet {
  TABLE(ShopPriceWallets, "spw", Master)
  FIELDS(ShopPriceWallet, (std::uint32_t, Id), (std::uint32_t, ShopPriceId), (std::uint8_t, WalletType), (std::uint32_t, Amount))
};

}  // namespace Radez::QV::Protocol
