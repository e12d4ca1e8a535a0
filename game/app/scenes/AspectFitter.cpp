/*
 * Scales its object by the ratio of the screen's shape to the design's.
 */
#include "game/app/scenes/AspectFitter.h"

#include "engine/ui/Screen.h"

namespace Radez::QV::Utilities::Screens {

REGISTER(AspectFitter)

void AspectFitter::Apply() {
  const float screen = static_cast<float>(Engine::Screen::Height()) / static_cast<float>(Engine::Screen::Width());
  // 1080x2400 against 720x1280: 2.22 / 1.78 = 1.25, so x shrinks to 0.8.
  const float stretch = screen / (height / width);
  Transform()->SetLocalScale(screen >= 1 ? vec3(1 / stretch, 1, 1) : vec3(1, stretch, 1));
}

}  // namespace Radez::QV::Utilities::Screens
