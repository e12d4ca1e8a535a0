#include "game/app/bundles/AssetReferenceData.h"

#include "game/foundation/time/Times.h"

namespace Radez::QV::AssetManagements {

bool AssetReferenceData::IsValid() const {
  return isValid && std::ranges::all_of(cacheObjects, [](const Ref<Engine::Object>& object) { return static_cast<bool>(object); });
}

void AssetReferenceData::DestroyCache() {
  for (const Ref<Engine::Object>& object : std::exchange(cacheObjects, {})) Engine::Destroy(object);
  keeper = nullptr;
}

AssetBundleReferenceData::AssetBundleReferenceData(Source source, Engine::Scene scene)
    : AssetReferenceData([&] {
        const std::vector<Ref<SceneObject>> roots = scene.RootObjects();
        return Objects(roots.begin(), roots.end());
      }()),
      source(std::move(source)),
      scene(scene),
      sceneName(scene.Name()) {}

bool AssetBundleReferenceData::IsExpired() const { return source.ExpiredAt.Ticks > 0 && TimeManagements::Times::IsPast(source.ExpiredAt); }

}  // namespace Radez::QV::AssetManagements
