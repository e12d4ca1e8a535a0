/*
 * Works out what the next evolution of a hero, weapon or accessory takes and whether the player
 * can meet it. The constructor does all the work: it gathers the required items, adds other pieces
 * when an accessory evolves, and then sets the flags that CanEvolve combines. Stock and gold are
 * read once, so a later change needs a new model.
 */
#include "game/screens/growth/models/EvolveModel.h"

#include "game/data/account/Currencies.h"
#include "game/data/account/Items.h"
#include "game/data/account/UserItems.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/EquipGrowth.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/HeroGrowth.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/heroes/UserParties.h"
#include "game/screens/growth/models/MaterialIcons.h"
#include "game/screens/heroes/lists/DragIcons.h"

namespace Radez::QV::UI {
namespace {

template <class Row>
EvolveItem ItemLine(const Row& row) {
  // No stack means that the player has none, which counts as 0.
  const auto stack = row.Item()->UserItems().First();
  return {.Item = row.Item(),
          .NeedAmount = row.Amount,
          .Amount = stack ? static_cast<std::int64_t>(stack->Amount) : 0,
          .IconInfo = MaterialIcons::Of(*row.Item())};
}

// What somebody wears is never taken.
EvolveItem AccessoryLine(const Models::EquipEvolutionEquip& row, const Models::UserEquip& evolving) {
  const auto stage = Models::EquipEvolutions::First<&Models::EquipEvolution::Id>(row.RequiredEquipEvolutionId);
  EvolveItem line{.NeedAmount = row.Amount, .IconInfo = IconOf(*stage)};
  for (const auto piece : stage->UserEquips()) {
    // The piece that evolves cannot pay for itself, even when it is in the required stage.
    if (piece->Id == evolving.Id || !piece->UserPartyHeroEquips().empty()) continue;
    // Amount counts every spare piece, but the list stops at the need: with 2 needed and 5 spare,
    // Amount ends at 5 and UserEquips holds the first 2.
    if (++line.Amount <= line.NeedAmount) line.UserEquips.push_back(piece->Id);
  }
  return line;
}

}  // namespace

EvolveModel::EvolveModel(Grower base) : BaseData(std::move(base)), IsMaxEvolve(BaseData.IsMaxEvolve()) {
  // The defaults stand: no items, no cost, and CanEvolve is false through IsMaxEvolve.
  if (IsMaxEvolve) return;
  if (BaseData.Hero()) {
    const auto next = BaseData.Hero()->NextEvolution();
    for (const auto row : next->HeroEvolutionItems()) EvolveItems.push_back(ItemLine(*row));
    GoldCost = next->GoldCost;
  } else {
    const auto next = BaseData.Equip()->NextEvolution();
    if (BaseData.IsAccessory())
      for (const auto row : next->EquipEvolutionEquips()) EvolveItems.push_back(AccessoryLine(*row, *BaseData.Equip()));
    for (const auto row : next->EquipEvolutionItems()) EvolveItems.push_back(ItemLine(*row));
    GoldCost = next->GoldCost;
  }
  IsNonItem = std::ranges::any_of(EvolveItems, &EvolveItem::IsShort);
  IsNonLevel = !BaseData.IsAccessory() && !BaseData.IsMaxLevel();
  CanPayGold = GoldCost <= Models::UserWallets::GoldCount();
}

}  // namespace Radez::QV::UI
