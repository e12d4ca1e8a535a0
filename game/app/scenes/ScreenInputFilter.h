#pragma once
#include "engine/ui/Graphic.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::SceneManagements {

// Lies over all screens and takes their touches while one makes room for another. Until the old one has gone it takes those of header and
// footer as well: of two ways out the first counts.
class ScreenInputFilter : public Engine::Component {
  FIELDS(ScreenInputFilter, (Ref<Engine::RaycastArea>, raycastArea), (Ref<Engine::RaycastArea>, menuArea))

public:
  static const Ref<ScreenInputFilter>& Instance();  // the latest, or none

  void OnCreated() override;
  void OnDestroyed() override;

  void ChangeFilter(bool isEnabled) { raycastArea->SetEnabled(isEnabled); }
  void ChangeMenuFilter(bool isEnabled) { menuArea->SetEnabled(isEnabled); }
};

}  // namespace Radez::QV::SceneManagements
