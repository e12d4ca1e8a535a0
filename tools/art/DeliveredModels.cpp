#include "tools/art/DeliveredModels.h"

#include <tiny_gltf.h>

#include <glm/gtc/type_ptr.hpp>
#include <numeric>

#include "engine/data/Errors.h"

namespace Radez::QV::Tools {
namespace {

// The files' x points to the other side.
const glm::mat4 otherHand = glm::scale(glm::mat4(1), {-1, 1, 1});

class ModelReader {
public:
  ModelReader(std::span<const std::byte> glb, const std::string& file) : file(file) {
    tinygltf::TinyGLTF loader;
    const auto skipImage = [](tinygltf::Image*, int, std::string*, std::string*, int, int, const unsigned char*, int, void*) {
      return true;
    };
    loader.SetImageLoader(skipImage, nullptr);
    std::string error, warning;
    if (!loader.LoadBinaryFromMemory(&model, &error, &warning, reinterpret_cast<const unsigned char*>(glb.data()), glb.size()))
      Refuse("expected a whole glTF binary: " + error);
  }

  Engine::MeshData Read() {
    for (const int node : At(model.scenes, std::max(model.defaultScene, 0)).nodes) ReadNode(node, glm::mat4(1), 0);
    if (mesh.triangles.empty()) Refuse("expected triangles");
    return std::move(mesh);
  }

  std::vector<Engine::BoneMotion> ReadMotions() const {
    std::vector<Engine::BoneMotion> motions;
    for (const tinygltf::Animation& animation : model.animations) {
      Engine::BoneMotion& motion = motions.emplace_back(Engine::BoneMotion{.name = animation.name, .length = 0});
      for (const tinygltf::AnimationChannel& channel : animation.channels) {
        if (channel.target_path == "weights") continue;
        motion.tracks.push_back(ReadTrack(channel, At(animation.samplers, channel.sampler)));
        motion.length = std::max(motion.length, motion.tracks.back().times.back());
      }
      if (!(motion.length > 0)) Refuse("expected the animation " + animation.name + " to take time");
    }
    return motions;
  }

private:
  [[noreturn]] void Refuse(const std::string& sentence) const { throw Engine::FormatError(file, sentence); }
  template <class T>
  const T& At(const std::vector<T>& list, std::int64_t index) const {
    if (index < 0 || index >= std::ssize(list)) Refuse("it names something that it does not hold");
    return list[index];
  }

  static glm::mat4 PlaceOf(const tinygltf::Node& node) {
    if (node.matrix.size() == 16) return glm::make_mat4(node.matrix.data());
    glm::dmat4 place(1);
    if (node.translation.size() == 3) place = glm::translate(place, glm::make_vec3(node.translation.data()));
    if (const auto& turn = node.rotation; turn.size() == 4) place *= glm::mat4_cast(glm::dquat(turn[3], turn[0], turn[1], turn[2]));
    if (node.scale.size() == 3) place = glm::scale(place, glm::make_vec3(node.scale.data()));
    return place;
  }

  void ReadNode(int index, const glm::mat4& above, std::size_t depth) {
    if (depth > model.nodes.size()) Refuse("a node lies below itself");
    const tinygltf::Node& node = At(model.nodes, index);
    const glm::mat4 place = above * PlaceOf(node);
    if (node.mesh >= 0) {
      const std::vector<std::uint8_t> bones = node.skin >= 0 ? ReadSkin(At(model.skins, node.skin)) : std::vector<std::uint8_t>();
      for (const tinygltf::Primitive& part : At(model.meshes, node.mesh).primitives)
        if (part.mode == TINYGLTF_MODE_TRIANGLES) ReadPart(part, node.skin >= 0 ? otherHand : otherHand * place, bones);
    }
    for (const int child : node.children) ReadNode(child, place, depth + 1);
  }

  // The place of each of its joints among the mesh's bones.
  std::vector<std::uint8_t> ReadSkin(const tinygltf::Skin& skin) {
    const std::vector<glm::vec4> columns = Values(skin.inverseBindMatrices);
    std::vector<std::uint8_t> places;
    for (std::size_t joint = 0; joint < skin.joints.size(); ++joint) {
      const std::string& name = At(model.nodes, skin.joints[joint]).name;
      places.push_back(std::ranges::find(mesh.bones, name, &Engine::MeshBone::name) - mesh.bones.begin());
      if (places.back() < mesh.bones.size()) continue;
      if (mesh.bones.size() == Engine::MeshData::MostBones) Refuse("expected at most 64 bones");
      glm::mat4 pose(1);
      for (int column = 0; column < 4 && !columns.empty(); ++column) pose[column] = At(columns, joint * 4 + column);
      mesh.bones.push_back({name, otherHand * pose * otherHand});
    }
    return places;
  }

  void ReadPart(const tinygltf::Primitive& part, const glm::mat4& place, const std::vector<std::uint8_t>& bones) {
    const auto values = [&](const char* name) { return Values(part.attributes.contains(name) ? part.attributes.at(name) : -1); };
    const auto positions = values("POSITION"), normals = values("NORMAL"), uvs = values("TEXCOORD_0"), colours = values("COLOR_0");
    const auto joints = values("JOINTS_0"), weights = values("WEIGHTS_0");
    glm::vec4 paint(1);
    if (part.material >= 0) paint = glm::make_vec4(At(model.materials, part.material).pbrMetallicRoughness.baseColorFactor.data());
    const glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));

    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (std::size_t i = 0; i < positions.size(); ++i) {
      // Their colours count light, ours what the screen shows.
      const glm::vec4 colour = glm::pow(paint * (colours.empty() ? glm::vec4(1) : At(colours, i)), glm::vec4(glm::vec3(1 / 2.2f), 1));
      Engine::MeshVertex& vertex = mesh.vertices.emplace_back();
      vertex.position = place * positions[i];
      vertex.normal = normals.empty() ? Engine::Axis::Up : Engine::Normalized(turn * glm::vec3(At(normals, i)));
      if (!uvs.empty()) vertex.uv = {At(uvs, i).x, 1 - At(uvs, i).y};
      vertex.colour = Engine::Pack(Engine::Colour(colour.r, colour.g, colour.b, colour.a));
      if (!bones.empty()) Bind(vertex, At(joints, i), At(weights, i), bones);
    }

    std::vector<std::uint32_t> corners(part.indices < 0 ? positions.size() : 0);
    std::iota(corners.begin(), corners.end(), 0u);
    for (const glm::vec4& index : Values(part.indices)) corners.push_back(static_cast<std::uint32_t>(index.x));
    if (corners.size() % 3 != 0 || std::ranges::any_of(corners, [&](std::uint32_t corner) { return corner >= positions.size(); }))
      Refuse("expected whole triangles of its own vertices");
    if (glm::determinant(place) < 0) std::ranges::reverse(corners);
    for (const std::uint32_t corner : corners) mesh.triangles.push_back(first + corner);
  }

  void Bind(Engine::MeshVertex& vertex, glm::vec4 joints, glm::vec4 weights, const std::vector<std::uint8_t>& bones) const {
    std::array byWeight{0, 1, 2, 3};
    std::ranges::stable_sort(byWeight, {}, [&](int each) { return -weights[each]; });
    const float own = weights[byWeight[0]], other = weights[byWeight[1]];
    vertex.bone = At(bones, std::lround(joints[byWeight[0]]));
    vertex.otherBone = At(bones, std::lround(joints[byWeight[1]]));
    vertex.otherShare = other > 0 ? static_cast<std::uint8_t>(std::lround(255 * other / (own + other))) : 0;
  }

  // Of all the nodes above it together.
  glm::mat4 PlaceAbove(int index, std::size_t depth = 0) const {
    if (depth > model.nodes.size()) Refuse("a node lies below itself");
    const auto parent =
        std::ranges::find_if(model.nodes, [&](const tinygltf::Node& node) { return std::ranges::count(node.children, index) > 0; });
    return parent == model.nodes.end() ? glm::mat4(1) : PlaceAbove(parent - model.nodes.begin(), depth + 1) * PlaceOf(*parent);
  }

  Engine::BoneTrack ReadTrack(const tinygltf::AnimationChannel& channel, const tinygltf::AnimationSampler& sampler) const {
    using enum Engine::BoneValue;
    const tinygltf::Node& node = At(model.nodes, channel.target_node);
    const glm::mat4 above = PlaceAbove(channel.target_node), rest = PlaceOf(node);
    const auto turnOf = [](const glm::mat3& place) {
      return glm::quat_cast(glm::mat3(glm::normalize(place[0]), glm::normalize(place[1]), glm::normalize(place[2])));
    };
    Engine::BoneTrack track{node.name, channel.target_path == "rotation" ? Turn : channel.target_path == "scale" ? Scale : Offset};
    const std::vector<glm::vec4> keys = Values(sampler.output);
    const bool hasSlopes = sampler.interpolation == "CUBICSPLINE";  // one before each key, and one behind it
    for (const glm::vec4& time : Values(sampler.input)) {
      glm::vec4 key = At(keys, hasSlopes ? std::ssize(track.keys) * 3 + 1 : std::ssize(track.keys));
      if (track.value == Offset) key = otherHand * above * (key - rest[3]);
      if (track.value == Turn) {
        const glm::quat turn = turnOf(above) * glm::quat(key.w, glm::vec3(key)) * glm::inverse(turnOf(above * rest));
        key = {turn.x, -turn.y, -turn.z, turn.w};
      }
      track.times.push_back(time.x);
      track.keys.push_back(key);
    }
    if (track.times.empty() || !std::ranges::is_sorted(track.times)) Refuse("expected the keys of " + node.name + " in order of time");
    return track;
  }

  // What an accessor holds, filled up to four numbers with (0, 0, 0, 1); a matrix is its four columns. None for -1.
  std::vector<glm::vec4> Values(int index) const {
    if (index < 0) return {};
    const tinygltf::Accessor& accessor = At(model.accessors, index);
    const tinygltf::BufferView& view = At(model.bufferViews, accessor.bufferView);
    const std::vector<unsigned char>& data = At(model.buffers, view.buffer).data;
    const int numbers = tinygltf::GetNumComponentsInType(accessor.type), size = tinygltf::GetComponentSizeInBytes(accessor.componentType);
    const int stride = accessor.ByteStride(view);
    if (stride <= 0) Refuse("expected numbers of a known kind");
    std::vector<glm::vec4> values;
    for (std::size_t row = 0; row < accessor.count; ++row)
      for (int column = 0; column < numbers; ++column) {
        const std::size_t at = view.byteOffset + accessor.byteOffset + row * stride + column * size;
        if (at > data.size() || data.size() - at < static_cast<std::size_t>(size)) Refuse("its numbers are cut");
        if (column % 4 == 0) values.emplace_back(0, 0, 0, 1);
        values.back()[column % 4] = NumberOf(&data[at], size, accessor);
      }
    return values;
  }

  static float NumberOf(const unsigned char* bytes, int size, const tinygltf::Accessor& accessor) {
    std::uint32_t bits = 0;
    std::memcpy(&bits, bytes, std::min(size, 4));
    if (accessor.componentType == TINYGLTF_COMPONENT_TYPE_FLOAT) return std::bit_cast<float>(bits);
    return static_cast<float>(bits) / (!accessor.normalized ? 1 : size == 1 ? 255 : 65535);
  }

  const std::string& file;
  tinygltf::Model model;
  Engine::MeshData mesh;
};

}  // namespace

Engine::MeshData ReadDeliveredModel(std::span<const std::byte> glb, const std::string& file) { return ModelReader(glb, file).Read(); }

std::vector<Engine::BoneMotion> ReadDeliveredMotions(std::span<const std::byte> glb, const std::string& file) {
  return ModelReader(glb, file).ReadMotions();
}

}  // namespace Radez::QV::Tools
