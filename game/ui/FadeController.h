#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/Graphic.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// An image over the whole screen that fades from a colour to an opacity. It is transparent until it is first asked to.
class FadeController : public Engine::Component {
  FIELDS(FadeController, (Ref<Engine::Image>, image))

public:
  void OnCreated() override;

  const Ref<Engine::Image>& Image() const { return image; }
  // It takes the colour when the tween begins.
  Engine::Tween Fade(const Colour& initialColor, float toAlpha, Seconds duration);
};

}  // namespace Radez::QV::UI
