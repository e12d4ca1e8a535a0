#pragma once
// What an attack can aim at, and the markers that say where. A component becomes a target in two steps:
//
//   class Barrel : public Targeting::Targetable<GimmickBehavior> { ... IsEnemy, IsAlive, IsGimmick, ColliderSize, HPRate, TargetID ... };
//
//   Targeting::Target::MarkWhole(this, Host());   // once it stands in the world
#include "engine/core/Asset.h"
#include "game/foundation/rendering/OutlineController.h"
#include "game/world/targeting/Fwd.h"

namespace Radez::QV::Targeting {

using TargetList = std::vector<Ref<ITargetable>>;

class ITargetable {
public:
  virtual ~ITargetable() = default;

  virtual bool IsEnemy() const = 0;
  virtual bool IsAlive() const = 0;  // it can still be hit
  virtual bool IsDestroyed() const = 0;
  virtual bool IsGimmick() const = 0;
  virtual Engine::Transform* Transform() const = 0;
  virtual vec3 ColliderSize() const = 0;
  virtual float HPRate() const = 0;
  virtual std::int32_t TargetID() const = 0;  // an actor's view id, a gimmick's id, -1 for a Zadezede

  // The marker that stands for it, or none.
  virtual const Ref<Targeting::Target>& Target() const = 0;
  virtual void SetTarget(const Ref<Targeting::Target>& value) = 0;
  // All points of its owner that can be aimed at, and its own place among them.
  virtual const TargetList& Targets() const = 0;
  virtual void SetTargets(TargetList value) = 0;
  virtual std::uint8_t TargetsIndex() const = 0;
  virtual void SetTargetsIndex(std::uint8_t value) = 0;
  // The actor of a body part; whatever is a whole owns itself.
  virtual Ref<ITargetable> Owner() const = 0;
  virtual void SetOwner(const Ref<ITargetable>& value) = 0;
};

// The half of the interface that is the same for every component.
template <class Base>
class Targetable : public Base, public ITargetable {
public:
  bool IsDestroyed() const override { return this->HasEnded(); }
  Engine::Transform* Transform() const override { return Base::Transform(); }

  const Ref<Targeting::Target>& Target() const override { return marker; }
  void SetTarget(const Ref<Targeting::Target>& value) override { marker = value; }
  const TargetList& Targets() const override { return points; }
  void SetTargets(TargetList value) override { points = std::move(value); }
  std::uint8_t TargetsIndex() const override { return pointIndex; }
  void SetTargetsIndex(std::uint8_t value) override { pointIndex = value; }
  Ref<ITargetable> Owner() const override { return whole.InstanceId() != 0 ? whole : Ref<ITargetable>(Self()); }
  void SetOwner(const Ref<ITargetable>& value) override { whole = value; }

private:
  Ref<Targetable> Self() const { return const_cast<Targetable*>(this); }

  Ref<Targeting::Target> marker;
  TargetList points;
  std::uint8_t pointIndex = 0;
  Ref<ITargetable> whole;
};

namespace ITargetableExtensions {
inline bool IsNull(const Ref<ITargetable>& targetable) { return !targetable || targetable->IsDestroyed(); }
inline bool IsNullOrDead(const Ref<ITargetable>& targetable) { return IsNull(targetable) || !targetable->IsAlive(); }
// What the owner of another player's actor, or of an enemy, last said that it aims at.
Ref<ITargetable> GetTarget(const Ref<Actor>& actor);
}  // namespace ITargetableExtensions

struct CheckRendererInCamera {
  Ref<Engine::Renderer> Renderer;

  bool IsIn() const { return Renderer && Renderer->IsVisible(); }
};

// One point that can be aimed at: a whole gimmick, or the head of a large enemy. It is a candidate while it is enabled.
class Target : public Targetable<Engine::Component> {
  FIELDS(Target, (float, radius), (float, priorityRate, 1), (bool, hasMultipleRenderer))

public:
  // What the last search measured.
  struct TargetPriorities {
    float distance = 0, azimuth = 0, elevation = 0, alive = 0, lastTarget = 0, enemyType = 0, gimmickType = 0, density = 0;
  };

  static const std::vector<Ref<Target>>& Instances();  // in the order in which they were enabled
  // The one marker of something that has no parts, on that object.
  static Ref<Target> MarkWhole(const Ref<ITargetable>& whole, const Ref<SceneObject>& object);

  void OnEnabled() override;
  void OnDisabled() override;
  void OnStarted() override;

  // --- As its owner; a marker that has lost it is dead ---
  bool IsEnemy() const override;
  bool IsAlive() const override;
  bool IsGimmick() const override { return !IsEnemy(); }
  vec3 ColliderSize() const override;
  float HPRate() const override;
  std::int32_t TargetID() const override;

  // What is locked when this marker is picked.
  const Ref<ITargetable>& Targetable() const { return targetable; }
  void SetTargetable(const Ref<ITargetable>& value);

  // --- Its looks. Owner and HasMultipleRenderer must be set before the renderer ---
  Ref<Engine::Renderer> InScreenRenderer() const { return inScreenObject ? inScreenObject->Renderer : nullptr; }
  void SetInScreenRenderer(const Ref<Engine::Renderer>& renderer);  // none is ignored
  const std::optional<CheckRendererInCamera>& InScreenObject() const { return inScreenObject; }
  bool HasMultipleRenderer() const { return hasMultipleRenderer; }  // the outline goes around all below the renderer
  void SetHasMultipleRenderer(bool value) { hasMultipleRenderer = value; }
  Rendering::OutlineController& OutlineController() { return outlineController; }

  // --- Its chances ---
  float Radius() const { return radius; }  // adds to the reach of whoever aims
  void SetRadius(float value) { radius = std::max(value, 0.0f); }
  float PriorityRate() const { return priorityRate; }
  void SetPriorityRate(float value) { priorityRate = std::max(value, 0.0f); }
  const std::string& CachedTag() const { return cachedTag; }
  void UpdateTag() { cachedTag = Host()->Tag(); }
  TargetPriorities& Priorities() { return priorities; }

private:
  const ITargetable* Whole() const;

  Ref<ITargetable> targetable;
  std::optional<CheckRendererInCamera> inScreenObject;
  Rendering::OutlineController outlineController;
  std::string cachedTag;
  TargetPriorities priorities;
};

// The points of a body that can be aimed at.
class TargetParameter : public Engine::Asset {
public:
  struct Property {
    FIELDS(Property, (vec3, Position), (float, Radius), (float, PriorityRate, 1))
  };
  FIELDS(TargetParameter, (std::vector<Property>, Properties))
};

// On an actor's model: gives it a marker for each point.
class TargetAttacher : public Engine::Component {
  FIELDS(TargetAttacher, (Ref<TargetParameter>, parameter))

public:
  void OnStarted() override;
  void SetParameter(const Ref<TargetParameter>& value) { parameter = value; }
};

}  // namespace Radez::QV::Targeting
