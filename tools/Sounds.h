#pragma once
#include "tools/OutputFolder.h"

namespace Radez::QV::Tools {

// The banks of cues that content/sounds describes: each file becomes "resources/Sonneta/<name>.sheet.bytes"; and the list of
// their categories.
void PlanSounds(OutputFolder& output, const Path& content);

}  // namespace Radez::QV::Tools
