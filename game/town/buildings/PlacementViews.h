#pragma once
// What the home shows of a plot. A tap on either does what the plot asks for.
#include "engine/ui/Canvas.h"
#include "engine/ui/controls/Button.h"
#include "game/town/Fwd.h"
#include "game/ui/icons/Icon.h"

namespace Radez::QV::Home {

// Loads the picture too: it appears when it has come.
void ShowPlacementIcon(const Ref<UI::Icons::IconView>& icon, const std::string& bundle);

// How far a building is: its picture, a gauge and the time that is left.
class ConstructionStatus : public Engine::Component {
  FIELDS(ConstructionStatus, (Ref<Engine::Button>, button), (Ref<UI::Icons::IconView>, icon), (Ref<Engine::Image>, gauge),
         (Ref<Engine::Label>, status))

public:
  void Initialize(const TownPlacementPtr& placement);

private:
  void RefreshStatusText(Engine::TimeSpan remaining) const;
};

// The name over a building, while the hero is near it.
class PlacementNameplate : public Engine::Component {
  FIELDS(PlacementNameplate, (Ref<Engine::Button>, button), (Ref<Engine::Label>, placementName), (Ref<Engine::CanvasGroup>, canvasGroup),
         (Ref<Engine::Graphic>, raycastArea), (Seconds, fadeDuration, 0.3))

public:
  void Initialize(TownPlacementPtr newPlacement);
  const TownPlacementPtr& TownPlacement() const { return placement; }
  void ChangeRaycastArea(bool isEnable) const { raycastArea->SetEnabled(isEnable); }
  void UpdatePosition(vec2 position) const { Transform()->SetLocalPosition(vec3(position, 0)); }

private:
  TownPlacementPtr placement;
  SubscriptionSlot fading;
};

}  // namespace Radez::QV::Home
