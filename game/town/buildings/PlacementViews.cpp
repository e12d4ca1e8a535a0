/*
 * Ties two widgets to a plot: one follows the work on it, the other the hero's distance. Each
 * reads the fixed parts, such as picture or name, once in Initialize and leaves the rest to
 * subscriptions that end with the component. Taps on both go through the same helper to the plot's
 * ExecutePlacementAction.
 */
#include "game/town/buildings/PlacementViews.h"

#include "engine/data/Localization.h"
#include "engine/ui/UiTweens.h"
#include "game/foundation/time/TimeCounter.h"
#include "game/town/buildings/TownPlacement.h"
#include "game/ui/icons/Pictures.h"

namespace Radez::QV::Home {

REGISTER(ConstructionStatus)
REGISTER(PlacementNameplate)

namespace {

void ActOnTaps(const Ref<Engine::Button>& button, const TownPlacementPtr& placement) {
  // Of the taps within half a second only the first counts, so a double tap acts once.
  button->OnClick().ThrottleFirst(500ms).Subscribe([placement] { placement->ExecutePlacementAction(); }).AddTo(button);
}

}  // namespace

void ShowPlacementIcon(const Ref<UI::Icons::IconView>& icon, const std::string& bundle) {
  const auto info = UI::Icons::IconInfo::TownPlacementIconInfo(bundle);
  icon->Icon().SetupBasicParts(info);
  UI::LoadPictures({info}).Subscribe().AddTo(icon);
}

void ConstructionStatus::Initialize(const TownPlacementPtr& placement) {
  ShowPlacementIcon(icon, placement->IconBundle());
  Engine::Watch(this, [placement] {
    return placement->RemainingTime();
  }).Subscribe([this](Engine::TimeSpan remaining) {
      RefreshStatusText(remaining);
    }).AddTo(this);
  placement->Progress().Subscribe([this](float progress) { gauge->SetFillAmount(progress); }).AddTo(this);
  ActOnTaps(button, placement);
}

void ConstructionStatus::RefreshStatusText(Engine::TimeSpan remaining) const {
  using TimeManagements::TimeCounter;
  // No time left also covers a plot without any work, since RemainingTime is 0 for it too.
  status->SetText(remaining > 0s ? TimeCounter::Instance().GetTimeText(remaining, TimeCounter::TextType::Time)
                                 : Engine::Localize("Words/Done"));
}

void PlacementNameplate::Initialize(TownPlacementPtr newPlacement) {
  placement = std::move(newPlacement);
  // Starts unseen, so that a hero who is already near makes it fade in.
  canvasGroup->SetAlpha(0);
  placementName->SetText(placement->Placement()->Name);
  ActOnTaps(button, placement);
  placement->IsInsideDetectionRange()
      .Subscribe([this](bool isNear) {
        // One that is not seen lets the finger through to the town.
        button->SetInteractable(isNear);
        canvasGroup->SetBlocksTouches(isNear);
        // The slot keeps one fade: when the hero turns back at the edge, the new fade takes the
        // place of the running one.
        FadeTo(canvasGroup, isNear ? 1 : 0, fadeDuration).BoundTo(fading);
      })
      .AddTo(this);
}

}  // namespace Radez::QV::Home
