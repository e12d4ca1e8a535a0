#pragma once
// Parting with equipment, for gold or for materials: the choice between them, the last question, and what has come of it.
#include "game/screens/growth/GrowupPopup.h"
#include "protocol/records/Equips.h"
#include "protocol/tables/Equips.h"

namespace Radez::QV::UI {

class PartyEditModel;

struct SellPrice {
  static SellPrice Of(const Models::UserEquip& equip);
  static SellPrice Of(const Models::RowList<Models::UserEquip>& equips);

  std::uint64_t Gold = 0, AwakeSellPoint = 0;
};

// Weapon by weapon; the same material may come several times.
Models::RowList<Models::EquipExchange> YieldOf(const Models::RowList<Models::UserEquip>& weapons, Protocol::ExchangeType type);

struct ExchangeTerms {
  static std::string Title(Protocol::ExchangeType type);
  static std::string Material(Protocol::ExchangeType type);
};

namespace Popup {

// Leads to the screen for what was chosen, once it has closed.
class EquipExchangeTypeSelectPopup : public PopupOf<PopupInitializeBaseData, std::optional<Protocol::ExchangeType>> {  // none: gold
  FIELDS(EquipExchangeTypeSelectPopup, (Ref<Engine::Button>, enhanceMaterialButton), (Ref<Engine::Button>, awakenMaterialButton),
         (Ref<Engine::Button>, goldButton))

public:
  static void Open();

protected:
  void Initialize(const PopupInitializeBaseData& data) override;
};

struct DismantleInitializeData : PopupInitializeBaseData {
  // For gold.
  DismantleInitializeData(const Ref<UI::PartyEditModel>& model, Models::RowList<Models::UserEquip> equips);
  // For materials.
  DismantleInitializeData(const Ref<UI::PartyEditModel>& model, Models::RowList<Models::UserEquip> weapons, Protocol::ExchangeType type);

  Ref<UI::PartyEditModel> PartyEditModel;  // through which they are taken off
  Models::RowList<Models::UserEquip> SelectedEquips;
  Protocol::ExchangeType ExchangeType{};
};

// Shows the pieces and warns of precious ones. On the player's word it takes them off all parties, and then gives them away.
class DismantlePopup : public SendingPopup<DismantleInitializeData> {
protected:
  FIELDS(DismantlePopup, (Ref<Engine::Button>, decideButton), (Ref<PopupGrowupItems>, itemsRoot), (Ref<Engine::Label>, description),
         (Ref<SceneObject>, cautionRoot), (Ref<SceneObject>, levelText), (Ref<SceneObject>, highRarityText),
         (Ref<SceneObject>, awakeLevelText))

  void Initialize(const DismantleInitializeData& data) override;
  // One value when they are gone.
  virtual Observable<Unit> Send(const std::vector<std::uint64_t>& userEquipIds) const = 0;
  virtual std::function<void()> Result() const = 0;  // opens its popup, when this one is no more

  std::optional<DismantleInitializeData> initializeData;

private:
  Routine Dismantle();
};

class EquipSellPopup : public DismantlePopup {
  FIELDS(EquipSellPopup, (Ref<Engine::Label>, sellPrice), (Ref<Engine::Label>, sellPoint))

private:
  void Initialize(const DismantleInitializeData& data) override;
  Observable<Unit> Send(const std::vector<std::uint64_t>& userEquipIds) const override;
  std::function<void()> Result() const override;
};

class EquipExchangePopup : public DismantlePopup {
  FIELDS(EquipExchangePopup, (Ref<Engine::Label>, title), (Ref<PopupGrowupItems>, itemsRoot2))

private:
  void Initialize(const DismantleInitializeData& data) override;
  Observable<Unit> Send(const std::vector<std::uint64_t>& userEquipIds) const override;
  std::function<void()> Result() const override;
};

struct EquipSellResultInitializeData : PopupInitializeBaseData {
  explicit EquipSellResultInitializeData(SellPrice price) : PopupInitializeBaseData("Equip", "EquipSellResult"), Price(price) {
    IgnoreOpenSE();
  }

  SellPrice Price;
};

class EquipSellResultPopup : public PopupOf<EquipSellResultInitializeData> {
  FIELDS(EquipSellResultPopup, (Ref<Engine::Label>, gold), (Ref<Engine::Label>, awakePoint))

protected:
  void Initialize(const EquipSellResultInitializeData& data) override;
};

struct EquipExchangeResultInitializeData : PopupInitializeBaseData {
  EquipExchangeResultInitializeData(Models::RowList<Models::EquipExchange> items, Protocol::ExchangeType type)
      : PopupInitializeBaseData("Equip", "EquipExchangeResult"), Items(std::move(items)), ExchangeType(type) {}

  Models::RowList<Models::EquipExchange> Items;
  Protocol::ExchangeType ExchangeType;
};

class EquipExchangeResultPopup : public PopupOf<EquipExchangeResultInitializeData> {
  FIELDS(EquipExchangeResultPopup, (Ref<Engine::Label>, description), (Ref<PopupGrowupItems>, itemsRoot))

protected:
  void Initialize(const EquipExchangeResultInitializeData& data) override;
};

}  // namespace Popup
}  // namespace Radez::QV::UI
