/*
 * Declares the calls that enhance, awaken, evolve, exchange and sell equipment, and three more
 * that send no fields. Each request ties its path to its answer through ENDPOINT, and all of them
 * are posts under the player's key. Enhancing, awakening and exchanging answer with a payload; the
 * rest answer with a bare ResponseBase, so beyond its common members there is nothing to read.
 */
#pragma once
// How equipment grows, and what becomes of it.
#include "protocol/api/Heroes.h"

namespace Radez::QV::Protocol {

// Carries the same numbers as HeroesEnhanceResponse but has no ScenarioOpened, so the two stay
// separate types.
struct EquipsEnhanceResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (std::uint8_t, LotResult), (std::uint32_t, BeforeExp), (std::uint32_t, AfterExp), (std::uint32_t, BeforeLevel),
           (std::uint32_t, AfterLevel))
  };
  FIELDS(EquipsEnhanceResponse, (PayloadData, Payload))
};
// Items and amounts travel as two lists, each one form field, such as "3,17" beside "5,1". The
// record itself does not tie their lengths together.
struct EquipsEnhanceRequest {
  ENDPOINT(Post, "/equips/enhance", Player, EquipsEnhanceResponse)
  FIELDS(EquipsEnhanceRequest, (std::uint64_t, UserEquipId), (std::vector<std::uint64_t>, UserItemIds),
         (std::vector<std::uint64_t>, ItemAmounts))
};

using EquipsAwakeResponse = HeroesAwakeResponse;
// Its answer is only another name for HeroesAwakeResponse: a member added there appears here too.
struct EquipsAwakeRequest {
  ENDPOINT(Post, "/equips/awake", Player, EquipsAwakeResponse)
  FIELDS(EquipsAwakeRequest, (std::uint64_t, UserEquipId), (std::vector<std::uint64_t>, UserItemIds),
         (std::vector<std::uint64_t>, ItemAmounts))
};

// The material is other equipment, named by user ids, so no list of amounts goes with it.
struct EquipsEvolveRequest {
  ENDPOINT(Post, "/equips/evolve", Player, ResponseBase)
  FIELDS(EquipsEvolveRequest, (std::uint64_t, UserEquipId), (std::vector<std::uint64_t>, MaterialUserEquipIds))
};

struct EquipExchangeItemViewModelData {
  FIELDS(EquipExchangeItemViewModelData, (std::uint32_t, ItemId), (std::uint32_t, Amount))
};
struct EquipsExchangeResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (std::vector<EquipExchangeItemViewModelData>, Items))
  };
  FIELDS(EquipsExchangeResponse, (PayloadData, Payload))
};
struct EquipsExchangeRequest {
  ENDPOINT(Post, "/equips/exchange", Player, EquipsExchangeResponse)
  FIELDS(EquipsExchangeRequest, (std::uint64_t, ExchangeType), (std::vector<std::uint64_t>, UserEquipIds))
};

struct EquipsSellRequest {
  ENDPOINT(Post, "/equips/sell", Player, ResponseBase)
  FIELDS(EquipsSellRequest, (std::vector<std::uint64_t>, UserEquipIds))
};

struct InventoriesUpgradeRequest {
  ENDPOINT(Post, "/inventories/upgrade", Player, ResponseBase)
  FIELDS(InventoriesUpgradeRequest)
};

struct EquipsExpandCapRequest {
  ENDPOINT(Post, "/equips/expand_cap", Player, ResponseBase)
  FIELDS(EquipsExpandCapRequest)
};

struct EquipsLimitbreakRequest {
  ENDPOINT(Post, "/equips/limitbreak", Player, ResponseBase)
  FIELDS(EquipsLimitbreakRequest)
};

}  // namespace Radez::QV::Protocol
