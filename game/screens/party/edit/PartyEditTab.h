#pragma once
// The three lists from which a party is filled.
#include "game/screens/heroes/lists/EquipGrid.h"
#include "game/screens/heroes/lists/HeroGrid.h"
#include "game/screens/heroes/lists/SortFilterPopup.h"
#include "game/screens/party/model/PartyEditModel.h"

namespace Radez::QV::UI {

enum class PartyEditTabType : std::int32_t { Hero, Weapon, Accessory };

class PartyEditTab : public TabView {
  FIELDS(PartyEditTab, (Ref<Engine::Button>, sortFilterButton), (Ref<Engine::Label>, sortLabel), (Ref<Engine::Label>, nowPossessionNum),
         (std::string, sortFilterSettingName))

public:
  // At each entry of the screen. What is lifted from the list moves about inside the root; the bindings go into the bag.
  virtual void Initialize(const Ref<PartyEditModel>& edited, const Ref<SceneObject>& screenRoot, Subscriptions& whileShown) = 0;
  virtual void RefreshScrollerCells() = 0;  // marks what is in the party

protected:
  void Begin(const Ref<PartyEditModel>& edited, ListOrder::Kind kind, std::size_t ownedCount, Subscriptions& whileShown);
  virtual void RefreshGridController() = 0;

  Ref<PartyEditModel> model;
  std::optional<ListOrder> order;
};

class HeroPartyEditTab : public PartyEditTab {
  FIELDS(HeroPartyEditTab, (HeroGridScrollerController, heroGridController))

public:
  void Initialize(const Ref<PartyEditModel>& edited, const Ref<SceneObject>& screenRoot, Subscriptions& whileShown) override;
  void RefreshScrollerCells() override;
  HeroGridScrollerController& HeroGridController() { return heroGridController; }

protected:
  void RefreshGridController() override;
};

class EquipPartyEditTab : public PartyEditTab {
  FIELDS(EquipPartyEditTab, (EquipGridScrollerController, equipGridController), (Ref<Engine::Label>, maxPossessionNum),
         (Ref<Engine::Button>, expansionPossessionButton), (Ref<Engine::Image>, possessionMarkIcon), (bool, isWeapon))

public:
  void Initialize(const Ref<PartyEditModel>& edited, const Ref<SceneObject>& screenRoot, Subscriptions& whileShown) override;
  void RefreshScrollerCells() override;

protected:
  void RefreshGridController() override;

private:
  Models::RowList<Models::UserEquip> Owned() const;
  void ShowCapacity() const;
};

}  // namespace Radez::QV::UI
