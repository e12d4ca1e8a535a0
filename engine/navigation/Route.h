#pragma once
#include <memory>
#include <optional>

#include "engine/navigation/NavMesh.h"

namespace Engine {

// A place on a mesh, and the way that leads on from there if one was planned.
class Route {
public:
  // Stands on the mesh where that is nearest to the position. None when it is far.
  static std::unique_ptr<Route> From(std::shared_ptr<NavMesh> mesh, vec3 position);
  ~Route();

  // Over the mesh to where that is nearest to the destination, or as near as one can come.
  void PlanTo(vec3 destination);
  // The actor is there now. False when it must be planned anew: it is far from the way, or the way has changed under it.
  bool Follow(const std::shared_ptr<NavMesh>& mesh, vec3 position);

  vec3 OnMesh() const;  // where it stands
  bool IsPlanned() const { return isPlanned; }
  bool IsPartial() const { return isPartial; }
  vec3 End() const;  // of the way: as near to the destination as one can come
  vec3 NextCorner() const { return nextCorner; }
  float Remaining() const { return remaining; }

  // From the moment that it comes to a link until it is told that the link is crossed, it does not follow the actor.
  const std::optional<vec3>& LinkEnd() const { return linkEnd; }
  void CompleteLink();

private:
  struct Corridor;
  Route(std::shared_ptr<NavMesh> mesh, vec3 position);
  void LookAhead();
  void EnterLink(std::uint32_t link);

  std::shared_ptr<NavMesh> mesh;
  std::unique_ptr<Corridor> corridor;
  std::uint32_t revision;  // of the mesh, when it was last looked at
  vec3 position;
  bool isPlanned = false;
  bool isPartial = false;
  vec3 nextCorner{};
  float remaining = 0;
  std::optional<vec3> linkEnd;
};

}  // namespace Engine
