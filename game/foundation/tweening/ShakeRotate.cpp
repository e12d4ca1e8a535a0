/*
 * Shakes a target's rotation and remembers, for each target, its last shake and the local position
 * it had at the first one. Shake first settles what is left of the earlier shake, then starts a
 * new tween and stores it in the same entry.
 */
#include "game/foundation/tweening/ShakeRotate.h"

#include "engine/core/OrderedMap.h"
#include "engine/core/Single.h"
#include "engine/tween/TransformTweens.h"

namespace Radez::QV::Tweening {
namespace {

struct Shaken {
  vec3 localPosition;
  Engine::Tween tween;
};
struct ShakenTransforms {
  Engine::OrderedMap<Ref<Engine::Transform>, Shaken> all;
};

Shaken& Settle(const Ref<Engine::Transform>& target) {
  auto& all = Engine::Single<ShakenTransforms>().all;
  if (Shaken* shaken = all.Find(target)) {
    // Completed before the position is set, so that nothing the old tween does on ending can undo
    // it.
    shaken->tween.Complete();
    target->SetLocalPosition(shaken->localPosition);
    return *shaken;
  }
  // Subscribed once for each entry; without it the map would keep entries of destroyed targets.
  target->WhenDestroyed().Subscribe([target] { Engine::Single<ShakenTransforms>().all.Remove(target); });
  return all.Set(target, {target->LocalPosition(), {}});
}

}  // namespace

Engine::Tween ShakeRotate::Shake(const Ref<Engine::Transform>& target) const {
  // A reference into the shared map: the tween assigned to it is the one that the next shake
  // completes.
  Shaken& shaken = Settle(target);
  shaken.tween = Engine::ShakeRotation(
      target, {.Duration = Seconds(duration), .Strength = strength, .Vibrato = vibrato, .Randomness = randomness, .FadesOut = fadeOut});
  return shaken.tween;
}

}  // namespace Radez::QV::Tweening
