/*
 * Decides where the map opens, with which screen and with which argument for it. A cleared or
 * linked quest proposes a starting point; where that leaves no area, SetupWorld takes the place
 * where the player stands. What was looked up on the way is kept for GetScreenArgument, so a
 * screen name may only be chosen when the data for its argument is there. An empty start location
 * beside a set area means that the whole region is seen.
 */
#include "game/screens/worldmap/WorldInitializeData.h"

#include "game/data/account/Users.h"
#include "game/data/quests/UserQuests.h"
#include "game/data/quests/UserWorlds.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/screens/worldmap/QuestSceneArguments.h"

namespace Radez::QV::World {

using Models::RowPtr;
namespace QuestScreens = UI::QuestScreens;

namespace {

RowPtr<Models::Area> AreaOf(const RowPtr<Models::Location>& location) {
  const auto level = location ? location->AreaLevel() : nullptr;
  return level ? level->Area() : nullptr;
}

// The map shows no area that the player has not come to.
bool IsInReachedArea(const RowPtr<Models::Location>& location) {
  const auto area = AreaOf(location);
  return area && Models::UserAreaLevels::IsMatch(*area);
}

// A place for which the player has no row counts as closed, just like a Locked one.
bool HasOpened(const Models::Location& location) {
  const auto reached = location.UserLocations().First();
  return reached && !reached->IsMatchStatus(Protocol::LocationStatus::Locked);
}

// The tutorial has a world of its own: a new player stands nowhere else, and afterwards he does not come back.
bool IsInHisWorld(const Models::Location& location) {
  const bool isOfTutorial = static_cast<bool>(location.Quests().First([](const Models::Quest& quest) { return quest.IsTutorial(); }));
  // True when the two differ: an ordinary place (false) after the tutorial (true) counts, the same
  // place during the tutorial (false) does not.
  return isOfTutorial != Models::Users::IsTutorialCompleted();
}

bool IsClosed(const RowPtr<Models::EventQuest>& event) { return event && !event->IsAccessible(); }

}  // namespace

WorldInitializeData::WorldInitializeData() { SetupWorld(); }

WorldInitializeData::WorldInitializeData(UI::UnlockQuestInfo unlocked) : unlockQuestInfo(std::move(unlocked)) {
  // Without a cleared quest, or if its area has not been reached, startArea can stay empty, and
  // SetupWorld fills it.
  if (unlockQuestInfo->ClearQuest) InitializeUnlockQuestMode();
  SetupWorld();
}

WorldInitializeData::WorldInitializeData(RowPtr<Models::Quest> quest, OpenType openType, std::uint64_t partyId)
    : focusQuest(std::move(quest)), focusPartyId(partyId) {
  InitializeFocusQuestMode(openType);
}

WorldInitializeData::WorldInitializeData(UI::EventTabType tabType) : eventTopSelectTab(tabType) {
  StartAt(GetStandingLocation(), QuestScreens::EventTop);
}

// Where he was last, or else as far as he has come on the main road.
RowPtr<Models::Location> WorldInitializeData::GetStandingLocation() {
  const auto lastId = static_cast<std::uint32_t>(Serialization::PlayerPrefsSerializer::GetInt(LastFocusLocationKey));
  // The order of the tests matters: IsInReachedArea rejects null, and only then is the place
  // dereferenced.
  if (const auto last = Models::Locations::FindLocation(lastId);
      IsInReachedArea(last) && IsInHisWorld(*last) && !IsClosed(AreaOf(last)->EventQuest()))
    return last;

  Models::RowList<Models::Location> road;
  for (const auto reached : Models::UserLocations::All()) {
    const auto location = reached->Location();
    const auto area = AreaOf(location);
    if (area && IsInHisWorld(*location) && !area->EventQuest() && location->AreaLevel()->IsMatchLevelType(Protocol::LevelType::Normal) &&
        location->IsMatchLocationType(Protocol::LocationType::Normal))
      road.Add(location);
  }
  // The highest PlaceNo wins: 3, 7 and 5 give 7.
  return road.OrderBy([](const Models::Location& location) { return location.PlaceNo; }).Last();
}

void WorldInitializeData::StartAt(const RowPtr<Models::Location>& location, std::string_view screen) {
  startLocation = location;
  startArea = AreaOf(location);
  screenName = screen;
}

void WorldInitializeData::SetupWorld() {
  if (!startArea) StartAt(GetStandingLocation(), QuestScreens::Area);
}

// When no branch applies, startArea is left as it was and SetupWorld decides. eventQuest is kept
// in any case, since GetScreenArgument hands it to the event screen.
void WorldInitializeData::CheckFocusQuest(const Models::Quest& quest) {
  eventQuest = quest.TryGetEventQuest();
  if (IsClosed(eventQuest))
    StartAt(GetStandingLocation(), QuestScreens::EventTop);
  else if (eventQuest && quest.NoAreaEventQuestLevel())
    StartAt(GetStandingLocation(), QuestScreens::EventQuestSelect);
  else if (IsInReachedArea(quest.Location()))
    StartAt(quest.Location(), eventQuest ? QuestScreens::EventQuestSelect : QuestScreens::QuestSelect);
}

void WorldInitializeData::InitializeUnlockQuestMode() {
  const Models::Quest& cleared = *unlockQuestInfo->ClearQuest;
  // With nothing new to show, no place or a closed event, the map opens as for a link to the
  // cleared quest.
  if (!unlockQuestInfo->IsShow() || !cleared.Location() || IsClosed(cleared.TryGetEventQuest())) return CheckFocusQuest(cleared);
  StartAt(cleared.Location(), QuestScreens::Unlock);
  if (!unlockQuestInfo->UnlockArea) return;
  // Without a start location the camera stays out. If the cleared area and the next both lie in
  // region 1, the cleared one stays in focus; if the next lies in region 2, the next one is taken.
  startLocation = nullptr;
  // The map holds one region at a time: when the road leads into the next, that one is shown.
  if (!startArea || startArea->RegionId != unlockQuestInfo->Area->RegionId) startArea = unlockQuestInfo->Area;
}

void WorldInitializeData::InitializeFocusQuestMode(OpenType openType) {
  // Without a quest startLocation is still empty below, so the test there does not get as far as
  // focusQuest.
  if (focusQuest) CheckFocusQuest(*focusQuest);
  // A link may name any quest, but the hero stands at no place before it has opened.
  const bool isAtItsPlace = startLocation && startLocation->Id == focusQuest->LocationId && openType != OpenType::Region;
  // Emptying the area makes SetupWorld replace place and screen alike.
  if (isAtItsPlace && !HasOpened(*startLocation)) startArea = nullptr;
  // Has to come before the switch: its StartAt would overwrite the screen chosen there.
  SetupWorld();
  switch (openType) {
    case OpenType::Prepare:
      // GetScreenArgument takes the first of the UserQuests, so without one the screen chosen so
      // far stays.
      if (focusQuest && !focusQuest->UserQuests().empty() && !IsClosed(eventQuest)) screenName = QuestScreens::Prepare;
      break;
    case OpenType::Area: screenName = QuestScreens::Area; break;
    case OpenType::Region:
      screenName = QuestScreens::Region;
      startLocation = nullptr;
      break;
    case OpenType::QuestSelect: break;
  }
}

Models::RowList<Models::Location> WorldInitializeData::OpenedShrineLocations() const {
  return unlockQuestInfo ? unlockQuestInfo->OpenedShrineLocations : Models::RowList<Models::Location>();
}

std::shared_ptr<Screens::IScreenArgument> WorldInitializeData::GetScreenArgument() const {
  if (screenName == QuestScreens::Unlock) return std::make_shared<Screens::QuestUnlockScreenArgument>(*unlockQuestInfo);
  if (screenName == QuestScreens::EventTop) return std::make_shared<Screens::EventTopScreenArgument>(eventTopSelectTab);
  if (screenName == QuestScreens::EventQuestSelect) return std::make_shared<Screens::EventQuestScreenArgument>(eventQuest);
  if (screenName == QuestScreens::Prepare)
    return std::make_shared<Screens::SelectQuestArgument>(focusQuest->UserQuests().First(), focusPartyId);
  return nullptr;
}

}  // namespace Radez::QV::World
