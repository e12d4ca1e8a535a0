// Pictures among the built-in resources: "Icons/gold" is Icons/gold.png, as a texture or as a sprite that shows all of it.
#include "engine/data/content/BuiltIn.h"
#include "engine/render/ImageFile.h"
#include "engine/ui/Sprite.h"

namespace Engine {
namespace {

Ref<Texture> AddTexture(Bytes file, AssetSet& set, bool repeats = false) {
  const std::optional<glm::ivec2> size = ImageSize(file);
  if (!size || std::max(size->x, size->y) > MostPixelsASide) throw FormatError("", "this is no picture, or one too large");
  auto texture = std::make_unique<Texture>();
  texture->SetRepeat(repeats);
  // Most pictures of a template are never seen in a run: they are decoded when something shows them.
  texture->SetPixelsLater(size->x, size->y, [size = *size, file = std::move(file)] {
    std::optional<Pixels> pixels = DecodeImage(file);
    if (pixels) return std::move(*pixels);
    return Pixels{size.x, size.y, std::vector<std::uint8_t>(std::size_t{4} * size.x * size.y)};
  });
  return set.Add(std::move(texture));
}

Ref<Asset> ReadTexture(Bytes file, AssetSet& set) { return AddTexture(std::move(file), set); }
Ref<Asset> ReadTile(Bytes file, AssetSet& set) { return AddTexture(std::move(file), set, true); }

Ref<Asset> ReadSprite(Bytes file, AssetSet& set) {
  const Ref<Sprite> sprite = set.Add(std::make_unique<Sprite>());
  sprite->SetTexture(AddTexture(std::move(file), set));
  return sprite;
}

// One that is named "belt.tile.png" repeats.
const AssetKind pngTile(typeid(Texture), ".tile.png", ReadTile);
const AssetKind pngTexture(typeid(Texture), ".png", ReadTexture), jpegTexture(typeid(Texture), ".jpg", ReadTexture);
const AssetKind pngSprite(typeid(Sprite), ".png", ReadSprite, AssetKind::Use::WhenAskedFor);

}  // namespace
}  // namespace Engine
