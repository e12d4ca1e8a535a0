#pragma once
#include "game/data/quests/Worlds.h"
#include "game/foundation/EngineNames.h"
#include "game/screens/worldmap/Fwd.h"

namespace Radez::QV::World {

// Builds a region from its bundles, which have been loaded: sky, sea of clouds, and its areas one behind the other, with fog behind the
// last.
class WorldGenerator {
  FIELDS(WorldGenerator, (Ref<Engine::Transform>, terrainRoot), (Ref<Engine::Transform>, skyRoot), (Ref<Engine::Transform>, areasRoot),
         (Ref<Engine::Transform>, fog), (Ref<Engine::Transform>, eye))

public:
  static constexpr float AreaSpace = 300;

  // In place of the region before. Raises when a bundle is not there.
  void Generate(const Models::Region& region);
  void Bend(float curveRate) const;

  const std::vector<AreaInfoPtr>& GeneratedAreaInfos() const { return areaInfos; }

private:
  Ref<SceneObject> Place(const std::string& bundleName, const Ref<Engine::Transform>& parent, vec3 position = {});

  std::vector<Ref<SceneObject>> generatedObjects;
  std::vector<AreaInfoPtr> areaInfos;
};

// The farther from the eye, the lower all that stands below the object is drawn.
void BendModel(const SceneObject& model, float curveRate);

}  // namespace Radez::QV::World
