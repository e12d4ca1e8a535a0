#pragma once
#include "engine/ui/Label.h"
#include "game/foundation/tweening/TweenGroup.h"
#include "game/ui/toast/ToastMessages.h"

namespace Radez::QV::Toast {

// A place on the screen where one thing after the other comes, stays for its time and goes.
class ToastView : public Engine::Component {
  FIELDS(ToastView)

public:
  ReadOnlyProperty<bool> IsPlaying() const { return isPlaying; }
  void Dismiss() { isDismissed = true; }  // what it shows goes now

protected:
  // In by the object's own motion, and out the same way.
  Routine Show(Seconds duration);

private:
  ReactiveProperty<bool> isPlaying{false};
  bool isDismissed = false;
};

class TextToastView : public ToastView {
  // A look for each kind of message, in its order from Info on.
  FIELDS(TextToastView, (Ref<Engine::Label>, message), (Ref<Engine::Image>, frame), (std::vector<Ref<Engine::ShapeStyle>>, frameStyles))

public:
  void Play(const ToastMessage& toast);
};

class InstantTalkView : public ToastView {
  FIELDS(InstantTalkView, (Ref<SceneObject>, talkerNameFrame), (Ref<Engine::Label>, talkerName), (Ref<Engine::Label>, message),
         (Ref<Engine::RawImage>, icon))

public:
  void Play(const InstantTalk& talk);
};

// Banners with a motion of their own, one for each effect.
class EffectToastView : public Engine::Component {
public:
  struct EffectData {
    FIELDS(EffectData, (EffectType, type), (Ref<SceneObject>, banner), (Ref<Engine::Label>, text), (Seconds, duration, 2))
  };

private:
  FIELDS(EffectToastView, (std::vector<EffectData>, effects))

public:
  ReadOnlyProperty<bool> IsPlaying() const { return isPlaying; }
  void Play(const ToastMessage& toast);  // nothing when there is no banner for the effect
  void Dismiss();

private:
  ReactiveProperty<bool> isPlaying{false};
  Ref<SceneObject> shownBanner;
  SubscriptionSlot end;
};

}  // namespace Radez::QV::Toast
