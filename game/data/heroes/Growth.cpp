/*
 * Works out rarity, neighbouring stages, skills, stats and experience once for heroes and
 * equipment alike. Evolution answers for a stage, OwnedGrowth for a row that the player owns; the
 * latter finds its stage by StageOf and takes the rest from that stage or its level curve. Both
 * reach the concrete row through Self(), and the small overloads at the top hide that heroes and
 * equipment name their relations differently. No result is kept between calls. The templates are
 * defined here and not in the header, so other sources depend on the instantiations at the end.
 */
#include "game/data/heroes/Growth.h"

#include "game/data/battle/Skills.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/EquipGrowth.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/HeroGrowth.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/foundation/Extensions.h"

namespace Radez::QV::Models {
namespace {

// What the one calls so and the other so.
RowPtr<Hero> KindOf(const HeroEvolution& stage) { return stage.Hero(); }
RowPtr<Equip> KindOf(const EquipEvolution& stage) { return stage.Equip(); }
// The given stage is in the list too. Nothing sorts it by level here, so whoever depends on the
// order goes through InLevelOrder.
RowList<HeroEvolution> StagesLike(const HeroEvolution& stage) { return HeroEvolutions::Every<&HeroEvolution::HeroId>(stage.HeroId); }
RowList<EquipEvolution> StagesLike(const EquipEvolution& stage) { return EquipEvolutions::Every<&EquipEvolution::EquipId>(stage.EquipId); }
RowPtr<HeroLevelupExp> CurveOf(const HeroEvolution& stage) { return stage.HeroLevelupExp(); }
RowPtr<EquipLevelupExp> CurveOf(const EquipEvolution& stage) { return stage.EquipLevelupExp(); }
RowList<HeroEvolutionSkill> SkillsOf(const HeroEvolution& stage) { return stage.HeroEvolutionSkills(); }
RowList<EquipEvolutionSkill> SkillsOf(const EquipEvolution& stage) { return stage.EquipEvolutionSkills(); }
RowPtr<HeroEvolution> StageOf(const UserHero& hero) { return hero.HeroEvolution(); }
RowPtr<EquipEvolution> StageOf(const UserEquip& equip) { return equip.EquipEvolution(); }

}  // namespace

template <class Stage>
std::int32_t Evolution<Stage>::Rarity() const {
  // A hero of rarity 3 has rarity 5 in the stage with evolution level 2. Levels count from 0, so
  // the first stage keeps the rarity of its kind.
  return KindOf(Self())->Rarity + Self().EvolutionLevel;
}

template <class Stage>
RowPtr<Stage> Evolution<Stage>::LastStage() const {
  // The highest evolution level decides, not the last row of the table.
  return InLevelOrder(StagesLike(Self())).Last();
}

template <class Stage>
RowPtr<Stage> Evolution<Stage>::NextStage() const {
  // The end of the road is a normal answer and gives null; it has to be ruled out before the
  // search, which treats a stage not found as an error.
  if (IsMaxEvolution()) return nullptr;
  const int level = Self().EvolutionLevel + 1;
  const RowPtr<Stage> next = StagesLike(Self()).First([level](const Stage& stage) { return stage.EvolutionLevel == level; });
  // Reached when a later stage exists but not the one directly above: with levels 0, 1 and 3,
  // asking from 1 throws instead of skipping to 3.
  if (!next) throw MissingRowException(Stage::TableName, static_cast<std::uint64_t>(level));
  return next;
}

template <class Stage>
RowList<Skill> Evolution<Stage>::GetSkills(Protocol::SkillType type) const {
  RowList<Skill> skills;
  for (const auto row : SkillsOf(Self()))
    if (const RowPtr<Skill> skill = row->Skill(); skill->IsMatchSkillType(type)) skills.Add(skill);
  return skills;
}

template <class Stage>
std::int32_t Evolution<Stage>::StatOnLevel(Stat stat, std::int32_t level) const {
  // The curve supplies the highest level, which the row's own OnLevel takes beside the level asked
  // for. Awakening is not in the result.
  return Self().OnLevel(stat, level, CurveOf(Self())->MaxLevel);
}

template <class Row, class Stage>
std::int32_t OwnedGrowth<Row, Stage>::Rarity() const {
  return StageOf(Self())->Rarity();
}
template <class Row, class Stage>
bool OwnedGrowth<Row, Stage>::IsFirstEvolve() const {
  return StageOf(Self())->EvolutionLevel == 0;
}
template <class Row, class Stage>
bool OwnedGrowth<Row, Stage>::IsMaxEvolve() const {
  return StageOf(Self())->IsMaxEvolution();
}

template <class Row, class Stage>
RowPtr<Stage> OwnedGrowth<Row, Stage>::NextEvolution() const {
  return StageOf(Self())->NextStage();
}
template <class Row, class Stage>
RowList<Stage> OwnedGrowth<Row, Stage>::AllEvolutions() const {
  return StagesLike(*StageOf(Self()));
}
template <class Row, class Stage>
RowList<Stage> OwnedGrowth<Row, Stage>::EvolutionWithAncestors() const {
  const std::uint8_t present = StageOf(Self())->EvolutionLevel;
  // With stages 0 to 3 and the present one at 1, stages 0 and 1 remain.
  return AllEvolutions().Where([present](const Stage& stage) { return stage.EvolutionLevel <= present; });
}

template <class Row, class Stage>
RowList<Stage> OwnedGrowth<Row, Stage>::EvolutionsOf(const RowList<Row>& owned) {
  RowList<Stage> all;
  // Nothing is filtered: two owned rows of the same hero bring his stages twice.
  for (const auto row : owned)
    for (const auto stage : row->AllEvolutions()) all.Add(stage);
  return all;
}

template <class Row, class Stage>
bool OwnedGrowth<Row, Stage>::IsMaxLevel() const {
  // A level above the curve's maximum counts as full too.
  return Self().Level >= CurveOf(*StageOf(Self()))->MaxLevel;
}
template <class Row, class Stage>
bool OwnedGrowth<Row, Stage>::IsMaxAwakeningLevel() const {
  return Self().AwakeningLevel == StageOf(Self())->MaxAwakeningLevel;
}
template <class Row, class Stage>
std::int32_t OwnedGrowth<Row, Stage>::CurrentLevelExp() const {
  return CurveOf(*StageOf(Self()))->StackExpOnLevel(Self().Level);
}
template <class Row, class Stage>
float OwnedGrowth<Row, Stage>::RateOfCurrentExp() const {
  // Answered first, so that the curve is not asked for a next level that does not exist.
  if (IsMaxLevel()) return 1;
  // Exp holds only what was gathered within the present level, so it is set against the need of
  // this one level, not against the total from CurrentLevelExp.
  const std::int32_t required = CurveOf(*StageOf(Self()))->RequiredExpToNextLevel(Self().Level);
  return ExtensionMethods::RateOf(static_cast<float>(Self().Exp), static_cast<float>(required));
}
template <class Row, class Stage>
Protocol::LevelAndExp OwnedGrowth<Row, Stage>::ExpectedNextLevelWithExp(std::int32_t amount) const {
  return CurveOf(*StageOf(Self()))->Reached(Self().Level, amount);
}

template <class Row, class Stage>
std::int32_t OwnedGrowth<Row, Stage>::StatOnLevel(Stat stat, std::int32_t level, std::int32_t awakeningLevel) const {
  const RowPtr<Stage> stage = StageOf(Self());
  // The two parts simply add up: 400 from the level and 25 from awakening give 425.
  return stage->StatOnLevel(stat, level) + stage->StatOnAwakening(stat, awakeningLevel);
}

// A further kind of row needs its own line here and its own overloads of the helpers at the top,
// or code that uses it will not link.
template class Evolution<HeroEvolution>;
template class Evolution<EquipEvolution>;
template class OwnedGrowth<UserHero, HeroEvolution>;
template class OwnedGrowth<UserEquip, EquipEvolution>;

}  // namespace Radez::QV::Models
