/*
 * Declares the calls that list missions, confirm them, report progress and accept rewards. Only
 * the list has a payload; the others answer with a bare ResponseBase.
 */
#pragma once
// Tasks with rewards.
#include "protocol/api/Endpoint.h"
#include "protocol/api/ShortText.h"

namespace Radez::QV::Protocol {

// UserMissionId is the player's own entry and the id that MissionsAcceptRewardsRequest takes;
// MissionId is a separate, narrower number.
struct MissionViewModelData {
  FIELDS(MissionViewModelData, (std::uint64_t, UserMissionId), (std::uint32_t, MissionId), (std::uint32_t, Amount),
         (Engine::DateTime, ExpiredAt), (bool, Newed), (bool, Acceptable), (std::string, Scheme))
};
struct MissionsListResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (std::vector<MissionViewModelData>, Missions))
  };
  FIELDS(MissionsListResponse, (PayloadData, Payload))
};
struct MissionsListRequest {
  ENDPOINT(Get, "/missions/list", Player, MissionsListResponse)
  FIELDS(MissionsListRequest)
};

struct MissionsConfirmRequest {
  ENDPOINT(Post, "/missions/confirm", Player, ResponseBase)
  FIELDS(MissionsConfirmRequest)
};

struct MissionsAcceptRewardsRequest {
  ENDPOINT(Post, "/missions/accept_rewards", Player, ResponseBase)
  FIELDS(MissionsAcceptRewardsRequest, (std::vector<std::uint64_t>, UserMissionIds))
};

// The type goes as text of at most 64 bytes, not as a number.
struct MissionsProgressRequest {
  ENDPOINT(Post, "/missions/progress", Player, ResponseBase)
  FIELDS(MissionsProgressRequest, (ShortText<64>, MissionType))
};

}  // namespace Radez::QV::Protocol
