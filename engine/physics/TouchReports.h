#pragma once
#include <vector>

#include "engine/physics/Collider.h"

namespace Engine {

// Finds out once a step which colliders touch, and tells their objects.
struct TouchReports {
  enum class Kind : std::uint8_t { Contact, Exit, Enter, Stay };  // in the order in which they are told

  void Step();
  static void Tell(SceneObject& object, Kind kind, Collider& other, vec3 normal = vec3(0));

private:
  // One side of a touch. A collider that was switched off meanwhile, and on again, is a new one.
  struct Side {
    Side(Collider& collider) : collider(&collider), life(collider.life) {}
    bool IsSame() const { return collider && collider->life == life && !collider->IsLeaving() && !collider->Host()->IsLeaving(); }
    bool CanHear() const { return IsSame() && collider->CanBeMet(); }
    auto operator<=>(const Side& other) const {
      return std::pair(collider.InstanceId(), life) <=> std::pair(other.collider.InstanceId(), other.life);
    }
    bool operator==(const Side& other) const { return *this <=> other == 0; }

    Ref<Collider> collider;
    std::uint32_t life;
  };
  // The older collider comes first.
  struct Touch {
    Side first, second;
    bool isSolid;
    vec3 normal;  // from the second to the first

    auto Order() const { return std::tie(first, second, isSolid); }
    bool operator<(const Touch& other) const { return Order() < other.Order(); }
  };
  struct Report {
    Kind kind;
    Touch touch;
  };
  void FindTouchesOf(Collider& moving, const SceneObject& body);
  void Compare();

  std::vector<Touch> before, now;
  std::vector<Report> reports;
};

}  // namespace Engine
