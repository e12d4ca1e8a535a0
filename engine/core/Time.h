#pragma once
// Spans of time: write `Seconds delay = 300ms`.
#include <chrono>

#include "engine/core/Fields.h"

namespace Engine {

using namespace std::chrono_literals;

using Seconds = std::chrono::duration<double>;

namespace Detail {
template <class Number, class Unit>
struct KindOf<std::chrono::duration<Number, Unit>> {
  static constexpr FieldKind value = std::is_floating_point_v<Number> ? FieldKind::Real : FieldKind::Integer;
};
}  // namespace Detail

}  // namespace Engine
