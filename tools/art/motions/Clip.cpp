/*
 * Works out a figure's pose at any moment of a clip and bakes the clip into tracks for its bones.
 * PoseAt() blends the two keys around a time and lays the overlays on top. Bake() samples it 60
 * times a second, turns each pose into a stance of the rig, collects a key per moved bone value
 * and thins the result. A clip needs at least two keys, at rising times. Motions that were
 * delivered skip all this and are only stretched.
 */
#include "tools/art/motions/Clip.h"

namespace Radez::QV::Tools::Figures {
namespace {

using Engine::BoneTrack;
using Engine::BoneValue;
using Engine::vec4;

constexpr float samplesASecond = 60;
constexpr float trailSeconds = 0.1f;
constexpr float unnoticed = 0.005f;  // metres, and about half a degree

// Keeps the keys that a straight line between their neighbours would miss.
void Thin(BoneTrack& track) {
  BoneTrack thinned{track.bone, track.value, {track.times[0]}, {track.keys[0]}};
  const auto isStraight = [&](std::size_t from, std::size_t to) {
    for (std::size_t between = from + 1; between < to; ++between) {
      const float share = (track.times[between] - track.times[from]) / (track.times[to] - track.times[from]);
      if (glm::distance(glm::mix(track.keys[from], track.keys[to], share), track.keys[between]) > unnoticed) return false;
    }
    return true;
  };
  // Goes as far from the last kept key as a straight line serves, then keeps the key before the
  // one that fails. Values 0, 1, 2, 2 at even times become 0, 2, 2. The last key is kept, or the
  // track would end early.
  for (std::size_t from = 0, to = 1; to < track.keys.size(); ++to) {
    if (to + 1 < track.keys.size() && isStraight(from, to + 1)) continue;
    thinned.times.push_back(track.times[to]);
    thinned.keys.push_back(track.keys[to]);
    from = to;
  }
  // A value that does not change needs one key only.
  if (thinned.keys.size() == 2 && thinned.keys[0] == thinned.keys[1]) thinned.times.pop_back(), thinned.keys.pop_back();
  track = std::move(thinned);
}

std::set<std::pair<int, BoneValue>> ValuesMovedBy(const Rig& rig, const Pose& pose) {
  std::set<std::pair<int, BoneValue>> values;
  for (const auto& [control, value] : pose) {
    const BoneValue kind = control.ends_with(".size") ? BoneValue::Scale : control.ends_with(".at") ? BoneValue::Offset : BoneValue::Turn;
    if (const int bone = rig.Find(control.substr(0, control.find('.'))); bone >= 0) values.emplace(bone, kind);
    // A control may also name a whole limb, which turns all of its bones.
    for (const Rig::Limb& limb : rig.limbs)
      for (const int bone : limb.bones)
        if (limb.name == control) values.emplace(bone, BoneValue::Turn);
  }
  return values;
}

vec4 KeyOf(const Stance::Place& place, BoneValue value) {
  if (value == BoneValue::Turn) return {place.turn.x, place.turn.y, place.turn.z, place.turn.w};
  return {value == BoneValue::Scale ? place.scale : place.offset, 0};
}

}  // namespace

void Clip::Hasten(float speed) {
  // A speed of 2 halves the times of keys and cues alike, so that a strike still falls on its
  // pose.
  for (Key& key : keys) key.time /= speed;
  for (Cue& cue : cues) cue.at /= speed;
}

// Every key speaks of the same controls.
Pose Clip::PoseAt(const Rig& rig, float time) const {
  // A loop also wraps times before 0, which Bake() asks for: with a length of 2, -0.1 becomes 1.9.
  time = loops ? time - std::floor(time / Length()) * Length() : std::clamp(time, 0.0f, Length());
  const int last = static_cast<int>(keys.size()) - 1;
  int next = 1;
  while (next < last && keys[next].time < time) ++next;
  const Key &from = keys[next - 1], &to = keys[next];
  const float span = to.time - from.time, share = std::clamp((time - from.time) / span, 0.0f, 1.0f), rest = 1 - share;
  const auto slopeAt = [&](int key, const std::string& control) {
    // The first and last key of a loop are the same moment, so the slope there reaches across the
    // seam, and the length makes up for the jump in time. With keys at 0, 0.3, 0.7 and 1 the span
    // is 0.3 - 0.7 + 1 = 0.6. A clip that does not loop starts and ends at rest.
    if (!loops && (key == 0 || key == last)) return vec3(0);
    const Key &before = keys[key == 0 ? last - 1 : key - 1], &after = keys[key == last ? 1 : key + 1];
    return (after.pose.at(control) - before.pose.at(control)) / (after.time - before.time + (key == 0 || key == last ? Length() : 0));
  };
  const float eased = flows ? glm::smoothstep(0.0f, 1.0f, share) : Engine::Evaluate(to.ease, share, 1);
  Pose pose = from.pose;
  for (auto& [control, value] : pose) {
    if (const vec3 wanted = to.pose.at(control);
        control.starts_with("Eyes") && control.ends_with(".size") && (value.y == 0) != (wanted.y == 0)) {
      // Open and smiling eyes take turns: two that are half as high show through each other.
      if (eased >= 0.5f) value = wanted;
      continue;
    }
    value = glm::mix(value, to.pose.at(control), eased);
    // Together with the smoothstep above this is a cubic Hermite curve: it passes through both
    // keys and has their slopes there.
    if (flows) value += (slopeAt(next - 1, control) * rest - slopeAt(next, control) * share) * (share * rest * span);
  }
  for (const Clip& overlay : overlays) pose = Overlaid(std::move(pose), overlay.PoseAt(rig, time));
  return pose;
}

Engine::BoneMotion Clip::Bake(const Rig& rig) const {
  if (delivered) {
    Engine::BoneMotion motion{name.text, Length(), loops, delivered->tracks};
    for (BoneTrack& track : motion.tracks)
      for (float& time : track.times) time *= Length() / delivered->length;
    return motion;
  }
  std::set<float> times;
  for (std::size_t key = 1; key < keys.size(); ++key) {
    const float from = keys[key - 1].time, span = keys[key].time - from;
    const int count = static_cast<int>(std::ceil(span * samplesASecond));
    // Samples begin anew at each key, so that no extreme falls between two of them. A span of 0.25
    // s gets 15.
    for (int sample = 0; sample < count; ++sample) times.insert(from + span * static_cast<float>(sample) / static_cast<float>(count));
  }
  times.insert(Length());

  const auto values = ValuesMovedBy(rig, PoseAt(rig, 0));
  Engine::BoneMotion motion{.name = name.text, .length = Length(), .loops = loops};
  for (const auto& [bone, value] : values) motion.tracks.push_back({rig.bones[bone].name, value, {times.begin(), times.end()}, {}});
  for (const float time : times) {
    Stance stance(rig, PoseAt(rig, time));
    stance.Trail(Stance(rig, PoseAt(rig, time - trailSeconds)));
    // Tracks were made in the order of `values`, so both are walked side by side.
    auto track = motion.tracks.begin();
    for (const auto& [bone, value] : values) {
      std::vector<vec4>& baked = (track++)->keys;
      const vec4 key = KeyOf(stance.PlaceOf(bone), value);
      // A quaternion and its negative are the same turn. Taking the nearer one keeps the blend
      // between keys from going the long way round.
      baked.push_back(value == BoneValue::Turn && !baked.empty() && glm::dot(key, baked.back()) < 0 ? -key : key);
    }
  }
  std::ranges::for_each(motion.tracks, Thin);
  return motion;
}

}  // namespace Radez::QV::Tools::Figures
