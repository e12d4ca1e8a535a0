#pragma once
// The motions of a job or of a kind of enemy, a file each in content/art/motions: see the README in content/art.
#include "tools/art/motions/Clip.h"

namespace Radez::QV::Tools::Figures {

// A set has all poses and clips of the one that it is like. Clips are put together from the poses of the set that uses them: so a job
// that has its own way to stand has it in every clip.
struct MotionSet {
  // Raises a FormatError that names who asked.
  const Clip& ClipNamed(const std::string& clip, const std::string& asker) const;
  const std::string& NameOf(const Mention& clip) const;  // refuses one that it lacks
  std::string LibraryPath() const { return "motions/" + name + ".motions"; }

  std::string name, file;
  Rig rig;
  std::optional<std::uint32_t> job;  // the motion code of the heroes who move so
  std::map<std::string, Pose> poses;
  std::map<std::string, Clip> clips;
  std::vector<std::string> chain, flicks, skills;  // clips, in the order of steps and numbers
  Recipe recipe{"motions"};
};

// Whether there is an effect of that name for motions to show. Who needs only the poses leaves it out.
using EffectTest = std::function<bool(std::string_view effect)>;
std::map<std::string, MotionSet> ReadMotionSets(const Path& content, const Rigs& rigs, const EffectTest& hasEffect = {});

}  // namespace Radez::QV::Tools::Figures
