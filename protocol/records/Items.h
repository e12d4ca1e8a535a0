/*
 * Stores the amounts that the player holds: items by ItemId, jewels and wallets by a type number.
 */
#pragma once
// The player's stacks and purses.
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

// Amount has 64 bits here but 32 in UserJewel and UserWallet; mind the range when one is turned
// into another.
struct UserItem {
  TABLE(UserItems, "ui", Player)
  FIELDS(UserItem, (std::uint64_t, Id), (std::uint32_t, ItemId), (std::uint64_t, Amount))
};

struct UserJewel {
  TABLE(UserJewels, "uj", Player)
  FIELDS(UserJewel, (std::uint64_t, Id), (std::uint8_t, JewelType), (std::uint32_t, Amount))
};

struct UserWallet {
  TABLE(UserWallets, "uw", Player)
  FIELDS(UserWallet, (std::uint64_t, Id), (std::uint8_t, WalletType), (std::uint32_t, Amount))
};

}  // namespace Radez::QV::Protocol
