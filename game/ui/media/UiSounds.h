#pragma once
#include <string_view>

namespace Radez::QV::Media {

// The interface's own sounds: a cue of the system's sheet, on the source that all share.
void PlayBuiltin(std::string_view cueName);

}  // namespace Radez::QV::Media
