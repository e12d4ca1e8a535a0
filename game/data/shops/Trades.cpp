/*
 * Works out what shops charge, what the player holds of it, and how far he may still trade a
 * product. Cost and HoldingsFor both yield Currency values, whose Kind decides which table their
 * Id is looked up in. An Offer joins a product with its price steps and the player's record of it.
 * Nothing is cached in the offer, so each question reads the tables again and follows a trade as
 * soon as the record changes.
 */
#include "game/data/shops/Trades.h"

#include "game/data/account/Currencies.h"
#include "game/data/account/Items.h"
#include "game/data/account/UserItems.h"
#include "game/foundation/time/Times.h"

namespace Radez::QV::Models {

REGISTER_TABLE(ShopCurrencyItem)
REGISTER_TABLE(ShopCurrencyJewel)
REGISTER_TABLE(ShopCurrencyWallet)
REGISTER_TABLE(ShopPrice)
REGISTER_TABLE(ShopPriceItem)
REGISTER_TABLE(ShopPriceJewel)
REGISTER_TABLE(ShopPriceWallet)
REGISTER_TABLE(UserShopProduct)

using Protocol::ShopCurrency;
using Protocol::ShopJewelType;

// --- What is paid with ---

std::uint64_t Currency::Held() const {
  // The same Id means a wallet type, an item or a jewel type depending on Kind, so the two must be
  // set together. A wallet or item without a row counts as 0 held.
  switch (Kind) {
    case ShopCurrency::Wallet: {
      const auto wallet = UserWallets::First<&UserWallet::WalletType>(Id);
      return wallet ? wallet->Amount : 0;
    }
    case ShopCurrency::Item: {
      const auto stack = UserItems::First<&UserItem::ItemId>(Id);
      return stack ? stack->Amount : 0;
    }
    // A price in purchased jewels is measured against the compensation jewels alone; other jewel
    // types may draw on the total.
    case ShopCurrency::Jewel: return IsMember(Id, ShopJewelType::Purchased) ? UserJewels::CompensationJewels() : UserJewels::TotalJewels();
  }
}

std::string Currency::Name() const {
  switch (Kind) {
    case ShopCurrency::Wallet: return UserWallets::WalletName(static_cast<std::uint8_t>(Id));
    case ShopCurrency::Item: {
      const auto item = Items::First<&Item::Id>(Id);
      return item ? std::string(item->Name) : "";
    }
    case ShopCurrency::Jewel:
      return Engine::Localize(IsMember(Id, ShopJewelType::Purchased) ? "Words/CompensationJewel_Full" : "Words/Jewel");
  }
}

RowPtr<ShopPrice> ShopPrice::FromShopPrice() const { return ShopPrices::First<&ShopPrice::Id>(FromShopPriceId); }

Currencies ShopPrice::Cost() const {
  Currencies cost;
  // A part of the price counts when its row exists and PriceType also names its kind; a row of a
  // kind not named is passed over. Wallet comes first, then jewels, then items, so a price naming
  // jewels and items with two item rows gives three entries.
  if (const auto row = ShopPriceWallets::First<&ShopPriceWallet::ShopPriceId>(Id); row && IsMatchPriceType(ShopCurrency::Wallet))
    cost.push_back({ShopCurrency::Wallet, row->WalletType, row->Amount});
  if (const auto row = ShopPriceJewels::First<&ShopPriceJewel::ShopPriceId>(Id); row && IsMatchPriceType(ShopCurrency::Jewel))
    cost.push_back({ShopCurrency::Jewel, row->JewelType, row->Amount});
  if (IsMatchPriceType(ShopCurrency::Item))
    for (const auto row : ShopPriceItems::Every<&ShopPriceItem::ShopPriceId>(Id))
      cost.push_back({ShopCurrency::Item, row->ItemId, row->Amount});
  return cost;
}

Currencies HoldingsFor(const Shop& shop) {
  Currencies taken;
  if (const auto row = ShopCurrencyWallets::First<&ShopCurrencyWallet::ShopId>(shop.Id);
      row && shop.IsMatchCurrencyType(ShopCurrency::Wallet))
    taken.push_back({ShopCurrency::Wallet, row->WalletType});
  if (const auto row = ShopCurrencyJewels::First<&ShopCurrencyJewel::ShopId>(shop.Id); row && shop.IsMatchCurrencyType(ShopCurrency::Jewel))
    taken.push_back({ShopCurrency::Jewel, row->JewelType});
  if (shop.IsMatchCurrencyType(ShopCurrency::Item))
    for (const auto row : ShopCurrencyItems::Every<&ShopCurrencyItem::ShopId>(shop.Id)) taken.push_back({ShopCurrency::Item, row->ItemId});
  // The entries were added without an amount. Here Amount becomes what the player holds, whereas
  // in Cost it is what he has to pay.
  for (Currency& each : taken) each.Amount = each.Held();
  return taken;
}

namespace {

RowPtr<Shop> FirstShopTaking(ShopCurrency kind, std::uint32_t id) {
  // Kind and id must both match, since a wallet type and an item can share the same number.
  return Shops::All().First([=](const Shop& shop) {
    return std::ranges::any_of(HoldingsFor(shop), [=](const Currency& each) { return each.Kind == kind && each.Id == id; });
  });
}

}  // namespace

RowPtr<Shop> ShopTaking(Protocol::WalletType wallet) { return FirstShopTaking(ShopCurrency::Wallet, static_cast<std::uint32_t>(wallet)); }
RowPtr<Shop> ShopTaking(ShopJewelType jewels) { return FirstShopTaking(ShopCurrency::Jewel, static_cast<std::uint32_t>(jewels)); }

// --- Offers ---

RowList<ShopPrice> Offer::ShopPrices() const { return Models::ShopPrices::Every<&ShopPrice::ShopProductId>(product->Id); }
RowPtr<UserShopProduct> Offer::Record() const { return UserShopProducts::First<&UserShopProduct::ShopProductId>(product->Id); }

RowPtr<ShopPrice> Offer::CurrentPrice() const {
  // After the first trade the record says which step holds, even if its price row cannot be found
  // and the result is none. Before that, the first step that follows no other is taken.
  if (const auto record = Record()) return Models::ShopPrices::First<&ShopPrice::Id>(record->CurrentShopPriceId);
  return ShopPrices().First([](const ShopPrice& price) { return !price.FromShopPrice(); });
}

std::uint32_t Offer::TotalLimit() const {
  std::uint32_t limit = 0;
  // Steps limited to 3 and 5 trades give 8 for the product. No steps, or steps with limit 0, give
  // 0, which HasLimitCount reads as having no limit.
  for (const auto price : ShopPrices()) limit += price->LimitCount;
  return limit;
}

// The limit may have been lowered since he traded.
std::uint32_t Offer::TradesLeft() const { return TotalLimit() - (Record() ? std::min(Record()->TotalShopPriceAmount, TotalLimit()) : 0); }

bool Offer::IsListed() const {
  const RowPtr<ShopProduct> before = product->FromShopProduct();
  // The record is asked for as well because a predecessor without a limit has 0 trades left from
  // the start; it would otherwise release its follower before any trade.
  return !before || (Offer(before).Record() && Offer(before).TradesLeft() == 0);
}

std::optional<Engine::DateTime> Offer::NextReset() const {
  using TimeManagements::Times;
  std::optional<Engine::DateTime> reset;
  switch (static_cast<Protocol::ShopExpireType>(product->ExpireType)) {
    case Protocol::ShopExpireType::Day: reset = Times::BeginningOfNextDay(); break;
    case Protocol::ShopExpireType::Week: reset = Times::BeginningOfNextWeek(); break;
    case Protocol::ShopExpireType::Month: reset = Times::BeginningOfNextMonth(); break;
    default: break;
  }
  const RowPtr<Shop> shop = product->Shop();
  // Ticks of 0 mean that the shop has no end. Both times are compared as universal time, and a
  // shop closing at the very moment of the reset counts as closed, so a daily product in a shop
  // that ends at the next day's beginning has no reset.
  const bool isClosedByThen = reset && shop && shop->ExpiredAt.Ticks != 0 && shop->ExpiredAt.ToUniversal() <= reset->ToUniversal();
  return isClosedByThen ? std::nullopt : reset;
}

}  // namespace Radez::QV::Models
