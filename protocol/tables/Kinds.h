#pragma once
// What the columns of heroes, hits, things and quests are numbered by. Most of the game needs no more of their tables than this.
#include <cstdint>

namespace Radez::QV::Protocol {

enum class JobType : std::uint8_t { Saber = 1, Mage, Gunner, Fighter, Warrior, Archer, DoubleSaber, Lancer, HeavyGunner, Npc = 99 };
enum class ElementType : std::uint8_t { ElementRed = 1, ElementBlue, ElementGreen, ElementYellow, ElementPurple, ElementNone };
enum class Sex : std::uint8_t { NoGender = 1, Male, Female };
enum class CharacterSize : std::uint8_t { S = 1, M, L };
enum class ParameterType : std::uint8_t { Attack = 1, Defense, Balance, Technique, Heavy };
// The step of a hero's growth that opens a scenario.
enum class ScenarioPhase : std::uint16_t {
  GotHero = 1,
  Evo0LvMax,  // the last level of the first stage
  Evo1,
  Evo1LvMax,
  Evo2,
};
// The element of a hero that a material suits.
enum class MaterialElement : std::uint8_t { ElementRed = 1, ElementBlue, ElementGreen, ElementYellow, ElementPurple, ElementAll };
enum class HeroScenarioStatus : std::uint8_t { Opened = 1, Cleared };

// The five stats that grow, numbered as lists sort by them.
enum class Stat : std::uint8_t { Attack, Defense, Blast, Smash, HP };
enum class EnhanceType : std::uint8_t { EnhanceGrowEarly = 1, EnhanceGrowCommon, EnhanceGrowLate };
enum class AwakeningType : std::uint8_t { AwakeningGrowEarly = 1, AwakeningGrowCommon, AwakeningGrowLate };
// How a stage has a skill.
enum class AppearType : std::uint8_t {
  Open = 1,  // it is new there
  Keep,      // as in the stage before
  Enhance,   // in a stronger form than before
};
enum class SkinType : std::uint8_t { Default = 1, Extra };

enum class SkillType : std::uint8_t { Leader = 1, Active, Passive, Party };

// Whom a hit can touch, as the attacker sees it.
enum class HitTarget : std::uint8_t { None, Opponents, Friends, Myself };
enum class HitType : std::uint8_t { None, Attack, ModifyStatus, Heal, Pull };
enum class KnockbackType : std::uint8_t { None, PositionBased, RotationBased, Explosion };

enum class EnemyRank : std::uint8_t { MinionBroken = 1, Minion, Key, Boss };
// Whether quests list the enemy before they begin.
enum class InfoType : std::uint8_t { Display = 1, Hide };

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
enum class ItemSourceType : std::uint8_t { Quest = 1 };
// Free ones, and those bought in each store.
enum class JewelType : std::uint8_t { Free = 1, Ios, Android };
enum class WalletType : std::uint8_t { Gold = 1, Mana, FriendPoint, AwakeSellPoint };

enum class QuestType : std::uint8_t { Story = 1, Battle, Pve };
// Who helps: one of the player's friends, somebody that the quest brings, or nobody.
enum class HelperType : std::uint8_t { FriendHelper = 1, QuestHelper, NoHelper };
enum class RewardReason : std::uint8_t {
  QuestRoundClear = 1,
  QuestFirstClear,
  StageFirstClear,
  AreaFirstClear,
  QuestMission1Clear,
  QuestMission2Clear,
  QuestMission3Clear,
  QuestAllMissionsClear,
  Mvp,
  RoomMasterBonus,
  Headcount2Bonus,
  Headcount3Bonus,
  Headcount4Bonus,
  TutorialClear,
};
// What a quest's mission asks for.
enum class MissionKind : std::uint16_t {
  KnockoutHeroCountUnder = 1,
  ContinueCountUnder,
  ElementHeadcountOver,
  PartyHeadcountUnder,
  JobHeadcountOver,
  ActiveSkillCountOver,
  MemberChangeCountOver,
  SmashKnockoutCountOver,
  ClearTimeUnder,
  GetAllTreasures,
};
enum class DropType : std::uint8_t { HasDrop = 1, NoDrop };
// The list that shows an event.
enum class EventCategory : std::uint8_t {
  CategoryDayOfWeek = 1,
  CategoryPermanent,
  CategoryEvent,
  CategoryAdvent,
  CategoryInfinity,
  CategoryPve = 51,  // played together
};
enum class EventType : std::uint8_t {
  TypeAreaEvent = 1,  // its quests lie on the map
  TypeListEvent,
  TypeOpenTerm,
  TypeInfinity,
  TypePveList = 51,
  TypePveOpenTerm,
};
enum class DayOfWeek : std::uint8_t { Monday = 1, Tuesday, Wednesday, Thursday, Friday, Saturday, Sunday };
enum class QuestStatus : std::uint8_t { Newed = 1, Opened, Cleared, Completed };

}  // namespace Radez::QV::Protocol
