#pragma once
// How the player wants his lists: which heroes or pieces of equipment, and in which order. Each list keeps its choices on the device.
#include <optional>
#include <string>
#include <vector>

#include "engine/core/OrderedMap.h"

namespace Radez::QV::UI {

struct SortFilterSetting {
  enum class SortType : std::int32_t { Attack, Defense, Blast, Smash, HP, Level, CreatedAt, Rarity, Cost, AwakenLevel };
  enum class ParameterType : std::uint8_t { Hero, Weapon, Accessory };
  using Filters = Engine::OrderedMap<std::int32_t, bool>;  // whether those of the number are shown; others are not

  Filters ElementFilters{{1, true}, {2, true}, {3, true}, {4, true}, {5, true}};
  Filters JobTypeFilters{{1, true}, {2, true}, {3, true}, {4, true}, {5, true}, {6, true}};  // of weapons: their types
  Filters RarityFilters{{3, true}, {4, true}, {5, true}, {6, true}, {7, true}};
  bool IsFavoriteFilter = false;
  std::int32_t SortButtonId = static_cast<std::int32_t>(SortType::CreatedAt);
  bool OrderByDesc = true;

  // What the screen offers; this is never stored.
  bool IsElementFiltersEnabled = true;
  bool IsJobTypeFiltersEnabled = true;
  bool IsRarityFiltersEnabled = true;
  bool IsFavoriteFilterEnabled = true;
  ParameterType EnabledParameterType = ParameterType::Hero;

  // A tap on a filter. The first one while all are on picks that one alone, and the last one that is on stays on. True when more than the
  // tapped one has changed.
  bool SetElementTypeEnable(std::int32_t type, bool isEnable) { return Tap(ElementFilters, type, isEnable); }
  bool SetJobTypeEnable(std::int32_t type, bool isEnable) { return Tap(JobTypeFilters, type, isEnable); }
  bool SetRarityEnable(std::int32_t rarity, bool isEnable) { return Tap(RarityFilters, rarity, isEnable); }
  void RefreshefAllFilter();  // all on

  // For filters that a screen has beyond the usual ones.
  void AddElementTypeFiltersData(std::int32_t key, bool isFilter) { Add(ElementFilters, key, isFilter); }
  void AddJobTypeFiltersData(std::int32_t key, bool isFilter) { Add(JobTypeFilters, key, isFilter); }
  void AddtRarityFiltersData(std::int32_t key, bool isFilter) { Add(RarityFilters, key, isFilter); }

  void Apply(const SortFilterSetting& original);  // filters that only this setting has stay
  void Load(const std::string& screenName);
  void Save(const std::string& screenName) const;

  std::string SortTypeName() const;
  bool IsDisplayLabel() const;  // whether the list shows what it is sorted by

private:
  static bool Tap(Filters& filters, std::int32_t key, bool isEnable);
  static void Add(Filters& filters, std::int32_t key, bool isFilter);
};

// The list of the heroes' stories.
struct ScenarioSortSetting {
  enum class SortType : std::int32_t { ScenarioCount, OpenCount, CreatedAt, Rarity };
  static constexpr const char* SortSettingKey = "ScenarioList";

  bool IsAllowNoneScenarioHero = true;  // those without a story too
  std::int32_t SortButtonId = static_cast<std::int32_t>(SortType::CreatedAt);
  bool OrderByDesc = true;

  void Load();
  void Save() const;
  std::string SortTypeName() const;
};

// The file of a list's choices.
struct SortFilterUtility {
  // None without a file, and for one that is damaged or has fewer values: the list then opens as if it were the first time.
  static std::optional<std::vector<std::int32_t>> Load(const std::string& key, std::size_t count);
  static void Save(const std::string& key, std::vector<std::int32_t> values);
};

}  // namespace Radez::QV::UI
