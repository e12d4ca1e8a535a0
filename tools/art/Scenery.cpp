#include "tools/art/Scenery.h"

#include "tools/drawing/Symbols.h"

namespace Radez::QV::Tools {
namespace {

struct Sky {
  const char *top, *low, *far, *near, *light;
};
constexpr Sky skies[] = {
    {"#2b2f77", "#ff9a76", "#7a4b8c", "#3a2358", "#ffe2a8"},  // evening
    {"#4aa3ff", "#d7f2ff", "#7fb6c9", "#3f8a5a", "#fff7d6"},  // noon
    {"#0c1036", "#4a3f95", "#2f2a66", "#15123a", "#f4f0ff"},  // night
    {"#ffb56b", "#fff0c9", "#d98a5a", "#8f4f3a", "#ffffff"},  // desert
    {"#6fc7d9", "#f4ffff", "#a9c9dc", "#6f8fb3", "#ffffff"},  // snow
    {"#2a1030", "#e0463f", "#6a1f35", "#2a0c1c", "#ffb36b"},  // fire
    {"#1f6f78", "#b7f0c8", "#3f9a86", "#1f5a4a", "#eaffd0"},  // forest
};

Form Hills(float height, float roughness, float shift) {
  return [=](vec2 point) {
    const float top = height + 0.16f * std::sin(point.x * 2.1f + shift) + roughness * std::sin(point.x * 6.3f + shift * 2.3f) +
                      roughness * 0.5f * std::sin(point.x * 13.7f + shift * 5.1f);
    return (point.y - top) * 0.7f;
  };
}

}  // namespace

void DrawScenery(Drawing& drawing, std::uint32_t number) {
  const Sky& sky = skies[number % std::size(skies)];
  const auto colour = [](const char* text) { return *Colour::FromHex(text); };
  const float shift = static_cast<float>(number) * 1.7f, side = number % 2 ? 0.45f : -0.45f;
  drawing.Add(Box({0, 0}, drawing.Half() + 0.1f), Paint(colour(sky.top), colour(sky.low)));
  drawing.Add(Circle({drawing.Half().x * side, 0.42f}, 0.22f), Paint(colour(sky.light)).Glowing(colour(sky.light).WithAlpha(0.55f), 0.7f));
  for (int cloud = 0; cloud < 4; ++cloud) {
    const float x = std::sin(shift + cloud * 2.4f) * drawing.Half().x, y = 0.25f + 0.16f * static_cast<float>(cloud);
    drawing.Add(Melt(Ellipse({x, y}, {0.34f, 0.06f}), Ellipse({x + 0.1f, y + 0.05f}, {0.16f, 0.08f}), 0.1f),
                Colour::White.WithAlpha(0.28f));
  }
  drawing.Add(Hills(-0.06f, 0.05f, shift), Paint(Mix(colour(sky.far), colour(sky.low), 0.35f), colour(sky.far)));
  // What stands on the ridge tells places apart.
  constexpr const char* landmarks[] = {"house", "tree", "crystal", "fountain", "shield", "flame", "crown", "leaf"};
  const vec2 ridge(-drawing.Half().x * side * 0.9f, 0.1f);
  drawing.Add(Moved(Scaled(Symbol(landmarks[number / 2 % std::size(landmarks)]), 0.34f), ridge),
              Paint(Lighter(colour(sky.near), 0.25f), colour(sky.near)).Glowing(colour(sky.light).WithAlpha(0.35f), 0.2f));
  drawing.Add(Hills(-0.34f, 0.03f, shift + 2), Paint(Mix(colour(sky.near), colour(sky.far), 0.4f), colour(sky.near)));
  drawing.Add(Hills(-0.66f, 0.02f, shift + 5), Paint(colour(sky.near), Darker(colour(sky.near), 0.5f)));
}

void DrawBanner(Drawing& drawing, std::uint32_t number, std::string_view title) {
  const vec2 half = drawing.Half();
  drawing.Within(Box({0, 0}, half - 0.03f, 0.14f));
  DrawScenery(drawing, number);
  drawing.Add(Box({0, -half.y}, {half.x, 0.5f}), Paint(Colour::Clear, Colour::Black.WithAlpha(0.65f)));
  drawing.Within();
  drawing.Add(Hollow(Box({0, 0}, half - 0.02f, 0.15f), 0.05f), Paint(*Colour::FromHex("#ffe7b0"), *Colour::FromHex("#b07a35")));
  if (title.empty()) return;
  drawing.Write(title, {0, -0.66f}, 0.36f, Paint(Colour::White).Glowing(Colour::Black.WithAlpha(0.9f), 0.05f), half.x * 2 - 0.3f);
}

void DrawGameIcon(Drawing& drawing) {
  drawing.Add(Box({}, {0.96f, 0.96f}, 0.3f), Paint(Colour(0.27f, 0.2f, 0.5f, 1), Colour(0.08f, 0.06f, 0.16f, 1)));
  drawing.Add(Box({0, 0.04f}, {0.4f, 0.52f}, 0.26f),
              Paint(Colour(1, 0.88f, 0.55f, 1), Colour(0.95f, 0.55f, 0.18f, 1)).Glowing(Colour(1, 0.75f, 0.3f, 0.7f), 0.4f));
  drawing.Add(Box({0, -0.52f}, {0.26f, 0.06f}, 0.04f), Paint(Colour(0.54f, 0.33f, 0.15f, 1)));
  drawing.Add(Circle({0, -0.2f}, 0.15f), Paint(Colour(1, 1, 0.9f, 1)).Glowing(Colour(1, 1, 0.8f, 0.8f), 0.2f));
}

}  // namespace Radez::QV::Tools
