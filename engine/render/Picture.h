#pragma once
// What one frame looks like, as plain data. Cameras, canvases, models and particles write it once a frame, after the late updates;
// a Display shows it and changes nothing in it.
//
// Space is x right, y up, z forward; matrices are GLM's and stand left of what they move. Texture coordinates run from (0, 0) at the
// bottom left of a picture to (1, 1). Keep one Picture and call Clear before filling it: its lists then keep their memory.
#include <array>
#include <cstdint>
#include <limits>
#include <optional>
#include <span>
#include <vector>

#include "engine/maths/Rect.h"
#include "engine/render/DrawResources.h"

namespace Engine {

// In the order in which a quad names them.
inline constexpr std::array QuadCorners{vec2(0, 0), vec2(0, 1), vec2(1, 1), vec2(1, 0)};

struct Picture {
  static Rect Unclipped() { return {vec2(-std::numeric_limits<float>::infinity()), vec2(std::numeric_limits<float>::infinity())}; }

  enum class Wipe : std::uint8_t { Colour, Depth, Nothing };  // colour wipes the depth too
  enum class Blend : std::uint8_t { Mix, Add };

  enum class Shading : std::uint8_t {
    Smooth,   // light and fog are reckoned for every pixel
    Corners,  // only at the vertices: far cheaper, for what has many of them
    Toon,     // two tones with a sharp border, and a rim of light
  };

  struct Fog {
    bool on = false;
    Colour colour;
    float start = 0;
    float end = 0;

    bool operator==(const Fog&) const = default;
  };

  // By the direction of the look: level, some way up, some way down.
  struct Sky {
    Colour top, horizon, bottom;

    bool operator==(const Sky&) const = default;
  };

  struct Light {
    vec3 direction{0.3f, -0.8f, 0.5f};  // where it shines to; with a reach it stands at `position` instead
    vec3 position{0};
    float reach = 0;
    Colour colour = Colour::White;
    std::uint32_t layers = ~0u;  // it shines in the views that see one of them

    bool operator==(const Light&) const = default;
  };

  // The time of day and the weather of one view.
  struct Air {
    std::optional<Sky> sky;                   // in place of the background
    std::optional<Light> sun;                 // none: the first light without a reach; without any light, a friendly sun
    Colour skyLight{0.55f, 0.57f, 0.63f};     // from above, and
    Colour groundLight{0.42f, 0.38f, 0.40f};  // from below, where no light reaches
    Fog fog;

    bool operator==(const Air&) const = default;
  };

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
    Air air;

    bool operator==(const View&) const = default;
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
    Colour rimColour;               // the line around it
    float rimWidth = 0;             // in pixels of a screen 1280 high; 0 is none
    float bend = 0;                 // how far the world falls off with the squared distance from the eye
    float rimLight = 0.3f;          // how bright its edge is against the background
    float lightShare = 0;           // how far it takes on the hue of the view's light
    std::uint32_t firstBone = 0;    // in `bones`
    std::uint32_t boneCount = 0;    // 0: it is rigid
    std::int32_t order = 0;
    std::uint8_t layer = 0;
    Surface surface = Surface::Solid;
    Shading shading = Shading::Smooth;
    bool lit = true;
    bool isTwoSided = false;
    bool isFogged = true;
    bool isBackdrop = false;  // the last of what is solid: only what all else leaves of it is filled

    bool operator==(const Item&) const = default;
  };

  // The upper rows of what takes a vertex from where it was shaped to where it is now, in the space of its item.
  using Bone = std::array<vec4, 3>;

  // The soft dark spot under a figure, on the ground.
  struct Shadow {
    vec3 position{0};
    float radius = 0.5f;
    float strength = 0.5f;
    std::uint8_t layer = 0;

    bool operator==(const Shadow&) const = default;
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

    bool operator==(const Vertex&) const = default;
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
    bool operator==(const Batch&) const = default;
  };

  struct Quads {
    std::vector<Vertex> vertices;
    std::vector<Batch> batches;

    // Room for more quads, four corners each; the batch before takes them when they look alike. Write them before the next call.
    std::span<Vertex> Add(const Batch& look, std::size_t count);
    void Clear();
    bool operator==(const Quads&) const = default;
  };

  const DrawResources* resources = nullptr;  // what the numbers below mean
  std::vector<View> views;
  std::vector<Item> items;
  std::vector<Bone> bones;
  std::vector<Shadow> shadows;
  Quads canvas;  // in final order, from back to front
  Quads world;   // particles, trails, sprites: a batch is one effect and is sorted among the items as a whole
  std::vector<Light> lights;

  void Clear();  // keeps the memory, and `resources`
  bool operator==(const Picture&) const = default;
};

}  // namespace Engine
