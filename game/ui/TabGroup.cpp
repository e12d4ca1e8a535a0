/*
 * Drives a bar of tab buttons and the pages behind it. A press goes through ChangeTab to the index
 * property; the controller follows that, closes the open page and opens the one with the same
 * index.
 */
#include "game/ui/TabGroup.h"

namespace Radez::QV::UI {

REGISTER(TabGroup)
REGISTER(TabView)

void TabGroup::OnCreated() {
  // A tab chosen by InitializeTab before this runs is kept.
  if (!currentTabIndex.HasValue()) InitializeTab(defaultIndex);
  for (std::size_t i = 0; i < tabButtons.size(); ++i)
    tabButtons[i]->OnClick().Subscribe([this, i] { ChangeTab(static_cast<int>(i)); }).AddTo(this);
}

void TabGroup::InitializeTab(int firstTabIndex) {
  for (std::size_t i = 0; i < tabButtons.size(); ++i) SetTabActive(static_cast<int>(i), false);
  currentTabIndex = ReactiveProperty<int>(firstTabIndex);
  SetTabActive(firstTabIndex, true);
}

void TabGroup::ChangeTab(int nextTabIndex) {
  SetTabActive(currentTabIndex.Value(), false);
  SetTabActive(nextTabIndex, true);
  // The index is set last, so its followers find the buttons already switched.
  currentTabIndex.Set(nextTabIndex);
}

void TabGroup::SetTabActive(int index, bool isActive) const {
  if (index >= 0 && index < static_cast<int>(tabButtons.size())) tabButtons[static_cast<std::size_t>(index)]->SetInteractable(!isActive);
}

void TabView::ChangeVisible(bool isVisible) {
  const auto canvas = GetComponent<Engine::Canvas>();
  const auto raycaster = GetComponent<Engine::Raycaster>();
  if (!canvas || !raycaster) return Host()->SetActive(isVisible);
  // The object may have been inactive, and then enabling its canvas would not show it.
  Host()->SetActive(true);
  canvas->SetEnabled(isVisible);
  raycaster->SetEnabled(isVisible);
}

void TabViewController::Initialize() {
  // The old subscription goes first, so that calling this again does not leave two followers.
  following.Clear();
  for (const Ref<TabView>& view : tabViews) view->ChangeVisible(false);
  tabGroup->CurrentTabIndex().TakeUntilDestroyed(tabGroup).Subscribe([this](int index) { Open(index); }).AddTo(following);
}

void TabViewController::Open(int index) {
  CurrentTabViewClose();
  // An index without a page leaves no page open.
  if (index < 0 || index >= static_cast<int>(tabViews.size())) return;
  currentTabView = tabViews[static_cast<std::size_t>(index)];
  currentTabView->ChangeVisible(true);
  currentTabView->OnOpen();
}

void TabViewController::CurrentTabViewClose() {
  // The member is emptied before OnClose runs, so a second close from in there finds nothing to
  // do.
  const Ref<TabView> view = std::exchange(currentTabView, {});
  if (!view) return;
  view->OnClose();
  view->ChangeVisible(false);
}

}  // namespace Radez::QV::UI
