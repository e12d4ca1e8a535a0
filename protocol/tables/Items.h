/*
 * Describes items by id, and links them to where they are found through the ItemId of a source
 * row.
 */
#pragma once
// Things, and the player's stacks and purses.
#include "protocol/tables/Kinds.h"
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

struct Item {
  TABLE(Items, "i", Master)
  FIELDS(Item, (std::uint32_t, Id), (std::string, Name), (std::uint8_t, ItemType), (std::uint32_t, ModelCode), (std::uint32_t, IconCode),
         (std::uint8_t, Rarity), (std::string, Description))
};

// SourceType is read together with SourceId, since it tells what kind of thing the id belongs to;
// ItemSourceType numbers quests as 1.
struct ItemSource {
  TABLE(ItemSources, "is", Master)
  FIELDS(ItemSource, (std::uint32_t, Id), (std::uint32_t, ItemId), (std::uint8_t, SourceType), (std::uint32_t, SourceId))
};

struct Inventory {
  TABLE(Inventories, "iv", Master)
  FIELDS(Inventory, (std::uint16_t, Id), (std::uint16_t, Amount), (std::uint16_t, Jewel))
};

}  // namespace Radez::QV::Protocol
