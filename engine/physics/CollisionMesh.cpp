/*
 * Turns a mesh into what collision tests need: a flat list of triangles, a Bullet tree over their
 * boxes, and a convex hull made on first request. Of shares one such object among all that ask for
 * the same revision of a mesh. FindAlong gives the numbers of candidate triangles, which Triangle
 * then looks up for the exact test. All of it stays in the mesh's own space; callers bring the
 * transform.
 */
#include "engine/physics/CollisionMesh.h"

#include <BulletCollision/CollisionShapes/btOptimizedBvh.h>
#include <BulletCollision/CollisionShapes/btTriangleIndexVertexArray.h>
#include <LinearMath/btConvexHullComputer.h>

#include "engine/core/Single.h"
#include "engine/render/Mesh.h"

#include "engine/physics/BulletVectors.h"

namespace Engine {
namespace {

// The weak pointer lets the shapes that use a collision mesh decide how long it lives.
struct Made {
  int revision = 0;
  std::weak_ptr<const CollisionMesh> mesh;
};
struct MadeMeshes {
  std::unordered_map<std::int32_t, Made> byMesh;
};

// Needs at least one triangle, since it takes the address of the first corner. The corners lie one
// after another, so Bullet reads them as a single run of points.
CollisionMesh::Hull HullAround(const std::vector<std::array<vec3, 3>>& triangles) {
  btConvexHullComputer computer;
  computer.compute(&triangles.front().front().x, sizeof(vec3), static_cast<int>(3 * triangles.size()), 0, 0);
  CollisionMesh::Hull hull;
  for (int i = 0; i < computer.vertices.size(); ++i) hull.points.push_back(FromBullet(computer.vertices[i]));
  const auto corner = [&](int index) { return hull.points[static_cast<std::size_t>(index)]; };
  for (int i = 0; i < computer.faces.size(); ++i) {
    // Walks two edges along the rim of the face to get three corners. A face may have more, but
    // three are enough to fix its plane.
    const btConvexHullComputer::Edge* edge = &computer.edges[computer.faces[i]];
    const vec3 a = corner(edge->getSourceVertex()), b = corner(edge->getTargetVertex());
    hull.faces.push_back({a, b, corner(edge->getNextEdgeOfFace()->getTargetVertex())});
  }
  return hull;
}

}  // namespace

struct CollisionMesh::Tree {
  btOptimizedBvh bvh;
};

std::shared_ptr<const CollisionMesh> CollisionMesh::Of(const Mesh& mesh) {
  auto& made = Single<MadeMeshes>().byMesh;
  // A changed mesh has another revision and misses here, even while shapes still hold the older
  // collision mesh.
  if (const auto known = made.find(mesh.InstanceId()); known != made.end() && known->second.revision == mesh.Revision())
    if (auto found = known->second.mesh.lock()) return found;
  // Entries whose users are gone are dropped whenever something new is made, so the table does not
  // grow with every mesh ever used.
  std::erase_if(made, [](const auto& each) { return each.second.mesh.expired(); });
  // Made before the table is written: if the constructor throws, no entry for this mesh is stored.
  auto fresh = std::make_shared<const CollisionMesh>(mesh);
  made[mesh.InstanceId()] = {mesh.Revision(), fresh};
  return fresh;
}

CollisionMesh::CollisionMesh(const Mesh& mesh) {
  for (int i = 0; i < mesh.TriangleCount(); ++i) triangles.push_back(mesh.Triangle(i));
  // Without triangles there is no tree, and FindAlong finds nothing.
  if (triangles.empty()) return;
  min = max = triangles.front().front();
  for (const auto& triangle : triangles)
    for (const vec3& corner : triangle) {
      min = glm::min(min, corner);
      max = glm::max(max, corner);
    }
  std::vector<int> corners(3 * triangles.size());
  // No corners are shared, so the index list just counts up: triangle 1 has the corners 3, 4 and
  // 5. The numbers that the tree reports thus fit the list of triangles.
  for (std::size_t i = 0; i < corners.size(); ++i) corners[i] = static_cast<int>(i);
  btTriangleIndexVertexArray source(static_cast<int>(triangles.size()), corners.data(), 3 * sizeof(int), static_cast<int>(corners.size()),
                                    &triangles.front().front().x, sizeof(vec3));
  tree = std::make_unique<Tree>();
  // The tree copies the boxes in compressed form, measured within min and max, and does not need
  // the local index list afterwards.
  tree->bvh.build(&source, true, ToBullet(min), ToBullet(max));
}

CollisionMesh::~CollisionMesh() = default;

// Takes the box and its motion in the mesh's space. Results are appended, so the caller clears the
// list if it wants only these.
void CollisionMesh::FindAlong(vec3 boxMin, vec3 boxMax, vec3 motion, std::vector<int>& found) const {
  if (!tree) return;
  struct Collector : btNodeOverlapCallback {
    explicit Collector(std::vector<int>& found) : found(found) {}
    void processNode(int /*part*/, int triangle) override { found.push_back(triangle); }
    std::vector<int>& found;
  } collector(found);
  // A box cast needs a direction; a box at rest is tested for overlap instead.
  if (motion == vec3(0)) return tree->bvh.reportAabbOverlappingNodex(&collector, ToBullet(boxMin), ToBullet(boxMax));
  const vec3 centre = (boxMin + boxMax) * 0.5f;
  tree->bvh.reportBoxCastOverlappingNodex(&collector, ToBullet(centre), ToBullet(centre + motion), ToBullet(boxMin - centre),
                                          ToBullet(boxMax - centre));
}

// Computed once and then kept, so meshes that are never used as convex do not pay for it. A mesh
// without triangles gets an empty hull, and the reference stands as long as this object.
const CollisionMesh::Hull& CollisionMesh::ConvexHull() const {
  if (!hull) {
    hull = std::make_unique<Hull>();
    if (!triangles.empty()) *hull = HullAround(triangles);
  }
  return *hull;
}

}  // namespace Engine
