/*
 * Turns the bytes of a .glb file into one painted mesh or into bone motions. Both entry points
 * build a short-lived Glb, which loads the file and notes the nodes' parents, and then ask it for
 * one result. World places come from climbing those parents, and numbers from accessors whose
 * reach is checked first. The file's x is flipped on the way out, and reading the mesh also moves
 * the rig's bones.
 */
#include "tools/art/figures/Delivery.h"

#include <tiny_gltf.h>

#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/type_ptr.hpp>

#include "tools/art/MeshBuilder.h"
#include "tools/art/figures/Sculptor.h"

namespace Radez::QV::Tools::Figures {
namespace {

using Engine::BoneValue;
using Engine::mat4;
using Engine::quat;
using Engine::vec4;

// The file's x runs to the figure's left.
constexpr vec3 intoOurSpace(-1, 1, 1);

class Glb {
public:
  Glb(const Bytes& bytes, const std::string& file) : file(file) {
    tinygltf::TinyGLTF reader;
    reader.SetFsCallbacks({});  // all of it lies in the one file
    std::string error, warning;
    if (!reader.LoadBinaryFromMemory(&model, &error, &warning, reinterpret_cast<const unsigned char*>(bytes.data()),
                                     static_cast<unsigned>(bytes.size())))
      Refuse("expected a whole .glb file: " + error);
    // The file lists children, but PlaceOf and BoneOf climb, so the links are turned round here. A
    // parent of -1 marks a root.
    parents.assign(model.nodes.size(), -1);
    for (int node = 0; node < static_cast<int>(model.nodes.size()); ++node)
      for (const int child : model.nodes[node].children) At(parents, child) = node;
  }

  // Moves the rig's bones first, because the bind poses at the end are taken from where they then
  // stand. Parts come in the file's axes and are flipped together by one Scale, as the bones were
  // one by one.
  Engine::MeshData Mesh(Rig& rig) const {
    for (int node = 0; node < static_cast<int>(model.nodes.size()); ++node)
      if (const int bone = rig.Find(model.nodes[node].name); bone >= 0) rig.bones[bone].at = vec3(PlaceOf(node)[3]) * intoOurSpace;
    MeshBuilder whole;
    for (int node = 0; node < static_cast<int>(model.nodes.size()); ++node)
      if (model.nodes[node].mesh >= 0)
        for (const tinygltf::Primitive& part : At(model.meshes, model.nodes[node].mesh).primitives) whole.Add(Part(node, part, rig));
    if (whole.TriangleCount() == 0) Refuse("expected a mesh");
    return whole.Scale(intoOurSpace).Build(rig.bones.size() > 1 ? BindPosesOf(rig) : std::vector<Engine::MeshBone>());
  }

  // Leaves out channels for joints that the rig lacks, and those for morph weights.
  std::vector<Engine::BoneMotion> Motions(const Rig& rig) const {
    std::vector<Engine::BoneMotion> motions;
    for (const tinygltf::Animation& animation : model.animations) {
      Engine::BoneMotion motion{.name = animation.name, .length = 0};
      for (const tinygltf::AnimationChannel& channel : animation.channels) {
        if (rig.Find(At(model.nodes, channel.target_node).name) < 0 || channel.target_path == "weights") continue;
        motion.tracks.push_back(Track(channel, At(animation.samplers, channel.sampler)));
        // back() is the latest key: Numbers refuses an empty list, and Track has checked the
        // order.
        motion.length = std::max(motion.length, motion.tracks.back().times.back());
      }
      if (!(motion.length > 0)) Refuse("the animation " + animation.name + " moves no bone of the rig " + rig.name);
      motions.push_back(std::move(motion));
    }
    return motions;
  }

private:
  [[noreturn]] void Refuse(const std::string& sentence) const { throw Engine::FormatError(file, sentence); }

  // The index is signed, so the -1 that tinygltf uses for nothing is refused and does not wrap
  // round to a huge one.
  template <class List>
  auto At(List& list, std::int64_t index) const -> decltype(list[0]) {
    if (index < 0 || static_cast<std::size_t>(index) >= list.size()) Refuse("it names something that it does not hold");
    return list[static_cast<std::size_t>(index)];
  }

  // The numbers of an accessor, one element after the other.
  std::vector<float> Numbers(int index, int& width) const {
    const tinygltf::Accessor& accessor = At(model.accessors, index);
    const tinygltf::BufferView& view = At(model.bufferViews, accessor.bufferView);
    const std::vector<unsigned char>& bytes = At(model.buffers, view.buffer).data;
    width = tinygltf::GetNumComponentsInType(static_cast<std::uint32_t>(accessor.type));
    const int size = tinygltf::GetComponentSizeInBytes(static_cast<std::uint32_t>(accessor.componentType)),
              stride = accessor.ByteStride(view);
    // Count and offsets are held to the buffer's size first, so that a huge one cannot wrap round
    // in the sum below and pass.
    const bool isSane =
        stride > 0 && accessor.count > 0 && std::max({accessor.count, view.byteOffset, accessor.byteOffset}) <= bytes.size();
    const std::size_t start = view.byteOffset + accessor.byteOffset;
    // The last element needs its own width and not a whole stride: 10 elements of three floats, 32
    // bytes apart, end at 9 * 32 + 12 = 300.
    if (!isSane || start + (accessor.count - 1) * stride + width * size > bytes.size()) Refuse("its numbers reach beyond its end");
    std::vector<float> numbers;
    for (std::size_t element = 0; element < accessor.count; ++element)
      for (int part = 0; part < width; ++part) numbers.push_back(NumberAt(&bytes[start + element * stride + part * size], accessor));
    return numbers;
  }

  // The bytes may lie unaligned, hence the copy. Normalized whole numbers become shares of their
  // type's greatest: an unsigned byte of 255 gives 1, and 51 gives 0.2.
  float NumberAt(const unsigned char* bytes, const tinygltf::Accessor& accessor) const {
    const auto read = [&]<class T>(T value) {
      std::memcpy(&value, bytes, sizeof value);
      return static_cast<float>(value) /
             (accessor.normalized && std::is_integral_v<T> ? static_cast<float>(std::numeric_limits<T>::max()) : 1);
    };
    switch (accessor.componentType) {
      case TINYGLTF_COMPONENT_TYPE_BYTE: return read(std::int8_t{});
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE: return read(std::uint8_t{});
      case TINYGLTF_COMPONENT_TYPE_SHORT: return read(std::int16_t{});
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT: return read(std::uint16_t{});
      case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: return read(std::uint32_t{});
      case TINYGLTF_COMPONENT_TYPE_FLOAT:
        // NaN and infinity fail this comparison too, and so drop out of the switch into the
        // refusal.
        if (const float number = read(float{}); std::abs(number) < 1e9f) return number;
    }
    Refuse("it holds what is no number");
  }

  // Elements of fewer than four numbers keep the rest of `usual`: a position of three has w = 1,
  // so that a matrix moves it. Numbers past the fourth are dropped.
  std::vector<vec4> Vectors(int index, vec4 usual = vec4(0)) const {
    int width = 0;
    const std::vector<float> numbers = Numbers(index, width);
    std::vector<vec4> vectors(numbers.size() / width, usual);
    for (std::size_t element = 0; element < vectors.size(); ++element)
      for (int part = 0; part < std::min(width, 4); ++part) vectors[element][part] = numbers[element * width + part];
    return vectors;
  }

  static vec3 Three(const std::vector<double>& numbers, vec3 usual) {
    return numbers.size() >= 3 ? vec3(glm::make_vec3(numbers.data())) : usual;
  }

  mat4 LocalPlaceOf(int index) const {
    const tinygltf::Node& node = At(model.nodes, index);
    if (node.matrix.size() == 16) return glm::make_mat4(node.matrix.data());
    // glTF writes a turn as x, y, z, w, while glm's constructor wants w first.
    const quat turn = node.rotation.size() == 4 ? quat(static_cast<float>(node.rotation[3]), Three(node.rotation, {})) : quat(1, 0, 0, 0);
    return glm::scale(glm::translate(mat4(1), Three(node.translation, vec3(0))) * mat4(turn), Three(node.scale, vec3(1)));
  }

  // Each ancestor is multiplied in from the left, up to the root; -1 gives the identity. A chain
  // longer than the number of nodes can come from a loop alone, which would otherwise never end.
  mat4 PlaceOf(int node) const {
    mat4 place(1);
    for (std::size_t depth = 0; node >= 0; node = At(parents, node), ++depth) {
      if (depth > parents.size()) Refuse("a node is its own ancestor");
      place = LocalPlaceOf(node) * place;
    }
    return place;
  }

  // A joint that the rig lacks goes with the nearest one above it that the rig has.
  std::uint8_t BoneOf(int node, const Rig& rig) const {
    for (; node >= 0; node = At(parents, node))
      if (const int bone = rig.Find(At(model.nodes, node).name); bone >= 0) return static_cast<std::uint8_t>(bone);
    // Nothing up to the root is in the rig, so it goes with the first bone.
    return 0;
  }

  // The file's colours are amounts of light, but for those of its pictures.
  vec3 ColourOf(const tinygltf::Primitive& part, vec3 ofVertex, vec2 uv) const {
    const tinygltf::PbrMetallicRoughness looks =
        part.material < 0 ? tinygltf::PbrMetallicRoughness() : At(model.materials, part.material).pbrMetallicRoughness;
    // Negative amounts would make pow give NaN. Light of 0.5 becomes about 0.73; a picture's
    // colours are encoded like this already, so they are multiplied in afterwards.
    const vec3 colour = glm::pow(glm::max(ofVertex * Three(looks.baseColorFactor, vec3(1)), 0.0f), vec3(1 / 2.2f));
    if (looks.baseColorTexture.index < 0) return colour;
    const tinygltf::Image& image = At(model.images, At(model.textures, looks.baseColorTexture.index).source);
    if (image.bits != 8 || image.component < 3) Refuse("expected pictures in colour, a byte a channel");
    // fract repeats the picture: 1.25 reads like 0.25, which in a width of 256 is pixel 63. One
    // pixel is taken, without blending.
    const glm::ivec2 pixel = glm::fract(uv) * vec2(image.width - 1, image.height - 1);
    const std::int64_t first = (std::int64_t{pixel.y} * image.width + pixel.x) * image.component;
    return colour * vec3(At(image.image, first), At(image.image, first + 1), At(image.image, first + 2)) / 255.0f;
  }

  // Places each vertex as its heaviest joint stands at rest, paints it, and keeps the two heaviest
  // of its four joints. An attribute that the file leaves out gets a usual value for every vertex;
  // a list shorter than the positions is refused by At.
  MeshBuilder Part(int node, const tinygltf::Primitive& part, const Rig& rig) const {
    if (part.mode != TINYGLTF_MODE_TRIANGLES || !part.attributes.contains("POSITION")) Refuse("expected meshes of triangles");
    const std::vector<vec4> positions = Vectors(part.attributes.at("POSITION"), {0, 0, 0, 1});
    const auto attribute = [&](const char* name, vec4 usual) {
      return part.attributes.contains(name) ? Vectors(part.attributes.at(name), usual) : std::vector(positions.size(), usual);
    };
    const std::vector<vec4> normals = attribute("NORMAL", vec4(0)), colours = attribute("COLOR_0", vec4(1)),
                            uvs = attribute("TEXCOORD_0", vec4(0)), joints = attribute("JOINTS_0", vec4(0)),
                            weights = attribute("WEIGHTS_0", vec4(1, 0, 0, 0));
    // What hangs on a node without a skin has that node for its one joint.
    const tinygltf::Skin* skin = model.nodes[node].skin < 0 ? nullptr : &At(model.skins, model.nodes[node].skin);
    const std::vector<int> jointNodes = skin ? skin->joints : std::vector{node};
    int width = 0;
    const std::vector<float> binds =
        skin && skin->inverseBindMatrices >= 0 ? Numbers(skin->inverseBindMatrices, width) : std::vector<float>();

    std::vector<Engine::MeshVertex> vertices;
    for (std::int64_t index = 0; index < std::ssize(positions); ++index) {
      const vec4 weight = At(weights, index);
      std::array order{0, 1, 2, 3};
      std::ranges::stable_sort(order, [&](int a, int b) { return weight[a] > weight[b]; });
      const auto jointAt = [&](int rank) { return skin ? static_cast<int>(At(joints, index)[order[rank]]) : 0; };
      mat4 place = PlaceOf(At(jointNodes, jointAt(0)));
      // Checks the last of the joint's sixteen numbers and steps back to the first: joint 2 asks
      // for 47 and begins at 32.
      if (!binds.empty()) place *= glm::make_mat4(&At(binds, std::int64_t{jointAt(0)} * 16 + 15) - 15);
      const vec3 colour = ColourOf(part, At(colours, index), At(uvs, index));
      // Weights of 0.5 and 0.3 give 0.3 / 0.8 = 0.375, stored as 95 of 255. The small floor avoids
      // dividing by 0 when both weights are 0.
      const float share = std::clamp(weight[order[1]] / std::max(weight[order[0]] + weight[order[1]], 1e-6f), 0.0f, 1.0f);
      // With no second weight the other bone is the first one again, so a joint number that stands
      // beside a weight of 0 is not followed.
      vertices.push_back({.position = place * At(positions, index),
                          .normal = Engine::Normalized(glm::mat3(place) * vec3(At(normals, index))),
                          .uv = vec2(0),
                          .colour = Engine::Pack(Colour{colour.r, colour.g, colour.b}),
                          .bone = BoneOf(At(jointNodes, jointAt(0)), rig),
                          .otherBone = BoneOf(At(jointNodes, jointAt(share > 0)), rig),
                          .otherShare = static_cast<std::uint8_t>(share * 255)});
    }

    const std::vector<float> corners = part.indices < 0 ? std::vector<float>() : Numbers(part.indices, width);
    const auto corner = [&](std::size_t index) {
      return At(vertices, static_cast<std::int64_t>(corners.empty() ? index : corners[index]));
    };
    MeshBuilder triangles;
    // Without indices the vertices are taken in threes, in their order; one or two left over make
    // no triangle.
    for (std::size_t first = 0; first + 2 < (corners.empty() ? vertices.size() : corners.size()); first += 3)
      triangles.AddTriangle(corner(first), corner(first + 1), corner(first + 2));
    return part.attributes.contains("NORMAL") ? triangles : triangles.Smooth();
  }

  // Counted from the joint's rest and in the figure's axes, as our bones stand.
  Engine::BoneTrack Track(const tinygltf::AnimationChannel& channel, const tinygltf::AnimationSampler& sampler) const {
    const int node = channel.target_node;
    const mat4 parent = PlaceOf(At(parents, node));
    // Scale in the columns would spoil the quaternion, so they are brought to length 1 first.
    const auto turnOf = [](const mat4& place) {
      return glm::quat_cast(glm::mat3(glm::normalize(place[0]), glm::normalize(place[1]), glm::normalize(place[2])));
    };
    const BoneValue value = channel.target_path == "rotation" ? BoneValue::Turn
                            : channel.target_path == "scale"  ? BoneValue::Scale
                                                              : BoneValue::Offset;
    int width = 0;
    Engine::BoneTrack track{model.nodes[node].name, value, Numbers(sampler.input, width), {}};
    if (!std::ranges::is_sorted(track.times)) Refuse("the keys of " + track.bone + " are not in order of time");
    const std::vector<vec4> keys = Vectors(sampler.output);
    const bool hasSlopes = sampler.interpolation == "CUBICSPLINE";  // one before each key, and one behind it
    for (std::int64_t index = 0; index < std::ssize(track.times); ++index) {
      // A cubic key has three entries, and its value is the middle one: key 2 is entry 7. The
      // slopes are not used.
      vec4 key = At(keys, hasSlopes ? index * 3 + 1 : index);
      // The joint's rest is taken off, and w = 0 applies the parent's turn and scale but not its
      // place. Under a parent without either, a rest of (0, 1, 0) and a key of (0.2, 1, 0) give
      // (-0.2, 0, 0).
      if (value == BoneValue::Offset) key = parent * vec4(vec3(key) - vec3(LocalPlaceOf(node)[3]), 0) * vec4(intoOurSpace, 0);
      if (value == BoneValue::Turn) {
        // A key equal to the rest gives no turn: the parent's turn times that key is the node's
        // own turn, which the inverse cancels.
        const quat turn = turnOf(parent) * quat(key.w, vec3(key)) * glm::inverse(turnOf(PlaceOf(node)));
        // Mirroring x keeps turns about x and reverses those about y and z.
        key = {turn.x, -turn.y, -turn.z, turn.w};
      }
      track.keys.push_back(key);
    }
    return track;
  }

  const std::string& file;
  tinygltf::Model model;
  std::vector<int> parents;
};

}  // namespace

Engine::MeshData ReadDeliveredFigure(const Bytes& glb, const std::string& file, Rig& rig) { return Glb(glb, file).Mesh(rig); }

// Uses the rig's names and not where its bones stand, so it can run before or after
// ReadDeliveredFigure.
std::vector<Engine::BoneMotion> ReadDeliveredMotions(const Bytes& glb, const std::string& file, const Rig& rig) {
  return Glb(glb, file).Motions(rig);
}

}  // namespace Radez::QV::Tools::Figures
