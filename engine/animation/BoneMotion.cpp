/*
 * Loads the bytes of a ".motions" file into a MotionLibrary, and samples its tracks. SetMotions
 * refuses damaged input as a whole before it stores anything; At leans on that, for it takes the
 * first and last key unasked and reads times and keys by the same index.
 */
#include "engine/animation/BoneMotion.h"

#include "engine/data/MessagePack.h"
#include "engine/data/content/BuiltIn.h"

namespace Engine {
namespace {

const AssetKind motionFiles(typeid(MotionLibrary), ".motions", [](Bytes content, AssetSet& set) -> Ref<Asset> {
  auto library = std::make_unique<MotionLibrary>();
  library->SetMotions(Unpack<std::vector<BoneMotion>>(content));
  return set.Add(std::move(library));
});

}  // namespace

vec4 BoneTrack::At(float seconds) const {
  // The first key later than the moment asked for. With times 0, 1 and 3, second 2 gives next = 2
  // and a share of (2 - 1) / (3 - 1) = 0.5. In rising times the divisor is above 0, even where two
  // keys share a time.
  const auto next = static_cast<std::size_t>(std::upper_bound(times.begin(), times.end(), seconds) - times.begin());
  if (next == 0) return keys.front();
  if (next == keys.size()) return keys.back();
  return MixBoneValues(value, keys[next - 1], keys[next], (seconds - times[next - 1]) / (times[next] - times[next - 1]));
}

void MotionLibrary::SetMotions(std::vector<BoneMotion> value) {
  for (const BoneMotion& motion : value) {
    // Written as a negation so that a length that is not a number fails as well.
    if (!(motion.length > 0)) throw FormatError(motion.name, "a motion takes time");
    for (const BoneTrack& track : motion.tracks)
      if (track.keys.empty() || track.keys.size() != track.times.size() || track.value > BoneValue::Scale)
        throw FormatError(motion.name, "the track of " + track.bone + " is damaged");
  }
  motions = std::move(value);
}

const BoneMotion* MotionLibrary::Find(std::string_view name) const {
  const auto found = std::ranges::find(motions, name, &BoneMotion::name);
  return found == motions.end() ? nullptr : &*found;
}

}  // namespace Engine
