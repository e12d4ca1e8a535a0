/*
 * Declares the calls that open the town and home, build and improve what stands there, and gather
 * from it. All use the player's key. Only opening the town and gathering answer with a payload;
 * the others return a bare ResponseBase.
 */
#pragma once
// The town and its buildings.
#include "protocol/api/Endpoint.h"

namespace Radez::QV::Protocol {

struct TownInitResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (std::vector<MiniBannerViewModelData>, MiniBanners), (bool, NewDay))
  };
  FIELDS(TownInitResponse, (PayloadData, Payload))
};
struct TownInitRequest {
  ENDPOINT(Post, "/town/init", Player, TownInitResponse)
  FIELDS(TownInitRequest)
};

// UserPlacementId picks one placement of this player. Completing, enhancing and shortening take
// the same id, so a caller can keep it through all four calls.
struct TownBuildRequest {
  ENDPOINT(Post, "/town/build", Player, ResponseBase)
  FIELDS(TownBuildRequest, (std::uint64_t, UserPlacementId))
};

struct TownCompleteRequest {
  ENDPOINT(Post, "/town/complete", Player, ResponseBase)
  FIELDS(TownCompleteRequest, (std::uint64_t, UserPlacementId))
};

struct TownEnhanceRequest {
  ENDPOINT(Post, "/town/enhance", Player, ResponseBase)
  FIELDS(TownEnhanceRequest, (std::uint64_t, UserPlacementId))
};

struct TownShortenRequest {
  ENDPOINT(Post, "/town/shorten", Player, ResponseBase)
  FIELDS(TownShortenRequest, (std::uint64_t, UserPlacementId))
};

struct ZadezedeGatherResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (std::vector<RewardViewModelData>, Rewards))
  };
  FIELDS(ZadezedeGatherResponse, (PayloadData, Payload))
};
// One request covers several ZadezedeIds, with single totals of Mana and Gold for all of them
// instead of an amount for each. Count has 16 bits and ends at 65535.
struct ZadezedeGatherRequest {
  ENDPOINT(Post, "/zadezede/gather", Player, ZadezedeGatherResponse)
  FIELDS(ZadezedeGatherRequest, (std::uint32_t, Mana), (std::uint32_t, Gold), (std::vector<std::uint32_t>, ZadezedeIds),
         (std::uint16_t, Count))
};

struct CarpentersUpgradeRequest {
  ENDPOINT(Post, "/carpenters/upgrade", Player, ResponseBase)
  FIELDS(CarpentersUpgradeRequest)
};

struct TownPurchaseRequest {
  ENDPOINT(Post, "/town/purchase", Player, ResponseBase)
  FIELDS(TownPurchaseRequest)
};

struct TownStashRequest {
  ENDPOINT(Post, "/town/stash", Player, ResponseBase)
  FIELDS(TownStashRequest)
};

// A get, while opening the town is a post, and its answer has no banners or NewDay.
struct HomeInitRequest {
  ENDPOINT(Get, "/home/init", Player, ResponseBase)
  FIELDS(HomeInitRequest)
};

}  // namespace Radez::QV::Protocol
