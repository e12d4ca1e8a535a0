#pragma once
// The player's heroes with how far their stories are open, in the order that he wants.
#include "engine/ui/controls/Toggle.h"
#include "game/data/sorting/SortFilterSetting.h"
#include "game/screens/heroes/details/SpecViews.h"
#include "game/talk/scenario/ScenarioPopupInitializeData.h"
#include "game/ui/TabGroup.h"
#include "game/ui/icons/BadgeIcon.h"
#include "game/ui/lists/ScrollerControllerBase.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI {

struct ScenarioCellData {
  explicit ScenarioCellData(const Models::RowPtr<Models::UserHero>& hero);

  Models::RowPtr<Models::UserHero> UserHero;
  int TotalScenarioCount, ScenarioPhaseCount;  // all of his, and those that are open
};

class ScenarioCellView : public ScrollerCellViewBase {
  FIELDS(ScenarioCellView, (HeroSpecView, specView), (Ref<Engine::Label>, scenarioProgress), (Ref<Engine::Button>, scenarioSelectButton),
         (Icons::BadgeIcon, badgeIcon))

public:
  void OnCreated() override;
  void SetData(const ScenarioCellData& data);

private:
  Models::RowPtr<Models::UserHero> targetHero;
};

struct ScenarioScrollerController : ScrollerControllerBase<ScenarioCellView, ScenarioCellData> {
  void JumpTo(const Models::RowPtr<Models::UserHero>& hero) const;  // it stays for one who is not listed
};

namespace Popup {

class ScenarioListPopup : public PopupOf<ScenarioPopupInitializeData> {
  FIELDS(ScenarioListPopup, (ScenarioScrollerController, scrollerController), (Ref<Engine::Button>, sortButton),
         (Ref<Engine::Label>, sortLabel))

protected:
  void Initialize(const ScenarioPopupInitializeData& data) override;

private:
  void ShowStoriesOf(const Models::RowPtr<Models::UserHero>& hero);
  void RefreshScroller();
  Routine EditSetting();

  ScenarioSortSetting setting;
};

struct ScenarioSortFilterInitializeData : PopupInitializeBaseData {
  ScenarioSortFilterInitializeData(ScenarioSortSetting setting)
      : PopupInitializeBaseData("SortFilter", "ScenarioSortFilter"), Setting(setting) {}
  ScenarioSortSetting Setting;
};

// Answers with the changed setting, which it has stored; closed without OK, it changes nothing.
class ScenarioSortFilterPopup : public PopupOf<ScenarioSortFilterInitializeData, ScenarioSortSetting> {
  FIELDS(ScenarioSortFilterPopup, (Ref<Engine::Button>, okButton), (Ref<TabGroup>, sortTabs), (Ref<TabGroup>, orderTabs),
         (Ref<Engine::Toggle>, IsAllowNoneScenario))

protected:
  void Initialize(const ScenarioSortFilterInitializeData& data) override;
};

}  // namespace Popup
}  // namespace Radez::QV::UI
