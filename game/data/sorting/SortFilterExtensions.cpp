#include "game/data/sorting/SortFilterExtensions.h"

#include <map>

#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/HeroGrowth.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"

namespace Radez::QV::UI {

using namespace Models;
using SortType = SortFilterSetting::SortType;

namespace {

std::uint64_t Positive(std::int32_t number) { return static_cast<std::uint64_t>(std::int64_t{number} - INT32_MIN); }

// By a number in the direction that the player wants, and then always upwards by a second one.
template <class R, class F>
RowList<R> Sorted(const RowList<R>& rows, bool isDescending, F keyOf) {
  return rows.OrderBy([&](const R& row) {
    const SortKey key = keyOf(row);
    return SortKey{isDescending ? ~key.First : key.First, key.Second};
  });
}

// What heroes and equipment call differently.
RowPtr<HeroEvolution> StageOf(const UserHero& hero) { return hero.HeroEvolution(); }
RowPtr<EquipEvolution> StageOf(const UserEquip& equip) { return equip.EquipEvolution(); }
std::uint32_t KindIdOf(const UserHero& hero) { return hero.HeroEvolution()->Hero()->Id; }
std::uint32_t KindIdOf(const UserEquip& equip) { return equip.EquipEvolution()->Equip()->Id; }
std::optional<std::int32_t> CostOf(const UserHero& hero) { return hero.Hero()->Cost; }
std::optional<std::int32_t> CostOf(const UserEquip&) { return std::nullopt; }

template <class Owned>
std::optional<std::int32_t> ParameterOf(const Owned& owned, std::int32_t sortButtonId) {
  switch (static_cast<SortType>(sortButtonId)) {
    case SortType::Attack:
    case SortType::Defense:
    case SortType::Blast:
    case SortType::Smash:
    case SortType::HP: return owned.StatOf(static_cast<Stat>(sortButtonId));
    case SortType::Level: return owned.Level;
    case SortType::Rarity: return owned.Rarity();
    case SortType::Cost: return CostOf(owned);
    case SortType::AwakenLevel: return owned.AwakeningLevel;
    case SortType::CreatedAt: break;
  }
  return std::nullopt;
}

template <class Owned>
RowList<Owned> Ordered(const RowList<Owned>& rows, const SortFilterSetting& setting) {
  const std::int32_t id = setting.SortButtonId;
  if (static_cast<SortType>(id) == SortType::CreatedAt)
    return Sorted(rows, setting.OrderByDesc, [](const Owned& owned) { return SortKey{owned.Id}; });
  // Whoever has no such number is sorted by kind.
  if (rows.empty() || !ParameterOf(*rows[0], id)) return Sorted(rows, false, [](const Owned& owned) { return SortKey{KindIdOf(owned)}; });
  return Sorted(rows, setting.OrderByDesc, [id](const Owned& owned) {
    return SortKey{Positive(*ParameterOf(owned, id)), StageOf(owned)->Id};
  });
}

// Which numbers a group of filters lets through.
class Sieve {
public:
  Sieve(bool isEnabled, const SortFilterSetting::Filters& filters) {
    passes.fill(!isEnabled);
    for (const auto& [key, isOn] : filters)
      if (isOn && std::in_range<std::uint8_t>(key)) passes[static_cast<std::size_t>(key)] = true;
  }
  bool Passes(std::int32_t key) const { return std::in_range<std::uint8_t>(key) && passes[static_cast<std::size_t>(key)]; }

private:
  std::array<bool, 256> passes;
};

// Working out the heroes' stats takes far longer than going through them. So each order is worked out once, with what the filters ask
// of each hero, and kept for as long as the heroes and the tables behind them stay the same.
class HeroOrders {
public:
  struct Entry {
    Models::Detail::Row Hero;
    std::uint8_t Element, Job;
    bool IsFavorite;
    std::int32_t Rarity;
  };

  const std::vector<Entry>& Of(const RowList<UserHero>& heroes, const SortFilterSetting& setting) {
    if (Renew(owned, heroes) + Renew(kinds, Heroes::All()) + Renew(stages, HeroEvolutions::All()) + Renew(curves, HeroLevelupExps::All()) >
        0)
      orders.clear();
    const std::pair key(setting.SortButtonId, setting.OrderByDesc);
    if (const auto known = orders.find(key); known != orders.end()) return known->second;
    std::vector<Entry> order;
    order.reserve(heroes.size());
    for (const auto hero : Ordered(heroes, setting)) {
      const RowPtr<HeroEvolution> stage = hero->HeroEvolution();
      const RowPtr<Hero> kind = stage->Hero();
      order.push_back({hero.Shared(), kind->ElementType, kind->JobType, hero->Favorited, stage->Rarity()});
    }
    return orders[key] = std::move(order);
  }

private:
  // Lists never change, so one that begins at the same place is the same. 1 when it was another.
  template <class R>
  static int Renew(RowList<R>& kept, const RowList<R>& present) {
    return std::exchange(kept, present).begin() != present.begin();
  }

  RowList<UserHero> owned;
  RowList<Hero> kinds;
  RowList<HeroEvolution> stages;
  RowList<HeroLevelupExp> curves;
  std::map<std::pair<std::int32_t, bool>, std::vector<Entry>> orders;
};

}  // namespace

RowList<UserHero> SortFilterExtensions::BySortFilter(const RowList<UserHero>& userHeroes, const SortFilterSetting& setting) {
  const Sieve elements(setting.IsElementFiltersEnabled, setting.ElementFilters),
      jobs(setting.IsJobTypeFiltersEnabled, setting.JobTypeFilters), rarities(setting.IsRarityFiltersEnabled, setting.RarityFilters);
  const auto shown = std::make_shared<Models::Detail::Rows>();
  shown->reserve(userHeroes.size());
  for (const HeroOrders::Entry& each : Engine::Single<HeroOrders>().Of(userHeroes, setting))
    if (elements.Passes(each.Element) && jobs.Passes(each.Job) && rarities.Passes(each.Rarity) &&
        (each.IsFavorite || !setting.IsFavoriteFilter))
      shown->push_back(each.Hero);
  return RowList<UserHero>(shown);
}
RowList<UserEquip> SortFilterExtensions::BySortFilter(const RowList<UserEquip>& userEquips, const SortFilterSetting& setting) {
  const Sieve types(setting.IsJobTypeFiltersEnabled, setting.JobTypeFilters),
      rarities(setting.IsRarityFiltersEnabled, setting.RarityFilters);
  const auto test = [&](const UserEquip& owned) {
    return types.Passes(owned.EquipEvolution()->Equip()->EquipType) && rarities.Passes(owned.Rarity());
  };
  return OrderBySetting(userEquips.Where(test), setting);
}
RowList<UserHero> SortFilterExtensions::BySortFilter(const RowList<UserHero>& userHeroes, const ScenarioSortSetting& setting) {
  const auto test = [&setting](const UserHero& owned) { return setting.IsAllowNoneScenarioHero || !owned.Hero()->HeroScenarios().empty(); };
  return OrderBySetting(userHeroes.Where(test), setting);
}

RowList<UserHero> SortFilterExtensions::OrderBySetting(const RowList<UserHero>& userHeroes, const SortFilterSetting& setting) {
  return Ordered(userHeroes, setting);
}
RowList<UserEquip> SortFilterExtensions::OrderBySetting(const RowList<UserEquip>& userEquips, const SortFilterSetting& setting) {
  return Ordered(userEquips, setting);
}
RowList<UserHero> SortFilterExtensions::OrderBySetting(const RowList<UserHero>& userHeroes, const ScenarioSortSetting& setting) {
  const auto by = [&](auto keyOf) { return Sorted(userHeroes, setting.OrderByDesc, keyOf); };
  switch (static_cast<ScenarioSortSetting::SortType>(setting.SortButtonId)) {
    case ScenarioSortSetting::SortType::ScenarioCount:
      return by([](const UserHero& hero) { return SortKey{Positive(hero.ScenarioPhaseCount())}; });
    case ScenarioSortSetting::SortType::OpenCount:
      return by([](const UserHero& hero) { return SortKey{Positive(hero.OpenedScenarioCount())}; });
    case ScenarioSortSetting::SortType::CreatedAt: return by([](const UserHero& hero) { return SortKey{hero.Id}; });
    case ScenarioSortSetting::SortType::Rarity: return by([](const UserHero& hero) { return SortKey{Positive(hero.Rarity())}; });
  }
  return userHeroes;
}

std::int32_t SortFilterExtensions::SortParameter(const UserHero& userHero, const SortFilterSetting& setting) {
  return ParameterOf(userHero, setting.SortButtonId).value_or(0);
}
std::int32_t SortFilterExtensions::SortParameter(const UserEquip& userEquip, const SortFilterSetting& setting) {
  return ParameterOf(userEquip, setting.SortButtonId).value_or(0);
}

}  // namespace Radez::QV::UI
