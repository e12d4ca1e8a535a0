#include "protocol/AssetNamingConventions.h"

#include "engine/data/Text.h"

namespace Radez::QV::AssetManagements {

using Engine::Format;
using Names = AssetNamingConventions;

namespace {

std::string Sound(std::string_view name) { return Format("soundassets/{0}", name); }
std::string Scene(std::string_view name) { return Format("artassets/scenes/{0}.scene", name); }
std::string_view GachaKind(bool isHero) { return isHero ? "hero" : "equip"; }

// The skins of the town are numbered by theme (four digits), piece (four) and colour (two).
std::string ConvertTownPlacementSkinCode(std::string_view format, std::uint32_t skinCode) {
  const std::string digits = Format("{0:D10}", skinCode);
  return Format(format, digits.substr(0, 4), digits.substr(4, 4), digits.substr(8));
}

}  // namespace

std::string Names::SkillAnimation(std::uint32_t skillID, std::uint32_t boneType) {
  return Format("artassets/animations/characters/skills/settings/an_skill_{0:D5}_{1:D3}.asset", skillID, boneType);
}
std::string Names::UniqueAnimation(std::uint32_t heroId, std::uint32_t boneType, std::uint32_t skinCode) {
  return Format("artassets/animations/characters/uniques/packageassets/unch_{0:D4}_{1:D3}_{2:D8}.asset", heroId, boneType, skinCode);
}
std::string Names::CharacterAnimationController(std::uint16_t motionCode, std::uint32_t boneType) {
  return Format("artassets/animations/characters/animationcontrollers/{0:D3}_{1:D3}.controller", motionCode, boneType);
}
std::string Names::CharacterAnimatorOverrideController(AnimatorType type, std::uint16_t motionCode, std::uint32_t boneType) {
  const std::string_view folder = type == AnimatorType::Actor ? "actor" : type == AnimatorType::Mannequin ? "mannequin" : "";
  return Format("artassets/animations/characters/animatoroverridecontrollers/{0}/{1:D4}{2:D3}.asset", folder, motionCode, boneType);
}
std::string Names::NPCAnimatorController(std::uint32_t boneType) {
  return CharacterAnimatorOverrideController(AnimatorType::Mannequin, 993, boneType);
}
std::string Names::EnemyAnimationController(std::int32_t raceNo, std::int32_t enemyNo) {
  return Format("artassets/animations/enemies/animatoroverridecontrollers/actor/{0:D3}{1:D2}.asset", raceNo, enemyNo);
}
std::string Names::EnemyAnimationController(std::int32_t raceNo, std::int32_t enemyNo, std::int32_t skinCode) {
  return Format("artassets/animations/enemies/animatoroverridecontrollers/actor/{0:D3}{1:D2}_{2:D4}.asset", raceNo, enemyNo, skinCode);
}
std::string Names::GimmickAnimationController() { return "artassets/animations/gimmicks/animationcontrollers/.controller"; }
std::string Names::FacialAnimatorController(std::uint32_t id, std::uint32_t boneType, std::uint32_t skinCode) {
  return Format("artassets/animations/characters/animatorcontrollers/facialcontrollers/facial_{0:D4}_{1:D3}_{2:D8}.controller", id,
                boneType, skinCode);
}
std::string Names::LookAtAnimatorController(std::uint32_t id, std::uint32_t boneType, std::uint32_t skinCode) {
  return Format("artassets/animations/characters/animatorcontrollers/facialcontrollers/lookat_{0:D4}_{1:D3}_{2:D8}.controller", id,
                boneType, skinCode);
}
std::string Names::BattleFinishPhaseBCameraAnimatorController(std::uint32_t motionCode, std::uint32_t boneType) {
  return Format("artassets/animations/characters/animatoroverridecontrollers/battlefinishphaseb/camera/{0:D4}{1:D3}.asset", motionCode,
                boneType);
}
std::string Names::BattleFinishPhaseBCharacterAnimatorController(std::uint32_t motionCode, std::uint32_t boneType) {
  return Format("artassets/animations/characters/animatoroverridecontrollers/battlefinishphaseb/character/{0:D4}{1:D3}.asset", motionCode,
                boneType);
}
std::string Names::BattleFinishPhaseBFacialPackage(std::uint16_t heroId, std::uint32_t boneType, std::uint32_t skinCode) {
  return Format("characterassets/battlefinishphaseb/facialpackages/{0:D4}_{1:D3}_{2:D8}.asset", heroId, boneType, skinCode);
}
std::string Names::ActiveSkillAnimationPackage(std::uint32_t id, std::uint32_t boneType) {
  return Format("artassets/animations/characters/skills/packages/{0:D5}_{1:D3}.asset", id, boneType);
}

std::string Names::TalkAnimatorController(std::uint32_t storyId, std::string_view name) {
  return Format("storyassets/animatorcontrollers/{0:D8}/{1}", storyId, name);
}
std::string Names::TalkCharacterAnimatorController(std::uint32_t id, std::uint32_t boneType, std::uint32_t skinCode) {
  return Format("artassets/animations/characters/animatorcontrollers/talk/ch_{0:D4}_{1:D3}_{2:D8}.controller", id, boneType, skinCode);
}
std::string Names::TalkEnemyAnimatorController(std::uint32_t storyId, std::uint32_t raceNo, std::uint32_t enemyNo, std::uint32_t skinCode) {
  return TalkAnimatorController(storyId, Format("en_{0:D3}{1:D2}_{2:D4}.controller", raceNo, enemyNo, skinCode));
}
std::string Names::TalkObjectAnimatorController(std::uint32_t storyId, std::uint32_t id) {
  return TalkAnimatorController(storyId, Format("ob_{0:D4}.controller", id));
}
std::string Names::TalkScript(std::uint32_t storyID) { return Format("storyassets/talkscripts/{0:D8}.lua.txt", storyID); }
std::string Names::TalkFlowLine(std::uint32_t storyID) { return Format("storyassets/flowlines/{0:D8}/fl_{0:D8}.quelm", storyID); }
std::string Names::TalkSound(std::int32_t storyId) { return Sound(Format("talk/{0:D8}.sheet.bytes", storyId)); }

std::string Names::BuffParameterModifierPackage(std::uint8_t statusModifierType) {
  return Format("artassets/effects/parametermodifiereffectpackages/buff/{0:D3}.asset", statusModifierType);
}
std::string Names::DebuffParameterModifierPackage(std::uint8_t statusModifierType) {
  return Format("artassets/effects/parametermodifiereffectpackages/debuff/{0:D3}.asset", statusModifierType);
}
std::string Names::StatusAilmentEffectTemplate(std::uint8_t statusModifierType) {
  return Format("artassets/effects/quelms/worldeffect/ef_statuseffect_{0:D3}_01.quelm", statusModifierType);
}

std::string Names::CharacterModel(std::uint32_t id, std::uint32_t boneType, std::uint32_t skinCode) {
  return Format("artassets/models/characters/quelms/ch_{0:D4}_{1:D3}_{2:D8}.quelm", id, boneType, skinCode);
}
std::string Names::EnemyModel(std::uint32_t raceID, std::uint32_t enemyID, std::uint32_t skinCode) {
  return Format("artassets/models/enemies/quelms/en_{0:D3}{1:D2}_{2:D4}.quelm", raceID, enemyID, skinCode);
}
std::string Names::WeaponModel(std::uint8_t weaponType, std::uint32_t skinCode, std::int32_t locatorType) {
  return Format("artassets/models/weapons/quelms/we_{0:D2}_{1:D5}_{2}.quelm", weaponType, skinCode, locatorType);
}
std::string Names::BuildingModel(std::uint32_t skinCode) {
  return ConvertTownPlacementSkinCode("artassets/models/home/buildings/quelms/homep_bld_{0}_{1}_{2}.quelm", skinCode);
}
std::string Names::DecorationModel(std::uint32_t skinCode) {
  return ConvertTownPlacementSkinCode("artassets/models/home/decorations/quelms/homep_deco_{0}_{1}_{2}.quelm", skinCode);
}
std::string Names::InfrastructureModel(std::uint32_t skinCode) {
  return ConvertTownPlacementSkinCode("artassets/models/home/infrastructures/quelms/homep_infra_{0}_{1}_{2}.quelm", skinCode);
}
std::string Names::RegionSkyModel(std::int32_t skyNo) {
  return Format("artassets/models/world/skies/quelms/worldp_sky_{0:D4}.quelm", skyNo);
}
std::string Names::RegionTerrainModel(std::int32_t terrainNo) {
  return Format("artassets/models/world/terrains/quelms/worldp_terrain_{0:D4}.quelm", terrainNo);
}
std::string Names::ItemModel(std::uint32_t modelCode) { return Format("artassets/models/items/quelms/it_{0:D8}.quelm", modelCode); }
std::string Names::ObjectModel(std::uint32_t id) { return Format("artassets/models/objects/quelms/ob_{0:D4}.quelm", id); }
std::string Names::AreaSettingData(std::int32_t areaID, std::int32_t type) {
  return Format("worldassets/areas/area_{0:D4}_{1:D4}.quelm", areaID, type);
}

std::string Names::MapScene(std::int32_t themeID, std::int32_t locationID, std::int32_t situationID, std::int32_t timezone) {
  return Scene(Format("maps/{0:D4}/scenes/map_{0:D4}_{1:D4}_{2:D2}_{3:D2}", themeID, locationID, situationID, timezone));
}
std::string Names::MapCollisionScene(std::int32_t themeID, std::int32_t locationID, std::int32_t situationID, std::int32_t timezone) {
  return Format("mapassets/scenes/map_{0:D4}_{1:D4}_{2:D2}_{3:D2}_col.scene", themeID, locationID, situationID, timezone);
}
std::string Names::BattleFinishScene(std::int32_t themeID, std::int32_t situationID, std::int32_t timezone) {
  return MapScene(themeID, BattleFinishSceneLocationID, situationID, timezone);
}
std::string Names::TownScene(std::int32_t eventID, std::int32_t timezone) {
  return Scene(Format("home/scenes/home_env_{0:D4}_{1:D2}", eventID, timezone));
}
std::string Names::GachaLightScene(bool isHero, std::int32_t animID, std::int32_t lightID) {
  return Scene(Format("gacha/{0}/{1:D3}/gacha_light_{2:D2}", GachaKind(isHero), animID, lightID));
}
std::string Names::WorldScene(std::int32_t lightNo) { return Scene(Format("world/world_light_{0:D4}", lightNo)); }
bool Names::IsTalkScene(std::int32_t themeID, std::int32_t locationID) { return (themeID >= 5000 && themeID <= 5999) || locationID > 9100; }

std::string Names::GachaAddonTopUI(std::int32_t uiPatternCode, std::int32_t uiCode) {
  return Format("gachaassets/ui/{0:D3}/{1:D4}.quelm", uiPatternCode, uiCode);
}
std::string Names::GachaAnimationPackage(bool isHero, std::int32_t animationPatternCode, std::int32_t animationCode) {
  return Format("gachaassets/animationpackage/{0}/{1:D3}/{2:D4}.asset", GachaKind(isHero), animationPatternCode, animationCode);
}
std::string Names::GachaAddonEffect(std::int32_t effectPatternCode, std::int32_t effectCode) {
  return Format("gachaassets/effect/{0:D3}/{1:D4}.quelm", effectPatternCode, effectCode);
}

std::string Names::CharacterActionCueSheetPackage(std::uint32_t motionCode, std::uint32_t boneType) {
  return Sound(Format("actions/packages/{0:D4}{1:D3}.asset", motionCode, boneType));
}
std::string Names::WeaponCueSheetPackage(std::uint8_t weaponType, std::uint32_t skinCode) {
  return Sound(Format("weapons/packages/we_{0:D2}_{1:D5}.asset", weaponType, skinCode));
}
std::string Names::ActiveSkillCueSheetPackage(std::uint32_t motionId) { return Sound(Format("skills/packages/{0:D5}.asset", motionId)); }
std::string Names::VoiceCueSheetPackage(std::uint32_t id, std::uint32_t boneType, std::uint32_t skinCode) {
  return Sound(Format("voices/packages/ch_{0:D4}_{1:D3}_{2:D8}.asset", id, boneType, skinCode));
}
std::string Names::EnemyBattleCueSheetFile(std::int32_t raceNo, std::int32_t enemyNo, std::int32_t skinCode) {
  return Sound(Format("enemies/en_{0:D3}{1:D2}_{2:D4}.sheet.bytes", raceNo, enemyNo, skinCode));
}

std::string Names::HeroIconTexture(std::uint32_t id, std::uint32_t boneType, std::uint32_t skinCode, std::uint32_t facialType) {
  return Format("artassets/textures/characters/icch_{0:D4}_{1:D3}_{2:D8}_{3:D2}.png", id, boneType, skinCode, facialType);
}
std::string Names::EnemyIconTexture(std::uint32_t raceId, std::uint32_t enemyId, std::uint32_t skinCode) {
  return Format("artassets/textures/enemies/icen_{0:D3}{1:D2}_{2:D4}.png", raceId, enemyId, skinCode);
}
std::string Names::EquipIconTexture(std::int32_t type, std::uint32_t skinCode) {
  return Format("artassets/textures/equips/iceq_{0:D2}_{1:D5}.png", type, skinCode);
}
std::string Names::ItemIconTexture(std::uint32_t iconCode) { return Format("artassets/textures/items/icit_{0:D8}.png", iconCode); }
std::string Names::BuildingIconTexture(std::uint32_t skinCode) {
  return ConvertTownPlacementSkinCode("artassets/textures/home/buildings/icbl_{0}_{1}_{2}.png", skinCode);
}
std::string Names::DecorationIconTexture(std::uint32_t skinCode) {
  return ConvertTownPlacementSkinCode("artassets/textures/home/decorations/icdc_{0}_{1}_{2}.png", skinCode);
}
std::string Names::InfrastructureIconTexture(std::uint32_t skinCode) {
  return ConvertTownPlacementSkinCode("artassets/textures/home/infrastructures/icif_{0}_{1}_{2}.png", skinCode);
}
std::string Names::WalletIconTexture(std::uint32_t type) { return Format("artassets/textures/wallets/icwl_{0:D4}.png", type); }
std::string Names::JewelIconTexture(std::uint32_t id) { return Format("artassets/textures/jewels/icjw_{0:D4}.png", id); }
std::string Names::UserExpIconTexture(std::uint32_t id) { return Format("artassets/textures/userexp/icue_{0:D4}.png", id); }
std::string Names::QuestMapImageBannerTexture(std::uint16_t themeId) { return Format("artassets/textures/maps/bnmp_{0:D4}.png", themeId); }
std::string Names::TradeShopBannerTexture(std::uint16_t id) { return Format("artassets/textures/trades/bntr_{0:D4}.png", id); }
std::string Names::TipsTexture(std::uint64_t id) { return Format("artassets/textures/tips/tips_{0:D5}.png", id); }
std::string Names::PickupMissionTexture(std::uint64_t id) { return Format("artassets/textures/missions/icmi_{0:D5}.png", id); }
std::string Names::ActiveSkillButtonBackGround(std::int32_t backgroundId) {
  return Format("artassets/textures/ui/skbg_{0:D5}.png", backgroundId);
}
std::string Names::ActiveSkillButtonFrame(std::int32_t frameId) { return Format("artassets/textures/ui/skfr_{0:D5}.png", frameId); }
std::string Names::ActiveSkillButtonIcon(std::int32_t iconId) { return Format("artassets/textures/ui/skic_{0:D5}.png", iconId); }
std::string Names::ActiveSkillThumbnail(std::uint32_t skillMotionsId) {
  return Format("artassets/textures/skillthumbnails/skth_{0:D5}.png", skillMotionsId);
}
std::string Names::PopupImage(std::uint32_t id) { return Format("artassets/textures/popupimage/popup_{0:D3}.png", id); }

std::string Names::EventQuestAsset(std::string_view digest, std::uint32_t id, std::string_view fileName) {
  return Format("/event_quests/{0}-{1}/{2}", digest, id, fileName);
}
std::string Names::EventQuestTopicBanner() { return "topic_banner.png"; }
std::string Names::EventQuestListBanner() { return "list_banner.png"; }
std::string Names::GachaTopicBanner() { return "topic_banner.png"; }
std::string Names::ShopBanner() { return "list_banner.png"; }
std::string Names::MiniTutorialTexture(std::string_view typeName, std::int32_t index) {
  return Format("/mini_tutorial/{0}/{1:D4}.png", typeName, index);
}
std::string Names::LoginBonusBanner(std::string_view digest) { return Format("/login_bonuses/{0}/topic_banner.png", digest); }

}  // namespace Radez::QV::AssetManagements
