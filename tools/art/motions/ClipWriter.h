#pragma once
// Clips as the game's content: the motion by its name, and the events that cues and the tables' hits come to.
#include "protocol/tables/Attacks.h"
#include "tools/Bundles.h"
#include "tools/art/Voices.h"
#include "tools/art/motions/MotionSet.h"

namespace Radez::QV::Tools::Figures {

// One of the hits that the tables give an action.
struct Blow {
  int order;  // its HitIndex
  Protocol::HitTarget target;
  bool heals = false;
  std::optional<StrikeShape> shape;  // an enemy's

  auto operator<=>(const Blow&) const = default;
};

// What somebody does in battle, in one clip or in three.
struct Action {
  std::set<Blow> blows;
  std::optional<std::uint32_t> skillMotion;  // of a hero's skill
  bool aims = true;                          // turns to the target as it begins
  int turn = 0;                              // in a chain of blows
  bool endsChain = false;
  // An enemy's strikes are as large as his skill's row says, and are announced on the ground.
  struct Threat {
    float reach, width;
    float bodyRadius, bodyHeight;
    float leastWarning;  // seconds
  };
  std::optional<Threat> threat;
};

class ClipWriter {
public:
  // The effects that it may name stand among the bundles already.
  ClipWriter(const BundleBuild& bundles, const MotionSet& set, std::string colour)
      : bundles(bundles), set(set), colour(std::move(colour)) {}

  // One that deals no hits.
  std::string Write(const std::string& clip) const { return Write(clip, {.aims = false}).front(); }
  // The clip, then its loop and its end if it has those. Hits that no strike deals, or an effect that is missing, raise a FormatError.
  std::vector<std::string> Write(const std::string& clip, const Action& action) const;

  // Warnings that are too short to step away from.
  const std::set<std::string>& Problems() const { return problems; }
  // What the skills that it has written ask of their sheets.
  const std::set<SkillSound>& SkillSounds() const { return skillSounds; }

private:
  class Events;

  const BundleBuild& bundles;
  const MotionSet& set;
  std::string colour;
  mutable std::set<std::string> problems;
  mutable std::set<SkillSound> skillSounds;
};

// The bundle of one of the effects that motions show: "slash", "gold".
std::string ActionEffect(std::string_view shape, std::string_view colour);

}  // namespace Radez::QV::Tools::Figures
