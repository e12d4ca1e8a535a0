#pragma once
// What heroes and equipment have in common: both pass through stages, and the player's own gather levels in them.
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/tables/Growth.h"
#include "protocol/tables/Skills.h"

namespace Radez::QV::Models {

using Protocol::GrowupCalculationUtility;
using Protocol::Stat;

// The stages in the order in which they are passed; those of one level in the order of their table.
template <class Stage>
RowList<Stage> InLevelOrder(const RowList<Stage>& stages) {
  return stages.OrderBy([](const Stage& stage) { return stage.EvolutionLevel; });
}

// A stage of a hero or of equipment.
template <class Stage>
class Evolution {
public:
  std::int32_t Rarity() const;  // each stage adds one to that of the first
  RowPtr<Stage> LastStage() const;
  RowPtr<Stage> NextStage() const;  // none after the last
  bool IsMaxEvolution() const { return LastStage()->Id == Self().Id; }
  RowList<Skill> GetSkills(Protocol::SkillType type) const;

  std::int32_t StatOnLevel(Stat stat, std::int32_t level) const;
  std::int32_t HPOnLevel(std::int32_t level) const { return StatOnLevel(Stat::HP, level); }
  std::int32_t AttackOnLevel(std::int32_t level) const { return StatOnLevel(Stat::Attack, level); }
  std::int32_t DefenseOnLevel(std::int32_t level) const { return StatOnLevel(Stat::Defense, level); }
  std::int32_t BlastOnLevel(std::int32_t level) const { return StatOnLevel(Stat::Blast, level); }
  std::int32_t SmashOnLevel(std::int32_t level) const { return StatOnLevel(Stat::Smash, level); }

  // Comes on top of that.
  std::int32_t StatOnAwakening(Stat stat, std::int32_t awakening) const { return Self().OnAwakening(stat, awakening); }
  std::int32_t HPOnAwakening(std::int32_t awakening) const { return StatOnAwakening(Stat::HP, awakening); }
  std::int32_t AttackOnAwakening(std::int32_t awakening) const { return StatOnAwakening(Stat::Attack, awakening); }
  std::int32_t DefenseOnAwakening(std::int32_t awakening) const { return StatOnAwakening(Stat::Defense, awakening); }
  std::int32_t BlastOnAwakening(std::int32_t awakening) const { return StatOnAwakening(Stat::Blast, awakening); }
  std::int32_t SmashOnAwakening(std::int32_t awakening) const { return StatOnAwakening(Stat::Smash, awakening); }

  // From one level to another.
  std::int64_t HPDifference(std::int32_t before, std::int32_t after) const { return Difference(Stat::HP, before, after); }
  std::int64_t AttackDifference(std::int32_t before, std::int32_t after) const { return Difference(Stat::Attack, before, after); }
  std::int64_t DefenseDifference(std::int32_t before, std::int32_t after) const { return Difference(Stat::Defense, before, after); }
  std::int64_t BlastDifference(std::int32_t before, std::int32_t after) const { return Difference(Stat::Blast, before, after); }
  std::int64_t SmashDifference(std::int32_t before, std::int32_t after) const { return Difference(Stat::Smash, before, after); }

private:
  std::int64_t Difference(Stat stat, std::int32_t before, std::int32_t after) const {
    return std::int64_t{StatOnLevel(stat, after)} - StatOnLevel(stat, before);
  }
  const Stage& Self() const { return static_cast<const Stage&>(*this); }
};

// Names the five stats of a row that knows them by `StatOf`.
template <class Row>
class FiveStats {
public:
  std::int32_t Attack() const { return Of(Stat::Attack); }
  std::int32_t Defense() const { return Of(Stat::Defense); }
  std::int32_t HP() const { return Of(Stat::HP); }
  std::int32_t Blast() const { return Of(Stat::Blast); }
  std::int32_t Smash() const { return Of(Stat::Smash); }

private:
  std::int32_t Of(Stat stat) const { return static_cast<const Row*>(this)->StatOf(stat); }
};

// A hero or a piece of equipment that the player owns: it stands in a stage, at a level and an awakening level.
template <class Row, class Stage>
class OwnedGrowth : public FiveStats<Row> {
public:
  std::int32_t Rarity() const;
  bool IsFirstEvolve() const;
  bool IsMaxEvolve() const;
  RowPtr<Stage> NextEvolution() const;
  RowList<Stage> AllEvolutions() const;
  RowList<Stage> EvolutionWithAncestors() const;  // up to the present stage
  // The stages of each, one after the other: for the models that a list may show.
  static RowList<Stage> EvolutionsOf(const RowList<Row>& owned);

  // Experience counts from the start of the level.
  bool IsMaxLevel() const;
  bool IsMaxAwakeningLevel() const;
  std::int32_t CurrentLevelExp() const;  // what all levels before have taken
  float RateOfCurrentExp() const;        // 0 to 1
  Protocol::LevelAndExp ExpectedNextLevelWithExp(std::int32_t amount) const;

  // In the present stage, also for levels that are yet to come.
  std::int32_t StatOf(Stat stat) const { return StatOnLevel(stat, Self().Level, Self().AwakeningLevel); }
  std::int32_t StatOnLevel(Stat stat, std::int32_t level, std::int32_t awakeningLevel) const;
  std::int32_t AttackOnLevel(std::int32_t level, std::int32_t awakeningLevel) const {
    return StatOnLevel(Stat::Attack, level, awakeningLevel);
  }
  std::int32_t DefenseOnLevel(std::int32_t level, std::int32_t awakeningLevel) const {
    return StatOnLevel(Stat::Defense, level, awakeningLevel);
  }
  std::int32_t HPOnLevel(std::int32_t level, std::int32_t awakeningLevel) const { return StatOnLevel(Stat::HP, level, awakeningLevel); }
  std::int32_t BlustOnLevel(std::int32_t level, std::int32_t awakeningLevel) const {
    return StatOnLevel(Stat::Blast, level, awakeningLevel);
  }
  std::int32_t SmashOnLevel(std::int32_t level, std::int32_t awakeningLevel) const {
    return StatOnLevel(Stat::Smash, level, awakeningLevel);
  }

  // The same one in the present table: a row that was kept does not change with it.
  RowPtr<Row> RefreshedInstance() const { return Table<Row>::template First<&Row::Id>(Self().Id); }

private:
  const Row& Self() const { return static_cast<const Row&>(*this); }
};

}  // namespace Radez::QV::Models
