#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV {

// Who carries the game's messages. What works across scenes travels globally, what concerns the present scene by its own broker, and
// what concerns one actor or gimmick by that object's.
struct Postman {
  static Broker& GlobalBroker();
  static Broker& SceneBroker();  // always the same one, which forgets its listeners when the scene unloads
  // Made on demand and kept until the scene unloads, also when the object goes earlier. None for an object that is gone.
  static std::shared_ptr<Broker> GetObjectBroker(const Ref<SceneObject>& object);
  // Never makes one.
  static std::shared_ptr<Broker> FindObjectBroker(const Ref<SceneObject>& object);
  // Ends the scene's and all objects' brokers: what still listens there hears nothing more, and is not told so.
  static void OnSceneUnloaded();
};

}  // namespace Radez::QV
