#pragma once
#include "tools/Bundles.h"
#include "tools/sound/Synthesizer.h"

namespace Radez::QV::Tools {

// The banks of cues that content/sounds describes: each file becomes "resources/Sonneta/<name>.sheet.bytes"; and the list of
// their categories. A delivered "<name>/<cue>.ogg" beside the description takes the place of that cue's notes.
// Their music lies apart, as "music/<name>/<cue>": it is read as it plays.
// Those below talk/ are for stories, which load them whole, as the bundles "soundassets/talk/<name>.sheet.bytes".
void PlanSounds(OutputFolder& output, BundleBuild& bundles, const Path& content);

// A bank with these cues.
Bytes MakeSheet(const std::vector<Tune>& tunes);

}  // namespace Radez::QV::Tools
