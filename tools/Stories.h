#pragma once
#include "tools/Bundles.h"

namespace Radez::QV::Tools {

// The scripts of content/stories, each by the number that its file's name begins with; the package of those in common/; and the stages.
void PlanStories(BundleBuild& bundles, const Path& content);

}  // namespace Radez::QV::Tools
