/*
 * Rents particle effects from a pool, places them and sees that they go back. The static calls
 * reach one spawner object, which Setup brings in from its bundle and which registers itself when
 * created; it lists the template for each effect type. Until it is there, renting by type gives an
 * empty reference, so callers check what they get. Hits arrive at PlayHitEffect, which sends the
 * small ones to a single effect on a timer and the smashes to a bundle of three that goes back as
 * a whole.
 */
#include "game/battle/effects/EffectSpawner.h"

#include "engine/core/Single.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/PoolManager.h"
#include "game/battle/hits/HitData.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleTimeSchedulers.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Battle {

REGISTER(EffectSpawner)

namespace {

struct LivingEffectSpawner {
  Ref<EffectSpawner> spawner;
};

EffectRef RentEffectAt(EffectType type, vec3 position) {
  const EffectRef effect = EffectSpawner::InstantiateEffect(type);
  if (effect) effect->Transform()->SetPosition(position);
  return effect;
}

// Element numbers start at 1 and the list at 0: with three records, element 1 gets the first, 3
// the last, and 0 or 4 none. The pointer leads into the spawner's own list, so it is good only
// while that list stands.
template <class Record>
const Record* RecordOfElement(const std::vector<Record>& records, Protocol::ElementType element) {
  const auto number = static_cast<std::size_t>(element);
  return number >= 1 && number <= records.size() ? &records[number - 1] : nullptr;
}

// The three effects of one smash, and what watches over them.
struct SmashEffectBundle {
  EffectRef Hit, Smash, Trail;
  Subscriptions watches;

  // The trail hangs on the struck actor and is taken off him first, so that it does not go into
  // the pool as his child. Returning empties the three references, so a second call finds nothing
  // to give back.
  void Return() {
    if (Trail) Trail->Transform()->SetParent({}, false);
    for (EffectRef* effect : {&Hit, &Smash, &Trail}) EffectSpawner::Return(*effect);
    watches.Clear();
  }
};

}  // namespace

Ref<EffectSpawner> EffectSpawner::Instance() { return Engine::Single<LivingEffectSpawner>().spawner; }
void EffectSpawner::OnCreated() { Engine::Single<LivingEffectSpawner>().spawner = this; }

// The subscription made here starts the load even if the caller never listens. As the result is
// shared, a caller who does listen causes no second spawner.
Observable<Unit> EffectSpawner::Setup() {
  const auto loaded =
      AssetManagements::AssetBundleManager::Instance()
          .ReserveAssetBundle(std::string(AssetManagements::AssetNamingConventions::EffectSpawner))
          .First()
          .Do([](const AssetManagements::AssetBundleReferenceDataPtr& bundle) { Engine::Instantiate(bundle->GetObject<SceneObject>()); })
          .AsUnit()
          .ShareLast();
  loaded.Subscribe();
  return loaded;
}

// Everything rented is held until the end. If each effect went back at once, the next round would
// get the same one again and the pool would not grow; three rounds held this way leave three of
// each listed type.
Routine EffectSpawner::PreloadHitEffects(int preloadNum, int intervalCount) {
  using enum EffectType;
  std::vector<EffectRef> rented;
  int count = 0;
  for (int round = 0; round < preloadNum; ++round)
    for (const EffectType type : std::vector{HitL, HitM, HitS, HitSS, SmsahHitL, SmashL, SmashTrailL, SmashHitM, SmashM, SmashTrailM,
                                             SmashHitS, SmashS, SmashTrailS, WallHit}) {
      rented.push_back(InstantiateEffect(type));
      // The wait comes after intervalCount + 1 effects: with 2, the first and second only raise
      // the count, and the third resets it and waits for the next frame.
      if (count++ < intervalCount) continue;
      count = 0;
      co_await Engine::NextFrame{};
    }
  rented.push_back(InstantiateEffect(MageWeaponDisabler));
  for (EffectRef& effect : rented) Return(effect);
}

// --- Renting ---

EffectRef EffectSpawner::InstantiateEffect(const Ref<SceneObject>& particleTemplate) {
  return ObjectPooling::PoolManager::Effects().Rent(particleTemplate);
}

// None if the spawner is not there yet or has no row for the type.
EffectRef EffectSpawner::InstantiateEffect(EffectType effectType) {
  const Ref<EffectSpawner> spawner = Instance();
  if (!spawner) return {};
  const auto row = std::ranges::find(spawner->effects, effectType, &Row::type);
  return row == spawner->effects.end() ? EffectRef() : InstantiateEffect(row->effect);
}

EffectRef EffectSpawner::InstantiateEffect(const Ref<SceneObject>& particleTemplate, vec3 position, quat rotation, float scale,
                                           std::shared_ptr<const TimeManagements::TimeScale> timeScale) {
  const EffectRef effect = InstantiateEffect(particleTemplate);
  if (!effect) return {};
  if (timeScale) effect->ObserveTimeScale(std::move(timeScale));
  effect->Transform()->Set(position, rotation);
  effect->Transform()->SetLocalScale(vec3(scale));
  return effect;
}

EffectRef EffectSpawner::InstantiateEffect(const Ref<SceneObject>& particleTemplate, vec3 position, quat rotation, float scale,
                                           std::shared_ptr<const TimeManagements::TimeScale> timeScale, Engine::Scheduler& timeScheduler) {
  const EffectRef effect = InstantiateEffect(particleTemplate, position, rotation, scale, std::move(timeScale));
  if (!effect) return {};
  // The first particle system, even an inactive one, gives the lifetime for the whole effect.
  // Without one the time is 0.
  const auto first = effect->GetComponentInChildren<Engine::ParticleSystem>(Engine::IncludeInactive);
  effect->ReturnByTimer(Seconds(first ? first->Duration() : 0), timeScheduler);
  return effect;
}

EffectRef EffectSpawner::CreateElementMatchLoop(Protocol::ElementType element) {
  const auto* effects = Instance() ? RecordOfElement(Instance()->elementMatchUIEffects, element) : nullptr;
  return effects ? InstantiateEffect(effects->loop) : EffectRef();
}

EffectRef EffectSpawner::CreateElementMatchBack(Protocol::ElementType element) {
  const auto* effects = Instance() ? RecordOfElement(Instance()->elementMatchUIEffects, element) : nullptr;
  return effects ? InstantiateEffect(effects->back) : EffectRef();
}

const FeverGaugeEffect* EffectSpawner::GetFeverGaugeEffect(Protocol::ElementType element) {
  return Instance() ? RecordOfElement(Instance()->feverGaugeEffects, element) : nullptr;
}

// The caller's reference is emptied first, so it cannot be given back twice through the same
// variable. An effect that a timer has already sent home, or that belongs to no pool, is left
// alone.
void EffectSpawner::Return(EffectRef& effect) {
  if (const EffectRef held = std::exchange(effect, {}); held && held->Pool() && !held->IsPooledInstance()) held->ReturnToPool();
}

// --- Hits ---

std::uint8_t EffectSpawner::GetHitEffectPosition(const std::vector<Ref<Targeting::ITargetable>>& targets,
                                                 const Ref<Engine::Transform>& bulletTransform) {
  std::uint8_t nearest = 0;
  float least = std::numeric_limits<float>::infinity();
  for (const Ref<Targeting::ITargetable>& target : targets) {
    if (!target || !bulletTransform) continue;
    const vec3 away = target->Transform()->Position() - bulletTransform->Position();
    if (const float distance = glm::dot(away, away); distance < least) least = distance, nearest = target->TargetsIndex();
  }
  return nearest;
}

void EffectSpawner::PlayHitEffect(HitEffectType hitEffectType, std::uint8_t hitEffectPosition, const Ref<Actor>& hitActor, bool isWin) {
  // Relies on the order of HitEffectType: the smashes stand after the plain hits, with SmashS as
  // the lowest.
  if (hitEffectType >= HitEffectType::SmashS) {
    PlaySmashEffect(hitEffectType, hitActor);
    if (isWin) RentEffectAt(EffectType::BattleFinishSmashEffect, hitActor->Transform()->Position());
    return;
  }
  // The number comes from another player's game.
  const Targeting::TargetList& points = hitActor->Targets();
  // A number beyond the list, or one whose point is empty, falls back to the actor's own position.
  const bool isPoint = hitEffectPosition < points.size() && points[hitEffectPosition];
  PlayKnockbackEffect(hitEffectType, isPoint ? points[hitEffectPosition]->Transform() : hitActor->Transform(),
                      BattleTimeSchedulers::GetTimeScheduler(hitActor, SchedulerType::Smash));
}

void EffectSpawner::PlayKnockbackEffect(HitEffectType hitEffectType, const Ref<Engine::Transform>& hitTransform,
                                        Engine::Scheduler& scheduler) {
  // Indexed by the value of HitEffectType, so the order here has to follow that enum: 0 is HitSS
  // and 3 is HitL. Larger values play nothing.
  constexpr std::array bySize{EffectType::HitSS, EffectType::HitS, EffectType::HitM, EffectType::HitL};
  const auto size = static_cast<std::size_t>(hitEffectType);
  if (size >= bySize.size()) return;
  if (const EffectRef effect = RentEffectAt(bySize[size], hitTransform->Position())) effect->ReturnByTimer(HitEffectPlayTime, scheduler);
}

void EffectSpawner::PlaySmashEffect(HitEffectType hitEffectType, const Ref<Actor>& smashActor) {
  const Ref<EffectSpawner> spawner = Instance();
  if (!spawner) return;
  using enum EffectType;
  // Whatever is neither SmashL nor SmashM gets the small set.
  const auto [hit, smash, trail] = hitEffectType == HitEffectType::SmashL   ? std::array{SmsahHitL, SmashL, SmashTrailL}
                                   : hitEffectType == HitEffectType::SmashM ? std::array{SmashHitM, SmashM, SmashTrailM}
                                                                            : std::array{SmashHitS, SmashS, SmashTrailS};
  const vec3 position = smashActor->Transform()->Position();
  // Shared because two callbacks use it. The timer below owns it and so keeps it, with its
  // watches, until the time is up.
  const auto bundle = std::make_shared<SmashEffectBundle>();
  bundle->Hit = RentEffectAt(hit, position);
  bundle->Smash = RentEffectAt(smash, position);
  bundle->Trail = InstantiateEffect(trail);
  if (bundle->Trail) {
    bundle->Trail->Transform()->SetParent(smashActor->Transform(), false);
    bundle->Trail->Transform()->SetLocalPosition(vec3(0));
  }

  // Whichever of landing and time comes first empties the bundle: by the other, the same effects may serve the next smash.
  const Ref<CharacterLocomotion> locomotion = smashActor->CharacterLocomotion();
  // The trail points along the actor's flight and is turned late in the frame. While IsMoved is
  // false it keeps its last direction.
  spawner->EveryLateFrame()
      .TakeUntilDestroyed(smashActor)
      .Subscribe([trail = bundle->Trail, locomotion] {
        if (trail && locomotion->IsMoved()) trail->Transform()->SetForward(locomotion->Velocity());
      })
      .AddTo(bundle->watches);
  // This watch is stored in the bundle itself, so holding the bundle strongly would make a ring
  // that keeps itself alive. The locked pointer keeps it in being while Return clears the very
  // watch that is running.
  locomotion->GetGroundChecker()
      .TakeUntilDestroyed(smashActor)
      .Subscribe([weak = std::weak_ptr(bundle)] {
        if (const auto landed = weak.lock()) landed->Return();
      })
      .AddTo(bundle->watches);
  // Tied to the spawner and not to the actor, so the effects are handed back even if he is
  // destroyed before he lands. After a landing it still fires, but finds the bundle empty.
  Engine::Timer(SmashEffectPlayTime, &BattleTimeSchedulers::GetTimeScheduler(smashActor, SchedulerType::Smash))
      .AsUnit()
      .Subscribe([bundle] { bundle->Return(); })
      .AddTo(spawner);
}

void EffectSpawner::PlayFlickSmashEffect(vec3 position, int combinationState) {
  const EffectRef effect = RentEffectAt(EffectType::FlickSmash, position);
  if (!effect) return;
  const auto& colours = BattleAdjusters::Instance()->ActionSettings->FlickAttackStateColors;
  // A negative state turns into a huge number in the cast, so it ends up white like one beyond the
  // list.
  const Colour colour = static_cast<std::size_t>(combinationState) < colours.size() ? colours[combinationState] : Colour::White;
  // Inactive systems are coloured too, as they may start later. The colour is set on each rental,
  // because a pooled effect still carries the one from its last use.
  for (const auto& system : effect->GetComponentsInChildren<Engine::ParticleSystem>(Engine::IncludeInactive)) system->SetStartColor(colour);
  // It has no fixed time: it goes back when its particles are done.
  effect->CompleteParticleAsObservable().Subscribe([effect] { effect->ReturnToPool(); }).AddTo(effect);
}

void EffectSpawner::PlayMemberChangedEffect(vec3 position) {
  if (const EffectRef effect = RentEffectAt(EffectType::MemberChanged, position)) effect->ReturnByTimer(3s);
}

}  // namespace Radez::QV::Battle
