#pragma once
#include "game/battle/actors/RealtimeActorBehaviour.h"
#include "game/battle/models/Fwd.h"
#include "game/battle/skills/Fwd.h"
#include "game/battle/status/Fwd.h"
#include "game/world/gimmicks/Fwd.h"

namespace Radez::QV::Battle {

// Makes a party or an enemy of a fresh copy of the actor's template. Every client does the same to its own.
class ActorBuilder : public RealtimeActorBehaviour {
  FIELDS(ActorBuilder)

public:
  using ModelList = std::vector<Ref<CharacterModel>>;

  void OnCreated() override;

  // On all clients, by who has made the object.
  void Setup(bool isAlly, std::uint64_t accountId, std::int32_t spawnerId, std::int32_t internalId);
  void FinishEntrance();  // an enemy who still waits in his spawn effect steps out at once
  // The last steps of any set-up: from here on the actor moves and acts, in the first of its models.
  void Awaken(ActorStatusPtr status, ActorSkillPtr skill, ModelList models);

  // --- Remote calls ---
  void SetupAllyRPC(const Engine::Bytes& accountId, const Engine::RoomMember& sender);
  void SetupEnemyRPC(std::int32_t spawnerId, std::int32_t internalId);

private:
  void SetupEnemy(Maps::Gimmicks::GimmickBehaviorEnemySpawner& spawner, std::int32_t internalId);

  Ref<QV::Actor> actor;
  bool wasAsked = false;
  std::function<void()> stepOut;  // while an enemy waits in his spawn effect
};

}  // namespace Radez::QV::Battle
