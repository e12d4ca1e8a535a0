/*
 * Gives a profile's channel mixer, or one that changes no colour while grading is off.
 */
#include "engine/render/PostProcessing.h"

namespace Engine {

REGISTER(PostProfile)
REGISTER(PostProcessing)

std::array<vec3, 3> PostProfile::Mixer() const {
  if (!grading.Enabled) return {vec3(1, 0, 0), vec3(0, 1, 0), vec3(0, 0, 1)};
  return {grading.Mixer.Red, grading.Mixer.Green, grading.Mixer.Blue};
}

}  // namespace Engine
