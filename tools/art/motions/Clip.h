#pragma once
#include "engine/animation/BoneMotion.h"
#include "engine/maths/Ease.h"
#include "tools/art/motions/Pose.h"

namespace Radez::QV::Tools::Figures {

enum class StrikeShape : std::uint8_t {
  Swing,  // an arc before the one who strikes
  Ring,   // all around him
  Cone,   // straight ahead: a thrust, a breath
  Rush,   // he himself, running ahead
  Shot,
  Blast,  // where the target stands
  Drop,   // where the target stood when it began to fall
  Self,
};
ENUM_NAMES(StrikeShape, Swing, Ring, Cone, Rush, Shot, Blast, Drop, Self)

// What happens at a moment of a clip, apart from its poses.
struct Cue {
  enum class Kind : std::uint8_t { Strike, Effect, Move, Sound, Behaviour, Call };

  Kind kind = Kind::Behaviour;
  float at = 0, lasts = 0;
  std::string name;    // of the effect, missile, sound ("weapon/SE_swing"), behaviour or method
  std::string fields;  // of the behaviour, as content
  std::string on;      // a locator, or Target; else the figure's feet
  vec3 offset{0};
  vec3 size{1};
  float reach = 0;  // of a strike or a move, in metres
  // A hero's clip says the shape of its strikes; an enemy's takes it from the rows of his skill.
  StrikeShape shape = StrikeShape::Swing;
  float width = 120;  // degrees
  float turn = 0;     // of a shot, in degrees to the right
  bool pierces = false;
};

struct Clip {
  struct Key {
    float time;
    Pose pose;
    Engine::Ease ease;  // on the way to it
  };

  float Length() const { return keys.back().time; }
  void Hasten(float speed);
  Pose PoseAt(const Rig& rig, float time) const;
  // Tracks for what its poses speak of, with no more keys than it takes.
  Engine::BoneMotion Bake(const Rig& rig) const;

  Mention name;
  std::vector<Key> keys;
  bool loops = false;
  bool flows = false;          // one curve through all keys, as for a run; else it comes to rest at each
  std::vector<Clip> overlays;  // play along and repeat: a blink, a mouth that talks
  std::vector<Cue> cues;
  std::optional<Engine::BoneMotion> delivered;  // by an artist, in place of the keys'; it is made as long as they are
  std::string loop, end;                        // of a skill that goes on for a while: the clips that follow
};

}  // namespace Radez::QV::Tools::Figures
