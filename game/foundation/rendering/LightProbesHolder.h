#pragma once
#include "engine/render/Light.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Rendering {

// Remembers the measured light of a battle's first scene, which later ones replace, and puts it back: when the battle starts, or when the
// last blow has fallen.
class LightProbesHolder : public Engine::Component {
  FIELDS(LightProbesHolder, (bool, applyOnStart))

public:
  void OnCreated() override;
  void OnDestroyed() override { Engine::Destroy(kept); }

private:
  void Keep();
  Ref<Engine::LightProbes> kept;
};

// A shaft of light: a board that turns about its own up axis towards the eye.
class LightShaftBoard : public Engine::Component {
  FIELDS(LightShaftBoard)

public:
  void OnFrame() override;
};

}  // namespace Radez::QV::Rendering
