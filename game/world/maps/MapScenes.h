#pragma once
// What stands at the roots of the two scenes that are loaded beside a map's own: its collision scene and its finish scene.
#include "game/foundation/EngineNames.h"

namespace Engine {
class BakedGround;
class Renderer;
}  // namespace Engine

namespace Radez::QV::Maps {

// Gives those who plan their way the ground of this map, as long as it lives.
class WalkableMesh : public Engine::Component {
  FIELDS(WalkableMesh, (Ref<Engine::BakedGround>, baked))  // without it the mesh is made at the start, which a player would notice

public:
  // From the colliders that stand now. Boxes and walls come and go: they carry obstacles instead.
  static void Bake();

  void OnStarted() override;
  void OnDestroyed() override;
};

// The little stage on which the winning hero is shown. It is loaded with the map, and unseen until then.
class BattleFinishMapManager : public Engine::Component {
  FIELDS(BattleFinishMapManager, (std::vector<Ref<Engine::Transform>>, locators),
         (std::vector<Ref<Engine::Renderer>>, Renderers))  // left out: all below this object

public:
  static Ref<BattleFinishMapManager> Instance() { return InstanceProperty().Value(); }
  static ReadOnlyProperty<Ref<BattleFinishMapManager>> InstanceProperty();

  const std::vector<Ref<Engine::Transform>>& Locators() const { return locators; }  // where the hero may stand
  void SetRendererEnableAll(bool isShown);

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;
};

}  // namespace Radez::QV::Maps
