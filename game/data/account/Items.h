#pragma once
// Things, where they are found, and how many pieces of equipment the player's bag holds.
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/tables/Items.h"

namespace Radez::QV::Models {

struct Item : Protocol::Item {
  std::string IconAssetBundleName() const;
  std::string ModelAssetBundleName() const;

  bool IsMatchItemType(Protocol::ItemType type) const { return IsMember(ItemType, type); }
  // The bag shows the one kind in one list and the other in a second; things for events are in none.
  bool IsCommonItem() const;
  bool IsMaterialItem() const;

  // What the item is good for.
  RowList<HeroAwakeningItem> HeroAwakeningItems() const;
  RowList<HeroToAwakeningItem> HeroToAwakeningItems() const;
  RowList<HeroEvolutionItem> HeroEvolutionItems() const;
  RowPtr<Models::HeroEnhancementItem> HeroEnhancementItem() const;
  RowList<EquipExchange> EquipExchanges() const;
  RowList<EquipAwakeningItem> EquipAwakeningItems() const;
  RowList<EquipEvolutionItem> EquipEvolutionItems() const;
  RowPtr<Models::EquipEnhancementItem> EquipEnhancementItem() const;
  RowPtr<Models::StaminaGainItem> StaminaGainItem() const;

  RowList<ItemSource> ItemSources() const;
  RowList<UserItem> UserItems() const;
};
struct Items : Table<Item> {
  using Item = Models::Item;
  using ItemType = Protocol::ItemType;
};

struct ItemSource : Protocol::ItemSource {
  bool IsMatchSourceType(Protocol::ItemSourceType type) const { return IsMember(SourceType, type); }
  RowPtr<Models::Item> Item() const;
};
struct ItemSources : Table<ItemSource> {
  using ItemSource = Models::ItemSource;
  using SourceType = Protocol::ItemSourceType;
};

// A step of the bag's size. The next one has the next id and costs its own price.
struct Inventory : Protocol::Inventory {
  RowList<UserParam> UserParams() const;
};
struct Inventories : Table<Inventory> {
  using Inventory = Models::Inventory;
};

}  // namespace Radez::QV::Models
