/*
 * Draws one quad whose cover recedes along the brightness of a mask. The mask is turned into a
 * texture of heights when a mesh first needs it, and BuildMesh moves the cutting edge through it
 * by the range. A change of mask drops that texture, and the next mesh makes it again.
 */
#include "game/app/scenes/FadeImage.h"

#include "engine/core/Methods.h"
#include "engine/core/Single.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Texture.h"

namespace Radez::QV::SceneManagements {

REGISTER(FadeImage)
METHODS(FadeImage, UpdateMaskCutoutFade, UpdateMaskTextureFade)

namespace {

using Engine::TextureSource;

// Its brightness as the distance to an edge, which the canvas moves as it does with those of letters. 0 where nothing can be read.
Engine::TextureId MakeHeights(const Ref<Engine::Texture>& mask) {
  auto& resources = Engine::Single<Engine::DrawResources>();
  const TextureSource* picture = mask ? resources.Texture(mask->Id()) : nullptr;
  if (!picture || picture->kind != TextureSource::Kind::Image) return 0;
  const auto read = [readMask = picture->read](bool) -> TextureSource::Rows {
    const TextureSource::Rows rows = readMask(true);
    const auto heights = std::make_shared<std::vector<std::uint8_t>>();
    // Four bytes a pixel, the fourth ignored: 30, 60, 90 gives 60.
    for (std::size_t at = 0; at + 3 < rows.pixels.size(); at += 4)
      heights->push_back(static_cast<std::uint8_t>((rows.pixels[at] + rows.pixels[at + 1] + rows.pixels[at + 2]) / 3));
    // The rows only point into the vector, so the keeper has to hold it.
    return {.pixels = *heights, .keeper = heights};
  };
  return resources.AddTexture({.width = picture->width,
                               .height = picture->height,
                               .kind = TextureSource::Kind::Glyphs,
                               .spread = static_cast<float>(picture->width),
                               .read = read});
}

}  // namespace

void FadeImage::SetMaskTexture(const Ref<Engine::Texture>& value) {
  maskTexture = value;
  UpdateMaskTextureFade();
}

void FadeImage::UpdateMaskTextureFade() {
  // Setting the id to 0 makes BuildMesh ask for new heights; on destruction the same call releases
  // the texture.
  Engine::Single<Engine::DrawResources>().RemoveTexture(std::exchange(heights, 0));
  Refresh();
}

void FadeImage::UpdateMaskCutoutFade(float newRange) {
  range = std::max(newRange, 0.0f);
  // From 1 on nothing is left to cover, so the image is switched off.
  SetEnabled(range < 1);
  Refresh();
}

void FadeImage::BuildMesh(Engine::CanvasMesh& mesh) {
  constexpr float softness = 0.1f;  // of the edge, where the whole way from dark to bright is 2
  if (!heights) heights = MakeHeights(maskTexture);
  // Without heights the alpha fades instead: a range of 0.25 leaves three quarters of it.
  const Colour colour = heights ? Color() : Color().WithAlpha(Color().a * (1 - range));
  for (Engine::Picture::Vertex& corner : mesh.AddQuad(heights, Rectangle()->Rect(), {vec2(0), vec2(1)}, Pack(colour))) {
    // Runs from 1.1 at range 0 through 0 at 0.5 to -1.1 at 1. The extra tenth carries the soft
    // edge past both ends, so that no part is half covered there.
    corner.grow = (1 + softness) * (1 - 2 * range);
    corner.soft = softness;
  }
}

}  // namespace Radez::QV::SceneManagements
