#pragma once
#include "game/battle/models/CharacterModel.h"
#include "game/battle/motion/Projectiles.h"

namespace Radez::QV::ObjectPooling {

// The pools that all of a battle shares. They outlast scenes: a battle, and the town, clears them when it begins.
struct PoolManager {
  static ObjectPools<Battle::PoolableModel>& Characters();
  static ObjectPools<Battle::PoolableModel>& Weapons();
  static ObjectPools<PoolableEffect>& Effects();
  static ObjectPools<Battle::PoolableCollider>& Colliders();
  static ObjectPools<Battle::PoolableProjectile>& Projectiles();
  static void Clear();
};

}  // namespace Radez::QV::ObjectPooling
