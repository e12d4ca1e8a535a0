#pragma once
#include "engine/animation/BoneMotion.h"
#include "engine/render/ImageFile.h"
#include "engine/render/MeshFile.h"

namespace Radez::QV::Tools {

// The material 0 of its mesh is plain; each further one shows one of the pictures, which repeat.
struct DeliveredModel {
  // With one plain material: each vertex takes on the colour that its picture has there.
  Engine::MeshData PaintedOnVertices() const;

  Engine::MeshData mesh;
  std::vector<Engine::Pixels> pictures;
};
Engine::Colour ColourAt(const Engine::Pixels& picture, Engine::vec2 uv);
// Raises a FormatError that names the file, unless the game can show it.
void CheckDeliveredPicture(std::span<const std::byte> png, const std::string& file);

// All triangles of an artist's ".glb" as one mesh, with the colours and textures of their materials. Of a skin it takes the bones by their
// names, and the two strongest for each vertex; what hangs below a joint without a skin follows that joint. A part without normals
// is smooth where its triangles share corners. What cannot be read raises a FormatError that names the file.
DeliveredModel ReadDeliveredModel(std::span<const std::byte> glb, const std::string& file);

// Its animations, by their names. What a joint does is counted from its rest and in the model's own axes, however the joint is turned.
std::vector<Engine::BoneMotion> ReadDeliveredMotions(std::span<const std::byte> glb, const std::string& file);

}  // namespace Radez::QV::Tools
