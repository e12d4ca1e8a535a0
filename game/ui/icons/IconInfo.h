#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "engine/core/Fields.h"

namespace Radez::QV::UI::Icons {

// What an icon may show around its picture. `None` hides the part. Icon speaks of them as its own: Icon::FrameType.
struct IconTypes {
  // Square ones belong to the menus, round ones to the battle.
  enum class FrameType : std::uint8_t {
    None,
    Common,
    SquareElement,
    CircleElement,
    EquipRarity,
    ItemRarity,
    ActiveSkillElement,
    ActiveSkillBuff,
  };
  enum class BackgroundType : std::uint8_t {
    None,
    Common,
    SquareHeroRarity,
    CircleHeroRarity,
    EquipRarity,
    ItemRarity,
    Enemy,
    ActiveSkillElement,
    ActiveSkillBuff,
  };
  enum class MarkBackgroundType : std::uint8_t { None, Element, EquipRarity };
  enum class MarkIconType : std::uint8_t { None, Job, Enemy, Equip, ActiveSkillJob1, ActiveSkillJob2, ActiveSkillBuff };
  enum class RarityType : std::uint8_t { None, Sprite };
  enum class ValueType : std::uint8_t {
    None,
    Direct,  // as it is
    Amount,  // "x12"
    Level,   // "Lv.12"
  };
};

// What an icon shows: one of these for each hero, weapon, item or reward. They are made by the functions below, one for each kind of
// thing; a screen may then put its own value below the picture:
//
//   IconInfo info = IconInfo::OutgameHeroIconInfo(evolution.IconAssetBundleName(), element, job, rarity, maxRarity);
//   info.ValueType = Icon::ValueType::Level;
//   info.Value = std::to_string(hero->Level);
struct IconInfo {
  std::string AssetBundleName;  // of the picture; empty: there is none
  IconTypes::FrameType FrameType{};
  IconTypes::BackgroundType BackgroundType{};
  IconTypes::MarkBackgroundType MarkBackgroundType{};  // of the small mark in the corner
  IconTypes::MarkIconType MarkIconType{};
  IconTypes::RarityType RarityType{};
  IconTypes::ValueType ValueType{};
  std::string Value;
  // They pick the very frame, background, mark and stars. Without its number a part is hidden, which is not the same as number 0.
  std::optional<std::uint8_t> ElementType;
  std::optional<std::uint8_t> MarkType;  // job, kind of equipment, rank of an enemy or kind of buff
  std::optional<int> Rarity;
  std::optional<int> MaxRarity;  // missing stars up to it are shown dark

  bool operator==(const IconInfo&) const = default;

  // --- Kinds of things ---
  using Text = std::string;
  static IconInfo SimpleIconInfo(Text assetBundleName);
  static IconInfo OutgameHeroIconInfo(Text assetBundleName, std::uint8_t elementType, std::uint8_t jobType, int rarity,
                                      std::optional<int> maxRarity = {});
  static IconInfo IngameHeroIconInfo(Text assetBundleName, std::uint8_t elementType, std::uint8_t jobType, int rarity);
  static IconInfo EquipIconInfo(Text assetBundleName, std::uint8_t equipType, int rarity, std::optional<int> maxRarity,
                                IconTypes::ValueType valueType = {}, Text value = {});
  static IconInfo EquipMiniIconInfo(Text assetBundleName, std::uint8_t equipType, int rarity);
  static IconInfo ItemIconInfo(Text assetBundleName, IconTypes::ValueType valueType, Text value, int rarity);
  static IconInfo TownPlacementIconInfo(Text assetBundleName);
  static IconInfo JewelIconInfo(Text assetBundleName, std::int64_t amount);
  static IconInfo UserExpIconInfo(Text assetBundleName);
  static IconInfo WalletIconInfo(Text assetBundleName);
  static IconInfo EnemyIconInfo(Text assetBundleName, std::uint8_t elementType, std::uint8_t enemyRank);
  // These two have no picture: frame, background and mark are all of it.
  static IconInfo ActiveSkillActionIconInfo(std::uint8_t elementType, std::uint8_t jobType, int variationNo);
  static IconInfo ActiveSkillBuffIconInfo(std::uint8_t buffType);
};

}  // namespace Radez::QV::UI::Icons
