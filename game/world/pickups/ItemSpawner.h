#pragma once
// Gold, mana and treasures jump out of where they were won, and fly to their counter:
//
//   for (const PickupPtr& coin : ItemSpawner::Instance()->SpawnGold(coinIcon, enemy->Position(), 250))
//     coin->CompleteInhal().Subscribe([this, coin] { gold += coin->ResourceAmount(); }).AddTo(this);
//
// What arrives is always what was spawned. What cannot be shown arrives at once. A scene takes the template "battle/ItemSpawner".
#include "game/app/bundles/AssetReferenceData.h"
#include "game/world/gimmicks/Fwd.h"
#include "game/world/pickups/ItemEffects.h"

namespace Radez::QV::Maps {

class ItemSpawner : public Engine::Component {
  FIELDS(ItemSpawner, (Ref<ItemWorldEffectController>, itemWorldEffectController),
         (Ref<ItemScreenEffectController>, itemScreenEffectController), (Ref<Engine::Canvas>, canvas))

public:
  using Pickups = std::vector<PickupPtr>;
  using Place = Ref<Engine::Transform>;

  static Ref<ItemSpawner> Instance();
  bool IsAvailable() const { return adjuster && playableCharacter; }
  // Ends when somebody has loaded the bundle with its settings.
  Observable<Unit> Setup();
  void Setup(const Ref<ItemSpawnerAdjuster>& settings) { adjuster = settings; }
  // Fills the pools of gold, with a frame's rest after each `intervalCount` + 1 objects.
  Routine PreloadItems(std::int32_t preloadCount, std::int32_t intervalCount);
  void SetPlayableCharacter(const Ref<Actor>& actor) { playableCharacter = actor; }

  // --- To an icon. Gives the new pickups; beyond the limit, the amount rides on those that fly already ---
  Pickups SpawnGold(const Place& target, vec3 position, std::int32_t amount);
  Pickups SpawnMana(const Place& target, vec3 position, std::int32_t amount);
  Pickups SpawnTreasure(const Place& target, vec3 position, const std::vector<std::uint8_t>& displayTypes);  // each carries its type
  // --- To the playable character; it carries its type ---
  PickupPtr SpawnFromZadezedeType(ZadezedeDropType type, vec3 position);

  // In equal parts; the first takes the rest.
  static void ShareResourceAmount(const Pickups& pickups, std::int32_t amount);
  static bool CanCreateEffect(std::int32_t limit, std::int32_t count) { return limit < 1 || count < limit; }

  void OnCreated() override;
  void OnDestroyed() override;

private:
  Pickups SpawnResource(Regulation* regulation, Pickups& live, const Place& target, vec3 position, std::int32_t amount);
  PickupPtr Spawn(Regulation* regulation, const Place& target, vec3 position, std::int32_t amount, bool crossesScreen);

  std::shared_ptr<AssetManagements::AssetBundleReferenceData> bundle;  // keeps the settings, whatever the memory cache does
  Ref<ItemSpawnerAdjuster> adjuster;
  Ref<Actor> playableCharacter;
  Pickups manaEffects, goldEffects;
};

}  // namespace Radez::QV::Maps
