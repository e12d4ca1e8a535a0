/*
 * Plays other tweens along one timeline. The handle's methods go through With, which adds to a
 * live run or kills the tween offered to one that has ended. JoinSequence takes a part over and
 * fixes its length. Write turns the moment it is given into a position on the timeline, and
 * DriveParts brings the parts there, forwards or backwards. A part's functions may kill or restart
 * the sequence, so DriveParts stops as soon as `round` has changed.
 */
#include "engine/tween/Sequence.h"

#include <cassert>

namespace Engine {
namespace {

class SequenceRun final : public Detail::TweenRun {
public:
  void Add(double at, const Handle<TweenRun>& run) {
    if (!run) return;
    const std::optional<double> length = run->JoinSequence();
    if (!length) return;
    at = std::max(at, 0.0);
    // Finds the first part that starts later, so equal times stay in the order of adding.
    // DriveParts plays them in that order and undoes them in reverse.
    const auto later = std::find_if(parts.begin(), parts.end(), [at](const Part& part) { return part.at > at; });
    parts.insert(later, {at, *length, run});
    lastAdded = at;
    duration = std::max(duration, at + *length);
  }
  void Append(const Handle<TweenRun>& run) { Add(duration, run); }
  void Join(const Handle<TweenRun>& run) { Add(lastAdded, run); }
  void Prepend(const Handle<TweenRun>& run) {
    const std::optional<double> length = run ? run->JoinSequence() : std::nullopt;
    if (!length) return;
    // With 0.5 put in front, a part at 1 moves to 1.5. The next Join goes to 0, beside the new
    // part.
    for (Part& part : parts) part.at += *length;
    parts.insert(parts.begin(), {0, *length, run});
    lastAdded = 0;
    duration += *length;
  }
  void AppendInterval(double span) {
    // A Join after an interval starts together with the interval, not behind it.
    lastAdded = duration;
    duration += std::max(span, 0.0);
  }

protected:
  void Write(const Moment& moment, Way going, bool isSilent) override {
    const std::uint32_t here = round;
    // A long stall of an endless one must not run all the loops that nobody saw.
    if (IsEndless() && moment.Loop - loop > 4) loop = moment.Loop - 2 - (moment.Loop - loop) % 2;
    // Each loop passed is driven to its edge, so that the parts' functions are called. The skip
    // above leaves out an even number of loops: from 0 to 9 it resumes at 6.
    while (loop != moment.Loop) {
      const bool isOn = loop < moment.Loop;
      DriveParts(isOn != IsMirrored(loop) ? duration : 0, isOn != IsMirrored(loop) ? Way::On : Way::Back, isSilent);
      if (round != here) return;
      loop += isOn ? 1 : -1;
      // All parts jump to where the next run begins.
      const double begin = isOn != IsMirrored(loop) ? 0 : duration;
      if (position != begin) DriveParts(begin, begin == 0 ? Way::Back : Way::On, true);
    }
    const bool isMirrored = IsMirrored(loop);
    // At 0.25 of a mirrored loop the parts stand at 0.75, and they move back while time goes on.
    const double share = isMirrored ? 1 - moment.Share : moment.Share;
    const bool isOn = (going == Way::On) != isMirrored;
    DriveParts((HasShape() ? static_cast<double>(Shaped(share)) : share) * duration, isOn ? Way::On : Way::Back, isSilent);
  }
  void OnEnded() override {
    // The list is emptied first, so whatever a part's end sets off finds no parts here.
    for (const Part& part : std::exchange(parts, {})) part.run->Dispose();
  }

private:
  struct Part {
    double at;
    double length;
    Handle<TweenRun> run;
  };

  void DriveParts(double to, Way going, bool isSilent) {
    const std::uint32_t here = round;
    const double from = std::exchange(position, to);
    // An ease may swing back while time goes on, so the way follows the move itself. The given one
    // decides when nothing moves.
    if (to != from) going = to > from ? Way::On : Way::Back;
    if (going == Way::On) {
      for (std::size_t i = 0; i < parts.size() && parts[i].at <= to + tolerance; ++i) {
        const Part part = parts[i];
        // What has no length and was only written so far, because a jump ended right here, still has its function to call.
        const bool isUntold = !isSilent && !part.run->IsComplete() && part.at >= from;
        if (part.run->StandsAtEnd() && !isUntold) continue;
        part.run->Drive(std::max(to - part.at, 0.0), Way::On, isSilent);
        if (round != here) return;
      }
    } else {
      // The last first, so that what moves one value several times leaves its earliest.
      for (std::size_t i = parts.size(); i-- > 0;) {
        const Part part = parts[i];
        const double end = part.at + part.length;
        // Going back to 2.5, a part from 1 to 2 stays at its end, as it is not reached yet. At
        // exactly 2 it stays too, but a part without length there is undone.
        const bool isOver = part.run->StandsAtEnd() && (end < to || (end == to && part.length > 0));
        if (isOver || part.run->StandsAtStart()) continue;
        part.run->Drive(std::max(to - part.at, 0.0), Way::Back, isSilent);
        if (round != here) return;
      }
    }
  }

  std::vector<Part> parts;  // in order of time
  double lastAdded = 0;     // where
  double position = 0;      // where the parts stand
  std::int64_t loop = 0;
};

}  // namespace

// What is added to a sequence that was killed goes with it.
template <class Action>
const Sequence& Sequence::With(const Tween& tween, Action add) const {
  // The cast below relies on NewSequence, the one maker of a Sequence with a run, giving it a
  // SequenceRun.
  assert(run && "NewSequence makes a sequence that takes tweens");
  if (IsActive())
    add(static_cast<SequenceRun&>(*run), tween.run);
  else
    tween.Kill();
  return *this;
}

const Sequence& Sequence::Append(const Tween& tween) const {
  return With(tween, [](SequenceRun& sequence, const auto& part) { sequence.Append(part); });
}
const Sequence& Sequence::Join(const Tween& tween) const {
  return With(tween, [](SequenceRun& sequence, const auto& part) { sequence.Join(part); });
}
const Sequence& Sequence::Insert(Seconds at, const Tween& tween) const {
  return With(tween, [at](SequenceRun& sequence, const auto& part) { sequence.Add(at.count(), part); });
}
const Sequence& Sequence::Prepend(const Tween& tween) const {
  return With(tween, [](SequenceRun& sequence, const auto& part) { sequence.Prepend(part); });
}
const Sequence& Sequence::AppendInterval(Seconds span) const {
  return With({}, [span](SequenceRun& sequence, const auto&) { sequence.AppendInterval(span.count()); });
}
const Sequence& Sequence::AppendCallback(std::function<void()> action) const {
  // This run is never played by itself: the sequence drives it to its end, where Finish calls the
  // action.
  const Tween moment(new Detail::TweenRun());
  return Append(moment.OnComplete(std::move(action)));
}

Sequence NewSequence() {
  const Sequence sequence(new SequenceRun());
  sequence.Play();
  return sequence;
}

}  // namespace Engine
