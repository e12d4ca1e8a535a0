/*
 * Looks after the walkable ground and the finish stage, each known through one shared record while
 * it lives. The ground is loaded from its baked data or made from the colliders, and the stage
 * hides its renderers when a battle starts.
 */
#include "game/world/maps/MapScenes.h"

#include "engine/navigation/Navigation.h"
#include "engine/render/Renderer.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/objects/Layers.h"

namespace Radez::QV::Maps {

REGISTER(WalkableMesh)
REGISTER(BattleFinishMapManager)

namespace {

struct LoadedScenes {
  Ref<WalkableMesh> Ground;
  ReactiveProperty<Ref<BattleFinishMapManager>> FinishMap{Ref<BattleFinishMapManager>()};
};

}  // namespace

void WalkableMesh::Bake() {
  Engine::Navigation::Bake(Layers::Mask(Layers::MapGround, Layers::GimmickWalkable),
                           Layers::Mask(Layers::MapCliff, Layers::MapBorder, Layers::MapFence));
}

void WalkableMesh::OnStarted() {
  // Set before any loading, so that OnDestroyed can tell whose ground is in use.
  Engine::Single<LoadedScenes>().Ground = this;
  if (!baked) return Bake();
  try {
    Engine::Navigation::Load(baked->File);
  } catch (const std::exception& damage) {
    // Damaged data is no reason to stop: the slower bake takes its place.
    Engine::Log::Warn("{} cannot be used, the ground is baked anew: {}", baked->Name(), damage.what());
    Bake();
  }
}

void WalkableMesh::OnDestroyed() {
  // If the next map's ground has already started, clearing here would wipe the new one.
  if (Engine::Single<LoadedScenes>().Ground == this) Engine::Navigation::Clear();
}

ReadOnlyProperty<Ref<BattleFinishMapManager>> BattleFinishMapManager::InstanceProperty() {
  return Engine::Single<LoadedScenes>().FinishMap;
}

void BattleFinishMapManager::SetRendererEnableAll(bool isShown) {
  for (const Ref<Engine::Renderer>& renderer : Renderers)
    if (renderer) renderer->SetEnabled(isShown);
}

void BattleFinishMapManager::OnCreated() {
  // Inactive children count too, or they would be missed when the stage is hidden or shown.
  if (Renderers.empty()) Renderers = GetComponentsInChildren<Engine::Renderer>(Engine::IncludeInactive);
  Engine::Single<LoadedScenes>().FinishMap.Set(this);
}

void BattleFinishMapManager::OnStarted() {
  Postman::SceneBroker().Receive<Events::Battle::BattleStart>().Subscribe([this] { SetRendererEnableAll(false); }).AddTo(this);
}

void BattleFinishMapManager::OnDestroyed() {
  if (Instance() == this) Engine::Single<LoadedScenes>().FinishMap.Set(nullptr);
}

}  // namespace Radez::QV::Maps
