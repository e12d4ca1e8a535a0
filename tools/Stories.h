#pragma once
#include "tools/Bundles.h"

namespace Radez::QV::Tools {

struct Story {
  std::uint32_t code;
  std::string file;  // "stories/road/1001-a-lantern-goes-out.lua"
  std::string script;
};
// The scripts of content/stories, each by the number that its file's name begins with.
std::vector<Story> StoriesIn(const Path& content);
// What runs before each of them: the files of stories/common, and the cast.
std::string PackageOfStories(const Path& content);

void PlanStories(BundleBuild& bundles, const Path& content);

}  // namespace Radez::QV::Tools
