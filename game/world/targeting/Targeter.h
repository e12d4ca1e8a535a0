#pragma once
#include "game/foundation/QVEvent.h"
#include "game/world/targeting/Targetable.h"

namespace Radez::QV::Targeting {

// Whom a job can reach, and whom it prefers.
class TargetingProperty : public Engine::Asset {
public:
  struct TargetingFilter {
    FIELDS(TargetingFilter, (float, Azimuth), (float, Elevation),  // the full width and height of the cone, in degrees
           (float, AttackRange), (bool, ScreenOutTargeting))
  };
  struct TargetingWeight {
    struct EnemyType {
      FIELDS(EnemyType, (int, MinionBroken), (int, Minion), (int, KeyEnemy), (int, Boss))
    };
    struct GimmickType {
      FIELDS(GimmickType, (int, SmallZadezede), (int, MediumZadezede), (int, LargeZadezede), (int, ItemZadezede))
    };
    FIELDS(TargetingWeight, (int, Distance), (int, Azimuth), (int, Elevation), (int, Alive), (int, LastTarget), (int, Density),
           (EnemyType, enemy), (GimmickType, gimmick))
  };
  FIELDS(TargetingProperty, (TargetingFilter, Filter), (TargetingWeight, Weight))

  float GetEnemyWeight(std::string_view tag) const;
  float GetGimmickWeight(std::string_view tag) const;
};

// Holds what an actor aims at. The player's has a property and searches by it; any other is told its target.
class Targeter {
public:
  Targeter() = default;
  explicit Targeter(Ref<TargetingProperty> property) : property(std::move(property)) {}

  const Ref<TargetingProperty>& Property() const { return property; }
  const Ref<Engine::Transform>& Transform() const { return transform; }
  void SetTransform(const Ref<Engine::Transform>& value) { transform = value; }

  // --- The lock. Every setting is told by Targeted, also when nothing changed ---
  const Ref<ITargetable>& Current() const { return current; }
  void SetCurrent(const Ref<ITargetable>& value);
  void ResetCurrent() { SetCurrent({}); }
  Ref<ITargetable> Targeting() { return Targeting(Target::Instances()); }
  Ref<ITargetable> Targeting(const std::vector<Ref<Target>>& markers);
  Ref<ITargetable> Targeting(const Ref<ITargetable>& targetable);
  bool IsTargeting(const Ref<Engine::Transform>& place) const;
  bool IsTargeting(const Ref<Actor>& actor) const;  // any part of it

  // --- The search alone. All targeters share one list of candidates: searches do not nest ---
  Ref<Target> GetTarget() const { return GetTarget(Target::Instances()); }
  Ref<Target> GetTarget(const std::vector<Ref<Target>>& markers) const;

private:
  bool CanTarget(const Target& marker) const;
  bool IsEnemyInRange(const Target& marker) const;
  Ref<Target> BestOf(const std::vector<Ref<Target>>& candidates) const;

  Ref<TargetingProperty> property;
  Ref<Engine::Transform> transform;
  Ref<ITargetable> current;
};

struct TargeterAttacher {
  // Gives the actor its targeter: for the player's hero one with the profile of his job, which answers the Targeting message.
  static std::shared_ptr<Targeter> Attach(const Ref<Actor>& actor);
};

}  // namespace Radez::QV::Targeting

namespace Radez::QV::Events::Battle {

// By the broker of the actor that aims.
struct Targeted : QVEvent<Targeted, QV::Targeting::Targeter*, Ref<QV::Targeting::ITargetable>, Ref<QV::Targeting::ITargetable>,
                          const std::vector<Ref<QV::Targeting::Target>>*> {
  PARAMETERS(Targeter, CurrentTarget, LastTarget)
  const auto& TargetList() const { return *ValueAt<3>(); }  // the candidates of the latest search
  Ref<QV::Targeting::ITargetable> CurrentOwner() const { return CurrentTarget() ? CurrentTarget()->Owner() : nullptr; }
  Ref<QV::Targeting::ITargetable> LastOwner() const { return LastTarget() ? LastTarget()->Owner() : nullptr; }
};

}  // namespace Radez::QV::Events::Battle
