#pragma once
#include "tools/drawing/Drawing.h"

namespace Radez::QV::Tools {

// A place of the game's world under its own sky, all over the picture. Numbers that follow each other give quite different ones.
void DrawScenery(Drawing& drawing, std::uint32_t number);

// The same with a title at its foot, framed.
void DrawBanner(Drawing& drawing, std::uint32_t number, std::string_view title);

// The window's icon: a lantern in the night.
void DrawGameIcon(Drawing& drawing);

}  // namespace Radez::QV::Tools
