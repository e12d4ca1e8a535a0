/*
 * Runs a whole number to a target and writes each step to a label. The number lives in current,
 * which the tween reads and sets, and the ticking sound follows its changes while isPlaySE is on.
 */
#include "game/ui/SwingableNumberText.h"

#include "engine/data/Text.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::UI {

void SwingableNumberText::ExecuteTween(std::int64_t target, const Count& count) {
  isComplete = false;
  isPlaySE = count.isPlaySE;
  // This comes before the tween is changed or made, since both start from current.
  if (count.initialValue) current.Set(*count.initialValue);
  const Seconds length = count.isSkipTween ? 0s : duration;
  // A running count is turned round where it is: at 40 on its way to 100, a new target of 10 takes
  // it from 40 to 10.
  if (tweener.IsActive()) return tweener.Change(current.Value(), target, length);

  tweener = Engine::Animate([this] { return current.Value(); },
                            [this, prefix = count.prefix](std::int64_t number) {
                              current.Set(number);
                              Show(number, prefix);
                            },
                            target, length)
                .Ease(ease)
                .OnComplete([this] {
                  isComplete = true;
                  isPlaySE = false;
                })
                .BoundTo(displayText)
                .BoundTo(counting);
}

void SwingableNumberText::Show(std::int64_t number, const std::string& prefix) const {
  displayText->SetText(prefix.empty() ? std::to_string(number) : Engine::Format(prefix, number));
}

void SwingableNumberText::RegisterValueChangeSE(std::string cueName) {
  // The number that stands there at registration makes no tick.
  current.SkipCurrent()
      .ThrottleFirst(10ms)
      .TakeUntilDestroyed(displayText)
      .Where([this] { return isPlaySE && displayText->Host()->ActiveInHierarchy(); })
      .Subscribe([cueName = std::move(cueName)] { Media::PlayBuiltin(cueName); })
      .AddTo(ticking);
}

}  // namespace Radez::QV::UI
