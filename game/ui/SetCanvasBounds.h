#pragma once
#include "engine/ui/RectTransform.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// Keeps a panel within the part of the screen that no rounding or camera covers.
class SetCanvasBounds : public Engine::Component {
  FIELDS(SetCanvasBounds, (Ref<Engine::RectTransform>, panel))

public:
  void OnCreated() override;
  void OnFrame() override;

private:
  void Apply(const Engine::Rect& area);
  Engine::Rect lastSafeArea;
};

}  // namespace Radez::QV::UI
