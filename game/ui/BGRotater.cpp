#include "game/ui/BGRotater.h"

#include "engine/tween/TransformTweens.h"

namespace Radez::QV::UI {

REGISTER(BGRotater)

void BGRotater::OnCreated() {
  for (const auto& turning : {rotateBG, rotateEffect})
    if (turning) TurnBy(turning, Engine::Axis::Up, 360, rotateDuration).Ease(Engine::Ease::Linear).Loops(Engine::Endless).BoundTo(this);
}

void BGRotater::OnFrame() {
  Show(blds, bldIndex, 2);
  Show(grounds, groundIndex, 2);
  Show(spotlights, spotlightIndex, 5);
  Show(effects, effectIndex, 2);
}

// As many neighbours as asked for, from the one at the stage's heading on.
void BGRotater::Show(const Ring& ring, int& shownIndex, int count) const {
  const int length = static_cast<int>(ring.size());
  if (length == 0) return;
  const int index = std::min(static_cast<int>(rotateBG->Euler().y / (360.0f / static_cast<float>(length))), length - 1);
  if (std::exchange(shownIndex, index) == index) return;
  for (int slot = 0; slot < length; ++slot)
    if (const auto& object = ring[static_cast<std::size_t>(slot)]) object->SetActive((slot - index + length) % length < count);
}

}  // namespace Radez::QV::UI
