#pragma once
// What the shops take and give, and how often the player has traded. The shops and their products stand in Shops.h.
#include "game/data/shops/Shops.h"
#include "protocol/records/Shops.h"

namespace Radez::QV::Models {

// So much of one thing that is paid with.
struct Currency {
  Protocol::ShopCurrency Kind;
  std::uint32_t Id;  // a wallet type, an item's id or a ShopJewelType
  std::uint64_t Amount = 0;

  std::uint64_t Held() const;
  bool IsShort() const { return Held() < Amount; }
  std::string Name() const;
};
using Currencies = std::vector<Currency>;

struct ShopCurrencyItem : Protocol::ShopCurrencyItem {};
struct ShopCurrencyJewel : Protocol::ShopCurrencyJewel {};
struct ShopCurrencyWallet : Protocol::ShopCurrencyWallet {};
struct ShopPriceItem : Protocol::ShopPriceItem {};
struct ShopPriceJewel : Protocol::ShopPriceJewel {};
struct ShopPriceWallet : Protocol::ShopPriceWallet {};
using ShopCurrencyItems = Table<ShopCurrencyItem>;
using ShopCurrencyJewels = Table<ShopCurrencyJewel>;
using ShopCurrencyWallets = Table<ShopCurrencyWallet>;
using ShopPriceItems = Table<ShopPriceItem>;
using ShopPriceJewels = Table<ShopPriceJewel>;
using ShopPriceWallets = Table<ShopPriceWallet>;

// A step of a product's price. It holds for so many trades; then comes the one that follows it.
struct ShopPrice : Protocol::ShopPrice {
  bool IsMatchPriceType(Protocol::ShopCurrency type) const { return IsMember(PriceType, type); }
  RowPtr<ShopPrice> FromShopPrice() const;
  Currencies Cost() const;  // one wallet, jewels, or some items
};
using ShopPrices = Table<ShopPrice>;

struct UserShopProduct : Protocol::UserShopProduct {};
using UserShopProducts = Table<UserShopProduct>;

// What the player has of all that the shop takes.
Currencies HoldingsFor(const Shop& shop);
// The first shop that takes it, or none.
RowPtr<Shop> ShopTaking(Protocol::WalletType wallet);
RowPtr<Shop> ShopTaking(Protocol::ShopJewelType jewels);

// A product as it stands for the player.
class Offer {
public:
  explicit Offer(RowPtr<ShopProduct> product) : product(std::move(product)) {}

  RowList<ShopPrice> ShopPrices() const;
  RowPtr<UserShopProduct> Record() const;  // none before his first trade
  RowPtr<ShopPrice> CurrentPrice() const;  // may be none
  std::uint32_t TotalLimit() const;
  bool HasLimitCount() const { return TotalLimit() != 0; }
  std::uint32_t TradesLeft() const;
  bool IsSoldOut() const { return HasLimitCount() && TradesLeft() == 0; }
  // One that follows another waits until that is traded up to its limit.
  bool IsListed() const;
  std::optional<Engine::DateTime> NextReset() const;  // none when the shop has closed by then

private:
  RowPtr<ShopProduct> product;
};

}  // namespace Radez::QV::Models
