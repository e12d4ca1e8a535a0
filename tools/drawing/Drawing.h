#pragma once
#include "engine/maths/Colour.h"
#include "engine/maths/Rect.h"
#include "engine/render/ImageFile.h"
#include "tools/drawing/Forms.h"

namespace Radez::QV::Tools {

using Engine::Colour;

Colour Mix(const Colour& from, const Colour& to, float share);
Colour Lighter(const Colour& colour, float share = 0.35f);
Colour Darker(const Colour& colour, float share = 0.35f);
// Colours by number that are far apart from one number to the next.
Colour ColourOf(std::uint32_t number, float saturation = 0.6f, float brightness = 0.95f);

// What a form is filled with, and what lies round it. Sizes are in the units of the form.
struct Paint {
  Paint() = default;
  Paint(const Colour& all) : top(all), bottom(all) {}
  Paint(const Colour& top, const Colour& bottom) : top(top), bottom(bottom) {}

  Paint& Lined(const Colour& colour, float width) { return line = colour, lineWidth = width, *this; }
  Paint& Shadowed(const Colour& colour, float size, vec2 by = {0, -0.04f}) {
    return shadow = colour, shadowSize = size, shadowOffset = by, *this;
  }
  Paint& Glowing(const Colour& colour, float size) { return Shadowed(colour, size, {}); }
  Paint& Shining(float strength = 0.35f) { return shine = strength, *this; }

  Colour top = Colour::White, bottom = Colour::White;
  Colour line = Colour::Clear;
  float lineWidth = 0;  // half of it lies inside
  Colour shadow = Colour::Clear;
  vec2 shadowOffset{0};
  float shadowSize = 0;
  float shine = 0;  // light from above along the inside of the edge
};

// A picture drawn by code. Its middle is (0, 0), and one unit is half of its shorter side.
class Drawing {
public:
  Drawing(int width, int height);

  // Shows so much around that point instead: 1 is half of the shorter side.
  void Frame(float reach, vec2 centre);

  // Over what is there already. The fill runs from the top of the form to its bottom.
  void Add(const Form& form, const Paint& paint);
  // Only inside the form that is given until the next call; all of the picture without one.
  void Within(Form form = {}) { window = std::move(form); }
  // One line about its middle; it is made narrower when it would be too wide.
  void Write(std::string_view text, vec2 centre, float height, const Paint& paint, float mostWidth = 0);
  void Place(const Engine::Pixels& picture, vec2 centre, vec2 size);

  vec2 Half() const { return half; }  // from the middle to the right upper corner
  Engine::Pixels Finish() const;

private:
  struct Touched {
    std::size_t pixel;
    vec2 point;
    float distance;
  };
  std::vector<Touched> Touch(const Form& form, float reach, float& top, float& bottom) const;
  void Blend(std::size_t pixel, const Colour& colour, float cover);

  int width, height;
  vec2 PointOf(float x, float y) const;  // from the top left, in pixels

  vec2 half, centre{0};
  float unit;  // pixels
  Form window;
  std::vector<Colour> pixels;  // alpha multiplied in
};

}  // namespace Radez::QV::Tools
