#pragma once
// An area of the map with its levels and their places, paired with how far the player had come when the map was built.
#include "game/data/quests/UserWorlds.h"
#include "game/screens/worldmap/WorldMessages.h"
#include "game/screens/worldmap/scenery/AreaSettingData.h"

namespace Radez::QV::World {

class LocationInfo {
public:
  using Setting = AreaSettingData::LocationSettingData;

  LocationInfo(Models::RowPtr<Models::Location> location, Setting setting);

  const Models::RowPtr<Models::Location>& Location() const { return location; }
  const Models::RowPtr<Models::UserLocation>& UserLocation() const { return userLocation; }  // none until a way leads there
  const Setting& LocationSettingData() const { return setting; }
  const Models::RowList<Models::UserQuest>& UnlockedQuests() const { return unlockedQuests; }
  bool IsRouteOpened() const { return static_cast<bool>(userLocation); }
  bool IsUnlock() const { return userLocation && !userLocation->IsMatchStatus(Protocol::LocationStatus::Locked); }
  bool ShowsLock() const;

  // Its mark on the ground, and the dots of the way to it: bright when that is open.
  void ChangeVisibleLocationPointUI(bool isVisible, Seconds duration) const;

private:
  Models::RowPtr<Models::Location> location;
  Models::RowPtr<Models::UserLocation> userLocation;
  Setting setting;
  Models::RowList<Models::UserQuest> unlockedQuests;
};

class AreaLevelInfo {
public:
  // A location for which the island has no place is left out.
  AreaLevelInfo(Models::RowPtr<Models::AreaLevel> areaLevel, const AreaSettingData& settingData);

  const Models::RowPtr<Models::AreaLevel>& AreaLevel() const { return areaLevel; }
  const Models::RowPtr<Models::UserAreaLevel>& UserAreaLevel() const { return userAreaLevel; }
  const std::vector<LocationInfoPtr>& LocationInfos() const { return locationInfos; }
  bool IsUnlock() const { return static_cast<bool>(userAreaLevel); }
  int ProgressPercent() const;
  LocationInfoPtr GetLocationInfo(int placeNo) const;

private:
  Models::RowPtr<Models::AreaLevel> areaLevel;
  Models::RowPtr<Models::UserAreaLevel> userAreaLevel;
  std::vector<LocationInfoPtr> locationInfos;
};

// It also keeps the signs over its places: a word and an arrow where something is new or done, a lock where it is closed.
class AreaInfo {
public:
  // The area has at least one level. The signs face the eye.
  AreaInfo(Models::RowPtr<Models::Area> area, Ref<AreaSettingData> settingData, Ref<Engine::Transform> eye);

  const Models::RowPtr<Models::Area>& Area() const { return area; }
  const Ref<AreaSettingData>& SettingData() const { return settingData; }
  const std::vector<AreaLevelInfoPtr>& AreaLevelInfos() const { return areaLevelInfos; }
  const AreaLevelInfoPtr& NowSelectLevelInfo() const { return nowSelectLevelInfo; }
  bool IsUnlock() const { return std::ranges::any_of(areaLevelInfos, &AreaLevelInfo::IsUnlock); }
  bool IsUnlockLevel(std::uint8_t levelType) const;

private:
  struct Status {
    Ref<Engine::SpriteRenderer> ArrowIcon, Text, LockIcon;  // the word hangs on the arrow
  };

  AreaLevelInfoPtr FindLevel(std::uint8_t levelType) const;
  void ChangeSelectLevel(std::uint8_t levelType);
  void GenerateStatusUI();
  void RefreshStatusUI() const;
  void ChangeVisibleLocationStatuses(bool isVisible, Seconds duration) const;
  void RefreshStatusDirections(vec3 eye) const;

  Models::RowPtr<Models::Area> area;
  Ref<AreaSettingData> settingData;
  std::vector<AreaLevelInfoPtr> areaLevelInfos;
  AreaLevelInfoPtr nowSelectLevelInfo;
  std::map<int, Status> locationStatuses;  // by place
  Subscriptions disposables;
};

}  // namespace Radez::QV::World
