/*
 * Runs two countdowns frame by frame: the wait before the next change of heroes, and the time the
 * helper may still fight. Both remaining times live in the Environment. The first simply sinks to
 * zero; the second is started and stopped by messages of the followed player, and at zero it
 * publishes the end of the helper's time once he can be sent home.
 */
#include "game/battle/runtime/PartyClocks.h"

#include "engine/data/Localization.h"
#include "engine/ui/RichText.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/ActorStateMachine.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/status/ActorStatus.h"
#include "game/data/battle/BattleRecords.h"
#include "game/foundation/time/FrameRate.h"
#include "game/ui/toast/Toaster.h"
#include "game/world/maps/MapMessages.h"

namespace Radez::QV::Battle {

REGISTER(MemberChangeCoolTimeController)
REGISTER(HelperAvailableTimeController)

void MemberChangeCoolTimeController::OnFrame() {
  Environment& environment = Environment::Instance();
  // At zero nothing is set any more, so the property stays untouched while no wait is running.
  if (environment.CanMemberChange()) return;
  // Unscaled time keeps slow motion from lengthening the wait. The setter stops at zero: 0.01 left
  // less a frame of 0.016 gives 0.
  environment.SetMemberChangeCoolTime(environment.MemberChangeCoolTime().Value() - TimeManagements::DeltaTime::Unscaled());
}

void HelperAvailableTimeController::OnCreated() {
  namespace Told = Events::Battle;
  Broker& scene = Postman::SceneBroker();
  scene.Receive<Told::PlayableCharacterSpawned>().Subscribe([this](const auto& spawned) { Follow(spawned.Actor()); }).AddTo(this);
  // Knockouts of all actors arrive here, so the filter lets through just that of the followed
  // player.
  scene.Receive<Told::Knockout>()
      .Where([this](const auto& knockout) { return knockout.Actor() == actor; })
      .Subscribe([this] { SetRunning(false); })
      .AddTo(this);
  scene.Receive<Events::Maps::MapFinish>()
      .Where([](const auto& finish) { return finish.IsRelatedToMe(); })
      .Subscribe([this](const auto& finish) {
        // A win sticks: a later finish with another result cannot take it back.
        isWon = isWon || finish.Result() == Maps::MapResult::Win;
        SetRunning(false);
      })
      .AddTo(this);
  // OnFrame lowers this flag when the time is up, which also halts the countdown; a continue
  // raises it again.
  scene.Receive<Told::OnContinued>().Subscribe([this] { canPublishEndHelperAvailableTime = true; }).AddTo(this);
}

void HelperAvailableTimeController::Follow(const Ref<Actor>& player) {
  namespace Told = Events::Battle;
  actor = player;
  // Skills of the player's own heroes must not touch the clock. Without this filter, the end of
  // such a skill would start the helper's time while he is not on the field.
  const auto isHelperOut = [this] { return IsHelperOut(); };
  actor->Receive<Told::StartUsingHelper>().Subscribe([this] { SetRunning(true); }).AddTo(this);
  actor->Receive<Told::EndUsingHelper>().Subscribe([this] { SetRunning(false); }).AddTo(this);
  actor->Receive<Told::StartActiveSkill>().Where(isHelperOut).Subscribe([this] { SetRunning(false); }).AddTo(this);
  actor->Receive<Told::EndActiveSkill>().Where(isHelperOut).Subscribe([this] { SetRunning(true); }).AddTo(this);
  actor->Receive<Told::EndHelperAvailableTime>().Subscribe([] { TellThatTimeIsUp(); }).AddTo(this);
}

void HelperAvailableTimeController::OnFrame() {
  if (!canUpdate || !canPublishEndHelperAvailableTime || !actor) return;
  const ReactiveProperty<float>& left = Environment::Instance().HelperAvailableTime();
  // The time follows the quest's scale: a frame of 0.02 seconds at scale 0.5 takes off 0.01, and
  // at scale 0 nothing.
  const float passed = TimeManagements::DeltaTime::Unscaled() * TimeManagements::TimeScales::Quest()->Value();
  left.Set(std::max(left.Value() - passed, 0.0f));
  // If the time is up while the helper is in mid-air or in a skill, it stays at zero and this is
  // tried again each frame until he can go.
  if (left.Value() > 0 || !CanBeSentHome()) return;
  // Lowered before publishing, so the message goes out once and not in every following frame.
  canPublishEndHelperAvailableTime = false;
  actor->Publish<Events::Battle::EndHelperAvailableTime>();
}

bool HelperAvailableTimeController::IsHelperOut() const {
  const PartyPtr party = Environment::Instance().PartyOf(actor);
  // No party gives false, so before one is filed the skill messages leave the clock alone.
  return party && party->ActiveMember()->IsHelper();
}

// Not in mid-air, and not in the middle of a skill.
bool HelperAvailableTimeController::CanBeSentHome() const {
  using State = Actor::TransitionEventType;
  const State state = actor->StateMachine()->ActiveTransitionType();
  return !actor->Status()->Invincible() && state != State::Spring && state != State::ActiveSkill;
}

void HelperAvailableTimeController::TellThatTimeIsUp() {
  const QuestDataPtr& quest = BattleManager::QuestData();
  if (!quest || !quest->Helper) return;
  Toast::Toaster::RegisterBattleToastMessage(
      Engine::Localize("Messages/Battle_HelperAvailableOver", Engine::RichText::Escape(quest->Helper->Name)), Toast::MessageType::Warning);
}

}  // namespace Radez::QV::Battle
