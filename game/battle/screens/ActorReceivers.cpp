/*
 * Turns the scene's spawn and exit events into what happens on the field. A playable hero who
 * spawns gets the camera, the input and his marks; any spawned actor who is no enemy gets an
 * effect for his member changes. An exit goes one of two ways: the player's character passes his
 * place to the next party member or ends the party, while an enemy may get an exit effect and is
 * then destroyed. The only state kept is whether the battle was won, which decides the time scale
 * of the exit effect.
 */
#include "game/battle/screens/ActorReceivers.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/BattleExtensions.h"
#include "game/battle/actors/CharacterSpawner.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/effects/FeverFootGaugeController.h"
#include "game/battle/effects/RendererFlashController.h"
#include "game/battle/models/CharacterModel.h"
#include "game/battle/models/CharacterSkeleton.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/world/gimmicks/GimmickArchive.h"
#include "game/world/input/UserInputReceiver.h"
#include "game/world/pickups/ItemSpawner.h"
#include "game/world/targeting/TargetChaseEffect.h"

namespace Radez::QV::Battle {

REGISTER(PlayableCharacterSpawnedReceiver)
REGISTER(CharacterSpawnedReceiver)
REGISTER(ExitReceiver)

// --- Coming ---

void PlayableCharacterSpawnedReceiver::OnCreated() {
  Postman::SceneBroker()
      .Receive<Events::Battle::PlayableCharacterSpawned>()
      .Subscribe([](const auto& spawned) { Equip(Ref<Actor>(spawned.Actor())); })
      .AddTo(this);
}

void PlayableCharacterSpawnedReceiver::Equip(const Ref<Actor>& player) {
  Events::CameraControllers::FocusOn::Get(player->Focus()).PublishScene();
  PutInPlayersHands(player);
  FeverFootGaugeController::Attach(player);
}

void PutInPlayersHands(const Ref<Actor>& player) {
  InputSystems::UserInputReceiver::Attach(player);
  Targeting::TargeterAttacher::Attach(player);
  Maps::ItemSpawner::Instance()->SetPlayableCharacter(player);
  // The highlight takes the outline and the circle in one call, so without a circle there is no
  // outline either. What was attached above stays.
  if (const EffectRef circle = EffectSpawner::InstantiateEffect(EffectType::TargetingCircle))
    ExtensionMethods::ApplyHighlight(player->Receive<Events::Battle::Targeted>(), player->Host(),
                                     BattleAdjusters::Instance()->Outline->Targeted,
                                     ExtensionMethods::RequireComponent<Targeting::TargetChaseEffectController>(circle->Host()));
}

void CharacterSpawnedReceiver::OnCreated() {
  Postman::SceneBroker()
      .Receive<Events::Battle::CharacterSpawned>()
      .Subscribe([](const auto& spawned) { ReceiveMemberChanged(spawned.Actor()); })
      .AddTo(this);
}

void CharacterSpawnedReceiver::ReceiveMemberChanged(const Ref<Actor>& actor) {
  if (actor->IsEnemy()) return;
  // Bound to the actor and not to the receiver, so that the subscription goes with him. The
  // position is read when the change happens, not when he spawns.
  actor->Receive<Events::Battle::MemberChanged>()
      .Subscribe([actor] { EffectSpawner::PlayMemberChangedEffect(actor->Transform()->Position()); })
      .AddTo(actor);
}

// --- Going ---

void ExitReceiver::OnCreated() {
  BattleManager::WhenBattleIsOver().Subscribe([this](bool isWin) { isFinishMapWin = isWin; }).AddTo(this);
  Postman::SceneBroker()
      .Receive<Events::Battle::Exit>()
      .Subscribe([this](const auto& exit) {
        const Ref<Actor> actor = exit.Actor();
        if (actor->IsPlayerCharacter()) HandOver(actor);
        if (!actor->IsEnemy()) return;
        // An enemy who is smashed away has had his effect.
        if (exit.HasEffect() && !QV::IsSmash(actor->CurrentAnimation())) PlayExitEffect(actor);
        // The effect has to come before these two lines, because it still reads the enemy's
        // animation, model and bones.
        if (const auto& animator = actor->CharacterAnimation()->CachedAnimator()) Engine::Destroy(animator->Controller());
        CharacterControllers::CharacterSpawner::DestroyEnemy(actor);
      })
      .AddTo(this);
}

void ExitReceiver::HandOver(const Ref<Actor>& player) {
  const PartyPtr party = Environment::Instance().PartyOf(player);
  const PartyMemberPtr next = party->NextMemberOnDead();
  // Nobody left to take over: the party is reported as destroyed, and the fallen hero gets no
  // transition.
  if (!next) return Events::Battle::PartyDestroyed::Get(party).PublishScene();
  Events::Battle::MemberChange::Get(next).PublishScene();
  player->RequestTransition(Actor::TransitionEventType::MemberChange,
                            ActorControllers::State::MemberChangeTransitionArgument{party->ActiveMember(), next});
}

// As wide as the body, and where it lies.
void ExitReceiver::PlayExitEffect(const Ref<Actor>& enemy) const {
  const auto archive = Maps::MapStatus::Archive();
  const Ref<CharacterModel> model = enemy->CharacterModels().empty() ? nullptr : enemy->CharacterModels().front();
  // Leaving here also skips the sound and the item event below.
  if (!archive || !archive->DefaultExitEffect() || !model) return;

  // Only x and z come from the spine, the height stays that of the root: a root at (2, 0, 5) with
  // its spine at (3, 1.2, 6) gives (3, 0, 6). Without a skeleton or spine the root's place is
  // used.
  vec3 position = enemy->Transform()->Position();
  if (const auto spine = model->CharacterSkeleton() ? model->CharacterSkeleton()->GetBoneTransform(Bones::Spine) : nullptr)
    position = {spine->Position().x, position.y, spine->Position().z};
  // The slow motion of the last blow is not for its victim.
  const auto& timeScale = isFinishMapWin ? TimeManagements::TimeScales::IgnoreRoot() : enemy->TimeScale();
  EffectSpawner::InstantiateEffect(archive->DefaultExitEffect(), position, quat(1, 0, 0, 0), CharacterModel::WidthOf(*model->Host()),
                                   timeScale, TimeManagements::VirtualTimeScaleSchedulers::Enemy());
  archive->PlayExitSound();
  enemy->Publish<Events::Battle::SpawnRequestItemEffect>();
}

}  // namespace Radez::QV::Battle
