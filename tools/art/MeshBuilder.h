#pragma once
// Models are put together from pieces. A piece is shaped, placed, painted and bound, and then added to a larger one:
//
//   MeshBuilder tree;
//   tree.Add(MeshBuilder::Cylinder(0.2f, 1.5f, 6).Paint(bark));
//   tree.Add(MeshBuilder::Ball({2, 1.6f, 2}, 8).Roughen(0.15f, seed).Flat().Paint(dark, light).Move({0, 2, 0}));
//   bundles.AddFile("artassets/meshes/tree.mesh", recipe, [=] { return Engine::WriteMesh(tree.Build()); });
//
// It touches nothing of the running engine, so any thread may build.
#include <functional>

#include "engine/render/MeshFile.h"

namespace Radez::QV::Tools {

using Engine::Colour;
using Engine::vec2;
using Engine::vec3;

class MeshBuilder {
public:
  struct Joint {
    vec3 at;
    float radius;
  };
  struct Weight {
    int bone = 0, otherBone = 0;
    float otherShare = 0;
  };

  // --- Pieces: white and smooth. `sides` go round them. ---
  static MeshBuilder Ball(vec3 size, int sides = 12);                      // about its middle
  static MeshBuilder Box(vec3 size, float bevel = 0);                      // about its middle; without a bevel it is flat
  static MeshBuilder Ring(float radius, float thickness, int sides = 16);  // lies about its middle
  static MeshBuilder Capsule(float radius, float height, int sides = 10);  // these three stand on the ground
  static MeshBuilder Cylinder(float radius, float height, int sides = 10);
  static MeshBuilder Cone(float radius, float height, int sides = 10);
  // An outline of (radius, height) from the bottom up, turned about the upright axis. A point that is given twice makes an edge.
  static MeshBuilder Lathe(const std::vector<vec2>& outline, int sides = 12);
  // Along a path, closed at both ends; radius 0 makes a tip.
  static MeshBuilder Tube(const std::vector<Joint>& path, int sides = 8);
  // A flat plate of any outline in x and y that does not cross itself, as thick along z.
  static MeshBuilder Plate(const std::vector<vec2>& outline, float thickness);
  // Any surface: `place` is asked for (0, 0) to (1, 1), which are its texture coordinates. Seen from the front x runs right and y up.
  static MeshBuilder Sheet(int columns, int rows, const std::function<vec3(vec2)>& place);

  // Looks along z and so many degrees down, with the game's usual angle, on any phone.
  struct Eye {
    vec3 at;
    float pitch;
  };
  // Half of a ball, stretched: as a lathe of seven sides or more makes it.
  struct Dome {
    vec3 foot, radii;
  };

  // --- Shaping: each acts on all that it holds. ---
  MeshBuilder& Move(vec3 offset);
  MeshBuilder& Turn(vec3 degrees);
  MeshBuilder& Scale(vec3 factors);  // a negative one mirrors
  MeshBuilder& Scale(float factor) { return Scale(vec3(factor)); }
  MeshBuilder& Transform(const Engine::mat4& matrix);
  MeshBuilder& Warp(const std::function<vec3(vec3)>& place);  // it is smooth afterwards
  MeshBuilder& Roughen(float reach, std::uint32_t seed);      // moves every corner a little, as for rocks and crowns
  MeshBuilder& Flat();                                        // every triangle shows as a facet
  MeshBuilder& Smooth();                                      // no edges: corners at one place share their normal
  MeshBuilder& InsideOut();
  MeshBuilder& KeepTriangles(const std::function<bool(vec3 corner, vec3 facing)>& isWanted);
  // Only what is solid and seen by one of them, and all that is not solid. Without a graphics card each triangle costs, also where others
  // hide it.
  MeshBuilder& KeepSeen(const std::vector<Eye>& eyes);
  // Without the triangles that lie inside one of the domes, and so are never seen.
  MeshBuilder& CutOutDomes(const std::vector<Dome>& domes);

  // --- Looks ---
  MeshBuilder& Paint(const Colour& colour);
  MeshBuilder& Paint(const Colour& bottom, const Colour& top);
  MeshBuilder& Paint(const std::function<Colour(const Engine::MeshVertex&)>& colour);
  MeshBuilder& Glow(float amount = 1);  // keeps its colour in any light: lanterns, eyes, crystals
  MeshBuilder& Unlined();               // without the material's outline, as all that glows
  MeshBuilder& Lined();                 // with it after all: a face that stays bright
  MeshBuilder& UseMaterial(int place);  // among the renderer's; at first 0

  // --- Bones, by their place in the list that Build gets ---
  MeshBuilder& Bind(int bone);
  // Across a joint: up to `from` it follows the bone, beyond `to` the other, and both in between.
  MeshBuilder& Bind(int bone, int otherBone, vec3 from, vec3 to);
  MeshBuilder& Bind(const std::function<Weight(vec3)>& weight);

  // --- Putting together ---
  MeshBuilder& Add(const MeshBuilder& piece);
  MeshBuilder& AddTriangle(vec3 a, vec3 b, vec3 c, const Colour& colour = Colour::White);  // a facet, clockwise from its front
  MeshBuilder& AddTriangle(const Engine::MeshVertex& a, const Engine::MeshVertex& b, const Engine::MeshVertex& c);

  int TriangleCount() const { return static_cast<int>(materials.size()); }
  Engine::Bounds Bounds() const;
  // A sub-mesh for each material. Equal vertices become one.
  Engine::MeshData Build(std::vector<Engine::MeshBone> bones = {}) const;
  // For landscapes: also a sub-mesh for each square of the ground, so that a camera draws only those that it sees.
  Engine::MeshData BuildInSquares(float side) const;

private:
  void Look(const Eye& eye, std::vector<bool>& isSeen) const;
  void Connect(std::uint32_t a, std::uint32_t b, std::uint32_t c);
  void ConnectGrid(std::uint32_t first, int columns, int rows);
  vec3 FaceOf(std::size_t triangle) const;

  std::vector<Engine::MeshVertex> vertices;
  std::vector<std::uint32_t> corners;
  std::vector<std::uint8_t> materials;  // of each triangle
};

bool CrossesItself(const std::vector<vec2>& outline);
// The triangles of an outline that does not cross itself, as places in it; they run round as the outline does.
std::vector<std::array<std::uint32_t, 3>> Triangulate(const std::vector<vec2>& outline);

}  // namespace Radez::QV::Tools
