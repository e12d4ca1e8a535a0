/*
 * Loads the effects of the buffs, debuffs and ailments that a battle can use, and shows them on an
 * actor while they run on its member on the field. Setup fills one spawner, and the static methods
 * find it through a shared slot and rent effects from the pool. For each actor a ShownModifiers
 * listens for modifiers that start and finish; it hands stat and special modifiers to one of four
 * groups whose types take turns, and gives each ailment an effect of its own. Bundles must have
 * arrived before a buff or debuff is shown, since one without a package gets no sign.
 */
#include "game/battle/status/StatusModifierEffects.h"

#include "engine/core/Single.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/PoolManager.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/status/ActorExtentions.h"
#include "game/battle/status/ActorStatus.h"
#include "game/battle/status/ActorStatusModifier.h"
#include "game/battle/status/StatusModifiers.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/foundation/objects/PoolableEffect.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::EffectControllers::StatusModifier {

REGISTER(ParameterModifierEffectPackage)
REGISTER(StatusModifierEffectSpawner)

using AssetManagements::AssetNamingConventions;
using Battle::StatusModifierType;
using ObjectPooling::PoolableEffect;
using ObjectPooling::PoolManager;

namespace {

struct CurrentSpawner {
  Ref<StatusModifierEffectSpawner> spawner;
};

template <class T>
Ref<T> LoadedFor(const std::map<StatusModifierType, Ref<T>>& loaded, StatusModifierType type) {
  // Looks up with find because operator[] would leave an empty entry behind, and try_emplace would
  // then refuse the real package.
  const auto found = loaded.find(type);
  return found == loaded.end() ? Ref<T>() : found->second;
}

}  // namespace

StatusModifierEffectSpawner::TypePath StatusModifierEffectSpawner::TypePath::CreateAsBuff(StatusModifierType type) {
  return {type, AssetNamingConventions::BuffParameterModifierPackage(static_cast<std::uint8_t>(type))};
}
StatusModifierEffectSpawner::TypePath StatusModifierEffectSpawner::TypePath::CreateAsDebuff(StatusModifierType type) {
  return {type, AssetNamingConventions::DebuffParameterModifierPackage(static_cast<std::uint8_t>(type))};
}
StatusModifierEffectSpawner::TypePath StatusModifierEffectSpawner::TypePath::CreateAsStatusAilment(StatusModifierType type) {
  return {type, AssetNamingConventions::StatusAilmentEffectTemplate(static_cast<std::uint8_t>(type))};
}

Observable<Unit> StatusModifierEffectSpawner::Setup(std::span<const TypePath> usingBuffTypePaths,
                                                    std::span<const TypePath> usingDebuffTypePaths,
                                                    std::span<const TypePath> usingStatusAilmentTypePaths) {
  const auto spawner = Engine::NewObject("StatusModifierEffectSpawner")->AddComponent<StatusModifierEffectSpawner>();
  // The ready value keeps the list from being empty, so a battle without any modifiers still has
  // something for WhenAll to wait on.
  std::vector<Observable<Unit>> arrivals{Engine::Return(Unit{})};
  const auto reserve = [&](const TypePath& path, bool isBuff) {
    const auto arrival = AssetManagements::AssetBundleManager::Instance().ReserveAssetBundle(path.AssetBundlePath).First();
    arrival
        .Subscribe([spawner, type = path.Type, isBuff](const AssetManagements::AssetBundleReferenceDataPtr& bundle) {
          // Holding the bundle comes first; the object taken from it is then filed by type. For an
          // ailment isBuff plays no part, which is why the third list can pass false.
          spawner->bundles.push_back(bundle);
          if (IsStatusAilment(type))
            spawner->AddStatusAilment(type, bundle->GetObject<SceneObject>());
          else
            spawner->AddPackage(type, isBuff, bundle->GetObject<ParameterModifierEffectPackage>());
        })
        .AddTo(spawner);
    arrivals.push_back(arrival.AsUnit());
  };
  for (const TypePath& path : usingBuffTypePaths) reserve(path, true);
  for (const TypePath& path : usingDebuffTypePaths) reserve(path, false);
  for (const TypePath& path : usingStatusAilmentTypePaths) reserve(path, false);
  return Engine::WhenAll(arrivals).AsUnit();
}

// The static methods reach the spawner only through this slot. A spawner made later takes the
// place of the earlier one.
void StatusModifierEffectSpawner::OnCreated() { Engine::Single<CurrentSpawner>().spawner = this; }

void StatusModifierEffectSpawner::AddPackage(StatusModifierType type, bool isBuff, const Ref<ParameterModifierEffectPackage>& package) {
  (isBuff ? buffPackages : debuffPackages).try_emplace(type, package);
}

void StatusModifierEffectSpawner::AddStatusAilment(StatusModifierType type, const Ref<SceneObject>& effectTemplate) {
  statusAilmentTemplate.try_emplace(type, effectTemplate);
}

Ref<ParameterModifierEffectPackage> StatusModifierEffectSpawner::Package(StatusModifierType type, bool isBuff) {
  const auto& spawner = Engine::Single<CurrentSpawner>().spawner;
  return spawner ? LoadedFor(isBuff ? spawner->buffPackages : spawner->debuffPackages, type) : nullptr;
}

Ref<PoolableEffect> StatusModifierEffectSpawner::InstantiateParameterModifierStartEffect(StatusModifierType type, bool isBuff) {
  const auto package = Package(type, isBuff);
  return package ? PoolManager::Effects().Rent(package->Start) : nullptr;
}

Ref<PoolableEffect> StatusModifierEffectSpawner::InstantiateParameterModifierLoopEffect(StatusModifierType type, bool isBuff) {
  const auto package = Package(type, isBuff);
  return package ? PoolManager::Effects().Rent(package->Loop) : nullptr;
}

Ref<PoolableEffect> StatusModifierEffectSpawner::InstantiateStatusAilmentEffect(StatusModifierType type) {
  const auto& spawner = Engine::Single<CurrentSpawner>().spawner;
  return spawner ? PoolManager::Effects().Rent(LoadedFor(spawner->statusAilmentTemplate, type)) : nullptr;
}

namespace {

using Battle::StatusModifiers::StatusModifierBaseSpec;
using TimeManagements::VirtualTimeScaleSchedulers;

constexpr Seconds startEffectLife = 3s;

// Hangs the effect on the actor at its origin. An empty effect gives an empty result, so callers
// can pass on whatever the spawner returned.
Ref<PoolableEffect> PutOn(const Ref<Actor>& actor, const Ref<PoolableEffect>& effect) {
  if (!effect) return {};
  effect->Transform()->SetParent(actor->Transform(), false);
  effect->Transform()->SetLocalPosition(vec3(0));
  ExtensionMethods::SetLayerRecursively(effect->Host(), actor->Host()->Layer());  // a camera that leaves him out leaves out his signs
  return effect;
}

// Returns the effect only if it has a pool and is not back in it already, then unhooks it from the
// actor in either case. Empty effects are allowed.
void TakeOff(const Ref<PoolableEffect>& effect) {
  if (!effect) return;
  if (effect->Pool() && !effect->IsPooledInstance()) effect->ReturnToPool();
  effect->Transform()->SetParent(nullptr, false);
}

// Buffs, or debuffs, of one family. One is shown at a time; several take turns.
class ParameterModifierEffectController {
public:
  ParameterModifierEffectController(bool isBuff, const Ref<Actor>& actor) : isBuff(isBuff), actor(actor) {}

  void Add(StatusModifierType type, bool instantiateStartEffect) {
    // A type is listed once however many modifiers of it run, so the caller must call Remove only
    // when the last of them has ended.
    if (std::ranges::find(types, type) != types.end()) return;
    types.push_back(type);
    // A second type does not push the first aside: it waits for the next turn and gets no start
    // effect. With attack showing and defence added, attack stays until the interval passes, then
    // Show(1) brings defence and Show(2) wraps round to attack.
    if (types.size() > 1) return StartTurns();
    Show(0);
    if (instantiateStartEffect) ShowStart(type);
  }

  void Remove(StatusModifierType type) {
    const auto found = std::ranges::find(types, type);
    if (found == types.end()) return;
    const auto index = static_cast<std::size_t>(found - types.begin());
    types.erase(found);
    // A single type needs no turns; without this its effect would be faded out and rented anew at
    // every interval.
    if (types.size() < 2) turns.Clear();
    // Keeps currentIndex on the type being shown. With three types and the last showing (2),
    // removing the first moves the index to 1 and leaves the effect alone. Removing the shown one
    // calls Show(2), which wraps to 0 because two types are left.
    if (types.empty())
      FadeOut();
    else if (index == currentIndex)
      Show(currentIndex);
    else if (index < currentIndex)
      --currentIndex;
  }

  void Clear() {
    types.clear();
    turns.Clear();
    // The waits for fading effects are dropped before the effects are taken off, so none of them
    // comes back later to take off an effect that the pool may have lent out again.
    fades.Clear();
    TakeOff(std::exchange(currentEffect, {}));
    std::ranges::for_each(std::exchange(fading, {}), TakeOff);
  }

  // It goes with the hero, but does not turn with him.
  void KeepUpright() const {
    // The effect is a child of the actor and inherits its turning, so the world rotation has to be
    // set back every late frame.
    if (currentEffect) currentEffect->Transform()->SetRotation(quat(1, 0, 0, 0));
  }

private:
  void StartTurns() {
    // Turns already running are left alone, so a third type joins the round without delaying the
    // next change.
    if (!turns.IsEmpty()) return;
    const Seconds turn(Battle::BattleAdjusters::Instance()->StatusModifierEffect->ChangeEffectDuration());
    Engine::Interval(turn, &VirtualTimeScaleSchedulers::Actors()).Subscribe([this] { Show(currentIndex + 1); }).AddTo(turns);
  }

  void Show(std::size_t index) {
    FadeOut();
    // The modulo covers both the step past the end and the gap after a removal. The list must not
    // be empty here; Add and Remove see to that.
    currentIndex = index % types.size();
    currentEffect = PutOn(actor, StatusModifierEffectSpawner::InstantiateParameterModifierLoopEffect(types[currentIndex], isBuff));
    if (currentEffect) currentEffect->SetParticleLoop(true);
  }

  void ShowStart(StatusModifierType type) {
    // The timer belongs to the actor and not to this group, so Clear does not cut a start effect
    // short.
    if (const auto effect = PutOn(actor, StatusModifierEffectSpawner::InstantiateParameterModifierStartEffect(type, isBuff)))
      Engine::Timer(startEffectLife, &VirtualTimeScaleSchedulers::Root()).Subscribe([effect] { TakeOff(effect); }).AddTo(actor);
  }

  void FadeOut() {
    const Ref<PoolableEffect> effect = std::exchange(currentEffect, {});
    if (!effect) return;
    // With looping off, the particles already out can die away. Until then the effect is kept in
    // the fading list, where Clear can still find it.
    effect->SetParticleLoop(false);
    fading.push_back(effect);
    effect->CompleteParticleAsObservable()
        .Subscribe([this, effect] {
          std::erase(fading, effect);
          TakeOff(effect);
        })
        .AddTo(fades);
  }

  bool isBuff;
  Ref<Actor> actor;
  std::vector<StatusModifierType> types;  // in the order of their coming
  std::size_t currentIndex = 0;
  Ref<PoolableEffect> currentEffect;
  std::vector<Ref<PoolableEffect>> fading;
  SubscriptionSlot turns;
  Subscriptions fades;
};

// All that one hero's actor shows.
class ShownModifiers {
public:
  // The order of the four groups must match the index that GroupOf works out. Their callbacks hold
  // their address, so they are built in place and must not be moved.
  explicit ShownModifiers(const Ref<Actor>& actor) : actor(actor), groups{{true, actor}, {false, actor}, {true, actor}, {false, actor}} {
    actor->Receive<Events::Battle::StartStatusModifier>()
        .Where([this](const auto& started) { return started.ActorStatus() == currentStatus; })
        .Subscribe([this](const auto& started) { Show(started.Spec().BaseSpec, true); })
        .AddTo(subscriptions);
    actor->Receive<Events::Battle::FinishStatusModifier>()
        .Where([this](const auto& finished) { return finished.ActorStatus() == currentStatus; })
        .Subscribe([this](const auto& finished) { Hide(finished.Spec().BaseSpec); })
        .AddTo(subscriptions);
    actor->Receive<Events::Battle::MemberChanged>().Subscribe([this] { ShowMember(); }).AddTo(subscriptions);
    actor->EveryLateFrame()
        .Subscribe([this] { std::ranges::for_each(groups, &ParameterModifierEffectController::KeepUpright); })
        .AddTo(subscriptions);
    // The winner is seen without them.
    Battle::BattleManager::WhenBattleIsOver()
        .Subscribe([this] {
          Clear();
          // After this, modifiers that still start or finish can no longer bring an effect back.
          subscriptions.Clear();
        })
        .AddTo(subscriptions);
    // Modifiers may be running already when the actor is attached. The actor must have a status by
    // now, because it is used without a check.
    ShowMember();
  }

private:
  void Clear() {
    for (const auto& [type, effect] : std::exchange(statusAilmentEffects, {})) TakeOff(effect);
    std::ranges::for_each(groups, &ParameterModifierEffectController::Clear);
  }

  void ShowMember() {
    Clear();

    currentStatus = actor->Status().get();
    const auto& modifiers = currentStatus->StatusModifier();
    // What was running before the change appears without a start effect, hence the false.
    for (const auto& [type, ailment] : modifiers.Ailments()) Show(ailment->Spec().BaseSpec, false);
    for (const auto* side : {&modifiers.Buffs(), &modifiers.Debuffs()})
      for (const auto& [type, running] : *side)
        if (!running.empty()) Show(running.front()->Spec().BaseSpec, false);
  }

  void Show(const StatusModifierBaseSpec& spec, bool isNew) {
    if (!IsStatusAilment(spec.Type))
      GroupOf(spec).Add(spec.Type, isNew);
    else if (!statusAilmentEffects.contains(spec.Type))
      statusAilmentEffects[spec.Type] = PutOn(actor, StatusModifierEffectSpawner::InstantiateStatusAilmentEffect(spec.Type));
  }

  void Hide(const StatusModifierBaseSpec& spec) {
    // Extract both tells whether the ailment is shown and removes its entry. Other types fall
    // through to the groups, and an ailment that is not shown does nothing.
    if (const auto ailment = statusAilmentEffects.extract(spec.Type))
      TakeOff(ailment.mapped());
    else if (!IsStatusAilment(spec.Type) && !HasAnother(spec))
      GroupOf(spec).Remove(spec.Type);
  }

  // Two attack buffs share one sign, so the end of the first must not take it away while the
  // second, or an active limit skill of the same kind, goes on. This relies on the finish event
  // coming after the modifier has left its list or the limit skill has been switched off.
  bool HasAnother(const StatusModifierBaseSpec& spec) const {
    const auto isAlike = [&spec](const auto& limit) {
      return limit->IsActive() && limit->BaseSpec().Type == spec.Type && limit->BaseSpec().IsBuff == spec.IsBuff;
    };
    return (spec.IsBuff ? Battle::ActorExtentions::HasBuff(actor, spec.Type) : Battle::ActorExtentions::HasDebuff(actor, spec.Type)) ||
           std::ranges::any_of(currentStatus->StatusModifier().Limits(), isAlike);
  }

  ParameterModifierEffectController& GroupOf(const StatusModifierBaseSpec& spec) {
    // Stats use 0 and 1, special effects 2 and 3, with the buff first: a special debuff gives 2 +
    // 1 = 3.
    return groups[(IsSpecialEffect(spec.Type) ? 2 : 0) + (spec.IsBuff ? 0 : 1)];
  }

  Ref<Actor> actor;
  const Battle::ActorStatus* currentStatus = nullptr;
  std::map<StatusModifierType, Ref<PoolableEffect>> statusAilmentEffects;
  ParameterModifierEffectController groups[4];  // buffs and debuffs of stats, then of special effects
  // Declared last, so it is destroyed first and no callback can reach groups that are already
  // gone.
  Subscriptions subscriptions;
};

}  // namespace
}  // namespace Radez::QV::EffectControllers::StatusModifier

void Radez::QV::Battle::StatusModifierEffectController::Attach(const Ref<Actor>& actor) {
  auto shown = std::make_shared<EffectControllers::StatusModifier::ShownModifiers>(actor);
  // The subscription is the only owner. When it ends with the actor, the object goes and its own
  // subscriptions with it.
  Subscription::Of([shown = std::move(shown)]() mutable { shown.reset(); }).AddTo(actor);
}
