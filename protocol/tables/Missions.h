#pragma once
// Missions outside battle.
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

struct Mission {
  TABLE(Missions, "mi", Master)
  FIELDS(Mission, (std::uint32_t, Id), (std::string, Name), (std::uint32_t, FromMissionId), (std::uint16_t, MissionType),
         (std::uint32_t, MissionTargetId), (std::uint16_t, MissionCategory), (bool, Inherited), (std::uint8_t, CycleType),
         (std::uint32_t, GoalAmount), (Engine::DateTime, StartedAt), (Engine::DateTime, EndedAt), (std::uint8_t, PresentType),
         (std::uint32_t, PresentId), (std::uint32_t, Amount), (std::optional<Engine::Bytes>, OptionalData), (std::uint16_t, PickupId),
         (std::uint16_t, DisplayPriority))
};

}  // namespace Radez::QV::Protocol
