#pragma once
#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <vector>

#include "engine/data/Bytes.h"
#include "engine/maths/Vectors.h"

class dtNavMeshQuery;

namespace Engine {

// A piece of what a map is made of, for whoever walks on it.
struct Ground {
  std::array<vec3, 3> corners;
  bool isWalkable;  // where its front is up and it is not too steep; the others are in the way
};

// What stands on the mesh and is walked around: an upright cylinder, or a box that is turned about its upright axis.
struct Blocker {
  vec3 centre;
  vec3 halfSize;
  float yaw = 0;  // degrees
  bool isRound = false;
};
using Blockers = std::map<std::int32_t, Blocker>;

// A way, there and back, between two places that the mesh does not join.
struct Link {
  vec3 start, end;
  float radius = 1;  // how far each end may lie from the mesh
  bool operator==(const Link&) const = default;
};
using Links = std::map<std::int32_t, Link>;

// Where actors up to a radius can walk. It lies in square tiles, so that little is made anew when a blocker comes or goes.
class NavMesh {
public:
  // Throws std::length_error when the ground is too wide.
  NavMesh(const std::vector<Ground>& grounds, float radius, const Blockers& blockers);
  ~NavMesh();

  // Its tiles as they lie now. A mesh of the same ground and radius that takes them over need not make them, until a blocker comes.
  std::vector<Bytes> SaveTiles();
  void LoadTiles(const std::vector<Bytes>& saved);  // throws std::invalid_argument for those of another mesh

  // This blocker came or went: counts when its tiles are laid anew.
  void Touch(const Blocker& blocker);
  void SetLinks(const Links& value);
  dtNavMeshQuery& Query();  // all its tiles are laid before the first
  // Of a mesh that is in use, the tile that has waited longest: called once a frame, since each takes a while.
  void LayNext();
  // At once, the tiles about that place that still wait. False when none does.
  bool LayAround(vec3 position);
  bool IsSettled() const { return stale.empty(); }
  // Changes with the tiles; no two meshes have the same.
  std::uint32_t Revision() const { return revision; }

private:
  struct Parts;
  struct Tile;
  template <class Action>
  void ForEachTile(vec3 from, vec3 to, Action action);
  void LayLater(Tile& tile);
  void Open(Tile& tile);
  void Lay(Tile& tile);

  const Blockers& blockers;
  Links links;
  float radius;
  int border;  // cells around a tile that are reckoned with it
  vec3 min, max;
  int columns = 0, rows = 0;
  std::vector<Tile> tiles;
  std::unique_ptr<Parts> parts;
  std::deque<Tile*> stale;
  bool isInUse = false;
  std::uint32_t revision;
};

}  // namespace Engine
