#include "engine/physics/Body.h"

#include "engine/core/Single.h"
#include "engine/core/Transform.h"

namespace Engine {

REGISTER(Body)

namespace {
// Asked for each collider in each step, so not searched among the components.
struct MovableObjects {
  std::unordered_set<const SceneObject*> all;
};
}  // namespace

void Body::OnCreated() { Single<MovableObjects>().all.insert(Host()); }
void Body::OnDestroyed() { Single<MovableObjects>().all.erase(Host()); }

SceneObject* Body::ObjectOf(const SceneObject& part) {
  const auto& movable = Single<MovableObjects>().all;
  for (const Engine::Transform* place = part.Transform(); place; place = place->Parent())
    if (movable.contains(place->Host())) return place->Host();
  return nullptr;
}

}  // namespace Engine
