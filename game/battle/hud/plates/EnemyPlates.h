#pragma once
// The bars of enemies: small ones over their heads, of which only a few show at a time, and a large one for a boss.
#include "game/battle/hud/plates/CharacterPlate.h"
#include "game/ui/GaugeUI.h"

namespace Radez::QV::Events::Battle {
struct Targeted;
}

namespace Radez::QV::Battle::UI {

// What both kinds of plates tell of an enemy. The blast gauge fills as his stance breaks.
class EnemyGauges {
  FIELDS(EnemyGauges, (Ref<QV::UI::SliderToGaugeUI>, hitPoint), (Ref<QV::UI::ImageToGaugeUI>, blast), (Ref<SceneObject>, blastGauge),
         (Ref<SceneObject>, blastGaugeMaxEffect), (Ref<Engine::Image>, elementIcon), (Ref<Engine::Label>, actorStatusText))

public:
  // The plate is removed when the enemy is beaten.
  void Follow(const ActorStatusPtr& status, PoolableHudPart& plate, Subscriptions& use) const;
};

class EnemyStatusUIController : public CharacterPlate {
  // The mark of a rank that has one stands outside the group: once it was seen, it stays.
  FIELDS(EnemyStatusUIController, (EnemyGauges, gauges), (Ref<Engine::CanvasGroup>, canvasGroup),
         (Ref<Engine::CanvasGroup>, actorStatusTextParent), (Ref<Engine::Image>, mark))

public:
  void Initialize(const Ref<Actor>& enemy);

  // --- For the updater, in every frame ---
  bool CanUpdate() const { return static_cast<bool>(actor); }
  float DistanceTo(const Ref<Actor>& player) const { return SqrDistanceTo(player); }  // squared
  bool IsTargeted(const Ref<Actor>& player) const;
  bool CanVisible(const Ref<Actor>& player) const;
  void OnUpdate(bool canVisible);

private:
  void OnTargeted(const Events::Battle::Targeted& targeted);
  void KeepNameOnScreen();

  Engine::Tween statusTextFadeOut;
  std::optional<float> nameRest;  // where the name stands over the bar
  float nameReach = 0;            // to either side
};

// On the layer of the enemies' plates: chooses those that show.
class EnemyStatusUIUpdater : public Engine::Component {
  FIELDS(EnemyStatusUIUpdater)

public:
  struct Candidate {
    float Distance = 0;
    bool IsTargeted = false;
    Ref<EnemyStatusUIController> Plate = {};
  };
  // The nearest, of equals the later. The player's target wins only when nobody before him in the list is nearer.
  static std::size_t Pick(std::span<const Candidate> candidates);

  void OnCreated() override;
  void OnLateFrame() override;
  void Add(const Ref<EnemyStatusUIController>& plate);

private:
  std::vector<Ref<EnemyStatusUIController>> plates;  // in the order of their coming
  std::vector<Candidate> willVisibleUIs;
};

class BossStatusUIController : public PoolableHudPart {
  FIELDS(BossStatusUIController, (EnemyGauges, gauges))

public:
  void Initialize(const Ref<Actor>& boss);
};

// Gives a fixed plate to the enemies for whom the map asks it.
class BossStatusUISpawner : public Engine::Component {
  FIELDS(BossStatusUISpawner, (Ref<BossStatusUIController>, bossStatusUIController))

public:
  void OnCreated() override;

private:
  void Create(const Ref<Actor>& boss);

  HudPools pools;
};

}  // namespace Radez::QV::Battle::UI
