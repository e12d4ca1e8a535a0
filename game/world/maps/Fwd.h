/*
 * Names the map types without their definitions; MapResult can be used so because its underlying
 * type is fixed.
 */
#pragma once
#include <cstdint>

namespace Radez::QV::Maps {
class BattleFinishMapManager;
class DifficultyManager;
class ItemSpawner;
class ItemSpawnerAdjuster;

class MapAdjusters;
class MapCheck;
class MapStatus;
class Pickup;
enum class MapResult : std::int32_t;
struct TreasureSource;
}  // namespace Radez::QV::Maps
