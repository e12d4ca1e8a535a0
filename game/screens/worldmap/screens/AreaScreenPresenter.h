#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/controls/ScrollRect.h"
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/menus/missions/MissionsButton.h"
#include "game/menus/notices/MiniBanners.h"
#include "game/screens/worldmap/scenery/AreaSettingData.h"
#include "game/screens/worldmap/screens/AreaPopups.h"

namespace Radez::QV::UI {

// One island from close by. A finger moves the camera over it, and taps a place to see its quests.
class AreaScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(AreaScreenPresenter, (Ref<Engine::Button>, areaSelectButton), (MissionsButton, missionButton), (Ref<Engine::Button>, eventButton),
         (Ref<Engine::ScrollRect>, areaScroller),  // shows nothing; its speed pans the camera
         (Ref<Engine::RectTransform>, locationTapPointsRoot),
         (Ref<Engine::RectTransform>, clearArea),  // between all that lies over the map
         (Ref<Engine::Button>, tapPointButton), (Ref<Engine::Button>, levelSelectButton), (Ref<Engine::Label>, nowSelectLevel),
         (Ref<Engine::Image>, nowSelectLevelFrame), (Ref<Popup::LevelSelectPopup>, levelSelectPopup),
         (Ref<Popup::LockShrineConditionsPopup>, lockShrineConditionsPopup), (MiniBannerController, miniBannerController),
         (Seconds, focusTweenDuration, 1.5), (Seconds, settleDuration, 0.4))

public:
  Routine OnStartMoveIn(bool isBack) override;
  void OnStartScreen() override;
  Routine OnStartMoveOut(bool isBack) override;
  Routine OnEndMoveOut(bool isBack) override;
  void OnClickedBackButton() override;

private:
  // Follows its place over the screen, and bears its name.
  struct LocationTapPoint {
    Ref<Engine::Button> TapArea;
    Ref<Engine::Label> Name;  // on its tag
    World::AreaSettingData::LocationSettingData SettingData;
  };

  void GenerateTapPoints();
  void DestroyGeneratedTapPoints();
  void UpdateScreen() const;
  std::optional<vec2> SeenAt(vec3 position) const;
  void Settle() const;
  float HiddenFrom(vec3 way) const;
  void OnTapLocation(int placeNo);

  Routine OnClickLevelSelectButton();
  void ChangeSelectLevel(std::uint8_t levelType);
  void RefreshSelectLevelUI() const;

  World::AreaInfoPtr nowFocusAreaInfo;
  std::vector<LocationTapPoint> generatedTapPoints;
};

}  // namespace Radez::QV::UI
