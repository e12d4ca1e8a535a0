// What clips may move of canvases, renderers, cameras and lights. A colour moves channel by channel: "Graphic.color.a".
#include "engine/animation/AnimationClip.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

namespace Engine {
namespace {

// The setter's type yields both the component and the value type, so callers name neither. The
// component is looked up at each write, and an object without one is left alone.
template <class T, class Value>
void OfferNumber(std::string name, void (T::*set)(Value)) {
  AnimatedProperty(std::move(name), [set](SceneObject& object, float value) {
    if (const Ref<T> component = object.GetComponent<T>()) (*component.*set)(value);
  });
}

// Each channel is a property of its own. A write reads the whole colour, replaces one channel and
// sets it back, so curves for several channels add up instead of undoing each other: 0.5 for ".a"
// turns (1, 1, 1, 1) into (1, 1, 1, 0.5).
template <class T>
void OfferColour(const std::string& name, auto get, auto set) {
  for (const auto& [letter, channel] : {std::pair(".r", &Colour::r), {".g", &Colour::g}, {".b", &Colour::b}, {".a", &Colour::a}})
    AnimatedProperty(name + letter, [=, channel = channel](SceneObject& object, float value) {
      const Ref<T> component = object.GetComponent<T>();
      if (!component) return;
      Colour colour = std::invoke(get, *component);
      colour.*channel = value;
      std::invoke(set, *component, colour);
    });
}

PropertyBlock BlockOf(const Renderer& renderer) {
  PropertyBlock block;
  renderer.GetPropertyBlock(block);
  return block;
}

void OfferShaderProperties() {
  for (const std::string name : {"_Visibility", "_BlendWeight", "_Outline_Slider", "_PanOffset"})
    AnimatedProperty("Renderer." + name, [id = NameId(name)](SceneObject& object, float value) {
      const Ref<Renderer> renderer = object.GetComponent<Renderer>();
      if (!renderer) return;
      // Starts from what the renderer holds, so that the block set back carries its other values
      // too.
      PropertyBlock block = BlockOf(*renderer);
      block.SetFloat(id, value);
      renderer->SetPropertyBlock(block);
    });
  // The second of each pair is the colour to start from when the block has none: moving only
  // "_Color.a" to 0.5 on an untouched renderer writes white with alpha 0.5.
  for (const auto& [name, rest] : {std::pair<std::string, Colour>("_Color", Colour::White), {"_Flash", Colour::Black}}) {
    const std::int32_t id = NameId(name);
    OfferColour<Renderer>(
        "Renderer." + name, [id, rest = rest](const Renderer& renderer) { return BlockOf(renderer).GetColor(id, rest); },
        [id](Renderer& renderer, Colour colour) {
          PropertyBlock block = BlockOf(renderer);
          block.SetColor(id, colour);
          renderer.SetPropertyBlock(block);
        });
  }
}

// The initialiser does the work; the bool only gives it a place to run. It runs during static
// initialisation, in no fixed order against other files, so AnimatedProperty must not need their
// statics to be ready. Clips refer to these names as they are spelled, "color" beside "colour", so
// changing one cuts off the clips that use it.
[[maybe_unused]] const bool areOffered = [] {
  OfferNumber("CanvasGroup.alpha", &CanvasGroup::SetAlpha);
  OfferNumber("Image.fillAmount", &Image::SetFillAmount);
  OfferNumber("Camera.fieldOfView", &Camera::SetFieldOfView);
  OfferNumber("Camera.orthographicSize", &Camera::SetOrthographicSize);
  OfferNumber("Light.intensity", &Light::SetIntensity);
  OfferNumber("ParticleSystem.simulationSpeed", &ParticleSystem::SetSimulationSpeed);
  OfferColour<Graphic>("Graphic.color", &Graphic::Color, &Graphic::SetColor);
  OfferColour<MeshRenderer>("MeshRenderer.colour", &MeshRenderer::Colour, &MeshRenderer::SetColour);
  OfferColour<SpriteRenderer>("SpriteRenderer.colour", &SpriteRenderer::Color, &SpriteRenderer::SetColor);
  OfferColour<Camera>("Camera.background", &Camera::Background, &Camera::SetBackground);
  OfferColour<Light>("Light.colour", &Light::Colour, &Light::SetColour);
  OfferColour<ParticleSystem>("ParticleSystem.startColor", &ParticleSystem::StartColor, &ParticleSystem::SetStartColor);
  OfferShaderProperties();
  return true;
}();

}  // namespace
}  // namespace Engine
