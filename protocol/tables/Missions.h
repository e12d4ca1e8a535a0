/*
 * Describes missions outside battle: each row joins what is counted and the goal to the period,
 * the cycle and the present. The enums number its columns, which are plain integers, so comparing
 * one with an enumerator takes a cast.
 */
#pragma once
// Missions outside battle.
#include "protocol/tables/Kinds.h"
#include "protocol/tables/Table.h"

namespace Radez::QV::Protocol {

// Not interchangeable with EventCategory, though both have a CategoryEvent: it is 5 here and 3
// there.
enum class MissionCategory : std::uint16_t {
  CategoryNormal = 1,
  CategoryDaily,
  CategoryWeekly,
  CategoryMonthly,
  CategoryEvent,
  CategoryEventDaily,
  CategoryEventWeekly,
  CategoryEventMonthly,
};
// Events have a daily cycle here but no weekly or monthly one, although MissionCategory has a
// category for each of these.
enum class CycleType : std::uint8_t { CycleOnetime = 1, CycleDaily, CycleWeekly, CycleMonthly, CycleEventDaily };

// What a mission counts.
enum class MissionType : std::uint16_t {
  // The numbers run on from here, up to 36 for CountBatchDownload. An entry put in between would
  // shift those after it, and rows that hold the old numbers would then mean something else.
  MaxUserRank = 1,
  MaxFollowsCount,
  CountLoginDay,
  CountConsumeStamina,
  CountEditComment,
  CountUpdateParty,
  MaxHeroesCount,
  CountEnhanceHero,
  CountEvolveHero,
  CountAwakeHero,
  MaxHeroLevel,
  MaxHeroAwakeningLevel,
  CountEnhanceWeapon,
  CountEvolveWeapon,
  CountAwakeWeapon,
  CountExchangeWeapon,
  MaxWeaponLevel,
  MaxWeaponAwakeningLevel,
  CountEvolveAccessory,
  CountGainItem,
  CountGainTargetWallet,
  CountEnhancePlacement,
  CountBuildPlacement,
  MaxTargetPlacementLevel,
  CountGainZadezede,
  CountClearBattle,
  CountClearTargetBattle,
  CountClearTargetEvent,
  CountClearPveQuest,
  CountKnockoutEnemy,
  RecordMaxDamage,
  CountLotGacha,
  CountExchangeItem,
  MaxTargetAreaLevelProgress,
  UniqueDailyMissionComplete,
  CountBatchDownload,
};

// PresentType says how PresentId is to be read, as in QuestReward. OptionalData may be absent,
// which differs from being present but empty.
struct Mission {
  TABLE(Missions, "mi", Master)
  FIELDS(Mission, (std::uint32_t, Id), (std::string, Name), (std::uint32_t, FromMissionId), (std::uint16_t, MissionType),
         (std::uint32_t, MissionTargetId), (std::uint16_t, MissionCategory), (bool, Inherited), (std::uint8_t, CycleType),
         (std::uint32_t, GoalAmount), (Engine::DateTime, StartedAt), (Engine::DateTime, EndedAt), (std::uint8_t, PresentType),
         (std::uint32_t, PresentId), (std::uint32_t, Amount), (std::optional<Engine::Bytes>, OptionalData), (std::uint16_t, PickupId),
         (std::uint16_t, DisplayPriority))
};

}  // namespace Radez::QV::Protocol
