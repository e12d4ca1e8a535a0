/*
 * Turns calls from animation clips into messages on the scene's broker, and lets an animator's
 * number choose which child object is visible.
 */
#include "game/screens/gacha/GachaAnimationEvent.h"

#include "engine/animation/Animator.h"
#include "engine/core/Methods.h"
#include "engine/core/NameId.h"
#include "game/ui/BGRotater.h"

namespace Radez::QV::UI {

REGISTER(GachaAnimationTrigger)
REGISTER(PatternSwitch)
METHODS(GachaAnimationTrigger, BlackOutStart, BlackOutEnd, TapEnable, ToResult, PlaySE, TextEffect, SmashStart, HeroStart)

void GachaAnimationTrigger::BlackOutStart(int index) { BackgroundColorChange::Get(index, true).PublishScene(); }
void GachaAnimationTrigger::BlackOutEnd(int index) { BackgroundColorChange::Get(index, false).PublishScene(); }

void PatternSwitch::OnLateFrame() {
  const int pattern = GetComponentInParents<Engine::Animator>()->GetInt(Engine::NameId(parameter));
  // Children are numbered from first: with first 1 and pattern 3, the third is shown. A pattern
  // outside the range hides them all.
  for (int number = first; Engine::Transform * child : Transform()->Children()) child->Host()->SetActive(number++ == pattern);
}

}  // namespace Radez::QV::UI
