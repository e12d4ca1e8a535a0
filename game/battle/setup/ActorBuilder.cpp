/*
 * Turns a bare networked actor into a player's party or an enemy. Setup sends only ids to all
 * clients, and each looks up the rest and builds its own copy. Both paths first check who owns the
 * view and let one request through, then create status, skills and models, pass through Awaken and
 * end by publishing CharacterSpawned. An enemy with an entrance effect is built later: stepOut
 * holds that work until the timer or another caller runs FinishEntrance.
 */
#include "game/battle/setup/ActorBuilder.h"

#include "engine/data/Log.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorCalls.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/ActorStateMachine.h"
#include "game/battle/actors/BattleExtensions.h"
#include "game/battle/actors/CharacterSpawner.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/effects/RendererFlashController.h"
#include "game/battle/models/CharacterModel.h"
#include "game/battle/models/SerializableAnimatorOverrideController.h"
#include "game/battle/motion/ActorLocomotion.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleDrops.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/setup/DataBridge.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorStatus.h"
#include "game/battle/status/ActorStatusController.h"
#include "game/battle/status/StatusModifierEffects.h"
#include "game/data/battle/BattleRecords.h"
#include "game/foundation/objects/Layers.h"
#include "game/ui/media/CueSheetManager.h"
#include "game/ui/media/UiSounds.h"
#include "game/world/ai/AIController.h"
#include "game/world/ai/ActorSpawnSettings.h"
#include "game/world/gimmicks/Enemies.h"
#include "game/world/maps/MapStatus.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Battle {

REGISTER(ActorBuilder)
ACTOR_CALLS(Owner, ActorBuilder, SetupAllyRPC, SetupEnemyRPC)

namespace {

using CharacterControllers::CharacterSpawner;
using EnemySpawner = Maps::Gimmicks::GimmickBehaviorEnemySpawner;

// The puff from which an enemy steps. False when the map has none for it.
bool PlayEntrance(Actor& actor, const EnemySpawner& spawner) {
  const Ref<Maps::Gimmicks::GimmickArchive> archive = Maps::MapStatus::Archive();
  // The spawner's own effect goes first, then the map's default. Without an archive the spawner's
  // is taken even when it is null, which the next line catches.
  const Ref<SceneObject> effect = spawner.SpawnEffect() || !archive ? spawner.SpawnEffect() : archive->DefaultSpawnEffect();
  if (!effect) return false;
  EffectSpawner::InstantiateEffect(effect, actor.Transform()->Position(), quat(1, 0, 0, 0), CharacterModel::WidthOf(*spawner.Model()),
                                   actor.TimeScale(), actor.TimeScheduler());
  // The spawner's own sound needs both names; with just one of them the map's common sound is
  // played.
  if (!spawner.SpawnCueSheetName().empty() && !spawner.SpawnCueName().empty())
    Media::Play(spawner.SpawnCueSheetName(), spawner.SpawnCueName());
  else if (archive)
    archive->PlaySpawnSound();
  return true;
}

void GiveMind(Actor& actor, const EnemySpawner& spawner, std::int32_t internalId) {
  const Ref<AI::AIController> mind = ExtensionMethods::RequireComponent<AI::AIController>(actor.Host());
  // Spawner 1200 with internal id 3 gives the mind the ID 1203.
  mind->SetID(spawner.ID() + internalId);
  mind->SetUpdateInterval({.Mode = AI::IntervalMode::SpecifiedSeconds, .Seconds = 0.5f});
  // Set before Initialize. An empty list leaves the controller with the archives it already has.
  if (!spawner.AIArchives().empty()) mind->SetArchives(spawner.AIArchives());
  mind->Initialize();
}

void GiveSounds(Actor& actor, const EnemySpawner& spawner) {
  const Ref<Engine::DataFile> bank = spawner.CueSheetFile();
  if (!bank) return;
  const std::string name =
      AssetManagements::AssetNamingConventions::EnemyBattleCueSheetFile(spawner.RaceNo(), spawner.EnemyNo(), spawner.SkinCode());
  // The actor keeps the sheet under the key "enemy". If none could be made, no entry is added.
  if (Engine::CueSheetPtr sheet = Media::CueSheetManager::AddCueSheet(name, bank->Bytes())) actor.CueSheets()["enemy"] = std::move(sheet);
}

// A broken enemy glows: the next heavy blow sends him flying.
void ShowWhenBroken(Actor& actor, const Ref<CharacterModel>& model) {
  const ActorStatusPtr& status = actor.Status();
  status->ReactiveRemainBlastDurability()
      .Subscribe([status = status.get(), flash = model->FlashController()](std::int32_t remaining) {
        if (!status->IsAlive()) return;
        // Of a durability of 100, 40 left means no glow and 0 left means glow. An enemy with a
        // durability of 0 has nothing to break, so his 0 left does not count.
        if (remaining > 0 || status->BlastDurability() < 1)
          flash->KillSmashableTweener();
        else
          flash->CreateSmashableTweenerAsBlastMax();
      })
      .AddTo(&actor);
}

// A helper's time may end while he is out.
void RelieveHelper(Actor& actor) {
  using enum Actor::TransitionEventType;
  const PartyPtr party = Environment::Instance().PartyOf(&actor);
  // Without a party, or with nobody left to take over, next is null and the helper goes down
  // instead of changing places.
  if (const PartyMemberPtr next = party ? party->NextMemberOnDead() : nullptr)
    actor.ForceTransition(MemberChange, ActorControllers::State::MemberChangeTransitionArgument{party->ActiveMember(), next});
  else
    actor.ForceTransition(Down);
}

}  // namespace

void ActorBuilder::OnCreated() {
  RealtimeActorBehaviour::OnCreated();
  // Both RPCs work on this actor, so it has to sit on the same object.
  actor = GetComponent<Actor>();
}

void ActorBuilder::Setup(bool isAlly, std::uint64_t accountId, std::int32_t spawnerId, std::int32_t internalId) {
  // An ally is described by his account alone, an enemy by his spawner and his number there.
  if (isAlly)
    View()->Call("SetupAllyRPC", Engine::RpcTarget::All, QV::Models::Battle::AccountBytes(accountId));
  else
    View()->Call("SetupEnemyRPC", Engine::RpcTarget::All, spawnerId, internalId);
}

void ActorBuilder::Awaken(ActorStatusPtr status, ActorSkillPtr skill, ModelList models) {
  const BattleAdjusters& adjusters = *BattleAdjusters::Instance();
  // The models go in first, as the animation is set up with the animator of the first one. The
  // list must not be empty.
  actor->characterModels = std::move(models);
  actor->CharacterAnimation()->Setup(actor, actor->characterModels.front()->Animator());
  actor->StatusController()->Setup(actor, std::move(status));
  actor->SkillController()->Setup(actor, std::move(skill));
  adjusters.ActorSpawnSettings->Apply(actor->IsAlly(), actor);
  // On clients that do not own the actor his locomotion follows the Move motion.
  if (!IsMine()) actor->ActorLocomotion()->FollowMotion(AnimationName::Move);
  // An actor begins on his feet, not with a fall of one frame.
  actor->CharacterLocomotion()->MoveImmediate(vec3(0));
  // Made last, when the animation, status and skills that belong to the actor have been set up.
  actor->stateMachine = std::make_unique<ActorControllers::State::ActorStateMachine>(*actor, adjusters.ActorStateTransition);
}

// --- A party ---

void ActorBuilder::SetupAllyRPC(const Engine::Bytes& accountId, const Engine::RoomMember& sender) {
  const std::optional<std::uint64_t> account = QV::Models::Battle::AccountOf(accountId);
  // Each player brings his own party, and only once.
  const bool isHis = account && (sender.IsLocal() || sender.AccountId() == std::to_string(*account));
  // The sender has to be local or bear the account he names, has to own this view, and must not
  // have an actor yet.
  if (!isHis || sender.Id() != View()->OwnerId() || Environment::Instance().ActorOfRoomMember(sender.Id())) return;
  // Marked only after the checks above, so a refused request does not use up the one that counts.
  if (std::exchange(wasAsked, true)) return;
  actor->userAccountId = *account;
  Host()->SetTag(std::string(Tags::ActorAlly));
  Host()->SetLayer(Layers::Ally);
  actor->TimeScale()->SetParent(TimeManagements::TimeScales::Ally());
  actor->CharacterLocomotion()->SetTriggerCheck(Layers::Mask(Layers::Gimmick), 0.2f, 2);

  const PartyPtr party = Party::BuildParty(actor, *account);
  if (!party) {
    Engine::Log::Error("No hero of the account {0} is loaded: its party stays out of the battle", *account);
    // wasAsked stays set, so the party is not tried again on this client.
    return Host()->SetActive(false);
  }
  ModelList models;
  for (const PartyMemberPtr& member : party->Members()) models.push_back(member->CharacterModel());
  // Awaken animates the first model but takes the status and skills of the active member, so the
  // two fit only while the active member stands first.
  Awaken(party->ActiveMember()->Status(), party->ActiveMember()->Skill(), std::move(models));
  actor->Receive<Events::Battle::EndHelperAvailableTime>().Subscribe([this] { RelieveHelper(*actor); }).AddTo(this);
  StatusModifierEffectController::Attach(actor);

  const bool isSolo = BattleManager::IsSoloOrUnknown();
  // The player's own actor ignores fever unless the battle is solo, and is announced as playable.
  // The others get a navigation agent and a targeter here instead.
  if (IsMine()) {
    actor->StatusController()->SetIgnoreFever(!isSolo);
    Events::Battle::PlayableCharacterSpawned().Set(actor).PublishScene();
  } else {
    CharacterSpawner::InitNavMeshAgent(actor, 0);
    Targeting::TargeterAttacher::Attach(actor);
  }
  Events::Battle::StartAllyPositionSetter()
      .Set(actor, isSolo, BattleManager::GetTeamCode(*account), BattleManager::GetMemberCode(*account))
      .PublishScene();
  // Awaken took this step of no length where the actor first stood. It is taken again now that the
  // request for his starting position has gone out.
  actor->CharacterLocomotion()->MoveImmediate(vec3(0));
  Events::Battle::CharacterSpawned().Set(actor, actor->CharacterModels()).PublishScene();
}

// --- An enemy ---

void ActorBuilder::SetupEnemyRPC(std::int32_t spawnerId, std::int32_t internalId) {
  const Ref<EnemySpawner> spawner = Maps::Gimmicks::GimmickBuilder::Find<EnemySpawner>(spawnerId);
  // An enemy's view has the owner id 0, unlike a player's. wasAsked comes last in the chain, so it
  // is set only when the other checks have passed.
  if (View()->OwnerId() != 0 || !spawner || !spawner->Model() || std::exchange(wasAsked, true)) return;
  // The spawner hears of the enemy before his entrance; OnEnemySpawned follows only when he has
  // been built.
  spawner->OnEnemyComing(internalId);
  actor->TimeScale()->SetParent(TimeManagements::TimeScales::Enemy());
  // A boss is announced before his entrance too, and only if his row is there to give the size.
  if (const auto row = spawner->CachedSpec(); row && spawner->EnemyRank() == Maps::Gimmicks::EnemyRank::Boss)
    Events::Battle::BossComes().Set(actor, vec3(row->EnemySizeX, row->EnemySizeY, row->EnemySizeZ)).PublishScene();
  // With no effect to wait for, the enemy is built within this call.
  if (!PlayEntrance(*actor, *spawner)) return SetupEnemy(*spawner, internalId);
  stepOut = [this, spawner, internalId] {
    // The spawner may have gone while the effect played; then nothing is built.
    if (spawner) SetupEnemy(*spawner, internalId);
  };
  // Runs on the actor's own scheduler, so the lag follows his time, and stops if this component is
  // disabled.
  Engine::Timer(Seconds(spawner->SpawnEffectLag()), &actor->TimeScheduler()).TakeUntilDisabled(this).Subscribe([this] {
    FinishEntrance();
  });
}

void ActorBuilder::FinishEntrance() {
  // Emptied before it is called, so when the entrance is finished early the timer finds nothing
  // and the enemy is not built twice.
  if (stepOut) std::exchange(stepOut, nullptr)();
}

void ActorBuilder::SetupEnemy(EnemySpawner& spawner, std::int32_t internalId) {
  const DataBridge* data = DataBridge::Current();
  const CharacterSpecPtr spec = data ? data->GetEnemySpec(spawner.SpecID(), spawner.EnemyLevel(), spawner.CachedSizeHolder()) : nullptr;
  if (!spec || !spawner.Controller()) {
    Engine::Log::Error("The enemy {0} of the spawner {1} has no row, or no motions", spawner.SpecID(), spawner.ID());
    // Leaves before the drops are registered, so an enemy that cannot be built has no entry there.
    return CharacterSpawner::DestroyEnemy(actor);
  }
  Environment::Instance().Drops().RegisterActor(actor, spawner.ID(), internalId);
  Host()->SetLayer(Layers::Enemy);

  const auto skill = std::make_shared<ActorSkill>(actor, *spec);
  // The status is made from the skills, so they have to exist first.
  const auto status = std::make_shared<ActorStatus>(actor, *skill, spec);
  status->SetOverriddenEnemyRank(spawner.OverriddenRank());
  // The tag depends on the rank, so the spawner's override has to be set before this.
  Host()->SetTag(std::string(ExtensionMethods::ToTag(status->EnemyRank())));

  // Left to its asset, one for every beaten enemy would stay as long as the map.
  const auto motions = spawner.Controller()->ToRuntimeAnimatorController();
  actor->WhenDestroyed().Subscribe([motions] { Engine::Destroy(motions); });
  const auto model = CharacterModel::Create(Transform(), spawner.Model(), motions, true);
  model->SetLayerAll(Layers::Enemy);
  model->ApplyFlashController(actor, BattleAdjusters::Instance()->RendererFlashAdjuster->Enemy);
  Awaken(status, skill, {model});
  // Needs the status that Awaken hands to the actor and the flash controller that the model got
  // before it.
  ShowWhenBroken(*actor, model);
  GiveSounds(*actor, spawner);

  // A flying enemy gets no navigation agent.
  if (status->MoveType() != MoveType::Flying) CharacterSpawner::InitNavMeshAgent(actor, spawner.GetAgentTypeID());
  Targeting::TargeterAttacher::Attach(actor);
  GiveMind(*actor, spawner, internalId);
  spawner.OnEnemySpawned(actor);
  // Published last, so that listeners find the enemy with his models, sounds and mind in place.
  Events::Battle::CharacterSpawned().Set(actor, actor->CharacterModels()).PublishScene();
}

}  // namespace Radez::QV::Battle
