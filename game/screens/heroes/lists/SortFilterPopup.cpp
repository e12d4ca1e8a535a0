/*
 * Keeps the order of a list and lets the player edit it in a popup. ListOrder loads the setting by
 * its key and passes a copy to the popup, where buttons and tabs change only that copy. OK saves
 * it under the key and answers with it, and Edit then applies the answer to the setting that the
 * list uses. Until then neither the list nor the file has changed.
 */
#include "game/screens/heroes/lists/SortFilterPopup.h"

#include "game/ui/icons/SpritePackages.h"
#include "game/ui/popup/PopupManager.h"
#include "protocol/tables/Heroes.h"

namespace Radez::QV::UI {

ListOrder::ListOrder(std::string key, Kind kind) : key(std::move(key)), setting(std::make_shared<SortFilterSetting>()) {
  // What has no filter is left out of every list, and its choice is not read from the file.
  for (const Protocol::JobType job : {Protocol::JobType::DoubleSaber, Protocol::JobType::Lancer, Protocol::JobType::HeavyGunner})
    setting->AddJobTypeFiltersData(static_cast<std::int32_t>(job), true);
  if (kind == Kind::Weapon) setting->AddtRarityFiltersData(1, true);  // the plain weapons that everybody begins with
  // The member has to be named with this->, because the parameter of the same name has been moved
  // from.
  setting->Load(this->key);
  // Set after loading, so that the kind of list decides what is offered, whatever was stored.
  setting->EnabledParameterType = kind;
  setting->IsElementFiltersEnabled = setting->IsFavoriteFilterEnabled = kind == Kind::Hero;
  setting->IsJobTypeFiltersEnabled = kind != Kind::Accessory;
}

// The answer is applied before it is passed on, so a subscriber that rebuilds its list already
// finds the new order. The shared setting is changed in place, which also reaches those who hold
// it from Setting(), and the captured pointer keeps it alive while the popup is open.
Observable<Unit> ListOrder::Edit() const {
  return Popup::Show<Popup::SortFilterPopup>({*setting, key})
      .Do([setting = setting](const SortFilterSetting& edited) { setting->Apply(edited); })
      .AsUnit();
}

namespace Popup {

REGISTER(SortFilterPopup)

void SortFilterPopup::Initialize(const SortFilterInitializeData& data) {
  // Comes first, since the filters bound below are references into this member and the taps go on
  // using them.
  editing = data.Setting;
  BindFilters(elements, editing.IsElementFiltersEnabled, editing.ElementFilters, &SortFilterSetting::SetElementTypeEnable);
  BindFilters(jobs, editing.IsJobTypeFiltersEnabled, editing.JobTypeFilters, &SortFilterSetting::SetJobTypeEnable);
  BindFilters(rarities, editing.IsRarityFiltersEnabled, editing.RarityFilters, &SortFilterSetting::SetRarityEnable);
  for (const auto& [group, package] : {std::pair(&elements, SpritePackageHash::MarkElements), {&jobs, SpritePackageHash::JobMarkIcons}})
    for (const SelectableButton& each : group->buttons) {
      each.Source->SetSprite(SpritePackageManager::Instance().FindSprite(package, each.No));
      each.Source->SetEnabled(true);
    }
  RefreshFilters();
  BindOrder();

  favoriteRoot->SetActive(editing.IsFavoriteFilterEnabled);
  // Where favourites are not offered the flag is cleared, or a stored true would stay on with no
  // button to turn it off.
  editing.IsFavoriteFilter &= editing.IsFavoriteFilterEnabled;
  favoriteButton->SetIsOn(editing.IsFavoriteFilter);
  favoriteButton->OnValueChanged().Subscribe([this](bool isOn) { editing.IsFavoriteFilter = isOn; }).AddTo(Disposables());

  WhenClicked(resetButton, [this] {
    editing.RefreshefAllFilter();
    RefreshFilters();
  });
  // The key is copied into the handler, which runs long after this call and its data.
  WhenClicked(okButton, [this, key = data.Key] {
    editing.Save(key);
    AnswerWith(editing);
  });
}

// Wires one group of filter buttons to its filters. A group that is not offered is hidden and gets
// no handlers; its filters stay as they are.
void SortFilterPopup::BindFilters(const FilterGroup& group, bool isOffered, SortFilterSetting::Filters& filters, Tap tap) {
  group.root->SetActive(isOffered);
  if (!isOffered) return;
  for (const SelectableButton& each : group.buttons) {
    // A button without an entry in the filters is hidden. That also keeps it from being tapped,
    // and the tap reads its entry through Find without asking for null.
    each.Button->Host()->SetActive(filters.Has(each.No));
    WhenClicked(each.Button, [this, &filters, tap, no = each.No] {
      (editing.*tap)(no, !*filters.Find(no));
      // What the setter returns is not looked at. The covers are drawn anew from the filters and
      // show whatever it has left there.
      RefreshFilters();
    });
  }
}

void SortFilterPopup::RefreshFilters() const {
  const auto refresh = [](const FilterGroup& group, const SortFilterSetting::Filters& filters) {
    for (const SelectableButton& each : group.buttons) {
      const bool* isOn = filters.Find(each.No);
      // Covered when the entry is off or missing; only an entry that is true lifts the cover.
      each.Cover->SetEnabled(!isOn || !*isOn);
    }
  };
  refresh(elements, editing.ElementFilters);
  refresh(jobs, editing.JobTypeFilters);
  refresh(rarities, editing.RarityFilters);
}

void SortFilterPopup::BindOrder() {
  using enum SortFilterSetting::ParameterType;
  const auto kind = editing.EnabledParameterType;
  // Any kind other than Hero and Weapon gets the keys for accessories.
  const std::vector<int>& offered = kind == Hero ? heroParameters : kind == Weapon ? weaponParameters : accessoryParameters;
  // The place of a button in parameters is the id of its key. With three buttons and {0, 2}
  // offered, the first and the third are shown and the second is hidden.
  for (std::size_t id = 0; id < parameters.size(); ++id) parameters[id]->SetActive(std::ranges::count(offered, static_cast<int>(id)) > 0);

  // The stored choice is put into the group before anyone listens, so that the group's own earlier
  // tab is not written over it.
  sortButtonGroup->InitializeTab(editing.SortButtonId);
  sortButtonGroup->CurrentTabIndex().Subscribe([this](int id) { editing.SortButtonId = id; }).AddTo(Disposables());
  // Tab 1 stands for descending and tab 0 for ascending, here and in the handler below.
  orderButtonGroup->InitializeTab(editing.OrderByDesc ? 1 : 0);
  orderButtonGroup->CurrentTabIndex().Subscribe([this](int tab) { editing.OrderByDesc = tab != 0; }).AddTo(Disposables());
}

}  // namespace Popup
}  // namespace Radez::QV::UI
