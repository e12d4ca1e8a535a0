#pragma once
#include "engine/ui/Canvas.h"
#include "game/foundation/tweening/TweenGroup.h"

namespace Radez::QV::UI {

enum class GlobalMenuUIFadeType : std::int32_t {
  None,   // at once
  Tween,  // by the strip's own motion
};

// A strip that frames the screens of many scenes. It is open exactly while its canvas is enabled.
//
// All streams are cold: a change happens when its stream is subscribed, and goes on when nobody listens any more. It gives one value at its
// end; none when there is nothing to change, or when a later change of the same strip takes its place.
class GlobalUIBase : public Engine::Component {
  FIELDS(GlobalUIBase)

public:
  virtual void Initialize() = 0;  // once, by the menu
  virtual Observable<Unit> Open(GlobalMenuUIFadeType type) { return SwitchEnable(true, type); }
  virtual void ChangeInteractable(bool isEnable) = 0;

  Observable<Unit> Close(GlobalMenuUIFadeType type) { return SwitchEnable(false, type); }
  // A strip that is opened at once while it is closed stays out of sight, ready for its motion: a scene says how it wants the menu before
  // its first screen brings it in.
  Observable<Unit> SwitchEnable(bool isOpen, GlobalMenuUIFadeType type);
  bool IsEnable() const { return Canvas().Enabled(); }

private:
  Engine::Canvas& Canvas() const { return *GetComponent<Engine::Canvas>(); }
  void Change(bool isOpen, GlobalMenuUIFadeType type, const Engine::Observer<Unit>& observer);

  SubscriptionSlot running;
};

}  // namespace Radez::QV::UI
