#pragma once
// Tabs: a bar of buttons, and a page for each. A screen holds the controller and wires it in its template:
//
//   FIELDS(OptionPopup, (TabViewController, tabs))            // content: tabs: {tabGroup: bar, tabViews: [sound, graphics, language]}
//   ...  tabs.Initialize();
#include "engine/ui/Canvas.h"
#include "engine/ui/controls/Button.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// The bar. The chosen button cannot be pressed, and its disabled look says that it is the chosen one.
class TabGroup : public Engine::Component {
  FIELDS(TabGroup, (std::vector<Ref<Engine::Button>>, tabButtons), (int, defaultIndex))

public:
  void OnCreated() override;

  const ReadOnlyProperty<int>& CurrentTabIndex() const { return currentTabIndex; }
  void ChangeTab(int nextTabIndex);
  // Begins anew: who followed the index before has to follow it again.
  void InitializeTab(int firstTabIndex);

private:
  void SetTabActive(int index, bool isActive) const;

  ReactiveProperty<int> currentTabIndex;
};

// One page. With a canvas and a raycaster on it, it goes on living while it is hidden.
class TabView : public Engine::Component {
  FIELDS(TabView)

public:
  void ChangeVisible(bool isVisible);
  virtual void OnOpen() {}
  virtual void OnClose() { disposable.Clear(); }

protected:
  Subscriptions disposable;  // what lasts while it is open
};

// Shows the page of the chosen tab.
class TabViewController {
  FIELDS(TabViewController, (Ref<QV::UI::TabGroup>, tabGroup), (std::vector<Ref<TabView>>, tabViews))

public:
  void Initialize();  // any number of times
  void CurrentTabViewClose();

  const Ref<QV::UI::TabGroup>& TabGroup() const { return tabGroup; }
  const std::vector<Ref<TabView>>& TabViews() const { return tabViews; }

private:
  void Open(int index);

  Ref<TabView> currentTabView;
  SubscriptionSlot following;
};

}  // namespace Radez::QV::UI
