#pragma once
#include "tools/OutputFolder.h"
#include "tools/sound/Synthesizer.h"

namespace Radez::QV::Tools {

// The banks of cues that content/sounds describes: each file becomes "resources/Sonneta/<name>.sheet.bytes"; and the list of
// their categories. A delivered "<name>/<cue>.ogg" beside the description takes the place of that cue's notes.
void PlanSounds(OutputFolder& output, const Path& content);

// A bank with these cues.
Bytes MakeSheet(const std::vector<Tune>& tunes);

}  // namespace Radez::QV::Tools
