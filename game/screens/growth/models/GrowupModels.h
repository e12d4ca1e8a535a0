#pragma once
// The materials that the player has chosen for an enhancement or an awakening, and what would come of them. A model is made anew each
// time its tab opens.
#include "game/foundation/EngineNames.h"
#include "game/screens/growth/models/Grower.h"

namespace Radez::QV::UI {

// A material that suits, and how many of it are chosen.
struct GrowupItem {
  std::int64_t MaxAmout() const;

  Models::RowPtr<Models::Item> Item;
  Models::RowPtr<Models::UserItem> UserItem;  // none when the player has never had it
  std::int64_t Value = 0;                     // of one unit: experience with its bonus, or awakening levels
  ReactiveProperty<std::int64_t> Amount{0};
};

class GrowupModel {
public:
  virtual ~GrowupModel() = default;

  // Within what the player has. Nothing more can be added once the last level is reached.
  void ChangeAmount(const Models::UserItem& userItem, std::int64_t change);
  void ResetItems();

  const Grower& Base() const { return base; }
  const std::vector<GrowupItem>& GrowupItems() const { return growupItems; }  // in the order of the list
  std::vector<GrowupItem> ChosenItems() const;

  ReadOnlyProperty<bool> IsSelectAnyItem() const { return isSelectAnyItem; }
  ReadOnlyProperty<bool> CanAddItem() const { return canAddItem; }
  ReadOnlyProperty<std::int64_t> TotalGoldCost() const { return totalGoldCost; }
  ReadOnlyProperty<bool> CanPayGold() const { return canPayGold; }

protected:
  GrowupModel(Grower base, std::vector<GrowupItem> items) : base(std::move(base)), growupItems(std::move(items)) {}

  // None: it cannot be paid for.
  virtual std::optional<std::int64_t> GoldFor(std::int64_t /*units*/) const { return 0; }
  // With the value of all that is chosen.
  virtual void OnRefreshModel(std::int64_t value) = 0;

  ReactiveProperty<bool> canAddItem{true};

private:
  void Refresh();

  Grower base;
  std::vector<GrowupItem> growupItems;
  ReactiveProperty<bool> isSelectAnyItem{false}, canPayGold{true};
  ReactiveProperty<std::int64_t> totalGoldCost{0};
};

// Its list has what the player owns: first what brings a bonus, then the rarer.
class EnhanceModel : public GrowupModel {
public:
  struct RefreshExpParameter {
    bool IsLevelChange, IsIncrease;  // neither at the last level
    std::int32_t StackExp;           // counted from the start of the present level
    float RateOfExp;                 // within the expected one
  };

  explicit EnhanceModel(const Grower& base);

  ReadOnlyProperty<std::int32_t> NextLevel() const { return nextLevel; }
  Observable<RefreshExpParameter> OnChangeExpAsObservable() const { return onChangeExp; }

private:
  std::optional<std::int64_t> GoldFor(std::int64_t units) const override;
  void OnRefreshModel(std::int64_t value) override;

  ReactiveProperty<std::int32_t> nextLevel;
  std::int32_t expectedStackExp;
  Subject<RefreshExpParameter> onChangeExp;
};

// Its list has all that awakens this very hero or piece, owned or not.
class AwakenModel : public GrowupModel {
public:
  explicit AwakenModel(const Grower& base);

  // A material that is worth several levels may lead beyond the last.
  ReadOnlyProperty<std::int64_t> AwakenLevel() const { return awakenLevel; }

private:
  void OnRefreshModel(std::int64_t value) override;

  ReactiveProperty<std::int64_t> awakenLevel;
};

}  // namespace Radez::QV::UI
