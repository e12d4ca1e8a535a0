#pragma once
#include "tools/drawing/Drawing.h"

namespace Radez::QV::Tools {

// The race decides the shape, the enemy its colours, the skin their shade.
struct Monster {
  enum class Kind { Slime, Beast, Bird, Golem, Ghost, Plant, Drake, Imp };
  Kind kind;
  Colour body, belly, eyes;
};
Monster MonsterOf(std::uint32_t race, std::uint32_t enemy, std::uint32_t skinCode);

void DrawMonster(Drawing& drawing, const Monster& monster);

}  // namespace Radez::QV::Tools
