#pragma once
#include "game/screens/growth/models/Grower.h"
#include "game/ui/icons/IconInfo.h"

namespace Radez::QV::UI {

// One thing that an evolution takes: an item, or for accessories other accessories.
struct EvolveItem {
  Models::RowPtr<Models::Item> Item;      // none for accessories
  std::vector<std::uint64_t> UserEquips;  // those that would be given up
  std::int64_t NeedAmount = 0, Amount = 0;
  Icons::IconInfo IconInfo;

  bool IsShort() const { return Amount < NeedAmount; }
};

// What the next stage costs, and what stands in its way. In the last stage: nothing.
struct EvolveModel {
  explicit EvolveModel(Grower base);
  bool CanEvolve() const { return !IsMaxEvolve && !IsNonItem && !IsNonLevel && CanPayGold; }

  Grower BaseData;
  std::vector<EvolveItem> EvolveItems;
  std::int64_t GoldCost = 0;
  bool IsMaxEvolve;
  bool IsNonItem = false;
  bool IsNonLevel = false;  // accessories evolve at any level
  bool CanPayGold = true;
};

}  // namespace Radez::QV::UI
