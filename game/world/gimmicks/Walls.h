#pragma once
#include "game/world/gimmicks/GimmickBehavior.h"

namespace Radez::QV::Maps::Gimmicks {

// A line of wall pieces. Tasks raise and drop a dynamic one.
//
// A piece is one unit wide; it is stretched to its segment and to twice its height. Its animator is switched off until the wall goes down,
// for which it has 0.7 seconds.
class GimmickBehaviorWall : public RestartingGimmick, public Triggers::ITriggerHolder {
  FIELDS(GimmickBehaviorWall, (float, wallHeight, 1), (std::vector<vec3>, localPoints), (bool, isDynamic), (bool, isOneSided),
         (bool, inactiveOnAwake), (OptionalObject, templateObject), (Triggers::TriggerSettings, triggerSettings))

public:
  float WallHeight() const { return wallHeight; }
  const std::vector<vec3>& LocalPoints() const { return localPoints; }
  bool IsOneSided() const { return isOneSided; }
  bool IsDynamic() const { return isDynamic; }
  Observable<bool> ActivenessAsObservable() const { return isActive; }

  void InstantiateTemplates();
  void DestroyTemplates();
  void BeforeSetActive(bool value);

  Triggers::TriggerSettings& TriggerSettingList() override { return triggerSettings; }
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

private:
  void Initialize() override { triggerSettings.Initialize(ID(), this); }
  void RegisterEvents() override;

  ReactiveProperty<bool> isActive{false};
  std::vector<Ref<SceneObject>> templateInstances;
};

// The unseen walls that keep everybody on the island. It needs no id.
class GimmickBehaviorFenceman : public GimmickBehavior {
  FIELDS(GimmickBehaviorFenceman, (float, maxHeight, 100), (std::vector<vec3>, fencePoints),  // begin and end of each segment, in the world
         (std::vector<std::int32_t>, fenceLayers),  // of each segment, where it is not the fences' own
         (std::vector<vec2>, borderPoints))         // likewise, in x and z

public:
  float MaxHeight() const { return maxHeight; }
  int GetFenceLayer(std::size_t segment) const;
  void BuildCollider();  // below the child "ColliderRoot"

  void OnCreated() override;
  void Check(MapCheck& check) override;
};

}  // namespace Radez::QV::Maps::Gimmicks
