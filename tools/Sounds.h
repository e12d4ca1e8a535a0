#pragma once
#include "tools/Bundles.h"
#include "tools/sound/Synthesizer.h"

namespace Radez::QV::Tools {

// The banks of cues that content/sounds describes: each file becomes "resources/Sonneta/<name>.sheet.bytes"; and the list of
// their categories. A delivered "<name>/<cue>.ogg" beside the description takes the place of that cue's notes.
// The music of "builtin", which the game holds from its start to its end, lies apart in "music/".
// Those below talk/ are for stories, which load them as the bundles "soundassets/talk/<name>.sheet.bytes".
void PlanSounds(OutputFolder& output, BundleBuild& bundles, const Path& content);

// A bank with these cues.
Bytes MakeSheet(const std::vector<Tune>& tunes);

}  // namespace Radez::QV::Tools
