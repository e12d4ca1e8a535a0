#pragma once
#include "engine/tween/Sequence.h"
#include "game/battle/runtime/Fwd.h"
#include "game/foundation/tweening/ShakeRotate.h"
#include "game/world/input/Cameraman.h"

namespace Radez::QV::Events::Battle {
struct CameramanProperties;
}

namespace Radez::QV::Battle {

class BattleCameraEffects;

// Directs the rig beside it: turns it a little towards whom the hero fights, and backs away until all are in the picture who matter at this
// moment. It rests until the battle's tuning is loaded.
class BattleCameraController : public Engine::Component {
  FIELDS(BattleCameraController, (Tweening::ShakeRotate, shakeRotate))

public:
  void OnCreated() override;
  void OnLateFrame() override;
  int LateFrameOrder() const override { return Engine::LateOrder::CameraSettings; }

  const Ref<InputSystems::Cameraman>& Cameraman() const { return cameraman; }
  const Ref<Engine::Camera>& MainCamera() const { return cameraman->ControlledCamera(); }
  const Ref<BattleCameraEffects>& Effects() const { return effects; }
  float InitialCameramanDistance() const { return initialCameramanDistance; }  // where it stands when nothing asks for more

  // From wherever the rig stands then, without smoothing.
  Engine::Tween DollyTo(float distance, Seconds duration) const;
  Engine::Tween TurnTo(float pitch, float yaw, Seconds duration) const;  // degrees, the shorter way round
  // The camera follows nobody while the sequence plays, and afterwards only when control is resumed. One that still plays is completed.
  Engine::Tween InvokeSequence(const Engine::Tween& sequence, bool resumeControll);

  // The heading that is nearest to the wanted one, and at which the map can be looked at: it lacks the faces for all others. Degrees.
  float YawWithinMap(float wanted) const;
  // The same, no more than the limit away from the centre.
  static float LimitYaw(float wanted, float centre, float limit);

private:
  void ReceivePlayableActorEvent(const Ref<Actor>& player);
  void ReceiveEnemyEvent(const Ref<Actor>& enemy);
  void FollowAttack(const Ref<Actor>& player, bool isAttacking);
  void ApplyProperties(const Events::Battle::CameramanProperties& properties);

  vec3 WantedLead() const;
  float WantedDistance();
  float WantedYaw() const;

  Ref<InputSystems::Cameraman> cameraman;
  Ref<BattleCameraEffects> effects;
  float initialCameramanDistance = 0, initialCameramanPivotYaw = 0;
  Ref<Actor> followedHero;
  vec3 leadVelocity{0};
  Ref<Engine::Transform> yawAttentionObject;  // the hero's target
  Ref<Engine::Transform> lookAtTarget;        // an enemy whom the map points out; he counts for more
  std::vector<Ref<Engine::Transform>> dollyAttentionObjects;
  Ref<Engine::Transform> cachedTarget;  // among those, as long as the hero strikes at it
  Engine::Tween otherSequence;
};

}  // namespace Radez::QV::Battle
