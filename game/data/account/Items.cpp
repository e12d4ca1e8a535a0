/*
 * Links an item to the other tables: names its assets, sorts it by type, and finds the rows that
 * refer to it. A relation searches the other table's column for the item's Id at the time of the
 * call, so it follows a table that was replaced. ItemSource leads back to its item in the same
 * way.
 */
#include "game/data/account/Items.h"

#include "game/data/account/UserItems.h"
#include "game/data/account/UserParams.h"
#include "game/data/equipment/EquipGrowth.h"
#include "game/data/equipment/Equips.h"
#include "game/data/heroes/HeroGrowth.h"
#include "game/data/heroes/Heroes.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Item)
REGISTER_TABLE(ItemSource)
REGISTER_TABLE(Inventory)

using AssetManagements::AssetNamingConventions;

// Built from IconCode and not from Id, so items with the same code share a picture.
std::string Item::IconAssetBundleName() const { return AssetNamingConventions::ItemIconTexture(IconCode); }
std::string Item::ModelAssetBundleName() const { return AssetNamingConventions::ItemModel(ModelCode); }

bool Item::IsCommonItem() const { return IsMatchItemType(Items::ItemType::Consume) || IsMatchItemType(Items::ItemType::StaminaGain); }
// Takes the whole range of numbers from HeroEnhance to EquipAwake, both included; a type numbered
// between them counts as material without a change here.
bool Item::IsMaterialItem() const {
  return ItemType >= static_cast<std::uint8_t>(Items::ItemType::HeroEnhance) &&
         ItemType <= static_cast<std::uint8_t>(Items::ItemType::EquipAwake);
}

// Before :: the compiler looks for types and namespaces only, so the name in the body means the
// table and not this method.
RowList<HeroAwakeningItem> Item::HeroAwakeningItems() const { return HeroAwakeningItems::Every<&HeroAwakeningItem::ItemId>(Id); }
RowList<HeroToAwakeningItem> Item::HeroToAwakeningItems() const { return HeroToAwakeningItems::Every<&HeroToAwakeningItem::ItemId>(Id); }
RowList<HeroEvolutionItem> Item::HeroEvolutionItems() const { return HeroEvolutionItems::Every<&HeroEvolutionItem::ItemId>(Id); }
// Uses First and not Every, so a second row for the same item would go unseen.
RowPtr<HeroEnhancementItem> Item::HeroEnhancementItem() const { return HeroEnhancementItems::First<&HeroEnhancementItem::ItemId>(Id); }
RowList<EquipExchange> Item::EquipExchanges() const { return EquipExchanges::Every<&EquipExchange::ItemId>(Id); }
RowList<EquipAwakeningItem> Item::EquipAwakeningItems() const { return EquipAwakeningItems::Every<&EquipAwakeningItem::ItemId>(Id); }
RowList<EquipEvolutionItem> Item::EquipEvolutionItems() const { return EquipEvolutionItems::Every<&EquipEvolutionItem::ItemId>(Id); }
RowPtr<EquipEnhancementItem> Item::EquipEnhancementItem() const { return EquipEnhancementItems::First<&EquipEnhancementItem::ItemId>(Id); }
RowPtr<StaminaGainItem> Item::StaminaGainItem() const { return StaminaGainItems::First<&StaminaGainItem::ItemId>(Id); }
RowList<ItemSource> Item::ItemSources() const { return ItemSources::Every<&ItemSource::ItemId>(Id); }
RowList<UserItem> Item::UserItems() const { return UserItems::Every<&UserItem::ItemId>(Id); }

// None if ItemId is not in the table; using the result then throws an error that names that id.
RowPtr<Item> ItemSource::Item() const { return Items::First<&Item::Id>(ItemId); }
RowList<UserParam> Inventory::UserParams() const { return UserParams::Every<&UserParam::InventoryId>(Id); }

}  // namespace Radez::QV::Models
