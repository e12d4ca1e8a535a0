#pragma once
#include "engine/ui/RectTransform.h"
#include "engine/ui/controls/Button.h"
#include "game/app/scenes/ScreenPresenterBase.h"
#include "game/menus/missions/MissionsButton.h"
#include "game/menus/notices/MiniBanners.h"
#include "game/town/buildings/PlacementViews.h"
#include "game/ui/icons/BadgeIcon.h"

namespace Radez::QV::UI {

// The player's home: his town, and over it what waits for him. While he touches the town, everything else makes way.
class HomeTopScreenPresenter : public SceneManagements::ScreenPresenterBase {
  FIELDS(HomeTopScreenPresenter, (Ref<Engine::Transform>, constructionStatusRoot),
         (Ref<Home::ConstructionStatus>, constructionStatusPrefab), (Ref<Engine::Transform>, placementNameplateRoot),
         (Ref<Home::PlacementNameplate>, placementNameplatePrefab), (Ref<Engine::Button>, townButton), (Icons::BadgeIcon, townBadgeIcon),
         (MissionsButton, missionButton), (Ref<Engine::Button>, presentButton), (Ref<Engine::Transform>, arrow),
         (Icons::BadgeIcon, presentBadgeIcon), (Ref<Engine::RectTransform>, canvasRect), (Ref<TweenGroup>, hideFadeTweenGroup),
         (Ref<Engine::CanvasGroup>, interface),  // what makes way
         (MiniBannerController, miniBannerController))

public:
  void OnStartScreen() override;
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnEndMoveIn(bool isBack) override;
  void OnClickedBackButton() override;

private:
  using Placement = Home::TownPlacementPtr;

  void FollowTouches();
  void ChangeHidden(bool isHidden);
  void UpdateScreen() const;

  void GenerateConstructionStatus(const Placement& placement);
  void DestroyConstructionStatus();
  void GeneratePlacementNameplates(const Placement& placement);

  Routine GreetNewDays();
  void RefreshUserParamsUI();
  void RefreshPresentArrow() const;
  void RefreshTownUI() const;

  std::vector<Ref<Home::ConstructionStatus>> generatedConstructionStatuses;  // of this visit
  std::vector<Ref<Home::PlacementNameplate>> generatedPlacementNameplates;
  ReactiveProperty<bool> isHiding{false};
  bool nowInput = false;  // a finger is on the town
  bool hasStarted = false;
  bool hasNewDay = false;  // whose sheets he has not seen yet
};

}  // namespace Radez::QV::UI
