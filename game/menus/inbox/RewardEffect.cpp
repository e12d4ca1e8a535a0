#include "game/menus/inbox/RewardEffect.h"

namespace Radez::QV::UI {

void RewardEffect::Play() {
  if (generatedEffect) Engine::Destroy(generatedEffect);
  generatedEffect = Engine::Instantiate(effectTemplate, effectRoot);
  generatedEffect->SetActive(true);
}

}  // namespace Radez::QV::UI
