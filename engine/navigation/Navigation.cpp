/*
 * Owns the meshes in force, one for each agent type, along with the blockers and links they share.
 * Bake gathers triangles from colliders and Load takes them from a file with finished tiles; both
 * end up in `byType`, whose order is that of AgentTypes. Block and Unblock change the shared map
 * and queue the tiles concerned on each mesh, and a hook at the end of the frame lays one waiting
 * tile per mesh. Links take another path: Join and Part only note them, and MeshFor passes them
 * on.
 */
#include "engine/navigation/Navigation.h"

#include "engine/core/FrameLoop.h"
#include "engine/core/Single.h"
#include "engine/data/MessagePack.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/navigation/NavMesh.h"
#include "engine/navigation/TileCheck.h"
#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"

namespace Engine {
namespace {

// The meshes refer to `blockers` where it lies, so it is changed in place. Whoever plans shares
// ownership of a mesh and can hold on to it after Clear or a new bake.
struct BakedMeshes {
  Blockers blockers;
  Links links;
  std::vector<std::shared_ptr<NavMesh>> byType;
};

// Where blockers came and went, ahead of the next frame's questions.
const FrameLoop::Hook layHook(Phase::FrameEnd, [] {
  for (const auto& mesh : Single<BakedMeshes>().byType) mesh->LayNext();
});

// The ground goes along with the tiles, which are made anew from it where a blocker comes.
struct GroundFile {
  // The tiles of one mesh, row by row, as NavMesh::SaveTiles gives them.
  struct Tiles {
    FIELDS(Tiles, (std::vector<Bytes>, tiles))
  };
  FIELDS(GroundFile, (std::vector<float>, triangles),  // three corners, then 1 where it is walkable
         (std::vector<Tiles>, byType))
  static constexpr std::size_t numbersOfTriangle = 10;
};

// Only stores the bytes; Navigation::Load unpacks them.
const AssetKind bakedGroundKind(typeid(BakedGround), ".walkable", [](Bytes content, AssetSet& set) -> Ref<Asset> {
  const Ref<BakedGround> ground = set.Add(std::make_unique<BakedGround>());
  ground->File = std::move(content);
  return ground;
});

void Add(std::vector<Ground>& grounds, const MeshCollider& collider, bool isWalkable) {
  const Ref<Mesh> mesh = collider.Mesh();
  if (!mesh) return;
  const mat4& place = collider.Transform()->LocalToWorld();
  // Mirroring reverses the order of the corners, and a floor would then face down and not be
  // walkable. Swapping two corners turns it back.
  const bool isMirrored = glm::determinant(place) < 0;
  for (int i = 0; i < mesh->TriangleCount(); ++i) {
    std::array<vec3, 3> corners = mesh->Triangle(i);
    for (vec3& corner : corners) corner = vec3(place * vec4(corner, 1));
    if (isMirrored) std::swap(corners[1], corners[2]);
    grounds.push_back({corners, isWalkable});
  }
}

// The box with the axes as its half sides.
void Add(std::vector<Ground>& grounds, vec3 centre, const glm::mat3& axes, bool isWalkable) {
  for (int axis = 0; axis < 3; ++axis)
    for (const float side : {-1.0f, 1.0f}) {
      // `side` flips `u` together with `out`, so that for right-handed axes u × v points outwards
      // on both faces of a pair. Two triangles on each of six faces make 12.
      const vec3 out = axes[axis] * side, u = axes[(axis + 1) % 3] * side, v = axes[(axis + 2) % 3], middle = centre + out;
      grounds.push_back({{middle - u - v, middle + u - v, middle + u + v}, isWalkable});
      grounds.push_back({{middle - u - v, middle + u + v, middle - u + v}, isWalkable});
    }
}

}  // namespace

const std::vector<Navigation::AgentType>& Navigation::AgentTypes() {
  static const std::vector<AgentType> types{{0, 0.5f}, {1, 1}, {2, 2}};
  return types;
}

void Navigation::Bake(std::uint32_t walkableLayers, std::uint32_t blockingLayers) {
  std::vector<Ground> grounds;
  for (const Ref<Collider>& collider : FindObjects<Collider>()) {
    const std::uint32_t layer = 1u << collider->Host()->Layer();
    if (!((walkableLayers | blockingLayers) & layer) || collider->IsTrigger() || !collider->CanBeMet()) continue;
    // A layer in both masks counts as walkable.
    const bool isWalkable = walkableLayers & layer;
    if (const auto mesh = collider.As<MeshCollider>()) {
      Add(grounds, *mesh, isWalkable);
    } else if (const auto box = collider.As<BoxCollider>()) {
      const mat4& place = box->Transform()->LocalToWorld();
      const vec3 half = box->Size() * 0.5f;
      // The matrix columns carry turn and scale, so these are the half sides in the world.
      const glm::mat3 axes(vec3(place[0]) * half.x, vec3(place[1]) * half.y, vec3(place[2]) * half.z);
      Add(grounds, box->Transform()->PointToWorld(box->Centre()), axes, isWalkable);
    } else {
      const Bounds around = collider->Bounds();
      Add(grounds, around.centre, glm::mat3(around.extents.x, 0, 0, 0, around.extents.y, 0, 0, 0, around.extents.z), isWalkable);
    }
  }
  auto& baked = Single<BakedMeshes>();
  baked.byType.clear();
  for (const AgentType& type : AgentTypes()) baked.byType.push_back(std::make_shared<NavMesh>(grounds, type.Radius, baked.blockers));
  // Lays the tiles right here, so that the first agent to ask does not have to wait.
  for (const auto& mesh : baked.byType) mesh->Query();
}

// Each type's tiles are laid without blockers; LoadTiles later queues those that the current ones
// touch.
Bytes Navigation::BakeFile(const std::vector<Ground>& grounds) {
  GroundFile file;
  for (const Ground& ground : grounds) {
    for (const vec3& corner : ground.corners) file.triangles.insert(file.triangles.end(), {corner.x, corner.y, corner.z});
    file.triangles.push_back(ground.isWalkable);
  }
  // Named, not a temporary, because the mesh keeps a reference to it while it lays its tiles.
  const Blockers none;
  for (const AgentType& type : AgentTypes()) file.byType.push_back({NavMesh(grounds, type.Radius, none).SaveTiles()});
  return Pack(file);
}

void Navigation::Load(std::span<const std::byte> bytes) {
  const auto file = Unpack<GroundFile>(bytes);
  if (file.byType.size() != AgentTypes().size()) throw std::invalid_argument("the ground was baked for other agents");
  if (!ArePlaces(file.triangles)) throw std::invalid_argument("the ground lies nowhere");
  std::vector<Ground> grounds;
  // Fewer than ten numbers left at the end are ignored: 25 make two triangles.
  for (std::size_t i = 0; i + GroundFile::numbersOfTriangle <= file.triangles.size(); i += GroundFile::numbersOfTriangle) {
    const float* at = &file.triangles[i];
    grounds.push_back({{vec3(at[0], at[1], at[2]), vec3(at[3], at[4], at[5]), vec3(at[6], at[7], at[8])}, at[9] != 0});
  }
  auto& baked = Single<BakedMeshes>();
  // Filled aside and moved in at the end, so that a throw from LoadTiles leaves the meshes in
  // force as they were.
  std::vector<std::shared_ptr<NavMesh>> meshes;
  for (std::size_t i = 0; i < file.byType.size(); ++i) {
    meshes.push_back(std::make_shared<NavMesh>(grounds, AgentTypes()[i].Radius, baked.blockers));
    meshes.back()->LoadTiles(file.byType[i].tiles);
  }
  baked.byType = std::move(meshes);
}

void Navigation::Clear() { Single<BakedMeshes>().byType.clear(); }

// Changes to links reach a mesh only here, so agents have to ask again to notice them; when
// nothing has changed, SetLinks returns at once. Null for an unknown type.
std::shared_ptr<NavMesh> Navigation::MeshFor(std::int32_t agentType) {
  const auto& baked = Single<BakedMeshes>();
  for (std::size_t i = 0; i < baked.byType.size(); ++i) {
    if (AgentTypes()[i].Id != agentType) continue;
    baked.byType[i]->SetLinks(baked.links);
    return baked.byType[i];
  }
  return nullptr;
}

void Navigation::Join(std::int32_t id, const Link& link) { Single<BakedMeshes>().links[id] = link; }
void Navigation::Part(std::int32_t id) { Single<BakedMeshes>().links.erase(id); }

// Unblock comes first, so that the tiles at the former place of the same id are laid anew as well.
void Navigation::Block(std::int32_t id, const Blocker& blocker) {
  Unblock(id);
  auto& baked = Single<BakedMeshes>();
  baked.blockers[id] = blocker;
  for (const auto& mesh : baked.byType) mesh->Touch(blocker);
}

void Navigation::Unblock(std::int32_t id) {
  auto& baked = Single<BakedMeshes>();
  // The extracted node keeps the blocker readable after it has left the map, to tell which tiles
  // it covered.
  const auto found = baked.blockers.extract(id);
  if (!found) return;
  for (const auto& mesh : baked.byType) mesh->Touch(found.mapped());
}

}  // namespace Engine
