/*
 * Gives the protocol's shop row a type and table in Models.
 */
#pragma once
#include "game/data/Table.h"
#include "protocol/tables/Shops.h"

namespace Radez::QV::Models {

struct Shop : Protocol::Shop {};
struct Shops : Table<Shop> {
  using Shop = Models::Shop;
};

}  // namespace Radez::QV::Models
