#pragma once
#include "engine/tween/Tween.h"

namespace Engine {

// A tween over others, each at its time. They are driven by it alone from then on, whatever they did before; their delays are part of
// their length, and an endless one counts once. An ease bends the whole time, there is none by default. A part whose target is gone
// leaves a gap, the rest goes on. AppendCallback's functions are called when time passes them forwards.
class Sequence : public Tween {
public:
  Sequence() = default;  // none: NewSequence makes one

  const Sequence& Append(const Tween& tween) const;
  const Sequence& Join(const Tween& tween) const;  // beside what was added last; at the beginning when there is nothing yet
  const Sequence& Insert(Seconds at, const Tween& tween) const;
  const Sequence& Prepend(const Tween& tween) const;  // all others come later
  const Sequence& AppendInterval(Seconds span) const;
  const Sequence& AppendCallback(std::function<void()> action) const;

private:
  friend Sequence NewSequence();
  explicit Sequence(Handle<Detail::TweenRun> run) : Tween(std::move(run)) {}
  template <class Action>
  const Sequence& With(const Tween& tween, Action add) const;
};

// Plays by itself like every tween; an empty one completes in the next frame.
Sequence NewSequence();

}  // namespace Engine
