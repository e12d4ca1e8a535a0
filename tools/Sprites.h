#pragma once
// The small pictures of the interface, drawn by what content/sprites says: packages of them by number, and those that stand in texts.
//
//   type: SpriteDrawings
//   size: [96, 96]
//   marks: Elements          # a sprite for each of these, in its colour and with its symbol
//   layers:
//     - {fill: [mark light, mark dark], round: 0.3}
//     - {shape: mark, size: 0.6, fill: [moon]}
#include "tools/Bundles.h"

namespace Radez::QV::Tools {

// The packages go to resources/SpritePackages, each by the name of its file; the sheet of the texts is the resource "TextSheet".
void PlanSprites(OutputFolder& output, BundleBuild& bundles, const Path& content);

}  // namespace Radez::QV::Tools
