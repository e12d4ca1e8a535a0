#pragma once
// The player and what holds for all players.
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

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
