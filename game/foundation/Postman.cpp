/*
 * Holds the brokers in one shared table: a global one, a scene one and one per object. The getters
 * read from it, and OnSceneUnloaded renews all but the global one.
 */
#include "game/foundation/Postman.h"

#include "engine/core/Single.h"

namespace Radez::QV {
namespace {

struct Brokers {
  Broker global;
  std::optional<Broker> scene{std::in_place};
  std::unordered_map<Ref<SceneObject>, std::shared_ptr<Broker>> objects;
};
Brokers& All() { return Engine::Single<Brokers>(); }

}  // namespace

Broker& Postman::GlobalBroker() { return All().global; }

Broker& Postman::SceneBroker() { return *All().scene; }

std::shared_ptr<Broker> Postman::GetObjectBroker(const Ref<SceneObject>& object) {
  if (!object) return {};
  auto& broker = All().objects[object];
  if (!broker) broker = std::make_shared<Broker>();
  return broker;
}

std::shared_ptr<Broker> Postman::FindObjectBroker(const Ref<SceneObject>& object) {
  if (!object) return {};
  const auto& objects = All().objects;
  const auto found = objects.find(object);
  return found == objects.end() ? nullptr : found->second;
}

void Postman::OnSceneUnloaded() {
  // emplace builds the new broker in the old one's storage, so references handed out by
  // SceneBroker stay usable. The object table is emptied before the first Dispose, so a lookup
  // during disposal cannot disturb the loop.
  All().scene.emplace();
  // Components may have kept theirs.
  for (const auto& [object, broker] : std::exchange(All().objects, {})) broker->Dispose();
}

}  // namespace Radez::QV
