#pragma once
#include "engine/ui/Graphic.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::SceneManagements {

// Lies over all screens and takes their touches while one makes room for another.
class ScreenInputFilter : public Engine::Component {
  FIELDS(ScreenInputFilter, (Ref<Engine::RaycastArea>, raycastArea))

public:
  static const Ref<ScreenInputFilter>& Instance();  // the latest, or none

  void OnCreated() override;
  void OnDestroyed() override;

  void ChangeFilter(bool isEnabled) { raycastArea->SetEnabled(isEnabled); }
};

}  // namespace Radez::QV::SceneManagements
