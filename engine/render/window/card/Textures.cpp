#include "engine/render/window/card/Textures.h"

#include "engine/render/window/Card.h"

namespace Engine::OnCard {
namespace {

constexpr int ImageLevels = 2;  // smaller copies of an image; more would let neighbours on a sheet of sprites run into each other

void Write(const Ogre::TexturePtr& texture, Ogre::PixelFormat format, const std::uint8_t* pixels, int firstRow, int rows, int level = 0) {
  const Ogre::HardwarePixelBufferSharedPtr& buffer = texture->getBuffer(0, level);
  const Ogre::PixelBox box(buffer->getWidth(), rows, 1, format, const_cast<std::uint8_t*>(pixels));
  buffer->blitFromMemory(box, Ogre::Box(0, firstRow, buffer->getWidth(), firstRow + rows));
}

// Colours multiplied by their alpha: so no dark seams come in where a picture ends.
void Multiply(std::span<const std::uint8_t> from, std::vector<std::uint8_t>& to) {
  to.resize(from.size());
  for (std::size_t i = 0; i + 3 < from.size(); i += 4) {
    const unsigned alpha = from[i + 3];
    for (int channel = 0; channel < 3; ++channel) to[i + channel] = (from[i + channel] * alpha + 127) / 255;
    to[i + 3] = alpha;
  }
}

// Half as wide and high, rounded down, but at least a pixel.
Pixels Halved(const Pixels& pixels) {
  Pixels half{std::max(pixels.width / 2, 1), std::max(pixels.height / 2, 1)};
  half.bytes.resize(std::size_t(half.width) * half.height * 4);
  const int right = pixels.width > 1 ? 4 : 0, below = pixels.height > 1 ? 4 * pixels.width : 0;
  std::uint8_t* to = half.bytes.data();
  for (int y = 0; y < half.height; ++y)
    for (int x = 0; x < half.width; ++x) {
      const std::uint8_t* from = &pixels.bytes[4 * (2 * y * pixels.width + 2 * x)];
      for (int channel = 0; channel < 4; ++channel, ++from) *to++ = (from[0] + from[right] + from[below] + from[below + right] + 2) / 4;
    }
  return half;
}

int CountOf(const TextureSource::Rows& rows, int bytesOfARow) { return static_cast<int>(rows.pixels.size()) / bytesOfARow; }

void UploadImage(Texture& texture, const TextureSource& source) {
  const TextureSource::Rows rows = source.read(true);
  if (CountOf(rows, 4 * source.width) != source.height) return;
  Pixels image{source.width, source.height};
  Multiply(rows.pixels, image.bytes);
  for (std::size_t i = 3; i < image.bytes.size() && !texture.hasHoles; i += 4) texture.hasHoles = image.bytes[i] < 128;
  // The smaller copies are made here: a driver without a graphics card would first compile a program for it, in the middle of a frame.
  for (int level = 0; level <= static_cast<int>(texture.texture->getNumMipmaps()); ++level) {
    if (level > 0) image = Halved(image);
    Write(texture.texture, Ogre::PF_BYTE_RGBA, image.bytes.data(), 0, image.height, level);
  }
}

// A sheet of letters fills from the top, and the card holds no more of it than it must.
void UploadGlyphs(Texture& texture, const TextureSource& source) {
  TextureSource::Rows rows = source.read(false);
  if (!texture.texture || rows.first + CountOf(rows, source.width) > static_cast<int>(texture.texture->getHeight())) {
    rows = source.read(true);
    const auto height = static_cast<int>(std::bit_ceil<unsigned>(CountOf(rows, source.width)));
    texture.texture = MakeTexture(source.width, height, Ogre::PF_L8, 0, Ogre::TU_STATIC_WRITE_ONLY);
  }
  if (!rows.pixels.empty()) Write(texture.texture, Ogre::PF_L8, rows.pixels.data(), rows.first, CountOf(rows, source.width));
}

}  // namespace

Ogre::TexturePtr MakeTexture(int width, int height, Ogre::PixelFormat format, int levels, int usage, int samples) {
  auto& manager = Ogre::TextureManager::getSingleton();
  static int number = 0;  // OGRE 14 finds what is drawn into by its name
  const Ogre::TexturePtr texture = manager.createManual("texture" + std::to_string(++number), Ogre::RGN_INTERNAL, Ogre::TEX_TYPE_2D, width,
                                                        height, 1, levels, format, usage, nullptr, false, samples);
  manager.remove(texture);  // OGRE would keep it to the end
  return texture;
}

Textures::Textures(Ogre::RenderSystem& system, int samples) : system(system), samples(samples) {
  for (const bool isSmooth : {false, true})
    for (const bool repeats : {false, true}) {
      const Ogre::SamplerPtr& sampler = samplers[isSmooth][repeats] = Ogre::TextureManager::getSingleton().createSampler();
      const Ogre::FilterOptions filter = isSmooth ? Ogre::FO_LINEAR : Ogre::FO_POINT;
      sampler->setFiltering(filter, filter, isSmooth ? Ogre::FO_POINT : Ogre::FO_NONE);
      sampler->setAddressingMode(repeats ? Ogre::TAM_WRAP : Ogre::TAM_CLAMP);
    }

  constexpr int side = 64;
  std::array<std::uint32_t, side * side> pixels;
  for (int i = 0; i < side * side; ++i) {
    const float distance = glm::length(vec2(i % side, i / side) + 0.5f - side * 0.5f) / (side * 0.5f);
    const float strength = glm::smoothstep(1.0f, 0.25f, distance);
    pixels[i] = 0x01010101u * static_cast<std::uint32_t>(strength * 255);
  }
  spot = {.texture = MakeTexture(side, side, Ogre::PF_BYTE_RGBA, 0, Ogre::TU_STATIC_WRITE_ONLY), .sampler = samplers[1][0]};
  Write(spot.texture, Ogre::PF_BYTE_RGBA, reinterpret_cast<const std::uint8_t*>(pixels.data()), 0, side);
}

const Texture* Textures::Find(const DrawResources& resources, TextureId id, std::uint64_t frame) {
  if (id == 0) return &none;
  if (id == Card::Spot) return &spot;
  const DrawResources::TextureEntry* entry = resources.FindTexture(id);
  if (!entry || entry->source.width <= 0 || entry->source.height <= 0) return nullptr;
  const TextureSource& source = entry->source;
  if (source.kind == TextureSource::Kind::Circles) return &none;
  Texture& texture = held[id];
  const bool isNew = texture.version != entry->version;
  if (isNew) {
    texture = {.version = entry->version, .sampler = samplers[source.smooth][source.repeat]};
    if (source.kind == TextureSource::Kind::Target)
      texture.texture = MakeTexture(source.width, source.height, Ogre::PF_BYTE_RGBA, 0, Ogre::TU_RENDERTARGET, samples);
    if (source.kind == TextureSource::Kind::Image) {
      texture.texture =
          MakeTexture(source.width, source.height, Ogre::PF_BYTE_RGBA, source.smooth ? ImageLevels : 0, Ogre::TU_STATIC_WRITE_ONLY);
      texture.stay.bytes = std::size_t{4} * source.width * source.height;
      hasGrown = true;
    }
  }
  texture.stay.lastFrame = frame;
  // Pixels that cannot be made are not asked for again in every frame.
  if ((std::exchange(texture.pixelsVersion, entry->pixelsVersion) != entry->pixelsVersion || isNew) && source.read) {
    shown = nullptr;
    source.kind == TextureSource::Kind::Glyphs ? UploadGlyphs(texture, source) : UploadImage(texture, source);
  }
  return texture.texture ? &texture : nullptr;
}

void Textures::Show(const Texture& texture) {
  if (!texture.texture || std::exchange(shown, texture.texture.get()) == shown) return;
  system._setTexture(0, true, texture.texture);
  system._setSampler(0, *texture.sampler);
}

void Textures::ShowBones(std::span<const Picture::Bone> bones) {
  if (bones.empty()) return;
  if (!boneSheet || boneSheet->getHeight() < bones.size())
    boneSheet = MakeTexture(3, std::bit_ceil(bones.size()), Ogre::PF_FLOAT32_RGBA, 0, Ogre::TU_DYNAMIC_WRITE_ONLY);
  Write(boneSheet, Ogre::PF_FLOAT32_RGBA, reinterpret_cast<const std::uint8_t*>(bones.data()), 0, bones.size());
  system._setTexture(BonesUnit, true, boneSheet);
  system._setSampler(BonesUnit, *samplers[0][0]);
  // A picture that comes to the card takes the unit that was used last, and must not push the bones out of theirs.
  system._setTexture(0, true, spot.texture);
}

}  // namespace Engine::OnCard
