#pragma once
// The meshes and textures that pictures refer to by number. They live here as our own data, with or without a window; a window
// takes over what changed when it next draws, and lets go of what was removed.
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/maths/Bounds.h"
#include "engine/maths/Colour.h"
#include "engine/maths/Vectors.h"

namespace Engine {

using MeshId = std::uint32_t;     // 0 is no mesh: nothing is drawn
using TextureId = std::uint32_t;  // 0 is no texture: plain white

// Red, green, blue and alpha from the lowest byte up, as vertices hold them.
using PackedColour = std::uint32_t;
PackedColour Pack(const Colour& colour);
Colour Unpacked(PackedColour colour);

struct MeshVertex {
  vec3 position;
  vec3 normal;
  vec2 uv;
  PackedColour colour = 0xffffffff;
  // It follows two bones; the other one by so many 255ths.
  std::uint8_t bone = 0, otherBone = 0, otherShare = 0;
  std::uint8_t glow = 0;  // by so many 255ths it keeps its colour in any light; an odd number also leaves out its outline

  bool IsLined() const { return glow % 2 == 0; }
};

struct MeshShape {
  std::vector<MeshVertex> vertices;
  std::vector<std::uint32_t> triangles;    // clockwise as seen from the front
  std::shared_ptr<const MeshShape> small;  // stands in where the mesh covers few pixels, and may have one itself; or none
};
Bounds BoundsOf(std::span<const MeshVertex> vertices);

struct TextureSource {
  enum class Kind : std::uint8_t {
    Image,   // four bytes a pixel: red, green, blue, alpha (not multiplied into the colours)
    Glyphs,  // one byte a pixel: the distance to the edge of a letter (Font)
    // Without pixels, and exact at every size: a disc about (1/4, 1/4) and the line around one about (3/4, 1/4), with an eighth of the
    // texture as their radius. `grow` and `soft` of the vertices are parts of that radius.
    Circles,
    Target,  // has no pixels of its own: cameras draw into it
  };
  // Whole rows, the top one first.
  struct Rows {
    std::span<const std::uint8_t> pixels;
    int first = 0;
    std::shared_ptr<const void> keeper;  // of pixels that were made for this one reading
  };

  int width = 0;
  int height = 0;
  Kind kind = Kind::Image;
  bool smooth = true;   // blends between pixels; off keeps them square
  bool repeat = false;  // beyond 0..1 the picture begins anew, else its edge goes on
  float spread = 1;     // for glyphs: pixels from the edge to where its distance is no longer known
  // Gives the pixels, at the earliest when something first shows the texture, so that images are decoded only when they are seen.
  // After a change only the rows that differ are needed, unless all are wanted. Rows without a keeper must stay until the next call.
  // An image that was not seen for long may be asked for again.
  std::function<Rows(bool all)> read;

  static TextureSource Image(int width, int height, std::vector<std::uint8_t> pixels);
};

class DrawResources {
public:
  MeshId AddMesh(std::shared_ptr<const MeshShape> shape);
  void ChangeMesh(MeshId id, std::shared_ptr<const MeshShape> shape);
  void RemoveMesh(MeshId id);
  const MeshShape* Mesh(MeshId id) const;  // none when it was removed
  Bounds MeshBounds(MeshId id) const;

  TextureId AddTexture(TextureSource source);
  void ChangeTexture(TextureId id, TextureSource source);
  void TouchTexture(TextureId id);  // its pixels changed, nothing else
  void RemoveTexture(TextureId id);
  const TextureSource* Texture(TextureId id) const;

  // For the drawing half: numbers are never used twice, and a version grows with every change.
  struct MeshEntry {
    std::shared_ptr<const MeshShape> shape;
    std::uint32_t version = 0;
    Bounds bounds;
  };
  struct TextureEntry {
    TextureSource source;
    std::uint32_t version = 0;        // of the source
    std::uint32_t pixelsVersion = 0;  // of the pixels in it
  };
  const MeshEntry* FindMesh(MeshId id) const;  // none when it was removed
  const TextureEntry* FindTexture(TextureId id) const;
  std::uint32_t Version() const { return version; }  // nothing has changed while this stays

private:
  std::unordered_map<MeshId, MeshEntry> meshes;
  std::unordered_map<TextureId, TextureEntry> textures;
  MeshId lastMesh = 0;
  TextureId lastTexture = 0;
  std::uint32_t version = 0;
};

}  // namespace Engine
