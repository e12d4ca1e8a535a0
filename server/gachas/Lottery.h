#pragma once
// The luck of a draw, by the very tables that the lobby shows. It gives nothing and keeps nothing.
//
// Each reward takes two throws: a band of rarity by the bands' weights, then a reward in it. The first throw is bent, in this order, by
//   the plan        other weights for some rewards of one draw, counted from 1
//   the bonus       its band's weight times the player's rate, at the cost of the sacrifice band
//   the guarantee   the reward of that number, counted over all the player's draws of this gacha, is of its band
#include <random>

#include "protocol/records/Gachas.h"
#include "protocol/tables/Gachas.h"
#include "server/MasterData.h"

namespace Radez::QV::Server {

class Lottery {
public:
  // What the player's earlier draws of this gacha have left.
  struct Standing {
    std::int64_t Drawn = 0;  // rewards
    Protocol::UserGachaAddRate Rate{.AddRate = 1};
  };

  Lottery(const MasterData& masters, std::uint32_t gachaId, std::mt19937_64& luck);

  const Protocol::GachaWeightBonus* Bonus() const { return bonus; }  // or null
  // The standing moves on with each reward, so that ten at once are as good as ten draws. Raises a FormatError when the tables leave
  // nothing to draw.
  std::vector<Protocol::GachaReward> Draw(const Protocol::GachaPlan& plan, Standing& standing);

private:
  std::uint32_t DrawBand(const Protocol::GachaPlan& plan, int numberInDraw, const Standing& standing);
  void MoveRate(Protocol::UserGachaAddRate& rate, bool hasWon);
  template <class Row, class Test>
  std::vector<Row> Rows(Test test) const;
  template <class Row>
  Row Throw(const std::vector<Row>& rows);

  const MasterData& masters;
  const std::uint32_t gachaId;
  std::mt19937_64& luck;
  const Protocol::GachaWeightBonus* bonus;
};

}  // namespace Radez::QV::Server
