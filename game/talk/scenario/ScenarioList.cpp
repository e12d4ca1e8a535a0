/*
 * Fills a scrolling list with the player's heroes and their story progress, sorted and filtered by
 * a stored setting. The list popup loads that setting, turns the heroes it lets through into cells
 * and hands them to the scroller; a click in a cell opens the episodes of its hero. The sort popup
 * works on a copy of the setting, and its answer makes the list build its cells anew.
 */
#include "game/talk/scenario/ScenarioList.h"

#include "game/data/heroes/UserHeroes.h"
#include "game/data/sorting/SortFilterExtensions.h"
#include "game/ui/icons/SpriteSheetUtility.h"
#include "game/ui/popup/OpenPopup.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(ScenarioCellView)
REGISTER(Popup::ScenarioListPopup)
REGISTER(Popup::ScenarioSortFilterPopup)

ScenarioCellData::ScenarioCellData(const Models::RowPtr<Models::UserHero>& hero)
    : UserHero(hero), TotalScenarioCount(hero->TotalScenarioCount()), ScenarioPhaseCount(hero->ScenarioPhaseCount()) {}

void ScenarioCellView::OnCreated() {
  ScrollerCellViewBase::OnCreated();
  scenarioSelectButton->OnClick()
      .Subscribe([this] { Popup::Open(Popup::ScenarioPopupInitializeData::ScenarioSelectPopup(targetHero)); })
      .AddTo(this);
}

void ScenarioCellView::SetData(const ScenarioCellData& data) {
  // The click handler is subscribed once and reads this field at the click, so a cell that is
  // given new data opens the hero it shows now.
  targetHero = data.UserHero;
  specView.SetHeroSpec(targetHero);
  scenarioProgress->SetText(SpriteSheetUtility::ScenarioProgressText(data.ScenarioPhaseCount, data.TotalScenarioCount));
  badgeIcon.ChangeValue(targetHero->OpenedScenarioCount());
}

void ScenarioScrollerController::JumpTo(const Models::RowPtr<Models::UserHero>& hero) const {
  const auto cell = std::ranges::find(cells, hero->Id, [](const ScenarioCellData& each) { return each.UserHero->Id; });
  // The distance from the first cell is the row: a hero in the third cell gives 2.
  if (cell != cells.end()) scroller->SnapTo(static_cast<int>(cell - cells.begin()), true);
}

namespace Popup {

void ScenarioListPopup::Initialize(const ScenarioPopupInitializeData& data) {
  if (data.UserHero) ShowStoriesOf(data.UserHero);
  // Must come before RefreshScroller, which sorts by the setting and takes the label from it.
  setting.Load();
  scrollerController.Initialize();
  RefreshScroller();
  WhenClicked(sortButton, [this] { EditSetting(); });

  // Asks for the icons of all heroes, not just the listed ones, so a looser filter later needs no
  // further request here.
  std::vector<std::string> icons;
  for (const auto hero : Models::UserHeroes::All()) icons.push_back(hero->IconAssetBundleName());
  AssetManagements::AssetBundleManager::Instance().LoadAll(icons).Subscribe().AddTo(Disposables());
}

// Behind them the list goes to his row. Before, nobody would see it there: its rows come in one by one, the first first.
void ScenarioListPopup::ShowStoriesOf(const Models::RowPtr<Models::UserHero>& hero) {
  WhenReached(StatusType::Opened)
      .Subscribe([hero] { Popup::Open(ScenarioPopupInitializeData::ScenarioSelectPopup(hero)); })
      .AddTo(Disposables());
  WhenReached(StatusType::Hidden).Subscribe([this, hero] { scrollerController.JumpTo(hero); }).AddTo(Disposables());
}

void ScenarioListPopup::RefreshScroller() {
  std::vector<ScenarioCellData> cells;
  for (const auto hero : SortFilterExtensions::BySortFilter(Models::UserHeroes::All(), setting)) cells.emplace_back(hero);
  scrollerController.Register(std::move(cells));
  sortLabel->SetText(setting.SortTypeName());
}

Routine ScenarioListPopup::EditSetting() {
  // The popup gets a copy, so the list keeps its order until an answer comes.
  const auto edited = co_await Show<ScenarioSortFilterPopup>({setting});
  if (!edited) co_return;
  setting = *edited;
  RefreshScroller();
}

void ScenarioSortFilterPopup::Initialize(const ScenarioSortFilterInitializeData& data) {
  sortTabs->InitializeTab(data.Setting.SortButtonId);
  // Tab 1 is descending and tab 0 ascending; the OK handler turns the index back by the same rule.
  orderTabs->InitializeTab(data.Setting.OrderByDesc ? 1 : 0);
  IsAllowNoneScenario->SetIsOn(data.Setting.IsAllowNoneScenarioHero);
  WhenClicked(okButton, [this] {
    const ScenarioSortSetting edited{.IsAllowNoneScenarioHero = IsAllowNoneScenario->IsOn(),
                                     .SortButtonId = sortTabs->CurrentTabIndex().Value(),
                                     .OrderByDesc = orderTabs->CurrentTabIndex().Value() != 0};
    edited.Save();
    AnswerWith(edited);
  });
}

}  // namespace Popup
}  // namespace Radez::QV::UI
