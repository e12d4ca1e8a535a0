/*
 * Replaces the region on the map with a new one and bends its models as the curve changes. All
 * that `Place` makes is kept in `generatedObjects`, which both the next `Generate` and `Bend` go
 * through.
 */
#include "game/screens/worldmap/scenery/WorldGenerator.h"

#include "game/screens/worldmap/scenery/AreaInfo.h"

namespace Radez::QV::World {

void WorldGenerator::Generate(const Models::Region& region) {
  areaInfos.clear();
  for (const auto& object : std::exchange(generatedObjects, {})) Engine::Destroy(object);

  Place(region.SkySceneAssetBundleName(), skyRoot);
  Place(region.TerrainSceneAssetBundleName(), terrainRoot);
  vec3 position{0};
  for (const auto area : region.Areas()) {
    const auto settingData = Place(area->AssetBundleName(), areasRoot, position)->GetComponent<AreaSettingData>();
    settingData->GenerateAreaModel();
    // An area without levels still stands on the map and takes up its space, but gets no info. So
    // an index in `areaInfos` need not tell the position: if the second of three areas is empty,
    // the second info belongs to the one at z = -600.
    if (area->AreaLevels().empty())
      Engine::Log::Warn("The area {} has no levels", area->Id);
    else
      areaInfos.push_back(std::make_shared<AreaInfo>(area, settingData, eye));
    position.z -= AreaSpace;
  }
  fog->SetLocalPosition(position);
}

Ref<SceneObject> WorldGenerator::Place(const std::string& bundleName, const Ref<Engine::Transform>& parent, vec3 position) {
  const auto original = AssetManagements::AssetBundleManager::Instance().Loaded<SceneObject>(bundleName);
  if (!original) throw std::runtime_error("The world map lacks " + bundleName);
  const Ref<SceneObject> object = generatedObjects.emplace_back(Engine::Instantiate(original, parent));
  object->Transform()->SetLocalPosition(position);
  return object;
}

// The hero stands below an area too, and keeps the looks that are his own.
void WorldGenerator::Bend(float curveRate) const {
  for (const auto& object : generatedObjects) BendModel(*object, curveRate);
  BendModel(*fog->Host(), curveRate);
}

void BendModel(const SceneObject& model, float curveRate) {
  Engine::PropertyBlock block;
  // Inactive renderers are included, so that one switched on later already has the present curve.
  for (const auto& renderer : model.GetComponentsInChildren<Engine::MeshRenderer>(Engine::IncludeInactive)) {
    renderer->GetPropertyBlock(block);
    block.SetFloat(Engine::ShaderProperty::Bend, curveRate);
    renderer->SetPropertyBlock(block);
  }
}

}  // namespace Radez::QV::World
