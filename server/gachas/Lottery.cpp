#include "server/gachas/Lottery.h"

namespace Radez::QV::Server {

using namespace Protocol;

Lottery::Lottery(const MasterData& masters, std::uint32_t gachaId, std::mt19937_64& luck)
    : masters(masters),
      gachaId(gachaId),
      luck(luck),
      bonus(FindRow(masters.Rows<GachaWeightBonus>(), &GachaWeightBonus::GachaId, gachaId)) {}

template <class Row, class Test>
std::vector<Row> Lottery::Rows(Test test) const {
  std::vector<Row> rows;
  std::ranges::copy_if(masters.Rows<Row>(), std::back_inserter(rows), test);
  return rows;
}

template <class Row>
Row Lottery::Throw(const std::vector<Row>& rows) {
  std::uint64_t total = 0;
  for (const Row& row : rows) total += row.Weight;
  if (total == 0) throw Engine::FormatError(std::string(Row::TableName), "nothing can be drawn in the gacha " + std::to_string(gachaId));
  std::uint64_t place = std::uniform_int_distribution<std::uint64_t>(0, total - 1)(luck);
  auto row = rows.begin();
  for (; place >= row->Weight; ++row) place -= row->Weight;
  return *row;
}

std::vector<GachaReward> Lottery::Draw(const GachaPlan& plan, Standing& standing) {
  std::vector<GachaReward> rewards;
  for (int number = 1; number <= plan.LotAmount; ++number) {
    ++standing.Drawn;
    const std::uint32_t band = DrawBand(plan, number, standing);
    if (bonus) MoveRate(standing.Rate, band == bonus->GachaRewardRarityId);
    const auto inBand = Rows<GachaRewardWeight>([&](const auto& row) { return row.GachaRewardRarityId == band; });
    rewards.push_back(masters.Get<GachaReward>(Throw(inBand).GachaRewardId));
  }
  return rewards;
}

std::uint32_t Lottery::DrawBand(const GachaPlan& plan, int numberInDraw, const Standing& standing) {
  const auto guarantees = Rows<GachaFixWeight>([&](const auto& row) { return row.GachaId == gachaId && row.Count == standing.Drawn; });
  if (!guarantees.empty()) return Throw(guarantees).GachaRewardRarityId;

  auto bands = Rows<GachaRewardRarity>([&](const auto& row) { return row.GachaId == gachaId; });
  const auto bandOf = [&](std::uint32_t id) { return FindRow(bands, &GachaRewardRarity::Id, id); };
  for (const GachaModifyWeight& change : masters.Rows<GachaModifyWeight>())
    if (change.GachaPlanId == plan.Id && change.FromCount <= numberInDraw && numberInDraw <= change.ToCount)
      if (GachaRewardRarity* band = bandOf(change.GachaRewardRarityId)) band->Weight = change.Weight;

  if (GachaRewardRarity* raised = bonus ? bandOf(bonus->GachaRewardRarityId) : nullptr) {
    const auto gain = static_cast<std::uint32_t>(std::lround(raised->Weight * std::max(standing.Rate.AddRate - 1.0, 0.0)));
    raised->Weight += gain;
    if (GachaRewardRarity* sacrifice = bandOf(bonus->SacrificeGachaRewardRarityId)) sacrifice->Weight -= std::min(gain, sacrifice->Weight);
  }
  return Throw(bands).Id;
}

void Lottery::MoveRate(UserGachaAddRate& rate, bool hasWon) {
  if (rate.AddRate >= bonus->MaxAddRate) ++rate.CountFromMax;
  const bool isSpent = rate.CountFromMax > 0 && rate.CountFromMax >= bonus->CountToReset;
  if (bonus->ResetType == NumberOf(WeightBonusResetType::ResetWin) ? hasWon : isSpent) {
    rate.AddRate = 1;
    rate.CountFromMax = 0;
    ++rate.ResetCount;
  } else if (!hasWon || bonus->UpType == NumberOf(WeightBonusUpType::UpAny)) {
    const auto steps = Rows<GachaWeightBonusWeight>([&](const auto& row) { return row.GachaWeightBonusId == bonus->Id; });
    rate.AddRate = std::min(rate.AddRate * Throw(steps).AddRate, bonus->MaxAddRate);
  }
}

}  // namespace Radez::QV::Server
