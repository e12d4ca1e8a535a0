/*
 * Declares the row types by name only, so that headers can mention each other's rows without
 * including each other. A pointer, a reference or a RowPtr in a method's declaration needs no more
 * than that. Code that reads a field, derives from a row or follows a RowPtr has to include the
 * header that defines the type.
 */
#pragma once
// Rows of many tables lead to each other: a header names them here, and its source includes them.
namespace Radez::QV::Models {

// The definition must also take exactly one type parameter, or the compiler rejects it as a
// conflicting declaration.
template <class R>
class RowPtr;
template <class R>
class RowList;

struct Carpenter;
struct Inventory;
struct Item;
struct ItemSource;
struct RankParam;
struct StaminaGainItem;
struct UserItem;
struct UserParam;
struct UserTownBuff;

struct Hero;
struct HeroAwakeningItem;
struct HeroEnhancementItem;
struct HeroEvolution;
struct HeroEvolutionItem;
struct HeroEvolutionSkill;
struct HeroLevelupExp;
struct HeroScenario;
struct HeroSkin;
struct HeroText;
struct HeroToAwakeningItem;
struct UserHero;
struct UserHeroScenario;
struct UserHeroSkin;

struct Equip;
struct EquipAwakeningItem;
struct EquipEnhancementItem;
struct EquipEvolution;
struct EquipEvolutionEquip;
struct EquipEvolutionItem;
struct EquipEvolutionSkill;
struct EquipExchange;
struct EquipLevelupExp;
struct EquipSellPrice;
struct EquipSkin;
struct UserEquip;
struct UserEquipSkin;

// ArenaPlayer::ChangeParty goes from a party to its leader's hero and weapon, and so includes the
// full definitions.
struct UserDefaultParty;
struct UserParty;
struct UserPartyHero;
struct UserPartyHeroEquip;

struct ActiveSkill;
struct AilmentResist;
// Attacks.h defines this as a struct; keep the keyword the same here, since some compilers warn
// about a mix with class.
struct Attack;
struct AttackMove;
struct AttackMoveCollider;
struct Enemy;
struct EnemySkill;
struct EnemySkillCollider;
struct FeverAttack;
struct FeverAttackMoveCollider;
struct FeverFlickAttack;
struct FlickAttack;
struct PartyElementBonus;
struct PartyElementBonusEffect;
struct PartySkill;
struct PartySkillEffect;
struct PassiveSkill;
struct PassiveSkillEffect;
struct Skill;
struct SkillCollider;
struct SkillText;
struct StatusAilment;
struct StatusAilmentEffect;

struct Area;
struct AreaLevel;
struct EventQuest;
struct EventQuestOpenTerm;
struct Location;
struct NoAreaEventQuestLevel;
struct Quest;
struct QuestEnemy;
struct QuestMission;
struct QuestReward;
struct QuestWinCondition;
struct Region;
struct ShrineCondition;
struct UserAreaLevel;
struct UserCurrentQuest;
struct UserLocation;
struct UserQuest;
struct WinCondition;
struct World;

struct GachaRewardPreviewEquip;
struct Shop;

}  // namespace Radez::QV::Models
