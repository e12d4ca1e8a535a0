#pragma once
#include "engine/core/Object.h"
#include "engine/core/Single.h"

namespace Radez::QV {

// Where a component that a scene has once is found. It reads as none when that scene has gone.
template <class T>
Engine::Ref<T>& SceneSingle() {
  struct Place {
    Engine::Ref<T> Instance;
  };
  return Engine::Single<Place>().Instance;
}

}  // namespace Radez::QV
