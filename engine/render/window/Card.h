#pragma once
// The graphics card as the painter needs it: what it holds of meshes and textures, the few ways in which it draws, and its targets.
// Behind it stands OGRE, of which only its source knows. A GL context must be current.
#include <memory>
#include <span>

#include "engine/render/ImageFile.h"
#include "engine/render/window/DrawList.h"

namespace Engine {

class Card {
public:
  enum class Program : std::uint8_t { LitMesh, FlatMesh, Rim, WorldQuads, CanvasQuads };
  enum class Sides : std::uint8_t { Front, Back, Both };
  enum class Depth : std::uint8_t { Ignored, Tested, Written };

  struct State {
    Program program = Program::CanvasQuads;
    TextureId texture = 0;
    Depth depth = Depth::Ignored;
    Sides sides = Sides::Both;
    bool blends = true;
    bool adds = false;        // light on top of what is there
    bool showsColour = true;  // off: only the depth is written
    Picture::Shading shading = Picture::Shading::Smooth;
    bool isSkinned = false;
  };

  // What the programs know of a view, in the order in which they read it.
  struct Surroundings {
    mat4 toClip{1};
    vec4 eye{0};  // and how high a pixel is in clip space, for rims
    std::array<vec4, 3> mixer;
    vec4 fog{0};       // colour and whether it is on
    vec4 fogDepth{0};  // start, one by its length, and the viewport's height by its width
    vec4 sky{0}, ground{0};
    vec4 sunDirection{0}, sunColour{0};
    std::array<vec4, 8> lamps{};  // place and reach, then colour, of four
  };

  static constexpr TextureId Spot = ~0u;  // a soft round one

  // What OGRE does not say to the driver.
  struct Driver {
    // Without a graphics card it sorts triangles on our thread and fills them on others, which would stand idle until the frame's end. This
    // sets them to work on what has come so far. A real card needs none.
    void (*Nudge)() = nullptr;
    // Its compiler keeps megabytes for the next program. It makes them anew when one comes.
    void (*ReleaseCompiler)() = nullptr;
  };

  Card(glm::ivec2 size, int samples, const Driver& driver);
  ~Card();

  // Of the picture. The window is wider by a black bar on either side.
  void Resize(glm::ivec2 size, int bar);
  // Takes over what changed since the last frame, and the frame's quads and bones.
  void Begin(const DrawResources& resources, std::span<const Picture::Vertex> world, std::span<const Picture::Vertex> canvas,
             std::span<const Picture::Vertex> painter, std::span<const Picture::Bone> bones);
  void End();
  // What comes of painting a frame. It is painted into a picture of its own: in the window edges become smooth only when it is shown.
  Pixels Photograph(const std::function<void()>& paint);
  // Into this target in place of the window. False when there is none of the number.
  bool PaintOnto(TextureId target, const std::function<void()>& paint);

  // Sets the target for what follows. False when the texture is gone. The viewport is in parts of the target.
  bool Aim(TextureId target, const Rect& viewport);
  glm::ivec2 ViewportSize() const;
  void Wipe(bool colour, const Colour& background);
  void Surround(const Surroundings& surroundings);

  enum class Stream : std::uint8_t { World, Canvas, Painter };
  void DrawMesh(const State& state, MeshId mesh, int level, std::span<const DrawList::Instance> instances);
  // The clip is in pixels from the top left of the viewport; none: the whole viewport.
  void DrawQuads(const State& state, Stream stream, std::uint32_t first, std::uint32_t count, const std::optional<glm::ivec4>& clip = {});

private:
  struct Inside;
  std::unique_ptr<Inside> inside;
};

}  // namespace Engine
