#include "game/screens/worldmap/UnlockQuestInfo.h"

#include "engine/data/Log.h"
#include "game/data/account/Missions.h"

namespace Radez::QV::UI {

UnlockQuestInfo::UnlockQuestInfo(const Protocol::QuestsCompleteResponse::PayloadData& payload)
    : ClearQuest(Models::Quests::First<&Models::Quest::Id>(payload.CurrentQuest.QuestId)),
      NextQuest(payload.NextQuest),
      CurrentQuest(payload.CurrentQuest) {
  for (const std::uint32_t id : payload.OpenedShrineIds)
    if (const auto shrine = Models::Locations::FindLocation(id)) OpenedShrineLocations.Add(shrine);
  if (!ClearQuest) Engine::Log::Warn("The cleared quest {} is not in the tables", CurrentQuest.QuestId);
  if (!ClearQuest) return;
  // The road goes on behind the battle before any other story.
  const auto goesOn = [this](const Models::Quest& next) {
    return next.FromQuestId == ClearQuest->FromQuestId && next.Difficulty == ClearQuest->Difficulty && next.Id != ClearQuest->Id;
  };
  const auto mission = Models::Missions::PickedOut();
  IsRoadsEnd = mission && mission->IsAboutHarderLevel() && !payload.FirstQuestRewards.empty() && !ClearQuest->TryGetEventQuest() &&
               ClearQuest->IsMatchQuestType(Protocol::QuestType::Story) && !Models::Quests::All().First(goesOn);
  if (!NextQuest) return;

  Area = Models::Areas::First<&Models::Area::Id>(NextQuest->AreaId);
  UnlockArea = Area && Area->Id != CurrentQuest.AreaId;
  if (UnlockArea) return;
  Location = Models::Locations::FindLocation(NextQuest->LocationId);
  UnlockLocation = Location && Location->Id != CurrentQuest.LocationId;
}

}  // namespace Radez::QV::UI
