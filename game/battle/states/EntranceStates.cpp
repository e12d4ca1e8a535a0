/*
 * Brings actors onto the field: by a change of member, by revival and at the start of a battle.
 * Each state starts its clip in OnEnter and leaves when that has ended, except that the hero's
 * battle start also waits for the map. The two states that can bring in a helper announce him in
 * OnExit, after the base has cleared the waits, so the message goes out however the visit ends.
 */
#include "game/battle/states/EntranceStates.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/runtime/RuntimeTuning.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/events/Maps.h"
#include "game/ui/media/SoundNames.h"
#include "game/ui/media/SystemCueSheets.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::ActorControllers::State {

void ActorMemberChangeState::OnEnter(const ITransitionArgument& argument) {
  Battle::Environment& environment = Battle::Environment::Instance();
  const auto* change = std::get_if<MemberChangeTransitionArgument>(&argument);
  const Battle::PartyPtr party = environment.PartyOf(&actor);
  // Stays -1 when the argument is of another kind or the actor has no party; the visit then ends
  // at once.
  const int index = change && party ? party->GetIndex(change->ChangeMember) : -1;
  // Written before the early exit on purpose. The object serves for every visit, and a true left
  // from the last one would make OnExit announce a helper who never came.
  isHelperCharacter = index >= 0 && change->ChangeMember->IsHelper();
  if (index < 0) return Exit();

  // From here on the status, the animator and the voice are the newcomer's.
  actor.ChangeMember(index);
  Begin(AnimationName::MemberChangeIn);
  // The end of the helper's use and the cool time concern only the hero whom this client steers;
  // other actors change without touching either.
  if (actor.IsPlayerCharacter()) {
    if (change->LastMember && change->LastMember->IsHelper()) actor.Publish<Events::Battle::EndUsingHelper>();
    environment.SetMemberChangeCoolTime(Battle::BattleAdjusters::Instance()->MemberChangeAdjuster->CoolTime);
  }
  actor.PlayCv(Media::CueNames::Battle::MemberChangeInCv);
  ExitAfterAnimation();
}

void ActorMemberChangeState::OnExit() {
  ActorState::OnExit();
  if (isHelperCharacter) actor.Publish<Events::Battle::StartUsingHelper>();
}

void ActorReviveState::OnEnter(const ITransitionArgument&) {
  Play(AnimationName::DownEnd);
  actor.PlayCv(Media::CueNames::Battle::ReviveCv);
  ExitAfterAnimation();
}

// A revival carries no argument, so the party is asked who is active at the moment of leaving. If
// that is a helper, his start is announced again.
void ActorReviveState::OnExit() {
  ActorState::OnExit();
  const Battle::PartyPtr party = Battle::Environment::Instance().PartyOf(&actor);
  if (party && party->ActiveMember()->IsHelper()) actor.Publish<Events::Battle::StartUsingHelper>();
}

// An enemy needs only the end of his clip and goes to his default state. For the others the choice
// below concerns the clip and its show; the wait that follows is the same.
void ActorBattleStartEffectState::OnEnter(const ITransitionArgument&) {
  if (actor.IsEnemy()) {
    Play(AnimationName::MemberChangeIn);
    return ExitAfterAnimation();
  }
  if (Battle::BattleManager::IsTutorial()) {
    Play(AnimationName::TutorialBattleStart);
  } else {
    Play(AnimationName::MemberChangeIn);
    Battle::EffectSpawner::PlayMemberChangedEffect(actor.Transform()->Position());
    Media::Play(Media::SystemCueSheets::BattleSheetName, Media::CueNames::Battle::MemberChange);
  }
  // The idle clip begins as soon as the entrance is over, though the state may last longer. If the
  // entrance ends after 2 seconds and the map starts after 5, the hero stands idle for 3 and can
  // move from then on.
  const auto entrance = actor.CharacterAnimation()->WhenAnimationEnded().Do([this] { Play(AnimationName::Move); });
  // WhenAll waits until both sources are complete, and First completes the message stream after
  // one MapStart. Without it the hero would never be released.
  Engine::WhenAll(entrance, Postman::SceneBroker().Receive<Events::Maps::MapStart>().First())
      .Subscribe([this] { actor.ForceTransition(TransitionEventType::Move); })
      .AddTo(duringStateActions);
}

}  // namespace Radez::QV::ActorControllers::State
