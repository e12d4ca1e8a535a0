#pragma once
// The player's stacks of things.
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/records/Items.h"

namespace Radez::QV::Models {

// A stack of the player's.
struct UserItem : Protocol::UserItem {
  RowPtr<Models::Item> Item() const;
};
struct UserItems : Table<UserItem> {
  using UserItem = Models::UserItem;

  // Stacks may be empty. One whose item is unknown is in none of these lists.
  static RowList<UserItem> HeroEnhanceItems();
  static RowList<UserItem> HeroEvolveItems();
  static RowList<UserItem> EquipEnhanceItems();
  static RowList<UserItem> CommonItems();
  static RowList<UserItem> MaterialItems();
  // What awakens just these.
  static RowList<UserItem> HeroAwakenItems(const Hero& hero);
  static RowList<UserItem> EquipAwakenItems(const Equip& equip);
};

}  // namespace Radez::QV::Models
