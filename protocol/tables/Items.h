#pragma once
// Things, and the player's stacks and purses.
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

// What can be given, and the table that its id stands in: heroes and equipment by their stage.
enum class PresentType : std::uint8_t { Item = 1, Hero, Equip, Building, Jewel, UserExp, Wallet };

enum class ItemType : std::uint8_t {
  Consume = 1,
  HeroEnhance,
  HeroEvolve,
  HeroAwake,
  EquipEnhance,
  EquipAwake,
  StaminaGain,
  EventExchange,
};

struct Item {
  TABLE(Items, "i", Master)
  FIELDS(Item, (std::uint32_t, Id), (std::string, Name), (std::uint8_t, ItemType), (std::uint32_t, ModelCode), (std::uint32_t, IconCode),
         (std::uint8_t, Rarity), (std::string, Description))
};

enum class ItemSourceType : std::uint8_t { Quest = 1 };

struct ItemSource {
  TABLE(ItemSources, "is", Master)
  FIELDS(ItemSource, (std::uint32_t, Id), (std::uint32_t, ItemId), (std::uint8_t, SourceType), (std::uint32_t, SourceId))
};

struct Inventory {
  TABLE(Inventories, "iv", Master)
  FIELDS(Inventory, (std::uint16_t, Id), (std::uint16_t, Amount), (std::uint16_t, Jewel))
};

// Free ones, and those bought in each store.
enum class JewelType : std::uint8_t { Free = 1, Ios, Android };

enum class WalletType : std::uint8_t { Gold = 1, Mana, FriendPoint, AwakeSellPoint };

}  // namespace Radez::QV::Protocol
