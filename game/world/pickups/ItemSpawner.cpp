/*
 * Turns an amount into flying pickups and hands them to the caller, who credits each on arrival.
 * Setup has to bring the settings first; a spawn before that still delivers its amount, but
 * unseen. Gold and mana go through SpawnResource, which splits the amount and keeps a list per
 * resource of what is in flight, so that the limit holds. Treasures and SpawnFromZadezedeType go
 * straight to Spawn and count towards no limit. Destruction empties the pools, which are shared or
 * belong to the settings and not to this component.
 */
#include "game/world/pickups/ItemSpawner.h"

#include "game/app/bundles/AssetBundleManager.h"
#include "game/battle/actors/Actor.h"
#include "game/world/maps/MapMessages.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Maps {

REGISTER(ItemSpawner)

namespace {

struct SceneItemSpawner {
  Ref<ItemSpawner> Instance;
};

}  // namespace

Ref<ItemSpawner> ItemSpawner::Instance() { return Engine::Single<SceneItemSpawner>().Instance; }

void ItemSpawner::OnCreated() {
  Engine::Single<SceneItemSpawner>().Instance = this;
  // The counters are gone in the winner's moment, and nothing shall fly through it.
  Postman::SceneBroker()
      .Receive<Events::Maps::MapFinish>()
      .First([](const Events::Maps::MapFinish& finish) { return finish.Result() == MapResult::Win; })
      .Subscribe([this] { canvas->SetEnabled(false); })
      .AddTo(this);
}

void ItemSpawner::OnDestroyed() {
  ItemWorldEffectController::ClearPool();
  ItemScreenEffectController::ClearPool();
  if (adjuster) adjuster->ClearPools();
}

Observable<Unit> ItemSpawner::Setup() {
  return AssetManagements::AssetBundleManager::Instance()
      .ReserveAssetBundle(std::string(AssetManagements::AssetNamingConventions::ItemSpawnerAdjuster))
      .First()
      .TakeUntilDestroyed(this)
      .Do([this](const AssetManagements::AssetBundleReferenceDataPtr& loaded) {
        bundle = loaded;
        Setup(bundle->GetObject<ItemSpawnerAdjuster>());
      })
      .AsUnit();
}

Routine ItemSpawner::PreloadItems(std::int32_t preloadCount, std::int32_t intervalCount) {
  const Ref<ItemSpawnerAdjuster> settings = adjuster;
  // Everything stays rented until the end: an object returned at once would be handed out again,
  // and the pool would not grow.
  std::vector<Ref<ObjectPooling::PoolableEffect>> rented;
  std::int32_t sinceRest = 0;
  for (std::int32_t i = 0; i < preloadCount; ++i)
    for (const auto rent : {&Regulation::RentModel, &Regulation::RentWorldTrailEffect, &Regulation::RentScreenTrailEffect}) {
      if (!settings) co_return;
      rented.push_back((settings->Gold().*rent)());
      // With an interval of 2 the counter reads 0, 1 and 2 at the first three objects, and the
      // third brings the rest. Each round rents three objects, so a count of 5 makes 15.
      if (sinceRest++ < intervalCount) continue;
      sinceRest = 0;
      co_await Engine::NextFrame();
    }
  for (const auto& effect : rented)
    if (effect) effect->ReturnToPool();
}

ItemSpawner::Pickups ItemSpawner::SpawnGold(const Place& target, vec3 position, std::int32_t amount) {
  return SpawnResource(adjuster ? &adjuster->Gold() : nullptr, goldEffects, target, position, amount);
}

ItemSpawner::Pickups ItemSpawner::SpawnMana(const Place& target, vec3 position, std::int32_t amount) {
  return SpawnResource(adjuster ? &adjuster->Mana() : nullptr, manaEffects, target, position, amount);
}

ItemSpawner::Pickups ItemSpawner::SpawnResource(Regulation* regulation, Pickups& live, const Place& target, vec3 position,
                                                std::int32_t amount) {
  Pickups spawned;
  while (amount > 0) {
    // The live list includes those just spawned. With a limit of 3, one in flight, a split of 1
    // and an amount of 5, two new ones start and the remaining 3 go one to each. The list cannot
    // be empty here, as a limit is reached only with at least one in flight, so nothing is lost.
    if (regulation && !CanCreateEffect(regulation->createLimit, static_cast<std::int32_t>(live.size()))) {
      ShareResourceAmount(live, amount);
      break;
    }
    const std::int32_t share = regulation ? std::min(amount, regulation->AcquireSplitNumber()) : amount;
    amount -= share;
    const PickupPtr& pickup = spawned.emplace_back(Spawn(regulation, target, position, share, true));
    // Listed before subscribing, because an unseen pickup has arrived already and takes itself off
    // the list during Subscribe. The callback holds a plain pointer, since the pickup's own
    // subject holds the callback.
    live.push_back(pickup);
    pickup->CompleteInhal()
        .Subscribe([&live, arrived = pickup.get()] { std::erase_if(live, [&](const PickupPtr& each) { return each.get() == arrived; }); })
        .AddTo(this);
  }
  return spawned;
}

ItemSpawner::Pickups ItemSpawner::SpawnTreasure(const Place& target, vec3 position, const std::vector<std::uint8_t>& displayTypes) {
  Pickups spawned;
  for (const std::uint8_t type : displayTypes)
    spawned.push_back(Spawn(adjuster ? adjuster->Treasure(type) : nullptr, target, position, type, true));
  return spawned;
}

PickupPtr ItemSpawner::SpawnFromZadezedeType(ZadezedeDropType type, vec3 position) {
  // Without a playable character the target is null: the pickup ends where it is and still
  // arrives.
  return Spawn(adjuster ? adjuster->ItemZadezede().Get(type) : nullptr, playableCharacter ? playableCharacter->Transform() : nullptr,
               position, static_cast<std::int32_t>(type), false);
}

PickupPtr ItemSpawner::Spawn(Regulation* regulation, const Place& target, vec3 position, std::int32_t amount, bool crossesScreen) {
  if (!regulation) {
    Engine::Log::Warn("Nothing says how the pickup that carries {} looks: it arrives unseen", amount);
    const auto unseen = std::make_shared<Pickup>(amount);
    unseen->Arrive();
    return unseen;
  }
  const auto screenLeg = crossesScreen ? itemScreenEffectController->Clone(canvas, *regulation) : nullptr;
  return itemWorldEffectController->Clone(position, target, *regulation, amount, screenLeg);
}

void ItemSpawner::ShareResourceAmount(const Pickups& pickups, std::int32_t amount) {
  // Guards the division below; the amount then goes to nobody. Otherwise 250 over three pickups
  // gives 83 each, and the first gets 84.
  if (pickups.empty()) return;
  const auto count = static_cast<std::int32_t>(pickups.size());
  for (const PickupPtr& pickup : pickups) pickup->AddResourceAmount(amount / count);
  pickups.front()->AddResourceAmount(amount % count);
}

}  // namespace Radez::QV::Maps
