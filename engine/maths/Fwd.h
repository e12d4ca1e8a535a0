#pragma once
// The types of engine/maths by name, and what content makes of GLM's.
#include <cstdint>
#include <glm/fwd.hpp>

#include "engine/core/Fields.h"

namespace Engine {

using glm::mat4;
using glm::quat;
using glm::vec2;
using glm::vec3;
using glm::vec4;

struct Bounds;
struct Colour;
struct Curve;
struct Rect;
enum class Ease : std::int32_t;

namespace Detail {
template <glm::length_t Size>
struct KindOf<glm::vec<Size, float>> {
  static constexpr FieldKind value = FieldKind::Vector;
};
template <>
struct KindOf<quat> {
  static constexpr FieldKind value = FieldKind::Rotation;
};
}  // namespace Detail

}  // namespace Engine
