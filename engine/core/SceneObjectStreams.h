#pragma once
#include "engine/core/SceneObject.h"
#include "engine/reactive/Subject.h"

namespace Engine {

// Made for the few objects that somebody listens to.
struct SceneObject::Streams {
  Subject<Unit> enabled, disabled;
  struct Touches {
    Subject<Ref<Collider>> enter, stay, exit;
  };
  std::optional<Touches> touches;
  Touches& OwnTouches();
};

}  // namespace Engine
