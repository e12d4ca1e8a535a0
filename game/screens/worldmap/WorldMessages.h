#pragma once
// The messages of the world map that carry its rows and models; the plain ones stand in foundation/events/World.h. All of the scene.
#include "game/data/battle/BattleRecords.h"
#include "game/data/quests/Quests.h"
#include "game/data/quests/Worlds.h"
#include "game/foundation/events/World.h"
#include "game/screens/worldmap/Fwd.h"

namespace Radez::QV::UI {

// An area in the list that is swiped on the map of a region.
struct AreaCellData {
  AreaCellData() = default;
  explicit AreaCellData(Models::RowPtr<Models::Area> area);

  Models::RowPtr<Models::Area> Area;
  Models::RowList<Models::AreaLevel> AreaLevel;
  Models::RowList<Models::Location> Locations;  // of the first level
};

}  // namespace Radez::QV::UI

namespace Radez::QV::Events {

struct AirshipLandingOrderEvent : QVEvent<AirshipLandingOrderEvent, Ref<World::AreaSettingData>> {
  PARAMETERS(AreaSettingData)
};
struct ChangeSelectAreaLevelEvent : QVEvent<ChangeSelectAreaLevelEvent, Models::RowPtr<Models::Area>, std::uint8_t> {
  PARAMETERS(TargetArea, NewAreaLevel)
};
struct RegionSnappedEvent : QVEvent<RegionSnappedEvent, Models::RowPtr<Models::Area>> {
  PARAMETERS(Area)
};

// --- What the player has tapped in a list ---
struct SelectAreaEvent : QVEvent<SelectAreaEvent, UI::AreaCellData> {
  PARAMETERS(SelectAreaCell)
};
struct SelectQuestEvent : QVEvent<SelectQuestEvent, Models::RowPtr<Models::UserQuest>> {
  PARAMETERS(SelectedQuest)
};
struct SelectQuestHelperEvent : QVEvent<SelectQuestHelperEvent, Models::Battle::User> {
  PARAMETERS(SelectedHelper)
};

}  // namespace Radez::QV::Events
