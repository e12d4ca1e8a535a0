/*
 * Turns mesh data into packed bytes and back, and loads such files as Mesh assets. Vertices,
 * triangles, sub-meshes and poses are copied as raw memory, so their layout is part of the file
 * format. The same check runs before writing and after reading, so that both sides keep to one set
 * of rules. Mesh::Set relies on it, since it divides the triangles without testing the ranges of
 * sub-meshes itself.
 */
#include "engine/render/MeshFile.h"

#include "engine/data/MessagePack.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/render/Mesh.h"

namespace Engine {
namespace {

// The long lists lie there as they lie in memory.
struct StoredMesh {
  // Bone names and poses are parallel lists: entry i of each belongs to bone i.
  FIELDS(StoredMesh, (Bytes, vertices), (Bytes, triangles), (Bytes, subMeshes), (std::vector<std::string>, boneNames), (Bytes, bindPoses))
};
static_assert(sizeof(MeshVertex) == 40 && sizeof(SubMesh) == 12, "Without gaps, so that the same mesh gives the same bytes.");

template <class T>
Bytes StoreList(const std::vector<T>& list) {
  const auto bytes = std::as_bytes(std::span(list));
  return {bytes.begin(), bytes.end()};
}

template <class T>
std::vector<T> RestoreList(const Bytes& bytes) {
  // 100 bytes cannot be vertices of 40 bytes each, as 20 would be left over.
  if (bytes.size() % sizeof(T) != 0) throw FormatError("", "a list of the mesh is cut");
  std::vector<T> list(bytes.size() / sizeof(T));
  // Copying avoids reading the bytes in place, where they may not be aligned for T. An empty list
  // may have a null pointer, which memcpy must not get.
  if (!list.empty()) std::memcpy(static_cast<void*>(list.data()), bytes.data(), bytes.size());
  return list;
}

// Throws at the first rule broken. Later steps use corners and ranges as indices.
void CheckMesh(const MeshData& mesh) {
  if (mesh.triangles.size() % 3 != 0) throw FormatError("", "the last triangle of the mesh lacks a corner");
  for (const std::uint32_t corner : mesh.triangles)
    if (corner >= mesh.vertices.size()) throw FormatError("", "a triangle names a vertex that the mesh lacks");
  // Added in 64 bits, because in 32 a `first` of 4294967295 and a `count` of 2 would wrap round to
  // 1 and pass.
  for (const SubMesh& part : mesh.subMeshes)
    if (std::uint64_t{part.first} + part.count > mesh.triangles.size() / 3) throw FormatError("", "a sub-mesh reaches beyond the mesh");
  if (mesh.bones.size() > MeshData::MostBones) throw FormatError("", "a mesh has at most 64 bones");
  // A rigid mesh counts as having one bone, so its vertices may name bone 0 and no other.
  const std::size_t bones = std::max<std::size_t>(mesh.bones.size(), 1);
  for (const MeshVertex& vertex : mesh.vertices)
    if (vertex.bone >= bones || vertex.otherBone >= bones) throw FormatError("", "a vertex names a bone that the mesh lacks");
}

Ref<Asset> ReadMeshAsset(Bytes file, AssetSet& set) {
  auto mesh = std::make_unique<Mesh>();
  mesh->Set(ReadMesh(file));
  return set.Add(std::move(mesh));
}
const AssetKind meshKind(typeid(Mesh), ".mesh", ReadMeshAsset);

}  // namespace

Bytes WriteMesh(const MeshData& mesh) {
  // Comes first, so that a mesh which ReadMesh would refuse is never written.
  CheckMesh(mesh);
  StoredMesh stored{.vertices = StoreList(mesh.vertices), .triangles = StoreList(mesh.triangles), .subMeshes = StoreList(mesh.subMeshes)};
  std::vector<mat4> poses;
  for (const MeshBone& bone : mesh.bones) {
    stored.boneNames.push_back(bone.name);
    poses.push_back(bone.bindPose);
  }
  stored.bindPoses = StoreList(poses);
  return Pack(stored);
}

MeshData ReadMesh(std::span<const std::byte> bytes) {
  const auto stored = Unpack<StoredMesh>(bytes);
  MeshData mesh{.vertices = RestoreList<MeshVertex>(stored.vertices),
                .triangles = RestoreList<std::uint32_t>(stored.triangles),
                .subMeshes = RestoreList<SubMesh>(stored.subMeshes)};
  const auto poses = RestoreList<mat4>(stored.bindPoses);
  // The loop below takes names by the index of the poses, so the two counts must agree before it
  // runs.
  if (poses.size() != stored.boneNames.size()) throw FormatError("", "not every bone of the mesh has its pose");
  for (std::size_t i = 0; i < poses.size(); ++i) mesh.bones.push_back({stored.boneNames[i], poses[i]});
  CheckMesh(mesh);
  return mesh;
}

}  // namespace Engine
