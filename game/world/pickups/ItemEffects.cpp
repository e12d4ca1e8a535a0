/*
 * Flies a pickup in up to two legs made of pooled objects. The world leg is thrown and bounces
 * until a random delay ends; then it is drawn into the target itself, or the screen leg takes over
 * from its position. Whichever leg flies last goes back to its pool and then calls Arrive on the
 * shared Pickup, which is what subscribers wait for. The looks come from the Regulation's pools,
 * so they are given back apart from the leg that wears them.
 */
#include "game/world/pickups/ItemEffects.h"

#include "engine/maths/Random.h"
#include "engine/render/Camera.h"
#include "engine/tween/TransformTweens.h"
#include "engine/ui/Screen.h"
#include "game/battle/motion/CharacterLocomotion.h"

namespace Radez::QV::Maps {

REGISTER(ItemScreenEffectController)
REGISTER(ItemWorldEffectController)

namespace {

using ScreenLegs = ObjectPooling::ObjectPools<ItemScreenEffectController>;
using WorldLegs = ObjectPooling::ObjectPools<ItemWorldEffectController>;

constexpr Seconds trailFadeTime = 1s, shrinkTime = 0.25s;

void Wear(const Engine::Component& pickup, const Ref<ObjectPooling::PoolableEffect>& look) {
  if (!look) return;
  look->Transform()->SetParent(pickup.Transform(), false);
  ExtensionMethods::ResetLocal(look->Transform());
}

}  // namespace

Observable<Unit> Pickup::CompleteInhal() const {
  if (hasArrived) return Engine::ReturnUnit();
  return arrival;
}

void Pickup::Arrive() {
  // Set before the notification, so that a subscriber who asks again from its callback is answered
  // at once and does not wait on a subject that is finishing.
  hasArrived = true;
  arrival.OnNext();
  arrival.OnCompleted();
}

Engine::Tween Inhal::Start(const Ref<Engine::Transform>& object) const {
  const vec3 from = object->Position();
  // The tween runs a share from 0 to 1 and not a position, so the end point can be read anew at
  // each step. `to` begins at the start: without any target the object stays where it is and the
  // tween still completes.
  auto draw = [object, target = Target, from, to = from](float share) mutable {
    if (target) to = target->Position();
    object->SetPosition(Engine::LerpUnclamped(from, to, share));
  };
  return Engine::Animate([] { return 0.0f; }, draw, 1.0f, Duration).Ease(Ease).BoundTo(object);
}

// --- Across the screen ---

Ref<ItemScreenEffectController> ItemScreenEffectController::Clone(const Ref<Engine::Canvas>& canvas, Regulation& regulation) const {
  const Ref<ItemScreenEffectController> leg = Engine::Single<ScreenLegs>().Rent(Host());
  leg->Transform()->SetParent(canvas->Transform(), false);
  leg->Host()->SetActive(false);
  leg->trailEffect = regulation.RentScreenTrailEffect();
  Wear(*leg, leg->trailEffect);
  ExtensionMethods::SetLayerRecursively(leg->Host(), Host()->Layer());
  return leg;
}

void ItemScreenEffectController::StartInhal(vec3 worldPosition, const Inhal& inhal, const PickupPtr& pickup) {
  const Ref<Engine::Camera> camera = Engine::Camera::Main();
  // Without a main camera the flight begins in the middle of the screen. The viewport runs from 0
  // to 1, so 0.5 of a width of 1920 is pixel 960.
  const vec2 seenAt = camera ? vec2(camera->WorldToViewportPoint(worldPosition)) : vec2(0.5f);
  Transform()->SetPosition(vec3(Engine::Screen::ToCanvas(seenAt * vec2(Engine::Screen::Width(), Engine::Screen::Height())), 0));
  Host()->SetActive(true);
  inhal.Start(Transform()).OnComplete([this, pickup] {
    // The trail is parted from the leg before the leg is returned, so it can shrink and fade on
    // its own time. The exchange leaves the pooled leg no hold on a trail that others may rent
    // next.
    if (const auto trail = std::exchange(trailEffect, nullptr)) {
      // On the canvas, where it can still be seen: it sinks into the counter.
      trail->Transform()->SetParent(Transform()->Parent());
      Engine::ScaleTo(trail->Transform(), 0, shrinkTime);
      trail->ReturnByTimer(trailFadeTime);
    }
    ReturnToPool();
    pickup->Arrive();
  });
}

void ItemScreenEffectController::ClearPool() { Engine::Single<ScreenLegs>().Clear(); }

// --- Through the world ---

PickupPtr ItemWorldEffectController::Clone(vec3 position, const Ref<Engine::Transform>& target, Regulation& regulation, std::int32_t amount,
                                           const Ref<ItemScreenEffectController>& screenLeg) const {
  const Ref<ItemWorldEffectController> leg = Engine::Single<WorldLegs>().Rent(Host());
  // Lifted by the capsule's diameter, 0.5 for a radius of 0.25, so that the throw does not begin
  // in the ground.
  const vec3 aboveGround = Engine::Axis::Up * (2 * leg->Mover().BoundingCapsule().Radius());
  leg->Transform()->Set(position + aboveGround, Engine::TurnAbout(Engine::Axis::Up, Engine::Random::Range(0.0f, 360.0f)));
  leg->Dress(regulation);
  leg->Throw(regulation);

  const auto pickup = std::make_shared<Pickup>(amount);
  const Inhal inhal{target, Seconds(regulation.inhalDuration), regulation.inhalEase};
  Engine::Timer(regulation.DrawInhalDelay(), &TimeManagements::VirtualTimeScaleSchedulers::Root())
      .Subscribe([leg, screenLeg, inhal, pickup] {
        if (!screenLeg) return leg->StartInhal(inhal, pickup);
        // The position is read before the world leg goes back to its pool.
        screenLeg->StartInhal(leg->Transform()->Position(), inhal, pickup);
        leg->ReturnToPool();
      })
      .AddTo(leg);
  return pickup;
}

void ItemWorldEffectController::ClearPool() { Engine::Single<WorldLegs>().Clear(); }

Battle::CharacterLocomotion& ItemWorldEffectController::Mover() const { return *GetComponent<Battle::CharacterLocomotion>(); }

void ItemWorldEffectController::Dress(Regulation& regulation) {
  rotateAmount = regulation.rotateAmount;
  looks = {regulation.RentModel(), regulation.RentWorldTrailEffect()};
  for (const auto& look : looks) Wear(*this, look);
}

void ItemWorldEffectController::Throw(const Regulation& regulation) {
  const Ref<Battle::CharacterLocomotionPhysics> physics = Mover().Physics();
  physics->SetTimeScale(TimeManagements::TimeScales::Root());
  physics->SetGravityScale(regulation.gravityScale);
  physics->SetUseGravity(true);
  throwVelocity = regulation.DrawThrow();
  physics->SetForce(throwVelocity);
  Mover()
      .GetGroundChecker()
      .Subscribe([this, physics, damp = regulation.bounceDamp] { physics->SetForce(throwVelocity *= damp); })
      .AddTo(bouncing);
  Mover()
      .ObstacleHit()
      .Subscribe([this, physics](const Engine::Hit& hit) {
        // The vertical part is set aside, so an upright wall turns the heading but not the height
        // of the bounce: (3, 5, 0) against the normal (-1, 0, 0) becomes (-3, 5, 0).
        const vec3 upwards(0, throwVelocity.y, 0);
        throwVelocity = Engine::Reflect(throwVelocity - upwards, hit.Normal) + upwards;
        physics->SetForce(throwVelocity, false);
      })
      .AddTo(bouncing);
}

void ItemWorldEffectController::OnFrame() { ExtensionMethods::AddRotation(Transform(), {0, rotateAmount, 0}); }

void ItemWorldEffectController::StartInhal(const Inhal& inhal, const PickupPtr& pickup) {
  // Bounces and gravity have to end first, or they would pull against the tween that now sets the
  // position.
  bouncing.Clear();
  Mover().Physics()->SetUseGravity(false);
  Mover().Physics()->ResetForce();
  inhal.Start(Transform()).OnComplete([this, pickup] {
    ReturnToPool();
    pickup->Arrive();
  });
}

void ItemWorldEffectController::OnDisableByObjectPool() {
  // Needed here too, since a leg that hands over to the screen does not pass through StartInhal.
  bouncing.Clear();
  Mover().ResetMotion();
  for (const auto& look : std::exchange(looks, {})) {
    if (!look) continue;
    look->Transform()->SetParent(nullptr);
    look->ReturnToPool();
  }
}

}  // namespace Radez::QV::Maps
