/*
 * Reads the limits that hold for everyone and works out how far a rank has advanced.
 */
#include "game/data/account/GlobalLimits.h"

#include "game/foundation/Extensions.h"

namespace Radez::QV::Models {

REGISTER_TABLE(GlobalLimit)
REGISTER_TABLE(RankParam)

RowPtr<GlobalLimit> GlobalLimit::Get(Protocol::LimitKey key) {
  // A key without a row gives none, and the accessors that read its Value then throw
  // MissingRowException.
  return GlobalLimits::First<&GlobalLimit::KeyId>(static_cast<std::uint16_t>(key));
}

float RankParam::Progress(std::uint64_t exp) const {
  // The comparison comes first, so a NextRankExp of 0 is never divided by; 50 of 200 gives 0.25.
  return exp >= NextRankExp ? 1 : static_cast<float>(exp) / static_cast<float>(NextRankExp);
}

std::uint16_t RankParams::UserMaxRank() {
  return ExtensionMethods::MaxBy(All(), [](const RowPtr<RankParam>& row) { return row->Rank; })->Rank;
}

}  // namespace Radez::QV::Models
