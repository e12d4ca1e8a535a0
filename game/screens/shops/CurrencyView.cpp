/*
 * Spreads a list of currencies over the slots laid out in the scene, switches off those left over
 * and loads all their pictures in one go. Each call of Show sets every slot anew, so a view can be
 * shown again with other amounts. WhenHoldingsGrow turns two global events into one signal, upon
 * which the trade shop views show their holdings again.
 */
#include "game/screens/shops/CurrencyView.h"

#include "game/foundation/events/Home.h"
#include "game/foundation/events/Inbox.h"
#include "game/ui/icons/Pictures.h"
#include "game/ui/icons/PresentInfo.h"

namespace Radez::QV::UI {

REGISTER(CurrencyView)

namespace {

// Its number stands beside it.
Icons::IconInfo PlainIconOf(const Models::Currency& currency) {
  using enum Protocol::ShopCurrency;
  using Type = Protocol::PresentType;
  // Whatever is neither Wallet nor Item gets the icon of a jewel.
  const Type type = currency.Kind == Wallet ? Type::Wallet : currency.Kind == Item ? Type::Item : Type::Jewel;
  const auto thing = Present::PresentInfoGenerator::Generate(static_cast<std::uint8_t>(type), currency.Id, 1);
  Icons::IconInfo icon = thing ? thing->IconInfo : Icons::IconInfo();
  icon.ValueType = Icons::Icon::ValueType::None;
  return icon;
}

}  // namespace

// With four slots and two currencies, slots 0 and 1 are lit and 2 and 3 go dark; an empty list
// hides them all.
void CurrencyView::Show(const Models::Currencies& currencies) {
  std::vector<Icons::IconInfo> icons;
  for (std::size_t index = 0; index < slots.size(); ++index) {
    const Slot& slot = slots[index];
    slot.Root->SetActive(index < currencies.size());
    if (index >= currencies.size()) continue;
    slot.Icon->Icon().SetupBasicParts(icons.emplace_back(PlainIconOf(currencies[index])));
    slot.Value->SetText(std::to_string(currencies[index].Amount));
    slot.Value->SetColor(currencies[index].IsShort() ? shortageColor : defaultCostTextColor);
  }
  if (nameText) nameText->SetText(currencies.size() == 1 ? currencies.front().Name() : "");
  LoadPictures(icons).Subscribe().AddTo(pictures);
}

Observable<Unit> WhenHoldingsGrow() {
  Broker& game = Postman::GlobalBroker();
  return Engine::Merge(game.Receive<Events::PresentReceivedEvent>().AsUnit(),
                       game.Receive<Events::ZadezedeSystems::PostedZadezedeGather>().AsUnit());
}

}  // namespace Radez::QV::UI
