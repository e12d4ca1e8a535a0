#pragma once
#include "game/battle/effects/EffectSpawner.h"

namespace Radez::QV::Battle {

namespace Adjusters {
class FeverFootGaugeAdjuster : public Engine::Asset {
public:
  // The effects' size at an empty and at a full gauge, and the rate below which a fever shows that it is running out.
  FIELDS(FeverFootGaugeAdjuster, (vec3, FromScale), (vec3, ToScale), (float, FewLeftRate))
};
}  // namespace Adjusters

// The fever gauge of the player's hero, as a ring of his element about his feet: it grows with every hit, and burns while the fever lasts.
class FeverFootGaugeController : public Engine::Component {
  FIELDS(FeverFootGaugeController)

public:
  static Ref<FeverFootGaugeController> Attach(const Ref<Actor>& actor);
  void OnLateFrame() override;
  void OnDestroyed() override { End(); }

private:
  void Setup();  // for the member who is out
  void UpdateGauge(float oldRate, float newRate);
  void UpdateGaugeImmediate(float rate);
  void CreateFeverModeEffect(float rate);
  void CreateAdditiveEffect(float rate);
  EffectRef Create(Ref<SceneObject> FeverGaugeEffect::*kind, float rate) const;
  void ReturnToPoolFeverModeEffects();
  void End();

  Ref<Actor> actor;
  EffectRef gauge, feverMode, feverModeFewLeft;
  std::deque<EffectRef> additives;  // the oldest first
  SubscriptionSlot gaugeWatch;
  Subscriptions watches;
};

}  // namespace Radez::QV::Battle
