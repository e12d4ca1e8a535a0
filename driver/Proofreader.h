#pragma once
// Looks over what the canvases show for what a player should never see.
#include "engine/ui/controls/ScrollRect.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Roads::Proofreader {

// Raw terms, texts that spill over their place or are too small to read, pictures that are missing, and a list of pages that stands between
// two; a line for each.
std::vector<std::string> Flaws();
// A list of pages that has come to rest between two; empty when there is none.
std::string SplitPage();
// What can be read there goes on below.
std::vector<Ref<Engine::ScrollRect>> ListsWithMore();
bool TurnOver(Engine::ScrollRect& list);  // by what is in sight of it; false at the end
bool IsPictureMissing();                  // or still on its way
// Black covers the whole screen, and not a word stands on it.
bool IsAllBlack();

}  // namespace Radez::QV::Roads::Proofreader
