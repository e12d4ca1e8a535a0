/*
 * Turns taps and holds on two buttons into steps of +1 or -1, and builds a bounded counter on
 * them. A click steps once; a long tap starts Hold, which replaces the repeating timer at each
 * stage, and Release stops both the stages and the timer.
 */
#include "game/screens/growth/tabs/AccelerateButton.h"

#include "game/foundation/objects/ButtonExtensions.h"

namespace Radez::QV::UI {

REGISTER(AccelerateButtonSetting)

void StepButtons::Bind(const Ref<AccelerateButtonSetting>& stages, const Ref<Engine::Button>& increaseButton,
                       const Ref<Engine::Button>& decreaseButton, Step onStep) {
  Unbind();
  setting = stages;
  step = std::move(onStep);
  Listen(increaseButton, +1);
  Listen(decreaseButton, -1);
}

void StepButtons::Listen(const Ref<Engine::Button>& button, int direction) {
  button->OnClick().Subscribe([this, direction] { step(direction); }).AddTo(listening);
  button->OnPointerDown()
      .Subscribe([this] {
        isPressed = true;
        OnChangeLongTapStatus::Get(true).PublishScene();
      })
      .AddTo(listening);
  button->OnPointerUp().Subscribe([this] { Release(); }).AddTo(listening);
  ExtensionMethods::OnLongTapAsObservable(button)
      .Where([this] { return isPressed; })
      .Subscribe([this, direction] { Hold(direction).AddTo(stageTimer); })
      .AddTo(listening);
}

// A bound ends the steps of one stage; the next one tries again.
Routine StepButtons::Hold(int direction) {
  for (const AccelerateButtonSetting::AccelerateThreshold stage : std::vector(setting->thresholds)) {
    repetition.Clear();
    // A weight of 4 steps every 0.25 seconds. A weight of 0 makes the stage a pause and avoids
    // dividing by zero.
    if (stage.Weight > 0)
      Engine::Interval(Seconds(1) / stage.Weight).TakeWhile([this, direction] { return step(direction); }).Subscribe().AddTo(repetition);
    co_await Engine::Wait{stage.Span};
  }
}

void StepButtons::Release() {
  stageTimer.Clear();
  repetition.Clear();
  if (std::exchange(isPressed, false)) OnChangeLongTapStatus::Get(false).PublishScene();
}

void StepButtons::Unbind() {
  Release();
  listening.Clear();
}

void AccelerateButton::Initialize(int value, int min, int max) {
  minValue = min;
  maxValue = max;
  nowValue.Set(value);
  buttons.Bind(setting, increaseButton, decreaseButton, [this](int change) {
    RefreshValue(nowValue.Value() + change);
    // Reaching either bound ends the repetition: with a maximum of 10, the step from 9 to 10
    // returns false.
    return minValue < nowValue.Value() && nowValue.Value() < maxValue;
  });
}

}  // namespace Radez::QV::UI
