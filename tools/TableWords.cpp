/*
 * Lets a table's cell carry the word of an enumeration and puts the number in its place. The words
 * are kept by column name, so a column takes part only if it is named exactly like its
 * enumeration. Numbered finds the words of the column, leaves alone whatever is not a word, and
 * has Choose look up the rest. The numbers come from the protocol's enumerations themselves, so
 * they follow when those change.
 */
#include "tools/TableWords.h"

#include "protocol/tables/Enemies.h"
#include "protocol/tables/Equips.h"
#include "protocol/tables/Gachas.h"
#include "protocol/tables/Heroes.h"
#include "protocol/tables/Items.h"
#include "protocol/tables/Missions.h"
#include "protocol/tables/Quests.h"
#include "protocol/tables/Skills.h"
#include "protocol/tables/Town.h"
#include "protocol/tables/Worlds.h"
#include "tools/art/Descriptions.h"

namespace Radez::QV::Tools {
namespace {

using Words = std::map<std::string, std::int64_t, std::less<>>;

// Makes one entry of the map: the enumeration's name, then a pair of word and number for each name
// listed. WORDS(Sex, Male) begins with "Sex" and holds "Male" with the value of
// Protocol::Sex::Male. A misspelt name does not compile, but an enumerator left out of the list is
// simply unknown to the tables.
#define WORDS(Type, ...)                                         \
  {                                                              \
    #Type, { HOUSE_FOR_EACH(WORD, Protocol::Type, __VA_ARGS__) } \
  }
#define WORD(Type, name) {#name, static_cast<std::int64_t>(Type::name)},

// By the column, which is named like its enumeration.
const std::map<std::string_view, Words>& AllWords() {
  // Built at the first call and shared from then on. Words are looked up within their column
  // because they repeat: Normal stands in LocationType, GachaPlanType and GachaType, each time
  // with the number of that enumeration.
  static const std::map<std::string_view, Words> words{
      WORDS(JobType, Saber, Mage, Gunner, Fighter, Warrior, Archer, DoubleSaber, Lancer, HeavyGunner, Npc),
      WORDS(ElementType, ElementRed, ElementBlue, ElementGreen, ElementYellow, ElementPurple, ElementNone),
      WORDS(Sex, NoGender, Male, Female),
      WORDS(CharacterSize, S, M, L),
      WORDS(ParameterType, Attack, Defense, Balance, Technique, Heavy),
      WORDS(EquipType, WeaponSaber, WeaponMage, WeaponGunner, WeaponFighter, WeaponWarrior, WeaponArcher, WeaponDoubleSaber, WeaponLancer,
            WeaponHeavyGunner, WeaponAll, Accessory),
      WORDS(QuestType, Story, Battle, Pve),
      WORDS(HelperType, FriendHelper, QuestHelper, NoHelper),
      WORDS(PresentType, Item, Hero, Equip, Building, Jewel, UserExp, Wallet),
      WORDS(RewardReason, QuestRoundClear, QuestFirstClear, StageFirstClear, AreaFirstClear, QuestMission1Clear, QuestMission2Clear,
            QuestMission3Clear, QuestAllMissionsClear, Mvp, RoomMasterBonus, Headcount2Bonus, Headcount3Bonus, Headcount4Bonus,
            TutorialClear),
      WORDS(ItemType, Consume, HeroEnhance, HeroEvolve, HeroAwake, EquipEnhance, EquipAwake, StaminaGain, EventExchange),
      WORDS(WalletType, Gold, Mana, FriendPoint, AwakeSellPoint),
      WORDS(MissionType, MaxUserRank, MaxFollowsCount, CountLoginDay, CountConsumeStamina, CountEditComment, CountUpdateParty,
            MaxHeroesCount, CountEnhanceHero, CountEvolveHero, CountAwakeHero, MaxHeroLevel, MaxHeroAwakeningLevel, CountEnhanceWeapon,
            CountEvolveWeapon, CountAwakeWeapon, CountExchangeWeapon, MaxWeaponLevel, MaxWeaponAwakeningLevel, CountEvolveAccessory,
            CountGainItem, CountGainTargetWallet, CountEnhancePlacement, CountBuildPlacement, MaxTargetPlacementLevel, CountGainZadezede,
            CountClearBattle, CountClearTargetBattle, CountClearTargetEvent, CountClearPveQuest, CountKnockoutEnemy, RecordMaxDamage,
            CountLotGacha, CountExchangeItem, MaxTargetAreaLevelProgress, UniqueDailyMissionComplete, CountBatchDownload),
      WORDS(MissionCategory, CategoryNormal, CategoryDaily, CategoryWeekly, CategoryMonthly, CategoryEvent, CategoryEventDaily,
            CategoryEventWeekly, CategoryEventMonthly),
      WORDS(CycleType, CycleOnetime, CycleDaily, CycleWeekly, CycleMonthly, CycleEventDaily),
      WORDS(ExchangeType, Enhancement, Awakening),
      WORDS(EnemyRank, MinionBroken, Minion, Key, Boss),
      WORDS(EventCategory, CategoryDayOfWeek, CategoryPermanent, CategoryEvent, CategoryAdvent, CategoryInfinity, CategoryPve),
      WORDS(EventType, TypeAreaEvent, TypeListEvent, TypeOpenTerm, TypeInfinity, TypePveList, TypePveOpenTerm),
      WORDS(DayOfWeek, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday, Sunday),
      WORDS(LocationType, Normal, Shrine),
      WORDS(GachaPlanType, Normal, Tutorial),
      WORDS(LotLimitType, Free, Day, Account),
      WORDS(GachaType, Normal, ModifyWeight, Gift, Point, WeightBonus, FixWeight, WeightBonusGift),
      WORDS(SkillType, Leader, Active, Passive, Party),
      WORDS(PlacementType, Building, Decoration, Infra),
  };
  return words;
}

}  // namespace

ContentNode Numbered(const ContentNode& cell, std::string_view column) {
  const auto words = AllWords().find(column);
  // Only a first letter makes a cell a word, so "3" and "-1" pass through unchanged, as does any
  // text in a column without words. The test for empty text must come before text[0] is looked at.
  // The cast is needed because isalpha is undefined for negative characters.
  if (words == AllWords().end() || !cell.IsText() || cell.text.empty() || !std::isalpha(static_cast<unsigned char>(cell.text[0])))
    return cell;
  // The new node keeps the line of the cell, so that a later mistake about the number still points
  // to the place in the file.
  return TextNode(std::to_string(Choose(words->second, cell)), cell.line);
}

}  // namespace Radez::QV::Tools
