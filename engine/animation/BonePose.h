#pragma once
#include "engine/animation/BoneMotion.h"

namespace Engine::Detail {

// The bones of one figure that motions have moved so far. Each update begins from their rest, and every layer of every controller covers
// what it moves: so a bone that nothing moves any more goes back to its rest.
class BonePose {
public:
  // What one layer says of the values, by their numbers.
  class Layer {
  public:
    void Clear() { std::ranges::fill(sums, Sum()); }
    void Add(std::size_t number, BoneValue value, vec4 key, float weight);
    void Add(const Layer& other, float weight);

  private:
    friend class BonePose;
    struct Sum {
      vec4 weighed{0};
      float weight = 0;
      BoneValue value = BoneValue::Offset;
    };
    std::vector<Sum> sums;
  };

  // The number of a value of the nearest object of that name below the root; -1 when there is none. As it stands now is its rest.
  int Bind(Transform& root, const std::string& bone, BoneValue value);

  void Begin();
  void Cover(const Layer& layer, float weight);
  void Write();

private:
  struct Value {
    Ref<Transform> bone;
    BoneValue kind;
    vec4 rest, now, written;  // an offset rests at 0
    vec3 home;                // what offsets are counted from
  };
  std::vector<Value> values;
  std::map<std::pair<std::string, BoneValue>, int> numbers;
};

}  // namespace Engine::Detail
