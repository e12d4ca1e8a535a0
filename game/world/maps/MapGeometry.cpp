/*
 * Edits and measures the contours of floors, and groups them by their winding. Each change to a
 * contour drops its cached measures, which are worked out again when next asked for. A polygon
 * stores its contours in one flat list, so their order matters: GroupOf cuts it into outer
 * contours with their holes, and the counting, copying and removal of floors rest on that. The
 * rest writes the shapes as text and finds or makes a module's child objects.
 */
#include "game/world/maps/MapGeometry.h"

#include "game/foundation/maths/MathUtility.h"
#include "game/foundation/objects/ObjectExtensions.h"

namespace Radez::QV::Maps {

REGISTER(MapArchive)
REGISTER(MapMesh)
REGISTER(MapBuilder)
REGISTER(MapModule)

namespace {

template <class T, class Text>
std::string Joined(const std::vector<T>& parts, std::string_view between, Text text) {
  std::string all;
  // The first part is known by its address, so the loop must go by reference. std::invoke lets the
  // text be a member function or a lambda.
  for (const T& part : parts) all.append(&part == parts.data() ? "" : between).append(std::invoke(text, part));
  return all;
}

Ref<Engine::Transform> RequireChild(const Ref<Engine::Transform>& parent, const std::string& name) {
  const Ref<Engine::Transform> present = parent->FindChild(name);
  return present ? present : ExtensionMethods::NewChild(parent, name);
}

}  // namespace

// --- Contours ---

void MapContour::SetVertices(std::vector<IntVector2> value) {
  vertices = std::move(value);
  cache.reset();
}

void MapContour::AddVertex(IntVector2 vertex) {
  vertices.push_back(vertex);
  cache.reset();
}

void MapContour::InsertVertex(int index, IntVector2 vertex) {
  // An index equal to the count is ignored too; AddVertex is the way to append.
  if (index < 0 || index >= VertexCount()) return;
  vertices.insert(vertices.begin() + index, vertex);
  cache.reset();
}

void MapContour::RemoveVertexAt(int index) {
  if (index < 0 || index >= VertexCount()) throw std::out_of_range("the contour has no such vertex");
  vertices.erase(vertices.begin() + index);
  cache.reset();
}

void MapContour::TranslateVertex(int index, IntVector2 delta) {
  // A negative index becomes a huge one in the cast, so at() throws for it as well.
  IntVector2& vertex = vertices.at(static_cast<std::size_t>(index));
  vertex = vertex + delta;
  cache.reset();
}

const MapContour::Measures& MapContour::Cache() const {
  // All measures are made together. The reference handed out holds only until the next change to
  // the contour.
  if (!cache) cache = Measures{GetRect(), CheckIsClockwise(), GetPointInPolygon()};
  return *cache;
}

Engine::Rect MapContour::GetRect() const {
  if (vertices.empty()) return {};
  IntVector2 low = vertices.front(), high = low;
  for (const IntVector2 vertex : vertices) {
    low = IntVector2::Min(low, vertex);
    high = IntVector2::Max(high, vertex);
  }
  return {low.ToVector2(), high.ToVector2()};
}

bool MapContour::CheckIsClockwise() const {
  std::int64_t sum = 0;
  // Sums the signed areas under the edges, positive when clockwise with y upwards. For (0,0),
  // (0,2), (2,2), (2,0) only the top edge counts: 2 * 4 = 8, twice the area, so clockwise. With no
  // vertices the wrapped index is never used, and a sum of 0 counts as not clockwise.
  for (std::size_t i = 0, before = vertices.size() - 1; i < vertices.size(); before = i++)
    sum += std::int64_t{vertices[i].x - vertices[before].x} * (vertices[i].y + vertices[before].y);
  return sum > 0;
}

vec2 MapContour::GetPointInPolygon() const {
  constexpr float tolerance = 0.01f;
  const std::size_t count = vertices.size();
  if (count <= 2) return vec2(0);
  // Begins at vertex 1 and comes to vertex 0 last, by the remainder.
  for (std::size_t i = 1; i <= count; ++i) {
    const vec2 corner = vertices[i % count].ToVector2();
    const vec2 back = vertices[i - 1].ToVector2() - corner, on = vertices[(i + 1) % count].ToVector2() - corner;
    if (glm::length(back) < tolerance || glm::length(on) < tolerance) continue;
    // Edges almost in one line, onward or folded back, give no useful direction between them; this
    // skips corners within about 8 degrees of that.
    if (1 - std::abs(glm::dot(glm::normalize(back), glm::normalize(on))) < tolerance) continue;
    // Steps between the two edges. In the square (0,0), (0,2), (2,2), (2,0) the corner (0,2) gives
    // (0,-1) + (1,0), a quarter of which leads to (0.25, 1.75). At a corner that bends inwards the
    // step leads outside, hence the test below.
    const vec2 candidate = corner + (glm::normalize(back) + glm::normalize(on)) * 0.25f;
    if (IsPointInPolygon(candidate)) return candidate;
  }
  return vec2(0);
}

bool MapContour::IsPointInPolygon(vec2 point) const {
  std::vector<vec2> corners;
  std::ranges::transform(vertices, std::back_inserter(corners), &IntVector2::ToVector2);
  return MathUtility::IsPointInPolygon(point, corners);
}

std::string MapContour::ToString() const { return Joined(vertices, ", ", &IntVector2::ToString); }

// --- Polygons ---

std::vector<int> MapPolygon::OuterIndexList() const {
  std::vector<int> outers;
  // A contour of one or two vertices has no area and so is not clockwise; the count keeps it from
  // passing for a floor.
  for (std::size_t i = 0; i < contours.size(); ++i)
    if (contours[i].VertexCount() > 2 && !contours[i].IsClockwise()) outers.push_back(static_cast<int>(i));
  return outers;
}

std::span<const MapContour> MapPolygon::GroupOf(int outer) const {
  std::vector<int> starts = OuterIndexList();
  if (outer < 0 || outer >= std::ssize(starts)) return {};
  // The end of the list closes the last group. With outer, hole, hole, outer the starts are 0, 3
  // and then 4, so group 0 is contours 0 to 2 and group 1 is contour 3. The span points into the
  // list and is void once that changes.
  starts.push_back(ContourCount());
  const auto place = static_cast<std::size_t>(outer);
  return {contours.begin() + starts[place], contours.begin() + starts[place + 1]};
}

// An outer number out of range gives an empty group, and the -1 is raised to 0.
int MapPolygon::GetHoleCount(int outer) const { return std::max(static_cast<int>(GroupOf(outer).size()) - 1, 0); }

std::vector<MapContour> MapPolygon::GetContours(int outer) const {
  const std::span group = GroupOf(outer);
  return {group.begin(), group.end()};
}

std::vector<MapPolygon> MapPolygon::GetSubPolygons() const {
  std::vector<MapPolygon> parts;
  for (int outer = 0, count = static_cast<int>(OuterIndexList().size()); outer < count; ++outer) parts.push_back(GetSubPolygon(outer));
  return parts;
}

void MapPolygon::RemoveContour(int index) {
  if (index < 0 || index >= ContourCount()) throw std::out_of_range("the polygon has no such contour");
  contours.erase(contours.begin() + index);
}

void MapPolygon::RemoveOuterContour(int outer) {
  const std::span group = GroupOf(outer);
  if (group.empty()) return;
  // Turns the span's address back into a place in the list, because erase wants the vector's own
  // iterators.
  const auto first = contours.begin() + (group.data() - contours.data());
  contours.erase(first, first + std::ssize(group));
}

void MapPolygon::RemoveInnerContours() { std::erase_if(contours, std::mem_fn(&MapContour::IsClockwise)); }

void MapPolygon::MoveAllContours(IntVector2 offset) {
  for (MapContour& contour : contours)
    for (int i = 0; i < contour.VertexCount(); ++i) contour.TranslateVertex(i, offset);
}

std::string MapPolygon::ToString() const {
  return Joined(contours, "\n", [](const MapContour& contour) {
    return Engine::Format("({0}, {1})", contour.IsClockwise() ? "True" : "False", contour.ToString());
  });
}

// --- What holds them ---

std::string MapLayer::ToString() const { return Joined(polygons, "-----\n", &MapPolygon::ToString); }

MapLayer& MapArchive::ActiveLayer() { return layers.empty() ? layers.emplace_back() : layers.front(); }
std::string MapArchive::ToString() const { return Joined(layers, "==========\n", &MapLayer::ToString); }

std::string MapMesh::ToString() const {
  return Engine::Format("[MapMesh: polygonIndex={0}, outerContourIndex={1}]", polygonIndex, outerContourIndex);
}

Ref<Engine::Transform> MapModule::PivotTrans() { return RequireChild(Transform(), "pivot"); }
// Asks for the pivot first, so one call may make two objects.
Ref<Engine::Transform> MapModule::MeshRootTrans() { return RequireChild(PivotTrans(), "meshRoot"); }
Ref<Engine::Transform> MapModule::GimmickRootTrans() { return RequireChild(PivotTrans(), "gimmickRoot"); }

}  // namespace Radez::QV::Maps
