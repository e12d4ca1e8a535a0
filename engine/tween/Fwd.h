/*
 * Lets headers refer to the tween types without their full definitions.
 */
#pragma once
#include "engine/core/Fwd.h"

namespace Engine {
class Sequence;
class Tween;
class TweenAnimation;
class TweenPath;
class TweenValue;
enum class LoopKind : std::int32_t;
}  // namespace Engine
