/*
 * Passes the calls on a handle to the run that its copies share. Without a run they do nothing,
 * and the setters return the handle so that calls can be chained. NewTween starts its run at once,
 * but the first step comes in the next frame, so settings chained behind it still count.
 */
#include "engine/tween/Tween.h"

namespace Engine {

using Detail::TweenRun;
using Detail::ValueRun;

namespace {

template <class Action>
void WithValue(const Handle<TweenRun>& run, Action action) {
  // The cast gives null for an empty handle and for a sequence, so SpeedBased, From, ChangeEnd and
  // Change have no effect on either.
  if (auto* value = dynamic_cast<ValueRun*>(run.Get())) action(*value);
}

}  // namespace

const Tween& Tween::Delay(Seconds span) const {
  if (run) run->SetDelay(span.count());
  return *this;
}
const Tween& Tween::Ease(Engine::Ease ease) const {
  // An ease set after a curve removes the curve.
  if (run) run->SetEase(ease);
  return *this;
}
const Tween& Tween::Ease(Curve curve) const {
  if (run) run->SetCurve(std::move(curve));
  return *this;
}
const Tween& Tween::Loops(std::int64_t count, LoopKind kind) const {
  if (run) run->SetLoops(count, kind);
  return *this;
}
const Tween& Tween::SpeedBased() const {
  WithValue(run, [](ValueRun& value) { value.SetSpeedBased(); });
  return *this;
}
const Tween& Tween::From(const TweenValue& start) const {
  WithValue(run, [&](ValueRun& value) { value.SetFrom(start); });
  return *this;
}
const Tween& Tween::Keep() const {
  if (run) run->Keep();
  return *this;
}
const Tween& Tween::OnStart(std::function<void()> action) const {
  if (run) run->SetOnStart(std::move(action));
  return *this;
}
const Tween& Tween::OnStep(std::function<void()> action) const {
  if (run) run->SetOnStep(std::move(action));
  return *this;
}
const Tween& Tween::OnComplete(std::function<void()> action) const {
  if (run) run->SetOnComplete(std::move(action));
  return *this;
}

const Tween& Tween::Play() const {
  if (run) run->Play(TweenRun::Way::On);
  return *this;
}
const Tween& Tween::PlayBackwards() const {
  if (run) run->Play(TweenRun::Way::Back);
  return *this;
}
const Tween& Tween::Pause() const {
  if (run) run->Pause();
  return *this;
}
const Tween& Tween::Restart(bool withDelay) const {
  if (run) run->Restart(withDelay);
  return *this;
}
const Tween& Tween::Rewind() const {
  if (run) run->Rewind();
  return *this;
}
const Tween& Tween::GoTo(Seconds position) const {
  if (run) run->GoTo(position.count());
  return *this;
}
void Tween::Complete() const {
  if (run) run->Complete();
}
// Takes the same way as the end of an owner given to BoundTo.
void Tween::Kill() const { AsSubscription().Dispose(); }
void Tween::ChangeEnd(const TweenValue& end) const {
  WithValue(run, [&](ValueRun& value) { value.ChangeEnd(end); });
}
void Tween::Change(const TweenValue& from, const TweenValue& to, Seconds duration) const {
  WithValue(run, [&](ValueRun& value) { value.Change(from, to, duration.count()); });
}

Seconds Tween::Duration(bool withLoops) const {
  if (!run) return Seconds(0);
  // Without loops, a tween by speed that has not begun reads its target to answer, so the result
  // may differ from one call to the next.
  return Seconds(withLoops ? run->Length() : run->Duration());
}
Observable<Unit> Tween::Completed() const {
  // Decided when somebody subscribes, not here. The stream holds the run itself, so it does not
  // need this handle to live on.
  return Defer([run = run] { return run ? run->WhenCompleted() : Empty<Unit>(); });
}
Observable<Unit> Rewound(const Tween& tween) {
  return Defer([run = tween.run] { return run ? run->WhenRewound() : Empty<Unit>(); });
}

Tween NewTween(Detail::Function read, Detail::Function write, const TweenValue& end, Seconds duration) {
  const Tween tween(new ValueRun(std::move(read), std::move(write), end, duration.count()));
  // Play returns a reference to the local handle, and the return type makes a copy of it.
  return tween.Play();
}

}  // namespace Engine
