#pragma once
// What one camera draws of a picture's world, and in which order: left out what it cannot see, put together what looks alike.
#include <vector>

#include "engine/render/Picture.h"

namespace Engine {

class DrawList {
public:
  // One model as the graphics card takes it.
  struct Instance {
    std::array<vec4, 3> rows;  // of its world matrix
    Colour colour;
    vec4 flash;  // and the bend of the world
    vec4 textureArea;
    vec4 finish;  // how far the fog takes it, its rim light, and where its bones begin
  };

  enum class Way : std::uint8_t {
    Solid,
    Mark,       // painted on the scenery, whatever its shape: only figures hide it
    Rim,        // the line around a model: its colour and width stand in `colour` and `flash`
    Veil,       // only the depth of fading models, so that their insides stay hidden
    FadingRim,  // theirs
    Fading,
    Mixed,
    Quads,  // of the picture's world; `first` and `count` are theirs
  };
  // What models must share to be drawn with one call.
  struct Look {
    MeshId mesh = 0;
    TextureId texture = 0;
    std::uint8_t level = 0;  // 1 to 3 are the mesh's stand-ins for few pixels
    Picture::Shading shading = Picture::Shading::Smooth;
    bool isSkinned = false;
    bool isMirrored = false;
    bool isTwoSided = false;
    bool isLit = false;
    bool adds = false;

    auto operator<=>(const Look&) const = default;
  };
  // Instances, or quads, that are drawn with one call.
  struct Run : Look {
    Way way = Way::Solid;
    std::uint32_t first = 0;
    std::uint32_t count = 0;
  };
  // See-through meshes with an order from here up to 100 more are marks.
  static constexpr std::int32_t FirstOrderOfMarks = -1000;

  void Build(const Picture& picture, const Picture::View& view, float pixelsHigh);

  // Those of solid things and marks come first, then shadows may be laid on the ground, then the rest.
  std::span<const Run> SolidRuns() const { return {runs.data(), solidRuns}; }
  std::span<const Run> OtherRuns() const { return {runs.data() + solidRuns, runs.size() - solidRuns}; }
  std::span<const Instance> Instances() const { return instances; }

private:
  struct Entry {
    bool isBackdrop;
    bool isSmall;
    Look look;
    std::uint32_t item;
  };
  struct Mixed {
    std::int32_t order;
    float distance;
    std::uint32_t number;  // of the item, or of the batch of quads
    bool isQuads;
    std::uint8_t level;
  };

  void Add(const Picture::Item& item, Way way, const Look& look);
  void Sort(const Picture& picture, const Picture::View& view, float pixelsHigh);
  void AddMixed(const Picture& picture);

  std::vector<Entry> solid;
  std::vector<Entry> marks;
  std::vector<Entry> rims;
  std::vector<Entry> fading;
  std::vector<Entry> fadingRims;
  std::vector<Mixed> mixed;
  std::vector<Run> runs;
  std::vector<Instance> instances;
  std::size_t solidRuns = 0;
  Colour lightHue;  // of the view
};

}  // namespace Engine
