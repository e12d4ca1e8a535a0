#pragma once
// The two legs of a pickup's way: through the world, and from there across the screen when its target is an icon.
#include "engine/tween/Fwd.h"
#include "engine/ui/Fwd.h"
#include "game/battle/actors/Fwd.h"
#include "game/world/pickups/ItemSpawnerAdjuster.h"

namespace Radez::QV::Maps {

// What is on its way to a counter. It outlives the objects that show it, which go back to their pools before it arrives.
class Pickup {
public:
  explicit Pickup(std::int32_t amount) : amount(amount) {}

  // Read it on arrival: more may be put onto it while it flies.
  std::int32_t ResourceAmount() const { return amount; }
  void AddResourceAmount(std::int32_t more) { amount += more; }
  // One value, when it arrives; at once for one that has.
  Observable<Unit> CompleteInhal() const;
  void Arrive();

private:
  std::int32_t amount;
  bool hasArrived = false;
  Subject<Unit> arrival;
};
using PickupPtr = std::shared_ptr<Pickup>;

// The last stretch, into a target that may move. When that is gone, the flight ends where it last was.
struct Inhal {
  Ref<Engine::Transform> Target;
  Seconds Duration{0};
  Engine::Ease Ease{};

  // The tween that draws the object in from where it stands.
  Engine::Tween Start(const Ref<Engine::Transform>& object) const;
};

class ItemScreenEffectController : public ObjectPooling::Poolable<ItemScreenEffectController> {
  FIELDS(ItemScreenEffectController)

public:
  // One of this template from the pool, unseen until its flight begins.
  Ref<ItemScreenEffectController> Clone(const Ref<Engine::Canvas>& canvas, Regulation& regulation) const;
  // From where the main camera sees that place.
  void StartInhal(vec3 worldPosition, const Inhal& inhal, const PickupPtr& pickup);
  static void ClearPool();

private:
  Ref<ObjectPooling::PoolableEffect> trailEffect;
};

class ItemWorldEffectController : public ObjectPooling::Poolable<ItemWorldEffectController> {
  FIELDS(ItemWorldEffectController)

public:
  // Throws one of this template from the pool. With a screen leg it hands over to that; without, it flies to the target itself.
  PickupPtr Clone(vec3 position, const Ref<Engine::Transform>& target, Regulation& regulation, std::int32_t amount,
                  const Ref<ItemScreenEffectController>& screenLeg = {}) const;
  static void ClearPool();

  void OnFrame() override;

private:
  void Dress(Regulation& regulation);
  Battle::CharacterLocomotion& Mover() const;
  void Throw(const Regulation& regulation);
  void StartInhal(const Inhal& inhal, const PickupPtr& pickup);
  void OnDisableByObjectPool() override;

  float rotateAmount = 0;
  vec3 throwVelocity{};
  std::array<Ref<ObjectPooling::PoolableEffect>, 2> looks;  // model and trail
  Subscriptions bouncing;
};

}  // namespace Radez::QV::Maps
