#pragma once
// What bones do over time, as the packer writes it: a file that ends in ".motions" loads as a MotionLibrary. Bones go by their names, and
// what they do is counted from their rest, so that one motion fits figures of any build.
#include "engine/core/Asset.h"
#include "engine/maths/Vectors.h"

namespace Engine {

enum class BoneValue : std::uint8_t { Offset, Turn, Scale };

// One value of one bone: straight lines from key to key. A turn is a quaternion (x, y, z, w), and a scale stands in place of the rest's.
struct BoneTrack {
  FIELDS(BoneTrack, (std::string, bone), (BoneValue, value), (std::vector<float>, times), (std::vector<vec4>, keys))

  vec4 At(float seconds) const;
};

struct BoneMotion {
  FIELDS(BoneMotion, (std::string, name), (float, length, 1), (bool, loops), (std::vector<BoneTrack>, tracks))
};

// On the way from one value to another; turns go the shorter way, and are not brought back to length 1.
inline vec4 MixBoneValues(BoneValue value, vec4 from, vec4 to, float share) {
  if (value == BoneValue::Turn && glm::dot(from, to) < 0) to = -to;
  return from + (to - from) * share;
}

class MotionLibrary : public Asset {
public:
  // Raises a FormatError for a motion without length, or a track whose keys do not fit its times.
  void SetMotions(std::vector<BoneMotion> value);
  const std::vector<BoneMotion>& Motions() const { return motions; }
  const BoneMotion* Find(std::string_view name) const;

private:
  std::vector<BoneMotion> motions;
};

}  // namespace Engine
