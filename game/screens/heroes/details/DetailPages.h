/*
 * Lays out the pages as a chain: the scroller controller takes a DetailModel, each cell's data
 * names a page type and points at the model, and the cell view holds a sub-view for the hero and
 * one for his equipment. Each sub-view has a plain status struct with a static Of that takes the
 * model, so reading the model is kept apart from writing the labels. The model is shared as const,
 * so pages can point at the same one.
 */
#pragma once
// All about one hero, on two pages: himself, and what he carries. A copy of templates/heroes/DetailPages.
#include "game/screens/heroes/details/DetailModels.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/lists/PagedScrollerControllerBase.h"

namespace Radez::QV::UI {

class DetailHeroSubView : public Engine::Component {
public:
  // A stat, and what it is made of.
  struct Parameter {
    int DefaultValue = 0, AwakenValue = 0, WeaponValue = 0;
    std::optional<int> TownValue;  // of other players' towns nothing is told
    // A town value that is not told counts as 0 here: 100 + 20 + 30 without one gives 150, the
    // same as with a town value of 0. To tell the two cases apart, look at TownValue itself.
    int SumValue() const { return DefaultValue + AwakenValue + WeaponValue + TownValue.value_or(0); }
  };
  struct HeroStatusData {
    static HeroStatusData Of(const DetailModel& model);

    Models::RowPtr<Models::HeroEvolution> Stage;
    std::string IconName, Name;
    int Level = 0, Awake = 0;
    Parameter Attack = {}, Defense = {}, Blast = {}, Smash = {}, Hp = {};
  };
  struct ParameterView {
    using Text = Ref<Engine::Label>;
    FIELDS(ParameterView, (Text, defaultValue), (Text, awakenValue), (Text, weaponValue), (Text, townValue), (Text, sumValue))
    void SetData(const Parameter& parameter) const;
  };

private:
  using Text = Ref<Engine::Label>;
  FIELDS(DetailHeroSubView, (Ref<Icons::IconView>, iconView), (Text, characterName), (Text, rarity), (Text, sex), (Text, bodySize),
         (Text, parameterType), (Text, level), (Text, awake), (Ref<Engine::Button>, activeSkillButton), (Text, activeSkillCount),
         (Ref<Engine::Button>, passiveSkillButton), (Text, passiveSkillCount), (Ref<SceneObject>, townRoot), (ParameterView, attackView),
         (ParameterView, defenseView), (ParameterView, blastView), (ParameterView, smashView), (ParameterView, hpView))

public:
  void SetData(const DetailModel& model);

private:
  SubscriptionSlot skillTaps;
};

class DetailEquipSubView : public Engine::Component {
public:
  struct Piece {
    Models::RowPtr<Models::EquipEvolution> Stage;  // none: nothing is carried there
    int Level = 0, Awake = 0;
  };
  struct EquipStatusData {
    static EquipStatusData Of(const DetailModel& model);
    // The two pieces are independent: either can have an empty Stage while the other is filled, so
    // Stage has to be tested before it is read.
    Piece Weapon, Accessory;
  };
  struct EquipParameterView {
    using Text = Ref<Engine::Label>;
    FIELDS(EquipParameterView, (Ref<SceneObject>, root), (Ref<Icons::IconView>, iconView), (Text, equipName), (Text, rarity),
           (Ref<SceneObject>, levelRoot), (Text, level), (Text, awake), (Ref<Engine::Button>, skillButton), (Text, skillCount))
    void SetData(const Piece& piece) const;
  };

private:
  FIELDS(DetailEquipSubView, (EquipParameterView, weaponView), (EquipParameterView, accessoryView))

public:
  void SetData(const DetailModel& model);

private:
  SubscriptionSlot skillTaps;
};

struct HeroDetailCellData {
  enum class DetailType : std::uint8_t { Character, Equip };
  DetailType Type;
  // Keeps the model alive for as long as some cell data holds it, and const keeps one page from
  // changing what another shows.
  std::shared_ptr<const DetailModel> Model;
};

class HeroDetailCellView : public ScrollerCellViewBase {
  FIELDS(HeroDetailCellView, (Ref<DetailHeroSubView>, heroStatusView), (Ref<DetailEquipSubView>, equipStatusView))

public:
  void SetData(const HeroDetailCellData& page) const;
};

class HeroDetailScrollerController : public PagedScrollerControllerBase<HeroDetailCellView, HeroDetailCellData> {
public:
  // Takes the model by value, so the caller's own stays usable: HeroDetailPopup goes on reading
  // its copy after this call.
  void Show(DetailModel model, bool hasEquipPage);
  // Static, so the names need only a model and no laid-out pages; HeroDetailPopup joins them to
  // the bundles of the mannequin and loads them all in one request.
  static std::vector<std::string> IconNames(const DetailModel& model);  // the pictures on its pages
};

}  // namespace Radez::QV::UI
