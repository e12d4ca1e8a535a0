#pragma once
// Rewards as the player sees them. The server and the tables only say "7, 1, 5000"; every screen that shows a reward asks here:
//
//   if (const auto reward = PresentInfoGenerator::Generate(mission->PresentType, mission->PresentId, mission->Amount))
//     iconView->Icon().SetupBasicParts(reward->IconInfo);
#include "game/data/quests/Quests.h"
#include "game/ui/icons/IconInfo.h"
#include "protocol/api/Gachas.h"
#include "protocol/api/Quests.h"

namespace Radez::QV::Present {

struct PresentInfo {
  std::uint32_t Id = 0;  // in the table of its kind
  std::uint32_t Amount = 0;
  std::string Name;
  std::string Description;  // only items and buildings have one
  UI::Icons::IconInfo IconInfo;

  bool operator==(const PresentInfo&) const = default;
};
using PresentInfos = std::vector<PresentInfo>;

// Rewards of an unknown kind, or of a thing that no table knows, are left out. Lists come kind by kind, in the order in which the kinds
// first occur, and within a kind in the order of its table. Equal rewards are not added up.
struct PresentInfoGenerator {
  static std::optional<PresentInfo> Generate(std::uint8_t presentType, std::uint32_t presentId, std::uint32_t amount);

  static PresentInfos Generate(const std::vector<Protocol::RewardViewModelData>& rewards);
  static PresentInfos Generate(const Protocol::FirstQuestRewardViewModelData& reward) { return Generate(reward.Rewards); }
  static PresentInfos Generate(const Models::RowList<Models::QuestReward>& questRewards);
  static PresentInfos Generate(const std::vector<Protocol::GachaRewardViewModelData>& rewards);
  // The points that heroes became who were sold at once.
  static PresentInfos Generate(const Protocol::GachaHeroAutoSellViewModelData& sellData);
};

inline PresentInfos CreatePresentInfos(const Protocol::GachasLotResponse& draw) {
  return PresentInfoGenerator::Generate(draw.Payload.GachaRewards);
}

}  // namespace Radez::QV::Present
