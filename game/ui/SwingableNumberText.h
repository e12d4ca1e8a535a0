#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// A number that counts up or down to a new one: gold in the header, the parameters of a hero who grows. A plain member of a component.
class SwingableNumberText {
  FIELDS(SwingableNumberText, (Ref<Engine::Label>, displayText), (Engine::Ease, ease, Engine::Ease::OutCubic), (Seconds, duration, 0.3))

public:
  struct Count {
    bool isSkipTween = false;  // it is there with the next frame
    bool isPlaySE = false;     // it ticks, when a sound was registered
    std::string prefix = {};   // "+{0}"; a count that is running keeps its own
    std::optional<std::int64_t> initialValue = {};
  };
  void ExecuteTween(std::int64_t target) { ExecuteTween(target, {}); }
  void ExecuteTween(std::int64_t target, const Count& count);
  void ForceComplete() const { tweener.Complete(); }
  // At most a hundred times a second, while the text can be seen.
  void RegisterValueChangeSE(std::string cueName);

  const Ref<Engine::Label>& DisplayText() const { return displayText; }
  const ReadOnlyProperty<std::int64_t>& Current() const { return current; }
  bool IsComplete() const { return isComplete; }

private:
  void Show(std::int64_t number, const std::string& prefix) const;

  ReactiveProperty<std::int64_t> current{0};
  bool isComplete = false;
  bool isPlaySE = false;
  Engine::Tween tweener;
  SubscriptionSlot counting, ticking;
};

}  // namespace Radez::QV::UI
