/*
 * Works out from the server's answer to a finished quest what has opened: shrines, a new area or a
 * new location, and which hints to give. The constructor does it all in order, and each early
 * return leaves the later members at their defaults. The two helpers read ClearQuest, so they run
 * only after it is known to exist.
 */
#include "game/screens/worldmap/UnlockQuestInfo.h"

#include "engine/data/Log.h"
#include "game/data/account/Missions.h"

namespace Radez::QV::UI {

UnlockQuestInfo::UnlockQuestInfo(const Protocol::QuestsCompleteResponse::PayloadData& payload)
    : ClearQuest(Models::Quests::First<&Models::Quest::Id>(payload.CurrentQuest.QuestId)),
      NextQuest(payload.NextQuest),
      CurrentQuest(payload.CurrentQuest) {
  // Ids without a location in the tables are passed over.
  for (const std::uint32_t id : payload.OpenedShrineIds)
    if (const auto shrine = Models::Locations::FindLocation(id)) OpenedShrineLocations.Add(shrine);
  if (!ClearQuest) Engine::Log::Warn("The cleared quest {} is not in the tables", CurrentQuest.QuestId);
  if (!ClearQuest) return;
  if (const auto harder = LevelBehindRoad(payload))
    Hints = {Engine::Localize("BuiltinInstantTalk/Message_RoadsEnd"),
             Engine::Localize("BuiltinInstantTalk/Message_HarderRoad", harder->Area()->Name)};
  if (!NextQuest) return;

  Area = Models::Areas::First<&Models::Area::Id>(NextQuest->AreaId);
  // From area 2 on to area 3 this is true; an area missing from the tables leaves it false, and
  // the location is examined instead.
  UnlockArea = Area && Area->Id != CurrentQuest.AreaId;
  if (const auto story = UnlockArea ? StoryLeftBehind() : nullptr)
    Hints.push_back(Engine::Localize("BuiltinInstantTalk/Message_StoryLeft", story->Location()->AreaLevel()->Area()->Name, story->Name));
  // A new area is news enough: Location stays empty and UnlockLocation false.
  if (UnlockArea) return;
  Location = Models::Locations::FindLocation(NextQuest->LocationId);
  UnlockLocation = Location && Location->Id != CurrentQuest.LocationId;
}

// It calls when the last story of the road was read for the first time.
Models::RowPtr<Models::AreaLevel> UnlockQuestInfo::LevelBehindRoad(const Protocol::QuestsCompleteResponse::PayloadData& payload) const {
  // The road goes on behind the battle before any other story.
  const auto goesOn = [this](const Models::Quest& next) {
    // Another quest with the same predecessor and difficulty. If 11 was cleared and 12 also
    // follows 10, the road goes on and no harder level is called for.
    return next.FromQuestId == ClearQuest->FromQuestId && next.Difficulty == ClearQuest->Difficulty && next.Id != ClearQuest->Id;
  };
  const auto mission = Models::Missions::PickedOut();
  // Rewards for a first clear are present only the first time, which keeps the hint from coming
  // back on a replay.
  const bool isRoadsEnd = mission && mission->IsAboutHarderLevel() && !payload.FirstQuestRewards.empty() &&
                          !ClearQuest->TryGetEventQuest() && ClearQuest->IsMatchQuestType(Protocol::QuestType::Story) &&
                          !Models::Quests::All().First(goesOn);
  return isRoadsEnd ? Models::AreaLevels::First<&Models::AreaLevel::Id>(mission->MissionTargetId) : nullptr;
}

// The map flies on to the next island, where nothing else tells of it.
Models::RowPtr<Models::Quest> UnlockQuestInfo::StoryLeftBehind() const {
  return Models::Quests::All().First([this](const Models::Quest& quest) {
    // The hint walks from the location up to its area, so a story without a location is no use
    // here.
    return quest.FromQuestId == ClearQuest->Id && quest.IsMatchQuestType(Protocol::QuestType::Story) && quest.Location();
  });
}

}  // namespace Radez::QV::UI
