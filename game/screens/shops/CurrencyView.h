#pragma once
#include "game/data/shops/Trades.h"
#include "game/ui/icons/Icon.h"

namespace Radez::QV::UI {

// A price, or what the player has to pay it with: up to four things, each with its picture and its number. A single one is named too.
class CurrencyView : public Engine::Component {
  struct Slot {
    FIELDS(Slot, (Ref<SceneObject>, Root), (Ref<Icons::IconView>, Icon), (Ref<Engine::Label>, Value))
  };
  FIELDS(CurrencyView, (std::vector<Slot>, slots), (Ref<Engine::Label>, nameText), (Colour, defaultCostTextColor, Colour::White),
         (Colour, shortageColor, 1.0f, 0.0f, 0.0f, 1.0f))

public:
  // What the player has too little of is red.
  void Show(const Models::Currencies& currencies);

private:
  SubscriptionSlot pictures;
};

// While the player looks on: a present brings him something, or what he has gathered at home is booked.
Observable<Unit> WhenHoldingsGrow();

}  // namespace Radez::QV::UI
