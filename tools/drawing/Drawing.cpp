#include "tools/drawing/Drawing.h"

#include "tools/drawing/Letters.h"

namespace Radez::QV::Tools {

Colour Mix(const Colour& from, const Colour& to, float share) { return from * (1 - share) + to * share; }
Colour Lighter(const Colour& colour, float share) { return Mix(colour, Colour::White.WithAlpha(colour.a), share); }
Colour Darker(const Colour& colour, float share) { return Mix(colour, Colour::Black.WithAlpha(colour.a), share); }

Colour ColourOf(std::uint32_t number, float saturation, float brightness) {
  // Steps of the golden angle never come near one another soon.
  const float hue = std::fmod(static_cast<float>(number % 997) * 0.618034f, 1.0f) * 6;
  const auto channel = [&](float from) {
    const float way = std::fmod(from + hue, 6.0f);
    return brightness * (1 - saturation * std::clamp(std::min(way, 4 - way), 0.0f, 1.0f));
  };
  return {channel(5), channel(3), channel(1)};
}

Drawing::Drawing(int width, int height)
    : width(width),
      height(height),
      unit(static_cast<float>(std::min(width, height)) / 2),
      pixels(std::size_t{1} * width * height, Colour::Clear) {
  half = vec2(width, height) / (2 * unit);
}

void Drawing::Frame(float reach, vec2 middle) {
  unit = static_cast<float>(std::min(width, height)) / 2 / reach;
  half = vec2(width, height) / (2 * unit);
  centre = middle;
}

vec2 Drawing::PointOf(float x, float y) const {
  return centre + vec2(x - static_cast<float>(width) / 2, static_cast<float>(height) / 2 - y) / unit;
}

void Drawing::Blend(std::size_t pixel, const Colour& colour, float cover) {
  const float alpha = colour.a * std::clamp(cover, 0.0f, 1.0f);
  if (alpha <= 0) return;
  pixels[pixel] = Colour{colour.r, colour.g, colour.b, 1} * alpha + pixels[pixel] * (1 - alpha);
}

void Drawing::Add(const Form& form, const Paint& paint) {
  const float reach = std::max(paint.lineWidth, glm::length(paint.shadowOffset) + paint.shadowSize) + 2 / unit;
  float top = centre.y - half.y, bottom = centre.y + half.y;
  const std::vector<Touched> touched = Touch(form, reach, top, bottom);

  const float height = std::max(top - bottom, 0.01f);
  for (const auto& [pixel, point, distance] : touched) {
    const float seen = window ? std::clamp(0.5f - window(point) * unit, 0.0f, 1.0f) : 1;
    if (seen == 0) continue;
    if (paint.shadowSize > 0) {
      const float away = (paint.shadowOffset == vec2(0) ? distance : form(point - paint.shadowOffset)) / paint.shadowSize;
      const float strength = std::clamp(1 - away, 0.0f, 1.0f);
      Blend(pixel, paint.shadow, strength * strength * seen);
    }
    const float cover = std::clamp(0.5f - distance * unit, 0.0f, 1.0f) * seen;
    if (cover > 0) {
      const float share = std::clamp((top - point.y) / height, 0.0f, 1.0f);
      Colour fill = Mix(paint.top, paint.bottom, share);
      const float edge = std::clamp(1 + distance / (height * 0.25f), 0.0f, 1.0f);
      if (paint.shine > 0) fill = Lighter(fill, paint.shine * edge * (1 - share) * (1 - share));
      Blend(pixel, fill, cover);
    }
    if (paint.lineWidth > 0) Blend(pixel, paint.line, (0.5f + (paint.lineWidth * 0.5f - std::abs(distance)) * unit) * seen);
  }
}

// The pixels within reach of the form, and how far it goes up and down. Far from it whole blocks need not be looked at.
std::vector<Drawing::Touched> Drawing::Touch(const Form& form, float reach, float& top, float& bottom) const {
  constexpr int block = 8;
  std::vector<Touched> touched;
  for (int blockY = 0; blockY < height; blockY += block)
    for (int blockX = 0; blockX < width; blockX += block) {
      if (form(PointOf(blockX + block / 2.0f, blockY + block / 2.0f)) > reach + block / unit) continue;
      for (int y = blockY; y < std::min(blockY + block, height); ++y)
        for (int x = blockX; x < std::min(blockX + block, width); ++x) {
          const vec2 point = PointOf(x + 0.5f, y + 0.5f);
          const float distance = form(point);
          if (distance <= reach) touched.push_back({std::size_t{1} * y * width + x, point, distance});
          if (distance > 0) continue;
          top = std::max(top, point.y);
          bottom = std::min(bottom, point.y);
        }
    }
  return touched;
}

void Drawing::Write(std::string_view text, vec2 centre, float size, const Paint& paint, float mostWidth) {
  constexpr float bold = 0.016f;  // thin lines would fade where a picture is shown smaller
  const Letters letters = LettersOf(text);
  if (mostWidth > 0 && letters.Width * size > mostWidth) size = mostWidth / letters.Width;
  Add(Moved(Scaled(Grown(letters.Shape, bold), size), centre), paint);
}

void Drawing::Place(const Engine::Pixels& picture, vec2 centre, vec2 size) {
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const vec2 point = PointOf(x + 0.5f, y + 0.5f);
      const vec2 share = (point - centre) / size + 0.5f;
      if (share.x < 0 || share.x >= 1 || share.y < 0 || share.y >= 1) continue;
      const float seen = window ? std::clamp(0.5f - window(point) * unit, 0.0f, 1.0f) : 1;
      const int row = std::min(static_cast<int>((1 - share.y) * picture.height), picture.height - 1);
      const int column = std::min(static_cast<int>(share.x * picture.width), picture.width - 1);
      const auto from = std::size_t{4} * (row * picture.width + column);
      const auto channel = [&](int i) { return picture.bytes[from + i] / 255.0f; };
      Blend(std::size_t{1} * y * width + x, {channel(0), channel(1), channel(2), channel(3)}, seen);
    }
}

Engine::Pixels Drawing::Finish() const {
  Engine::Pixels picture{width, height, {}};
  picture.bytes.reserve(pixels.size() * 4);
  for (const Colour& pixel : pixels) {
    const float alpha = std::max(pixel.a, 0.0001f);
    for (const float channel : {pixel.r / alpha, pixel.g / alpha, pixel.b / alpha, pixel.a})
      picture.bytes.push_back(static_cast<std::uint8_t>(std::lround(std::clamp(channel, 0.0f, 1.0f) * 255)));
  }
  return picture;
}

}  // namespace Radez::QV::Tools
