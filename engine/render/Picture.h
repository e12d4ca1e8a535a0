#pragma once
// What one frame looks like, as plain data. Cameras, canvases, models and particles write it once a frame, after the late updates;
// a Display shows it and changes nothing in it.
//
// Space is x right, y up, z forward; matrices are GLM's and stand left of what they move. Texture coordinates run from (0, 0) at the
// bottom left of a picture to (1, 1). Keep one Picture and call Clear before filling it: its lists then keep their memory.
#include <array>
#include <cstdint>
#include <limits>
#include <span>
#include <vector>

#include "engine/maths/Rect.h"
#include "engine/render/DrawResources.h"

namespace Engine {

struct Picture {
  static Rect Unclipped() { return {vec2(-std::numeric_limits<float>::infinity()), vec2(std::numeric_limits<float>::infinity())}; }

  enum class Wipe : std::uint8_t { Colour, Depth, Nothing };  // colour wipes the depth too
  enum class Blend : std::uint8_t { Mix, Add };

  // What one camera shows. They are drawn in the order of the list: those into textures first, then by depth.
  struct View {
    mat4 toCamera{1};    // from the world into the camera's space, which looks along its z
    mat4 projection{1};  // as glm::perspectiveLH_NO and glm::orthoLH_NO make it, for the aspect of the viewport below
    Wipe wipe = Wipe::Colour;
    Colour background;
    std::uint32_t layers = ~0u;       // bit = layer of what it sees; canvases name their view instead
    std::int32_t camera = 0;          // number of the component that it comes from, by which its canvases find it
    Rect viewport{vec2(0), vec2(1)};  // in parts of the target
    TextureId target = 0;             // a texture to draw into; 0 is the window
    TextureId copy = 0;               // a texture that fills the viewport before all else
    // What red, green and blue of the finished 3D picture take of the old red, green and blue. Canvases keep their colours.
    std::array<vec3, 3> mixer{vec3(1, 0, 0), vec3(0, 1, 0), vec3(0, 0, 1)};
  };

  // A mesh in the world. Solid ones hide each other; the others are drawn after them by order, then from the farthest to the nearest.
  struct Item {
    enum class Surface : std::uint8_t { Solid, Mix, Add };

    mat4 world{1};
    MeshId mesh = 0;
    TextureId texture = 0;
    Colour colour = Colour::White;  // alpha below 1 mixes a solid one too
    vec4 textureArea{1, 1, 0, 0};   // scale and offset of the texture coordinates
    Colour flash;                   // added at the end; black rests
    float visibility = 1;           // fades the whole model without showing its inside
    Colour rimColour;               // the line around a target
    float rimWidth = 0;             // in pixels of a screen 1280 high; 0 is none
    float bend = 0;                 // how far the world falls off with the squared distance from the eye
    std::int32_t order = 0;
    std::uint8_t layer = 0;
    Surface surface = Surface::Solid;
    bool lit = true;
  };

  // The soft dark spot under a figure, on the ground.
  struct Shadow {
    vec3 position{0};
    float radius = 0.5f;
    float strength = 0.35f;
    std::uint8_t layer = 0;
  };

  // A corner of a quad. Four make one, around it; a triangle names its last corner twice.
  struct Vertex {
    vec3 position{0};  // canvas units from the centre of the screen with z = 0, or a place in the world
    vec2 uv{0};
    PackedColour colour = 0xffffffff;
    // Letters and circles only, in parts of the spread of the sheet (Font) or of the radius: how far the edge moves out, and how softly it
    // ends.
    float grow = 0;
    float soft = 0;
  };

  // Quads that look alike and follow each other.
  struct Batch {
    TextureId texture = 0;
    Blend blend = Blend::Mix;
    std::uint8_t layer = 0;   // in the world
    std::uint16_t view = 0;   // on a canvas: the place of its camera in `views`
    std::int32_t order = 0;   // in the world: as for items
    Rect clip = Unclipped();  // on a canvas, in its units
    std::uint32_t first = 0;  // quad
    std::uint32_t count = 0;

    bool LooksLike(const Batch& other) const;
  };

  struct Quads {
    std::vector<Vertex> vertices;
    std::vector<Batch> batches;

    // Room for more quads, four corners each; the batch before takes them when they look alike. Write them before the next call.
    std::span<Vertex> Add(const Batch& look, std::size_t count);
    void Clear();
  };

  struct Light {
    vec3 direction{0.3f, -0.8f, 0.5f};  // where it shines to; with a reach it stands at `position` instead
    vec3 position{0};
    float reach = 0;
    Colour colour = Colour::White;
  };

  struct Fog {
    bool on = false;
    Colour colour;
    float start = 0;
    float end = 0;
  };

  const DrawResources* resources = nullptr;  // what the numbers below mean
  std::vector<View> views;
  std::vector<Item> items;
  std::vector<Shadow> shadows;
  Quads canvas;                             // in final order, from back to front
  Quads world;                              // particles, trails, sprites: a batch is one effect and is sorted among the items as a whole
  std::vector<Light> lights;                // none: a friendly sun
  Colour skyLight{0.55f, 0.57f, 0.63f};     // from above, and
  Colour groundLight{0.42f, 0.38f, 0.40f};  // from below, where no light reaches
  Fog fog;

  void Clear();  // keeps the memory, and `resources`
};

}  // namespace Engine
