#pragma once
// Gimmicks that heroes aim at and hit: boxes, breakables and switches. Each has a box collider beside it, on the gimmicks' layer.
#include "game/battle/actors/HitMessages.h"
#include "game/world/gimmicks/GimmickBehavior.h"
#include "game/world/maps/Treasures.h"
#include "game/world/targeting/Targetable.h"

namespace Radez::QV::Events::Maps {
// By the broker of a breakable: it loses one point.
struct MapGimmickDamaged : QVEvent<MapGimmickDamaged, std::optional<QV::ActorControllers::Hit>> {
  PARAMETERS(LastHit)
};
}  // namespace Radez::QV::Events::Maps

namespace Radez::QV::Maps::Gimmicks {

class TargetableGimmick : public Targeting::Targetable<RestartingGimmick> {
public:
  bool IsEnemy() const override { return false; }
  bool IsAlive() const override { return IsActiveAndEnabled(); }
  bool IsGimmick() const override { return true; }
  vec3 ColliderSize() const override;
  float HPRate() const override { return 1; }
  std::int32_t TargetID() const override { return ID(); }

protected:
  // From now on it can be aimed at, while that renderer is on the screen.
  Ref<Targeting::Target> Mark(const Ref<Engine::Renderer>& renderer, bool hasMultipleRenderer = false);
};

struct TreasureData {
  FIELDS(TreasureData, (std::int32_t, LineupID))
};
using TreasureDataProperty = DifficultyProperty<TreasureData>;

// A chest or a wooden box, in the looks of the map's template for it. One blow opens it, for the whole room.
class GimmickBehaviorTreasure : public TargetableGimmick, public ITreasureContainer {
  FIELDS(GimmickBehaviorTreasure, (bool, disappearWhenOpened),  // a wooden box does
         (TreasureDataProperty, treasureData))

public:
  bool IsWoodBox() const { return disappearWhenOpened; }
  bool IsOpened() const { return isOpened; }
  std::int32_t LineupID() const { return treasureData->LineupID; }
  void OpenTreasure();  // on every player's side, by the synchronizer's remote call
  std::vector<TreasureSource> Sources() const override;

  bool IsAlive() const override { return !isOpened; }
  void OnStarted() override;
  void OnDisabled() override;
  void OnConnected(const Ref<SceneObject>& art) override;

private:
  void Initialize() override;
  void ShowOnMinimap();
  void DoOpen();

  bool isOpened = false;
  std::vector<Ref<Engine::Renderer>> treasureRenderers;
  SubscriptionSlot hits;
};

// Its triggers answer blows. It can be aimed at once a connector has brought its looks.
class GimmickBehaviorSwitch : public TargetableGimmick, public Triggers::ITriggerHolder {
  FIELDS(GimmickBehaviorSwitch, (OptionalObject, cachedColliderObject),  // what is hit, if not its own object
         (Triggers::TriggerSettings, triggerSettings))

public:
  Triggers::TriggerSettings& TriggerSettingList() override { return triggerSettings; }
  void OnConnected(const Ref<SceneObject>& art) override;

private:
  void Initialize() override;
};

// Breaks after so many blows, however hard. Which blows count is said by its triggers, mostly `AttackedBy` with `BreakGimmick`.
class GimmickBehaviorBreakable : public TargetableGimmick, public Triggers::ITriggerHolder {
  FIELDS(GimmickBehaviorBreakable, (OptionalObject, cachedColliderObject),  // what is hit, if not its own object
         (std::int32_t, healthPoint, 1), (Seconds, throttleTime, 0.5),      // a flurry counts once
         (bool, canTarget, true), (Ref<Engine::Sprite>, minimapIcon), (std::string, statusBarText),
         (vec3, statusBarOffset),  // a term or a text; without it there is no bar
         (Triggers::TriggerSettings, triggerSettings))

public:
  Observable<std::int32_t> HealthProperty() const { return healthSubject; }  // after each blow that counts
  std::int32_t CurrentHealth() const { return currentHealth; }
  void SetCurrentHealth(std::int32_t value);
  ReadOnlyProperty<float> HPRateProperty() const { return hpRateProperty; }

  float HPRate() const override { return hpRateProperty.Value(); }
  Triggers::TriggerSettings& TriggerSettingList() override { return triggerSettings; }
  void OnCreated() override;
  void OnConnected(const Ref<SceneObject>& art) override;

private:
  void RegisterEvents() override;
  void Initialize() override;
  void OnDamaged(const Events::Maps::MapGimmickDamaged& damage);

  std::int32_t currentHealth = 0;
  Subject<std::int32_t> healthSubject;
  ReactiveProperty<float> hpRateProperty{0.0f};
  Ref<Engine::Transform> statusBarLocator;
};

}  // namespace Radez::QV::Maps::Gimmicks
