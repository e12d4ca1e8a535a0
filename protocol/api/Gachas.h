/*
 * Declares the calls that open the draws, list them, and draw. A draw answers with its rewards and
 * up to four optional extras. The tutorial's draw derives its answer from the ordinary one, so the
 * same code can show both, but it is signed with the application's key and must bring a token.
 */
#pragma once
// Draws.
#include "protocol/api/Endpoint.h"

namespace Radez::QV::Protocol {

struct GachasInitRequest {
  ENDPOINT(Get, "/gachas/init", Player, ResponseBase)
  FIELDS(GachasInitRequest)
};

struct GachasListRequest {
  ENDPOINT(Get, "/gachas/list", Player, ResponseBase)
  FIELDS(GachasListRequest)
};

struct GachaHeroAutoAwakeViewModelData {
  FIELDS(GachaHeroAutoAwakeViewModelData, (std::uint32_t, BeforeAwakeningLevel), (std::uint32_t, AfterAwakeningLevel))
};
struct GachaHeroAutoSellViewModelData {
  FIELDS(GachaHeroAutoSellViewModelData, (std::uint32_t, AwakeSellPoint))
};
// The two optional records tell what became of a drawn hero, so test each before reading it.
// RewardAmount is one byte and ends at 255.
struct GachaRewardViewModelData {
  FIELDS(GachaRewardViewModelData, (std::uint8_t, RewardType), (std::uint32_t, RewardId), (std::uint8_t, RewardAmount), (bool, FirstGained),
         (std::optional<GachaHeroAutoAwakeViewModelData>, HeroAutoAwake), (std::optional<GachaHeroAutoSellViewModelData>, HeroAutoSell))
};
struct GachaExtraGiftViewModelData {
  FIELDS(GachaExtraGiftViewModelData, (std::vector<GachaRewardViewModelData>, Gifts))
};
struct GachaExtraPointViewModelData {
  FIELDS(GachaExtraPointViewModelData, (std::uint32_t, GainedPoint), (std::uint32_t, Point),
         (std::vector<GachaRewardViewModelData>, Rewards))
};
struct GachaExtraAddRateViewModelData {
  FIELDS(GachaExtraAddRateViewModelData, (std::uint8_t, GainedProb), (std::uint8_t, Prob))
};
struct GachaExtraTutorialViewModelData {
  FIELDS(GachaExtraTutorialViewModelData, (std::string, Token))
};
// An extra that does not apply is absent rather than zero, so each needs a test before it is read.
struct GachasLotResponse : ResponseBase {
  struct PayloadData {
    FIELDS(PayloadData, (std::vector<GachaRewardViewModelData>, GachaRewards), (std::optional<GachaExtraGiftViewModelData>, ExtraGift),
           (std::optional<GachaExtraPointViewModelData>, ExtraPoint), (std::optional<GachaExtraAddRateViewModelData>, ExtraAddRate),
           (std::optional<GachaExtraTutorialViewModelData>, ExtraTutorial), (bool, SentPresentBox))
  };
  FIELDS(GachasLotResponse, (PayloadData, Payload))
};
struct GachasLotRequest {
  ENDPOINT(Post, "/gachas/lot", Player, GachasLotResponse)
  FIELDS(GachasLotRequest, (std::uint32_t, GachaPlanId), (std::uint8_t, Amount))
};

// The first draw of all, by a player without an account: the token brings him what he drew when he gets one.
struct GachasTutorialResponse : GachasLotResponse {
  // Lists no fields because it adds none: the payload is inherited from GachasLotResponse.
  FIELDS(GachasTutorialResponse)
  void Check() const {
    // The optional is tested first, since reading Token through an empty one would be undefined.
    // An empty token counts as a missing one, for without it the player could not claim his draw
    // later.
    if (!Payload.ExtraTutorial || Payload.ExtraTutorial->Token.empty()) throw Engine::FormatError("extra_tutorial", "there is no token");
  }
};
// Sends neither plan nor amount, so what is drawn is for the server to decide.
struct GachasTutorialRequest {
  ENDPOINT(Post, "/gachas/tutorial", Application, GachasTutorialResponse)
  FIELDS(GachasTutorialRequest)
};

}  // namespace Radez::QV::Protocol
