/*
 * Holds the player's filter and sort choices and keeps them in one file per key. Both settings
 * flatten themselves into a plain list of integers, which SortFilterUtility writes and reads as
 * JSON. Only positions tell the values apart, so each Load must match its Save. Filters are stored
 * as bits without their keys, so a screen has to add its filters before it loads them.
 */
#include "game/data/sorting/SortFilterSetting.h"

#include <algorithm>

#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "game/app/boot/AppInfo.h"
#include "game/data/Words.h"

namespace Radez::QV::UI {
namespace {

struct SortFilterPersistentSetting {
  FIELDS(SortFilterPersistentSetting, (std::vector<std::int32_t>, Values))
};

Engine::Path FileOf(const std::string& key) { return AppInfo::CombinePersistentSortFilterSettingCachePath(key); }

// Filters are stored as bits, each by the lowest five bits of its number.
std::uint32_t BitOf(std::int32_t key) { return 1u << (static_cast<std::uint32_t>(key) & 31); }

// With 1 and 3 on and 2 off, the result is 2 + 8 = 10.
std::int32_t ToBits(const SortFilterSetting::Filters& filters) {
  std::uint32_t bits = 0;
  for (const auto& [key, isOn] : filters)
    if (isOn) bits |= BitOf(key);
  return static_cast<std::int32_t>(bits);
}
void FromBits(SortFilterSetting::Filters& filters, std::int32_t bits) {
  // Changes the filters already present and adds none: from 10, filters 1 and 3 come on and 2 goes
  // off.
  for (auto& [key, isOn] : filters) isOn = (static_cast<std::uint32_t>(bits) & BitOf(key)) != 0;
}

constexpr auto isOn = [](const auto& filter) { return filter.second; };

// Buttons count from 0.
std::string NameOfButton(std::int32_t id, std::initializer_list<std::string_view> terms) {
  // Negative ids are caught before the cast, which would turn them into huge numbers, or wrap -1
  // round to 0 after the addition.
  return id < 0 ? "" : Models::WordOf(static_cast<std::size_t>(id) + 1, terms);
}

}  // namespace

bool SortFilterSetting::Tap(Filters& filters, std::int32_t key, bool isEnable) {
  // Switching one off while all are on means choosing it alone: of 1, 2 and 3, a tap on 2 leaves
  // just 2. True tells the caller that the whole group was set anew. The key must be in the group,
  // or nothing would stay on.
  if (!isEnable && std::ranges::all_of(filters, isOn)) {
    for (auto& [each, isShown] : filters) isShown = each == key;
    return true;
  }
  filters.Set(key, isEnable);
  // The last filter cannot be switched off; it is put back on, and the result is still false.
  if (std::ranges::none_of(filters, isOn)) filters.Set(key, true);
  return false;
}

void SortFilterSetting::Add(Filters& filters, std::int32_t key, bool isFilter) {
  if (filters.Has(key)) throw std::invalid_argument("a list has each filter once: " + std::to_string(key));
  filters.Set(key, isFilter);
}

void SortFilterSetting::RefreshefAllFilter() {
  for (Filters* filters : {&ElementFilters, &JobTypeFilters, &RarityFilters})
    for (auto& [key, isShown] : *filters) isShown = true;
}

void SortFilterSetting::Apply(const SortFilterSetting& original) {
  // Takes over everything from the original, then puts back those of its own filters that the
  // original does not have. Filters found in both keep the original's state.
  const SortFilterSetting own = std::exchange(*this, original);
  for (const auto filters : {&SortFilterSetting::ElementFilters, &SortFilterSetting::JobTypeFilters, &SortFilterSetting::RarityFilters})
    for (const auto& [key, isShown] : own.*filters)
      if (!(this->*filters).Has(key)) (this->*filters).Set(key, isShown);
}

void SortFilterSetting::Load(const std::string& screenName) {
  // All six values or none: if the file is missing, unreadable or too short, the present choices
  // stay.
  const auto values = SortFilterUtility::Load(screenName, 6);
  if (!values) return;
  FromBits(ElementFilters, values->at(0));
  FromBits(JobTypeFilters, values->at(1));
  FromBits(RarityFilters, values->at(2));
  IsFavoriteFilter = values->at(3) != 0;
  SortButtonId = values->at(4);
  OrderByDesc = values->at(5) != 0;
}

void SortFilterSetting::Save(const std::string& screenName) const {
  // The order is the one Load reads by index. The two flags are written as 1 or 0.
  SortFilterUtility::Save(
      screenName, {ToBits(ElementFilters), ToBits(JobTypeFilters), ToBits(RarityFilters), IsFavoriteFilter, SortButtonId, OrderByDesc});
}

std::string SortFilterSetting::SortTypeName() const {
  return NameOfButton(SortButtonId, {"Attack", "Defense", "Blast", "Smash", "HP", "Level", "Sort_CreatedAt", "Rarity", "Cost", "Awake"});
}
bool SortFilterSetting::IsDisplayLabel() const {
  const auto type = static_cast<SortType>(SortButtonId);
  // The range check also keeps out unknown buttons, and it relies on Attack and AwakenLevel being
  // the first and last sort types.
  return type >= SortType::Attack && type <= SortType::AwakenLevel && type != SortType::CreatedAt && type != SortType::Rarity;
}

void ScenarioSortSetting::Load() {
  const auto values = SortFilterUtility::Load(SortSettingKey, 3);
  // The values fill the members in their declared order, which Save has to follow too.
  if (values) *this = {values->at(0) != 0, values->at(1), values->at(2) != 0};
}
void ScenarioSortSetting::Save() const { SortFilterUtility::Save(SortSettingKey, {IsAllowNoneScenarioHero, SortButtonId, OrderByDesc}); }
std::string ScenarioSortSetting::SortTypeName() const {
  return NameOfButton(SortButtonId, {"Sort_ScenarioCount", "Sort_OpenedCount", "Sort_CreatedAt", "Rarity"});
}

std::optional<std::vector<std::int32_t>> SortFilterUtility::Load(const std::string& key, std::size_t count) {
  try {
    auto stored = Engine::FromJson<SortFilterPersistentSetting>(Engine::ReadText(FileOf(key)));
    // Extra values are let through and ignored by the callers. Too few give none without a
    // warning, whereas text that cannot be parsed is logged.
    if (stored.Values.size() >= count) return std::move(stored.Values);
  } catch (const Engine::FileNotFound&) {  // the first time
  } catch (const Engine::FormatError& error) { Engine::Log::Warn("The choices for {} cannot be read: {}", key, error.what()); }
  return std::nullopt;
}

void SortFilterUtility::Save(const std::string& key, std::vector<std::int32_t> values) {
  Engine::WriteFile(FileOf(key), Engine::ToJson(SortFilterPersistentSetting{std::move(values)}));
}

}  // namespace Radez::QV::UI
