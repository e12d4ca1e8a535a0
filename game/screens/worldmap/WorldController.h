#pragma once
#include "game/screens/worldmap/WorldMessages.h"
#include "game/screens/worldmap/scenery/AreaHeroController.h"
#include "game/screens/worldmap/scenery/AreaInfo.h"
#include "game/screens/worldmap/scenery/RegionCamera.h"
#include "game/screens/worldmap/scenery/WorldAirshipController.h"
#include "game/screens/worldmap/scenery/WorldGenerator.h"
#include "game/screens/worldmap/screens/AreaScrollerController.h"
#include "game/ui/Present.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::World {

// The world map behind all screens of the quest scene: one region with its islands, and what the player looks at.
class WorldController : public Engine::Component {
  FIELDS(WorldController, (UI::AreaScrollerController, scrollerController), (Ref<Engine::Transform>, regionModelScrollRoot),
         (Ref<Engine::CanvasGroup>, filter), (WorldGenerator, worldGenerator), (AreaHeroController, areaHeroController),
         (World::RegionCamera, regionCamera), (WorldAirshipController, airshipController), (Ref<UI::Popup::PopupBase>, helperSelectPopup),
         (float, regionCurveValue, 0.000006f),  // how far the world bends away, seen from afar
         (float, springSpeed, 0.2f))            // the share of its way to the list's place that the region makes in a frame

public:
  using MiniBanner = Protocol::MiniBannerViewModelData;

  static const Ref<WorldController>& Instance() { return UI::Present<WorldController>(); }  // none outside the quest scene
  static Broker& EventBroker() { return Postman::SceneBroker(); }
  void OnCreated() override;

  // --- Building it: Initialize, load the bundles, await the hero, PrepareWorld. What is wrong with the tables or the bundles is raised ---
  void Initialize(const WorldInitializeData& initializeData, std::vector<MiniBanner> banners);
  AssetManagements::AssetBundleList UsingAssetBundleDescriptors();
  Observable<Unit> HeroArrival() const { return areaHeroController.Arrival(); }
  void PrepareWorld();

  // --- What the player looks at ---
  const Models::RowPtr<Models::Region>& NowFocusRegion() const { return nowFocusRegion; }
  ReadOnlyProperty<AreaInfoPtr> NowFocusAreaInfo() const { return nowFocusAreaInfo; }
  LocationInfoPtr NowFocusLocationInfo() const;  // none while the whole region is seen
  bool IsEventWorld() const;
  void ChangeFocusArea(const Models::RowPtr<Models::Area>& area);
  void ChangeFocusLocation(const Models::RowPtr<Models::Location>& location);                // the map opens there next time
  void MoveToArea(const Models::Area& area);                                                 // the region glides there
  Models::RowPtr<Models::Area> AimedArea() const { return scrollerController.AimedArea(); }  // where it glides to, or stands

  // --- For the screens ---
  World::RegionCamera& RegionCamera() { return regionCamera; }
  const std::vector<AreaInfoPtr>& GeneratedAreaInfos() const { return worldGenerator.GeneratedAreaInfos(); }
  const std::vector<MiniBanner>& MiniBanners() const { return miniBanners; }
  ReadOnlyProperty<bool> IsScrollable() const { return isScrollable; }
  void ChangeScrollerStatus(bool isEnable) { isScrollable.Set(isEnable); }
  void ChangeVisibleFilter(bool isEnable);  // the shade between the map and a list
  void ArriveInFocusArea() const;           // the airship lands and the hero appears, unless they are there
  void NotifyOpenedShrine();                // once for each, and then of what he might miss
  void OpenHelperSelectPopup() const;

  // How far the region is moved along z for a place in the list of its areas.
  static float ScrollOffset(int cellCount, float position);

private:
  void FollowAreaList();
  void ForceFocus();
  void SyncScroll(bool isForce);
  void SyncRegionCurveRate();

  bool isInitialized = false;
  std::vector<MiniBanner> miniBanners;
  Models::RowList<Models::Location> openedShrineLocations;  // that the player has not been told of
  std::vector<std::string> hints;                           // likewise
  Models::RowPtr<Models::Region> nowFocusRegion;
  Models::RowPtr<Models::Area> nowFocusArea;
  Models::RowPtr<Models::Location> nowFocusLocation;
  ReactiveProperty<AreaInfoPtr> nowFocusAreaInfo{nullptr};
  ReactiveProperty<float> regionCurveRate{0};
  ReactiveProperty<bool> isScrollable{false};
  ReadOnlyProperty<bool> isListMoving;
};

}  // namespace Radez::QV::World
