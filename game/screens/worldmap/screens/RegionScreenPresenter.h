#pragma once
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/screens/worldmap/WorldMessages.h"

namespace Radez::QV::UI {

// An area on the rail at the side of the region.
class RegionNavigationDot : public Engine::Component {
  FIELDS(RegionNavigationDot, (Ref<Engine::Button>, button), (Ref<Engine::Image>, dotIcon), (Ref<Engine::Image>, lockIcon))

public:
  void Initialize(const World::AreaInfo& area);
};

// How much of a level is done.
class AreaProgress : public Engine::Component {
  FIELDS(AreaProgress, (Ref<Engine::Image>, frame), (Ref<Engine::Label>, level), (Ref<Engine::Label>, progress))

public:
  void SetData(const World::AreaLevelInfo& info) const;
};

// The way into the region before or behind this one, once the player has come there.
class RegionCrossing {
  FIELDS(RegionCrossing, (Ref<Engine::Button>, button), (Ref<Engine::Label>, caption))

public:
  void Initialize(const Models::Region& here, bool isOnwards, Subscriptions& visit) const;
};

// A region from afar: the player swipes from island to island, and taps one to open it.
class RegionScreenPresenter : public SceneManagements::ScreenPresenterBase {
public:
  struct NavigationArrow {
    FIELDS(NavigationArrow, (Ref<Engine::Button>, Button), (Ref<SceneObject>, ArrowIcon))
  };

private:
  FIELDS(RegionScreenPresenter, (Ref<Engine::Transform>, navigationRoot), (Ref<Engine::RectTransform>, navigationBar),
         (Ref<RegionNavigationDot>, dotTemplate), (Ref<Engine::Transform>, navigationMark),
         (Ref<Engine::CanvasGroup>, focusAreaCanvasGroup), (Ref<Engine::Label>, regionName), (Ref<Engine::Label>, areaName),
         (Ref<Engine::Transform>, areaProgressRoot), (Ref<AreaProgress>, areaProgressTemplate), (NavigationArrow, UpArrow),
         (NavigationArrow, DownArrow), (RegionCrossing, nextRegion), (RegionCrossing, previousRegion))

public:
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnEndMoveIn(bool isBack) override;
  void OnStartScreen() override;
  Routine OnStartMoveOut(bool isBack) override;
  Routine OnEndMoveOut(bool isBack) override;
  void OnClickedBackButton() override;

private:
  void GenerateNavigationDots();
  void SetFocusArea(const World::AreaInfo& area);
  void RefreshFocusMarkPosition(bool isIgnoreTween);
  void ChangeFocusArea(int step) const;
  void OpenArea(const AreaCellData& cell);

  std::vector<Ref<AreaProgress>> generatedAreaProgresses;
  bool isGeneratedNavigationDots = false;
  Engine::Tween markMotion;
};

}  // namespace Radez::QV::UI
