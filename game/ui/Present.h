#pragma once
#include "engine/core/Single.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// Where the one component of its class that there is can be found: `Present<LoadingUI>() = this;`
template <class T>
Ref<T>& Present() {
  struct Place {
    Ref<T> component;
  };
  return Engine::Single<Place>().component;
}

}  // namespace Radez::QV::UI
