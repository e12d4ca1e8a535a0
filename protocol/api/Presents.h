/*
 * Declares the calls that page through waiting presents and accept them. The game asks for a page
 * under a filter, then sends back the ids it wants; the answer sums up what came in entries named
 * by TypeNameOf.
 */
#pragma once
// The box where rewards wait.
#include "protocol/api/Endpoint.h"
#include "protocol/tables/Kinds.h"

namespace Radez::QV::Protocol {

// Id is the entry in the box, PresentId the thing inside it. Within this record PresentType names
// the byte field and hides the enum, so a comparison needs a cast.
struct PresentsViewModelData {
  FIELDS(PresentsViewModelData, (std::uint64_t, Id), (std::uint8_t, PresentType), (std::uint32_t, PresentId), (std::uint8_t, ReasonType),
         (std::uint32_t, ReasonId), (std::uint32_t, Amount), (Engine::DateTime, ExpiredAt))
};
struct PresentsAcceptableResponse : ResponseBase {
  enum class PresentFilter : std::uint8_t { Whole = 1, Hero, Equip, UserExp, Other = 255 };

  struct PayloadData {
    FIELDS(PayloadData, (std::vector<PresentsViewModelData>, Presents), (std::uint64_t, MaxPage))
  };
  FIELDS(PresentsAcceptableResponse, (PayloadData, Payload))
};
// Repeats the filters by hand, so one added to the enum must be added here as well.
ENUM_NAMES(PresentsAcceptableResponse::PresentFilter, Whole, Hero, Equip, UserExp, Other)
struct PresentsAcceptableRequest {
  ENDPOINT(Get, "/presents/acceptable", Player, PresentsAcceptableResponse)
  FIELDS(PresentsAcceptableRequest, (std::uint64_t, Page), (std::uint8_t, PresentFilter))
};

// What has come is added up kind by kind, and "Words/" and this name is what the player reads for it.
std::string TypeNameOf(PresentType type, std::uint32_t thingId, bool isAccessory);
struct PresentAcceptViewModelData {
  FIELDS(PresentAcceptViewModelData, (std::string, TypeName), (std::uint32_t, Count), (std::string, Scheme))
};
struct PresentsAcceptResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (std::uint8_t, AcceptedCount), (std::vector<PresentAcceptViewModelData>, Presents))
  };
  FIELDS(PresentsAcceptResponse, (PayloadData, Payload))
};
// PresentIds are as wide as Id in PresentsViewModelData, not as the 32-bit PresentId.
struct PresentsAcceptRequest {
  ENDPOINT(Post, "/presents/accept", Player, PresentsAcceptResponse)
  FIELDS(PresentsAcceptRequest, (std::vector<std::uint64_t>, PresentIds))
};

}  // namespace Radez::QV::Protocol
