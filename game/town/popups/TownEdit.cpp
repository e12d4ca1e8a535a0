/*
 * Runs the town's edit screen: the presenter loads the icons, the popup lists the plots with the
 * town's counters, and each cell shows one plot either as an offer or as work in progress. Picking
 * a tab registers a filtered list with the scroller, which hands the plots to the cells. The popup
 * listens on the town's broker, so that work begun or carpenters gained in other popups show up in
 * its counters. A second popup shows what the town grants, with a tab for each group of hero
 * buffs.
 */
#include "game/town/popups/TownEdit.h"

#include "engine/data/Localization.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Users.h"
#include "game/foundation/events/Home.h"
#include "game/foundation/time/TimeCounter.h"
#include "game/town/TownController.h"
#include "game/town/buildings/TownPlacement.h"
#include "game/town/popups/PlacementPopups.h"
#include "game/ui/icons/Pictures.h"
#include "game/ui/menu/GlobalMenuUI.h"

namespace Radez::QV::Home {

REGISTER(TownEditScreenPresenter)
REGISTER(TownPlacementCellView)
REGISTER(TownEditPopup)
REGISTER(TownBuffPopup)

using Engine::Localize;
using UI::Icons::IconInfo;

Routine TownEditScreenPresenter::OnStartMoveIn(bool /*isBack*/) {
  co_await Engine::Ended(UI::GlobalMenuUI::Instance()->OpenAll(UI::GlobalMenuUIFadeType::Tween));
}

Routine TownEditScreenPresenter::OnEndMoveIn(bool /*isBack*/) {
  // Gathers the icons of all plots first and loads them in one go, so the routine waits once and
  // not once for each plot.
  std::vector<IconInfo> icons;
  for (const TownPlacementPtr& placement : TownController::Instance()->PlacementInfos())
    icons.push_back(IconInfo::TownPlacementIconInfo(placement->IconBundle()));
  co_await Engine::Ended(UI::LoadPictures(icons));
}

// --- A plot in the list ---

void TownPlacementCellView::OnCreated() {
  ScrollerCellViewBase::OnCreated();
  // Subscribed once for the life of the cell. The handlers read townPlacement at the click, so
  // they follow the plot that SetData put there last.
  selectButton->OnClick().Subscribe([this] { townPlacement->ExecutePlacementAction(); }).AddTo(this);
  detailButton->OnClick().Subscribe([this] { TownPopupController::OpenPlacementDetailPopup(townPlacement); }).AddTo(this);
}

void TownPlacementCellView::SetData(const TownPlacementPtr& placement) {
  // Has to come first: the cell may still follow the work of an earlier plot, whose progress would
  // go on moving this gauge.
  disposable.Clear();
  townPlacement = placement;
  icon->Icon().SetupBasicParts(IconInfo::TownPlacementIconInfo(placement->IconBundle()));
  placementName->SetText(placement->Placement()->Name);
  description->SetText(placement->Placement()->Description);
  const int now = placement->PlacementLevel()->Level;
  const auto goal = placement->WorkLevel();
  const bool isAtWork = placement->IsConstruction();
  // Both levels are shown only while an established plot is being enhanced, for example from 3 to
  // 4. A first build, or a plot at rest, shows just the present level.
  level->SetText(isAtWork && placement->IsEstablished() && goal ? Localize("Words/Level_Short_FromTo", now, static_cast<int>(goal->Level))
                                                                : Localize("Words/Level_Short", now));
  // The required rank matters only before work begins, and a plot with no further level has none.
  needRankRoot->SetActive(!isAtWork && goal);
  remainingTimeRoot->SetActive(isAtWork);
  isAtWork ? FollowWork() : ShowOffer();
}

// For a plot at rest. With no goal it is at its top level: the caption says so, the button is off
// and the rank stays empty. Otherwise only the rank can block the button here; gold and mana are
// not looked at.
void TownPlacementCellView::ShowOffer() const {
  const auto goal = townPlacement->WorkLevel();
  const bool lacksRank = goal && Models::Users::My()->Rank < goal->RequiredUserRank;
  buttonText->SetText(!goal ? Localize("Words/Max") : townPlacement->IsEstablished() ? Localize("Words/Enhance") : Localize("Words/Build"));
  selectButton->SetInteractable(goal && !lacksRank);
  needRank->SetText(goal ? std::to_string(goal->RequiredUserRank) : "");
  MarkShortage(needRank, lacksRank);
  rankCaution->SetActive(lacksRank);
  // The cell may have shown a price for earlier work, so it is taken away here.
  ShowCost(false);
}

void TownPlacementCellView::FollowWork() {
  // ShowOffer may have switched the button off for the plot shown before; work under way can
  // always be pressed, to hurry it or to complete it.
  selectButton->SetInteractable(true);
  Engine::Watch(this, [this] {
    return townPlacement->RemainingTime();
  }).Subscribe([this](Engine::TimeSpan remaining) {
      RefreshRemainingTime(remaining);
    }).AddTo(disposable);
  // Goes into disposable like the watch above, so the next SetData ends both together.
  townPlacement->Progress()
      .TakeUntilDestroyed(this)
      .Subscribe([this](float progress) { remainingTimeGauge->SetFillAmount(progress); })
      .AddTo(disposable);
}

// While time remains, the button offers completion at once and shows its price; at zero the price
// goes and the caption changes to done.
void TownPlacementCellView::RefreshRemainingTime(Engine::TimeSpan remaining) const {
  using TimeManagements::TimeCounter;
  buttonText->SetText(remaining > 0s ? Localize("Words/CompletionImmediately") : Localize("Words/Done"));
  ShowCost(remaining > 0s);
  costValue->SetText(Localize("Words/Multiply_WithValue", townPlacement->ShorteningCost()));
  timeRequired->SetText(
      Localize("Messages/UntilCompletion_MinuteSecond", TimeCounter::Instance().GetTimeText(remaining, TimeCounter::TextType::Time)));
}

// The caption makes room for it.
void TownPlacementCellView::ShowCost(bool isShown) const {
  costRoot->SetActive(isShown);
  // Both heights are absolute, 19 with the price and 1 without, so repeated calls never shift the
  // caption further.
  buttonText->Transform()->SetLocalPosition({0, isShown ? 19 : 1, 0});
}

// --- The list ---

void TownEditPopup::Initialize(const TownPopupInitializeData&) {
  // Before the tab subscription, whose handler hands plots to this scroller.
  scrollerController.Initialize();
  tabGroup->ChangeTab(0);
  tabGroup->CurrentTabIndex().Subscribe([this](int tab) { RegisterPlacements(tab); }).AddTo(Disposables());
  RefreshView();
  WhenClicked(townStatusButton, [] { TownPopupController::OpenTownStatusPopup(); });
  WhenClicked(increaseConstructionCountButton, [] { TownPopupController::OpenIncreaseConstructionCountPopup(); });

  Broker& town = TownController::EventBroker();
  town.Receive<CompletedConstructionEvent>().Subscribe([this] { CloseWhenOpened(); }).AddTo(Disposables());
  town.Receive<Events::Home::IncreasedConstructionCountEvent>().Subscribe([this] { RefreshView(); }).AddTo(Disposables());
  // Beginning work changes a plot as well as the counters, so the cells are reloaded too. More
  // carpenters change only the counters, and completed work closes the popup.
  town.Receive<StartConstructionEvent>()
      .Subscribe([this] {
        RefreshView();
        scrollerController.Refresh();
      })
      .AddTo(Disposables());
}

void TownEditPopup::RegisterPlacements(int tab) {
  // A copy, so the filter below takes nothing out of the controller's own list.
  std::vector<TownPlacementPtr> placements = TownController::Instance()->PlacementInfos();
  // Tab 0 keeps everything. Any other index is cast straight to a placement type, so the order of
  // the tabs has to follow the values of that enum.
  if (tab > 0)
    std::erase_if(placements, [tab](const auto& each) { return !each->IsMatchCategory(static_cast<Protocol::PlacementType>(tab)); });
  scrollerController.Register(std::move(placements));
}

void TownEditPopup::RefreshView() const {
  const Ref<TownController> town = TownController::Instance();
  const int carpenters = Models::Carpenters::NowCarpenterAmount();
  increaseConstructionCountButton->SetInteractable(!Models::Carpenters::IsAtLimit());
  nowConstructionCount->SetText(std::to_string(town->ConstructionCount()));
  // Marked as soon as the limit is reached, not only beyond it: 2 works with 2 carpenters is
  // already in the danger colour.
  MarkShortage(nowConstructionCount, town->ConstructionCount() >= carpenters);
  maxConstructionCount->SetText(std::to_string(carpenters));
  nowEstablishCount->SetText(std::to_string(town->NowEstablishedCount()));
  MarkShortage(nowEstablishCount, !town->IsEstablishable());
  maxEstablishCount->SetText(std::to_string(town->MaxEstablishCount()));
}

void TownEditPopup::OnClickedBackButton() {
  // The scene root is taken when back is pressed and kept by the handler, which changes the screen
  // only after the popup reports its closing. With no root, the popup just closes.
  Close().Subscribe([root = SceneManagements::SceneRootManager::Instance().NowSceneRoot()] {
    if (root) root->ScreenChanger().ChangeScreen("HomeTopScreen", true);
  });
}

// --- What the town grants ---

void TownBuffPopup::Initialize(const TownPopupInitializeData&) {
  tabViewController.Initialize();
  townBuffView->Refresh();
  heroParameterTabGroup->ChangeTab(0);
  heroParameterTabGroup->CurrentTabIndex()
      .Where([this](int tab) { return tab < std::ssize(heroParameterTargets); })
      .Subscribe([this](int tab) { townBuffView->RefreshHeroParameter(heroParameterTargets[static_cast<std::size_t>(tab)]); })
      .AddTo(Disposables());
}

}  // namespace Radez::QV::Home
