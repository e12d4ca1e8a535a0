#pragma once
// The screens in which the player picks from his equipment: one piece to grow, or several to part with.
#include "game/screens/heroes/details/SpecViews.h"
#include "game/screens/heroes/lists/EquipGrid.h"
#include "game/screens/heroes/lists/SortFilterPopup.h"
#include "game/screens/heroes/screens/HeroScreenBase.h"
#include "protocol/tables/Equips.h"

namespace Radez::QV::UI {

class PartyEditModel;
class WeaponStand;

// A sorted grid of weapons or of accessories, below the piece that was tapped last.
class EquipListScreenPresenter : public HeroScreenBase {
public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnEndMoveIn(bool isBack) override;
  Routine OnEndMoveOut(bool isBack) override;

protected:
  FIELDS(EquipListScreenPresenter, (EquipStatusView, equipStatusView), (EquipGridScrollerController, equipGridController),
         (Button, backButton), (Button, decideButton), (Button, sortFilterButton), (Button, expansionPossessionButton), (Text, sortLabel),
         (Text, nowPossessionNum), (Text, maxPossessionNum), (Ref<WeaponStand>, root), (Ref<Icons::IconView>, accessoryIcon),
         (Ref<SceneObject>, statusRoot), (Ref<Engine::RectTransform>, statusCard), (vec2, weaponCardSize, 296, 470),
         (vec2, accessoryCardSize, 296, 200), (Ref<SceneObject>, hint))
  using Equips = Models::RowList<Models::UserEquip>;

  // With nothing selected. Each key has an order of its own.
  void ChooseKind(bool weapons, const std::string& sortKey);
  // What is selected stays so, as far as it is still listed.
  void CreateCells();
  virtual void CreateEquip(const Models::RowPtr<Models::UserEquip>& equip);  // none shows nothing

  virtual Equips Listed(const Equips& owned) const { return owned; }
  virtual bool MarksEvolvable() const { return false; }
  virtual void OnTapped(const EquipGridColumn& column) = 0;
  virtual void OnSelectionChanged() { decideButton->SetInteractable(!selectedEquips.empty()); }
  virtual void Decide() = 0;

  bool isWeapon = true;
  std::vector<EquipGridColumn> selectedEquips;  // in the order of the taps

private:
  void ShowBoxSize() const;

  std::optional<ListOrder> order;
};

class EquipSelectScreenPresenter : public EquipListScreenPresenter {
  FIELDS(EquipSelectScreenPresenter, (Text, title))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;

private:
  Equips Listed(const Equips& owned) const override;
  bool MarksEvolvable() const override { return true; }
  void OnTapped(const EquipGridColumn& column) override;
  void Decide() override;
};

// Several, numbered, up to a limit. The player is asked about each that somebody wears.
class EquipDismantleScreenPresenter : public EquipListScreenPresenter {
public:
  Routine OnStartMoveIn(bool isBack) override;
  Routine OnStartMoveOut(bool isBack) override;

protected:
  FIELDS(EquipDismantleScreenPresenter, (std::size_t, maxSelected, 10), (Text, currentSelectedNumText), (Text, maxSelectedNumText),
         (Ref<PartyEditModel>, partyEditModel))

  Equips Selected() const;
  void OnSelectionChanged() override;
  virtual Observable<bool> AskAboutWorn(const Models::UserEquip& equip) const = 0;

private:
  void OnTapped(const EquipGridColumn& column) override;
};

class EquipSellScreenPresenter : public EquipDismantleScreenPresenter {
  FIELDS(EquipSellScreenPresenter, (Ref<TabGroup>, tabGroup), (Text, totalSellPriceGold), (Text, totalSellPricePoint))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;

private:
  void CreateEquip(const Models::RowPtr<Models::UserEquip>& equip) override;
  void OnSelectionChanged() override;
  Observable<bool> AskAboutWorn(const Models::UserEquip& equip) const override;
  void Decide() override;
};

// Weapons become materials.
class EquipExchangeScreenPresenter : public EquipDismantleScreenPresenter {
  FIELDS(EquipExchangeScreenPresenter, (Text, title))

public:
  void SetupScreen(bool isBack, const ScreenArgument& argument) override;
  Routine OnStartMoveIn(bool isBack) override;

private:
  Observable<bool> AskAboutWorn(const Models::UserEquip& equip) const override;
  void Decide() override;

  Protocol::ExchangeType selectedExchangeType = Protocol::ExchangeType::Enhancement;
};

}  // namespace Radez::QV::UI
