/*
 * Turns triangles into a Detour mesh of square tiles, 12 units wide, and remakes single tiles as
 * blockers and links change. The constructor sorts the ground into tiles and queues them;
 * LoadTiles can fill them from saved bytes instead. Touch and SetLinks merely put tiles into the
 * `stale` queue, and Lay does the work: the first Query empties the queue, and after that each
 * LayNext takes one tile. Open voxelizes a tile's ground once and keeps the result without
 * blockers, so that Lay can repeat the later steps alone.
 */
#include "engine/navigation/NavMesh.h"

#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <DetourNavMeshQuery.h>
#include <Recast.h>

#include <atomic>
#include <bit>

#include "engine/navigation/TileCheck.h"

namespace Engine {
namespace {

// What the movers can do: climb slopes up to 45 degrees and steps up to 0.3.
constexpr float steepest = 45, highestStep = 0.35f, headRoom = 2;
constexpr float cell = 0.25f, cellHeight = 0.05f;
constexpr int stepCells = static_cast<int>(highestStep / cellHeight), headRoomCells = static_cast<int>(headRoom / cellHeight);
constexpr int tileCells = 48;
constexpr float tileSize = tileCells * cell;
constexpr int mostTiles = 1 << 12;

// Recast and Detour objects have to go back through the libraries' own functions, not through
// delete.
template <auto Free>
struct Freed {
  template <class T>
  void operator()(T* object) const {
    Free(object);
  }
};
template <class T, auto Free>
using Owned = std::unique_ptr<T, Freed<Free>>;

std::atomic<std::uint32_t> revisions = 0;  // the packer bakes on several threads

}  // namespace

// Open takes `grounds` away on the first laying, while `open` and `areas` stay for the later ones.
// `isStale` is true just while the tile is queued.
struct NavMesh::Tile {
  int x, z;
  std::vector<Ground> grounds{};                                 // until it is opened
  Owned<rcCompactHeightfield, rcFreeCompactHeightfield> open{};  // the room above the ground, shrunk by the radius
  std::vector<std::uint8_t> areas{};                             // of it, as they are without blockers
  bool isStale = false;
};

struct NavMesh::Parts {
  rcContext context{false};
  dtNavMesh mesh;
  dtNavMeshQuery query;
};

// Erosion also eats inwards from the edge of the field it is given, by ceil(radius / cell) cells.
// The border is 3 cells wider, which keeps that false edge outside the tile: a radius of 0.5 gives
// 2 + 3 = 5 cells. The blockers are held by reference and must outlive the mesh.
NavMesh::NavMesh(const std::vector<Ground>& grounds, float radius, const Blockers& blockers)
    : blockers(blockers),
      radius(radius),
      border(static_cast<int>(std::ceil(radius / cell)) + 3),
      min(std::numeric_limits<float>::max()),
      max(-min),
      parts(std::make_unique<Parts>()),
      revision(++revisions) {
  // Ground that is merely in the way does not stretch the bounds; where it lies beyond the outer
  // tiles and their border, ForEachTile drops it.
  for (const Ground& ground : grounds)
    for (const vec3& corner : ground.corners)
      if (ground.isWalkable) {
        min = glm::min(min, corner);
        max = glm::max(max, corner);
      }
  if (min.x > max.x) min = max = vec3(0);
  min.y -= 1;
  max.y += headRoom + 1;
  const vec3 size = max - min;
  // Negated so that a size that is not a number throws too, and placed before the conversions to
  // int, which are undefined for such values.
  if (!((size.x / tileSize + 1) * (size.z / tileSize + 1) <= mostTiles)) throw std::length_error("the ground is too wide to be walked on");
  columns = static_cast<int>(size.x / tileSize) + 1;
  rows = static_cast<int>(size.z / tileSize) + 1;

  dtNavMeshParams params{.orig = {min.x, min.y, min.z}, .tileWidth = tileSize, .tileHeight = tileSize};
  // For 100 tiles the number takes 7 bits and leaves 15, so 32768 polygons for each; 4096 tiles
  // take 13 bits and leave 512.
  params.maxTiles = columns * rows;
  // The numbers of a polygon and its tile share 22 bits.
  params.maxPolys = 1 << (22 - std::bit_width(static_cast<unsigned>(params.maxTiles)));
  parts->mesh.init(&params);
  parts->query.init(&parts->mesh, 4096);

  // The queue points into `tiles`, so the vector gets its full size first and must not grow
  // afterwards.
  for (int i = 0; i < params.maxTiles; ++i) tiles.push_back({.x = i % columns, .z = i / columns});
  for (Tile& tile : tiles) LayLater(tile);
  for (const Ground& ground : grounds) {
    const auto& [a, b, c] = ground.corners;
    ForEachTile(glm::min(a, glm::min(b, c)), glm::max(a, glm::max(b, c)), [&](Tile& tile) { tile.grounds.push_back(ground); });
  }
}

NavMesh::~NavMesh() = default;

// A tile without polygons is saved as empty bytes, which keeps each entry at the index of its
// tile.
std::vector<Bytes> NavMesh::SaveTiles() {
  Query();
  std::vector<Bytes> saved;
  for (const Tile& tile : tiles) {
    Bytes& bytes = saved.emplace_back();
    if (const dtMeshTile* laid = parts->mesh.getTileAt(tile.x, tile.z, 0)) {
      const auto data = std::as_bytes(std::span(laid->data, static_cast<std::size_t>(laid->dataSize)));
      bytes.assign(data.begin(), data.end());
    }
  }
  return saved;
}

// Call it before anything is laid, since Detour refuses a second tile in the same place. A throw
// halfway leaves the mesh partly filled with an empty queue, so it must then be dropped. The
// ground stays in the tiles, for Open to use once one is touched.
void NavMesh::LoadTiles(const std::vector<Bytes>& saved) {
  if (saved.size() != tiles.size()) throw std::invalid_argument("the tiles are those of another ground");
  for (Tile* tile : std::exchange(stale, {})) tile->isStale = false;
  for (std::size_t i = 0; i < tiles.size(); ++i) {
    if (saved[i].empty()) continue;
    // The mesh will free this with dtFree, so it has to come from dtAlloc.
    Owned<unsigned char, dtFree> data(static_cast<unsigned char*>(dtAlloc(saved[i].size(), DT_ALLOC_PERM)));
    std::memcpy(data.get(), saved[i].data(), saved[i].size());
    if (!IsSoundTile({data.get(), saved[i].size()}, tiles[i].x, tiles[i].z, parts->mesh.getParams()->maxPolys) ||
        dtStatusFailed(parts->mesh.addTile(data.get(), static_cast<int>(saved[i].size()), DT_TILE_FREE_DATA, 0, nullptr)))
      throw std::invalid_argument("a tile is damaged");
    data.release();  // the mesh frees it
  }
  for (const auto& [id, blocker] : blockers) Touch(blocker);
}

// Visits the tiles whose area, border included, meets the box; height plays no part. With a border
// of 1.25, a point 12.5 from the edge gives 11.25 / 12 and 13.75 / 12, so columns 0 and 1.
// Clamping to -1 and `count` comes before the conversion to int, and leaves the loops empty for a
// box that lies wholly outside.
template <class Action>
void NavMesh::ForEachTile(vec3 from, vec3 to, Action action) {
  const float around = static_cast<float>(border) * cell;
  const auto index = [](float distance, int count) {
    return static_cast<int>(std::floor(std::clamp(distance / tileSize, -1.0f, static_cast<float>(count))));
  };
  const int firstColumn = std::max(index(from.x - min.x - around, columns), 0),
            firstRow = std::max(index(from.z - min.z - around, rows), 0);
  const int lastColumn = std::min(index(to.x - min.x + around, columns), columns - 1);
  const int lastRow = std::min(index(to.z - min.z + around, rows), rows - 1);
  for (int row = firstRow; row <= lastRow; ++row)
    for (int column = firstColumn; column <= lastColumn; ++column) action(tiles[static_cast<std::size_t>(row * columns + column)]);
}

// For a box, half the diagonal covers it at any yaw: half sides of 3 and 4 reach 5.
void NavMesh::Touch(const Blocker& blocker) {
  const vec3 around(blocker.isRound ? blocker.halfSize.x : glm::length(vec2(blocker.halfSize.x, blocker.halfSize.z)));
  ForEachTile(blocker.centre - around, blocker.centre + around, [this](Tile& tile) { LayLater(tile); });
}

// A tile that already waits keeps its place, and the queue holds it once.
void NavMesh::LayLater(Tile& tile) {
  if (!std::exchange(tile.isStale, true)) stale.push_back(&tile);
}

// Detour stores a link in the tile where it starts, so the old and the new starts are touched, and
// the ends are not.
void NavMesh::SetLinks(const Links& value) {
  if (links == value) return;
  for (const Links* changed : {&std::as_const(links), &value})
    for (const auto& [id, link] : *changed) Touch({.centre = link.start, .halfSize = vec3(0)});
  links = value;
}

// `isInUse` has to be set before the loop: LayNext does nothing without it, and the queue would
// never empty.
dtNavMeshQuery& NavMesh::Query() {
  if (!std::exchange(isInUse, true))
    while (!stale.empty()) LayNext();
  return parts->query;
}

void NavMesh::LayNext() {
  if (!isInUse || stale.empty()) return;
  Tile& tile = *stale.front();
  stale.pop_front();
  tile.isStale = false;
  Lay(tile);
  revision = ++revisions;
}

// Moves each waiting tile to the front so that LayNext takes just that one. On a mesh that no
// Query has put to use, nothing would be laid.
bool NavMesh::LayAround(vec3 position) {
  bool hasLaid = false;
  ForEachTile(position, position, [&](Tile& tile) {
    if (!tile.isStale) return;
    std::erase(stale, &tile);
    stale.push_front(&tile);
    LayNext();
    hasLaid = true;
  });
  return hasLaid;
}

// Fills the tile's room with the map and keeps what an actor can stand on.
void NavMesh::Open(Tile& tile) {
  const std::vector<Ground> grounds = std::exchange(tile.grounds, {});
  if (grounds.empty()) return;
  std::vector<vec3> corners;
  std::vector<std::uint8_t> areas;
  // The extra 0.1 degrees let a slope of exactly 45 pass in spite of rounding.
  const float leastRise = std::cos(glm::radians(steepest + 0.1f));
  for (const Ground& ground : grounds) {
    const auto& [a, b, c] = ground.corners;
    corners.insert(corners.end(), {a, b, c});
    // Its length is left as it is and multiplied into the limit instead. A triangle without area
    // compares 0 > 0 and is not walkable. Corners (0,0,0), (0,0,1), (1,0,0) give (0,1,0), which
    // faces up.
    const vec3 front = glm::cross(b - a, c - a);
    areas.push_back(ground.isWalkable && front.y > leastRise * glm::length(front) ? RC_WALKABLE_AREA : RC_NULL_AREA);
  }
  const int width = tileCells + 2 * border;
  const vec3 corner = min + vec3(tile.x * tileCells - border, 0, tile.z * tileCells - border) * cell;
  const vec3 opposite(corner.x + static_cast<float>(width) * cell, max.y, corner.z + static_cast<float>(width) * cell);
  const Owned<rcHeightfield, rcFreeHeightField> solid(rcAllocHeightfield());
  rcContext& context = parts->context;
  rcCreateHeightfield(&context, *solid, width, width, &corner.x, &opposite.x, cell, cellHeight);
  rcRasterizeTriangles(&context, &corners.front().x, areas.data(), static_cast<int>(areas.size()), *solid, stepCells);
  rcFilterWalkableLowHeightSpans(&context, headRoomCells, *solid);
  tile.open.reset(rcAllocCompactHeightfield());
  rcBuildCompactHeightfield(&context, headRoomCells, stepCells, *solid, *tile.open);
  rcErodeWalkableArea(&context, static_cast<int>(std::ceil(radius / cell)), *tile.open);
  // Lay writes blockers into the heightfield's own areas, so this copy is what it starts from each
  // time.
  tile.areas.assign(tile.open->areas, tile.open->areas + tile.open->spanCount);
}

// Covers what is open in the tile, and under no blocker, with polygons.
void NavMesh::Lay(Tile& tile) {
  // The old tile goes first, also when nothing replaces it because all its ground is covered.
  parts->mesh.removeTile(parts->mesh.getTileRefAt(tile.x, tile.z, 0), nullptr, nullptr);
  Open(tile);
  if (tile.areas.empty()) return;
  rcContext& context = parts->context;
  rcCompactHeightfield& open = *tile.open;
  std::copy(tile.areas.begin(), tile.areas.end(), open.areas);
  for (const auto& [id, blocker] : blockers) {
    // The areas are marked by the height of the floor. Reaching a step lower also closes floor
    // that lies slightly beneath the blocker: with centre 1 and half height 1, from -0.35 to 2.
    const float low = blocker.centre.y - blocker.halfSize.y - highestStep, high = blocker.centre.y + blocker.halfSize.y;
    // The erosion is already done, so the blocker itself is widened by the radius to keep actors'
    // centres away from it.
    const vec3 room = blocker.halfSize + radius;
    if (blocker.isRound) {
      const vec3 foot(blocker.centre.x, low, blocker.centre.z);
      rcMarkCylinderArea(&context, &foot.x, room.x, high - low, RC_NULL_AREA, open);
    } else {
      std::array<vec3, 4> corners{vec3(-room.x, 0, -room.z), {-room.x, 0, room.z}, {room.x, 0, room.z}, {room.x, 0, -room.z}};
      for (vec3& corner : corners) corner = blocker.centre + TurnAbout(Axis::Up, blocker.yaw) * corner;
      rcMarkConvexPolyArea(&context, &corners[0].x, 4, low, high, RC_NULL_AREA, open);
    }
  }
  // Border cells are kept out of the regions, so that the polygons end at the tile's edge, where
  // Detour joins them to the neighbours.
  rcBuildLayerRegions(&context, open, border, 0);
  const Owned<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
  rcBuildContours(&context, open, 1.3f, tileCells, *contours);
  const Owned<rcPolyMesh, rcFreePolyMesh> polygons(rcAllocPolyMesh());
  rcBuildPolyMesh(&context, *contours, DT_VERTS_PER_POLYGON, *polygons);
  if (polygons->npolys == 0) return;
  const Owned<rcPolyMeshDetail, rcFreePolyMeshDetail> heights(rcAllocPolyMeshDetail());
  rcBuildPolyMeshDetail(&context, *polygons, open, 6 * cell, 4 * cellHeight, *heights);
  // A default dtQueryFilter passes over polygons whose flags are 0; the same holds for the links
  // below.
  std::fill_n(polygons->flags, polygons->npolys, std::uint16_t{1});

  dtNavMeshCreateParams params{};
  params.verts = polygons->verts;
  params.vertCount = polygons->nverts;
  params.polys = polygons->polys;
  params.polyFlags = polygons->flags;
  params.polyAreas = polygons->areas;
  params.polyCount = polygons->npolys;
  params.nvp = polygons->nvp;
  params.detailMeshes = heights->meshes;
  params.detailVerts = heights->verts;
  params.detailVertsCount = heights->nverts;
  params.detailTris = heights->tris;
  params.detailTriCount = heights->ntris;
  // Each tile picks those that begin in it.
  std::vector<vec3> linkEnds;
  std::vector<float> linkRadii;
  for (const auto& [id, link] : links) {
    // Two points, so six floats, for each link. The mesh ends a radius short of the real edge, so
    // the reach grows by as much.
    linkEnds.insert(linkEnds.end(), {link.start, link.end});
    linkRadii.push_back(link.radius + radius);
  }
  const std::vector<std::uint16_t> linkFlags(links.size(), 1);
  const std::vector<std::uint8_t> linkAreas(links.size(), RC_WALKABLE_AREA), linkWays(links.size(), DT_OFFMESH_CON_BIDIR);
  params.offMeshConCount = static_cast<int>(links.size());
  params.offMeshConVerts = links.empty() ? nullptr : &linkEnds.front().x;
  params.offMeshConRad = linkRadii.data();
  params.offMeshConFlags = linkFlags.data();
  params.offMeshConAreas = linkAreas.data();
  params.offMeshConDir = linkWays.data();
  params.tileX = tile.x;
  params.tileY = tile.z;
  // These bounds are those of the tile without its border, which rcBuildContours has already taken
  // off.
  std::copy_n(polygons->bmin, 3, params.bmin);
  std::copy_n(polygons->bmax, 3, params.bmax);
  params.walkableHeight = headRoom;
  params.walkableRadius = radius;
  params.walkableClimb = highestStep;
  params.cs = cell;
  params.ch = cellHeight;
  params.buildBvTree = true;
  unsigned char* data = nullptr;
  int size = 0;
  // On success the mesh owns the data; only a refused tile is freed here.
  if (dtCreateNavMeshData(&params, &data, &size) && dtStatusFailed(parts->mesh.addTile(data, size, DT_TILE_FREE_DATA, 0, nullptr)))
    dtFree(data);
}

}  // namespace Engine
