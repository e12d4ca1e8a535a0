/*
 * Plays a pooled effect's particles and animation at a shared speed, tells when they have died
 * away, and sends the effect back to its pool after a delay. The simulator is made on first use
 * and stays for later rents, with its list of particle systems gathered once. A return cuts its
 * time subscriptions and raises a count, by which an older timer sees that its use is over. A
 * separate holder advances particles by real time.
 */
#include "game/foundation/objects/PoolableEffect.h"

namespace Radez::QV::ObjectPooling {

REGISTER(PoolableEffect)
REGISTER(ParticleSystemHolder)

using Engine::ParticleSystem;

PoolableParticleSimulator::PoolableParticleSimulator(const Ref<SceneObject>& object)
    : object(object),
      particleSystems(object->GetComponentsInChildren<ParticleSystem>(Engine::IncludeInactive)),
      animator(object->GetComponentInChildren<Engine::Animator>(Engine::IncludeInactive)) {}

void PoolableParticleSimulator::Play() {
  for (const Ref<ParticleSystem>& system : particleSystems) system->Play();
}
void PoolableParticleSimulator::SetSimulationSpeed(float speed) {
  for (const Ref<ParticleSystem>& system : particleSystems) system->SetSimulationSpeed(speed);
  if (animator) animator->SetSpeed(speed);
}
void PoolableParticleSimulator::SetParticleLoop(bool isLooping) {
  for (const Ref<ParticleSystem>& system : particleSystems) system->SetLoop(isLooping);
}

void PoolableParticleSimulator::ObserveTimeScale(std::shared_ptr<const TimeManagements::TimeScale> timeScale) {
  Engine::Watch(object, [timeScale = std::move(timeScale)] {
    return timeScale->Value();
  }).Subscribe([this](float speed) {
      SetSimulationSpeed(speed);
    }).AddTo(subscriptions);
}

Observable<Unit> PoolableParticleSimulator::CompleteParticleAsObservable() const {
  return object->EveryFrame().First([systems = particleSystems] {
    // A system that is gone counts as finished, and so does an effect without any.
    return std::ranges::none_of(systems, [](const Ref<ParticleSystem>& system) { return system && system->IsAlive(false); });
  });
}

PoolableParticleSimulator& PoolableEffect::Simulator() {
  if (!simulator) simulator = std::make_unique<PoolableParticleSimulator>(Host());
  return *simulator;
}

Observable<Unit> PoolableEffect::ReturnByTimer(Seconds seconds, Engine::Scheduler& scheduler) {
  const Engine::Subject<Unit> due;
  scheduler.Schedule(seconds, [effect = Ref<PoolableEffect>(this), due, use = returns] {
    if (!effect) return;
    // Say the timer was set at count 3 and the effect was returned by hand, which made it 4: the
    // next use is left alone, though the waiting caller still gets its value.
    if (use == effect->returns && !effect->IsPooledInstance()) effect->ReturnToPool();
    due.OnNext();
    due.OnCompleted();
  });
  return due;
}

void PoolableEffect::OnDisableByObjectPool() {
  ++returns;
  Simulator().Clear();
}

void ParticleSystemHolder::SetUseUnScaledTime(bool isUnscaled) {
  // Dropped first, so that asking twice for real time does not advance the particles twice a
  // frame.
  advance.Clear();
  if (!isUnscaled) return;
  Engine::EveryFrame()
      .TakeUntilDestroyed(this)
      .Subscribe([this] {
        for (const Ref<ParticleSystem>& system : particleSystems)
          if (system && system->Host()->ActiveInHierarchy()) system->Advance(Engine::Clock::RealFrameTime());
      })
      .AddTo(advance);
}

}  // namespace Radez::QV::ObjectPooling
