#include "engine/render/window/Card.h"

#include <Ogre.h>

#include "engine/data/Log.h"
#include "engine/device/Memory.h"
#include "engine/render/Display.h"
#include "engine/render/Shapes.h"
#include "engine/render/window/Shaders.h"

namespace Engine {
namespace {

using Ogre::HardwareBufferManager;
using Ogre::HardwareVertexBufferSharedPtr;

constexpr int ImageLevels = 2;  // smaller copies of an image; more would let neighbours on a sheet of sprites run into each other

// Between two nudges. A call costs the driver about as much as so many triangles.
constexpr std::size_t TrianglesOfANudge = 12'000, TrianglesOfACall = 100;

// So many bytes of meshes and images stay on the card although the frame does not show them: the screen before, what is just out of view.
// The game keeps far more loaded, and without a graphics card all this is our own memory.
constexpr std::size_t MostUnseenBytes = 16 << 20;
// What was not seen for so long goes in any case: it belongs to another place.
constexpr std::uint64_t FramesToRemember = 600;

// Programs come in a row, as a place appears. So long after the last one, those are made that are sure to come; then the compiler rests.
constexpr std::uint64_t FramesToCompile = 10;

// OGRE's own log: what went wrong goes to ours, the rest nowhere.
struct Listener : Ogre::LogListener {
  void messageLogged(const std::string& message, Ogre::LogMessageLevel level, bool, const std::string&, bool& skip) override {
    if (level >= Ogre::LML_WARNING) Log::Warn("Graphics: {}", message);
    skip = true;
  }
};

// Of what the card may let go, since it can be made again.
struct Stay {
  std::size_t bytes = 0;
  std::uint64_t lastFrame = 0;  // that showed it
};

// Data that is new in every frame, each with the layout in which programs read it. The card may still be reading that of the last two.
// A layout keeps its buffer: after a few changes, a driver without a graphics card would compile its programs anew.
class FrameData {
public:
  // Gives a layout like that one, in which the buffer of that number is new.
  template <class T>
  Ogre::VertexData& Write(std::span<const T> data, std::uint64_t frame, const Ogre::VertexData& like, unsigned short number) {
    auto part = std::ranges::find_if(parts, [frame](const Part& each) { return each.lastFrame + 3 <= frame; });
    if (part == parts.end()) part = parts.emplace(part);
    if (part->room < data.size()) {
      part->room = std::bit_ceil(std::max<std::size_t>(data.size(), 16));
      part->buffer = HardwareBufferManager::getSingleton().createVertexBuffer(sizeof(T), part->room, Ogre::HBU_CPU_TO_GPU);
      part->layout.reset(like.clone(false));
      part->layout->vertexBufferBinding->setBinding(number, part->buffer);
      if (number == Instances) {
        part->buffer->setIsInstanceData(true);
        part->buffer->setInstanceDataStepRate(1);
      }
    }
    std::memcpy(part->buffer->lock(0, data.size_bytes(), Ogre::HardwareBuffer::HBL_NO_OVERWRITE), data.data(), data.size_bytes());
    part->buffer->unlock();
    part->lastFrame = frame;
    return *part->layout;
  }

  static constexpr unsigned short Vertices = 0, Instances = 1;

private:
  struct Part {
    std::unique_ptr<Ogre::VertexData> layout;
    HardwareVertexBufferSharedPtr buffer;
    std::size_t room = 0;
    std::uint64_t lastFrame = 0;  // that showed it
  };
  std::vector<Part> parts;
};

struct Mesh {
  std::unique_ptr<Ogre::VertexData> vertices;
  std::unique_ptr<Ogre::IndexData> triangles;
  FrameData instances;
};

struct Texture {
  std::uint32_t version = 0;
  std::uint32_t pixelsVersion = 0;
  Ogre::TexturePtr texture;
  Ogre::SamplerPtr sampler;
  bool hasHoles = false;  // pixels that let through what is behind
  Stay stay;              // no bytes for targets and letters: they remain
};

// The forms that the shaders take: a bit for each of the words that make them so.
using Form = unsigned;
namespace Forms {
constexpr Form Mesh = 1, World = 2, Lit = 4, Plain = 8, Holes = 16, Corners = 32, Toon = 64, Rim = 128, Skinned = 256, Distances = 512,
               Circles = 1024;
constexpr std::array<std::string_view, 11> Words{"MESH", "WORLD", "LIT",     "PLAIN",     "HOLES",  "CORNERS",
                                                 "TOON", "RIM",   "SKINNED", "DISTANCES", "CIRCLES"};
// What every game needs sooner or later: scenery, figures with their lines, pictures and letters.
constexpr Form Model = Mesh | World, Figure = Model | Lit | Corners | Toon, Line = Model | Corners | Rim;
constexpr std::array<Form, 12> Usual{Model | Corners, Model | Lit | Corners, 0,    Distances,      Plain, Distances | Circles,
                                     Figure,          Figure | Skinned,      Line, Line | Skinned, World, Model | Lit};
}  // namespace Forms

// Where programs find the sheet of bones; the picture is at 0.
constexpr int BonesUnit = 1;

// The place among a mesh's levels of what draws its outline.
constexpr int HullLevel = 4;

// A mesh with its stand-ins and its hull, each made when it is first drawn.
struct MeshLevels {
  std::uint32_t version = 0;
  std::array<std::optional<Mesh>, HullLevel + 1> levels;
  Stay stay;
};

struct Shader {
  Ogre::HighLevelGpuProgramPtr vertex, fragment;
  Ogre::GpuProgramParametersSharedPtr vertexValues, fragmentValues;
  bool isLinked = false;  // when it is first used, which takes the compiler once more
};

// As many of the values as the program reads, if any.
void Tell(const Ogre::GpuProgramParametersSharedPtr& program, const std::string& name, const float* values, std::size_t vectors) {
  if (const Ogre::GpuConstantDefinition* read = program->_findNamedConstantDefinition(name))
    program->setNamedConstant(name, values, std::min<std::size_t>(vectors, read->arraySize), 4);
}

}  // namespace

struct Card::Inside {
  Inside(glm::ivec2 size, int samples, const Driver& driver);
  ~Inside();

  Shader Load(Form form);
  void RestCompiler();
  Mesh* Find(MeshId id, int level);
  const Texture* Find(TextureId id);
  void Forget();
  void DropUnseen();
  void WipeWindow();  // with its bars
  void FillQuads(Stream stream, std::span<const Picture::Vertex> vertices);
  void FillBones(std::span<const Picture::Bone> bones);
  void Use(Form form, const State& state, const Texture& texture, vec2 sheet);
  void Render(const Ogre::RenderOperation& operation);

  Listener listener;
  std::unique_ptr<Ogre::LogManager> log;
  std::unique_ptr<Ogre::Root> root;
  Ogre::RenderSystem* system = nullptr;
  Ogre::RenderWindow* window = nullptr;
  Ogre::RenderTarget* stage = nullptr;  // the window, or what stands in for it
  int samples;
  Driver driver;
  std::size_t waitingTriangles = 0;  // since the last nudge
  int bar = 0;

  std::map<Form, Shader> shaders;
  Shader* shader = nullptr;
  Card::Surroundings surroundings;
  vec4 look{-1};
  // What OGRE was told last: it looks up and compares a lot before it finds that nothing changed.
  const Ogre::Texture* shown = nullptr;
  using Rules = std::tuple<Depth, Sides, bool, bool>;
  std::optional<Rules> usedRules;

  const DrawResources* resources = nullptr;
  std::uint32_t resourcesVersion = 0;
  std::unordered_map<MeshId, MeshLevels> meshes;
  std::unordered_map<TextureId, Texture> textures;
  std::uint64_t frame = 0;
  bool hasGrown = false;              // in this frame
  std::uint64_t lastCompilation = 0;  // for something that was drawn
  bool isCompilerAwake = false;
  Texture none, spot;
  Ogre::TexturePtr boneSheet;       // a row of three pixels for each bone of the frame
  Ogre::SamplerPtr samplers[2][2];  // smooth, repeating

  struct QuadStream {
    std::unique_ptr<Ogre::VertexData> layout;
    FrameData data;
    Ogre::VertexData* vertices = nullptr;  // of the frame
  };
  std::array<QuadStream, 3> quads;
  std::unique_ptr<Ogre::IndexData> quadCorners;
  std::size_t quadRoom = 0;

  Ogre::Viewport* viewport = nullptr;
};

namespace {

// It lives as long as somebody holds it.
Ogre::TexturePtr MakeTexture(int width, int height, Ogre::PixelFormat format, int levels, int usage, int samples = 0) {
  auto& manager = Ogre::TextureManager::getSingleton();
  static int number = 0;  // OGRE 14 finds what is drawn into by its name
  const Ogre::TexturePtr texture = manager.createManual("texture" + std::to_string(++number), Ogre::RGN_INTERNAL, Ogre::TEX_TYPE_2D, width,
                                                        height, 1, levels, format, usage, nullptr, false, samples);
  manager.remove(texture);  // OGRE would keep it to the end
  return texture;
}

void Write(const Ogre::TexturePtr& texture, Ogre::PixelFormat format, const std::uint8_t* pixels, int firstRow, int rows, int level = 0) {
  const Ogre::HardwarePixelBufferSharedPtr& buffer = texture->getBuffer(0, level);
  const Ogre::PixelBox box(buffer->getWidth(), rows, 1, format, const_cast<std::uint8_t*>(pixels));
  buffer->blitFromMemory(box, Ogre::Box(0, firstRow, buffer->getWidth(), firstRow + rows));
}

// Colours multiplied by their alpha: so no dark seams come in where a picture ends.
void Multiply(std::span<const std::uint8_t> from, std::vector<std::uint8_t>& to) {
  to.resize(from.size());
  for (std::size_t i = 0; i + 3 < from.size(); i += 4) {
    const unsigned alpha = from[i + 3];
    for (int channel = 0; channel < 3; ++channel) to[i + channel] = (from[i + channel] * alpha + 127) / 255;
    to[i + 3] = alpha;
  }
}

// Half as wide and high, rounded down, but at least a pixel.
Pixels Halved(const Pixels& pixels) {
  Pixels half{std::max(pixels.width / 2, 1), std::max(pixels.height / 2, 1)};
  half.bytes.resize(std::size_t(half.width) * half.height * 4);
  const int right = pixels.width > 1 ? 4 : 0, below = pixels.height > 1 ? 4 * pixels.width : 0;
  std::uint8_t* to = half.bytes.data();
  for (int y = 0; y < half.height; ++y)
    for (int x = 0; x < half.width; ++x) {
      const std::uint8_t* from = &pixels.bytes[4 * (2 * y * pixels.width + 2 * x)];
      for (int channel = 0; channel < 4; ++channel, ++from) *to++ = (from[0] + from[right] + from[below] + from[below + right] + 2) / 4;
    }
  return half;
}

int CountOf(const TextureSource::Rows& rows, int bytesOfARow) { return static_cast<int>(rows.pixels.size()) / bytesOfARow; }

void UploadImage(Texture& texture, const TextureSource& source) {
  const TextureSource::Rows rows = source.read(true);
  if (CountOf(rows, 4 * source.width) != source.height) return;
  Pixels image{source.width, source.height};
  Multiply(rows.pixels, image.bytes);
  for (std::size_t i = 3; i < image.bytes.size() && !texture.hasHoles; i += 4) texture.hasHoles = image.bytes[i] < 128;
  // The smaller copies are made here: a driver without a graphics card would first compile a program for it, in the middle of a frame.
  for (int level = 0; level <= static_cast<int>(texture.texture->getNumMipmaps()); ++level) {
    if (level > 0) image = Halved(image);
    Write(texture.texture, Ogre::PF_BYTE_RGBA, image.bytes.data(), 0, image.height, level);
  }
}

// A sheet of letters fills from the top, and the card holds no more of it than it must.
void UploadGlyphs(Texture& texture, const TextureSource& source) {
  TextureSource::Rows rows = source.read(false);
  if (!texture.texture || rows.first + CountOf(rows, source.width) > static_cast<int>(texture.texture->getHeight())) {
    rows = source.read(true);
    const auto height = static_cast<int>(std::bit_ceil<unsigned>(CountOf(rows, source.width)));
    texture.texture = MakeTexture(source.width, height, Ogre::PF_L8, 0, Ogre::TU_STATIC_WRITE_ONLY);
  }
  if (!rows.pixels.empty()) Write(texture.texture, Ogre::PF_L8, rows.pixels.data(), rows.first, CountOf(rows, source.width));
}

// Most meshes have so few vertices that half of each number is enough.
std::unique_ptr<Ogre::IndexData> MakeIndices(std::span<const std::uint32_t> indices) {
  auto data = std::make_unique<Ogre::IndexData>();
  data->indexCount = indices.size();
  const auto write = [&](Ogre::HardwareIndexBuffer::IndexType type, const auto& numbers) {
    const std::span all(numbers);
    data->indexBuffer = HardwareBufferManager::getSingleton().createIndexBuffer(type, all.size(), Ogre::HBU_GPU_ONLY);
    data->indexBuffer->writeData(0, all.size_bytes(), all.data());
  };
  if (indices.empty() || std::ranges::max(indices) > std::numeric_limits<std::uint16_t>::max())
    write(Ogre::HardwareIndexBuffer::IT_32BIT, indices);
  else
    write(Ogre::HardwareIndexBuffer::IT_16BIT, std::vector<std::uint16_t>(indices.begin(), indices.end()));
  return data;
}

Mesh MakeMesh(const MeshShape& shape) {
  Mesh mesh;
  if (shape.vertices.empty() || shape.triangles.empty()) return mesh;
  mesh.vertices = std::make_unique<Ogre::VertexData>();
  Ogre::VertexDeclaration& layout = *mesh.vertices->vertexDeclaration;
  layout.addElement(0, offsetof(MeshVertex, position), Ogre::VET_FLOAT3, Ogre::VES_POSITION);
  layout.addElement(0, offsetof(MeshVertex, normal), Ogre::VET_FLOAT3, Ogre::VES_NORMAL);
  layout.addElement(0, offsetof(MeshVertex, uv), Ogre::VET_FLOAT2, Ogre::VES_TEXTURE_COORDINATES, 0);
  layout.addElement(0, offsetof(MeshVertex, colour), Ogre::VET_UBYTE4_NORM, Ogre::VES_DIFFUSE);
  layout.addElement(0, offsetof(MeshVertex, bone), Ogre::VET_UBYTE4_NORM, Ogre::VES_BLEND_WEIGHTS);
  for (int i = 0; i < 7; ++i) layout.addElement(1, i * sizeof(vec4), Ogre::VET_FLOAT4, Ogre::VES_TEXTURE_COORDINATES, i + 1);
  static_assert(sizeof(DrawList::Instance) == 7 * sizeof(vec4));

  const HardwareVertexBufferSharedPtr buffer =
      HardwareBufferManager::getSingleton().createVertexBuffer(sizeof(MeshVertex), shape.vertices.size(), Ogre::HBU_GPU_ONLY);
  buffer->writeData(0, shape.vertices.size() * sizeof(MeshVertex), shape.vertices.data());
  mesh.vertices->vertexBufferBinding->setBinding(0, buffer);
  mesh.vertices->vertexCount = shape.vertices.size();
  mesh.triangles = MakeIndices(shape.triangles);
  return mesh;
}

std::size_t BytesOf(const Mesh& mesh) {
  return mesh.vertices ? mesh.vertices->vertexCount * sizeof(MeshVertex) + mesh.triangles->indexBuffer->getSizeInBytes() : 0;
}

}  // namespace

Card::Card(glm::ivec2 size, int samples, const Driver& driver) : inside(std::make_unique<Inside>(size, samples, driver)) {}
Card::~Card() = default;

Card::Inside::Inside(glm::ivec2 size, int samples, const Driver& driver)
    : log(std::make_unique<Ogre::LogManager>()), samples(samples), driver(driver) {
  log->createLog("", true, false, true)->addListener(&listener);
  root = std::make_unique<Ogre::Root>("", "", "");
  root->loadPlugin(OGRE_PLUGINS "/RenderSystem_GL3Plus");
  system = root->getAvailableRenderers().front();
  root->setRenderSystem(system);
  root->initialise(false);
  const Ogre::NameValuePairList options{{"currentGLContext", "true"}, {"externalGLControl", "true"}, {"FSAA", std::to_string(samples)}};
  stage = window = root->createRenderWindow("window", size.x, size.y, false, &options);

  for (const bool isSmooth : {false, true})
    for (const bool repeats : {false, true}) {
      const Ogre::SamplerPtr& sampler = samplers[isSmooth][repeats] = Ogre::TextureManager::getSingleton().createSampler();
      const Ogre::FilterOptions filter = isSmooth ? Ogre::FO_LINEAR : Ogre::FO_POINT;
      sampler->setFiltering(filter, filter, isSmooth ? Ogre::FO_POINT : Ogre::FO_NONE);
      sampler->setAddressingMode(repeats ? Ogre::TAM_WRAP : Ogre::TAM_CLAMP);
    }

  constexpr int side = 64;
  std::array<std::uint32_t, side * side> pixels;
  for (int i = 0; i < side * side; ++i) {
    const float distance = glm::length(vec2(i % side, i / side) + 0.5f - side * 0.5f) / (side * 0.5f);
    const float strength = glm::smoothstep(1.0f, 0.25f, distance);
    pixels[i] = 0x01010101u * static_cast<std::uint32_t>(strength * 255);
  }
  spot = {.texture = MakeTexture(side, side, Ogre::PF_BYTE_RGBA, 0, Ogre::TU_STATIC_WRITE_ONLY), .sampler = samplers[1][0]};
  Write(spot.texture, Ogre::PF_BYTE_RGBA, reinterpret_cast<const std::uint8_t*>(pixels.data()), 0, side);
}

Card::Inside::~Inside() {
  // All that OGRE made goes before OGRE.
  Forget();
  spot = {};
  boneSheet.reset();
  shaders.clear();
  quads = {};
  quadCorners.reset();
  for (auto& pair : samplers)
    for (Ogre::SamplerPtr& sampler : pair) sampler.reset();
  root.reset();
}

Shader Card::Inside::Load(Form form) {
  std::string head = "#version 330 core\n", words = "form";
  for (std::size_t bit = 0; bit < Forms::Words.size(); ++bit) {
    if (!(form >> bit & 1)) continue;
    head.append("#define ").append(Forms::Words[bit]).append("\n");
    words.append(" ").append(Forms::Words[bit]);
  }
  const auto make = [&](Ogre::GpuProgramType type, const std::string& source) {
    const Ogre::HighLevelGpuProgramPtr program = Ogre::HighLevelGpuProgramManager::getSingleton().createProgram(
        words + (type == Ogre::GPT_VERTEX_PROGRAM ? " vertices" : " pixels"), Ogre::RGN_INTERNAL, "glsl", type);
    program->setSource(head + source);
    program->load();
    if (program->hasCompileError()) throw DisplayError("The graphics card refuses the program " + words + ".");
    return program;
  };
  const bool isMesh = form & Forms::Mesh, isAtCorners = form & Forms::Corners;
  const std::string light = form & Forms::World ? Shaders::Light : "";
  Shader shader;
  shader.vertex = make(Ogre::GPT_VERTEX_PROGRAM, (isAtCorners ? light : "") + (isMesh ? Shaders::MeshVertex : Shaders::QuadVertex));
  shader.fragment = make(Ogre::GPT_FRAGMENT_PROGRAM, (isAtCorners ? "" : light) + (isMesh ? Shaders::MeshFragment : Shaders::QuadFragment));
  shader.vertexValues = shader.vertex->createParameters();
  if (form & Forms::Skinned) shader.vertexValues->setNamedConstant("bones", BonesUnit);
  shader.fragmentValues = shader.fragment->createParameters();
  return shader;
}

// One program in a frame: each takes a millisecond, but the first after a rest twenty.
void Card::Inside::RestCompiler() {
  if (!isCompilerAwake || frame < lastCompilation + FramesToCompile) return;
  const auto next = std::ranges::find_if(Forms::Usual, [this](Form form) { return !shaders.contains(form); });
  if (next != Forms::Usual.end()) {
    shaders[*next] = Load(*next);
    return;
  }
  isCompilerAwake = false;
  if (driver.ReleaseCompiler) driver.ReleaseCompiler();
  Device::ReturnCode("libLLVM");  // what many drivers compile with: 45 MB
}

void Card::Resize(glm::ivec2 size, int bar) {
  // OGRE follows only windows that it opened itself.
  struct Window : Ogre::RenderWindow {
    static void Stretch(Ogre::RenderWindow& window, glm::ivec2 size) {
      window.*(&Window::mWidth) = size.x;
      window.*(&Window::mHeight) = size.y;
    }
  };
  Window::Stretch(*inside->window, {size.x + 2 * bar, size.y});
  inside->bar = bar;
}

void Card::Begin(const DrawResources& resources, std::span<const Picture::Vertex> world, std::span<const Picture::Vertex> canvas,
                 std::span<const Picture::Vertex> painter, std::span<const Picture::Bone> bones) {
  if (inside->resources != &resources) inside->Forget();
  inside->resources = &resources;
  if (inside->resourcesVersion != resources.Version()) {
    inside->resourcesVersion = resources.Version();
    std::erase_if(inside->meshes, [&](const auto& mesh) { return !resources.FindMesh(mesh.first); });
    std::erase_if(inside->textures, [&](const auto& texture) { return !resources.FindTexture(texture.first); });
  }
  inside->FillQuads(Stream::World, world);
  inside->FillQuads(Stream::Canvas, canvas);
  inside->FillQuads(Stream::Painter, painter);
  inside->FillBones(bones);
  ++inside->frame;
  inside->waitingTriangles = 0;
  inside->shader = nullptr;
  inside->shown = nullptr;
  Aim(0, {vec2(0), vec2(1)});
  inside->system->_beginFrame();
  if (inside->bar > 0 && inside->stage == inside->window) inside->WipeWindow();
}

void Card::End() {
  // The last texture is finished, and may be gone before the next frame.
  Aim(0, {vec2(0), vec2(1)});
  inside->system->_endFrame();
  if (std::exchange(inside->hasGrown, false)) inside->DropUnseen();
  inside->RestCompiler();
}

Pixels Card::Photograph(const std::function<void()>& paint) {
  Pixels pixels{static_cast<int>(inside->window->getWidth()) - 2 * inside->bar, static_cast<int>(inside->window->getHeight()), {}};
  const Ogre::TexturePtr film = MakeTexture(pixels.width, pixels.height, Ogre::PF_BYTE_RGBA, 0, Ogre::TU_RENDERTARGET, inside->samples);
  {
    const std::shared_ptr<void> back(nullptr, [this](void*) {
      inside->stage = inside->window;
      inside->viewport = nullptr;
    });
    inside->stage = film->getBuffer()->getRenderTarget();
    paint();
    inside->stage->swapBuffers();
  }

  pixels.bytes.resize(std::size_t(pixels.width) * pixels.height * 4);
  film->getBuffer()->blitToMemory(Ogre::PixelBox(pixels.width, pixels.height, 1, Ogre::PF_BYTE_RGBA, pixels.bytes.data()));
  for (std::size_t i = 3; i < pixels.bytes.size(); i += 4) pixels.bytes[i] = 255;
  return pixels;
}

void Card::Inside::Forget() {
  meshes.clear();
  textures.clear();
  resources = nullptr;
  resourcesVersion = 0;
}

// What was seen longest ago goes first.
void Card::Inside::DropUnseen() {
  std::map<std::uint64_t, std::size_t, std::greater<>> bytesByLastFrame;
  for (const auto& [id, mesh] : meshes) bytesByLastFrame[mesh.stay.lastFrame] += mesh.stay.bytes;
  for (const auto& [id, texture] : textures) bytesByLastFrame[texture.stay.lastFrame] += texture.stay.bytes;
  bytesByLastFrame.erase(frame);
  std::size_t unseen = 0;
  const auto tooMuch = std::ranges::find_if(bytesByLastFrame, [&](const auto& each) {
    return (unseen += each.second) > MostUnseenBytes || each.first + FramesToRemember < frame;
  });
  if (tooMuch == bytesByLastFrame.end()) return;
  const auto goes = [&](const auto& each) { return each.second.stay.bytes > 0 && each.second.stay.lastFrame <= tooMuch->first; };
  std::erase_if(meshes, goes);
  std::erase_if(textures, goes);
}

void Card::Inside::WipeWindow() {
  viewport->setDimensions(0, 0, 1, 1);
  system->_setViewport(viewport);
  system->clearFrameBuffer(Ogre::FBT_COLOUR, Ogre::ColourValue::Black);
}

Mesh* Card::Inside::Find(MeshId id, int level) {
  const DrawResources::MeshEntry* entry = resources->FindMesh(id);
  if (!entry) return nullptr;
  MeshLevels& held = meshes[id];
  if (held.version != entry->version) held = {.version = entry->version};
  held.stay.lastFrame = frame;
  std::optional<Mesh>& mesh = held.levels[level];
  if (!mesh) {
    const MeshShape* shape = entry->shape.get();
    for (int i = 0; i < level && level != HullLevel; ++i) shape = shape->small.get();
    mesh = level == HullLevel ? MakeMesh(Shapes::HullOf(*shape)) : MakeMesh(*shape);
    held.stay.bytes += BytesOf(*mesh);
    hasGrown = true;
  }
  return mesh->vertices ? &*mesh : nullptr;
}

const Texture* Card::Inside::Find(TextureId id) {
  if (id == 0) return &none;
  if (id == Spot) return &spot;
  const DrawResources::TextureEntry* entry = resources->FindTexture(id);
  if (!entry || entry->source.width <= 0 || entry->source.height <= 0) return nullptr;
  const TextureSource& source = entry->source;
  if (source.kind == TextureSource::Kind::Circles) return &none;
  Texture& texture = textures[id];
  const bool isNew = texture.version != entry->version;
  if (isNew) {
    texture = {.version = entry->version, .sampler = samplers[source.smooth][source.repeat]};
    if (source.kind == TextureSource::Kind::Target)
      texture.texture = MakeTexture(source.width, source.height, Ogre::PF_BYTE_RGBA, 0, Ogre::TU_RENDERTARGET, samples);
    if (source.kind == TextureSource::Kind::Image) {
      texture.texture =
          MakeTexture(source.width, source.height, Ogre::PF_BYTE_RGBA, source.smooth ? ImageLevels : 0, Ogre::TU_STATIC_WRITE_ONLY);
      texture.stay.bytes = std::size_t{4} * source.width * source.height;
      hasGrown = true;
    }
  }
  texture.stay.lastFrame = frame;
  // Pixels that cannot be made are not asked for again in every frame.
  if ((std::exchange(texture.pixelsVersion, entry->pixelsVersion) != entry->pixelsVersion || isNew) && source.read) {
    shown = nullptr;
    source.kind == TextureSource::Kind::Glyphs ? UploadGlyphs(texture, source) : UploadImage(texture, source);
  }
  return texture.texture ? &texture : nullptr;
}

void Card::Inside::FillQuads(Stream stream, std::span<const Picture::Vertex> vertices) {
  QuadStream& store = quads[static_cast<int>(stream)];
  if (vertices.empty()) return;
  if (!store.layout) {
    store.layout = std::make_unique<Ogre::VertexData>();
    Ogre::VertexDeclaration& layout = *store.layout->vertexDeclaration;
    layout.addElement(0, offsetof(Picture::Vertex, position), Ogre::VET_FLOAT3, Ogre::VES_POSITION);
    layout.addElement(0, offsetof(Picture::Vertex, uv), Ogre::VET_FLOAT2, Ogre::VES_TEXTURE_COORDINATES, 0);
    layout.addElement(0, offsetof(Picture::Vertex, grow), Ogre::VET_FLOAT2, Ogre::VES_TEXTURE_COORDINATES, 1);
    layout.addElement(0, offsetof(Picture::Vertex, colour), Ogre::VET_UBYTE4_NORM, Ogre::VES_DIFFUSE);
  }
  store.vertices = &store.data.Write(vertices, frame, *store.layout, FrameData::Vertices);
  store.vertices->vertexCount = vertices.size();

  if (quadRoom >= vertices.size() / 4) return;
  quadRoom = std::bit_ceil(vertices.size() / 4);
  std::vector<std::uint32_t> corners;
  for (std::uint32_t i = 0; i < quadRoom; ++i)
    for (const std::uint32_t corner : {0, 1, 2, 0, 2, 3}) corners.push_back(i * 4 + corner);
  quadCorners = MakeIndices(corners);
}

void Card::Inside::FillBones(std::span<const Picture::Bone> bones) {
  if (bones.empty()) return;
  if (!boneSheet || boneSheet->getHeight() < bones.size())
    boneSheet = MakeTexture(3, std::bit_ceil(bones.size()), Ogre::PF_FLOAT32_RGBA, 0, Ogre::TU_DYNAMIC_WRITE_ONLY);
  Write(boneSheet, Ogre::PF_FLOAT32_RGBA, reinterpret_cast<const std::uint8_t*>(bones.data()), 0, bones.size());
  system->_setTexture(BonesUnit, true, boneSheet);
  system->_setSampler(BonesUnit, *samplers[0][0]);
  // A picture that comes to the card takes the unit that was used last, and must not push the bones out of theirs.
  system->_setTexture(0, true, spot.texture);
}

bool Card::Aim(TextureId target, const Rect& area) {
  Ogre::RenderTarget* place = inside->stage;
  if (target != 0) {
    const TextureSource* source = inside->resources->Texture(target);
    const Texture* texture = source && source->kind == TextureSource::Kind::Target ? inside->Find(target) : nullptr;
    if (!texture) return false;
    place = texture->texture->getBuffer()->getRenderTarget();
  }
  // A texture with smooth edges is finished by this, before anything shows it.
  if (inside->viewport && inside->viewport->getTarget() != place && inside->viewport->getTarget() != inside->window)
    inside->viewport->getTarget()->swapBuffers();
  if (place->getNumViewports() == 0) place->addViewport(nullptr);
  inside->viewport = place->getViewport(0);
  float left = area.min.x, width = area.Size().x;
  if (place == inside->window && inside->bar > 0) {
    const float whole = place->getWidth(), between = whole - 2 * inside->bar;
    constexpr float spare = 0.25f;  // OGRE rounds down to whole pixels
    left = (inside->bar + left * between + spare) / whole;
    width = (width * between + spare) / whole;
  }
  inside->viewport->setDimensions(left, 1 - area.max.y, width, area.Size().y);
  inside->system->_setViewport(inside->viewport);
  inside->usedRules.reset();  // which side is the front depends on the target
  return true;
}

glm::ivec2 Card::ViewportSize() const { return {inside->viewport->getActualWidth(), inside->viewport->getActualHeight()}; }

void Card::Wipe(bool colour, const Colour& background) {
  inside->system->clearFrameBuffer(
      colour ? Ogre::FBT_COLOUR | Ogre::FBT_DEPTH : Ogre::FBT_DEPTH,
      Ogre::ColourValue(background.r * background.a, background.g * background.a, background.b * background.a, background.a));
}

void Card::Surround(const Surroundings& surroundings) {
  inside->surroundings = surroundings;
  if (inside->viewport->getTarget()->requiresTextureFlipping())
    for (int column = 0; column < 4; ++column) inside->surroundings.toClip[column].y *= -1;
  inside->shader = nullptr;
}

void Card::Inside::Use(Form form, const State& state, const Texture& texture, vec2 sheet) {
  const bool isOther = std::exchange(shader, &shaders[form]) != shader, isAtCorners = form & Forms::Corners;
  if (!shader->vertex) *shader = Load(form);
  if (!std::exchange(shader->isLinked, true)) {
    lastCompilation = frame;
    isCompilerAwake = true;
  }
  const Ogre::GpuProgramParametersSharedPtr& light = isAtCorners ? shader->vertexValues : shader->fragmentValues;
  const vec4 wanted(state.adds ? 0 : 1, sheet, 0);
  if (isOther) {
    system->bindGpuProgram(shader->vertex->_getBindingDelegate());
    system->bindGpuProgram(shader->fragment->_getBindingDelegate());
    Tell(shader->vertexValues, "view", &surroundings.toClip[0][0], 5);
    Tell(light, "scene", &surroundings.eye[0], 6);
    Tell(light, "lights", &surroundings.sky[0], 12);
  }
  const bool isOtherLook = std::exchange(look, wanted) != wanted || isOther;
  if (isOtherLook) Tell(light, "look", &look[0], 1);
  if (isOther || (isOtherLook && isAtCorners))
    system->bindGpuProgramParameters(Ogre::GPT_VERTEX_PROGRAM, shader->vertexValues, Ogre::GPV_ALL);
  if (isOtherLook && !isAtCorners) system->bindGpuProgramParameters(Ogre::GPT_FRAGMENT_PROGRAM, shader->fragmentValues, Ogre::GPV_ALL);

  if (texture.texture && std::exchange(shown, texture.texture.get()) != shown) {
    system->_setTexture(0, true, texture.texture);
    system->_setSampler(0, *texture.sampler);
  }

  const Rules rules{state.depth, state.sides, state.blends, state.showsColour};
  if (std::exchange(usedRules, rules) == rules) return;
  system->_setDepthBufferParams(state.depth != Depth::Ignored, state.depth == Depth::Written, Ogre::CMPF_LESS_EQUAL);
  system->_setCullingMode(state.sides == Sides::Both    ? Ogre::CULL_NONE
                          : state.sides == Sides::Front ? Ogre::CULL_ANTICLOCKWISE
                                                        : Ogre::CULL_CLOCKWISE);
  Ogre::ColourBlendState blend;
  if (state.blends) {
    blend.sourceFactor = blend.sourceFactorAlpha = Ogre::SBF_ONE;
    blend.destFactor = blend.destFactorAlpha = Ogre::SBF_ONE_MINUS_SOURCE_ALPHA;
  }
  blend.writeR = blend.writeG = blend.writeB = blend.writeA = state.showsColour;
  system->setColourBlendState(blend);
}

void Card::Inside::Render(const Ogre::RenderOperation& operation) {
  const std::size_t triangles = operation.indexData->indexCount / 3 * operation.numberOfInstances + TrianglesOfACall;
  if (driver.Nudge && waitingTriangles > 0 && waitingTriangles + triangles > TrianglesOfANudge) {
    driver.Nudge();
    waitingTriangles = 0;
  }
  waitingTriangles += triangles;
  system->_render(operation);
}

void Card::DrawMesh(const State& state, MeshId id, int level, std::span<const DrawList::Instance> instances) {
  Mesh* mesh = inside->Find(id, state.program == Program::Rim ? HullLevel : level);
  const Texture* texture = inside->Find(state.texture);
  if (!mesh || !texture) return;

  Form form = Forms::Mesh | Forms::World;
  if (state.isSkinned) form |= Forms::Skinned;
  if (state.program == Program::LitMesh) form |= state.shading == Picture::Shading::Toon ? Forms::Lit | Forms::Toon : Forms::Lit;
  if (state.program == Program::Rim)
    form |= Forms::Rim | Forms::Corners;
  else if (state.texture == 0)
    form |= level > 0 || state.shading != Picture::Shading::Smooth ? Forms::Corners : Forms::Plain;
  else if (texture->hasHoles && state.depth == Depth::Written)
    form |= Forms::Holes;
  inside->Use(form, state, *texture, vec2(0));
  Ogre::RenderOperation operation;
  operation.vertexData = &mesh->instances.Write(instances, inside->frame, *mesh->vertices, FrameData::Instances);
  operation.indexData = mesh->triangles.get();
  operation.numberOfInstances = instances.size();
  inside->Render(operation);
}

void Card::DrawQuads(const State& state, Stream stream, std::uint32_t first, std::uint32_t count, const std::optional<glm::ivec4>& clip) {
  const Texture* texture = inside->Find(state.texture);
  if (!texture || count == 0) return;
  Form form = (state.program == Program::WorldQuads ? Forms::World : 0) | (state.texture == 0 ? Forms::Plain : 0);
  float spreads = 0, stretch = 1;
  if (const TextureSource* source = inside->resources->Texture(state.texture)) {
    if (source->kind == TextureSource::Kind::Glyphs) {
      form = Forms::Distances;
      spreads = source->width / source->spread;
      stretch = static_cast<float>(source->height) / texture->texture->getHeight();
    }
    if (source->kind == TextureSource::Kind::Circles) form = Forms::Distances | Forms::Circles, spreads = 8;
  }
  inside->Use(form, state, *texture, {spreads, stretch});

  Ogre::IndexData& corners = *inside->quadCorners;
  corners.indexStart = first * 6;
  corners.indexCount = count * 6;
  Ogre::RenderOperation operation;
  operation.vertexData = inside->quads[static_cast<int>(stream)].vertices;
  operation.indexData = &corners;
  if (clip) {
    const int left = inside->viewport->getActualLeft(), top = inside->viewport->getActualTop();
    inside->system->setScissorTest(true, Ogre::Rect(left + clip->x, top + clip->y, left + clip->z, top + clip->w));
  }
  inside->Render(operation);
  if (clip) inside->system->setScissorTest(false);
}

}  // namespace Engine
