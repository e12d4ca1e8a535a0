#pragma once
#include "game/battle/hud/HudParts.h"
#include "game/foundation/tweening/TweenGroup.h"

namespace Radez::QV::Events::Battle {
struct DamageValues;
}

namespace Radez::QV::Battle::UI {

// The number of one hit: it springs up where the hit one stands, and goes by itself.
class DamageUI : public PoolableHudPart {
  FIELDS(DamageUI, (Ref<Engine::Label>, number), (std::string, pattern, "{0}"), (Ref<Engine::Graphic>, critical),
         (std::vector<Ref<TweenGroup>>, tweenGroups),
         (float, randomPosition))  // how far it may stray, so that the numbers of a chain do not cover each other

public:
  void SetProperty(const Ref<Actor>& receiver, const Events::Battle::DamageValues& value);

private:
  Observable<Unit> PlayWordTweenAsObservable() const;
};

class DamageUISpawner : public Engine::Component {
  FIELDS(DamageUISpawner, (Ref<DamageUI>, defaultElementTemplate), (Ref<DamageUI>, smashElementTemplate))

public:
  // So that the first hits find their numbers made. `intervalCount` + 1 pairs are made in a frame.
  static Routine PreloadDamageUI(int preloadNum, int intervalCount);
  void OnCreated() override;

private:
  void Create(const Ref<Actor>& receiver, const Events::Battle::DamageValues& values);
  Routine Preload(int preloadNum, int intervalCount);

  HudPools pools;
};

}  // namespace Radez::QV::Battle::UI
