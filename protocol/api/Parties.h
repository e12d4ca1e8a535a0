/*
 * Declares the calls that load, rename and fill parties, restore stamina, and complete a hero's
 * scenario. All use the player's key, and only completing a scenario answers with a payload, the
 * rewards it brought.
 */
#pragma once
// Parties, stamina, and the stories of heroes.
#include "protocol/api/Endpoint.h"
#include "protocol/api/ShortText.h"

namespace Radez::QV::Protocol {

struct PartiesInitRequest {
  ENDPOINT(Get, "/parties/init", Player, ResponseBase)
  FIELDS(PartiesInitRequest)
};

struct StaminasRecoverRequest {
  ENDPOINT(Post, "/staminas/recover", Player, ResponseBase)
  FIELDS(StaminasRecoverRequest)
};

struct PartiesRenameRequest {
  ENDPOINT(Post, "/parties/rename", Player, ResponseBase)
  FIELDS(PartiesRenameRequest, (std::uint64_t, UserPartyId), (ShortText<128>, Name))
};

// One request carries the heroes, weapons and accessories of a party together, in three lists of
// user ids, so a party is not changed piece by piece.
struct PartiesUpdateRequest {
  ENDPOINT(Post, "/parties/update", Player, ResponseBase)
  FIELDS(PartiesUpdateRequest, (std::uint64_t, UserPartyId), (std::vector<std::uint64_t>, UserHeroIds),
         (std::vector<std::uint64_t>, UserWeaponIds), (std::vector<std::uint64_t>, UserAccessoryIds))
};

// Buying names the item by a 32-bit StaminaGainItemId, while StaminasGainRequest takes the 64-bit
// id of an item the player has: the two are not interchangeable.
struct StaminasBuyItemRequest {
  ENDPOINT(Post, "/staminas/buy_item", Player, ResponseBase)
  FIELDS(StaminasBuyItemRequest, (std::uint32_t, StaminaGainItemId))
};

struct StaminasGainRequest {
  ENDPOINT(Post, "/staminas/gain", Player, ResponseBase)
  FIELDS(StaminasGainRequest, (std::uint64_t, UserItemId))
};

struct HeroScenariosCompleteResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (std::vector<RewardViewModelData>, Rewards))
  };
  FIELDS(HeroScenariosCompleteResponse, (PayloadData, Payload))
};
struct HeroScenariosCompleteRequest {
  ENDPOINT(Post, "/hero_scenarios/complete", Player, HeroScenariosCompleteResponse)
  FIELDS(HeroScenariosCompleteRequest, (std::uint32_t, HeroScenarioId))
};

}  // namespace Radez::QV::Protocol
