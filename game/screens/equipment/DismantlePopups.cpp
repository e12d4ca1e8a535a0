/*
 * Trades weapons for gold and points or for materials, from the first choice to the result.
 * EquipExchangeTypeSelectPopup leads to the fitting screen; DismantlePopup then shows the chosen
 * weapons with their warnings and runs the steps after the tap. Its two variants supply the
 * request through Send and the closing popup through Result. SellPrice::Of and YieldOf reckon what
 * the weapons bring, both for the question and for the result, so the two show figures from the
 * same source.
 */
#include "game/screens/equipment/DismantlePopups.h"

#include "engine/data/Localization.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/app/scenes/ScreenChanger.h"
#include "game/data/account/Items.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/EquipGrowth.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/foundation/events/App.h"
#include "game/net/ApiRequest.h"
#include "game/screens/growth/models/MaterialIcons.h"
#include "game/screens/heroes/HeroRequest.h"
#include "game/screens/heroes/lists/DragIcons.h"
#include "game/screens/party/model/PartyEditModel.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/popup/PopupManager.h"
#include "protocol/api/Equips.h"

namespace Radez::QV::UI {

using Engine::Localize;
using Protocol::ExchangeType;

SellPrice SellPrice::Of(const Models::UserEquip& equip) {
  // A wallet without a price row counts as 0. A weapon whose only row is 300 gold gives {300, 0}.
  const auto priceIn = [prices = equip.EquipEvolution()->Equip()->EquipSellPrices()](Protocol::WalletType wallet) {
    const auto price = prices.First([wallet](const Models::EquipSellPrice& each) { return each.IsMatchWalletType(wallet); });
    return price ? price->Amount : 0;
  };
  return {priceIn(Protocol::WalletType::Gold), priceIn(Protocol::WalletType::AwakeSellPoint)};
}

// Adds up both wallets separately: {300, 0} and {500, 2} make {800, 2}.
SellPrice SellPrice::Of(const Models::RowList<Models::UserEquip>& equips) {
  SellPrice total;
  for (const auto equip : equips) {
    const SellPrice price = Of(*equip);
    total.Gold += price.Gold;
    total.AwakeSellPoint += price.AwakeSellPoint;
  }
  return total;
}

// Rows are gathered weapon by weapon and amounts are not summed. Two weapons that give 5 and 3 of
// one item lead to two entries, 5 and 3, and not to one of 8.
Models::RowList<Models::EquipExchange> YieldOf(const Models::RowList<Models::UserEquip>& weapons, ExchangeType type) {
  Models::RowList<Models::EquipExchange> yield;
  for (const auto weapon : weapons)
    for (const auto row : weapon->EquipEvolution()->Equip()->EquipExchanges())
      if (row->IsMatchExchangeType(type)) yield.Add(row);
  return yield;
}

std::string ExchangeTerms::Title(ExchangeType type) {
  // Only Enhancement is tested, here and in Material; another type gets the words for awakening. A
  // new type would need its own case in both.
  return Localize(type == ExchangeType::Enhancement ? "Messages/EquipExchange_ToEnhanceMaterial"
                                                    : "Messages/EquipExchange_ToAwakeMaterial");
}
std::string ExchangeTerms::Material(ExchangeType type) {
  return Localize(type == ExchangeType::Enhancement ? "Words/EnhanceMaterial" : "Words/AwakeMaterial");
}

namespace Popup {

REGISTER(EquipExchangeTypeSelectPopup)
REGISTER(EquipSellPopup)
REGISTER(EquipExchangePopup)
REGISTER(EquipSellResultPopup)
REGISTER(EquipExchangeResultPopup)

namespace {

// Makes one icon for each row and keeps their order.
std::vector<Icons::IconInfo> IconsOf(const Models::RowList<Models::EquipExchange>& yield) {
  std::vector<Icons::IconInfo> icons;
  for (const auto row : yield) icons.push_back(MaterialIcons::Of(*row->Item(), row->Amount));
  return icons;
}

// In the order of their table.
std::vector<std::uint64_t> PartiesWearing(const Models::RowList<Models::UserEquip>& equips) {
  // The set takes each party once, however many of the weapons it wears. If they are worn in
  // parties 3, 1 and 3, it holds 1 and 3.
  std::set<std::uint64_t> wearing;
  for (const auto equip : equips)
    for (const auto worn : equip->UserPartyHeroEquips()) wearing.insert(worn->UserPartyHero()->UserPartyId);
  std::vector<std::uint64_t> ids;
  // Going through the table gives its order, and leaves out an id that has no party there.
  for (const auto party : Models::UserParties::All())
    if (wearing.contains(party->Id)) ids.push_back(party->Id);
  return ids;
}

}  // namespace

// --- For what? ---

void EquipExchangeTypeSelectPopup::Open() {
  // An empty answer is a choice too: it stands for gold and leads to the sale. The type goes along
  // as an argument only for an exchange, because the sale has none.
  Show<EquipExchangeTypeSelectPopup>({"Equip", "EquipExchangeTypeSelect"}).Subscribe([](const std::optional<ExchangeType>& type) {
    // The screen changer is fetched when the answer comes, so it belongs to the scene that is
    // current then and not to the one in which the popup was opened.
    SceneManagements::ScreenChanger& changer = SceneManagements::SceneRootManager::Instance().NowSceneRoot()->ScreenChanger();
    if (type)
      changer.ChangeScreen(HeroScreens::EquipExchange, true, std::make_shared<Screens::EquipExchangeArgument>(*type));
    else
      changer.ChangeScreen(HeroScreens::EquipSell, true);
  });
}

void EquipExchangeTypeSelectPopup::Initialize(const PopupInitializeBaseData&) {
  WhenClicked(enhanceMaterialButton, [this] { AnswerWith(ExchangeType::Enhancement); });
  WhenClicked(awakenMaterialButton, [this] { AnswerWith(ExchangeType::Awakening); });
  // Gold is not an exchange type, so it is answered with none.
  WhenClicked(goldButton, [this] { AnswerWith(std::nullopt); });
}

// --- The last question ---

DismantleInitializeData::DismantleInitializeData(const Ref<UI::PartyEditModel>& model, Models::RowList<Models::UserEquip> equips)
    : PopupInitializeBaseData("Equip", "EquipSell"), PartyEditModel(model), SelectedEquips(std::move(equips)) {}

// The presence of a type decides which popup is loaded: this constructor asks for the exchange,
// the one above for the sale.
DismantleInitializeData::DismantleInitializeData(const Ref<UI::PartyEditModel>& model, Models::RowList<Models::UserEquip> weapons,
                                                 Protocol::ExchangeType type)
    : PopupInitializeBaseData("Equip", "EquipExchangeConfirm"),
      PartyEditModel(model),
      SelectedEquips(std::move(weapons)),
      ExchangeType(type) {}

// Both variants call this before their own part. It stores the data that Dismantle, Send and
// Result read later, long after the argument is gone.
void DismantlePopup::Initialize(const DismantleInitializeData& data) {
  using Models::UserEquip;
  initializeData = data;
  // True if at least one chosen weapon passes the test; an empty selection fails them all.
  const auto any = [&](auto test) { return static_cast<bool>(data.SelectedEquips.First(test)); };
  const bool isLevelUps = any([](const UserEquip& equip) { return equip.Level > 1; });
  const bool isHighRarity = any([](const UserEquip& equip) { return equip.Rarity() > 3; });
  // Either reason is enough for the caution. A weapon of level 1 and rarity 4 shows it with the
  // rarity text alone; one of level 2 and rarity 3 shows it with the level text alone.
  cautionRoot->SetActive(isLevelUps || isHighRarity);
  levelText->SetActive(isLevelUps);
  highRarityText->SetActive(isHighRarity);
  awakeLevelText->SetActive(any([](const UserEquip& equip) { return equip.AwakeningLevel > 0; }));

  std::vector<Icons::IconInfo> icons;
  for (const auto equip : data.SelectedEquips) icons.push_back(IconOf(*equip));
  itemsRoot->CreateItemCells(icons);
  SendOnTap(decideButton, [this] { return Dismantle(); });
}

Routine DismantlePopup::Dismantle() {
  const auto& equips = initializeData->SelectedEquips;
  // Weapons that are worn must leave their parties before they are sent. If that request does not
  // succeed, nothing is dismantled and the popup stays open. With no party concerned, the request
  // is skipped.
  if (const std::vector<std::uint64_t> parties = PartiesWearing(equips); !parties.empty())
    if (!co_await HeroRequest::ExecuteEquipRemovePartyRequest(initializeData->PartyEditModel, parties, equips)) co_return;

  std::vector<std::uint64_t> ids;
  for (const auto equip : equips) ids.push_back(equip->Id);
  // On failure the routine ends before the result is subscribed, so no result popup follows. The
  // parties have been changed by then.
  if (!co_await Send(ids)) co_return;
  // Result is called now, while the popup still has its data, but what it returns runs only with
  // the answer. Subscribing before the close keeps that answer from being missed.
  WhenAnswered().Subscribe(Result());
  CloseWhenOpened();
}

void EquipSellPopup::Initialize(const DismantleInitializeData& data) {
  // Has to come first, since it fills the parts that both variants share.
  DismantlePopup::Initialize(data);
  const SellPrice price = SellPrice::Of(data.SelectedEquips);
  description->SetText(Localize("Messages/EquipTraining_Check_Description", Localize("Words/Gold")));
  sellPrice->SetText(std::to_string(price.Gold));
  sellPoint->SetText(std::to_string(price.AwakeSellPoint));
}

Observable<Unit> EquipSellPopup::Send(const std::vector<std::uint64_t>& userEquipIds) const {
  // The event goes out when the server has answered, before Dismantle continues. Whoever listens
  // hears of the sale before the result popup opens.
  return Networking::Ask(Protocol::EquipsSellRequest{userEquipIds}).AsUnit().Do([] { Events::OnSoldEquips::Get().PublishGlobal(); });
}

std::function<void()> EquipSellPopup::Result() const {
  // The price is worked out here and captured by value. The function holds nothing of the popup,
  // so it can run while that is closing.
  return [price = SellPrice::Of(initializeData->SelectedEquips)] {
    Show<EquipSellResultPopup>(EquipSellResultInitializeData(price)).Subscribe();
    Media::PlayBuiltin("SE_0029");
  };
}

void EquipExchangePopup::Initialize(const DismantleInitializeData& data) {
  DismantlePopup::Initialize(data);
  title->SetText(ExchangeTerms::Title(data.ExchangeType));
  description->SetText(Localize("Messages/EquipTraining_Check_Description", ExchangeTerms::Material(data.ExchangeType)));
  // Below the weapons that are given up, these cells show what comes back for the chosen type.
  itemsRoot2->CreateItemCells(IconsOf(YieldOf(data.SelectedEquips, data.ExchangeType)));
}

Observable<Unit> EquipExchangePopup::Send(const std::vector<std::uint64_t>& userEquipIds) const {
  // The type travels as a number, so the values of the enumeration are part of the protocol and
  // must match the server's.
  return Networking::Ask(Protocol::EquipsExchangeRequest{static_cast<std::uint64_t>(initializeData->ExchangeType), userEquipIds})
      .AsUnit()
      .Do([] { Events::OnExchangedEquips::Get().PublishGlobal(); });
}

std::function<void()> EquipExchangePopup::Result() const {
  // Weapons and type are copied, and the yield is reckoned again from them when the function runs.
  // It must not read initializeData at that point, because the popup may be gone.
  return [equips = initializeData->SelectedEquips, type = initializeData->ExchangeType] {
    Show<EquipExchangeResultPopup>({YieldOf(equips, type), type}).Subscribe();
  };
}

// --- What has come of it ---

void EquipSellResultPopup::Initialize(const EquipSellResultInitializeData& data) {
  // The totals arrive finished, so nothing here needs the weapons that were sold.
  gold->SetText(std::to_string(data.Price.Gold));
  awakePoint->SetText(std::to_string(data.Price.AwakeSellPoint));
}

void EquipExchangeResultPopup::Initialize(const EquipExchangeResultInitializeData& data) {
  description->SetText(Localize("Messages/EquipTraining_Result_Description", ExchangeTerms::Material(data.ExchangeType)));
  // The same IconsOf as in the question draws the materials, so both popups list them alike.
  itemsRoot->CreateItemCells(IconsOf(data.Items));
}

}  // namespace Popup
}  // namespace Radez::QV::UI
