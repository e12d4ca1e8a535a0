#pragma once
// What all islands are made of, as content/maps/kit has it: props, themes, and the light of the three times of day.
#include <map>

#include "engine/data/Files.h"
#include "engine/data/Hash128.h"
#include "tools/art/Descriptions.h"
#include "tools/art/MeshBuilder.h"

namespace Radez::QV::Tools::MapKit {

using Palette = std::map<std::string, Colour>;

// The interface's theme has no say here.
Colour ReadHexColour(const ContentNode& node);
// Darker and cooler below 0, lighter and warmer above, as a painter shades.
Colour Toned(const Colour& colour, float tone);

// A tree, a stone, a lantern: a few plain forms in a palette's colours.
struct Prop {
  enum class Form : std::uint8_t { Ball, Dome, Post, Box, Gem, Ring, Roof, Disc, Blade };
  struct Part {
    Form form;
    std::string colour;
    vec3 at, size, turn;
    int sides, around;
    float top, rough, glow, tone;
    bool isSmooth;
  };

  // Its rough parts and its tone differ with the seed.
  MeshBuilder Build(const Palette& palette, std::uint32_t seed = 0) const;

  std::vector<Part> parts;
  float foot = 0;   // the radius that it takes on the ground; where people walk, they go round that
  float light = 0;  // how far it lights the ground
};

struct Theme {
  struct Pick {
    std::string prop;
    float weight;
  };
  using Picks = std::vector<Pick>;

  Colour operator[](const std::string& name) const { return palette.at(name); }

  int number = 0;
  Palette palette;
  Picks tall, low, litter;  // on the verge; on the verge and in front of the ways; everywhere
  std::string lantern, rail;
  Mention weather;  // the template of what drifts through the air of its maps, if anything does
};

struct Daylight {
  Daylight Hazed(const Colour& haze) const;

  Colour sky, horizon, sun, skyLight, groundLight, cloud, cloudShade;
  vec2 sunAngles;  // pitch and yaw
};

struct Kit {
  // Raises a FormatError with file and line.
  explicit Kit(const Engine::Path& content);
  void AddProps(const Engine::Path& content, const std::string& file);  // of one place alone, written like Props.yaml

  // By a quest's time zone: 1 noon, 2 evening, 3 night.
  Daylight LightOf(const Theme& theme, int timezone) const { return daylights.at(timezone - 1).Hazed(theme["haze"]); }

  Palette colours;  // what a theme does not change
  std::map<std::string, Prop> props;
  std::map<std::string, Theme> themes;
  std::vector<Daylight> daylights;
  Engine::Hash128 hash;  // of its files, for recipes
};

}  // namespace Radez::QV::Tools::MapKit
