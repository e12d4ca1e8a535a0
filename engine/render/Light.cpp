/*
 * Gathers the light, sky and fog that a picture needs from the components enabled at the moment.
 * Lights and atmospheres enter one shared list when enabled and leave it when disabled.
 * WriteLights copies the lights into a picture, while Atmosphere::Of picks the air for one camera.
 * The order of the list matters, as a later atmosphere overrides an earlier one.
 */
#include "engine/render/Light.h"

#include "engine/core/InterfaceLayers.h"
#include "engine/core/Single.h"
#include "engine/core/Transform.h"
#include "engine/render/Camera.h"

namespace Engine {

REGISTER(Light)
REGISTER(Atmosphere)
REGISTER(LightProbes)

namespace {

struct LightSources {
  std::vector<Ref<LightSource>> enabled;  // the latest last
};

}  // namespace

void LightSource::OnEnabled() { Single<LightSources>().enabled.emplace_back(this); }
void LightSource::OnDisabled() { std::erase(Single<LightSources>().enabled, Ref<LightSource>(this)); }

// A source on layer 5, of the interface, gets the mask 1 << 5 = 32; one on layer 0 gets all layers
// but the interface's.
std::uint32_t LightSource::CullingMask() const {
  const std::uint32_t own = 1u << Host()->Layer();
  return cullingMask.value_or(own & InterfaceLayers ? own : ~InterfaceLayers);
}

// Atmospheres share the list but are passed over here. Intensity is multiplied into the colour,
// and the alpha is then set back to 1.
void WriteLights(Picture& picture) {
  for (const Ref<LightSource>& source : Single<LightSources>().enabled)
    if (const Ref<Light> light = source.As<Light>())
      picture.lights.push_back({.direction = light->Transform()->Forward(),
                                .position = light->Transform()->Position(),
                                .reach = light->Reach(),
                                .colour = (light->Colour() * light->Intensity()).WithAlpha(1),
                                .layers = light->CullingMask()});
}

// The fog takes its own colour, else the sky's horizon, else the sky light. Without a sky,
// `air.sky` keeps its default.
Picture::Air Atmosphere::Air() const {
  Picture::Air air{
      .sun = Picture::Light{.direction = FromEuler(vec3(sunAngles, 0)) * Axis::Forward, .colour = sunColour},
      .skyLight = skyLight,
      .groundLight = groundLight,
      .fog = {.on = fogEnd > 0, .colour = fogColour.value_or(sky ? sky->horizon : skyLight), .start = fogStart, .end = fogEnd}};
  if (sky) air.sky = {sky->top, sky->horizon, sky->bottom};
  return air;
}

Picture::Air Atmosphere::Of(const Camera& camera) {
  // An enabled atmosphere beside the camera settles it at once: not even the scene's fog replaces
  // its own.
  if (const Ref<Atmosphere> own = camera.GetComponent<Atmosphere>(); own && own->Enabled()) return own->Air();
  Picture::Air air;
  if (camera.SeesCanvas()) return air;
  // The loop runs on after a match, so the last enabled one wins. Those beside a camera are
  // skipped, being that camera's alone.
  for (const Ref<LightSource>& source : Single<LightSources>().enabled)
    if (const Ref<Atmosphere> place = source.As<Atmosphere>())
      if (place->CullingMask() & camera.CullingMask() && !place->GetComponent<Camera>()) air = place->Air();
  // Cameras that see nothing but interface layers get no scene fog.
  if (const SceneFog& fog = SceneFog::Current(); fog.Enabled && camera.CullingMask() & ~InterfaceLayers)
    air.fog = {.on = true, .colour = fog.Colour, .start = fog.Start, .end = fog.End};
  return air;
}

SceneFog& SceneFog::Current() { return Single<SceneFog>(); }

namespace {
struct ProbesInForce {
  Ref<LightProbes> set;
};
}  // namespace

// This is the slot itself, so assigning to the result changes the set in force.
Ref<LightProbes>& LightProbes::Current() { return Single<ProbesInForce>().set; }

}  // namespace Engine
