#pragma once
// What the card holds of textures, and which of them the programs see.
#include "engine/render/window/card/Meshes.h"

namespace Engine::OnCard {

struct Texture {
  std::uint32_t version = 0;
  std::uint32_t pixelsVersion = 0;
  Ogre::TexturePtr texture;
  Ogre::SamplerPtr sampler;
  bool hasHoles = false;  // pixels that let through what is behind
  Stay stay;              // no bytes for targets and letters: they remain
};

// It lives as long as somebody holds it.
Ogre::TexturePtr MakeTexture(int width, int height, Ogre::PixelFormat format, int levels, int usage, int samples = 0);

class Textures {
public:
  // Where programs find the sheet of bones; the picture is at 0.
  static constexpr int BonesUnit = 1;

  // Those that are drawn into have so many samples a pixel. Ogre must have begun.
  Textures(Ogre::RenderSystem& system, int samples);

  // Made when it is first drawn, and kept up with its source. None when it is gone.
  const Texture* Find(const DrawResources& resources, TextureId id, std::uint64_t frame);
  void Show(const Texture& texture);
  void ShowBones(std::span<const Picture::Bone> bones);
  // Others have told the card what to show since.
  void ForgetShown() { shown = nullptr; }

  std::unordered_map<TextureId, Texture> held;
  bool hasGrown = false;  // since somebody asked

private:
  Ogre::RenderSystem& system;
  const int samples;
  Ogre::SamplerPtr samplers[2][2];  // smooth, repeating
  Texture none, spot;
  Ogre::TexturePtr boneSheet;  // a row of three pixels for each bone of the frame
  // What OGRE was told last: it looks up and compares a lot before it finds that nothing changed.
  const Ogre::Texture* shown = nullptr;
};

}  // namespace Engine::OnCard
