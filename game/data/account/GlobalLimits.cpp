#include "game/data/account/GlobalLimits.h"

#include "game/foundation/Extensions.h"

namespace Radez::QV::Models {

REGISTER_TABLE(GlobalLimit)
REGISTER_TABLE(RankParam)

RowPtr<GlobalLimit> GlobalLimit::Get(Protocol::LimitKey key) {
  return GlobalLimits::First<&GlobalLimit::KeyId>(static_cast<std::uint16_t>(key));
}

std::uint16_t RankParams::UserMaxRank() {
  return ExtensionMethods::MaxBy(All(), [](const RowPtr<RankParam>& row) { return row->Rank; })->Rank;
}

}  // namespace Radez::QV::Models
