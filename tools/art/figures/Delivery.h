#pragma once
// What an artist delivers as a .glb file. Its joints go by the names of the rig's bones, however they are turned at rest. What is wrong
// with it raises a FormatError that names the file.
#include "engine/animation/BoneMotion.h"
#include "engine/render/MeshFile.h"
#include "tools/art/figures/Rig.h"

namespace Radez::QV::Tools::Figures {

// All its meshes as one, painted at their corners with the colours of vertices, materials and textures. The rig's bones move to where
// the file has them.
Engine::MeshData ReadDeliveredFigure(const Bytes& glb, const std::string& file, Rig& rig);

// Its animations, by their names.
std::vector<Engine::BoneMotion> ReadDeliveredMotions(const Bytes& glb, const std::string& file, const Rig& rig);

}  // namespace Radez::QV::Tools::Figures
