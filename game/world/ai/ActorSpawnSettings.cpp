/*
 * Picks an actor's collision settings by side, by way of moving and, for enemies, by tag, then
 * applies them to its locomotion along with the common gravity scale.
 */
#include "game/world/ai/ActorSpawnSettings.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/motion/ActorLocomotion.h"
#include "game/battle/motion/CharacterLocomotion.h"
#include "game/battle/status/ActorStatus.h"
#include "game/foundation/objects/Tags.h"

namespace Radez::QV::Battle::Adjusters {

REGISTER(ActorSpawnSettings)

const ActorSpawnSettings::Settings& ActorSpawnSettings::EnemySettings::Get(std::string_view tag) const {
  if (tag == Tags::ActorEnemyBoss) return Boss;
  if (tag == Tags::ActorEnemyKey) return Key;
  if (tag == Tags::ActorEnemyMinionBroken) return MinionBroken;
  return Minion;
}

const ActorSpawnSettings::Settings& ActorSpawnSettings::GetSettings(bool isAlly, const Ref<Actor>& actor) const {
  if (isAlly) return ally;
  // One that has only just been made has no status yet; its set-up asks again.
  const bool flies = actor->Status() && actor->Status()->MoveType() == MoveType::Flying;
  // Two choices in a row: movement picks the table, the tag picks the row. A flying boss gets
  // flyingEnemy.Boss, and an enemy without a status is looked up in the ground table.
  return (flies ? flyingEnemy : enemy).Get(actor->Host()->Tag());
}

void ActorSpawnSettings::Apply(bool isAlly, const Ref<Actor>& actor) const {
  actor->ActorLocomotion()->Setup(GetSettings(isAlly, actor).CheckLayer);
  actor->CharacterLocomotion()->Physics()->SetGravityScale(defaultGravityScale);
}

}  // namespace Radez::QV::Battle::Adjusters
