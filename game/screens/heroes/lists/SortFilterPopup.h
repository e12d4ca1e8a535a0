#pragma once
#include "engine/ui/controls/Toggle.h"
#include "game/data/sorting/SortFilterExtensions.h"
#include "game/ui/TabGroup.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI {

// How one list is sorted and filtered, as the player left it the last time.
//
//   ListOrder order{"EquipSellScreenWeapon", ListOrder::Kind::Weapon};
//   sortFilterButton->OnClick().SelectMany([this] { return order.Edit(); }).Subscribe([this] { ShowList(); }).AddTo(Disposable());
class ListOrder {
public:
  using Kind = SortFilterSetting::ParameterType;  // decides which filters and keys are offered
  ListOrder(std::string key, Kind kind);

  // Opens the popup. One value when the player has confirmed it, and the setting is the new one.
  [[nodiscard]] Observable<Unit> Edit() const;

  template <class Owned>
  Models::RowList<Owned> Arranged(const Models::RowList<Owned>& owned) const {
    return SortFilterExtensions::BySortFilter(owned, *setting);
  }
  std::string SortTypeName() const { return setting->SortTypeName(); }
  std::shared_ptr<const SortFilterSetting> Setting() const { return setting; }

private:
  std::string key;
  std::shared_ptr<SortFilterSetting> setting;
};

// A button that stands for an element, a job, a rarity or a sort key.
struct SelectableButton {
  FIELDS(SelectableButton, (int, No), (Ref<Engine::Button>, Button), (Ref<Engine::Image>, Source),
         (Ref<Engine::Image>, Cover))  // lies over it while it is off
};

namespace Popup {

struct SortFilterInitializeData : PopupInitializeBaseData {
  SortFilterInitializeData(SortFilterSetting setting, std::string key)
      : PopupInitializeBaseData("SortFilter", "SortFilter"), Setting(std::move(setting)), Key(std::move(key)) {}

  SortFilterSetting Setting;
  std::string Key;  // under which it is stored
};

// Edits a copy of a list's setting. OK stores it and answers with it.
class SortFilterPopup : public PopupOf<SortFilterInitializeData, SortFilterSetting> {
public:
  struct FilterGroup {
    FIELDS(FilterGroup, (Ref<SceneObject>, root), (std::vector<SelectableButton>, buttons))
  };

private:
  FIELDS(SortFilterPopup, (Ref<Engine::Button>, okButton), (Ref<Engine::Button>, resetButton), (FilterGroup, elements), (FilterGroup, jobs),
         (FilterGroup, rarities), (std::vector<Ref<SceneObject>>, parameters),  // the button of each sort key
         (std::vector<int>, heroParameters), (std::vector<int>, weaponParameters), (std::vector<int>, accessoryParameters),
         (Ref<TabGroup>, sortButtonGroup), (Ref<TabGroup>, orderButtonGroup), (Ref<SceneObject>, favoriteRoot),
         (Ref<Engine::Toggle>, favoriteButton))

protected:
  void Initialize(const SortFilterInitializeData& data) override;

private:
  using Tap = bool (SortFilterSetting::*)(std::int32_t, bool);
  void BindFilters(const FilterGroup& group, bool isOffered, SortFilterSetting::Filters& filters, Tap tap);
  void RefreshFilters() const;
  void BindOrder();

  SortFilterSetting editing;
};

}  // namespace Popup
}  // namespace Radez::QV::UI
