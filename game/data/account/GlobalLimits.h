#pragma once
// What holds for all players, and for all of a rank.
#include "game/data/Table.h"
#include "protocol/tables/Account.h"

namespace Radez::QV::Models {

struct GlobalLimit : Protocol::GlobalLimit {
  static RowPtr<GlobalLimit> Get(Protocol::LimitKey key);
  static std::int32_t ZadezedeMaxCount() { return Get(Protocol::LimitKey::ZadezedeMaxCount)->Value; }
  static std::int32_t ZadezedeIntervalSec() { return Get(Protocol::LimitKey::ZadezedeIntervalSec)->Value; }
  static std::int32_t PartySkillLimit() { return Get(Protocol::LimitKey::PartySkillLimit)->Value; }

  bool IsMatchKeyId(Protocol::LimitKey key) const { return IsMember(KeyId, key); }
};
struct GlobalLimits : Table<GlobalLimit> {
  using GlobalLimit = Models::GlobalLimit;
  using KeyId = Protocol::LimitKey;
};

struct RankParam : Protocol::RankParam {
  // How much of this rank is done, from 0 to 1. Nothing follows the last one: it is full.
  float Progress(std::uint64_t exp) const;
};
struct RankParams : Table<RankParam> {
  using RankParam = Models::RankParam;
  static std::uint16_t UserMaxRank();
  static std::uint32_t NextRankExp(std::uint16_t rank) { return First<&RankParam::Rank>(rank)->NextRankExp; }
};

}  // namespace Radez::QV::Models
