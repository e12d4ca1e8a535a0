#pragma once
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

// What a Zadezede that carries items leaves. The server keeps this table to itself.
struct ZadezedeLoot {
  TABLE(ZadezedeLoots, "ml", Master)
  FIELDS(ZadezedeLoot, (std::uint16_t, Id), (std::uint8_t, ZadezedeId), (std::uint8_t, Lot),  // of each lot, one row is drawn
         (std::uint8_t, PresentType), (std::uint32_t, PresentId), (std::uint32_t, Amount), (std::uint16_t, BuffTarget),
         (std::uint16_t, BuffParameter))  // the town's buff that the amount is multiplied by, if any
};

}  // namespace Radez::QV::Protocol
