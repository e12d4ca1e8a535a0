#pragma once
// Portraits and icons are pictures of the figures themselves, so that the two can never differ.
#include "engine/render/ImageFile.h"
#include "engine/render/MeshFile.h"

namespace Radez::QV::Tools::Figures {

struct SnapshotView {
  Engine::vec3 focus{0};
  float reach = 0;                           // from the middle of the picture to its edge; 0: so that all of it fits
  Engine::quat turn{1, 0, 0, 0};             // of the figure; without any, it is seen from the front
  std::span<const Engine::mat4> bones;       // where each stands in the figure; none: at rest
  std::span<const Engine::Pixels> pictures;  // that the materials of the mesh show, from the second on
};

// In two tones with a rim of light and a dark outline, on nothing.
Engine::Pixels TakeSnapshot(const Engine::MeshData& mesh, const SnapshotView& view, int pixelsASide);

}  // namespace Radez::QV::Tools::Figures
