/*
 * Turns a request to open or close a strip into a cold stream that makes the change when it is
 * subscribed. One slot holds the running motion, so a new change drops the former one. Touches are
 * switched at the start, while the canvas goes on before an inward motion and off after an outward
 * one.
 */
#include "game/ui/menu/GlobalUIBase.h"

#include "game/app/scenes/Afterimage.h"

namespace Radez::QV::UI {

Observable<Unit> GlobalUIBase::SwitchEnable(bool isOpen, GlobalMenuUIFadeType type) {
  if (isOpen == IsEnable()) return Engine::Empty<Unit>();
  return Engine::Create<Unit>(
      [strip = Ref<GlobalUIBase>(this), isOpen, type](const Engine::Observer<Unit>& observer) { strip->Change(isOpen, type, observer); });
}

void GlobalUIBase::Change(bool isOpen, GlobalMenuUIFadeType type, const Engine::Observer<Unit>& observer) {
  running.Clear();
  GetComponent<Engine::Raycaster>()->SetEnabled(isOpen);  // a strip that goes takes no more taps
  // Nobody sees a motion behind the last scene's picture.
  const bool isAtOnce = type == GlobalMenuUIFadeType::None || isOpen == IsEnable() || SceneManagements::Afterimage::Opacity() > 0;
  // Must come after isAtOnce is worked out, which compares the request with the canvas as it was.
  // Enabled earlier, every opening would look done already and skip its motion.
  if (isOpen && type == GlobalMenuUIFadeType::Tween) Canvas().SetEnabled(true);
  const auto end = [this, isOpen, observer] {
    observer.OnNext({});
    observer.OnCompleted();
    if (!isOpen) Canvas().SetEnabled(false);
  };
  TweenGroup& motions = *GetComponent<TweenGroup>();
  const Observable<Unit> motion = isOpen ? motions.PlayInwardTweens() : motions.PlayWayOut();
  if (isAtOnce) {
    motion.Subscribe().Dispose();
    if (isOpen)
      motions.ForceCompleteInwardTweens();
    else
      motions.ForceCompleteWayOut();
    end();
  } else {
    motion.OnCancel([observer] { observer.OnCompleted(); }).Subscribe(end).AddTo(running);
  }
}

}  // namespace Radez::QV::UI
