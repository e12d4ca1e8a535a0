#pragma once
#include <cstdint>

#include "engine/core/Fields.h"

namespace Engine {

// How a change runs from its start to its end. Data stores the number.
// clang-format off
enum class Ease : std::int32_t {
  Unset, Linear,
  InSine, OutSine, InOutSine,
  InQuad, OutQuad, InOutQuad,
  InCubic, OutCubic, InOutCubic,
  InQuart, OutQuart, InOutQuart,
  InQuint, OutQuint, InOutQuint,
  InExpo, OutExpo, InOutExpo,
  InCirc, OutCirc, InOutCirc,
  InElastic, OutElastic, InOutElastic,
  InBack, OutBack, InOutBack,
  InBounce, OutBounce, InOutBounce,
  Flash, InFlash, OutFlash, InOutFlash,
};
// clang-format on
ENUM_NAMES(Ease, Unset, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart,
           InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic,
           InOutElastic, InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce, Flash, InFlash, OutFlash, InOutFlash)

// What `Unset` means.
inline constexpr Ease DefaultEase = Ease::OutQuad;

// 0 at the start, 1 at the end of the duration; Back and Elastic go beyond in between. Time outside the duration is not held back.
// `overshoot` is how far Back goes; `period` the seconds of one swing of Elastic, 0 for its usual share of the duration.
float Evaluate(Ease ease, double elapsed, double duration, double overshoot = 1.70158, double period = 0);

}  // namespace Engine
