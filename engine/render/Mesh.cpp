/*
 * Keeps a mesh as pieces, one for each sub-mesh, and hands them to the drawing resources when they
 * are first shown. Set divides the data into pieces; the later setters join them into one, change
 * that copy and store it through Become. Both ways raise the revision, by which Show knows that
 * its uploaded meshes are stale. Stored shapes are replaced and not altered, since others may
 * share them.
 */
#include "engine/render/Mesh.h"

#include "engine/core/Single.h"
#include "engine/render/Shapes.h"

namespace Engine {
namespace {

// Gives each sub-mesh its own vertices.
class Divider {
public:
  // Keeps a reference, so the data must outlive the divider and stay unchanged meanwhile.
  explicit Divider(const MeshData& data) : data(data), places(data.vertices.size(), unused) {}

  // Numbers vertices in the order of first use: the corners 7, 9, 4, 4, 9, 2 become 0, 1, 2, 2, 1,
  // 3 with the vertices 7, 9, 4, 2. The part must lie within the triangles, as subspan does not
  // check it.
  MeshShape Take(const SubMesh& part) {
    MeshShape shape;
    shape.triangles.reserve(std::size_t{part.count} * 3);
    used.clear();
    for (const std::uint32_t corner : std::span(data.triangles).subspan(std::size_t{part.first} * 3, std::size_t{part.count} * 3)) {
      std::uint32_t& place = places.at(corner);
      if (place == unused) {
        place = used.size();
        used.push_back(corner);
      }
      shape.triangles.push_back(place);
    }
    shape.vertices.reserve(used.size());
    for (const std::uint32_t corner : used) {
      shape.vertices.push_back(data.vertices[corner]);
      // Only the places used are reset, so a further part costs by its own size and not by that of
      // the whole mesh.
      places[corner] = unused;
    }
    return shape;
  }

private:
  static constexpr std::uint32_t unused = ~0u;

  const MeshData& data;
  std::vector<std::uint32_t> places;  // of the vertices in the shape that is being made
  std::vector<std::uint32_t> used;
};

}  // namespace

REGISTER(Mesh)

Mesh::~Mesh() { Hide(); }

int Mesh::TriangleCount() const {
  std::size_t count = 0;
  for (const Piece& piece : pieces) count += piece.shape->triangles.size() / 3;
  return static_cast<int>(count);
}

// Counts through the pieces in order: with pieces of 10 and 5 triangles, index 12 is number 2 of
// the second, at corners 6 to 8. A negative index turns into a huge number and ends in the throw.
std::array<vec3, 3> Mesh::Triangle(int index) const {
  auto rest = static_cast<std::size_t>(index);
  for (const Piece& piece : pieces) {
    const MeshShape& shape = *piece.shape;
    const auto corner = [&](std::size_t number) { return shape.vertices.at(shape.triangles[rest * 3 + number]).position; };
    if (rest < shape.triangles.size() / 3) return {corner(0), corner(1), corner(2)};
    rest -= shape.triangles.size() / 3;
  }
  throw std::out_of_range("the mesh has no such triangle");
}

void Mesh::Hide() {
  for (const Shown& part : std::exchange(shown, {})) Single<DrawResources>().RemoveMesh(part.id);
}

std::span<const Mesh::Shown> Mesh::Show() {
  // The shown revision starts at -1, so the first call always uploads. The span returned holds
  // until a later call finds a new revision.
  if (std::exchange(shownRevision, revision) == revision) return shown;
  Hide();
  for (const auto& [shape, material] : pieces) {
    if (!shape->triangles.empty() && std::ranges::max(shape->triangles) >= shape->vertices.size())
      throw std::out_of_range("a triangle names a vertex that the mesh lacks");
    shown.push_back({Single<DrawResources>().AddMesh(shape), material});
  }
  return shown;
}

// Sub-meshes must lie within the triangles. Bounds cover all the vertices given, even those that
// no triangle uses and the pieces therefore lack.
void Mesh::Set(MeshData data) {
  if (data.subMeshes.empty()) data.subMeshes.push_back({.count = static_cast<std::uint32_t>(data.triangles.size() / 3)});
  pieces.clear();
  Divider divider(data);
  for (const SubMesh& part : data.subMeshes) pieces.push_back({std::make_shared<const MeshShape>(divider.Take(part)), part.material});
  bones = std::move(data.bones);
  bounds = BoundsOf(data.vertices);
  ++revision;
}

MeshShape Mesh::Joined() const {
  MeshShape whole;
  for (const Piece& piece : pieces) {
    // Corners go first, while the size still counts only the earlier pieces: after a piece of 4
    // vertices, corner 0 of the next becomes 4.
    for (const std::uint32_t corner : piece.shape->triangles) whole.triangles.push_back(corner + whole.vertices.size());
    whole.vertices.insert(whole.vertices.end(), piece.shape->vertices.begin(), piece.shape->vertices.end());
  }
  return whole;
}

// Leaves one piece with material 0. Bounds and bones stay as they were, so call RecalculateBounds
// after moving vertices.
void Mesh::Become(MeshShape shape) {
  pieces = {{std::make_shared<const MeshShape>(std::move(shape))}};
  ++revision;
}

// Vertices that remain keep their other values; added ones get a normal that points up. With fewer
// positions, old triangles may name missing vertices until SetTriangles follows, which Show would
// answer with a throw.
void Mesh::SetVertices(const std::vector<vec3>& positions) {
  MeshShape shape = Joined();
  shape.vertices.resize(positions.size(), {.normal = Axis::Up});
  for (std::size_t i = 0; i < positions.size(); ++i) shape.vertices[i].position = positions[i];
  Become(std::move(shape));
}

void Mesh::SetTriangles(const std::vector<std::int32_t>& corners) {
  MeshShape shape = Joined();
  // Corners left over are dropped: of 8, the first 6 stay. A negative corner becomes a huge
  // unsigned one, which Show rejects.
  shape.triangles.assign(corners.begin(), corners.end() - corners.size() % 3);
  Become(std::move(shape));
}

void Mesh::RecalculateBounds() { bounds = BoundsOf(Joined().vertices); }

void Mesh::RecalculateNormals() {
  MeshShape shape = Joined();
  Shapes::FindNormals(shape.vertices, shape.triangles);
  Become(std::move(shape));
}

}  // namespace Engine
