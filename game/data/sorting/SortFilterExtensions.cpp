/*
 * Filters and orders the player's heroes and equipment by the chosen settings. Each row becomes a
 * SortKey of two unsigned numbers, so that direction and tie-breaking are settled before anything
 * is sorted. Heroes under the general setting go through Arranged, which reads their stage data
 * from a shared cache and sorts places instead of rows. Equipment and the scenario lists use the
 * row list's own OrderBy. The cache must be fetched through Present before use, as that is where
 * it is emptied when the tables behind it change.
 */
#include "game/data/sorting/SortFilterExtensions.h"

#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/HeroGrowth.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/sorting/Places.h"
#include "protocol/tables/EnhanceCurve.h"

namespace Radez::QV::UI {

using namespace Models;
using Protocol::EnhanceCurve;
using SortType = SortFilterSetting::SortType;

namespace {

// Shifts the signed range up by 2^31 so that unsigned order agrees with signed order: INT32_MIN
// becomes 0, -1 becomes 2147483647 and 0 becomes 2147483648. A plain cast would put negative
// numbers above the positive ones.
std::uint64_t Positive(std::int32_t number) { return static_cast<std::uint64_t>(std::int64_t{number} - INT32_MIN); }

// Flipping all bits turns the order round: 7 becomes a smaller number than 5 and comes first in an
// ascending sort. The second number is left alone, so ties run upwards in both directions.
SortKey Directed(bool isDescending, std::uint64_t first, std::uint64_t second = 0) { return {isDescending ? ~first : first, second}; }

// All that lists ask of a hero's stage, side by side: looking it up table by table takes far longer than the sorting.
struct ListedStage {
  using Powers = std::array<float, 128>;  // of the levels

  // Levels 0 to 127 take their power from the shared table; from 128 on the curve works it out
  // itself.
  std::int32_t StatOnLevel(Stat stat, std::uint16_t level) const {
    const EnhanceCurve& curve = Curves[static_cast<std::size_t>(stat)];
    return level < LevelPowers.size() ? curve.OnLevel(level, LevelPowers[level]) : curve.OnLevel(level);
  }

  std::uint32_t Id, KindId;
  std::int32_t Rarity, Cost;
  std::uint8_t Element, Job;
  // Refers into the map of powers in ListedStages, which must therefore keep its entries as long
  // as any stage is kept.
  const Powers& LevelPowers;
  std::array<EnhanceCurve, 5> Curves;  // by stat
  RowPtr<HeroEvolution> Row;
};

// Those that were asked for, for as long as the tables behind them stay the same.
class ListedStages {
public:
  static ListedStages& Present() {
    ListedStages& kept = Engine::Single<ListedStages>();
    // Added up rather than joined with ||, because all three lists have to be renewed. Stopping at
    // the first change would leave the others old and empty the cache once more on the next call.
    if (Renew(kept.kinds, Heroes::All()) + Renew(kept.stages, HeroEvolutions::All()) + Renew(kept.curves, HeroLevelupExps::All()) > 0)
      kept.byId.clear();
    return kept;
  }

  // The reference stays good while more stages are added, since an unordered_map does not move its
  // elements, but it ends when Present clears the map. Don't hold it across another call of
  // Present.
  const ListedStage& Of(const UserHero& hero) {
    const auto known = byId.find(hero.HeroEvolutionId);
    return known != byId.end() ? known->second : Add(hero.HeroEvolution());
  }

private:
  // The stage, its hero and its level row must all exist, as they are used unchecked. The highest
  // level of that row goes into each of the five curves.
  const ListedStage& Add(const RowPtr<HeroEvolution>& stage) {
    const RowPtr<Hero> kind = stage->Hero();
    const auto curve = [&, last = stage->HeroLevelupExp()->MaxLevel](Stat stat) { return EnhanceCurve::Of(*stage, stat, last); };
    const ListedStage listed{.Id = stage->Id,
                             .KindId = kind->Id,
                             .Rarity = stage->Rarity(),
                             .Cost = kind->Cost,
                             .Element = kind->ElementType,
                             .Job = kind->JobType,
                             .LevelPowers = PowersOf(stage->EnhanceCurveCoefficient),
                             .Curves = {curve(Stat::Attack), curve(Stat::Defense), curve(Stat::Blast), curve(Stat::Smash), curve(Stat::HP)},
                             .Row = stage};
    return byId.emplace(stage->Id, listed).first->second;
  }

  const ListedStage::Powers& PowersOf(float coefficient) {
    // Stages with the same coefficient share one table of 128 powers, filled when the coefficient
    // is first met. The tables depend on nothing but the coefficient, so they outlive a clearing
    // of byId.
    const auto [kept, isNew] = powers.try_emplace(coefficient);
    if (isNew)
      for (std::int32_t level = 0; float& power : kept->second) power = EnhanceCurve::PowerOf(level++, coefficient);
    return kept->second;
  }

  // Lists never change, so one that begins at the same place is the same. 1 when it was another.
  template <class R>
  static int Renew(RowList<R>& kept, const RowList<R>& present) {
    return std::exchange(kept, present).begin() != present.begin();
  }

  RowList<Hero> kinds;
  RowList<HeroEvolution> stages;
  RowList<HeroLevelupExp> curves;
  std::unordered_map<std::uint32_t, ListedStage> byId;
  std::unordered_map<float, ListedStage::Powers> powers;  // by coefficient
};

// Heroes and equipment, as an order asks them.
struct ListedHero {
  std::uint32_t StageId() const { return Stage.Id; }
  std::uint32_t KindId() const { return Stage.KindId; }
  std::int32_t Rarity() const { return Stage.Rarity; }
  std::optional<std::int32_t> Cost() const { return Stage.Cost; }
  std::int32_t StatOf(Stat stat) const {
    // Awakening adds to the stat of the level; at awakening level 0 the stage's row is not asked
    // at all.
    const std::int32_t awakened = Owned.AwakeningLevel > 0 ? Stage.Row->StatOnAwakening(stat, Owned.AwakeningLevel) : 0;
    return Stage.StatOnLevel(stat, Owned.Level) + awakened;
  }

  const UserHero& Owned;
  const ListedStage& Stage;
};

struct ListedEquip {
  std::uint32_t StageId() const { return Owned.EquipEvolutionId; }
  std::uint32_t KindId() const { return Owned.EquipEvolution()->Equip()->Id; }
  std::int32_t Rarity() const { return Owned.Rarity(); }
  // Equipment has no cost, so sorting it by cost falls back to the order by kind in KeyOf.
  std::optional<std::int32_t> Cost() const { return std::nullopt; }
  std::int32_t StatOf(Stat stat) const { return Owned.StatOf(stat); }

  const UserEquip& Owned;
};

template <class Listed>
std::optional<std::int32_t> ParameterOf(const Listed& listed, std::int32_t sortButtonId) {
  switch (static_cast<SortType>(sortButtonId)) {
    case SortType::Attack:
    case SortType::Defense:
    case SortType::Blast:
    case SortType::Smash:
    // The button's number is used directly as a Stat, so the first five sort types and the stats
    // must keep the same numbers.
    case SortType::HP: return listed.StatOf(static_cast<Stat>(sortButtonId));
    case SortType::Level: return listed.Owned.Level;
    case SortType::Rarity: return listed.Rarity();
    case SortType::Cost: return listed.Cost();
    case SortType::AwakenLevel: return listed.Owned.AwakeningLevel;
    case SortType::CreatedAt: break;
  }
  // Reached by CreatedAt and by unknown buttons.
  return std::nullopt;
}

// By a number in the direction that the player wants, and then always upwards by stage. Whoever has no such number is sorted by kind.
template <class Listed>
SortKey KeyOf(const Listed& listed, const SortFilterSetting& setting) {
  // The row's id stands for the time of creation. Ids alone settle this order, so no stage is
  // added.
  if (static_cast<SortType>(setting.SortButtonId) == SortType::CreatedAt) return Directed(setting.OrderByDesc, listed.Owned.Id);
  const std::optional<std::int32_t> parameter = ParameterOf(listed, setting.SortButtonId);
  // The order by kind runs upwards even when descending order is chosen. With a parameter, two
  // heroes of equal level are told apart by their stage id.
  return parameter ? Directed(setting.OrderByDesc, Positive(*parameter), listed.StageId()) : SortKey{listed.KindId()};
}

// Filters and orders in one walk through the rows.
template <class Test>
RowList<UserHero> Arranged(const RowList<UserHero>& heroes, const SortFilterSetting& setting, Test isShown) {
  // Fetched once before the loop, so the cache cannot be cleared while the walk holds references
  // into it.
  ListedStages& stages = ListedStages::Present();
  std::vector<const Models::Detail::Row*> shown;
  std::vector<SortKey> keys;
  shown.reserve(heroes.size());
  keys.reserve(heroes.size());
  for (auto hero = heroes.begin(); hero != heroes.end(); ++hero) {
    const ListedHero listed{hero.Row(), stages.Of(hero.Row())};
    // Tested before either list grows: keys and shown must stay in step, because a place in one is
    // used as a place in the other.
    if (!isShown(listed)) continue;
    keys.push_back(KeyOf(listed, setting));
    // Points at the list's own shared row, which the caller's list keeps alive. The row is not
    // shared anew until it is put into the result.
    shown.push_back(&hero.Shared());
  }
  const auto ordered = std::make_shared<Models::Detail::Rows>();
  ordered->reserve(shown.size());
  for (const std::uint32_t place : OrderedPlaces(keys)) ordered->push_back(*shown[place]);
  return RowList<UserHero>(ordered);
}

// Which numbers a group of filters lets through.
class Sieve {
public:
  Sieve(bool isEnabled, const SortFilterSetting::Filters& filters) {
    // A group that is switched off starts with all 256 numbers passing. A group that is switched
    // on starts with none, and its filters open their own: with 1 on and 3 off, 1 passes while 3
    // and 7 do not.
    passes.fill(!isEnabled);
    for (const auto& [key, isOn] : filters)
      if (isOn && std::in_range<std::uint8_t>(key)) passes[static_cast<std::size_t>(key)] = true;
  }
  // Numbers outside 0 to 255 are held back even when the group is switched off.
  bool Passes(std::int32_t key) const { return std::in_range<std::uint8_t>(key) && passes[static_cast<std::size_t>(key)]; }

private:
  std::array<bool, 256> passes;
};

}  // namespace

RowList<UserHero> SortFilterExtensions::BySortFilter(const RowList<UserHero>& userHeroes, const SortFilterSetting& setting) {
  const Sieve elements(setting.IsElementFiltersEnabled, setting.ElementFilters),
      jobs(setting.IsJobTypeFiltersEnabled, setting.JobTypeFilters), rarities(setting.IsRarityFiltersEnabled, setting.RarityFilters);
  return Arranged(userHeroes, setting, [&](const ListedHero& hero) {
    // The groups must all agree, while within a group any filter that is on will do. Favorites are
    // asked for only when that filter is set.
    return elements.Passes(hero.Stage.Element) && jobs.Passes(hero.Stage.Job) && rarities.Passes(hero.Stage.Rarity) &&
           (hero.Owned.Favorited || !setting.IsFavoriteFilter);
  });
}
RowList<UserEquip> SortFilterExtensions::BySortFilter(const RowList<UserEquip>& userEquips, const SortFilterSetting& setting) {
  const Sieve types(setting.IsJobTypeFiltersEnabled, setting.JobTypeFilters),
      rarities(setting.IsRarityFiltersEnabled, setting.RarityFilters);
  const auto test = [&](const UserEquip& owned) {
    // Equipment has no job, so the job filters are matched against its equipment type.
    return types.Passes(owned.EquipEvolution()->Equip()->EquipType) && rarities.Passes(owned.Rarity());
  };
  return OrderBySetting(userEquips.Where(test), setting);
}
RowList<UserHero> SortFilterExtensions::BySortFilter(const RowList<UserHero>& userHeroes, const ScenarioSortSetting& setting) {
  // Heroes without scenarios are dropped unless the setting allows them.
  const auto test = [&setting](const UserHero& owned) { return setting.IsAllowNoneScenarioHero || !owned.Hero()->HeroScenarios().empty(); };
  return OrderBySetting(userHeroes.Where(test), setting);
}

RowList<UserHero> SortFilterExtensions::OrderBySetting(const RowList<UserHero>& userHeroes, const SortFilterSetting& setting) {
  return Arranged(userHeroes, setting, [](const ListedHero&) { return true; });
}
RowList<UserEquip> SortFilterExtensions::OrderBySetting(const RowList<UserEquip>& userEquips, const SortFilterSetting& setting) {
  return userEquips.OrderBy([&](const UserEquip& equip) { return KeyOf(ListedEquip{equip}, setting); });
}
RowList<UserHero> SortFilterExtensions::OrderBySetting(const RowList<UserHero>& userHeroes, const ScenarioSortSetting& setting) {
  const auto by = [&](auto numberOf) {
    // No second number is given here, so heroes with equal numbers keep the order they came in.
    return userHeroes.OrderBy([&](const UserHero& hero) { return Directed(setting.OrderByDesc, numberOf(hero)); });
  };
  switch (static_cast<ScenarioSortSetting::SortType>(setting.SortButtonId)) {
    case ScenarioSortSetting::SortType::ScenarioCount: return by([](const UserHero& hero) { return Positive(hero.ScenarioPhaseCount()); });
    case ScenarioSortSetting::SortType::OpenCount: return by([](const UserHero& hero) { return Positive(hero.OpenedScenarioCount()); });
    case ScenarioSortSetting::SortType::CreatedAt: return by([](const UserHero& hero) { return hero.Id; });
    case ScenarioSortSetting::SortType::Rarity: return by([](const UserHero& hero) { return Positive(hero.Rarity()); });
  }
  // An unknown button leaves the list as it came.
  return userHeroes;
}

std::int32_t SortFilterExtensions::SortParameter(const UserHero& userHero, const SortFilterSetting& setting) {
  // Orders without a number of their own, such as CreatedAt, give 0. The listed hero and its
  // reference into the cache last no longer than this expression.
  return ParameterOf(ListedHero{userHero, ListedStages::Present().Of(userHero)}, setting.SortButtonId).value_or(0);
}
std::int32_t SortFilterExtensions::SortParameter(const UserEquip& userEquip, const SortFilterSetting& setting) {
  return ParameterOf(ListedEquip{userEquip}, setting.SortButtonId).value_or(0);
}

}  // namespace Radez::QV::UI
