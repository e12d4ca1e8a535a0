#pragma once
#include "engine/maths/Rect.h"
#include "game/battle/hud/HudParts.h"
#include "game/foundation/tweening/TweenGroup.h"

namespace Radez::QV::Events::Battle {
struct DamageValues;
}

namespace Radez::QV::Battle::UI {

// The number of one hit: it springs up where the hit one stands, and goes by itself.
class DamageUI : public PoolableHudPart {
  FIELDS(DamageUI, (Ref<Engine::Label>, number), (std::string, pattern, "{0}"), (Ref<Engine::Graphic>, critical),
         (std::vector<Ref<TweenGroup>>, tweenGroups), (Ref<Engine::Transform>, words),  // all that is written
         (float, randomPosition),                                                       // how far it may stray
         // The room that it needs: for a digit at scale 1, for a word below the digits, and for the critical mark above them.
         (vec2, digitSize), (float, wordHeight), (float, criticalHeight))

public:
  void SetProperty(const Ref<Actor>& receiver, const Events::Battle::DamageValues& value);
  // Where its digits and words are written, in the space of its layer, without the leap that all numbers make alike.
  Engine::Rect Room() const;

private:
  void KeepWordsInPicture();
  Observable<Unit> PlayWordTweenAsObservable();

  Engine::Rect ownRoom;         // about its place
  Engine::Sequence appearance;  // of all groups side by side, played again at each use
};

class DamageUISpawner : public Engine::Component {
  FIELDS(DamageUISpawner, (Ref<DamageUI>, defaultElementTemplate), (Ref<DamageUI>, smashElementTemplate))

public:
  // So that the first hits find their numbers made. `intervalCount` + 1 pairs are made in a frame.
  static Routine PreloadDamageUI(int preloadNum, int intervalCount);
  void OnCreated() override;

private:
  void Create(const Ref<Actor>& receiver, const Events::Battle::DamageValues& values);
  void MakeRoomForNewest();
  Routine Preload(int preloadNum, int intervalCount);

  HudPools pools;
  std::vector<Ref<DamageUI>> shown;  // the newest first
};

}  // namespace Radez::QV::Battle::UI
