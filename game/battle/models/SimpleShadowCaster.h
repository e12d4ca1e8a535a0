#pragma once
#include "game/foundation/rendering/RendererHolder.h"

namespace Radez::QV::Battle {

// Keeps a soft blob on the ground below a model, as large as its shadow locator. Above a hole, or while the model is hidden, there is none.
class SimpleShadowCaster : public Engine::Component {
  FIELDS(SimpleShadowCaster)

public:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  void OnDestroyed() override;

private:
  Ref<Engine::Transform> projectionReferencePoint;
  Ref<Engine::Transform> shadow;
  Ref<Rendering::RendererHolder> characterRenderers;
  std::vector<Ref<Engine::Renderer>> shadowRenderers;
};

}  // namespace Radez::QV::Battle
