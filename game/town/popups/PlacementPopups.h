#pragma once
// What a plot is, and the questions before it costs something. Whoever opens one has seen to the town's limits; the server sets the price.
#include "game/town/popups/TownBuffViews.h"
#include "game/town/popups/TownPopupController.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::Home {

// In the colour of danger while it is too much, or too little.
void MarkShortage(const Ref<Engine::Label>& text, bool isShort);

// A price, with a warning while the player cannot pay it.
struct TownCostView {
  FIELDS(TownCostView, (Ref<Engine::Label>, value), (Ref<SceneObject>, caution))
  void Show(std::uint32_t cost, bool isShort) const;
};

// Name, picture, description and buffs.
class TownPlacementDetailPopup : public UI::Popup::PopupOf<TownPopupInitializeData> {
  FIELDS(TownPlacementDetailPopup, (Ref<UI::Icons::IconView>, icon), (Ref<Engine::Label>, placementName), (Ref<Engine::Label>, level),
         (Ref<Engine::Label>, description), (Ref<TownPlacementBuffView>, statusView))

protected:
  void Initialize(const TownPopupInitializeData& data) override;
  void Describe(const TownPlacementPtr& shown, const Models::RowPtr<Models::PlacementLevel>& atLevel);

  TownPlacementPtr placement;
};

// The same of the level that work would reach, with what that takes.
class TownConstructionCheckPopup : public TownPlacementDetailPopup {
protected:
  FIELDS(TownConstructionCheckPopup, (Ref<Engine::Button>, startButton), (Ref<Engine::Label>, timeRequired), (TownCostView, goldCost),
         (TownCostView, manaCost), (Ref<Engine::Label>, rankCaution))

  void Initialize(const TownPopupInitializeData& data) override;
  Routine Start(Observable<Protocol::ResponseBase> answer, std::string toast);
};

class TownBuildCheckPopup : public TownConstructionCheckPopup {
  FIELDS(TownBuildCheckPopup)

protected:
  void Initialize(const TownPopupInitializeData& data) override;
};

class TownEnhanceCheckPopup : public TownConstructionCheckPopup {
  FIELDS(TownEnhanceCheckPopup, (Ref<UI::Icons::IconView>, nowIcon), (Ref<Engine::Label>, nowLevel))

protected:
  void Initialize(const TownPopupInitializeData& data) override;
};

// Ends work for jewels. When the time runs out meanwhile, it only completes it.
class TownWaitShorteningCheckPopup : public TownPlacementDetailPopup {
  FIELDS(TownWaitShorteningCheckPopup, (Ref<Engine::Button>, doneButton), (Ref<Engine::Label>, doneButtonText),
         (Ref<Engine::Label>, header), (Ref<Engine::Label>, remainingTime), (Ref<Engine::Image>, remainingTimeGauge),
         (Ref<Engine::Label>, notice), (TownCostView, cost))

protected:
  void Initialize(const TownPopupInitializeData& data) override;

private:
  bool IsNonJewel() const;
  void RefreshRemainingTime(Engine::TimeSpan remaining) const;
  Routine Done();
};

// One more carpenter, for jewels.
class TownIncreaseConstructionCountPopup : public UI::Popup::PopupOf<TownPopupInitializeData> {
  struct Value {
    FIELDS(Value, (Ref<Engine::Label>, now), (Ref<Engine::Label>, max))
    void Show(std::uint8_t amount) const;
  };
  FIELDS(TownIncreaseConstructionCountPopup, (Ref<Engine::Button>, increaseButton), (Value, from), (Value, to), (TownCostView, cost))

protected:
  void Initialize(const TownPopupInitializeData& data) override;

private:
  void CheckCost();
  Routine OnIncrease();

  bool isNonJewel = false;
};

}  // namespace Radez::QV::Home
