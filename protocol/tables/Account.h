#pragma once
// The player and what holds for all players.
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

inline constexpr std::uint32_t SecondsPerStamina = 300;

struct UserParam {
  TABLE(UserParams, "upa", Player)
  FIELDS(UserParam, (std::uint8_t, CarpenterId), (std::uint16_t, Stamina), (Engine::DateTime, StaminaRecoveredAt),
         (std::uint16_t, FollowsCount), (std::uint16_t, FollowersCount), (bool, NewFollower), (Engine::DateTime, FollowerConfirmedAt),
         (bool, NewMission), (std::uint16_t, AchievedMissionsCount), (Engine::DateTime, MissionConfirmedAt), (std::uint16_t, InventoryId),
         (std::uint16_t, InventoryCount), (std::uint16_t, PresentCount), (Engine::DateTime, LastGameLoginedAt),
         (Engine::DateTime, LastRealLoginedAt), (std::uint16_t, MissionPickupId))
};

struct StaminaGainItem {
  TABLE(StaminaGainItems, "sg", Master)
  FIELDS(StaminaGainItem, (std::uint32_t, Id), (std::uint32_t, ItemId), (std::uint16_t, Amount), (std::uint8_t, RequiredJewels))
};

// What a global limit limits.
enum class LimitKey : std::uint16_t {
  ZadezedeMaxCount = 1,
  ZadezedeIntervalSec,  // between two appearances
  MaxFollowsCount,
  MaxFollowersCount,
  PartySkillLimit,
};

struct GlobalLimit {
  TABLE(GlobalLimits, "gl", Master)
  FIELDS(GlobalLimit, (std::uint16_t, Id), (std::uint16_t, KeyId), (std::string, Name), (std::int32_t, Value))
};

struct RankParam {
  TABLE(RankParams, "rp", Master)
  FIELDS(RankParam, (std::uint16_t, Id), (std::uint16_t, Rank), (std::uint16_t, MaxStamina), (std::uint32_t, NextRankExp))
};

// Where a tip may be shown.
enum class TipCategory : std::uint8_t { Every = 1, Home, Chara, Arena, Quest, Gacha, Talk, Ingame };

struct Tip {
  TABLE(Tips, "t", Master)
  FIELDS(Tip, (std::uint16_t, Id), (std::uint8_t, Category), (Engine::DateTime, StartedAt), (Engine::DateTime, EndedAt))
};

struct ApologyReason {
  TABLE(ApologyReasons, "ar", Master)
  FIELDS(ApologyReason, (std::uint32_t, Id), (std::string, Reason))
};

}  // namespace Radez::QV::Protocol
