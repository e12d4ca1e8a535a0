/*
 * Shows the player's heroes in a grid where those in the party are grey and cannot be tapped.
 * Selection is reactive and reaches the view by itself, but party membership is a plain flag, so
 * RefreshCells has to set it and then ask the scroller to redraw.
 */
#include "game/screens/heroes/lists/HeroGrid.h"

#include "game/data/heroes/UserHeroes.h"

namespace Radez::QV::UI {

REGISTER(HeroGridColumnView)
REGISTER(HeroGridCellView)

void HeroGridColumnView::OnInitialize(const HeroGridColumn& data) {
  draggable.Initialize(data->UserHero, screenRoot);
  iconView->Icon().SetupBasicParts(IconOf(*data->UserHero));
  parameterLabel.SetParameter(*data->UserHero, *data->Setting);
  evolvable->SetActive(data->Evolvable);
  data->IsSelected.Subscribe([this](bool isSelected) { selectedLabel->SetActive(isSelected); }).AddTo(selection);
  // Draws the party state for the first time; later changes come through the same method.
  OnRefresh(data);
}

void HeroGridColumnView::OnRefresh(const HeroGridColumn& data) {
  Button()->SetInteractable(!data->IsInParty);
  // White is set as well, so that a view which was grey before gets its colours back.
  iconView->Icon().ChangeColor(data->IsInParty ? Colour::Grey : Colour::White);
}

void HeroGridScrollerController::Show(const std::vector<HeroGridColumn>& columns) {
  // The type plays no part in the text for heroes.
  Empty()->SetText(true, 0);
  ShowColumns(columns);
}

void HeroGridScrollerController::RefreshCells(const Models::RowList<Models::UserHero>& inParty) {
  for (const HeroGridColumn& column : Columns())
    column->IsInParty = static_cast<bool>(inParty.First([&](const Models::UserHero& hero) { return hero.Id == column->UserHero->Id; }));
  // Without this the cells on screen would keep their old colour, as nobody listens to IsInParty.
  scroller->RefreshActiveCellViews();
}

}  // namespace Radez::QV::UI
