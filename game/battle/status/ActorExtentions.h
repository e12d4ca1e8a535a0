#pragma once
#include "game/battle/status/StatusModifierType.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

// Short questions about an actor. For none, each answers no or nothing.
struct ActorExtentions {
  static bool IsAlly(const Ref<Actor>& actor);
  static bool IsEnemy(const Ref<Actor>& actor);
  static bool IsPlayerCharacter(const Ref<Actor>& actor);  // the hero that this client steers

  static bool IsAlive(const Ref<Actor>& actor);
  static bool IsSmashKnockout(const Ref<Actor>& actor);  // beaten, and still in the air
  static bool CanMove(const Ref<Actor>& actor);
  static bool CanAttack(const Ref<Actor>& actor);

  // `None` asks for any.
  static bool HasBuff(const Ref<Actor>& actor, StatusModifierType type = StatusModifierType::None);
  static bool HasDebuff(const Ref<Actor>& actor, StatusModifierType type = StatusModifierType::None);
  static bool HasAilment(const Ref<Actor>& actor, StatusModifierType type = StatusModifierType::None);

  // "Attack,MoveSpeed"
  static std::string GetBuffText(const Ref<Actor>& actor);
  static std::string GetDebuffText(const Ref<Actor>& actor);
  static std::string GetAilmentText(const Ref<Actor>& actor);
};

}  // namespace Radez::QV::Battle
