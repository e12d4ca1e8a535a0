#pragma once
// Changes over time: of a place, a colour, a number.
//
//   MoveLocalTo(card, {0, 40, 0}, 300ms).Delay(100ms).Ease(Ease::OutBack).OnComplete([this] { Turn(); }).BoundTo(this);
//   co_await FadeTo(window, 0, 200ms);
//
// A tween plays by itself from the next frame on, in real time, until it is paused; nothing completes inside the call that makes or
// plays it. It ends quietly with its target, or with the object that it is bound to: bind it to whatever its functions touch.
#include "engine/tween/TweenRun.h"

namespace Engine {

// A handle; copies are the same tween. Dropping it changes nothing. Once the tween has ended it is gone, and every call is harmless.
class Tween {
public:
  Tween() = default;  // one that has ended

  // --- Before it begins ---
  const Tween& Delay(Seconds span) const;
  const Tween& Ease(Engine::Ease ease) const;
  const Tween& Ease(Curve curve) const;                                             // over the duration as 0 to 1
  const Tween& Loops(std::int64_t count, LoopKind kind = LoopKind::Restart) const;  // or Endless
  const Tween& SpeedBased() const;                                                  // the duration is a speed: units a second
  const Tween& From(const TweenValue& start) const;  // else the value that it finds when it begins, after the delay
  const Tween& Keep() const;                         // its end does not take it away: it can be played again
  // Setting a function replaces the one before.
  const Tween& OnStart(std::function<void()> action) const;  // once, when it begins
  const Tween& OnStep(std::function<void()> action) const;   // after each new value
  const Tween& OnComplete(std::function<void()> action) const;
  // An object, or a bag of subscriptions.
  template <class Owner>
  const Tween& BoundTo(Owner&& owner) const {
    AsSubscription().AddTo(std::forward<Owner>(owner));
    return *this;
  }

  // --- Control; a tween in a sequence is driven by that alone and takes only Kill ---
  const Tween& Play() const;           // forwards; at its end it stays there
  const Tween& PlayBackwards() const;  // stops at its start
  const Tween& Pause() const;
  const Tween& Restart(bool withDelay = true) const;
  const Tween& Rewind() const;                  // to its start, and stops
  const Tween& GoTo(Seconds position) const;    // behind the delay; calls nothing, and stops
  void Complete() const;                        // jumps to the end, with its functions; an endless one to the end of its loop
  void Kill() const;                            // leaves the value where it is and calls nothing
  void ChangeEnd(const TweenValue& end) const;  // goes on from the present value, for the full duration or at the same speed
  void Change(const TweenValue& from, const TweenValue& to, Seconds duration) const;  // from the start, playing or paused as before

  // --- State ---
  bool IsActive() const { return run && !run->HasEnded(); }
  bool IsPlaying() const { return run && run->IsPlaying(); }
  bool IsComplete() const { return run && run->IsComplete(); }
  Seconds Duration(bool withLoops = true) const;  // without the delay
  // One value at the next end, at once when it has completed. Nothing but the end of the stream after a kill or with a lost target.
  // Who waits for a tween that is paused or turned back waits on.
  Observable<Unit> Completed() const;
  Observable<Unit> AsObservable() const { return Completed(); }

  Subscription AsSubscription() const { return run ? Subscription(run) : Subscription(); }

protected:
  explicit Tween(Handle<Detail::TweenRun> run) : run(std::move(run)) {}
  Handle<Detail::TweenRun> run;

private:
  friend class Sequence;
  friend Observable<Unit> Rewound(const Tween& tween);
  friend Tween NewTween(Detail::Function read, Detail::Function write, const TweenValue& end, Seconds duration);
};

// Ends when the tween stands at its start again: `co_await Rewound(opening.PlayBackwards())`.
Observable<Unit> Rewound(const Tween& tween);

// For kinds of tweens that find more than a start: see Finder and Writer.
Tween NewTween(Detail::Function read, Detail::Function write, const TweenValue& end, Seconds duration);

namespace Detail {
// Takes ValueRun::Ends& when the tween begins.
template <class Find>
Function Finder(Find find) {
  return Function(std::move(find),
                  [](void* find, const void*, void* ends) { (*static_cast<Find*>(find))(*static_cast<ValueRun::Ends*>(ends)); });
}
template <class Value, class Set>
Function Writer(Set setter) {
  return Function(std::move(setter), [](void* set, const void* value, void*) {
    (*static_cast<Set*>(set))(static_cast<const TweenValue*>(value)->As<Value>());
  });
}
template <class T>
struct Accessor;
template <class Owner, class Result>
struct Accessor<Result (Owner::*)() const> {
  using Target = Owner;
  using Value = std::decay_t<Result>;
};
}  // namespace Detail

// Takes what the getter gives to the end: a float, a whole number, a vector, a colour, a rotation.
template <class Get, class Set, class Value = std::decay_t<std::invoke_result_t<Get&>>>
Tween Animate(Get getter, Set setter, std::type_identity_t<Value> end, Seconds duration) {
  return NewTween(Detail::Finder([getter = std::move(getter)](Detail::ValueRun::Ends& ends) mutable { ends.From = getter(); }),
                  Detail::Writer<Value>(std::move(setter)), end, duration);
}
// The same for a property of an object, with which the tween ends: Animate<&Image::FillAmount, &Image::SetFillAmount>(gauge, 1, 300ms).
template <auto getter, auto setter, class Property = Detail::Accessor<decltype(getter)>>
Tween Animate(const Ref<std::type_identity_t<typename Property::Target>>& target, typename Property::Value end, Seconds duration) {
  return Animate([target] { return (*target.*getter)(); }, [target](const auto& value) { (*target.*setter)(value); }, end, duration)
      .BoundTo(target);
}

}  // namespace Engine
