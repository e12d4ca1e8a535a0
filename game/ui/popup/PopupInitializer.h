#pragma once
#include "engine/ui/Canvas.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI::Popup {

// Stands on the layer that popups are opened on.
class PopupInitializer : public Engine::Component {
  FIELDS(PopupInitializer, (Ref<Engine::Transform>, root), (Ref<Engine::Canvas>, filterCanvas), (Ref<SceneObject>, filterImage))

public:
  void OnCreated() override;
};

}  // namespace Radez::QV::UI::Popup
