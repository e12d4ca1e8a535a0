/*
 * Turns a pose, a map of named controls, into the places and turns of a rig's bones. A Stance
 * first sets what the pose names for bones, then reaches for the goals of the limbs, which hang on
 * the frames set before. Trail may then hold bones back towards an earlier Stance, and InFigure
 * gives the matrices at last. All of it works on one list of places with the indices of rig.bones,
 * where a parent has to stand before its children.
 */
#include "tools/art/motions/Pose.h"

#include <glm/gtc/matrix_transform.hpp>

namespace Radez::QV::Tools::Figures {
namespace {

using Engine::quat;

// A mirror across x = 0 flips a sideways offset, and of a turn the yaw and roll, while the pitch
// stays.
constexpr vec3 mirroredPlace(-1, 1, 1), mirroredTurn(1, -1, -1);

vec3 ControlOf(const Rig& rig, const Pose& pose, const std::string& control) {
  const auto found = pose.find(control);
  return found != pose.end() ? found->second : RestOf(rig, control);
}

float LengthOf(const Rig& rig, const Rig::Limb& limb) {
  return glm::length(rig.LocalPlace(limb.bones[1])) + glm::length(rig.LocalPlace(limb.bones[2]));
}

}  // namespace

// Limbs are tried before bones. `arms` loses its s and gains a capital, so it gives rightArm and
// leftArm; `Hand.size` finds no bone Hand and gives RightHand.size and LeftHand.size. A suffix
// other than .at or .size gives none.
std::vector<std::string> ControlsNamed(const Rig& rig, const std::string& key) {
  const auto isLimb = [&](const std::string& name) { return std::ranges::find(rig.limbs, name, &Rig::Limb::name) != rig.limbs.end(); };
  if (isLimb(key) || (key == "grip" && isLimb("leftArm"))) return {key};
  if (key.size() > 2 && key.ends_with('s')) {
    const std::string limb = static_cast<char>(std::toupper(key[0])) + key.substr(1, key.size() - 2);
    if (isLimb("right" + limb)) return {"right" + limb, "left" + limb};
  }
  const std::string bone = key.substr(0, key.find('.')), value = key.substr(bone.size());
  if (!value.empty() && value != ".at" && value != ".size") return {};
  if (rig.Find(bone) >= 0) return {key};
  if (rig.Find("Right" + bone) >= 0) return {"Right" + key, "Left" + key};
  return {};
}

// The counterpart of GoalOf, for limbs that a pose leaves out. An arm that hangs straight down has
// the way (0, -1, 0): 90 degrees downwards and, with its bones in line, a share of 1. A .size has
// to name a bone of the rig, for its index is used as it is.
vec3 RestOf(const Rig& rig, const std::string& control) {
  if (control.ends_with(".size")) return rig.bones[rig.Find(control.substr(0, control.find('.')))].RestScale();
  const auto limb = std::ranges::find(rig.limbs, control, &Rig::Limb::name);
  if (limb == rig.limbs.end() || !limb->swings) return vec3(0);
  const vec3 way = rig.bones[limb->bones[2]].at - rig.bones[limb->bones[0]].at;
  return {glm::degrees(std::atan2(std::abs(way.x), way.z)), glm::degrees(std::asin(-glm::normalize(way).y)),
          glm::length(way) / LengthOf(rig, *limb)};
}

// Both sides are written as for the right, so a control of one side hands its numbers to the other
// as they are. One in the middle flips: Spine (10, 20, 5) becomes (10, -20, -5).
Pose Mirrored(const Pose& pose) {
  Pose mirrored;
  for (const auto& [control, value] : pose) {
    const std::string opposite = Rig::OppositeName(control);
    const bool keepsNumbers = opposite != control || control == "grip" || control.ends_with(".size");
    mirrored[opposite] = keepsNumbers ? value : value * (control.ends_with(".at") ? mirroredPlace : mirroredTurn);
  }
  return mirrored;
}

// A control in above replaces all three numbers of the one below; they aren't mixed.
Pose Overlaid(Pose below, const Pose& above) {
  for (const auto& [control, value] : above) below[control] = value;
  return below;
}

// Keeps a reference to the rig, which has to outlive the Stance.
Stance::Stance(const Rig& rig, const Pose& pose) : rig(rig), body(rig.Find("Body")) {
  for (const Rig::Bone& bone : rig.bones) places.push_back({.turn = Engine::FromEuler(bone.turn), .scale = bone.RestScale()});
  for (const auto& [control, value] : pose) {
    const int bone = rig.Find(std::string_view(control).substr(0, control.find('.')));
    // Limbs and the grip are no bones: GoalOf looks them up in the pose later.
    if (bone < 0) continue;
    const bool isLeft = control.starts_with("Left");
    if (control.ends_with(".size"))
      places[bone].scale = Rig::Pressed(value);
    else if (control.ends_with(".at"))
      places[bone].offset = isLeft ? value * mirroredPlace : value;
    else
      places[bone].turn = Engine::FromEuler(isLeft ? value * mirroredTurn : value);
  }
  // With a grip the left hand reads where the right one is, so the right arm has to come first in
  // rig.limbs. The end bone's turn goes in as one in the body, and Reach overwrites it with one on
  // its parent.
  for (const Rig::Limb& limb : rig.limbs) Reach(limb, GoalOf(limb, pose), places[limb.bones[2]].turn);
}

// Climbs to within, or past the root if that isn't among the parents. Scales stay out, so limbs
// reach as in an unscaled figure.
Stance::Frame Stance::FrameOf(int bone, int within) const {
  if (bone == within || bone < 0) return {};
  const Frame parent = FrameOf(rig.bones[bone].parent, within);
  return {parent.at + parent.turn * (rig.LocalPlace(bone) + places[bone].offset), parent.turn * places[bone].turn};
}

vec3 Stance::GoalOf(const Rig::Limb& limb, const Pose& pose) const {
  const vec3 control = ControlOf(rig, pose, limb.name), side = limb.isLeft ? mirroredPlace : vec3(1);
  if (!limb.swings) return rig.bones[limb.bones[2]].at - (body < 0 ? vec3(0) : rig.bones[body].at) + control * side;
  // (0, 90, 1) points the full length straight down.
  const vec3 swung = Engine::FromEuler(control.y, control.x, 0) * vec3(0, 0, control.z * LengthOf(rig, limb));
  const vec3 goal = FrameOf(limb.bones[0], body).at + swung * side;
  if (!limb.isLeft) return goal;
  const vec3 grip = ControlOf(rig, pose, "grip");
  const Frame otherHand = FrameOf(rig.Opposite(limb.bones[2]), body);
  // A firmness of 0, which is also the rest, leaves the hand at its own goal; 1 puts it on the
  // weapon.
  return Engine::Lerp(goal, otherHand.at + otherHand.turn * vec3(0, grip.z, grip.y), grip.x);
}

// The joint lies where the two bones meet, on the side that the limb bends to. A goal that is too far is pointed at.
void Stance::Reach(const Rig::Limb& limb, vec3 goal, quat endTurn) {
  const auto [upper, middle, end] = limb.bones;
  const vec3 upperRest = rig.LocalPlace(middle), lowerRest = rig.LocalPlace(end), start = FrameOf(upper, body).at;
  const float upperLength = glm::length(upperRest), lowerLength = glm::length(lowerRest);
  const vec3 way = Engine::Normalized(goal - start), restBend = limb.isLeft ? limb.bend * mirroredPlace : limb.bend;
  // Kept off zero for the division below, and just short of the full length so that a little bend
  // remains.
  const float distance = std::clamp(glm::distance(start, goal), (upperLength + lowerLength) * 0.2f, (upperLength + lowerLength) * 0.9999f);
  // The law of cosines: bones of 5 and 5 over a distance of 8 give 64 / 16 = 4 along the way, and
  // the joint stands 3 off it. Very unequal bones may not close the triangle; the max below then
  // keeps a negative number out of the root.
  const float along = (distance * distance + upperLength * upperLength - lowerLength * lowerLength) / (2 * distance);
  // The joint swings with the limb: so it keeps its side wherever the limb points.
  const quat parent = FrameOf(rig.bones[upper].parent, body).turn;
  const quat swing = Engine::TurnBetween(parent * (upperRest + lowerRest), way) * parent;
  const vec3 bend = Engine::Normalized(Engine::ProjectOnPlane(swing * restBend, way));
  const vec3 joint = way * along + bend * std::sqrt(std::max(upperLength * upperLength - along * along, 0.0f));
  const quat upperTurn = Engine::TurnBetween(swing * upperRest, joint) * swing;
  const quat lowerTurn = Engine::TurnBetween(upperTurn * lowerRest, way * distance - joint) * upperTurn;
  // Up to here the turns are in the body's space, but places holds each on its parent: hence the
  // inverses.
  places[upper].turn = glm::inverse(parent) * upperTurn;
  places[middle].turn = glm::inverse(upperTurn) * lowerTurn;
  places[end].turn = glm::inverse(lowerTurn) * endTurn;
}

// Both have to be of the same rig, as bones are matched by index. Parents go first, so a child
// starts from a parent that has already trailed. With trails at 0.8, a bone that has turned 90
// degrees would lag by 72 and is held to 50.
void Stance::Trail(const Stance& earlier) {
  constexpr float furthest = 50;  // degrees
  for (int bone = 0; bone < static_cast<int>(places.size()); ++bone) {
    const float trails = rig.bones[bone].trails;
    if (trails == 0) continue;
    const quat now = FrameOf(bone, -1).turn, late = Engine::Slerp(now, earlier.FrameOf(bone, -1).turn, trails);
    places[bone].turn = glm::inverse(FrameOf(rig.bones[bone].parent, -1).turn) * Engine::RotateTowards(now, late, furthest);
  }
}

std::vector<Engine::mat4> Stance::InFigure() const {
  std::vector<Engine::mat4> matrices;
  for (int bone = 0; bone < static_cast<int>(places.size()); ++bone) {
    const int parent = rig.bones[bone].parent;
    // Reads the parent's finished matrix, so a parent has to come earlier in rig.bones. Here a
    // scale does pass on to the children.
    const Engine::mat4 moved = glm::translate(parent < 0 ? Engine::mat4(1) : matrices[parent], rig.LocalPlace(bone) + places[bone].offset);
    matrices.push_back(glm::scale(moved * Engine::mat4(places[bone].turn), places[bone].scale));
  }
  return matrices;
}

}  // namespace Radez::QV::Tools::Figures
