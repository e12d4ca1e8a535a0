#pragma once
// The battle's map and its gimmicks.
#include "game/foundation/QVEvent.h"

namespace Radez::QV::Events::Maps {

// --- Of the scene ---
struct MapStart : QVEvent<MapStart> {};
struct MapPause : QVEvent<MapPause> {};
struct MapResume : QVEvent<MapResume> {};
struct AnyBossSpawnedEvent : QVEvent<AnyBossSpawnedEvent, std::string, std::string> {
  PARAMETERS(BossName, BrokensName)
};
struct AnyEnemyGroupTriggeredEvent : QVEvent<AnyEnemyGroupTriggeredEvent, std::string, std::string> {
  PARAMETERS(KeyName, BrokensName)
};
struct AnyEnemyGroupClearedEvent : QVEvent<AnyEnemyGroupClearedEvent, std::string, std::string> {
  PARAMETERS(KeyName, BrokensName)
};
struct AnyWallInactivatedEvent : QVEvent<AnyWallInactivatedEvent> {};

// --- By the broker of one gimmick ---
struct MapGimmickTreasureOpened : QVEvent<MapGimmickTreasureOpened> {};
struct MapGimmickTreasureDisabled : QVEvent<MapGimmickTreasureDisabled> {};

// --- By the broker of what touches the gimmick ---
struct MapLadderBottomEnter : QVEvent<MapLadderBottomEnter, Ref<Engine::Transform>, vec3> {
  PARAMETERS(LadderTransform, LadderScale)
};
struct MapLadderBottomExit : QVEvent<MapLadderBottomExit, Ref<Engine::Transform>, vec3> {
  PARAMETERS(LadderTransform, LadderScale)
};
struct MapBeltConveyorStay : QVEvent<MapBeltConveyorStay, std::int32_t, vec3> {
  PARAMETERS(ID, Velocity)  // in every physics step on it
};

}  // namespace Radez::QV::Events::Maps
