#pragma once
#include "game/foundation/EngineNames.h"
#include "game/foundation/QVEvent.h"

namespace Radez::QV::UI {

// Of the scene: the stage behind a screen darkens, or brightens again. The index is that of the camera's setting for it.
struct BackgroundColorChange : QVEvent<BackgroundColorChange, std::int32_t, bool> {
  PARAMETERS(Index, IsStart)
};

// A stage that turns. Its scenery stands in rings around it, and only what faces the viewer is there.
class BGRotater : public Engine::Component {
  using Ring = std::vector<Ref<SceneObject>>;
  FIELDS(BGRotater, (Seconds, rotateDuration, 60), (Ref<Engine::Transform>, rotateBG), (Ref<Engine::Transform>, rotateEffect), (Ring, blds),
         (Ring, grounds), (Ring, spotlights), (Ring, effects))

public:
  void OnCreated() override;
  void OnFrame() override;

private:
  void Show(const Ring& ring, int& shownIndex, int count) const;

  int bldIndex = -1, groundIndex = -1, spotlightIndex = -1, effectIndex = -1;
};

}  // namespace Radez::QV::UI
