#pragma once
#include "tools/Bundles.h"
#include "tools/art/figures/Cast.h"
#include "tools/art/motions/MotionSet.h"

namespace Radez::QV::Tools::Figures {

// Both raise a FormatError when there is none.
const MotionSet& SetOfJob(const std::map<std::string, MotionSet>& sets, std::uint32_t job);
const MotionSet& SetOf(const std::map<std::string, MotionSet>& sets, const Figure& figure);

// The files of motions, and for everybody in the cast the controllers and packages of clips that battles and screens ask for. Gives what
// does not go together in the tables and the clips.
std::vector<std::string> PlanMotions(BundleBuild& bundles, const Path& content, const OutputFolder& tables, const Cast& cast,
                                     const std::map<std::string, MotionSet>& sets);

}  // namespace Radez::QV::Tools::Figures
