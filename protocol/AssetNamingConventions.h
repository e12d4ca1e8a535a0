#pragma once
// What bundles are called. The content packer names them, and the game asks for them, with these functions.
#include <cstdint>
#include <string>
#include <string_view>

namespace Radez::QV::AssetManagements {

struct AssetNamingConventions {
  static constexpr std::string_view ItemSpawnerAdjuster = "adjusterassets/itemspawner/itemspawneradjuster.asset";
  static constexpr std::string_view BattleAdjuster = "adjusterassets/battle/adjusters.quelm";
  static constexpr std::string_view TutorialBattleAdjuster = "adjusterassets/battle/tutorial/tutorialadjusters.quelm";
  static constexpr std::string_view EffectSpawner = "artassets/effects/quelms/effectspawner.quelm";
  static constexpr std::string_view CommonTalkScriptPackage = "storyassets/talkscripts/common.lua.asset";
  static constexpr std::int32_t BattleFinishSceneLocationID = 9001;

  // Heroes move as actors in battle, and as mannequins everywhere else.
  enum class AnimatorType : std::int32_t { Actor, Mannequin };

  // --- Animations ---
  static std::string SkillAnimation(std::uint32_t skillID, std::uint32_t boneType);
  static std::string UniqueAnimation(std::uint32_t heroId, std::uint32_t boneType, std::uint32_t skinCode);
  static std::string CharacterAnimationController(std::uint16_t motionCode, std::uint32_t boneType);
  static std::string CharacterAnimatorOverrideController(AnimatorType type, std::uint16_t motionCode, std::uint32_t boneType);
  static std::string NPCAnimatorController(std::uint32_t boneType);
  static std::string EnemyAnimationController(std::int32_t raceNo, std::int32_t enemyNo);
  static std::string EnemyAnimationController(std::int32_t raceNo, std::int32_t enemyNo, std::int32_t skinCode);
  static std::string GimmickAnimationController();
  static std::string FacialAnimatorController(std::uint32_t id, std::uint32_t boneType, std::uint32_t skinCode);
  static std::string LookAtAnimatorController(std::uint32_t id, std::uint32_t boneType, std::uint32_t skinCode);
  static std::string BattleFinishPhaseBCameraAnimatorController(std::uint32_t motionCode, std::uint32_t boneType);
  static std::string BattleFinishPhaseBCharacterAnimatorController(std::uint32_t motionCode, std::uint32_t boneType);
  static std::string BattleFinishPhaseBFacialPackage(std::uint16_t heroId, std::uint32_t boneType, std::uint32_t skinCode);
  static std::string ActiveSkillAnimationPackage(std::uint32_t id, std::uint32_t boneType);

  // --- Talk ---
  static std::string TalkAnimatorController(std::uint32_t storyId, std::string_view name);
  static std::string TalkCharacterAnimatorController(std::uint32_t id, std::uint32_t boneType, std::uint32_t skinCode);
  static std::string TalkEnemyAnimatorController(std::uint32_t storyId, std::uint32_t raceNo, std::uint32_t enemyNo,
                                                 std::uint32_t skinCode);
  static std::string TalkObjectAnimatorController(std::uint32_t storyId, std::uint32_t id);
  static std::string TalkScript(std::uint32_t storyID);
  static std::string TalkFlowLine(std::uint32_t storyID);
  static std::string TalkSound(std::int32_t storyId);

  // --- Effects of status modifiers, by the modifier's number ---
  static std::string BuffParameterModifierPackage(std::uint8_t statusModifierType);
  static std::string DebuffParameterModifierPackage(std::uint8_t statusModifierType);
  static std::string StatusAilmentEffectTemplate(std::uint8_t statusModifierType);

  // --- Models ---
  static std::string CharacterModel(std::uint32_t id, std::uint32_t boneType, std::uint32_t skinCode);
  static std::string EnemyModel(std::uint32_t raceID, std::uint32_t enemyID, std::uint32_t skinCode);
  static std::string WeaponModel(std::uint8_t weaponType, std::uint32_t skinCode, std::int32_t locatorType);  // 1: right hand, 2: left
  static std::string BuildingModel(std::uint32_t skinCode);
  static std::string DecorationModel(std::uint32_t skinCode);
  static std::string InfrastructureModel(std::uint32_t skinCode);
  static std::string RegionSkyModel(std::int32_t skyNo);
  static std::string RegionTerrainModel(std::int32_t terrainNo);
  static std::string ItemModel(std::uint32_t modelCode);
  static std::string ObjectModel(std::uint32_t id);
  static std::string AreaSettingData(std::int32_t areaID, std::int32_t type);

  // --- Scenes ---
  static std::string MapScene(std::int32_t themeID, std::int32_t locationID, std::int32_t situationID, std::int32_t timezone);
  static std::string MapCollisionScene(std::int32_t themeID, std::int32_t locationID, std::int32_t situationID, std::int32_t timezone);
  static std::string BattleFinishScene(std::int32_t themeID, std::int32_t situationID, std::int32_t timezone);
  static std::string TownScene(std::int32_t eventID, std::int32_t timezone);
  static std::string GachaLightScene(bool isHero, std::int32_t animID, std::int32_t lightID);
  static std::string WorldScene(std::int32_t lightNo);
  static bool IsTalkScene(std::int32_t themeID, std::int32_t locationID);

  // --- Gachas ---
  static std::string GachaAddonTopUI(std::int32_t uiPatternCode, std::int32_t uiCode);
  static std::string GachaAnimationPackage(bool isHero, std::int32_t animationPatternCode, std::int32_t animationCode);
  static std::string GachaAddonEffect(std::int32_t effectPatternCode, std::int32_t effectCode);

  // --- Sounds ---
  static std::string CharacterActionCueSheetPackage(std::uint32_t motionCode, std::uint32_t boneType);
  static std::string WeaponCueSheetPackage(std::uint8_t weaponType, std::uint32_t skinCode);
  static std::string ActiveSkillCueSheetPackage(std::uint32_t motionId);
  static std::string VoiceCueSheetPackage(std::uint32_t id, std::uint32_t boneType, std::uint32_t skinCode);
  static std::string EnemyBattleCueSheetFile(std::int32_t raceNo, std::int32_t enemyNo, std::int32_t skinCode);

  // --- Pictures ---
  static std::string HeroIconTexture(std::uint32_t id, std::uint32_t boneType, std::uint32_t skinCode, std::uint32_t facialType);
  static std::string EnemyIconTexture(std::uint32_t raceId, std::uint32_t enemyId, std::uint32_t skinCode);
  static std::string EquipIconTexture(std::int32_t type, std::uint32_t skinCode);
  static std::string ItemIconTexture(std::uint32_t iconCode);
  static std::string BuildingIconTexture(std::uint32_t skinCode);
  static std::string DecorationIconTexture(std::uint32_t skinCode);
  static std::string InfrastructureIconTexture(std::uint32_t skinCode);
  static std::string WalletIconTexture(std::uint32_t type);
  static std::string JewelIconTexture(std::uint32_t id);
  static std::string UserExpIconTexture(std::uint32_t id);
  static std::string QuestMapImageBannerTexture(std::uint16_t themeId);
  static std::string TradeShopBannerTexture(std::uint16_t id);
  static std::string TipsTexture(std::uint64_t id);
  static std::string PickupMissionTexture(std::uint64_t id);
  static std::string ActiveSkillButtonBackGround(std::int32_t backgroundId);
  static std::string ActiveSkillButtonFrame(std::int32_t frameId);
  static std::string ActiveSkillButtonIcon(std::int32_t iconId);
  static std::string ActiveSkillThumbnail(std::uint32_t skillMotionsId);
  static std::string PopupImage(std::uint32_t id);

  // --- Pictures of the web, which are no bundles: below the folder of what they announce ---
  static std::string EventQuestAsset(std::string_view digest, std::uint32_t id, std::string_view fileName);
  static std::string EventQuestTopicBanner();
  static std::string EventQuestListBanner();
  static std::string GachaTopicBanner();
  static std::string ShopBanner();
  static std::string MiniTutorialTexture(std::string_view typeName, std::int32_t index);
  static std::string LoginBonusBanner(std::string_view digest);
};

}  // namespace Radez::QV::AssetManagements
