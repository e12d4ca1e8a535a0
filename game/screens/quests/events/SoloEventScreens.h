#pragma once
// The events that are played alone, over the world map.
#include "game/screens/quests/events/EventQuestSelectScreenPresenterBase.h"
#include "game/screens/quests/events/EventTopScreenPresenterBase.h"
#include "game/screens/worldmap/QuestSceneArguments.h"
#include "game/ui/TabGroup.h"

namespace Radez::QV::UI {

// What is featured, and below it the events of one of two tabs. An EventTopScreenArgument names the tab.
class SoloEventTopScreenPresenter : public EventTopScreenPresenterBase {
  FIELDS(SoloEventTopScreenPresenter, (Ref<TabGroup>, tabGroup), (Ref<SceneObject>, emptyCaution))  // for a tab without events

public:
  using TabType = EventTabType;

  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;

private:
  void RefreshTabQuests(TabType tab);
  void OnSelectEvent(const Models::RowPtr<Models::EventQuest>& event);

  TabType firstTab = TabType::Event;
};

// It is entered with an EventQuestScreenArgument.
class SoloEventQuestSelectScreenPresenter : public EventQuestSelectScreenPresenterBase {
  FIELDS(SoloEventQuestSelectScreenPresenter)

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;
  void OnClickedBackButton() override;

protected:
  void OnSelectQuest(const Models::RowPtr<Models::UserQuest>& userQuest) override;

private:
  Models::RowList<Models::UserQuest> OfferedQuests() const;
};

}  // namespace Radez::QV::UI
