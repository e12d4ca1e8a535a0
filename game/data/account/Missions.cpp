/*
 * Answers questions about a mission from its own columns, and finds the one that the player's
 * parameters point to.
 */
#include "game/data/account/Missions.h"

#include "game/data/Words.h"
#include "game/data/account/UserParams.h"
#include "game/foundation/time/Times.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Mission)

bool Mission::IsAboutGrowingHeroes() const {
  using enum Protocol::MissionType;
  return IsMatchMissionType(CountEnhanceHero) || IsMatchMissionType(CountEvolveHero) || IsMatchMissionType(CountAwakeHero);
}

bool Mission::IsAboutHarderLevel() const { return IsMatchMissionType(Protocol::MissionType::MaxTargetAreaLevelProgress); }

RowPtr<Mission> Missions::PickedOut() {
  const auto parameters = UserParams::My();
  // An id of 0 stands for no pick and must not reach the look-up, which would accept a mission
  // whose PickupId is 0.
  if (!parameters || parameters->MissionPickupId == 0) return {};
  // An id that no mission bears gives none as well.
  return First<&Mission::PickupId>(parameters->MissionPickupId);
}

bool Mission::InSession() const { return TimeManagements::Session::IsIn(StartedAt, EndedAt); }

// Missions without a cycle and those inside an event bear no label.
std::string Mission::CategoryName() const { return WordOf(MissionCategory - 1u, {"Daily", "Weekly", "Monthly", "Event"}); }

}  // namespace Radez::QV::Models
