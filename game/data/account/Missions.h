#pragma once
// Missions: tasks with a reward. Which of them the player has, and how far he is, only the server knows.
#include "game/data/Table.h"
#include "protocol/tables/Missions.h"

namespace Radez::QV::Models {

struct Mission : Protocol::Mission {
  bool InSession() const;
  bool IsAboutGrowingHeroes() const;
  bool IsAboutHarderLevel() const;
  bool HasTerm() const { return StartedAt.Ticks == 0 && EndedAt.Ticks == 0; }  // true for one that is always there
  std::string CategoryName() const;                                            // "Daily"; empty for one that needs no label

  bool IsMatchMissionCategory(Protocol::MissionCategory category) const { return IsMember(MissionCategory, category); }
  bool IsMatchMissionType(Protocol::MissionType type) const { return IsMember(MissionType, type); }
  bool IsMatchCycleType(Protocol::CycleType type) const { return IsMember(CycleType, type); }
  bool IsMatchPresentType(Protocol::PresentType type) const { return IsMember(PresentType, type); }
};
struct Missions : Table<Mission> {
  using Mission = Models::Mission;
  static RowPtr<Mission> PickedOut();  // what the player should do now; may be none
  using MissionCategory = Protocol::MissionCategory;
  using MissionType = Protocol::MissionType;
  using CycleType = Protocol::CycleType;
  using PresentType = Protocol::PresentType;
};

}  // namespace Radez::QV::Models
