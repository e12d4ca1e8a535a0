#pragma once
// Rows of many tables lead to each other: a header names them here, and its source includes them.
namespace Radez::QV::Models {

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

struct UserDefaultParty;
struct UserParty;
struct UserPartyHero;
struct UserPartyHeroEquip;

struct Attack;
struct AttackMove;
struct FlickAttack;
struct GachaRewardPreviewEquip;
struct Quest;
struct Skill;

}  // namespace Radez::QV::Models
