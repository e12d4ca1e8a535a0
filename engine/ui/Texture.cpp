#include "engine/ui/Texture.h"

#include "engine/core/Single.h"
#include "engine/reactive/Observable.h"

namespace Engine {

REGISTER(Texture)
REGISTER(RenderTexture)

Texture::~Texture() { Remove(); }

void Texture::Remove() {
  Single<DrawResources>().RemoveTexture(id);
  id = 0;
  size = {0, 0};
}

void Texture::Show(TextureSource source) {
  source.smooth = smooth;
  source.repeat = repeat;
  size = {source.width, source.height};
  auto& resources = Single<DrawResources>();
  if (id) return resources.ChangeTexture(id, std::move(source));
  id = resources.AddTexture(std::move(source));
  WhenDestroyed().Subscribe([this] { Remove(); });
}

void Texture::Empty() {
  if (id) Show(TextureSource::Image(1, 1, {0, 0, 0, 0}));
  size = {0, 0};
}

bool Texture::LoadImage(std::span<const std::byte> file) {
  std::optional<Pixels> pixels = DecodeImage(file);
  if (!pixels) return Empty(), false;
  SetPixels(std::move(*pixels));
  return true;
}

void Texture::SetPixels(Pixels pixels) { Show(TextureSource::Image(pixels.width, pixels.height, std::move(pixels.bytes))); }

void Texture::SetPixelsLater(int width, int height, std::function<Pixels()> make) {
  Show({.width = width, .height = height, .read = [make = std::move(make)](bool) -> TextureSource::Rows {
          const auto pixels = std::make_shared<const Pixels>(make());
          return {.pixels = pixels->bytes, .keeper = pixels};
        }});
}

Bytes Texture::EncodePng() const {
  const TextureSource* source = id ? Single<DrawResources>().Texture(id) : nullptr;
  if (!source || !source->read) return {};
  const TextureSource::Rows rows = source->read(true);
  return Engine::EncodePng({size.x, size.y, {rows.pixels.begin(), rows.pixels.end()}});
}

TextureId Texture::Id() {
  // One that is still empty shows nothing, and what it gets later without being asked again.
  if (!id) {
    Show(TextureSource::Image(1, 1, {0, 0, 0, 0}));
    size = {0, 0};
  }
  return id;
}

void RenderTexture::Resize(int newWidth, int newHeight) {
  width = newWidth;
  height = newHeight;
  if (!IsEmpty()) Show({.width = width, .height = height, .kind = TextureSource::Kind::Target});
}

TextureId RenderTexture::Id() {
  if (IsEmpty()) Show({.width = width, .height = height, .kind = TextureSource::Kind::Target});
  return Texture::Id();
}

}  // namespace Engine
