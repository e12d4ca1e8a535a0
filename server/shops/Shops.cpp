// Trading, and stamina from items.
#include "protocol/api/Shops.h"
#include "protocol/records/Items.h"

#include "protocol/api/Parties.h"
#include "protocol/records/Shops.h"
#include "protocol/tables/Account.h"
#include "protocol/tables/Shops.h"
#include "server/player/Missions.h"
#include "server/player/Rewards.h"

namespace Radez::QV::Server {

using namespace Protocol;

namespace {

using Trades = std::vector<UserShopProduct>;

// Any other expiry type yields an empty round without an end, which stands for a product whose
// count does not start over.
Round RoundOf(const PlayerClock& clock, const ShopProduct& product) {
  switch (static_cast<ShopExpireType>(product.ExpireType)) {
    case ShopExpireType::Day: return clock.Day();
    case ShopExpireType::Week: return clock.Week();
    case ShopExpireType::Month: return clock.Month();
    default: return {};
  }
}

// Without those of another round: one that is over, or one to come by a clock that was ahead.
Trades CurrentTrades(const Call& call) {
  // The first day of the round in which a product's trading began is kept apart from the trades;
  // the two are joined here by product id.
  const std::vector<TradeRound> rounds = call.Load<TradeRound>();
  const PlayerClock clock = call.Clock();
  Trades trades;
  // Taken by value, since ResetAt is worked out afresh on the copy.
  for (UserShopProduct trade : call.Load<UserShopProduct>()) {
    const ShopProduct* product = call.Masters.Find<ShopProduct>(trade.ShopProductId);
    // A trade whose product has left the tables is dropped.
    if (!product) continue;
    const Round now = RoundOf(clock, *product);
    const TradeRound* then = FindRow(rounds, &TradeRound::ProductId, product->Id);
    // A missing round row counts as first day 0. If a weekly product was begun in the week with
    // first day 100 and the week is now that of 107, the trade is left out and its counts start
    // from nothing.
    if (now.FirstDay != (then ? then->FirstDay : 0)) continue;
    if (now.EndsAt) trade.ResetAt = call.Time(*now.EndsAt - call.Now);
    trades.push_back(trade);
  }
  return trades;
}

// Adds the row to the caller's list but saves the rounds alone; the caller must save the trades.
// It is meant for a product that has no row in the list yet, and the new row may move the others
// in memory.
void BeginTrading(Call& call, const ShopProduct& product, const ShopPrice& first, Trades& trades) {
  const Round round = RoundOf(call.Clock(), product);
  // Without an end to the round the difference is 0, so ResetAt is simply now.
  trades.push_back({.Id = NextId(trades),
                    .ShopProductId = product.Id,
                    .CurrentShopPriceId = first.Id,
                    .ResetAt = call.Time(round.EndsAt.value_or(call.Now) - call.Now)});
  std::vector<TradeRound> rounds = call.Load<TradeRound>();
  // Taking out the old row first keeps one round at most for a product.
  std::erase_if(rounds, [&](const TradeRound& each) { return each.ProductId == product.Id; });
  // No row is written for a product without rounds; CurrentTrades reads that absence as 0.
  if (round.EndsAt) rounds.push_back({product.Id, round.FirstDay});
  call.Save(rounds);
}

// The product's step that follows another, or with null its first: the one that follows none that is known.
const ShopPrice* PriceAfter(const Call& call, const ShopProduct& product, const ShopPrice* before) {
  // Rows are compared by address, so the step passed in must be the table's own row, not a copy.
  // With step 1 following 0 and step 2 following 1, null finds step 1, step 1 finds step 2, and
  // step 2 finds nothing.
  for (const ShopPrice& price : call.Masters.Rows<ShopPrice>())
    if (price.ShopProductId == product.Id && call.Masters.Find<ShopPrice>(price.FromShopPriceId) == before) return &price;
  return nullptr;
}

// The sum over the product's steps: limits of 3 and 5 allow 8 purchases. A sum of 0 means that
// there is no limit, as the purchase below reads it.
std::uint32_t LimitOf(const Call& call, std::uint32_t productId) {
  std::uint32_t limit = 0;
  for (const ShopPrice& price : call.Masters.Rows<ShopPrice>()) limit += price.ShopProductId == productId ? price.LimitCount : 0;
  return limit;
}

// With a limit of 0 a single purchase already reaches it. That opens the follower of an unlimited
// product, but it is also why the purchase asks for a limit above 0 before it calls the product
// itself sold out.
bool HasReachedLimit(const Call& call, const Trades& trades, std::uint32_t productId) {
  const UserShopProduct* trade = FindRow(trades, &UserShopProduct::ShopProductId, productId);
  return trade && trade->TotalShopPriceAmount >= LimitOf(call, productId);
}

// What the shop shows for the step: one wallet, jewels, or some items. Empty when its rows are missing.
std::vector<Reward> CostOf(const Call& call, const ShopPrice& price) {
  std::vector<Reward> cost;
  // An unknown price type falls through to an empty cost, which ChargePrice refuses.
  switch (static_cast<ShopCurrency>(price.PriceType)) {
    case ShopCurrency::Wallet:
      if (const auto* row = FindRow(call.Masters.Rows<ShopPriceWallet>(), &ShopPriceWallet::ShopPriceId, price.Id))
        cost.push_back(Reward::Money(static_cast<WalletType>(row->WalletType), row->Amount));
      break;
    case ShopCurrency::Item:
      for (const ShopPriceItem& row : call.Masters.Rows<ShopPriceItem>())
        if (row.ShopPriceId == price.Id) cost.push_back(Reward::Item(row.ItemId, row.Amount));
      break;
    case ShopCurrency::Jewel:
      if (const auto* row = FindRow(call.Masters.Rows<ShopPriceJewel>(), &ShopPriceJewel::ShopPriceId, price.Id)) {
        if (row->JewelType != NumberOf(ShopJewelType::Every)) Refuse("TooFewJewels");  // none are ever bought
        cost.push_back(Reward::Jewels(row->Amount));
      }
      break;
  }
  return cost;
}

// A price that somebody forgot to write down is no gift.
void ChargePrice(Call& call, const ShopPrice& price) {
  const std::vector<Reward> cost = CostOf(call, price);
  if (cost.empty()) Refuse("SoldOut");
  for (const Reward& part : cost) Charge(call, part);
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
  // Old rounds are left out before any limit is looked at, so a product that must come first has
  // to be bought out in its present round.
  Trades trades = CurrentTrades(call);
  const ShopPrice* first = PriceAfter(call, *product, nullptr);
  // Null when the product follows none that is known; it is then offered from the start.
  const ShopProduct* before = call.Masters.Find<ShopProduct>(product->FromShopProductId);
  const bool isOffered = first && (!before || HasReachedLimit(call, trades, before->Id));
  if (!isOffered || (LimitOf(call, product->Id) > 0 && HasReachedLimit(call, trades, product->Id))) Refuse("SoldOut");

  // Must come before the reference below is taken, as adding a row can move the list's memory.
  if (!FindRow(trades, &UserShopProduct::ShopProductId, product->Id)) BeginTrading(call, *product, *first, trades);
  UserShopProduct& trade = *FindRow(trades, &UserShopProduct::ShopProductId, product->Id);
  // The price is that of the step reached so far, not of the first one.
  const ShopPrice& price = call.Masters.Get<ShopPrice>(trade.CurrentShopPriceId);
  ChargePrice(call, price);
  ++trade.TotalShopPriceAmount;
  // The count goes up whether or not a next step exists. With a LimitCount of 3 the third purchase
  // makes 3 >= 3 and moves on with a count of 0; on the last step the count just goes on. The
  // total is never set back here, since the limit spans all steps.
  if (const ShopPrice* next = PriceAfter(call, *product, &price); ++trade.CurrentShopPriceAmount >= price.LimitCount && next) {
    trade.CurrentShopPriceId = next->Id;
    trade.CurrentShopPriceAmount = 0;
  }
  call.Save(trades);
  PutIntoBox(call, {product->PresentType, product->PresentId, product->Amount}, PresentReason::Shop, product->Id);
  CountMission(call, MissionType::CountExchangeItem);
  return ResponseBase();
});

// Jewels buy the item, not the stamina; that comes when the item is used up in the call below.
const Answers<StaminasBuyItemRequest> staminasBuy([](Call& call, const StaminasBuyItemRequest& request) {
  const StaminaGainItem* item = call.Masters.Find<StaminaGainItem>(request.StaminaGainItemId);
  if (!item) Refuse("SoldOut");
  Charge(call, Reward::Jewels(item->RequiredJewels));
  Pay(call, Reward::Item(item->ItemId, 1));
  return ResponseBase();
});

const Answers<StaminasGainRequest> staminasGain([](Call& call, const StaminasGainRequest& request) {
  std::vector<UserItem> stacks = call.Load<UserItem>();
  // The request names a stack, but the table is searched by the kind of item in it. An item that
  // gives no stamina is refused before anything is charged.
  const StaminaGainItem* item =
      FindRow(call.Masters.Rows<StaminaGainItem>(), &StaminaGainItem::ItemId, Owned(stacks, request.UserItemId).ItemId);
  if (!item) Refuse("BadCall");
  Charge(call, Reward::Item(item->ItemId, 1));
  ChangeStamina(call, item->Amount);
  return ResponseBase();
});

}  // namespace
}  // namespace Radez::QV::Server
