/*
 * Actors are made from one prefab through the room service and then filled in by their
 * ActorBuilder. Heroes are made at once, while enemies wait in the battle manager's queue until
 * UpdateEnemyQueue takes them out. A loner skips the builder's Setup by ids and is awakened with
 * parts that are put together here.
 */
#include "game/battle/actors/CharacterSpawner.h"

#include "engine/navigation/NavAgent.h"
#include "engine/navigation/NavObstacle.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorCalls.h"
#include "game/battle/actors/ActorSynchronizer.h"
#include "game/battle/models/CharacterModel.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/setup/ActorBuilder.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorStatus.h"
#include "game/foundation/objects/Layers.h"
#include "game/world/ai/NavMeshAgentBridge.h"

namespace Radez::QV::CharacterControllers {
namespace {

// The callers use the result unchecked, so the actor prefab must carry an ActorBuilder.
Ref<Battle::ActorBuilder> BuilderOf(const Ref<Actor>& actor) { return actor->GetComponent<Battle::ActorBuilder>(); }

}  // namespace

Ref<Actor> CharacterSpawner::SpawnAllyActor(std::uint64_t accountId) {
  const Ref<Actor> actor = ActorCalls::ActorOf(Engine::RoomService::Get().Create(ActorPrefabName, vec3(0)).Get());
  // An ally is known by his account and has zeros for the spawner's ids; an enemy has it the other
  // way round.
  if (actor) BuilderOf(actor)->Setup(true, accountId, 0, 0);
  return actor;
}

// Only notes the wish. Without a battle manager it is dropped.
void CharacterSpawner::SpawnEnemyActor(std::int32_t spawnerId, std::int32_t internalId, vec3 position, quat rotation) {
  if (const auto battle = Battle::BattleManager::Instance())
    battle->EnemySpawnQueue().push_back({spawnerId, internalId, position, rotation});
}

// Makes at most spawnCount enemies in a call: five waiting with a count of 2 come as 2, 2 and 1. A
// count of zero or less makes none.
void CharacterSpawner::UpdateEnemyQueue(int spawnCount) {
  const auto battle = Battle::BattleManager::Instance();
  for (int spawned = 0; battle && spawned < spawnCount && !battle->EnemySpawnQueue().empty(); ++spawned) {
    // Copied, because pop_front destroys the entry. It is gone from the queue even if no actor
    // comes of it, so it is not tried again.
    const Battle::EnemySpawnParams next = battle->EnemySpawnQueue().front();
    battle->EnemySpawnQueue().pop_front();
    DoSpawnEnemyActor(next);
  }
}

Ref<Actor> CharacterSpawner::DoSpawnEnemyActor(const Battle::EnemySpawnParams& spawn) {
  const Ref<Actor> actor =
      ActorCalls::ActorOf(Engine::RoomService::Get().CreateRoomObject(ActorPrefabName, spawn.Position, spawn.Rotation).Get());
  if (actor) BuilderOf(actor)->Setup(false, 0, spawn.SpawnerId, spawn.InternalId);
  return actor;
}

void CharacterSpawner::DestroyEnemy(const Ref<Actor>& actor) {
  if (actor && actor->IsMine()) actor->View()->Service().Destroy(actor->Host());
}

// The actor's status must be there already, since both shapes are taken from its size. For size 2
// the agent gets radius 1.1 and height 2, and the obstacle a capsule of radius 1 with its centre 1
// above the ground.
void CharacterSpawner::InitNavMeshAgent(const Ref<Actor>& actor, std::int32_t agentTypeId) {
  using ExtensionMethods::RequireComponent;
  const float size = actor->Status()->NavMeshSize();

  // Switched off meanwhile, so that it looks for the mesh of its own type.
  const Ref<Engine::NavAgent> agent = RequireComponent<Engine::NavAgent>(actor->Host());
  agent->SetEnabled(false);
  agent->SetRadius(size / 2 + 0.1f);
  agent->SetHeight(size);
  agent->SetAgentType(agentTypeId);
  agent->SetStoppingDistance(0.5f);
  agent->SetAvoidanceQuality(Engine::AvoidanceQuality::Low);
  agent->SetEnabled(true);
  // From now on the actor's copies walk by this agent while it is on the mesh, instead of gliding
  // straight to the owner's place.
  actor->ActorSynchronizer()->SetAgent(agent);

  const Ref<Engine::NavObstacle> obstacle = RequireComponent<Engine::NavObstacle>(actor->Host());
  // Off while the agent is on, or the actor would be an obstacle in its own way.
  obstacle->SetEnabled(false);
  obstacle->SetCapsule(Engine::Axis::Up * (size / 2), size / 2, size);

  RequireComponent<AI::NavMeshAgentBridge>(actor->Host());
}

Ref<Actor> CharacterSpawner::InstantiateActor(const Loner& loner) {
  const Ref<SceneObject> object = Engine::RoomService::Get().Create(ActorPrefabName, loner.Position, loner.Rotation);
  if (!object) return {};
  object->SetLayer(loner.IsAlly ? Layers::Ally : Layers::Enemy);
  const Ref<Actor> actor = Battle::Environment::Instance().GetActor(object);
  if (loner.TimeScale) actor->SetTimeScale(loner.TimeScale);

  const auto model = Battle::CharacterModel::Create(actor->Transform(), loner.ModelTemplate, loner.AnimatorController, true);
  if (loner.Weapons) model->CreateWeapon(*loner.Weapons);
  // The skill comes before the status, which is built from it. Spec must therefore be set, whereas
  // TimeScale and Weapons may be missing.
  const auto skill = std::make_shared<Battle::ActorSkill>(actor, *loner.Spec);
  BuilderOf(actor)->Awaken(std::make_shared<Battle::ActorStatus>(actor, *skill, loner.Spec), skill, {model});
  return actor;
}

}  // namespace Radez::QV::CharacterControllers
