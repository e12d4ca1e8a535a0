#pragma once
// What the packer looks over before it lets new content go: it takes that into its hands as the game will. Each check raises a FormatError
// that names file and line, or the row and its column. What was found good is looked at again when it changes, or the program does.
#include "tools/Bundles.h"

namespace Radez::QV::Tools {

// Scenes, templates, settings and texts: all that they name is there, and every screen can be reached.
void CheckScenes(OutputFolder& output, const Path& content);
// Every text that content or code asks for is there, once.
void CheckTerms(OutputFolder& output, const Path& content);
// The tables, beyond their ids: whoever stands in them can fight, grow and be seen, and every quest be won.
void CheckWorld(OutputFolder& output, const BundleBuild& bundles, const Path& content);
// Every story is played once, down each of its ways and in each language.
void CheckStories(OutputFolder& output, const BundleBuild& bundles, const Path& content);

}  // namespace Radez::QV::Tools
