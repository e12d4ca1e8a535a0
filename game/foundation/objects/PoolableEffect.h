#pragma once
#include "engine/animation/Animator.h"
#include "engine/render/ParticleSystem.h"
#include "game/foundation/objects/ObjectPools.h"
#include "game/foundation/time/TimeScale.h"
#include "game/foundation/time/VirtualTimeScaleScheduler.h"

namespace Radez::QV::ObjectPooling {

// All particles of one effect and its animation, at the speed of somebody's time.
class PoolableParticleSimulator {
public:
  explicit PoolableParticleSimulator(const Ref<SceneObject>& object);

  void Play();
  void SetSimulationSpeed(float speed);
  void SetParticleLoop(bool isLooping);
  // From now on as fast as the node, until Clear.
  void ObserveTimeScale(std::shared_ptr<const TimeManagements::TimeScale> timeScale);
  // One value in the first frame in which nothing flies any more.
  Observable<Unit> CompleteParticleAsObservable() const;
  void Clear() { subscriptions.Clear(); }

private:
  Ref<SceneObject> object;
  std::vector<Ref<Engine::ParticleSystem>> particleSystems;
  Ref<Engine::Animator> animator;  // or none
  Subscriptions subscriptions;
};

class PoolableEffect : public Poolable<PoolableEffect> {
  FIELDS(PoolableEffect)

public:
  PoolableParticleSimulator& Simulator();
  void ObserveTimeScale(std::shared_ptr<const TimeManagements::TimeScale> timeScale) { Simulator().ObserveTimeScale(std::move(timeScale)); }
  Observable<Unit> CompleteParticleAsObservable() { return Simulator().CompleteParticleAsObservable(); }
  void SetParticleLoop(bool isLooping) { Simulator().SetParticleLoop(isLooping); }

  // Goes back to its pool after that time, unless somebody has returned it before. Gives one value in that moment.
  Observable<Unit> ReturnByTimer(Seconds seconds, Engine::Scheduler& scheduler = TimeManagements::VirtualTimeScaleSchedulers::Root());

protected:
  void OnDisableByObjectPool() override;

private:
  std::unique_ptr<PoolableParticleSimulator> simulator;
  int returns = 0;  // a timer of an earlier use must not end this one
};

// Keeps particles moving while the engine's time is slow or stands still.
class ParticleSystemHolder : public Engine::Component {
  FIELDS(ParticleSystemHolder, (std::vector<Ref<Engine::ParticleSystem>>, particleSystems))

public:
  const std::vector<Ref<Engine::ParticleSystem>>& ParticleSystems() const { return particleSystems; }
  void SetUseUnScaledTime(bool isUnscaled);

private:
  SubscriptionSlot advance;
};

}  // namespace Radez::QV::ObjectPooling
