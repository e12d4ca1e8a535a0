#pragma once
// Looks over what the canvases show for what a player should never see.
#include <string>
#include <vector>

namespace Radez::QV::Roads::Proofreader {

// Raw terms, texts that spill over their place or are too small to read, and pictures that are missing; a line for each.
std::vector<std::string> Flaws();
bool IsPictureMissing();  // or still on its way
// Black covers the whole screen, and not a word stands on it.
bool IsAllBlack();

}  // namespace Radez::QV::Roads::Proofreader
