#pragma once
#include <map>

#include "game/battle/models/Fwd.h"
#include "game/foundation/objects/PoolableEffect.h"

namespace Radez::QV {
class Actor;
}

namespace Radez::QV::Battle {

// Effects that sit on a model's bones and are switched by their number: the blaze of a boss in his second phase.
class SkeletonEffectHolder : public Engine::Component {
public:
  struct Setting {
    FIELDS(Setting, (std::string, bone), (Ref<SceneObject>, effect))
  };
  FIELDS(SkeletonEffectHolder, (std::vector<Setting>, settings))

public:
  // Nothing happens for a number without a setting, or a bone that the model lacks.
  void SetEffectActive(const Ref<Actor>& actor, int index, bool isActive);

private:
  void Show(const Ref<Actor>& actor, int index);
  void Hide(int index);

  std::map<int, Ref<ObjectPooling::PoolableEffect>> spawnedEffects;
};

}  // namespace Radez::QV::Battle
