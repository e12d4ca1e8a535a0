#pragma once
// A map's floors as they are drawn on a grid: layers of polygons, each of outer contours followed by their holes. The battle does not
// look at them; meshes and colliders were made beforehand.
#include "engine/maths/Rect.h"
#include "game/foundation/maths/IntVector2.h"
#include "game/world/gimmicks/GimmickBehavior.h"

namespace Radez::QV::Maps {

// A closed line. Counter-clockwise it is the edge of a floor, clockwise that of a hole.
class MapContour {
  FIELDS(MapContour, (std::vector<IntVector2>, vertices))

public:
  MapContour() = default;
  explicit MapContour(std::vector<IntVector2> vertices) : vertices(std::move(vertices)) {}

  const std::vector<IntVector2>& Vertices() const { return vertices; }
  int VertexCount() const { return static_cast<int>(vertices.size()); }
  void SetVertices(std::vector<IntVector2> value);
  void AddVertex(IntVector2 vertex);
  void InsertVertex(int index, IntVector2 vertex);  // before one that is there, or not at all
  void RemoveVertexAt(int index);
  void TranslateVertex(int index, IntVector2 delta);

  // --- Worked out once after each change ---
  const Engine::Rect& CachedRect() const { return Cache().Rect; }
  float CachedRectArea() const { return CachedRect().Size().x * CachedRect().Size().y; }
  bool IsClockwise() const { return Cache().IsClockwise; }
  vec2 CachedPointInPolygon() const { return Cache().Inside; }

  Engine::Rect GetRect() const;
  bool CheckIsClockwise() const;
  vec2 GetPointInPolygon() const;  // a little way into the first proper corner; zero when it has none
  bool IsPointInPolygon(vec2 point) const;
  std::string ToString() const;

private:
  struct Measures {
    Engine::Rect Rect;
    bool IsClockwise;
    vec2 Inside;
  };
  const Measures& Cache() const;

  mutable std::optional<Measures> cache;
};

// Floors of one height. Where a number `outer` is asked for, it counts the outer contours alone.
class MapPolygon {
  FIELDS(MapPolygon, (std::int32_t, maxY), (std::vector<MapContour>, contours))

public:
  MapPolygon() = default;
  explicit MapPolygon(std::int32_t height, std::vector<MapContour> contours = {}) : maxY(height), contours(std::move(contours)) {}

  std::int32_t Height() const { return maxY; }
  void AddFloorHeight(std::int32_t delta) { maxY += delta; }
  const std::vector<MapContour>& Contours() const { return contours; }
  int ContourCount() const { return static_cast<int>(contours.size()); }

  std::vector<int> OuterIndexList() const;
  bool IsAtomic() const { return OuterIndexList().size() < 2; }
  int GetHoleCount(int outer) const;
  std::vector<MapContour> GetContours(int outer) const;  // with its holes
  MapPolygon GetSubPolygon(int outer) const { return MapPolygon(maxY, GetContours(outer)); }
  std::vector<MapPolygon> GetSubPolygons() const;

  void AddContour(MapContour contour) { contours.push_back(std::move(contour)); }
  void AddContours(std::span<const MapContour> more) { contours.insert(contours.end(), more.begin(), more.end()); }
  void RemoveContour(int index);
  void RemoveOuterContour(int outer);  // with its holes
  void RemoveInnerContours();
  void ClearContour() { contours.clear(); }
  void MoveAllContours(IntVector2 offset);
  std::string ToString() const;

private:
  std::span<const MapContour> GroupOf(int outer) const;
};

class MapLayer {
  FIELDS(MapLayer, (std::int32_t, baseHeight), (std::vector<MapPolygon>, polygons))

public:
  std::int32_t MinHeight() const { return baseHeight; }
  const std::vector<MapPolygon>& Polygons() const { return polygons; }
  int PolygonCount() const { return static_cast<int>(polygons.size()); }
  void SetPolygons(std::vector<MapPolygon> value) { polygons = std::move(value); }
  std::string ToString() const;
};

class MapArchive : public Engine::Asset {
  FIELDS(MapArchive, (vec2, unitSize, 1, 0.5f), (std::vector<MapLayer>, layers))

public:
  float UnitWidth() const { return unitSize.x; }
  float UnitHeight() const { return unitSize.y; }
  MapLayer& ActiveLayer();  // the first; made when there is none
  std::string ToString() const;
};

// A piece of floor with its walls, and what it was made from.
class MapMesh : public Engine::Component {
public:
  FIELDS(MapMesh, (std::int32_t, polygonIndex), (std::int32_t, outerContourIndex), (Ref<SceneObject>, floorMesh),
         (Ref<SceneObject>, wallMesh))

  std::string ToString() const;
};

class MapBuilder : public Engine::Component {
public:
  FIELDS(MapBuilder, (Ref<MapArchive>, archive), (std::vector<Ref<MapMesh>>, meshList))
};

// A part of a map that is used in several, with its gimmicks.
class MapModule : public Engine::Component {
public:
  FIELDS(MapModule, (Ref<MapArchive>, archive), (std::vector<Ref<Gimmicks::GimmickBehavior>>, gimmicks), (bool, flippedX), (bool, flippedZ),
         (MapPolygon, border))

  // Each is made when it is first asked for.
  Ref<Engine::Transform> PivotTrans();
  Ref<Engine::Transform> MeshRootTrans();
  Ref<Engine::Transform> GimmickRootTrans();
};

}  // namespace Radez::QV::Maps
