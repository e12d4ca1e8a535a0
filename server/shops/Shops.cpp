// Trading, and stamina from items.
#include "protocol/api/Shops.h"

#include "protocol/api/Parties.h"
#include "protocol/tables/Shops.h"
#include "server/player/Missions.h"
#include "server/player/Rewards.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

using Trades = std::vector<UserShopProduct>;

Round RoundOf(const Call& call, const ShopProduct& product) {
  switch (static_cast<ShopExpireType>(product.ExpireType)) {
    case ShopExpireType::Day: return Round::Day(call.Now);
    case ShopExpireType::Week: return Round::Week(call.Now);
    case ShopExpireType::Month: return Round::Month(call.Now);
    default: return {};
  }
}

// Without those whose round is over.
Trades CurrentTrades(const Call& call) {
  Trades trades = call.Load<UserShopProduct>();
  std::erase_if(trades, [&](const UserShopProduct& trade) {
    const ShopProduct* product = call.Masters.Find<ShopProduct>(trade.ShopProductId);
    return !product || (RoundOf(call, *product).EndsAt && !call.IsWithin({}, trade.ResetAt));
  });
  return trades;
}

// The product's step that follows another, or with 0 its first.
const ShopPrice* PriceAfter(const Call& call, const ShopProduct& product, std::uint32_t before) {
  for (const ShopPrice& price : call.Masters.Rows<ShopPrice>())
    if (price.ShopProductId == product.Id && price.FromShopPriceId == before) return &price;
  return nullptr;
}

std::uint32_t LimitOf(const Call& call, std::uint32_t productId) {
  std::uint32_t limit = 0;
  for (const ShopPrice& price : call.Masters.Rows<ShopPrice>()) limit += price.ShopProductId == productId ? price.LimitCount : 0;
  return limit;
}

bool HasReachedLimit(const Call& call, const Trades& trades, std::uint32_t productId) {
  const UserShopProduct* trade = FindRow(trades, &UserShopProduct::ShopProductId, productId);
  return trade && trade->TotalShopPriceAmount >= LimitOf(call, productId);
}

void ChargePrice(Call& call, const ShopPrice& price) {
  for (const ShopPriceWallet& cost : call.Masters.Rows<ShopPriceWallet>())
    if (cost.ShopPriceId == price.Id) Charge(call, Reward::Money(static_cast<WalletType>(cost.WalletType), cost.Amount));
  for (const ShopPriceItem& cost : call.Masters.Rows<ShopPriceItem>())
    if (cost.ShopPriceId == price.Id) Charge(call, Reward::Item(cost.ItemId, cost.Amount));
  for (const ShopPriceJewel& cost : call.Masters.Rows<ShopPriceJewel>()) {
    if (cost.ShopPriceId != price.Id) continue;
    if (cost.JewelType != NumberOf(ShopJewelType::Every)) Refuse("TooFewJewels");  // none are ever bought
    Charge(call, Reward::Jewels(cost.Amount));
  }
}

void CheckOpen(const Call& call, std::uint32_t shopId) {
  const Shop* shop = call.Masters.Find<Shop>(shopId);
  if (!shop || !call.IsWithin(shop->PublishedAt, shop->ExpiredAt)) Refuse("ShopClosed");
}

const Answers<ShopsInitRequest> shopsInit([](Call& call, const ShopsInitRequest& request) {
  CheckOpen(call, request.ShopId);
  call.Save(CurrentTrades(call));
  return ResponseBase();
});

const Answers<ShopsBuyRequest> shopsBuy([](Call& call, const ShopsBuyRequest& request) {
  const ShopProduct* product = call.Masters.Find<ShopProduct>(request.ShopProductId);
  if (!product) Refuse("SoldOut");
  CheckOpen(call, product->ShopId);
  Trades trades = CurrentTrades(call);
  const ShopPrice* first = PriceAfter(call, *product, 0);
  const bool isOffered = first && (product->FromShopProductId == 0 || HasReachedLimit(call, trades, product->FromShopProductId));
  if (!isOffered || (LimitOf(call, product->Id) > 0 && HasReachedLimit(call, trades, product->Id))) Refuse("SoldOut");

  if (!FindRow(trades, &UserShopProduct::ShopProductId, product->Id)) {
    const std::int64_t end = RoundOf(call, *product).EndsAt.value_or(call.Now);
    trades.push_back(
        {.Id = NextId(trades), .ShopProductId = product->Id, .CurrentShopPriceId = first->Id, .ResetAt = call.Time(end - call.Now)});
  }
  UserShopProduct& trade = *FindRow(trades, &UserShopProduct::ShopProductId, product->Id);
  const ShopPrice& price = call.Masters.Get<ShopPrice>(trade.CurrentShopPriceId);
  ChargePrice(call, price);
  ++trade.TotalShopPriceAmount;
  if (const ShopPrice* next = PriceAfter(call, *product, price.Id); ++trade.CurrentShopPriceAmount >= price.LimitCount && next) {
    trade.CurrentShopPriceId = next->Id;
    trade.CurrentShopPriceAmount = 0;
  }
  call.Save(trades);
  PutIntoBox(call, {product->PresentType, product->PresentId, product->Amount}, PresentReason::Shop, product->Id);
  CountMission(call, MissionType::CountExchangeItem);
  return ResponseBase();
});

const Answers<StaminasBuyItemRequest> staminasBuy([](Call& call, const StaminasBuyItemRequest& request) {
  const StaminaGainItem* item = call.Masters.Find<StaminaGainItem>(request.StaminaGainItemId);
  if (!item) Refuse("SoldOut");
  Charge(call, Reward::Jewels(item->RequiredJewels));
  Pay(call, Reward::Item(item->ItemId, 1));
  return ResponseBase();
});

const Answers<StaminasGainRequest> staminasGain([](Call& call, const StaminasGainRequest& request) {
  std::vector<UserItem> stacks = call.Load<UserItem>();
  const StaminaGainItem* item =
      FindRow(call.Masters.Rows<StaminaGainItem>(), &StaminaGainItem::ItemId, Owned(stacks, request.UserItemId).ItemId);
  if (!item) Refuse("BadCall");
  Charge(call, Reward::Item(item->ItemId, 1));
  ChangeStamina(call, item->Amount);
  return ResponseBase();
});

}  // namespace
}  // namespace Radez::QV::Server
