#pragma once
#include "engine/animation/BoneMotion.h"
#include "engine/render/MeshFile.h"

namespace Radez::QV::Tools {

// All triangles of an artist's ".glb" as one mesh, in the colours of their vertices and materials. Of a skin it takes the bones by their
// names, and the two strongest for each vertex. What cannot be read raises a FormatError that names the file.
Engine::MeshData ReadDeliveredModel(std::span<const std::byte> glb, const std::string& file);

// Its animations, by their names. What a joint does is counted from its rest and in the model's own axes, however the joint is turned.
std::vector<Engine::BoneMotion> ReadDeliveredMotions(std::span<const std::byte> glb, const std::string& file);

}  // namespace Radez::QV::Tools
