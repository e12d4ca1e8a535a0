#include "engine/render/window/Card.h"

#include <Ogre.h>

#include "engine/data/Log.h"
#include "engine/render/window/card/Programs.h"
#include "engine/render/window/card/Textures.h"

namespace Engine {
namespace {

using OnCard::Form;
namespace Forms = OnCard::Forms;

// Between two nudges. A call costs the driver about as much as so many triangles.
constexpr std::size_t TrianglesOfANudge = 12'000, TrianglesOfACall = 100;

// So many bytes of meshes and images stay on the card although the frame does not show them: the screen before, what is just out of view.
// The game keeps far more loaded, and without a graphics card all this is our own memory.
constexpr std::size_t MostUnseenBytes = 16 << 20;
// What was not seen for so long goes in any case: it belongs to another place.
constexpr std::uint64_t FramesToRemember = 600;

// OGRE's own log: what went wrong goes to ours, the rest nowhere.
struct Listener : Ogre::LogListener {
  void messageLogged(const std::string& message, Ogre::LogMessageLevel level, bool, const std::string&, bool& skip) override {
    if (level >= Ogre::LML_WARNING) Log::Warn("Graphics: {}", message);
    skip = true;
  }
};

}  // namespace

struct Card::Inside {
  Inside(glm::ivec2 size, int samples, const Driver& driver);
  ~Inside();

  void Forget();
  void DropUnseen();
  void WipeWindow();  // with its bars
  void PaintOnto(Ogre::RenderTarget& target, const std::function<void()>& paint);
  void Use(Form form, const State& state, const OnCard::Texture& texture, vec2 sheet);
  void Render(const Ogre::RenderOperation& operation);

  Listener listener;
  std::unique_ptr<Ogre::LogManager> log;
  std::unique_ptr<Ogre::Root> root;
  Ogre::RenderSystem* system = nullptr;
  Ogre::RenderWindow* window = nullptr;
  Ogre::RenderTarget* stage = nullptr;  // the window, or what stands in for it
  Ogre::Viewport* viewport = nullptr;
  const int samples;
  const Driver driver;
  std::size_t waitingTriangles = 0;  // since the last nudge
  int bar = 0;

  const DrawResources* resources = nullptr;
  std::uint32_t resourcesVersion = 0;
  std::uint64_t frame = 0;
  OnCard::Meshes meshes;
  std::optional<OnCard::Textures> textures;
  std::optional<OnCard::Programs> programs;
  std::array<OnCard::Quads, 3> quads;
  OnCard::QuadCorners quadCorners;

  // What OGRE was told last: it looks up and compares a lot before it finds that nothing changed.
  using Rules = std::tuple<Depth, Sides, bool, bool>;
  std::optional<Rules> usedRules;
};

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

  textures.emplace(*system, samples);
  programs.emplace(*system, driver.ReleaseCompiler);
}

Card::Inside::~Inside() {
  // All that OGRE made goes before OGRE.
  Forget();
  textures.reset();
  programs.reset();
  quads = {};
  quadCorners = {};
  root.reset();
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
    std::erase_if(inside->meshes.held, [&](const auto& mesh) { return !resources.FindMesh(mesh.first); });
    std::erase_if(inside->textures->held, [&](const auto& texture) { return !resources.FindTexture(texture.first); });
  }
  const std::array vertices{world, canvas, painter};  // as in Stream
  for (std::size_t stream = 0; stream < vertices.size(); ++stream) {
    inside->quads[stream].Fill(vertices[stream], inside->frame);
    inside->quadCorners.Reserve(vertices[stream].size() / 4);
  }
  inside->textures->ShowBones(bones);
  ++inside->frame;
  inside->waitingTriangles = 0;
  inside->programs->Leave();
  inside->textures->ForgetShown();
  Aim(0, {vec2(0), vec2(1)});
  inside->system->_beginFrame();
  if (inside->bar > 0 && inside->stage == inside->window) inside->WipeWindow();
}

void Card::End() {
  // The last texture is finished, and may be gone before the next frame.
  Aim(0, {vec2(0), vec2(1)});
  inside->system->_endFrame();
  const bool meshesGrew = std::exchange(inside->meshes.hasGrown, false), texturesGrew = std::exchange(inside->textures->hasGrown, false);
  if (meshesGrew || texturesGrew) inside->DropUnseen();
  inside->programs->RestCompiler(inside->frame);
}

Pixels Card::Photograph(const std::function<void()>& paint) {
  Pixels pixels{static_cast<int>(inside->window->getWidth()) - 2 * inside->bar, static_cast<int>(inside->window->getHeight()), {}};
  const Ogre::TexturePtr film =
      OnCard::MakeTexture(pixels.width, pixels.height, Ogre::PF_BYTE_RGBA, 0, Ogre::TU_RENDERTARGET, inside->samples);
  inside->PaintOnto(*film->getBuffer()->getRenderTarget(), paint);
  pixels.bytes.resize(std::size_t(pixels.width) * pixels.height * 4);
  film->getBuffer()->blitToMemory(Ogre::PixelBox(pixels.width, pixels.height, 1, Ogre::PF_BYTE_RGBA, pixels.bytes.data()));
  for (std::size_t i = 3; i < pixels.bytes.size(); i += 4) pixels.bytes[i] = 255;
  return pixels;
}

bool Card::PaintOnto(TextureId target, const std::function<void()>& paint) {
  const TextureSource* source = inside->resources ? inside->resources->Texture(target) : nullptr;
  if (!source || source->kind != TextureSource::Kind::Target) return false;
  const OnCard::Texture* texture = inside->textures->Find(*inside->resources, target, inside->frame);
  if (texture) inside->PaintOnto(*texture->texture->getBuffer()->getRenderTarget(), paint);
  return texture;
}

void Card::Inside::PaintOnto(Ogre::RenderTarget& target, const std::function<void()>& paint) {
  const std::shared_ptr<void> back(nullptr, [this](void*) {
    stage = window;
    viewport = nullptr;
  });
  stage = &target;
  paint();
  stage->swapBuffers();
}

void Card::Inside::Forget() {
  meshes.held.clear();
  textures->held.clear();
  resources = nullptr;
  resourcesVersion = 0;
}

// What was seen longest ago goes first.
void Card::Inside::DropUnseen() {
  std::map<std::uint64_t, std::size_t, std::greater<>> bytesByLastFrame;
  for (const auto& [id, mesh] : meshes.held) bytesByLastFrame[mesh.stay.lastFrame] += mesh.stay.bytes;
  for (const auto& [id, texture] : textures->held) bytesByLastFrame[texture.stay.lastFrame] += texture.stay.bytes;
  bytesByLastFrame.erase(frame);
  std::size_t unseen = 0;
  const auto tooMuch = std::ranges::find_if(bytesByLastFrame, [&](const auto& each) {
    return (unseen += each.second) > MostUnseenBytes || each.first + FramesToRemember < frame;
  });
  if (tooMuch == bytesByLastFrame.end()) return;
  const auto goes = [&](const auto& each) { return each.second.stay.bytes > 0 && each.second.stay.lastFrame <= tooMuch->first; };
  std::erase_if(meshes.held, goes);
  std::erase_if(textures->held, goes);
}

void Card::Inside::WipeWindow() {
  viewport->setDimensions(0, 0, 1, 1);
  system->_setViewport(viewport);
  system->clearFrameBuffer(Ogre::FBT_COLOUR, Ogre::ColourValue::Black);
}

bool Card::Aim(TextureId target, const Rect& area) {
  Ogre::RenderTarget* place = inside->stage;
  if (target != 0) {
    const TextureSource* source = inside->resources->Texture(target);
    const bool isTarget = source && source->kind == TextureSource::Kind::Target;
    const OnCard::Texture* texture = isTarget ? inside->textures->Find(*inside->resources, target, inside->frame) : nullptr;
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
  Surroundings view = surroundings;
  if (inside->viewport->getTarget()->requiresTextureFlipping())
    for (int column = 0; column < 4; ++column) view.toClip[column].y *= -1;
  inside->programs->Surround(view);
}

void Card::Inside::Use(Form form, const State& state, const OnCard::Texture& texture, vec2 sheet) {
  programs->Use(form, state.adds, sheet, frame);
  textures->Show(texture);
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
  if (state.program == Program::Rim) level = OnCard::Meshes::HullLevel;
  OnCard::Mesh* mesh = inside->meshes.Find(*inside->resources, id, level, inside->frame);
  const OnCard::Texture* texture = inside->textures->Find(*inside->resources, state.texture, inside->frame);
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
  operation.vertexData = &mesh->instances.Write(instances, inside->frame, *mesh->vertices, OnCard::FrameData::Instances);
  operation.indexData = mesh->triangles.get();
  operation.numberOfInstances = instances.size();
  inside->Render(operation);
}

void Card::DrawQuads(const State& state, Stream stream, std::uint32_t first, std::uint32_t count, const std::optional<glm::ivec4>& clip) {
  const OnCard::Texture* texture = inside->textures->Find(*inside->resources, state.texture, inside->frame);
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

  Ogre::RenderOperation operation;
  operation.vertexData = inside->quads[static_cast<int>(stream)].Vertices();
  operation.indexData = &inside->quadCorners.Of(first, count);
  if (clip) {
    const int left = inside->viewport->getActualLeft(), top = inside->viewport->getActualTop();
    inside->system->setScissorTest(true, Ogre::Rect(left + clip->x, top + clip->y, left + clip->z, top + clip->w));
  }
  inside->Render(operation);
  if (clip) inside->system->setScissorTest(false);
}

}  // namespace Engine
