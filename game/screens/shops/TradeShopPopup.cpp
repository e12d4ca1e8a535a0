/*
 * Shows one shop's products, tells for each whether it can be traded now, and carries out a trade
 * once the player agrees. A click on a cell opens TradeConfirmPopup with the product and its
 * current price. StartTrade asks the server, closes the question and publishes FinishedTradeEvent
 * in the scene, upon which TradeShopPopup fills its list and holdings again and tells of the
 * present box. Between fillings each cell checks its own status whenever the shared time counter
 * ticks.
 */
#include "game/screens/shops/TradeShopPopup.h"

#include "game/data/battle/Skills.h"
#include "game/data/equipment/EquipGrowth.h"
#include "game/foundation/events/Inbox.h"
#include "game/foundation/time/TimeCounter.h"
#include "game/menus/inbox/PresentBoxPopup.h"
#include "game/ui/icons/Pictures.h"
#include "game/ui/icons/PresentInfo.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/popup/CommonPopupPresets.h"
#include "protocol/api/Shops.h"

namespace Radez::QV::UI {

REGISTER(TradeShopProductCellView)
REGISTER(TradeShopPopup)
REGISTER(TradeConfirmPopup)

using Engine::Localize;
using Models::Offer;
using Protocol::ShopCurrency;

namespace {

// A product for which no present can be generated gives an empty PresentInfo, so callers need no
// check.
Present::PresentInfo RewardOf(const Models::ShopProduct& product) {
  return Present::PresentInfoGenerator::Generate(product.PresentType, product.PresentId, product.Amount).value_or(Present::PresentInfo());
}

// What it is good for: of equipment, its skill. Currencies speak for themselves.
std::string EffectOf(const Models::ShopProduct& product) {
  if (!Models::IsMember(product.PresentType, Protocol::PresentType::Equip)) return RewardOf(product).Description;
  // From the evolution id to its skill and on to the skill's text: where the first or the last is
  // missing, the effect is empty and the question hides its label.
  const auto skill = Models::EquipEvolutionSkills::First<&Models::EquipEvolutionSkill::EquipEvolutionId>(product.PresentId);
  const auto text = skill ? skill->Skill()->SkillText() : nullptr;
  return text ? std::string(text->Description) : "";
}

}  // namespace

// --- A product ---

void TradeShopProductCellView::OnCreated() {
  ScrollerCellViewBase::OnCreated();
  // Product and price are read at the click, not at the subscription, because SetData exchanges
  // the product under the same button.
  button->OnClick().Subscribe([this] { Popup::Show<TradeConfirmPopup>({product, Offer(product).CurrentPrice()}).Subscribe(); }).AddTo(this);
  TimeManagements::TimeCounter::Instance().TimeCountAsObservable().Subscribe([this] { RefreshStatus(); }).AddTo(this);
}

void TradeShopProductCellView::SetData(const Models::RowPtr<Models::ShopProduct>& data) {
  product = data;
  const Offer offer(product);
  const Present::PresentInfo reward = RewardOf(*product);
  productName->SetText(reward.Name);
  iconView->Icon().SetupBasicParts(reward.IconInfo);
  cost->Show(offer.CurrentPrice() ? offer.CurrentPrice()->Cost() : Models::Currencies());
  // Kept for Caution, which compares it with the clock at each tick.
  resetTime = offer.NextReset();
  resetTimeStatus->SetText(resetTime ? Localize("Words/Trade_Reset", Engine::FormatDate("yyyy/MM/dd HH:mm:ss", *resetTime)) : "");
  tradeLimitCountStatus->SetText(offer.HasLimitCount() ? Localize("Words/Trade_Left", offer.TradesLeft()) : Localize("Words/Unlimited"));
  RefreshStatus();
}

void TradeShopProductCellView::RefreshStatus() {
  // Indexed by CautionType, so the order must be that of the enum: Expired is 4 and finds
  // Trade_Expired. A new value needs its entry at the same place.
  static constexpr std::string_view cautions[] = {"",
                                                  "Messages/Trade_ShortageItem",
                                                  "Messages/Trade_ShortagePoint",
                                                  "Messages/Trade_ShortageJewel",
                                                  "Messages/Trade_Expired",
                                                  "Messages/Trade_Limit"};
  // The time counter may tick before the cell has been given a product.
  if (!product) return;
  const CautionType caution = Caution();
  cautionStatus->SetText(Localize(cautions[static_cast<std::size_t>(caution)]));
  const auto price = Offer(product).CurrentPrice();
  // Caution also answers None when there is no price or the cost is empty, so both are asked for
  // here before the button goes on.
  button->SetInteractable(caution == CautionType::None && price && !price->Cost().empty());
}

// The first reason that holds wins: sold out, then shop closed, then reset passed, then shortage.
// A sold-out product in a closed shop therefore reports Limit, and one he cannot pay for there
// reports Expired.
TradeShopProductCellView::CautionType TradeShopProductCellView::Caution() const {
  const Offer offer(product);
  if (offer.IsSoldOut()) return CautionType::Limit;
  if (!product->Shop()->InSession()) return CautionType::Expired;
  // A passed reset counts only where the offer has a record; the time is the one kept by SetData.
  if (offer.Record() && resetTime && TimeManagements::Times::IsPast(*resetTime)) return CautionType::Expired;
  const auto price = offer.CurrentPrice();
  // One currency he is short of is enough. Of a price of 5 items and 100 jewels, having the items
  // but 80 jewels is still a shortage.
  if (!price || std::ranges::none_of(price->Cost(), &Models::Currency::IsShort)) return CautionType::None;
  if (price->IsMatchPriceType(ShopCurrency::Item)) return CautionType::ShortageItem;
  return price->IsMatchPriceType(ShopCurrency::Wallet) ? CautionType::ShortagePoint : CautionType::ShortageJewel;
}

// --- The shop ---

void TradeShopPopup::Initialize(const TradeShopPopupInitializeData& data) {
  // Must be set before Refresh, which dereferences it, as does the subscription below.
  shop = data.Shop;
  title->SetText(shop->Name);
  scrollerController.Initialize();
  Refresh();
  Postman::SceneBroker().Receive<Events::FinishedTradeEvent>().Subscribe([this] { OnSuccessPurchase(); }).AddTo(Disposables());
  // A trade leads on to the present box.
  WhenHoldingsGrow().Subscribe([this] { possession->Show(Models::HoldingsFor(*shop)); }).AddTo(Disposables());
}

void TradeShopPopup::Refresh() {
  possession->Show(Models::HoldingsFor(*shop));
  std::vector<Models::RowPtr<Models::ShopProduct>> listed;
  std::vector<Icons::IconInfo> icons;
  for (const auto product : shop->ShopProducts()) {
    // Offers that are not listed are left out of both vectors, so no picture is loaded for them.
    if (!Offer(product).IsListed()) continue;
    listed.push_back(product);
    icons.push_back(RewardOf(*product).IconInfo);
  }
  LoadPictures(icons).Subscribe().AddTo(pictures);
  scrollerController.Register(std::move(listed));
}

void TradeShopPopup::OnSuccessPurchase() {
  // Trades left and holdings have changed, so the list is filled again before the message appears.
  Refresh();
  Popup::TellSentToPresentBox().AddTo(this);
}

// --- The question ---

void TradeConfirmPopup::Initialize(const TradeConfirmPopupInitializeData& data) {
  const Present::PresentInfo reward = RewardOf(*data.ShopProduct);
  title->SetText(data.ShopProduct->Shop()->Name);
  tradeProductIconView->Icon().SetupBasicParts(reward.IconInfo);
  productName->SetText(reward.Name);
  const std::string effect = EffectOf(*data.ShopProduct);
  productEffect->SetText(effect);
  // Without an effect the whole object is switched off, not just its text emptied.
  productEffect->Host()->SetActive(!effect.empty());
  description->SetText(Localize(data.ShopPrice->IsMatchPriceType(ShopCurrency::Wallet) ? "Messages/TradeConfirm_Point"
                                : data.ShopPrice->IsMatchPriceType(ShopCurrency::Item) ? "Messages/TradeConfirm_Item"
                                                                                       : "Messages/TradeConfirm_Jewel"));
  cost->Show(data.ShopPrice->Cost());
  // The product is copied into the handler, since the reference to data need not last beyond
  // Initialize.
  WhenClicked(yesButton, [this, product = data.ShopProduct] { StartTrade(product); });
}

// It closes before the shop says thank you: under that box it would wait, ready to buy again.
Routine TradeConfirmPopup::StartTrade(Models::RowPtr<Models::ShopProduct> product) {
  // The session may have ended while the question stood open, so it is asked again before anything
  // is sent.
  if (!product->Shop()->InSession()) {
    CloseWhenOpened();
    co_return Popup::CommonPopupPresets::OpenNotInSessionPopup();
  }
  // Without success the question stays open, and neither sound nor event follows.
  if (!co_await Networking::Ask(Protocol::ShopsBuyRequest{product->Id})) co_return;
  // The trade is done; a second click before the popup has closed would buy once more.
  SetInteractable(false);
  WhenAnswered().Subscribe([] { Media::PlayBuiltin("SE_0029"); });
  CloseWhenOpened();
  Events::FinishedTradeEvent::Get().PublishScene();
}

}  // namespace Radez::QV::UI
