/*
 * Declares the calls that enhance, awaken and evolve heroes, mark them as favorites, equip them
 * and break limits. All are posts under the player's key. The three kinds of growth answer with
 * payloads, of which the one for awakening also serves equipment; the other calls answer with a
 * bare ResponseBase.
 */
#pragma once
// How heroes grow.
#include "protocol/api/Endpoint.h"

namespace Radez::QV::Protocol {

// A lucky enhancement gives more experience.
enum class LotResultType : std::uint8_t { Normal = 1, Lucky };

// LotResult travels as a plain byte, where LotResultType gives 1 for a normal result and 2 for a
// lucky one. Both old and new values are sent, so the receiver need not remember the old.
struct HeroesEnhanceResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (std::uint8_t, LotResult), (std::uint32_t, BeforeExp), (std::uint32_t, AfterExp), (std::uint32_t, BeforeLevel),
           (std::uint32_t, AfterLevel), (bool, ScenarioOpened))
  };
  FIELDS(HeroesEnhanceResponse, (PayloadData, Payload))
};
struct HeroesEnhanceRequest {
  ENDPOINT(Post, "/heroes/enhance", Player, HeroesEnhanceResponse)
  FIELDS(HeroesEnhanceRequest, (std::uint64_t, UserHeroId), (std::vector<std::uint64_t>, UserItemIds),
         (std::vector<std::uint64_t>, ItemAmounts))
};

// EquipsAwakeResponse is an alias of this, so any change here also changes the answer for
// equipment.
struct HeroesAwakeResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (std::uint32_t, BeforeAwakeningLevel), (std::uint32_t, AfterAwakeningLevel))
  };
  FIELDS(HeroesAwakeResponse, (PayloadData, Payload))
};
struct HeroesAwakeRequest {
  ENDPOINT(Post, "/heroes/awake", Player, HeroesAwakeResponse)
  FIELDS(HeroesAwakeRequest, (std::uint64_t, UserHeroId), (std::vector<std::uint64_t>, UserItemIds),
         (std::vector<std::uint64_t>, ItemAmounts))
};

struct HeroesEvolveResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (bool, ScenarioOpened))
  };
  FIELDS(HeroesEvolveResponse, (PayloadData, Payload))
};
struct HeroesEvolveRequest {
  ENDPOINT(Post, "/heroes/evolve", Player, HeroesEvolveResponse)
  FIELDS(HeroesEvolveRequest, (std::uint64_t, UserHeroId))
};

// Marking and unmarking are two calls, so a request states the wanted result and does not depend
// on the present one.
struct HeroesFavoriteRequest {
  ENDPOINT(Post, "/heroes/favorite", Player, ResponseBase)
  FIELDS(HeroesFavoriteRequest, (std::uint64_t, UserHeroId))
};

struct HeroesUnfavoriteRequest {
  ENDPOINT(Post, "/heroes/unfavorite", Player, ResponseBase)
  FIELDS(HeroesUnfavoriteRequest, (std::uint64_t, UserHeroId))
};

struct HeroesEquipRequest {
  ENDPOINT(Post, "/heroes/equip", Player, ResponseBase)
  FIELDS(HeroesEquipRequest, (std::uint64_t, UserHeroId), (std::uint64_t, UserEquipId))
};

struct HeroesLimitbreakRequest {
  ENDPOINT(Post, "/heroes/limitbreak", Player, ResponseBase)
  FIELDS(HeroesLimitbreakRequest)
};

}  // namespace Radez::QV::Protocol
