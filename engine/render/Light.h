#pragma once
#include "engine/core/Asset.h"
#include "engine/maths/Colour.h"

namespace Engine {

// Shines along its forward direction or, with a reach, from its place.
class Light : public Component {
  FIELDS(Light, (Engine::Colour, colour, Engine::Colour::White), (float, intensity, 1), (float, bounceIntensity, 1), (float, reach))

public:
  Engine::Colour Colour() const { return colour; }
  void SetColour(Engine::Colour value) { colour = value; }
  float Intensity() const { return intensity; }
  void SetIntensity(float value) { intensity = value; }
  float BounceIntensity() const { return bounceIntensity; }
  void SetBounceIntensity(float value) { bounceIntensity = value; }
  float Reach() const { return reach; }
};

enum class FogMode : std::uint8_t { Linear = 1, Exponential, ExponentialSquared };

// The fog of the active scene.
struct SceneFog {
  static SceneFog& Current();

  bool Enabled = false;
  Engine::Colour Colour;
  float Start = 0, End = 300;
  FogMode Mode = FogMode::Linear;
};

// Light that was measured at places of a scene: 27 numbers each, nine for every colour.
class LightProbes : public Asset {
  FIELDS(LightProbes, (std::vector<vec3>, positions), (std::vector<float>, coefficients))

public:
  static constexpr std::size_t CoefficientsPerProbe = 27;
  // The set in force, or none.
  static Ref<LightProbes>& Current();

  const std::vector<vec3>& Positions() const { return positions; }
  const std::vector<float>& Coefficients() const { return coefficients; }
  void SetCoefficients(std::vector<float> value) { coefficients = std::move(value); }
};

}  // namespace Engine
