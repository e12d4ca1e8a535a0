#pragma once
#include "tools/art/Looks.h"
#include "tools/drawing/Drawing.h"

namespace Radez::QV::Tools {

// As the game counts them on the icons of heroes.
enum class Face : std::uint32_t { Calm = 1, Happy, Angry, Sad, Surprised };

// Head and shoulders, on nothing.
void DrawPortrait(Drawing& drawing, const Looks& looks, Face face);

}  // namespace Radez::QV::Tools
