#pragma once
#include <memory>
#include <vector>

#include "engine/physics/Solid.h"

namespace Engine {

class CollisionMesh;

// A collider's shape where it stands in the world: a solid, or the triangles of a mesh, which have no inside.
struct Shape {
  std::vector<vec3> points;
  std::vector<vec4> faces;
  float radius = 0;
  std::shared_ptr<const CollisionMesh> mesh;
  mat4 toWorld, toLocal;
  vec3 min, max;  // the upright box around it

  void Clear();
  void MakeCapsule(vec3 end1, vec3 end2, float withRadius);  // a ball when the ends are one
  // Rounding takes that much off its edges, none off its faces.
  void MakeBox(vec3 centre, vec3 halfSize, quat rotation, float rounded = 0);
  void MakeHull(std::shared_ptr<const CollisionMesh> of, const mat4& place);
  void MakeMesh(std::shared_ptr<const CollisionMesh> of, const mat4& place);

  bool IsNothing() const { return points.empty() && !mesh; }
  Solid AsSolid() const { return {points, radius, faces}; }
};

// Inside: also contacts of a solid that begins too deep inside to be stopped.
std::optional<Contact> Meet(const Solid& moving, const Way& way, const Shape& shape, bool withInside);
std::optional<Contact> MeetRay(vec3 origin, const Way& way, const Shape& shape);
// Where they are nearest, when they are nearer than `distance`. Two meshes never are.
std::optional<Gap> Nearness(const Shape& a, const Shape& b, float distance);

}  // namespace Engine
