/*
 * Gives static access to one shared set of object pools, held in a single SharedPools instance
 * that all accessors reach through Engine::Single.
 */
#include "game/battle/actors/PoolManager.h"

#include "engine/core/Single.h"

namespace Radez::QV::ObjectPooling {
namespace {

struct SharedPools {
  // Two pools of the same type, kept apart so that each can be reached by its own accessor.
  ObjectPools<Battle::PoolableModel> characters, weapons;
  ObjectPools<PoolableEffect> effects;
  ObjectPools<Battle::PoolableCollider> colliders;
  ObjectPools<Battle::PoolableProjectile> projectiles;
};

}  // namespace

ObjectPools<Battle::PoolableModel>& PoolManager::Characters() { return Engine::Single<SharedPools>().characters; }
ObjectPools<Battle::PoolableModel>& PoolManager::Weapons() { return Engine::Single<SharedPools>().weapons; }
ObjectPools<PoolableEffect>& PoolManager::Effects() { return Engine::Single<SharedPools>().effects; }
ObjectPools<Battle::PoolableCollider>& PoolManager::Colliders() { return Engine::Single<SharedPools>().colliders; }
ObjectPools<Battle::PoolableProjectile>& PoolManager::Projectiles() { return Engine::Single<SharedPools>().projectiles; }

// Empties the pools one by one. A pool added to SharedPools must be added here too, or its objects
// outlive the clearing.
void PoolManager::Clear() {
  Characters().Clear();
  Weapons().Clear();
  Effects().Clear();
  Colliders().Clear();
  Projectiles().Clear();
}

}  // namespace Radez::QV::ObjectPooling
