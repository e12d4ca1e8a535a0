/*
 * Describes for each kind of thing how its icon looks, without drawing anything. Each factory
 * picks the types of frame, background and mark, and fills in the numbers by which Icon later
 * finds the sprites. What a factory does not name keeps its default. The designated initialisers
 * have to follow the order in which the fields are declared.
 */
#include "game/ui/icons/IconInfo.h"

namespace Radez::QV::UI::Icons {

using Frame = IconTypes::FrameType;
using Background = IconTypes::BackgroundType;
using MarkBackground = IconTypes::MarkBackgroundType;
using MarkIcon = IconTypes::MarkIconType;
using Stars = IconTypes::RarityType;
using Shown = IconTypes::ValueType;

namespace {
// Common frame and background take a fixed first sprite, so these icons need neither element nor
// rarity.
IconInfo CommonIconInfo(std::string assetBundleName) {
  return {.AssetBundleName = std::move(assetBundleName), .FrameType = Frame::Common, .BackgroundType = Background::Common};
}
}  // namespace

// Just the picture: no frame, mark or value is asked for.
IconInfo IconInfo::SimpleIconInfo(Text assetBundleName) { return {.AssetBundleName = std::move(assetBundleName)}; }

// One call feeds several parts. Element 1, job 1 and rarity 4 of 6 give sprite 1 for the frame,
// the mark and its background, sprite 4 for the background, and stars for 4 of 6. Without
// maxRarity, Icon uses the rarity itself.
IconInfo IconInfo::OutgameHeroIconInfo(Text assetBundleName, std::uint8_t elementType, std::uint8_t jobType, int rarity,
                                       std::optional<int> maxRarity) {
  return {.AssetBundleName = std::move(assetBundleName),
          .FrameType = Frame::SquareElement,
          .BackgroundType = Background::SquareHeroRarity,
          .MarkBackgroundType = MarkBackground::Element,
          .MarkIconType = MarkIcon::Job,
          .RarityType = Stars::Sprite,
          .ElementType = elementType,
          .MarkType = jobType,
          .Rarity = rarity,
          .MaxRarity = maxRarity};
}

// The round form for battle. Rarity is needed for the background only; no stars and no value are
// asked for.
IconInfo IconInfo::IngameHeroIconInfo(Text assetBundleName, std::uint8_t elementType, std::uint8_t jobType, int rarity) {
  return {.AssetBundleName = std::move(assetBundleName),
          .FrameType = Frame::CircleElement,
          .BackgroundType = Background::CircleHeroRarity,
          .MarkBackgroundType = MarkBackground::Element,
          .MarkIconType = MarkIcon::Job,
          .ElementType = elementType,
          .MarkType = jobType,
          .Rarity = rarity};
}

// Rarity decides four parts here: frame, background, mark background and stars. The equipment type
// picks only the mark. The value is a finished text, and valueType says how Icon words it.
IconInfo IconInfo::EquipIconInfo(Text assetBundleName, std::uint8_t equipType, int rarity, std::optional<int> maxRarity, Shown valueType,
                                 Text value) {
  return {.AssetBundleName = std::move(assetBundleName),
          .FrameType = Frame::EquipRarity,
          .BackgroundType = Background::EquipRarity,
          .MarkBackgroundType = MarkBackground::EquipRarity,
          .MarkIconType = MarkIcon::Equip,
          .RarityType = Stars::Sprite,
          .ValueType = valueType,
          .Value = std::move(value),
          .MarkType = equipType,
          .Rarity = rarity,
          .MaxRarity = maxRarity};
}

// Frame and background follow the rarity as in the large form, but no mark, stars or value are
// asked for. The type is merely carried along.
IconInfo IconInfo::EquipMiniIconInfo(Text assetBundleName, std::uint8_t equipType, int rarity) {
  return {.AssetBundleName = std::move(assetBundleName),
          .FrameType = Frame::EquipRarity,
          .BackgroundType = Background::EquipRarity,
          .MarkType = equipType,
          .Rarity = rarity};
}

// A rarity of 3 takes sprite 3 for both frame and background, without stars. The value "12" with
// Amount is put into the localized text for quantities.
IconInfo IconInfo::ItemIconInfo(Text assetBundleName, Shown valueType, Text value, int rarity) {
  return {.AssetBundleName = std::move(assetBundleName),
          .FrameType = Frame::ItemRarity,
          .BackgroundType = Background::ItemRarity,
          .ValueType = valueType,
          .Value = std::move(value),
          .Rarity = rarity};
}

IconInfo IconInfo::TownPlacementIconInfo(Text assetBundleName) { return CommonIconInfo(std::move(assetBundleName)); }
IconInfo IconInfo::UserExpIconInfo(Text assetBundleName) { return CommonIconInfo(std::move(assetBundleName)); }
IconInfo IconInfo::WalletIconInfo(Text assetBundleName) { return CommonIconInfo(std::move(assetBundleName)); }

// The common look with a quantity added: 250 becomes the text "250", which Icon words as an
// amount.
IconInfo IconInfo::JewelIconInfo(Text assetBundleName, std::int64_t amount) {
  IconInfo info = CommonIconInfo(std::move(assetBundleName));
  info.ValueType = Shown::Amount;
  info.Value = std::to_string(amount);
  return info;
}

// The rank travels as MarkType, so rank 4 shows sprite 4 of the enemy marks. An enemy has no
// rarity, and its background uses a fixed sprite that needs none.
IconInfo IconInfo::EnemyIconInfo(Text assetBundleName, std::uint8_t elementType, std::uint8_t enemyRank) {
  return {.AssetBundleName = std::move(assetBundleName),
          .FrameType = Frame::SquareElement,
          .BackgroundType = Background::Enemy,
          .MarkBackgroundType = MarkBackground::Element,
          .MarkIconType = MarkIcon::Enemy,
          .ElementType = elementType,
          .MarkType = enemyRank};
}

// Carries no bundle name, so the picture stays off and the job mark tells what it is. Variation 1
// takes the first set of job icons; every other number takes the second.
IconInfo IconInfo::ActiveSkillActionIconInfo(std::uint8_t elementType, std::uint8_t jobType, int variationNo) {
  return {.FrameType = Frame::ActiveSkillElement,
          .BackgroundType = Background::ActiveSkillElement,
          .MarkIconType = variationNo == 1 ? MarkIcon::ActiveSkillJob1 : MarkIcon::ActiveSkillJob2,
          .ElementType = elementType,
          .MarkType = jobType};
}

// The buff type alone picks the sprite of frame, background and mark: type 3 means sprite 3 in
// each of the three packages.
IconInfo IconInfo::ActiveSkillBuffIconInfo(std::uint8_t buffType) {
  return {.FrameType = Frame::ActiveSkillBuff,
          .BackgroundType = Background::ActiveSkillBuff,
          .MarkIconType = MarkIcon::ActiveSkillBuff,
          .MarkType = buffType};
}

}  // namespace Radez::QV::UI::Icons
