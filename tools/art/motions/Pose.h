#pragma once
#include "tools/art/figures/Rig.h"

namespace Radez::QV::Tools::Figures {

// What an animator holds on to, each with three numbers. Those of the left side are written as for the right, so that a pose that is the
// same on both sides has the same numbers.
//
//   Spine         the turn of a bone on its parent: pitch (forwards), yaw, roll. Of a hand or foot: in the body, however the limb stands
//   Hips.at       how far it is moved;   Root.size   its scale
//   rightArm      where the hand is from the shoulder: degrees outwards, degrees downwards, share of the arm's length
//   rightLeg      how far the foot is from its rest
//   grip          the left hand takes the right one's weapon: how firmly (0 to 1), how far along it, how far above it
using Pose = std::map<std::string, vec3>;

// The controls that a key of a pose means: `Hand` and `arms` stand for both sides. None when the rig has no such thing.
std::vector<std::string> ControlsNamed(const Rig& rig, const std::string& key);
vec3 RestOf(const Rig& rig, const std::string& control);
Pose Mirrored(const Pose& pose);
Pose Overlaid(Pose below, const Pose& above);

// Where the bones stand in a pose.
class Stance {
public:
  struct Place {
    vec3 offset{0};  // from its rest
    Engine::quat turn{1, 0, 0, 0};
    vec3 scale{1};
  };

  Stance(const Rig& rig, const Pose& pose);
  // Hair and capes still point a little as they did a moment ago.
  void Trail(const Stance& earlier);

  const Place& PlaceOf(int bone) const { return places[bone]; }
  std::vector<Engine::mat4> InFigure() const;

private:
  struct Frame {
    vec3 at{0};
    Engine::quat turn{1, 0, 0, 0};
  };
  Frame FrameOf(int bone, int within) const;  // in the space of that bone; -1: of the figure
  vec3 GoalOf(const Rig::Limb& limb, const Pose& pose) const;
  void Reach(const Rig::Limb& limb, vec3 goal, Engine::quat endTurn);

  const Rig& rig;
  int body;  // limbs are placed in its space, so that they come along when all of the figure spins or falls
  std::vector<Place> places;
};

}  // namespace Radez::QV::Tools::Figures
