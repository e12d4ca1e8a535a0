/*
 * Reads skeletons from their descriptions and answers questions about their bones. Only the right
 * side is described: reading adds the left one by mirroring x and swapping the start of the name.
 * Bones refer to each other by index into one list, where a parent comes before its children, and
 * limbs are read after the bones that they name.
 */
#include "tools/art/figures/Rig.h"

#include <glm/gtc/matrix_transform.hpp>

namespace Radez::QV::Tools::Figures {
namespace {

void ReadBone(Rig& rig, const std::string& name, const ContentNode& node) {
  const Entry entry(node, {"on", "at", "turn", "hidden", "trails"});
  const ContentNode* parent = node.Find("on");
  Rig::Bone bone{.name = name,
                 .parent = parent ? rig.Require(*parent) : -1,
                 .at = entry.Get("at", vec3(0)),
                 .turn = entry.Get("turn", vec3(0)),
                 .isHidden = entry.Get("hidden", false),
                 .trails = entry.Get("trails", 0.0f)};
  rig.bones.push_back(bone);
  // The twin follows its original directly, so a bone described later can find both sides.
  // RightHand at (0.2, 1, 0) gives LeftHand at (-0.2, 1, 0).
  if (name.starts_with("Right")) {
    bone.name = Rig::OppositeName(name);
    bone.parent = parent ? rig.Opposite(bone.parent) : -1;
    bone.at.x = -bone.at.x;
    rig.bones.push_back(bone);
  }
  // Checked after the twin is added, since one entry can take two places. Exactly MostBones is
  // still allowed.
  if (rig.bones.size() > Engine::MeshData::MostBones) node.Refuse("a rig has no room for more bones");
}

void ReadLimb(Rig& rig, const std::string& name, const ContentNode& node) {
  const Entry entry(node, {"bones", "bend", "swings"});
  const auto bones = entry.List("bones");
  if (bones.size() != 3) node.Refuse("a limb has three bones");
  Rig::Limb limb{"right" + name, {}, entry.Get("bend", vec3(0, 0, 1)), entry.Get("swings", false), false};
  std::ranges::transform(bones, limb.bones.begin(), [&](const ContentNode& bone) { return rig.Require(bone); });
  // The three must form an unbroken chain, from the root of the limb to its end: the second stands
  // on the first, the third on the second.
  if (rig.bones[limb.bones[2]].parent != limb.bones[1] || rig.bones[limb.bones[1]].parent != limb.bones[0])
    node.Refuse("each bone of a limb stands on the one before it");
  rig.limbs.push_back(limb);
  // The same limb is turned into its left twin, after the right one has been copied into the rig.
  for (int& bone : limb.bones) bone = rig.Opposite(bone);
  limb.name = "left" + name;
  limb.isLeft = true;
  rig.limbs.push_back(limb);
}

}  // namespace

Rig Rig::Read(const Description& description) {
  return description.Read([&, &node = description.node] {
    const Entry entry(node, {"height", "bones", "limbs"});
    Rig rig{.name = description.name, .height = entry.Get("height", 1.0f)};
    entry.ForEachIn("bones", [&](const std::string& name, const ContentNode& bone) { ReadBone(rig, name, bone); });
    entry.ForEachIn("limbs", [&](const std::string& name, const ContentNode& limb) { ReadLimb(rig, name, limb); });
    return rig;
  });
}

// Gives the bone's index, or -1 if there is none of that name.
int Rig::Find(std::string_view bone) const {
  const auto found = std::ranges::find(bones, bone, &Bone::name);
  return found == bones.end() ? -1 : static_cast<int>(found - bones.begin());
}

int Rig::Require(const ContentNode& bone) const {
  const int found = Find(bone.text);
  if (found < 0) bone.Expected("a bone of the rig " + name);
  return found;
}

// Only the start of a name counts, and its case is kept: RightWeapon becomes LeftWeapon, rightArm
// becomes leftArm. A name without a side comes back unchanged.
std::string Rig::OppositeName(const std::string& name) {
  constexpr std::pair<std::string_view, const char*> sides[] = {{"Right", "Left"}, {"Left", "Right"}, {"right", "left"}, {"left", "right"}};
  for (const auto& [side, other] : sides)
    if (name.starts_with(side)) return other + name.substr(side.size());
  return name;
}

std::vector<Engine::MeshBone> Rig::BindPoses() const {
  std::vector<Engine::MeshBone> poses;
  // Undoes the bone's place with a plain shift, which works because places are measured in the
  // figure and not from the parent. The order is that of the bones, so indices agree.
  for (const Bone& bone : bones) poses.push_back({bone.name, glm::translate(Engine::mat4(1), -bone.at)});
  return poses;
}

void Rig::MoveBone(int bone, vec3 to) {
  // The opposite is written first, so that a bone that is its own opposite ends at the place asked
  // for and not at its mirror image.
  if (const int other = Opposite(bone); other >= 0) bones[other].at = to * vec3(-1, 1, 1);
  bones[bone].at = to;
}

Rigs::Rigs(const Path& content) {
  for (const Description& description : ReadDescriptions(content, "art/rigs")) rigs.emplace(description.name, Rig::Read(description));
}

const Rig& Rigs::Require(const ContentNode& name) const {
  const auto found = rigs.find(name.text);
  if (found == rigs.end()) name.Expected("a rig of art/rigs");
  return found->second;
}

// Adds the bones in their order and then the limbs, so a bone that is moved, turned or hung on
// another parent gives a different recipe.
void AddToRecipe(Recipe& recipe, const Rig& rig) {
  for (const Rig::Bone& bone : rig.bones)
    recipe.Add(bone.name + Written(bone.at) + Written(bone.turn) + Written(bone.trails)).Add(bone.parent).Add(bone.isHidden);
  for (const Rig::Limb& limb : rig.limbs) recipe.Add(limb.name + Written(limb.bend)).Add(limb.bones[0]).Add(limb.swings);
}

}  // namespace Radez::QV::Tools::Figures
