#pragma once
#include "engine/core/Asset.h"

namespace Engine {

// What happens to a camera's finished picture of the world. The mixer is drawn; the other effects are kept for those who read them.
class PostProfile : public Asset {
public:
  struct Effect {
    FIELDS(Effect, (bool, Enabled), (float, Intensity, 1))
  };
  // What each output colour takes of red, green and blue.
  struct ChannelMixer {
    FIELDS(ChannelMixer, (vec3, Red, 1, 0, 0), (vec3, Green, 0, 1, 0), (vec3, Blue, 0, 0, 1), (int, CurrentEditingChannel))
  };
  struct ColorGrading {
    FIELDS(ColorGrading, (bool, Enabled), (ChannelMixer, Mixer))
  };

  const ColorGrading& Grading() const { return grading; }
  void SetGrading(const ColorGrading& value) { grading = value; }
  std::array<vec3, 3> Mixer() const;

private:
  FIELDS(PostProfile, (Effect, depthOfField), (Effect, antialiasing), (Effect, bloom), (Effect, vignette), (ColorGrading, grading))
};

// Beside a camera. Code that changes a profile takes a duplicate: the asset is shared.
class PostProcessing : public Component {
  FIELDS(PostProcessing, (Ref<PostProfile>, profile))

public:
  const Ref<PostProfile>& Profile() const { return profile; }
  void SetProfile(const Ref<PostProfile>& value) { profile = value; }
};

}  // namespace Engine
