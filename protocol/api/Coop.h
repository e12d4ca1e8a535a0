#pragma once
// Quests that are played together in a room.
#include "protocol/api/Quests.h"

namespace Radez::QV::Protocol {

inline constexpr std::uint8_t MostPlayersOfARoom = 4;

struct PveOpenRoomResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (std::string, RoomId), (std::uint32_t, Seed), (std::string, Bid))
  };
  FIELDS(PveOpenRoomResponse, (PayloadData, Payload))
};
struct PveOpenRoomRequest {
  ENDPOINT(Post, "/pve/open_room", Player, PveOpenRoomResponse)
  FIELDS(PveOpenRoomRequest)
};

struct PveNewSeedResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (std::uint32_t, Seed), (std::string, Bid))
  };
  FIELDS(PveNewSeedResponse, (PayloadData, Payload))
};
struct PveNewSeedRequest {
  ENDPOINT(Get, "/pve/new_seed", Player, PveNewSeedResponse)
  // What will be fought by whom, and with which parties: nobody else may start that battle.
  FIELDS(PveNewSeedRequest, (std::uint32_t, QuestId), (std::vector<std::uint64_t>, AccountIds), (std::vector<std::uint64_t>, UserPartyIds))
};

struct PveRetireRequest {
  ENDPOINT(Post, "/pve/retire", Player, ResponseBase)
  FIELDS(PveRetireRequest)
};

struct PveStartResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (Engine::Bytes, Quest))
  };
  FIELDS(PveStartResponse, (PayloadData, Payload))
  SEALED(Payload.Quest, Battle::Quest)
  void Check() const {
    if (Payload.Quest.empty()) throw Engine::FormatError("quest", "there is no battle");
  }
};
struct PveStartRequest {
  ENDPOINT(Post, "/pve/start", Player, PveStartResponse)
  FIELDS(PveStartRequest, (std::uint32_t, QuestId), (std::uint64_t, MasterAccountId), (std::vector<std::uint64_t>, AccountIds),
         (std::vector<std::uint64_t>, UserPartyIds), (std::uint32_t, Seed), (ShortText<64>, Bid), (ShortText<64>, Token))
};

struct PveContinueRequest {
  ENDPOINT(Post, "/pve/continue", Player, ResponseBase)
  FIELDS(PveContinueRequest, (ShortText<64>, Token))
};

struct PveCompleteRequest {
  ENDPOINT(Post, "/pve/complete", Player, QuestsCompleteResponse)
  FIELDS(PveCompleteRequest, (std::uint16_t, ClearTime), (std::uint32_t, Mana), (std::uint32_t, Gold), (std::uint32_t, MaxDamage),
         (std::uint32_t, MaxBlastDamage), (std::uint32_t, MaxSmashDamage), (std::uint32_t, MaxReceivedDamage),
         (std::uint32_t, ReceivedDamageCount), (std::uint32_t, KnockoutEnemyCount), (std::vector<std::uint16_t>, TreasureSourceIds),
         (std::vector<std::uint64_t>, AccountIds), (std::vector<std::uint32_t>, AccountTotalDamages), (std::uint32_t, KnockoutHeroCount),
         (std::uint32_t, ContinueCount), (std::uint32_t, ActiveSkillCount), (std::uint32_t, MemberChangeCount),
         (std::uint32_t, SmashKnockoutCount), (bool, GetAllTreasures), (std::vector<std::uint32_t>, PartyMaxHps),
         (std::vector<std::uint32_t>, PartyCurrentHps), (std::uint32_t, HelperMaxHp), (std::uint32_t, HelperCurrentHp),
         (std::uint16_t, HelperLeftTime),
         (bool, HasLeft))  // his line broke when he had fought for the clear time: he has a share when the others have won soon after
};

struct ArenaInitRequest {
  ENDPOINT(Post, "/arena/init", Player, ResponseBase)
  FIELDS(ArenaInitRequest)
};

}  // namespace Radez::QV::Protocol
