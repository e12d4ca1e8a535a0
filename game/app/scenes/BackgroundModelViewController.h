#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::SceneManagements {

// The model behind the screens of the town, the heroes, the arena and the gachas: each scene shows its own. Stands in a scene that is never
// unloaded.
class BackgroundModelViewController : public Engine::Component {
  FIELDS(BackgroundModelViewController, (Ref<SceneObject>, homeSceneModelRoot), (Ref<SceneObject>, heroSceneModelRoot),
         (Ref<SceneObject>, arenaSceneModelRoot), (Ref<SceneObject>, gachaSceneModelRoot))

public:
  void OnCreated() override;
  void Refresh(std::string_view sceneName);
};

}  // namespace Radez::QV::SceneManagements
