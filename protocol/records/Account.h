/*
 * Declares the rows that describe the player as a whole: experience and rank, profile, transfer
 * code, and a wide set of counters, stamina and login times. They are plain data; among these
 * columns, AccountId in User is the link to an account.
 */
#pragma once
// The player himself.
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

struct User {
  TABLE(Users, "u", Player)
  FIELDS(User, (std::uint64_t, Exp), (std::uint16_t, Rank), (Engine::DateTime, LastAccessedAt), (Engine::DateTime, CreatedAt),
         (std::uint64_t, AccountId))
};

struct UserProfile {
  TABLE(UserProfiles, "upr", Player)
  FIELDS(UserProfile, (std::string, Name), (std::string, Comment), (Engine::DateTime, UpdatedAt), (std::string, TwitterName))
};

struct UserTransfer {
  TABLE(UserTransfers, "ut", Player)
  FIELDS(UserTransfer, (std::string, Code), (Engine::DateTime, CreatedAt))
};

// At this pace 3000 seconds make 10 points. UserParam keeps Stamina together with
// StaminaRecoveredAt, so the gain can be worked out from the time passed.
inline constexpr std::uint32_t SecondsPerStamina = 300;

struct UserParam {
  TABLE(UserParams, "upa", Player)
  FIELDS(UserParam, (std::uint8_t, CarpenterId), (std::uint16_t, Stamina), (Engine::DateTime, StaminaRecoveredAt),
         (std::uint16_t, FollowsCount), (std::uint16_t, FollowersCount), (bool, NewFollower), (Engine::DateTime, FollowerConfirmedAt),
         (bool, NewMission), (std::uint16_t, AchievedMissionsCount), (Engine::DateTime, MissionConfirmedAt), (std::uint16_t, InventoryId),
         (std::uint16_t, InventoryCount), (std::uint16_t, PresentCount), (Engine::DateTime, LastGameLoginedAt),
         (Engine::DateTime, LastRealLoginedAt), (std::uint16_t, MissionPickupId))
};

}  // namespace Radez::QV::Protocol
