/*
 * Checks the paths that are made from the numbers of characters, enemies, maps, sounds and other
 * assets, and the test that tells talk scenes from others. Each path is compared in full, since a
 * different width or folder would name another file.
 */
#include "protocol/AssetNamingConventions.h"

#include <gtest/gtest.h>

namespace Radez::QV::AssetManagements {
namespace {

TEST(AssetNamingConventionsTest, NamesBundlesAsTheContentBuildDoes) {
  using Names = AssetNamingConventions;
  // Numbers are padded to fixed widths and sometimes joined or split. Enemy 5 with 2 gives 005 and
  // 02, written 00502; building 1002003 is cut into 0001, 0020 and 03. The login banner alone
  // begins with a slash.
  const std::pair<std::string, std::string_view> cases[] = {
      {Names::CharacterModel(12, 1, 3), "artassets/models/characters/quelms/ch_0012_001_00000003.quelm"},
      {Names::EnemyModel(5, 2, 1), "artassets/models/enemies/quelms/en_00502_0001.quelm"},
      {Names::WeaponModel(3, 11, 1), "artassets/models/weapons/quelms/we_03_00011_1.quelm"},
      {Names::BuildingModel(1002003), "artassets/models/home/buildings/quelms/homep_bld_0001_0020_03.quelm"},
      {Names::MapScene(3, 120, 1, 2), "artassets/scenes/maps/0003/scenes/map_0003_0120_01_02.scene"},
      {Names::BattleFinishScene(3, 1, 2), "artassets/scenes/maps/0003/scenes/map_0003_9001_01_02.scene"},
      {Names::NPCAnimatorController(7), "artassets/animations/characters/animatoroverridecontrollers/mannequin/0993007.asset"},
      {Names::TalkEnemyAnimatorController(9, 5, 2, 1), "storyassets/animatorcontrollers/00000009/en_00502_0001.controller"},
      {Names::TalkFlowLine(42), "storyassets/flowlines/00000042/fl_00000042.quelm"},
      {Names::TalkSound(42), "soundassets/talk/00000042.sheet.bytes"},
      {Names::GachaLightScene(false, 5, 2), "artassets/scenes/gacha/equip/005/gacha_light_02.scene"},
      {Names::VoiceCueSheetPackage(12, 1, 3), "soundassets/voices/packages/ch_0012_001_00000003.asset"},
      {Names::ItemIconTexture(123456789), "artassets/textures/items/icit_123456789.png"},
      {Names::LoginBonusBanner("abc"), "/login_bonuses/abc/topic_banner.png"},
  };
  for (const auto& [name, expected] : cases) EXPECT_EQ(name, expected);
  // Either number is enough to make a talk scene: 5000 does so with 0, and 9101 does so with 1.
  // Their neighbours 6000 and 9100 do not.
  EXPECT_TRUE(Names::IsTalkScene(5000, 0));
  EXPECT_TRUE(Names::IsTalkScene(1, 9101));
  EXPECT_FALSE(Names::IsTalkScene(6000, 9100));
}

}  // namespace
}  // namespace Radez::QV::AssetManagements
