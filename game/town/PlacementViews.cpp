/*
 * Fills the views that stand for a placement in the town and passes their clicks on to its Act.
 * The construction view also redraws its gauge and time at every tick of the TimeCounter.
 */
#include "game/town/PlacementViews.h"

#include "engine/data/Localization.h"
#include "game/foundation/time/TimeCounter.h"
#include "game/foundation/time/Times.h"

namespace Radez::QV::Home {

REGISTER(ConstructionStatus)
REGISTER(PlacementNameplate)

using TimeManagements::TimeCounter;
using TimeManagements::Times;

void ConstructionStatus::Initialize(TownPlacementPtr newPlacement) {
  // Must be set before the subscriptions, because StartWith calls Refresh at once, inside
  // Subscribe.
  placement = std::move(newPlacement);
  icon->SetTexture(placement->Icon());
  button->OnClick().Subscribe([this] { placement->Act(); }).AddTo(this);
  TimeCounter::Instance().TimeCountAsObservable().StartWith(Unit{}).Subscribe([this] { Refresh(); }).AddTo(this);
}

void ConstructionStatus::Refresh() const {
  const Engine::TimeSpan rest = Times::Future(placement->EndedAt());
  const Seconds whole = placement->EndedAt() - placement->StartedAt(), left = rest;
  // Of 100 seconds with 25 left, the gauge shows 0.75. Time that has run out counts as 0 and gives
  // 1, and a construction without duration is shown full instead of being divided by zero.
  gauge->SetFillAmount(whole > 0s ? static_cast<float>(1 - std::max(Seconds(0), left) / whole) : 1);
  remainingTime->SetText(left > 0s ? TimeCounter::Instance().GetTimeText(rest, TimeCounter::TextType::Remining)
                                   : Engine::Localize("Words/Done"));
}

void PlacementNameplate::Initialize(TownPlacementPtr newPlacement) {
  placement = std::move(newPlacement);
  placementName->SetText(placement->Name());
  button->OnClick().Subscribe([this] { placement->Act(); }).AddTo(this);
}

}  // namespace Radez::QV::Home
