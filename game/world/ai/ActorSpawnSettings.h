#pragma once
#include "engine/core/Asset.h"
#include "game/battle/motion/CheckLayerAdjusters.h"
#include "game/world/ai/Fwd.h"

namespace Radez::QV::Battle::Adjusters {

// What stands in the way of each kind of actor, how heavy all of them are, and how fast waiting enemies come.
class ActorSpawnSettings : public Engine::Asset {
public:
  struct Settings {
    FIELDS(Settings, (CheckLayerAdjusters, CheckLayer))
  };
  struct EnemySettings {
    FIELDS(EnemySettings, (Settings, Boss), (Settings, Key), (Settings, Minion), (Settings, MinionBroken))

    const Settings& Get(std::string_view tag) const;  // an enemy without a rank is a minion
  };
  enum class PaceMode : std::int32_t { Frames, Seconds };  // any other value: a step in every frame
  enum class FrameType : std::int32_t { Update, PhysicsStep, EndOfFrame };
  struct EnemyCommonSettings {
    FIELDS(EnemyCommonSettings, (int, ConcurrentCount, 1),  // enemies in each step
           (PaceMode, UpdateMode), (FrameType, UpdateFrameType), (int, UpdateFrameCount, 1), (float, UpdateSeconds, 0.1f))
  };

private:
  FIELDS(ActorSpawnSettings, (float, defaultGravityScale, 5), (Settings, ally), (EnemySettings, enemy), (EnemySettings, flyingEnemy),
         (EnemyCommonSettings, enemyCommon))

public:
  void Apply(bool isAlly, const Ref<Actor>& actor) const;
  const Settings& GetSettings(bool isAlly, const Ref<Actor>& actor) const;

  float DefaultGravityScale() const { return defaultGravityScale; }
  const Settings& Ally() const { return ally; }
  const EnemySettings& Enemy() const { return enemy; }
  const EnemySettings& FlyingEnemy() const { return flyingEnemy; }
  const EnemyCommonSettings& EnemyCommon() const { return enemyCommon; }
};
ENUM_NAMES(ActorSpawnSettings::PaceMode, Frames, Seconds)
ENUM_NAMES(ActorSpawnSettings::FrameType, Update, PhysicsStep, EndOfFrame)

}  // namespace Radez::QV::Battle::Adjusters
