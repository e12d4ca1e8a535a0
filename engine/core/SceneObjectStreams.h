#pragma once
#include "engine/core/SceneObject.h"
#include "engine/reactive/Subject.h"

namespace Engine {

// Made for the few objects that somebody listens to.
struct SceneObject::Streams {
  Subject<Unit> enabled, disabled;
};

}  // namespace Engine
