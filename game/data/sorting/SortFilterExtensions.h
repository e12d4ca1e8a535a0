#pragma once
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "game/data/sorting/SortFilterSetting.h"

namespace Radez::QV::UI {

// Lists as the player wants them. What is equal in all that an order looks at stays as it was.
struct SortFilterExtensions {
  template <class R>
  using RowList = Models::RowList<R>;

  static RowList<Models::UserHero> BySortFilter(const RowList<Models::UserHero>& userHeroes, const SortFilterSetting& setting);
  static RowList<Models::UserEquip> BySortFilter(const RowList<Models::UserEquip>& userEquips, const SortFilterSetting& setting);
  static RowList<Models::UserHero> BySortFilter(const RowList<Models::UserHero>& userHeroes, const ScenarioSortSetting& setting);

  // Without leaving anybody out.
  static RowList<Models::UserHero> OrderBySetting(const RowList<Models::UserHero>& userHeroes, const SortFilterSetting& setting);
  static RowList<Models::UserEquip> OrderBySetting(const RowList<Models::UserEquip>& userEquips, const SortFilterSetting& setting);
  static RowList<Models::UserHero> OrderBySetting(const RowList<Models::UserHero>& userHeroes, const ScenarioSortSetting& setting);

  // What the list writes under each icon.
  static std::int32_t SortParameter(const Models::UserHero& userHero, const SortFilterSetting& setting);
  static std::int32_t SortParameter(const Models::UserEquip& userEquip, const SortFilterSetting& setting);
};

}  // namespace Radez::QV::UI
