#include "tools/drawing/Letters.h"

#include <mutex>

#include "engine/data/Text.h"
#include "engine/maths/Rect.h"
#include "engine/render/Font.h"

namespace Radez::QV::Tools {
namespace {

// A letter as it stands in the sheet of distances, with room for what lies round it.
struct Letter {
  Engine::Rect place;  // about the middle of the line
  Engine::Rect uvs;    // about its origin, so that no rounding depends on which letters came into the sheet before it
  vec2 uvOrigin;
};

struct Sheet {
  std::mutex mutex;
  Engine::DrawResources resources;
  Engine::Font font{resources};
};
Sheet& TheSheet() {
  static auto* sheet = new Sheet();
  return *sheet;
}

// The distances of one letter, cut out of the sheet, so that several pictures may be drawn side by side.
struct Cut {
  Engine::Rect place;
  vec2 first;    // where it begins, in texels of the cut
  float texels;  // of one unit
  int width, height;
  std::vector<float> distances;

  float At(vec2 point) const {
    const vec2 inside = glm::clamp(point, place.min, place.max);
    const vec2 at = first + (inside - place.min) * texels - 0.5f;
    const glm::ivec2 low = glm::clamp(glm::ivec2(glm::floor(at)), glm::ivec2(0), glm::ivec2(width - 1, height - 1));
    const glm::ivec2 high = glm::min(low + 1, glm::ivec2(width - 1, height - 1));
    const vec2 share = glm::clamp(at - vec2(low), vec2(0), vec2(1));
    const auto value = [&](int x, int y) { return distances[static_cast<std::size_t>(y) * width + x]; };
    return glm::mix(glm::mix(value(low.x, low.y), value(high.x, low.y), share.x),
                    glm::mix(value(low.x, high.y), value(high.x, high.y), share.x), share.y) +
           glm::length(point - inside);
  }
};

}  // namespace

Letters LettersOf(std::string_view text) {
  Sheet& sheet = TheSheet();
  const std::lock_guard lock(sheet.mutex);
  Engine::Font& font = sheet.font;
  float width = 0;
  std::vector<Letter> letters;
  const float baseline = (font.Descent() - font.Ascent()) * 0.5f + 0.05f;
  for (const char32_t character : Engine::CodePoints(text)) {
    Engine::Font::Glyph glyph = font.Find(character);
    const vec2 uvOrigin = std::exchange(glyph.uvOrigin, vec2(0));
    if (!glyph.isEmpty) {
      std::array<Engine::Picture::Vertex, 4> quad;
      Engine::Font::Place(quad, glyph, {width, baseline}, 1, 0, Engine::Font::MaxEdge);
      letters.push_back({{vec2(quad[0].position), vec2(quad[2].position)}, {quad[0].uv, quad[2].uv}, uvOrigin});
    }
    width += glyph.advance;
  }
  const Engine::TextureSource& source = *sheet.resources.Texture(font.Sheet());
  const Engine::TextureSource::Rows rows = source.read(true);
  auto cuts = std::make_shared<std::vector<Cut>>();
  for (const Letter& letter : letters) {
    const vec2 size(source.width, source.height), first = letter.uvs.min * size, last = letter.uvs.max * size;
    const glm::ivec2 min(glm::floor(first)), max(glm::ceil(last)), origin(glm::round(letter.uvOrigin * size));
    Cut cut{.place = letter.place,
            .first = first - vec2(min),
            .texels = (last.y - first.y) / letter.place.Size().y,
            .width = max.x - min.x,
            .height = max.y - min.y,
            .distances = {}};
    for (int y = origin.y + min.y; y < origin.y + max.y; ++y)
      for (int x = origin.x + min.x; x < origin.x + max.x; ++x) {
        // The sheet is stored from the top down.
        const std::uint8_t value = rows.pixels[static_cast<std::size_t>(source.height - 1 - y) * source.width + x];
        cut.distances.push_back((128.0f - value) / 127 * source.spread / cut.texels);
      }
    cut.place.min.x -= width / 2;
    cut.place.max.x -= width / 2;
    cuts->push_back(std::move(cut));
  }
  return {[cuts](vec2 point) {
            float distance = std::numeric_limits<float>::max();
            for (const Cut& cut : *cuts) distance = std::min(distance, cut.At(point));
            return distance;
          },
          width};
}

}  // namespace Radez::QV::Tools
