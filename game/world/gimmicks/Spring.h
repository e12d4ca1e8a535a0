#pragma once
#include "engine/maths/Curve.h"
#include "game/world/gimmicks/GimmickBehavior.h"

namespace Radez::QV::Maps::Gimmicks {

// Where a spring throws to.
class GimmickBehaviorTarget : public GimmickBehavior {};

// A pad with a trigger collider: it rises with the hero who steps on it and throws him onto its target. His own player tells the room,
// and then everybody plays the same flight.
class GimmickBehaviorSpring : public GimmickBehavior {
  FIELDS(GimmickBehaviorSpring, (Engine::Curve, bounceUpCurve, {{0, 0, 0, 0}, {1, 1, 0, 0}}), (float, bounceUpDuration, 0.2f),
         (Ref<GimmickBehaviorTarget>, target), (float, fullHeight, 3),  // how far the pad rises
         (float, duration, 2), (float, gravityScale, 5),                // of the flight
         (GimmickSound, sound), (Engine::Curve, bounceDownCurve, {{0, 1, 0, -1}, {1, 0, -1, 0}}), (float, bounceDownDuration, 0.5f))

public:
  const Ref<GimmickBehaviorTarget>& Target() const { return target; }
  float FullHeight() const { return fullHeight; }
  float Duration() const { return duration; }
  vec3 Gravity() const;

  void OnActorEnter(const Ref<Actor>& actor);  // on every player's side, by the actor's remote call
  void OnActorExit(const Ref<Actor>& actor);
  void ResetGimmick();

  void OnCreated() override;
  void OnMapStart() override;
  void Check(MapCheck& check) override;

private:
  void OnStepped(const Ref<SceneObject>& object);
  void BounceUp(const Ref<Actor>& actor);
  void Throw(const Ref<Actor>& actor);
  Observable<float> Clock();  // seconds since it was subscribed to, in each frame from the next on
  Observable<vec3> DoBounce(float length, const Engine::Curve& curve);  // how far the pad is above its rest

  bool isBouncing = false;
  vec3 bounceBeginPos{};
};

}  // namespace Radez::QV::Maps::Gimmicks
