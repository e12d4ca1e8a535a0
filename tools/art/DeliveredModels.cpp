/*
 * Turns a glTF binary into one mesh with its pictures, or into the motions of its bones, and looks
 * up or bakes in the colours of those pictures. The reader parses the file when it is made. For a
 * mesh it gathers the bones of all skins, then walks the scene's nodes, puts all vertices into one
 * list and sorts the triangles by material, so that each material becomes one sub-mesh. Motions
 * are read without the mesh and meet its bones by name. Both ways mirror x, and have to do so
 * alike, or a mesh would not fit its motions.
 */
#include "tools/art/DeliveredModels.h"

#include <tiny_gltf.h>

#include <glm/gtc/type_ptr.hpp>
#include <numeric>

#include "engine/data/Errors.h"
#include "engine/render/Shapes.h"

namespace Radez::QV::Tools {
namespace {

// The files' x points to the other side.
const glm::mat4 otherHand = glm::scale(glm::mat4(1), {-1, 1, 1});

// Serves for one reading: Read moves mesh and pictures out. It keeps only a reference to the
// file's name, which must therefore outlive it.
class ModelReader {
public:
  ModelReader(std::span<const std::byte> glb, const std::string& file) : file(file) {
    tinygltf::TinyGLTF loader;
    // Images in a buffer are read when a material shows them: the loader does not check that they lie inside it.
    const auto skipImage = [](tinygltf::Image*, int, std::string*, std::string*, int, int, const unsigned char*, int, void*) {
      // True lets the loading go on without pixels; ReadPicture decodes the images that are
      // needed.
      return true;
    };
    loader.SetImageLoader(skipImage, nullptr);
    std::string error, warning;
    if (!loader.LoadBinaryFromMemory(&model, &error, &warning, reinterpret_cast<const unsigned char*>(glb.data()), glb.size()))
      Refuse("expected a whole glTF binary: " + error);
  }

  DeliveredModel Read() {
    // Skins come before nodes, because ReadNode looks for its holder among the bones that ReadSkin
    // collects.
    for (const tinygltf::Skin& skin : model.skins) skins.push_back(ReadSkin(skin));
    // The loader leaves defaultScene at -1 where the file names none; then the first scene counts.
    for (const int node : At(model.scenes, std::max(model.defaultScene, 0)).nodes) ReadNode(node, glm::mat4(1), 0, 0);
    for (const auto& [material, corners] : cornersByMaterial) {
      // First and count are in triangles, and first is taken before the corners are appended. With
      // 12 corners of material 0 and 6 of material 2 the parts are {0, 4, 0} and {4, 2, 2}.
      mesh.subMeshes.push_back(
          {static_cast<std::uint32_t>(mesh.triangles.size() / 3), static_cast<std::uint32_t>(corners.size() / 3), material});
      mesh.triangles.insert(mesh.triangles.end(), corners.begin(), corners.end());
    }
    if (mesh.triangles.empty()) Refuse("expected triangles");
    return {std::move(mesh), std::move(pictures)};
  }

  std::vector<Engine::BoneMotion> ReadMotions() const {
    std::vector<Engine::BoneMotion> motions;
    for (const tinygltf::Animation& animation : model.animations) {
      Engine::BoneMotion& motion = motions.emplace_back(Engine::BoneMotion{.name = animation.name, .length = 0});
      for (const tinygltf::AnimationChannel& channel : animation.channels) {
        // These move the shape's morph targets, not a joint.
        if (channel.target_path == "weights") continue;
        motion.tracks.push_back(ReadTrack(channel, At(animation.samplers, channel.sampler)));
        // ReadTrack refuses a track without keys, so back() has something to return. The longest
        // track sets the length.
        motion.length = std::max(motion.length, motion.tracks.back().times.back());
      }
      // This also meets an animation whose channels were all skipped, or one with a single key at
      // time 0.
      if (!(motion.length > 0)) Refuse("expected the animation " + animation.name + " to take time");
    }
    return motions;
  }

private:
  [[noreturn]] void Refuse(const std::string& sentence) const { throw Engine::FormatError(file, sentence); }
  template <class T>
  const T& At(const std::vector<T>& list, std::int64_t index) const {
    // glTF indices come straight from the file, with -1 for "none". The signed type lets a
    // negative one be refused here instead of turning into a huge position.
    if (index < 0 || index >= std::ssize(list)) Refuse("it names something that it does not hold");
    return list[index];
  }

  static glm::mat4 PlaceOf(const tinygltf::Node& node) {
    // A node has either a matrix or separate parts. The parts are multiplied as offset, turn,
    // scale, so that the scale acts first on a point. The file writes a quaternion as x, y, z, w,
    // while glm's constructor wants w first.
    if (node.matrix.size() == 16) return glm::make_mat4(node.matrix.data());
    glm::dmat4 place(1);
    if (node.translation.size() == 3) place = glm::translate(place, glm::make_vec3(node.translation.data()));
    if (const auto& turn = node.rotation; turn.size() == 4) place *= glm::mat4_cast(glm::dquat(turn[3], turn[0], turn[1], turn[2]));
    if (node.scale.size() == 3) place = glm::scale(place, glm::make_vec3(node.scale.data()));
    return place;
  }

  // `holder` is the bone of the nearest joint above it.
  void ReadNode(int index, const glm::mat4& above, std::uint8_t holder, std::size_t depth) {
    // A path without a loop passes each node at most once, so its depth stays below the number of
    // nodes. Anything deeper has come round to a node again.
    if (depth > model.nodes.size()) Refuse("a node lies below itself");
    const tinygltf::Node& node = At(model.nodes, index);
    const glm::mat4 place = above * PlaceOf(node);
    // The new holder is handed down to the children, so a sword below a hand joint follows the
    // hand. Without a joint above it, a node keeps bone 0.
    if (const auto bone = std::ranges::find(mesh.bones, node.name, &Engine::MeshBone::name); bone != mesh.bones.end())
      holder = static_cast<std::uint8_t>(bone - mesh.bones.begin());
    if (node.mesh >= 0)
      for (const tinygltf::Primitive& part : At(model.meshes, node.mesh).primitives) {
        if (part.mode != TINYGLTF_MODE_TRIANGLES) continue;
        // In glTF a skinned mesh is placed by its joints and not by its own node, so only the
        // mirroring is applied. Other parts have no such joints and get the whole place of their
        // node.
        if (node.skin >= 0)
          ReadPart(part, otherHand, At(skins, node.skin), holder);
        else
          ReadPart(part, otherHand * place, {}, holder);
      }
    for (const int child : node.children) ReadNode(child, place, holder, depth + 1);
  }

  // Its number among the mesh's materials.
  std::uint32_t ReadPicture(const tinygltf::Material& material) {
    const int texture = material.pbrMetallicRoughness.baseColorTexture.index;
    // Without a texture the material is only a colour, which ReadPart puts into the vertices; all
    // such materials share number 0.
    if (texture < 0) return 0;
    const int source = At(model.textures, texture).source;
    const bool isOpaque = material.alphaMode == "OPAQUE";
    // Numbers start at 1, as 0 is the plain material: material n shows pictures[n - 1]. An image
    // used both opaque and with alpha is kept twice, since its alpha bytes then differ.
    const auto [number, isNew] = materialsByImage.try_emplace({source, isOpaque}, pictures.size() + 1);
    if (!isNew) return number->second;

    const tinygltf::Image& image = At(model.images, source);
    if (image.bufferView < 0) Refuse("expected its textures inside the file");
    const tinygltf::BufferView& view = At(model.bufferViews, image.bufferView);
    const auto data = std::as_bytes(std::span(At(model.buffers, view.buffer).data));
    // Written as a subtraction, because offset plus length could overflow and slip past the check.
    if (view.byteOffset > data.size() || view.byteLength > data.size() - view.byteOffset) Refuse("a texture is cut");
    std::optional<Engine::Pixels> picture = Engine::DecodeImage(data.subspan(view.byteOffset, view.byteLength));
    if (!picture) Refuse("expected textures as whole PNG or JPEG files of at most 4096 pixels a side");
    // Alpha is each fourth byte: 3, 7, 11 and so on. An opaque material ignores it, so it is set
    // to full here.
    for (std::size_t alpha = 3; isOpaque && alpha < picture->bytes.size(); alpha += 4) picture->bytes[alpha] = 255;
    pictures.push_back(std::move(*picture));
    return number->second;
  }

  // The place of each of its joints among the mesh's bones.
  std::vector<std::uint8_t> ReadSkin(const tinygltf::Skin& skin) {
    // Four columns for each joint: those of joint 2 are 8 to 11. A skin without matrices gives an
    // empty list, and its poses stay the identity.
    const std::vector<glm::vec4> columns = Values(skin.inverseBindMatrices);
    std::vector<std::uint8_t> places;
    for (std::size_t joint = 0; joint < skin.joints.size(); ++joint) {
      const std::string& name = At(model.nodes, skin.joints[joint]).name;
      // If the name is new, find returns the end, whose distance is just the place that the bone
      // gets below. Skins that share a joint share the bone, with the pose of the first skin that
      // names it.
      places.push_back(std::ranges::find(mesh.bones, name, &Engine::MeshBone::name) - mesh.bones.begin());
      if (places.back() < mesh.bones.size()) continue;
      if (mesh.bones.size() == Engine::MeshData::MostBones) Refuse("expected at most 64 bones");
      glm::mat4 pose(1);
      for (int column = 0; column < 4 && !columns.empty(); ++column) pose[column] = At(columns, joint * 4 + column);
      // Mirrored on both sides, since the pose takes mirrored points and must give mirrored ones:
      // a shift of x by 2 becomes one by -2.
      mesh.bones.push_back({name, otherHand * pose * otherHand});
    }
    return places;
  }

  void ReadPart(const tinygltf::Primitive& part, const glm::mat4& place, const std::vector<std::uint8_t>& bones, std::uint8_t holder) {
    // An attribute that the part lacks gives an empty list, by way of index -1.
    const auto values = [&](const char* name) { return Values(part.attributes.contains(name) ? part.attributes.at(name) : -1); };
    const auto positions = values("POSITION"), normals = values("NORMAL"), uvs = values("TEXCOORD_0"), colours = values("COLOR_0");
    const auto joints = values("JOINTS_0"), weights = values("WEIGHTS_0");
    const tinygltf::Material* material = part.material >= 0 ? &At(model.materials, part.material) : nullptr;
    const glm::vec4 paint = material ? glm::vec4(glm::make_vec4(material->pbrMetallicRoughness.baseColorFactor.data())) : glm::vec4(1);
    // Normals need the inverse transpose, or an uneven scale would tilt them off their surface.
    const glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));

    // A part's indices count from its own first vertex; this is added when the corners go into the
    // common list.
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (std::size_t i = 0; i < positions.size(); ++i) {
      // Their colours count light, ours what the screen shows.
      const glm::vec4 colour = glm::pow(paint * (colours.empty() ? glm::vec4(1) : At(colours, i)), glm::vec4(glm::vec3(1 / 2.2f), 1));
      Engine::MeshVertex& vertex = mesh.vertices.emplace_back();
      vertex.position = place * positions[i];
      vertex.normal = normals.empty() ? glm::vec3(0) : Engine::Normalized(turn * glm::vec3(At(normals, i)));
      // The file counts v from the top of the picture, the mesh from the bottom. ColourAt turns it
      // back.
      if (!uvs.empty()) vertex.uv = {At(uvs, i).x, 1 - At(uvs, i).y};
      vertex.colour = Engine::Pack(Engine::Colour(colour.r, colour.g, colour.b, colour.a));
      vertex.bone = vertex.otherBone = holder;
      // A skinned part without joints or weights is refused here by At. For the others the holder
      // set above stays.
      if (!bones.empty()) Bind(vertex, At(joints, i), At(weights, i), bones);
    }

    // Without indices the vertices themselves are the corners, in order. With them this list
    // starts empty and is filled by the loop below.
    std::vector<std::uint32_t> corners(part.indices < 0 ? positions.size() : 0);
    std::iota(corners.begin(), corners.end(), 0u);
    for (const glm::vec4& index : Values(part.indices)) corners.push_back(static_cast<std::uint32_t>(index.x));
    // Checked before the corners are used: one too large would reach into the vertices of another
    // part, or behind the list.
    if (corners.size() % 3 != 0 || std::ranges::any_of(corners, [&](std::uint32_t corner) { return corner >= positions.size(); }))
      Refuse("expected whole triangles of its own vertices");
    // Mirroring turns triangles inside out, and reversing the list turns them back: 0 1 2 3 4 5
    // becomes 5 4 3 and 2 1 0. A node that mirrors once more cancels this, hence the determinant.
    // It comes before FindNormals, which should see the final order.
    if (glm::determinant(place) < 0) std::ranges::reverse(corners);
    if (normals.empty()) Engine::Shapes::FindNormals(std::span(mesh.vertices).subspan(first), corners);
    std::vector<std::uint32_t>& alike = cornersByMaterial[material ? ReadPicture(*material) : 0];
    for (const std::uint32_t corner : corners) alike.push_back(first + corner);
  }

  void Bind(Engine::MeshVertex& vertex, glm::vec4 joints, glm::vec4 weights, const std::vector<std::uint8_t>& bones) const {
    std::array byWeight{0, 1, 2, 3};
    // Heaviest first; equal weights keep the file's order, so the result does not vary.
    std::ranges::stable_sort(byWeight, {}, [&](int each) { return -weights[each]; });
    const float own = weights[byWeight[0]], other = weights[byWeight[1]];
    // The file's joint numbers count within the skin; bones translates them to places in the mesh.
    vertex.bone = At(bones, std::lround(joints[byWeight[0]]));
    vertex.otherBone = At(bones, std::lround(joints[byWeight[1]]));
    // Only two bones are kept, so their shares are scaled to fill the whole. Weights 0.6, 0.3 and
    // 0.1 give 255 * 0.3 / 0.9 = 85. The condition also avoids dividing by zero when all weights
    // are 0.
    vertex.otherShare = other > 0 ? static_cast<std::uint8_t>(std::lround(255 * other / (own + other))) : 0;
  }

  // Of all the nodes above it together.
  glm::mat4 PlaceAbove(int index, std::size_t depth = 0) const {
    if (depth > model.nodes.size()) Refuse("a node lies below itself");
    // Nodes know their children but not their parent, so the parent is searched for among all of
    // them. The recursion multiplies from the root down.
    const auto parent =
        std::ranges::find_if(model.nodes, [&](const tinygltf::Node& node) { return std::ranges::count(node.children, index) > 0; });
    return parent == model.nodes.end() ? glm::mat4(1) : PlaceAbove(parent - model.nodes.begin(), depth + 1) * PlaceOf(*parent);
  }

  Engine::BoneTrack ReadTrack(const tinygltf::AnimationChannel& channel, const tinygltf::AnimationSampler& sampler) const {
    using enum Engine::BoneValue;
    const tinygltf::Node& node = At(model.nodes, channel.target_node);
    const glm::mat4 above = PlaceAbove(channel.target_node), rest = PlaceOf(node);
    // The columns are normalised to take the scale out, because quat_cast expects a pure rotation.
    const auto turnOf = [](const glm::mat3& place) {
      return glm::quat_cast(glm::mat3(glm::normalize(place[0]), glm::normalize(place[1]), glm::normalize(place[2])));
    };
    Engine::BoneTrack track{node.name, channel.target_path == "rotation" ? Turn : channel.target_path == "scale" ? Scale : Offset};
    const std::vector<glm::vec4> keys = Values(sampler.output);
    const bool hasSlopes = sampler.interpolation == "CUBICSPLINE";  // one before each key, and one behind it
    for (const glm::vec4& time : Values(sampler.input)) {
      // The number of keys read so far is the index of the next. With slopes each key takes three
      // values and its own is the middle one: the second key lies at 1 * 3 + 1 = 4. The slopes are
      // dropped.
      glm::vec4 key = At(keys, hasSlopes ? std::ssize(track.keys) * 3 + 1 : std::ssize(track.keys));
      // Key and rest both have w = 1, so their difference has w = 0 and only turn and scale of the
      // nodes above act on it, not their offset. With rest (0, 1, 0) and key (0, 1.5, 0) the bone
      // moves by 0.5 from its rest.
      if (track.value == Offset) key = otherHand * above * (key - rest[3]);
      if (track.value == Turn) {
        // The inverse of the joint's rest turn comes first, so a key equal to the rest gives no
        // turn at all. What remains is in the model's axes.
        const glm::quat turn = turnOf(above) * glm::quat(key.w, glm::vec3(key)) * glm::inverse(turnOf(above * rest));
        // Mirroring x keeps the x part of a turn and flips y and z.
        key = {turn.x, -turn.y, -turn.z, turn.w};
      }
      track.times.push_back(time.x);
      track.keys.push_back(key);
    }
    // ReadMotions relies on there being a last time, and on its being the greatest.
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
    // Covers both tightly packed and interleaved numbers; the loader returns -1 for a layout it
    // cannot make out.
    const int stride = accessor.ByteStride(view);
    if (stride <= 0) Refuse("expected numbers of a known kind");
    std::vector<glm::vec4> values;
    for (std::size_t row = 0; row < accessor.count; ++row)
      for (int column = 0; column < numbers; ++column) {
        const std::size_t at = view.byteOffset + accessor.byteOffset + row * stride + column * size;
        if (at > data.size() || data.size() - at < static_cast<std::size_t>(size)) Refuse("its numbers are cut");
        // A new value begins at each fourth number, so a 4x4 matrix gives four. A uv becomes (u,
        // v, 0, 1), and a position gets the w = 1 that lets matrices move it.
        if (column % 4 == 0) values.emplace_back(0, 0, 0, 1);
        values.back()[column % 4] = NumberOf(&data[at], size, accessor);
      }
    return values;
  }

  static float NumberOf(const unsigned char* bytes, int size, const tinygltf::Accessor& accessor) {
    std::uint32_t bits = 0;
    // At most four bytes are copied, so a wider number cannot run over bits.
    std::memcpy(&bits, bytes, std::min(size, 4));
    if (accessor.componentType == TINYGLTF_COMPONENT_TYPE_FLOAT) return std::bit_cast<float>(bits);
    // Normalised numbers are shares of the largest: the byte 51 becomes 51 / 255 = 0.2. Others,
    // such as indices and joints, keep their value.
    return static_cast<float>(bits) / (!accessor.normalized ? 1 : size == 1 ? 255 : 65535);
  }

  const std::string& file;
  tinygltf::Model model;
  Engine::MeshData mesh;
  // By the skin's number in the file, then by joint: the bone's place in the mesh.
  std::vector<std::vector<std::uint8_t>> skins;
  std::vector<Engine::Pixels> pictures;
  std::map<std::pair<int, bool>, std::uint32_t> materialsByImage;  // and by whether its alpha is left out
  std::map<std::uint32_t, std::vector<std::uint32_t>> cornersByMaterial;
};

}  // namespace

Engine::Colour ColourAt(const Engine::Pixels& picture, Engine::vec2 uv) {
  const glm::ivec2 size(picture.width, picture.height);
  // Takes the nearest pixel without blending. fract makes the picture repeat: at width 4, u = 1.25
  // gives pixel 1. For a tiny negative u it can round up to 1, which the clamp brings back to the
  // last pixel.
  const glm::ivec2 pixel = glm::clamp(glm::ivec2(glm::fract(Engine::vec2(uv.x, 1 - uv.y)) * Engine::vec2(size)), glm::ivec2(0), size - 1);
  const auto channel = [&](int index) { return static_cast<float>(picture.bytes[4 * (pixel.y * size.x + pixel.x) + index]) / 255; };
  return {channel(0), channel(1), channel(2), channel(3)};
}

void CheckDeliveredPicture(std::span<const std::byte> png, const std::string& file) {
  if (!Engine::DecodeImage(png)) throw Engine::FormatError(file, "expected a whole PNG file of at most 4096 pixels a side");
}

Engine::MeshData DeliveredModel::PaintedOnVertices() const {
  Engine::MeshData plain = mesh;
  // Emptying the list of the copy leaves it with one plain material, while the loop goes on over
  // the old parts. A part of material 0 has no picture, so its span gets length 0.
  for (const Engine::SubMesh& part : std::exchange(plain.subMeshes, {}))
    for (const std::uint32_t corner : std::span(mesh.triangles).subspan(part.first * 3, part.material > 0 ? part.count * 3 : 0)) {
      const Engine::MeshVertex& vertex = mesh.vertices[corner];
      // Colour and uv are read from mesh and written to plain, so a vertex shared by several
      // triangles is not multiplied by its picture more than once.
      plain.vertices[corner].colour = Engine::Pack(Engine::Unpacked(vertex.colour) * ColourAt(pictures[part.material - 1], vertex.uv));
    }
  return plain;
}

DeliveredModel ReadDeliveredModel(std::span<const std::byte> glb, const std::string& file) { return ModelReader(glb, file).Read(); }

std::vector<Engine::BoneMotion> ReadDeliveredMotions(std::span<const std::byte> glb, const std::string& file) {
  return ModelReader(glb, file).ReadMotions();
}

}  // namespace Radez::QV::Tools
