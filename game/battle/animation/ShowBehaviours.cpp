/*
 * Carries out what a clip's events show or sound: a bone's object is hidden or shown with a puff,
 * and a cue is played from the actor's sheets. Both may leave a listener on the actor, by which a
 * later motion or change of state brings the object back or stops the sound.
 */
#include "game/battle/animation/ShowBehaviours.h"

#include "engine/core/NameId.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/animation/AnimationEventBridge.h"
#include "game/battle/animation/AnimationName.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/models/CharacterSkeleton.h"
#include "game/foundation/objects/PoolableEffect.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::Animations::Behaviours {

REGISTER(HideLocator)
REGISTER(PlaySound)
REGISTER(ShakeCamera)

namespace {

void PuffAt(vec3 position) {
  const Ref<ObjectPooling::PoolableEffect> puff = Battle::EffectSpawner::InstantiateEffect(Battle::EffectType::MageWeaponDisabler);
  if (!puff) return;
  puff->Transform()->SetPosition(position);
  puff->CompleteParticleAsObservable().Subscribe([puff] { puff->ReturnToPool(); }).AddTo(puff);
}

// The next motion decides. Another blow keeps the hand empty, and brings its own event; a skill keeps it so for its first motion.
void ShowAfterAttack(const Ref<Actor>& actor, const Ref<SceneObject>& locator) {
  using ActorControllers::ChangeAnimation;
  // First is subscribed to anew each time, so this one stream can wait for the next change and
  // then for the one after.
  const auto nextChange = actor->Receive<ChangeAnimation>().First();
  const auto show = [locator] {
    if (locator) locator->SetActive(true);
  };
  nextChange
      .Subscribe([actor, nextChange, show](const ChangeAnimation& change) {
        // With a skill's start the object stays away until the change that follows it, for example
        // to the loop.
        if (IsActiveSkill(change.NextAnimation()))
          nextChange.Subscribe(show).AddTo(actor);
        else if (!IsAttack(change.NextAnimation()))
          show();
      })
      .AddTo(actor);
}

}  // namespace

void HideLocator::Execute(AnimationEventBridge& bridge) const {
  const Ref<Engine::Transform> locator =
      bridge.Skeleton() ? bridge.Skeleton()->GetBoneTransform(Engine::NameId(Parameter.Locator)) : nullptr;
  if (!locator) return;
  // No puff where nothing changes, as when a second blow hides what is already hidden.
  if (locator->Host()->ActiveSelf() != Parameter.IsActive) {
    PuffAt(locator->Position());
    locator->Host()->SetActive(Parameter.IsActive);
  }
  if (!Parameter.IsActive) ShowAfterAttack(bridge.Actor(), locator->Host());
}

void PlaySound::Execute(AnimationEventBridge& bridge) const {
  const Ref<Actor>& actor = bridge.Actor();
  const std::optional<Engine::Playback> playback = actor->PlayCue(Parameter.CueSheetTag, Parameter.CueName);
  if (!playback) Media::Play(Parameter.CueSheetTag, Parameter.CueName);  // silence, but whoever listens for flaws hears of it
  if (!playback || !Parameter.IsInterruptible) return;
  // It is a change of state that cuts the sound, not a change of motion.
  actor->Receive<Events::ActorControllers::State::TransitionEvent>().First().Subscribe([playback] { playback->Stop(); }).AddTo(actor);
}

}  // namespace Radez::QV::Animations::Behaviours
