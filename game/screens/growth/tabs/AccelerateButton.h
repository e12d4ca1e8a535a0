#pragma once
// Two buttons, more and less, that step once at a tap and faster and faster while they are held.
#include "engine/core/Asset.h"
#include "engine/ui/controls/Button.h"
#include "game/foundation/QVEvent.h"

namespace Radez::QV::UI {

// Of the scene: a finger lies on such a button, or has left it. A list around them keeps still meanwhile.
struct OnChangeLongTapStatus : QVEvent<OnChangeLongTapStatus, bool> {
  PARAMETERS(IsLongTaping)
};

// The stages of a hold. The last one lasts until the finger is lifted; without any, only taps count.
class AccelerateButtonSetting : public Engine::Asset {
public:
  struct AccelerateThreshold {
    FIELDS(AccelerateThreshold, (Seconds, Span), (int, Weight))  // steps a second
  };
  FIELDS(AccelerateButtonSetting, (std::vector<AccelerateThreshold>, thresholds))
};

// The buttons alone: what a step does is their owner's matter.
class StepButtons {
public:
  // Takes +1 or -1, and says whether there is room for another step.
  using Step = std::function<bool(int)>;

  void Bind(const Ref<AccelerateButtonSetting>& stages, const Ref<Engine::Button>& increaseButton,
            const Ref<Engine::Button>& decreaseButton, Step onStep);
  void Release();  // as if the finger had been lifted
  void Unbind();

private:
  void Listen(const Ref<Engine::Button>& button, int direction);
  Routine Hold(int direction);

  Ref<AccelerateButtonSetting> setting;
  Step step;
  bool isPressed = false;
  SubscriptionSlot stageTimer, repetition;
  Subscriptions listening;
};

// A counter between two bounds.
class AccelerateButton {
public:
  AccelerateButton(Ref<AccelerateButtonSetting> setting, Ref<Engine::Button> increaseButton, Ref<Engine::Button> decreaseButton)
      : setting(setting), increaseButton(increaseButton), decreaseButton(decreaseButton) {}

  void Initialize(int value, int min, int max);  // the first value may lie outside
  void Dispose() { buttons.Unbind(); }

  ReadOnlyProperty<int> NowValue() const { return nowValue; }
  void RefreshValue(int value) { nowValue.Set(std::min(std::max(value, minValue), maxValue)); }

private:
  Ref<AccelerateButtonSetting> setting;
  Ref<Engine::Button> increaseButton, decreaseButton;
  ReactiveProperty<int> nowValue{0};
  int minValue = 0, maxValue = 0;
  StepButtons buttons;
};

}  // namespace Radez::QV::UI
