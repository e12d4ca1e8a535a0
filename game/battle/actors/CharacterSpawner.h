#pragma once
#include "engine/animation/AnimatorController.h"
#include "game/battle/actors/Fwd.h"
#include "game/battle/models/Fwd.h"
#include "game/battle/skills/Fwd.h"
#include "game/foundation/EngineNames.h"
#include "game/foundation/time/TimeScale.h"

namespace Radez::QV::Battle {
struct EnemySpawnParams;
}

namespace Radez::QV::CharacterControllers {

// Brings actors into the room, and takes enemies out again. Outside a room it makes none.
struct CharacterSpawner {
  static constexpr const char* ActorPrefabName = "Actor";

  // This player's party.
  static Ref<Actor> SpawnAllyActor(std::uint64_t accountId);

  // Enemies are the master's. They queue up, so that a whole wave does not fall into one frame.
  static void SpawnEnemyActor(std::int32_t spawnerId, std::int32_t internalId, vec3 position, quat rotation);
  static void UpdateEnemyQueue(int spawnCount);
  static Ref<Actor> DoSpawnEnemyActor(const Battle::EnemySpawnParams& spawn);
  static void DestroyEnemy(const Ref<Actor>& actor);  // on all clients; only its owner can

  // Lets it find ways, with the room that its status says it needs.
  static void InitNavMeshAgent(const Ref<Actor>& actor, std::int32_t agentTypeId);

  // A character outside any battle, of whom nobody is told: the hero who walks through the town.
  struct Loner {
    vec3 Position{0};
    quat Rotation{1, 0, 0, 0};
    Ref<SceneObject> ModelTemplate;
    Ref<Engine::RuntimeAnimatorController> AnimatorController;
    std::shared_ptr<TimeManagements::TimeScale> TimeScale;
    Battle::CharacterSpecPtr Spec;
    bool IsAlly = true;
    const Battle::WeaponModels* Weapons = nullptr;
  };
  static Ref<Actor> InstantiateActor(const Loner& loner);
};

}  // namespace Radez::QV::CharacterControllers
