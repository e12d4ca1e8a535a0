/*
 * Picks the player's stacks out of the table for the screens that spend or show them. Two filters
 * do the work: one finds the item behind a stack and tests it, the other compares the stack's item
 * id with the rows of an awakening recipe. Each list is built anew from the whole table when it is
 * called, so it shows the table as it stands then.
 */
#include "game/data/account/UserItems.h"

#include "game/data/account/Items.h"
#include "game/data/equipment/EquipGrowth.h"
#include "game/data/heroes/HeroGrowth.h"

namespace Radez::QV::Models {

REGISTER_TABLE(UserItem)

namespace {

template <class F>
RowList<UserItem> StacksWhoseItem(F test) {
  // An unknown item gives an empty pointer, so it is checked before the test may dereference it.
  return UserItems::All().Where([&](const UserItem& stack) {
    const RowPtr<Item> item = stack.Item();
    return item && test(*item);
  });
}
RowList<UserItem> StacksOf(Items::ItemType type) {
  return StacksWhoseItem([type](const Item& item) { return item.IsMatchItemType(type); });
}
// The stacks of those items that the rows name.
template <class R>
RowList<UserItem> StacksFor(const RowList<R>& materials) {
  // A stack is taken once, even if two rows name its item. With materials 5, 7 and 5, a stack of
  // item 7 passes and one of item 9 does not.
  return UserItems::All().Where([&](const UserItem& stack) {
    return static_cast<bool>(materials.First([&](const R& material) { return material.ItemId == stack.ItemId; }));
  });
}

}  // namespace

RowPtr<Item> UserItem::Item() const { return Items::First<&Item::Id>(ItemId); }

RowList<UserItem> UserItems::HeroEnhanceItems() { return StacksOf(Items::ItemType::HeroEnhance); }
RowList<UserItem> UserItems::HeroEvolveItems() { return StacksOf(Items::ItemType::HeroEvolve); }
RowList<UserItem> UserItems::EquipEnhanceItems() { return StacksOf(Items::ItemType::EquipEnhance); }
RowList<UserItem> UserItems::CommonItems() { return StacksWhoseItem(std::mem_fn(&Item::IsCommonItem)); }
RowList<UserItem> UserItems::MaterialItems() { return StacksWhoseItem(std::mem_fn(&Item::IsMaterialItem)); }
RowList<UserItem> UserItems::HeroAwakenItems(const Hero& hero) { return StacksFor(HeroAwakeningItems::OfHero(hero)); }
RowList<UserItem> UserItems::EquipAwakenItems(const Equip& equip) { return StacksFor(EquipAwakeningItems::OfEquip(equip)); }

}  // namespace Radez::QV::Models
