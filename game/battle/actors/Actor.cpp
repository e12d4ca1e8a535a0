#include "game/battle/actors/Actor.h"

#include "engine/navigation/NavAgent.h"
#include "engine/navigation/NavObstacle.h"
#include "engine/physics/Collider.h"
#include "game/battle/actors/ActorCalls.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/ActorStateMachine.h"
#include "game/battle/actors/ActorSynchronizer.h"
#include "game/battle/actors/HitReceiver.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/motion/ActorLocomotion.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/BattleSynchronizer.h"
#include "game/battle/runtime/BattleTimeSchedulers.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/screens/FinishPhaseA.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorStatus.h"
#include "game/battle/status/ActorStatusController.h"
#include "game/data/battle/BattleRecords.h"
#include "game/foundation/objects/Layers.h"
#include "game/ui/media/SystemCueSheets.h"
#include "game/ui/media/UiSounds.h"
#include "game/world/gimmicks/Spring.h"
#include "game/world/maps/MapMessages.h"
#include "game/world/targeting/Targeter.h"

namespace Radez::QV {

using Engine::RpcTarget;

REGISTER(Actor)
ACTOR_CALLS(Owner, Actor, SetupAllyRPC, SetupEnemyRPC, ChangeMemberRPC, KnockoutInstantlyRPC, ReviveRPC, ExitRPC, SyncGimmickSpringRPC,
            PlayBattleFinishEffectRPC, SyncDamageDealtAmountRPC)
ACTOR_CALLS(Judge, Actor, PlayHitEffectRPC, RequestForceTransitionRPC, HitStopRPC)
ACTOR_CALLS(Anybody, Actor, PlayHitSERPC)

Actor::Actor() = default;
Actor::~Actor() = default;

void Actor::OnCreated() {
  RealtimeActorBehaviour::OnCreated();
  provider = Postman::GetObjectBroker(Host());
  statusController = GetComponent<Battle::ActorStatusController>();
  skillController = GetComponent<Battle::ActorSkillController>();
  actorLocomotion = GetComponent<Battle::ActorLocomotion>();
  characterLocomotion = GetComponent<Battle::CharacterLocomotion>();
  characterAnimation = GetComponent<QV::CharacterAnimation>();
  actorSynchronizer = GetComponent<ActorControllers::ActorSynchronizer>();
  actorSynchronizer->Setup(this);
  SetTimeScale(std::make_shared<TimeManagements::TimeScale>());

  hitReceiver = std::make_unique<ActorControllers::HitReceiver>(*this);
  Receive<Events::Battle::HitStop>()
      .Where([this] { return IsActiveAndEnabled(); })
      .Subscribe([this](const auto& stop) { View()->Call("HitStopRPC", RpcTarget::All, stop.Duration(), stop.TimeScale()); })
      .AddTo(this);
  FollowBattle();
}

void Actor::FollowBattle() {
  Broker& scene = Postman::SceneBroker();
  scene.Receive<Events::Maps::MapFinish>()
      .Subscribe([this](const Events::Maps::MapFinish& finish) {
        // Whoever has won is safe from late blows.
        const bool hasWon =
            IsAlly() ? finish.Result() == Maps::MapResult::Win : finish.Result() == Maps::MapResult::Lose && finish.IsMine();
        isMapFinished = isMapFinished || hasWon;
      })
      .AddTo(this);
  scene.Receive<Events::Battle::PartyDestroyed>()
      .Where([this](const auto& destroyed) { return IsPlayerCharacter() && destroyed.IsPlayableParty(); })
      .Subscribe([this] { EnableHitCollider(false); })
      .AddTo(this);
  scene.Receive<Events::Battle::OnContinued>()
      .Subscribe([this] {
        isMapFinished = false;
        if (IsPlayerCharacter()) Revive();
      })
      .AddTo(this);
}

void Actor::OnDestroyed() {
  stateMachine.reset();
  hitReceiver.reset();
}

// --- What it is ---

bool Actor::IsAlly() const { return Host()->Layer() == Layers::Ally; }
bool Actor::IsEnemy() const { return Host()->Layer() == Layers::Enemy; }
bool Actor::IsAlive() const { return Status() && Status()->IsAvailable(); }
vec3 Actor::ColliderSize() const { return Status() ? Status()->HitboxScale() : vec3(0); }
float Actor::HPRate() const { return Status() ? Status()->HPRate() : 0; }
const Battle::ActorStatusPtr& Actor::Status() const { return statusController->Status(); }
const Battle::ActorSkillPtr& Actor::Skill() const { return skillController->Skill(); }
AnimationName Actor::CurrentAnimation() const { return characterAnimation->CurrentAnimation(); }

Ref<Targeting::ITargetable> Actor::CurrentTarget() const {
  if (!targeter) return {};
  const Ref<ITargetable> target = IsMine() ? targeter->Current() : Targeting::ITargetableExtensions::GetTarget(const_cast<Actor*>(this));
  return Targeting::ITargetableExtensions::IsNull(target) ? nullptr : target;
}

void Actor::AddCharacterModel(const Ref<Battle::CharacterModel>& model) { characterModels.push_back(model); }

void Actor::SetTimeScale(std::shared_ptr<TimeManagements::TimeScale> value) {
  timeScale = std::move(value);
  timeScheduler = TimeManagements::VirtualTimeScaleScheduler(timeScale);
  actorLocomotion->SetTimeScale(timeScale);
}

void Actor::HitStopRPC(float duration, float scale) {
  constexpr float longest = 2;
  if (duration > longest || scale < 0 || scale > 1) return;
  timeScale->SetRawValue(scale);
  Battle::BattleTimeSchedulers::GetTimeScheduler(this, Battle::SchedulerType::HitStop)
      .Schedule(Seconds(duration), [this] { timeScale->SetRawValue(1); })
      .AddTo(this);
}

// --- Its states ---

void Actor::RequestTransition(TransitionEventType type, const TransitionArgument& argument) const {
  Publish<Events::ActorControllers::State::TransitionEvent>(type, argument);
}

void Actor::ForceTransition(TransitionEventType type, const TransitionArgument& argument) const {
  Publish<Events::ActorControllers::State::ForceTransition>(type, argument);
}

void Actor::RequestForceTransition(TransitionEventType type, Battle::SmashScale smashScale) {
  const auto number = static_cast<std::int32_t>(type);
  const auto scale = static_cast<std::uint8_t>(smashScale);
  if (IsMine())
    RequestForceTransitionRPC(number, scale);
  else
    View()->Call("RequestForceTransitionRPC", RpcTarget::Master, number, scale);
}

void Actor::RequestForceTransitionRPC(std::int32_t number, std::uint8_t scale) {
  using enum TransitionEventType;
  const auto type = static_cast<TransitionEventType>(number);
  const auto smashScale = static_cast<Battle::SmashScale>(scale);
  if (!IsSetUp()) return;
  // Two may strike at once: a blow that left its victim standing for its dealer must not raise him again.
  const bool isAlive = Status()->IsAlive();
  if (type == Smash && IsSmash(smashScale) && (isAlive || smashScale == Battle::SmashScale::Smash3))
    ForceTransition(type, ActorControllers::State::SmashTransitionArgument{smashScale});
  else if (type == Damage && isAlive && !QV::IsSmash(CurrentAnimation()))
    ForceTransition(Damage);
  else if (type == Down || (type == Smash && !isAlive))
    ForceTransition(Down);
}

// --- Seen and heard ---

void Actor::PlayHitEffect(Battle::HitEffectType type, std::uint8_t hitEffectPosition) {
  View()->Call("PlayHitEffectRPC", RpcTarget::All, static_cast<std::uint8_t>(type), hitEffectPosition);
}

void Actor::PlayHitEffectRPC(std::uint8_t number, std::uint8_t hitEffectPosition) {
  const auto type = static_cast<Battle::HitEffectType>(number);
  if (type > Battle::HitEffectType::SmashL || !IsSetUp()) return;
  const Ref<Battle::BattleManager> battle = Battle::BattleManager::Instance();
  Battle::EffectSpawner::PlayHitEffect(type, hitEffectPosition, this, battle && battle->IsWin());
}

void Actor::PlayHitSE(Battle::HitEffectType type) { View()->Call("PlayHitSERPC", RpcTarget::All, static_cast<std::uint8_t>(type)); }

void Actor::PlayHitSERPC(std::uint8_t type) {
  const auto playCommon = [](std::string_view cue) { Media::Play(Media::SystemCueSheets::BattleSheetName, cue); };
  switch (static_cast<Battle::HitEffectType>(type)) {
    case Battle::HitEffectType::SmashS: return playCommon("SE_032");
    case Battle::HitEffectType::SmashM: return playCommon("SE_033");
    case Battle::HitEffectType::SmashL: return playCommon("SE_034");
    default:
      // The blows of a chain climb, as far as the weapon has tones for them.
      if (const std::int32_t step = CharacterAnimation()->CombinationState(); step > 1 && PlayCue("weapon", "SE_hit" + std::to_string(step)))
        return;
      if (!PlayCue("weapon", "SE_hit")) playCommon("SE_030");
  }
}

std::optional<Engine::Playback> Actor::PlayCue(std::string_view sheetTag, std::string_view cueName) const {
  const auto sheet = cueSheets.find(sheetTag);
  if (sheet == cueSheets.end() || !sheet->second || !sheet->second->FindCue(cueName)) return {};
  return Media::Play(sheet->second->Name(), cueName);
}

void Actor::PlayBattleFinishEffect() {
  if (IsMine()) View()->Call("PlayBattleFinishEffectRPC", RpcTarget::All);
}

void Actor::PlayBattleFinishEffectRPC() {
  if (const auto finish = Battle::BattleFinishPhaseAController::Instance()) finish->Invoke(this);
}

// --- Its life ---

void Actor::ChangeMember(int memberIndex) { View()->Call("ChangeMemberRPC", RpcTarget::All, static_cast<std::uint8_t>(memberIndex)); }

void Actor::ChangeMemberRPC(std::uint8_t memberIndex) {
  const Battle::PartyPtr party = Battle::Environment::Instance().PartyOf(this);
  if (party && party->HasIndex(memberIndex)) party->ChangeMember(this, memberIndex);
}

void Actor::OnHelperTimeEnded() {
  const Battle::PartyPtr party = Battle::Environment::Instance().PartyOf(this);
  if (const Battle::PartyMemberPtr next = party ? party->NextMemberOnDead() : nullptr)
    ForceTransition(TransitionEventType::MemberChange,
                    ActorControllers::State::MemberChangeTransitionArgument{party->ActiveMember(), next});
  else
    ForceTransition(TransitionEventType::Down);
}

void Actor::KnockoutInstantly() {
  if (!IsMine()) return;
  View()->Call("KnockoutInstantlyRPC", RpcTarget::All);
  ForceTransition(TransitionEventType::Down);
}

void Actor::KnockoutInstantlyRPC() {
  if (IsSetUp()) statusController->KnockoutInstantly();
}

void Actor::Revive() {
  EnableHitCollider(true);
  Battle::Environment::Instance().Revive();
  View()->Call("ReviveRPC", RpcTarget::All);
  ForceTransition(TransitionEventType::Revive);
}

void Actor::ReviveRPC() {
  if (!IsSetUp()) return;
  statusController->Revive();
  skillController->Revive();
  const Battle::QuestDataPtr& quest = Battle::BattleManager::QuestData();
  if (const Models::Battle::User* user = quest ? quest->Get(userAccountId) : nullptr)
    Events::Maps::AnyUserContinuedEvent::Get(user).PublishScene();
}

void Actor::PublishKnockout() {
  knockoutPublished = true;
  Events::Battle::Knockout().Set(this).PublishScene();
}

void Actor::PublishExit(bool hasEffect) {
  if (!knockoutPublished) PublishKnockout();
  Events::Battle::Exit().Set(this, hasEffect).PublishScene();
}

void Actor::RaiseExit() { View()->Call("ExitRPC", RpcTarget::All); }

void Actor::EnableHitCollider(bool isEnabled) {
  GetComponent<Engine::BoxCollider>()->SetEnabled(isEnabled);
  if (const auto obstacle = GetComponent<Engine::NavObstacle>()) obstacle->SetEnabled(isEnabled);
}

void Actor::SyncDamageDealtAmount(std::int32_t damage) { View()->Call("SyncDamageDealtAmountRPC", RpcTarget::All, damage); }

void Actor::SyncDamageDealtAmountRPC(std::int32_t damage) {
  if (const auto synchronizer = Battle::BattleSynchronizer::Instance()) synchronizer->SyncDamageDealtAmount(userAccountId, damage);
}

// --- On the map ---

void Actor::WarpFromUndefinedPosition(UndefinedPositionException) {
  if (!Battle::BattleManager::Instance() || !IsPlayerCharacter()) return;
  Transform()->SetPosition(checkPoint);
  // At the speed of a long fall the hero would go through the floor there.
  characterLocomotion->ResetGravity();
  characterLocomotion->ResetMotion();
  if (const auto& agent = actorSynchronizer->Agent()) agent->Warp(checkPoint);
}

void Actor::SyncGimmickSpring(std::int32_t gimmickId) { View()->Call("SyncGimmickSpringRPC", RpcTarget::All, gimmickId); }

void Actor::SyncGimmickSpringRPC(std::int32_t gimmickId) {
  using namespace Maps::Gimmicks;
  if (!IsSetUp()) return;
  if (const auto spring = GimmickBuilder::Find<GimmickBehaviorSpring>(gimmickId)) spring->OnActorEnter(this);
}

}  // namespace Radez::QV
