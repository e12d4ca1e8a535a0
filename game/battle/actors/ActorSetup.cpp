// How a fresh copy of the template becomes a party or an enemy. Every client does the same to its own.
#include "engine/data/Log.h"
#include "game/battle/actors/Actor.h"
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

namespace Radez::QV {
namespace {

using CharacterControllers::CharacterSpawner;
using EnemySpawner = Maps::Gimmicks::GimmickBehaviorEnemySpawner;

// The puff from which an enemy steps. False when the map has none for it.
bool PlayEntrance(Actor& actor, const EnemySpawner& spawner) {
  const Ref<Maps::Gimmicks::GimmickArchive> archive = Maps::MapStatus::Archive();
  // The spawner's own effect wins, and the map's default steps in only when it has none. With
  // neither, the caller sets the enemy up at once.
  const Ref<SceneObject> effect = spawner.SpawnEffect() || !archive ? spawner.SpawnEffect() : archive->DefaultSpawnEffect();
  if (!effect) return false;
  // The width comes from the spawner's model, because the enemy's own is not created until
  // SetupEnemy.
  Battle::EffectSpawner::InstantiateEffect(effect, actor.Transform()->Position(), quat(1, 0, 0, 0),
                                           Battle::CharacterModel::WidthOf(*spawner.Model()), actor.TimeScale(), actor.TimeScheduler());
  // A cue needs both its sheet and its name. If either is empty the map's common sound plays, and
  // without an archive there is none.
  if (!spawner.SpawnCueSheetName().empty() && !spawner.SpawnCueName().empty())
    Media::Play(spawner.SpawnCueSheetName(), spawner.SpawnCueName());
  else if (archive)
    archive->PlaySpawnSound();
  return true;
}

void GiveMind(Actor& actor, const EnemySpawner& spawner, std::int32_t internalId) {
  const Ref<AI::AIController> mind = ExtensionMethods::RequireComponent<AI::AIController>(actor.Host());
  // The number is a plain sum: spawner 1200 with internal id 3 gives 1203. Ids of spawners that
  // lie closer together than their internal ids reach would meet.
  mind->SetID(spawner.ID() + internalId);
  mind->SetUpdateInterval({.Mode = AI::IntervalMode::SpecifiedSeconds, .Seconds = 0.5f});
  // An empty list leaves the mind's archives as they are. They have to be set before Initialize.
  if (!spawner.AIArchives().empty()) mind->SetArchives(spawner.AIArchives());
  mind->Initialize();
}

void GiveSounds(Actor& actor, const EnemySpawner& spawner) {
  const Ref<Engine::DataFile> bank = spawner.CueSheetFile();
  if (!bank) return;
  const std::string name =
      AssetManagements::AssetNamingConventions::EnemyBattleCueSheetFile(spawner.RaceNo(), spawner.EnemyNo(), spawner.SkinCode());
  // A sheet that fails to load leaves no entry, so whoever finds "enemy" in the map finds a real
  // sheet.
  if (Engine::CueSheetPtr sheet = Media::CueSheetManager::AddCueSheet(name, bank->Bytes())) actor.CueSheets()["enemy"] = std::move(sheet);
}

// A broken enemy glows: the next heavy blow sends him flying.
void ShowWhenBroken(Actor& actor, const Ref<Battle::CharacterModel>& model) {
  const Battle::ActorStatusPtr& status = actor.Status();
  status->ReactiveRemainBlastDurability()
      .Subscribe([status = status.get(), flash = model->FlashController()](std::int32_t remaining) {
        // A beaten enemy's flash is left alone, whatever his durability does afterwards.
        if (!status->IsAlive()) return;
        // With a durability of 100, 40 remaining means no glow and 0 starts it. An enemy whose
        // full durability is 0 has nothing to break, and without the second test he would glow
        // from the start.
        if (remaining > 0 || status->BlastDurability() < 1)
          flash->KillSmashableTweener();
        else
          flash->CreateSmashableTweenerAsBlastMax();
      })
      .AddTo(&actor);
}

}  // namespace

// Sent to everybody, this client included, so the owner's copy is built by the same road as the
// others. The account travels as bytes, which SetupAllyRPC turns back into a number. Heroes ignore
// the two ids, enemies the account.
void Actor::Setup(bool isAlly, std::uint64_t accountId, std::int32_t spawnerId, std::int32_t internalId) {
  if (isAlly)
    View()->Call("SetupAllyRPC", Engine::RpcTarget::All, Models::Battle::AccountBytes(accountId));
  else
    View()->Call("SetupEnemyRPC", Engine::RpcTarget::All, spawnerId, internalId);
}

// The last stretch that heroes and enemies share. Status, skill and model must be complete when
// they come in, as the components and the first state work with them from here on.
void Actor::Awaken(Battle::ActorStatusPtr status, Battle::ActorSkillPtr skill, const Ref<Battle::CharacterModel>& model) {
  const Battle::BattleAdjusters& adjusters = *Battle::BattleAdjusters::Instance();
  characterAnimation->Setup(this, model->Animator());
  statusController->Setup(this, std::move(status));
  skillController->Setup(this, std::move(skill));
  adjusters.ActorSpawnSettings->Apply(IsAlly(), this);
  if (!IsMine()) actorLocomotion->FollowMotion(AnimationName::Move);
  // An actor begins on his feet, not with a fall of one frame.
  characterLocomotion->MoveImmediate(vec3(0));
  // Comes last, because on the owner's client the constructor enters the first state right away,
  // and that state needs the animation, status and skill set up above.
  stateMachine = std::make_unique<ActorControllers::State::ActorStateMachine>(*this, adjusters.ActorStateTransition);
}

void Actor::SetupAllyRPC(const Engine::Bytes& accountId, const Engine::RoomMember& sender) {
  using Battle::BattleManager;
  // Bytes that hold no account give an empty value, and the call is then dropped like one for
  // somebody else's account.
  const std::optional<std::uint64_t> account = Models::Battle::AccountOf(accountId);
  // Each player brings his own party, and only once.
  const bool isHis = account && (sender.IsLocal() || sender.AccountId() == std::to_string(*account));
  // The sender must bring his own account, own this very object and have no actor yet. These tests
  // stand before the flag below, so that a refused call does not use up the one setup.
  if (!isHis || sender.Id() != View()->OwnerId() || Battle::Environment::Instance().ActorOfRoomMember(sender.Id())) return;
  // Set for good, even if the party then fails to build. SetupEnemyRPC shares the flag, so one
  // object cannot become both hero and enemy.
  if (std::exchange(wasAskedToSetUp, true)) return;
  userAccountId = *account;
  Host()->SetTag(std::string(Tags::ActorAlly));
  Host()->SetLayer(Layers::Ally);
  timeScale->SetParent(TimeManagements::TimeScales::Ally());
  characterLocomotion->SetTriggerCheck(Layers::Mask(Layers::Gimmick), 0.2f, 2);

  const Battle::PartyPtr party = Battle::Party::BuildParty(this, userAccountId);
  // The object is switched off rather than destroyed, and no spawn is announced.
  if (!party) {
    Engine::Log::Error("No hero of the account {0} is loaded: its party stays out of the battle", userAccountId);
    return Host()->SetActive(false);
  }
  const Battle::PartyMember& first = *party->ActiveMember();
  Awaken(first.Status(), first.Skill(), first.CharacterModel());
  Receive<Events::Battle::EndHelperAvailableTime>().Subscribe([this] { OnHelperTimeEnded(); }).AddTo(this);
  Battle::StatusModifierEffectController::Attach(this);

  const bool isSolo = BattleManager::IsSoloOrUnknown();
  if (IsMine()) {
    // Fever is ignored only on the player's own hero, and only when the battle is known not to be
    // solo.
    ignoreFever = !isSolo;
    Events::Battle::PlayableCharacterSpawned().Set(this).PublishScene();
  } else {
    // A hero led by another player gets a navigation agent and can be targeted; the player's own
    // hero gets neither here.
    CharacterSpawner::InitNavMeshAgent(this, 0);
    Targeting::TargeterAttacher::Attach(this);
  }
  Events::Battle::StartAllyPositionSetter()
      .Set(this, isSolo, BattleManager::GetTeamCode(userAccountId), BattleManager::GetMemberCode(userAccountId))
      .PublishScene();
  // Awaken made this same move of zero, but before the message above went out. It is repeated so
  // that he stands on his feet wherever he is now.
  characterLocomotion->MoveImmediate(vec3(0));
  // Told last, when the models, the status and the state machine are all there for the listeners.
  Events::Battle::CharacterSpawned().Set(this, characterModels).PublishScene();
}

void Actor::SetupEnemyRPC(std::int32_t spawnerId, std::int32_t internalId) {
  const Ref<EnemySpawner> spawner = Maps::Gimmicks::GimmickBuilder::Find<EnemySpawner>(spawnerId);
  // The flag is tested last, so a call refused for its owner, spawner or model leaves it unset.
  // The model is needed already for the entrance, which takes its width.
  if (View()->OwnerId() != 0 || !spawner || !spawner->Model() || std::exchange(wasAskedToSetUp, true)) return;
  spawner->OnEnemyComing(internalId);
  // Tied before the entrance, whose effect runs on the actor's own scale.
  timeScale->SetParent(TimeManagements::TimeScales::Enemy());
  if (!PlayEntrance(*this, *spawner)) return SetupEnemy(*spawner, internalId);
  // The spawner may be gone when the wait ends, and then the enemy is not set up.
  stepOut = [this, spawner, internalId] {
    if (spawner) SetupEnemy(*spawner, internalId);
  };
  // The wait can be cut short: a remote call from another member finishes the entrance first, and
  // the timer then finds nothing left to do. If the actor is disabled meanwhile, the timer falls
  // away.
  Engine::Timer(Seconds(spawner->SpawnEffectLag()), &timeScheduler).TakeUntilDisabled(this).Subscribe([this] { FinishEntrance(); });
}

void Actor::FinishEntrance() {
  // The step is emptied before it runs, so a second call, even one from within the setup, does
  // nothing. The function taken out lives until its call returns.
  if (stepOut) std::exchange(stepOut, nullptr)();
}

void Actor::SetupEnemy(EnemySpawner& spawner, std::int32_t internalId) {
  const Battle::DataBridge* data = Battle::DataBridge::Current();
  // Missing battle data counts the same as a missing row.
  const Battle::CharacterSpecPtr spec =
      data ? data->GetEnemySpec(spawner.SpecID(), spawner.EnemyLevel(), spawner.CachedSizeHolder()) : nullptr;
  // Tested before anything is registered or built, so an enemy that cannot be completed is removed
  // whole and leaves no entry among the drops.
  if (!spec || !spawner.Controller()) {
    Engine::Log::Error("The enemy {0} of the spawner {1} has no row, or no motions", spawner.SpecID(), spawner.ID());
    return CharacterSpawner::DestroyEnemy(this);
  }
  Battle::Environment::Instance().Drops().RegisterActor(this, spawner.ID(), internalId);
  Host()->SetLayer(Layers::Enemy);

  const auto skill = std::make_shared<Battle::ActorSkill>(this, *spec);
  // The skill comes first because the status is built from it.
  const auto status = std::make_shared<Battle::ActorStatus>(this, *skill, spec);
  // The override must precede the tag below, which is read from the resulting rank.
  status->SetOverriddenEnemyRank(spawner.OverriddenRank());
  Host()->SetTag(std::string(ExtensionMethods::ToTag(status->EnemyRank())));

  // Left to its asset, one for every beaten enemy would stay as long as the map.
  const auto motions = spawner.Controller()->ToRuntimeAnimatorController();
  WhenDestroyed().Subscribe([motions] { Engine::Destroy(motions); });
  const auto model = Battle::CharacterModel::Create(Transform(), spawner.Model(), motions, true);
  AddCharacterModel(model);
  // The host got its layer before this model existed, so the model's parts are given theirs here.
  model->SetLayerAll(Layers::Enemy);
  model->ApplyFlashController(this, Battle::BattleAdjusters::Instance()->RendererFlashAdjuster->Enemy);
  Awaken(status, skill, model);
  ShowWhenBroken(*this, model);
  GiveSounds(*this, spawner);

  // Flying enemies get no navigation agent.
  if (status->MoveType() != Battle::MoveType::Flying) CharacterSpawner::InitNavMeshAgent(this, spawner.GetAgentTypeID());
  Targeting::TargeterAttacher::Attach(this);
  // The mind starts only after Awaken, when there is a status, a skill and a state machine for it
  // to work with. The spawner hears of the enemy next, the scene last.
  GiveMind(*this, spawner, internalId);
  spawner.OnEnemySpawned(this);
  Events::Battle::CharacterSpawned().Set(this, characterModels).PublishScene();
}

}  // namespace Radez::QV
