#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV {

// Gives an object a number by which the rest of its scene knows it.
class SceneIDHolder : public Engine::Component {
public:
  static constexpr std::int32_t EmptyID = 0;
  FIELDS(SceneIDHolder, (std::int32_t, id, EmptyID), (bool, isConstant))
};

}  // namespace Radez::QV
