#pragma once
// Figures of smooth pieces on bones. They are written as content, so that a look at one tells how to make one by hand.
#include <string>
#include <vector>

#include "engine/maths/Vectors.h"
#include "tools/art/Looks.h"
#include "tools/art/Monster.h"

namespace Radez::QV::Tools {

using Engine::vec3;

class Figure {
public:
  struct Piece {
    std::string shape;  // of a MeshRenderer: Sphere, Capsule, Box
    Colour colour;
    vec3 at, size, turn{0};
  };

  explicit Figure(std::string name, vec3 at = vec3(0)) : name(std::move(name)), at(at) {}
  Figure& Bone(std::string name, vec3 at);
  Figure& Add(const std::string& shape, const Colour& colour, vec3 at, vec3 size, vec3 turn = vec3(0));
  // The same on both sides.
  Figure& AddPair(const std::string& shape, const Colour& colour, vec3 right, vec3 size, vec3 turn = vec3(0));

  // As a template that begins as a copy of another: what it can do stands there.
  std::string Write(const std::string& original, float scale = 1) const;

private:
  std::string WriteChildren(const std::string& indent) const;

  std::string name;
  vec3 at;
  std::vector<Piece> pieces;
  std::vector<std::unique_ptr<Figure>> bones;
};

// As high as his row says. The bones are those that weapons and effects are put on.
std::string WriteHero(const std::string& name, const Looks& looks, float height);
std::string WriteMonster(const std::string& name, const Monster& monster, float height);
// By the equipment's type; held at its handle, forwards.
std::string WriteWeapon(const std::string& name, std::uint32_t type, std::uint32_t skinCode);
// An item that lies on the ground, by its colour.
std::string WriteThing(const std::string& name, std::uint32_t code);
// What stands in the town: a building (1), a decoration (2), an infrastructure (3).
std::string WriteTownPiece(const std::string& name, std::uint32_t type, std::uint32_t number);

}  // namespace Radez::QV::Tools
