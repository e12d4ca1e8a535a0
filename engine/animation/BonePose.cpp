/*
 * Blends what several motions say of the same bones and writes the outcome to their transforms.
 * Bind gives each pair of name and kind a number, layers gather weighted keys under these numbers,
 * and an update runs Begin, then Cover for each layer, then Write. Later layers cover earlier
 * ones, so their order matters.
 */
#include "engine/animation/BonePose.h"

#include "engine/data/content/Wiring.h"

namespace Engine::Detail {

void BonePose::Layer::Add(std::size_t number, BoneValue value, vec4 key, float weight) {
  if (number >= sums.size()) sums.resize(number + 1);
  Sum& sum = sums[number];
  // A quaternion and its negative are the same turn, but added up they would cancel out. The first
  // key meets a sum of 0 and stays as it is.
  if (value == BoneValue::Turn && glm::dot(key, sum.weighed) < 0) key = -key;
  sum = {sum.weighed + key * weight, sum.weight + weight, value};
}

void BonePose::Layer::Add(const Layer& other, float weight) {
  for (std::size_t number = 0; number < other.sums.size(); ++number)
    if (const Sum& sum = other.sums[number]; sum.weight > 0) Add(number, sum.value, sum.weighed / sum.weight, sum.weight * weight);
}

int BonePose::Bind(Transform& root, const std::string& name, BoneValue kind) {
  // The -1 goes in before the search, so a name that is not found is remembered and not searched
  // for again.
  const auto [entry, isNew] = numbers.try_emplace({name, kind}, -1);
  if (!isNew) return entry->second;
  FindNearest(*root.Host(), [&, &number = entry->second](SceneObject& object) {
    if (object.Name() != name || &object == root.Host()) return false;
    Transform& bone = *object.Transform();
    const quat turn = bone.LocalRotation();
    const vec4 rest = kind == BoneValue::Turn    ? vec4(turn.x, turn.y, turn.z, turn.w)
                      : kind == BoneValue::Scale ? vec4(bone.LocalScale(), 0)
                                                 : vec4(0);
    number = static_cast<int>(values.size());
    values.push_back({Ref<Transform>(&bone), kind, rest, rest, rest, bone.LocalPosition()});
    return true;
  });
  return entry->second;
}

void BonePose::Begin() {
  for (Value& value : values) value.now = value.rest;
}

void BonePose::Cover(const Layer& layer, float weight) {
  for (std::size_t number = 0; number < layer.sums.size(); ++number) {
    const Layer::Sum& sum = layer.sums[number];
    if (sum.weight <= 0) continue;
    vec4& now = values[number].now;
    // A layer whose weights add up to 0.25 moves the value a quarter of the way; a sum of 2 counts
    // as 1, so it never overshoots.
    now = MixBoneValues(sum.value, now, sum.weighed / sum.weight, std::min(sum.weight, 1.0f) * weight);
  }
}

void BonePose::Write() {
  for (Value& value : values) {
    // Compares with what was last written, not with the bone, so a bone that no motion moves is
    // left alone.
    if (value.now == value.written || !value.bone) continue;
    const vec4 now = value.written = value.now;
    switch (value.kind) {
      case BoneValue::Offset: value.bone->SetLocalPosition(value.home + vec3(now)); break;
      // Mixed turns are not of length 1, and the quat constructor takes w first.
      case BoneValue::Turn: value.bone->SetLocalRotation(glm::normalize(quat(now.w, now.x, now.y, now.z))); break;
      case BoneValue::Scale: value.bone->SetLocalScale(vec3(now)); break;
    }
  }
}

}  // namespace Engine::Detail
