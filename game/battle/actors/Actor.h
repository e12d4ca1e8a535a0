#pragma once
#include "engine/audio/Audio.h"
#include "game/battle/actors/RealtimeActorBehaviour.h"
#include "game/battle/models/Fwd.h"
#include "game/battle/skills/Fwd.h"
#include "game/battle/states/Transitions.h"
#include "game/battle/status/Fwd.h"
#include "game/foundation/time/VirtualTimeScaleScheduler.h"
#include "game/world/targeting/Targetable.h"

namespace Radez::QV {

// Why a hero is fetched back to his check point.
enum class UndefinedPositionException : std::int32_t { DeathArea, FallStateTooManyTime, FallStateNotUpdateY };

// A character in a battle: one enemy, or one player's party with the hero who is out. Every client of the room has a copy. The owner (a
// hero's player, the master for enemies) decides what it does, and the others follow. Its parts speak by its own broker:
//
//   actor->Publish<Events::Battle::Attack>();
//   actor->Receive<Events::Battle::DamageNotifier>().Subscribe([this](const auto& damage) { Show(damage.Values()); }).AddTo(this);
//
// `ActorBuilder` makes it what it is. It has no status, model or states until `CharacterSpawned` has told of it.
class Actor : public Targeting::Targetable<RealtimeActorBehaviour> {
  FIELDS(Actor)

public:
  using TransitionEventType = ActorControllers::State::TransitionEventType;
  using TransitionArgument = ActorControllers::State::ITransitionArgument;
  static constexpr std::string_view VoiceTag = "cv";
  using CueSheetsByTag = std::map<std::string, Engine::CueSheetPtr, std::less<>>;  // "cv", "weapon", "enemy"

  Actor();
  ~Actor() override;
  void OnCreated() override;
  void OnDestroyed() override;

  // --- Who it is ---
  bool IsSetUp() const { return stateMachine != nullptr; }
  bool IsAlly() const;
  bool IsPlayerCharacter() const { return IsAlly() && IsMine(); }  // this player's own hero
  std::uint64_t UserAccountId() const { return userAccountId; }    // 0 for enemies

  // --- As a target ---
  bool IsEnemy() const override;
  bool IsAlive() const override;  // can still fight: a helper whose time is up cannot
  bool IsGimmick() const override { return false; }
  vec3 ColliderSize() const override;
  float HPRate() const override;
  std::int32_t TargetID() const override { return ViewId(); }
  std::uint8_t TargetsIndex() const override { return 0; }
  Engine::Transform* CachedTransform() const { return Transform(); }
  Engine::Transform* Focus() const { return Transform(); }

  // --- Its parts ---
  const Ref<Battle::ActorStatusController>& StatusController() const { return statusController; }
  const Ref<Battle::ActorSkillController>& SkillController() const { return skillController; }
  const Battle::ActorStatusPtr& Status() const;  // of the member who is out; none before the set-up
  const Battle::ActorSkillPtr& Skill() const;
  const Ref<Battle::ActorLocomotion>& ActorLocomotion() const { return actorLocomotion; }
  const Ref<Battle::CharacterLocomotion>& CharacterLocomotion() const { return characterLocomotion; }
  const Ref<QV::CharacterAnimation>& CharacterAnimation() const { return characterAnimation; }
  AnimationName CurrentAnimation() const;
  const Ref<ActorControllers::ActorSynchronizer>& ActorSynchronizer() const { return actorSynchronizer; }
  ActorControllers::State::ActorStateMachine* StateMachine() const { return stateMachine.get(); }
  const std::vector<Ref<Battle::CharacterModel>>& CharacterModels() const { return characterModels; }  // one for each member
  CueSheetsByTag& CueSheets() { return cueSheets; }
  const std::shared_ptr<Targeting::Targeter>& Targeter() const { return targeter; }  // or none
  void SetTargeter(std::shared_ptr<Targeting::Targeter> value) { targeter = std::move(value); }
  Ref<ITargetable> CurrentTarget() const;  // the owner's choice, also on a copy; or none

  // --- Its time: stands still in its hit stop, and goes at the speed of its side ---
  const std::shared_ptr<TimeManagements::TimeScale>& TimeScale() const { return timeScale; }
  void SetTimeScale(std::shared_ptr<TimeManagements::TimeScale> value);
  TimeManagements::VirtualTimeScaleScheduler& TimeScheduler() { return timeScheduler; }
  float DeltaTime() const { return timeScheduler.DeltaTime(); }

  // --- Its messages. Each one published here is an object of its own, so a receiver may publish another of the kind ---
  Broker& Provider() const { return *provider; }
  template <class Message, class... Values>
  void Publish(const Values&... values) const {
    provider->Publish(Message().Set(values...));
  }
  template <class Message>
  Observable<Message> Receive() const {
    return provider->Receive<Message>();
  }

  // --- Its states; each takes effect in its next frame, on the owner only ---
  void RequestTransition(TransitionEventType type, const TransitionArgument& argument = {}) const;  // if the table allows it
  void ForceTransition(TransitionEventType type, const TransitionArgument& argument = {}) const;

  // --- Its voice and other sounds, here only, from its own sheets. A cue that they lack is silent, and none ---
  // It has one throat: a cry ends the one before, unless that is the same and has only just begun, as when several strike at once. What it
  // cries often has further takes, "003-2" and "003-3", which come in turn.
  std::optional<Engine::Playback> PlayCue(std::string_view sheetTag, std::string_view cueName);
  void PlayCv(std::string_view cueName) { PlayCue(VoiceTag, cueName); }

  // --- Its life: what its owner decides for all ---
  void ChangeMember(int memberIndex);
  void KnockoutInstantly();
  void RaiseExit();

  // --- Its life here ---
  void PublishKnockout();
  void PublishExit(bool hasEffect);  // tells of the knock-out first, if nobody has
  void EnableHitCollider(bool isEnabled);
  bool IsMapFinished() const { return isMapFinished; }  // for its side: nothing hurts it any more

  // --- On the map ---
  vec3 CheckPoint() const { return checkPoint; }  // the last safe place
  void SetCheckPoint(vec3 value) { checkPoint = value; }
  void WarpFromUndefinedPosition(UndefinedPositionException reason);

private:
  friend class Battle::ActorBuilder;
  void FollowBattle();
  void Revive();

  std::uint64_t userAccountId = 0;
  Ref<Battle::ActorStatusController> statusController;
  Ref<Battle::ActorSkillController> skillController;
  Ref<Battle::ActorLocomotion> actorLocomotion;
  Ref<Battle::CharacterLocomotion> characterLocomotion;
  Ref<QV::CharacterAnimation> characterAnimation;
  Ref<ActorControllers::ActorSynchronizer> actorSynchronizer;
  std::unique_ptr<ActorControllers::State::ActorStateMachine> stateMachine;
  std::vector<Ref<Battle::CharacterModel>> characterModels;
  CueSheetsByTag cueSheets;
  struct Cry {
    int Take = 0;
    double Since = -1;
  };
  Engine::Playback throat;
  std::map<std::string, Cry> cries;
  std::shared_ptr<Targeting::Targeter> targeter;
  std::shared_ptr<TimeManagements::TimeScale> timeScale;
  TimeManagements::VirtualTimeScaleScheduler timeScheduler{nullptr};
  std::shared_ptr<Broker> provider;
  vec3 checkPoint{0};
  bool isMapFinished = false;
  bool knockoutPublished = false;
};

}  // namespace Radez::QV
