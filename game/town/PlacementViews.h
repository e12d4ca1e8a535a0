#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "game/town/TownController.h"

namespace Radez::QV::Home {

// How far a building is: its picture, a gauge and the time that is left.
class ConstructionStatus : public Engine::Component {
  FIELDS(ConstructionStatus, (Ref<Engine::RawImage>, icon), (Ref<Engine::Label>, remainingTime), (Ref<Engine::Image>, gauge),
         (Ref<Engine::Button>, button))

public:
  void Initialize(TownPlacementPtr placement);

private:
  void Refresh() const;

  TownPlacementPtr placement;
};

// The name over a building. It follows its place in the town.
class PlacementNameplate : public Engine::Component {
  FIELDS(PlacementNameplate, (Ref<Engine::Label>, placementName), (Ref<Engine::Button>, button))

public:
  void Initialize(TownPlacementPtr placement);
  const TownPlacementPtr& Placement() const { return placement; }
  void ChangeRaycastArea(bool isEnable) const {
    for (const Ref<Engine::Graphic>& area : button->GetComponents<Engine::Graphic>()) area->SetTakesTouches(isEnable);
  }
  void UpdatePosition(vec2 position) const { Transform()->SetLocalPosition(vec3(position, 0)); }

private:
  TownPlacementPtr placement;
};

}  // namespace Radez::QV::Home
