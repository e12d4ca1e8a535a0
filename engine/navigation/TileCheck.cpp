/*
 * Checks a navigation tile from raw bytes before Detour is given it. IsSoundTile reads the header,
 * and TileLists cuts the bytes behind it into typed lists in the order of the layout, noting when
 * one runs past the end. Only when all lists are there are the polygons, the boxes and the
 * coordinates looked at, since those steps index the lists by numbers that the tile itself brings.
 */
#include "engine/navigation/TileCheck.h"

#include <DetourNavMesh.h>

namespace Engine {
namespace {

// The lists of a tile, as they follow its header.
class TileLists {
public:
  TileLists(const dtMeshHeader& header, std::span<const unsigned char> rest) : rest(rest) {
    Corners = Take<float>(3, header.vertCount);
    Polygons = Take<dtPoly>(1, header.polyCount);
    Take<dtLink>(1, header.maxLinkCount);  // made anew when the tile is laid
    Details = Take<dtPolyDetail>(1, header.detailMeshCount);
    DetailCorners = Take<float>(3, header.detailVertCount);
    DetailTriangles = Take<unsigned char>(4, header.detailTriCount);
    Boxes = Take<dtBVNode>(1, header.bvNodeCount);
  }

  bool AreAllThere = true;
  std::span<const float> Corners, DetailCorners;
  std::span<const dtPoly> Polygons;
  std::span<const dtPolyDetail> Details;           // one for each polygon: its heights
  std::span<const unsigned char> DetailTriangles;  // three corners, then which edges are the polygon's
  std::span<const dtBVNode> Boxes;

private:
  template <class T>
  std::span<const T> Take(std::size_t each, int count) {
    // One list that is too long or has a negative count spoils all that follow: the flag never
    // turns true again, and each later list stays empty. So one look at the flag after
    // construction is enough.
    AreAllThere &= count >= 0 && count * each * sizeof(T) <= rest.size();
    if (!AreAllThere) return {};
    const std::span list(reinterpret_cast<const T*>(rest.data()), count * each);
    rest = rest.subspan(list.size_bytes());
    return list;
  }

  std::span<const unsigned char> rest;
};

bool IsSoundPolygon(const dtPoly& polygon, const dtPolyDetail& detail, const TileLists& lists) {
  if (polygon.vertCount < 3 || polygon.vertCount > DT_VERTS_PER_POLYGON || polygon.getType() != DT_POLYTYPE_GROUND) return false;
  for (int corner = 0; corner < polygon.vertCount; ++corner) {
    // With 5 polygons, 5 names the last one and 6 is refused; 0 means no neighbour and passes.
    const std::size_t neighbour = polygon.neis[corner];  // counted from 1, or in another tile
    if (polygon.verts[corner] >= lists.Corners.size() / 3 || (!(neighbour & DT_EXT_LINK) && neighbour > lists.Polygons.size()))
      return false;
  }
  // The sums are made in std::size_t, so a large base cannot wrap round to a small index.
  if (std::size_t{detail.vertBase} + detail.vertCount > lists.DetailCorners.size() / 3 ||
      std::size_t{detail.triBase} + detail.triCount > lists.DetailTriangles.size() / 4)
    return false;
  bool hasEdge = false;
  for (std::size_t index = 0; index < detail.triCount; ++index) {
    const auto triangle = lists.DetailTriangles.subspan(4 * (detail.triBase + index), 4);
    // Numbers below the polygon's corner count mean its own corners, those above mean the
    // detail's. With 4 and 2 of them, 0 to 5 are good.
    if (std::ranges::max(triangle.first(3)) >= polygon.vertCount + detail.vertCount) return false;
    for (int edge = 0; edge < 3; ++edge) hasEdge |= (dtGetDetailTriEdgeFlags(triangle[3], edge) & DT_DETAIL_EDGE_BOUNDARY) != 0;
  }
  // False also when the detail has no triangles at all.
  return hasEdge;
}

}  // namespace

bool ArePlaces(std::span<const float> coordinates) {
  constexpr float farthest = 100'000;
  // NaN fails every comparison, so it is refused like infinity. An empty list passes.
  return std::ranges::all_of(coordinates, [](float coordinate) { return std::abs(coordinate) <= farthest; });
}

bool IsSoundTile(std::span<const unsigned char> tile, int x, int z, int mostPolygons) {
  if (tile.size() < sizeof(dtMeshHeader)) return false;
  const auto& header = *reinterpret_cast<const dtMeshHeader*>(tile.data());
  const TileLists lists(header, tile.subspan(sizeof header));
  // Equal counts of details and polygons let the loop below use one index for both.
  if (!lists.AreAllThere || header.x != x || header.y != z || header.layer != 0 || header.offMeshConCount != 0 || header.maxLinkCount < 1 ||
      header.polyCount > mostPolygons || header.detailMeshCount != header.polyCount)
    return false;
  for (std::size_t index = 0; index < lists.Polygons.size(); ++index)
    if (!IsSoundPolygon(lists.Polygons[index], lists.Details[index], lists)) return false;
  // A box names a polygon, or below zero how many boxes lie inside it.
  const auto isSound = [&](const dtBVNode& box) { return box.i < header.polyCount && box.i >= -header.bvNodeCount; };
  return std::ranges::all_of(lists.Boxes, isSound) && ArePlaces(lists.Corners) && ArePlaces(lists.DetailCorners) &&
         ArePlaces(header.bmin) && ArePlaces(header.bmax);
}

}  // namespace Engine
