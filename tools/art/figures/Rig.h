#pragma once
#include "engine/render/MeshFile.h"
#include "tools/art/Descriptions.h"

namespace Radez::QV::Tools::Figures {

// The bones of a kind of figure, as content/art/rigs has them. At rest none is turned, so what a motion does to one fits every figure.
struct Rig {
  // What is pressed flat is not seen: that is how a face changes. It becomes a line, since a plane still shows from above.
  static vec3 Pressed(vec3 scale) { return glm::max(scale.y > Flat ? scale : vec3(scale.x, 0, 0), Flat); }
  static constexpr float Flat = 0.0001f;

  struct Bone {
    std::string name;
    int parent = -1;  // stands before it
    vec3 at{0};       // in the figure
    vec3 turn{0};     // of a locator for effects
    bool isHidden = false;
    float trails = 0;  // hair and capes: how much of a turn reaches it late

    vec3 RestScale() const { return Pressed({1, isHidden ? 0 : 1, 1}); }
  };
  // Three bones whose last is put somewhere, while the joint between finds its place.
  struct Limb {
    std::string name;          // "rightArm"
    std::array<int, 3> bones;  // from the body outwards
    vec3 bend;                 // where the joint points, as on the right side
    bool swings;               // an arm is aimed from its shoulder; a leg steps from where its foot rests
    bool isLeft;
  };

  static Rig Read(const Description& description);
  int Find(std::string_view name) const;  // -1 when there is none
  int Require(const ContentNode& name) const;
  // The same bone on the other side; itself for one in the middle.
  int Opposite(int bone) const { return Find(OppositeName(bones[bone].name)); }
  static std::string OppositeName(const std::string& name);
  std::vector<Engine::MeshBone> BindPoses() const;
  void MoveBone(int bone, vec3 to);  // and its opposite
  vec3 LocalPlace(int bone) const { return bones[bone].at - (bones[bone].parent < 0 ? vec3(0) : bones[bones[bone].parent].at); }

  std::string name;
  float height = 1;  // of its figures as they are described
  std::vector<Bone> bones;
  std::vector<Limb> limbs;
};

class Rigs {
public:
  explicit Rigs(const Path& content);
  const Rig& Require(const ContentNode& name) const;

private:
  std::map<std::string, Rig> rigs;
};

void AddToRecipe(Recipe& recipe, const Rig& rig);

}  // namespace Radez::QV::Tools::Figures
