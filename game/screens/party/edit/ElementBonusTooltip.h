#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "game/foundation/tweening/TweenGroup.h"

namespace Radez::QV::UI {

// Says for a moment what a hero gains from the others of his element.
class ElementBonusTooltip : public Engine::Component {
  FIELDS(ElementBonusTooltip, (Ref<Engine::Label>, title), (Ref<Engine::Label>, description), (Ref<Engine::Image>, background),
         (Seconds, duration, 1.0), (Ref<TweenGroup>, tweenGroup))

public:
  void Play(std::uint8_t elementType, const std::string& text);  // not while it is seen
  void Close();                                                  // at once
  static std::string GetTypeText(std::uint8_t elementType);

private:
  Routine Appear();

  SubscriptionSlot playing;
};

}  // namespace Radez::QV::UI
