#pragma once
#include "game/data/quests/Quests.h"
#include "game/data/quests/Worlds.h"
#include "protocol/api/Quests.h"

namespace Radez::QV::UI {

// What the clear of a quest has opened on the map. What the tables do not know is left out.
struct UnlockQuestInfo {
  explicit UnlockQuestInfo(const Protocol::QuestsCompleteResponse::PayloadData& payload);

  bool IsShow() const { return UnlockArea || UnlockLocation; }

  Models::RowPtr<Models::Location> Location;  // of the next quest, unless that lies in another area
  Models::RowPtr<Models::Area> Area;          // of the next quest
  Models::RowPtr<Models::Quest> ClearQuest;
  Models::RowList<Models::Location> OpenedShrineLocations;
  bool UnlockLocation = false;  // the next quest waits at another place of the same area
  bool UnlockArea = false;
  std::optional<Protocol::QuestCompleteAddressViewModelData> NextQuest;
  Protocol::QuestCompleteAddressViewModelData CurrentQuest;
  std::vector<std::string> Hints;  // what Milia says about it on the map

private:
  Models::RowPtr<Models::AreaLevel> LevelBehindRoad(const Protocol::QuestsCompleteResponse::PayloadData& payload) const;
  Models::RowPtr<Models::Quest> StoryLeftBehind() const;
};

}  // namespace Radez::QV::UI
