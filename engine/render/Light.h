#pragma once
#include "engine/core/Asset.h"
#include "engine/maths/Colour.h"
#include "engine/render/Picture.h"

namespace Engine {

class Camera;

// Light belongs to the cameras that see one of its layers. Unless it names them, that on a layer of the interface (5, 22, 24, 27 to 29)
// keeps to its own, and any other has all the rest: so a model in a popup stays out of the map's night, and the map out of its lamp.
class LightSource : public Component {
  FIELDS(LightSource, (std::optional<std::uint32_t>, cullingMask))

public:
  void OnEnabled() override;
  void OnDisabled() override;
  std::uint32_t CullingMask() const;
};

// Shines along its forward direction or, with a reach, from its place.
class Light : public LightSource {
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

struct SkyGradient {
  FIELDS(SkyGradient, (Colour, top), (Colour, horizon), (Colour, bottom))
};

// Sky, daylight and fog of a place. Beside a camera it is that camera's alone; else the one that was enabled last holds.
//
//   - Atmosphere: {sky: {top: "#2b2f77", horizon: "#ff9a76", bottom: "#7a4b8c"}, sunColour: "#ffe2a8", sunAngles: [40, -30], fogEnd: 120}
class Atmosphere : public LightSource {
public:
  // A surface in the sun gets 0.65 of `sunColour` on top of what comes from sky and ground. The sun's angles are its pitch and yaw, as of
  // a camera. The fog has the horizon's colour unless it names one, and there is none while `fogEnd` is 0.
  FIELDS(Atmosphere, (std::optional<SkyGradient>, sky), (Colour, skyLight, 0.55f, 0.57f, 0.63f), (Colour, groundLight, 0.42f, 0.38f, 0.40f),
         (Colour, sunColour, Colour::White), (vec2, sunAngles, 54, 31), (std::optional<Colour>, fogColour), (float, fogStart),
         (float, fogEnd))

  // What a camera looks through. The scene's fog, while it is on, replaces that of the world's atmosphere.
  static Picture::Air Of(const Camera& camera);

private:
  Picture::Air Air() const;
};

void WriteLights(Picture& picture);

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
