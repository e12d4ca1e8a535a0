/*
 * Plans a way over a NavMesh and keeps it up to date as the agent moves. From sets a corridor of
 * polygons on the mesh, PlanTo fills it up to the destination, and Follow shifts its start along;
 * a false from Follow means that the caller needs a new route. PlanTo and Follow end in LookAhead,
 * which finds the next corner and the distance left. Close to a link it sets `linkEnd`, and Follow
 * then leaves the route alone until CompleteLink.
 */
#include "engine/navigation/Route.h"

#include <DetourNavMeshQuery.h>
#include <DetourPathCorridor.h>

#include <glm/gtc/type_ptr.hpp>

namespace Engine {
namespace {

// Limits both the search and the corridor, so that a found path fits.
constexpr int longest = 512;  // polygons
const dtQueryFilter everywhere;

struct Place {
  dtPolyRef polygon = 0;
  vec3 point;
};

// `within` is half the size of the box searched. The point counts only when the polygon is not 0.
Place Nearest(const dtNavMeshQuery& query, vec3 position, vec3 within) {
  Place place;
  query.findNearestPoly(&position.x, &within.x, &everywhere, &place.polygon, &place.point.x);
  return place;
}

float LevelDistance(vec3 a, vec3 b) { return glm::distance(vec2(a.x, a.z), vec2(b.x, b.z)); }

}  // namespace

struct Route::Corridor : dtPathCorridor {
  Corridor() { init(longest); }
  vec3 Position() const { return {getPos()[0], getPos()[1], getPos()[2]}; }
};

// The parameter has been moved from, so the revision is read through the member.
Route::Route(std::shared_ptr<NavMesh> mesh, vec3 position)
    : mesh(std::move(mesh)), corridor(std::make_unique<Corridor>()), revision(this->mesh->Revision()), position(position) {}
Route::~Route() = default;

vec3 Route::OnMesh() const { return corridor->Position(); }
vec3 Route::End() const { return glm::make_vec3(corridor->getTarget()); }

std::unique_ptr<Route> Route::From(std::shared_ptr<NavMesh> mesh, vec3 position) {
  constexpr vec3 near(2, 4, 2);
  // Query also puts the mesh to use, without which LayAround would lay nothing.
  Place place = Nearest(mesh->Query(), position, near);
  // A large one that has stood in the way sets out from the middle of ground that is still closed.
  if (!place.polygon && mesh->LayAround(position)) place = Nearest(mesh->Query(), position, near);
  if (!place.polygon) return nullptr;
  std::unique_ptr<Route> route(new Route(std::move(mesh), position));
  route->corridor->reset(place.polygon, &place.point.x);
  return route;
}

void Route::PlanTo(vec3 destination) {
  const dtNavMeshQuery& query = mesh->Query();
  Place goal;
  // Tries 2, 8, 32, 128, 512 and 2048. If none finds ground, the polygon stays 0, the search fails
  // and nothing is planned.
  for (float within = 2; !goal.polygon && within < 4096; within *= 4) goal = Nearest(query, destination, vec3(within));
  const vec3 start = corridor->Position();
  std::array<dtPolyRef, longest> polygons;
  int count = 0;
  const dtStatus status =
      query.findPath(corridor->getFirstPoly(), goal.polygon, &start.x, &goal.point.x, &everywhere, polygons.data(), &count, longest);
  isPlanned = count > 0;
  if (!isPlanned) return;
  const dtPolyRef last = polygons[static_cast<std::size_t>(count - 1)];
  isPartial = last != goal.polygon || dtStatusDetail(status, DT_PARTIAL_RESULT);
  vec3 end = goal.point;
  // The corridor's target has to lie on its last polygon, so the goal is drawn back onto it.
  if (isPartial) query.closestPointOnPoly(last, &goal.point.x, &end.x, nullptr);
  corridor->setCorridor(&end.x, polygons.data(), count);
  // The search ends with the nearest polygon, by its edges: the last bit is gone along the border.
  if (isPartial) corridor->moveTargetPosition(&goal.point.x, &mesh->Query(), &everywhere);
  LookAhead();
}

bool Route::Follow(const std::shared_ptr<NavMesh>& current, vec3 to) {
  if (current != mesh) return false;
  // On a link the agent is off the mesh, so its place says nothing about the corridor.
  if (linkEnd) return true;
  dtNavMeshQuery& query = mesh->Query();
  if (mesh->Revision() == revision && to == position) return true;
  // Laying a tile anew voids its old polygon references, so a way through it ends here.
  if (!corridor->isValid(longest, &query, &everywhere)) return false;
  // What ends before a barrier may lead on when that has gone from all its tiles.
  if (isPartial && mesh->Revision() != revision && mesh->IsSettled()) return false;
  revision = mesh->Revision();
  position = to;
  const dtPolyRef before = corridor->getFirstPoly();
  corridor->movePosition(&to.x, &query, &everywhere);
  constexpr float astray = 1;
  // movePosition slides along the mesh and stops at its edges. An agent more than 1 away was put
  // elsewhere or pushed off.
  if (LevelDistance(corridor->Position(), to) > astray) return false;
  if (!isPlanned) return true;
  if (corridor->getFirstPoly() != before) corridor->optimizePathTopology(&query, &everywhere);
  LookAhead();
  return true;
}

void Route::LookAhead() {
  constexpr int most = 64;
  std::array<vec3, most> corners;
  std::array<unsigned char, most> flags;
  std::array<dtPolyRef, most> polygons;
  const int count = corridor->findCorners(&corners[0].x, flags.data(), polygons.data(), most, &mesh->Query(), &everywhere);
  remaining = 0;
  nextCorner = position;
  vec3 from = position;
  bool hasNext = false;
  for (int i = 0; i < count; ++i) {
    const vec3 corner = corners[static_cast<std::size_t>(i)];
    remaining += LevelDistance(from, corner);
    // One that has been reached shows no direction any more.
    constexpr float reached = 0.05f;
    // With corners 0.03 and 5 away, the first is noted, then replaced by the second, which stays.
    if (!hasNext) nextCorner = corner;
    hasNext |= LevelDistance(position, corner) > reached;
    from = corner;
  }
  // The corners end where a link begins. A link is crossed to its end, whatever is planned meanwhile.
  const auto last = static_cast<std::size_t>(count - 1);
  // `count` is tested first: without corners `last` has wrapped round and must not be used.
  if (count == 0 || !(flags[last] & DT_STRAIGHTPATH_OFFMESH_CONNECTION)) return;
  constexpr float atLink = 0.3f;
  if (!linkEnd && remaining < atLink) EnterLink(polygons[last]);
  // The way beyond the link is not known in corners yet, so it counts as a straight line from the
  // link's start.
  remaining += LevelDistance(from, End());
}

void Route::EnterLink(std::uint32_t link) {
  std::array<dtPolyRef, 2> passed;
  vec3 start, end;
  // Cuts the corridor up to and including the link and sets its position to the far side. If that
  // fails, `linkEnd` stays empty.
  if (corridor->moveOverOffmeshConnection(link, passed.data(), &start.x, &end.x, &mesh->Query())) linkEnd = nextCorner = end;
}

void Route::CompleteLink() {
  if (!linkEnd) return;
  // Emptied before LookAhead, so that another link beginning right here can be entered.
  position = *std::exchange(linkEnd, {});
  LookAhead();
}

}  // namespace Engine
