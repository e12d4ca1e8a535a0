/*
 * Combines single tween animations into a way in and a way out, each with a main sequence and
 * follow-ups for its end and for its rewinding. Register builds them once, on first use, and the
 * methods that play, place or complete them call it first. Play pauses the main sequence of the
 * other direction and runs main and follow-up one after the other in a routine.
 */
#include "game/foundation/tweening/TweenGroup.h"

namespace Radez::QV {

REGISTER(TweenGroup)

void TweenGroup::OnDestroyed() {
  for (const Sequences& sequences : {inward, outward})
    for (const Engine::Sequence& sequence : {sequences.Main, sequences.OnComplete, sequences.OnRewind}) sequence.Kill();
  // The single tweens are killed as well, since those that Build left out, or all of them if
  // nothing was ever registered, belong to no sequence.
  for (const auto* tweens : {&inwardTweens, &outwardTweens})
    for (const TweenInfo& info : *tweens)
      if (info.tweenAnimation) info.tweenAnimation->Tween().Kill();
}

TweenGroup::Sequences TweenGroup::Build(const std::vector<TweenInfo>& tweens) {
  const Sequences made{Engine::NewSequence(), Engine::NewSequence(), Engine::NewSequence()};
  for (const TweenInfo& info : tweens) {
    // Judged only once, when the group is registered: an animation that is inactive then stays out
    // of the sequences even if it is activated later.
    if (!info.tweenAnimation || !info.tweenAnimation->IsActive()) continue;
    const Engine::Tween& tween = info.tweenAnimation->Tween();
    switch (info.type) {
      case SequenceType::Append: made.Main.Append(tween); break;
      case SequenceType::Join: made.Main.Join(tween); break;
      case SequenceType::Insert: made.Main.Insert(info.insertTime, tween); break;
      case SequenceType::Prepend: made.Main.Prepend(tween); break;
      // Follow-ups are only joined, so they run side by side; the place in time counts for the
      // main sequence alone.
      case SequenceType::OnComplete: made.OnComplete.Join(tween); break;
      case SequenceType::OnRewind: made.OnRewind.Join(tween); break;
    }
  }
  // Paused, because building must not start anything, and kept, because the same sequences are
  // played again and again.
  for (const Engine::Sequence& sequence : {made.Main, made.OnComplete, made.OnRewind}) sequence.Keep().Pause();
  return made;
}

void TweenGroup::Register() {
  // The flag is set and tested in one step, so later calls cost nothing and never build a second
  // set.
  if (std::exchange(isRegistered, true)) return;
  inward = Build(inwardTweens);
  outward = Build(outwardTweens);
}

bool TweenGroup::Has(const std::vector<TweenInfo>& tweens, const Ref<Engine::TweenAnimation>& animation) {
  // Entries without an animation are passed over first, so asking for a null one gives false.
  return std::ranges::any_of(tweens, [&](const TweenInfo& info) { return info.tweenAnimation && info.tweenAnimation == animation; });
}

// The tweens are built and the other direction paused within the call itself. Sharing lets several
// subscribers follow one run instead of each starting their own.
Observable<Unit> TweenGroup::Play(Sequences& played, Sequences& stopped, bool isBackwards) {
  Register();
  stopped.Main.Pause();
  return Engine::FromRoutine([group = Ref<TweenGroup>(this), main = played.Main,
                              followUp = isBackwards ? played.OnRewind : played.OnComplete,
                              isBackwards] { return group->Run(main, followUp, isBackwards); })
      .Share();
}

// The sequences come by value because the routine goes on after its caller has returned;
// references could then point to nothing.
Routine TweenGroup::Run(Engine::Sequence main, Engine::Sequence followUp, bool isBackwards) {
  if (isBackwards) {
    // Starts from the far end whatever the present position, so going backwards always takes the
    // full way.
    main.GoTo(main.Duration()).PlayBackwards();
    co_await Rewound(main);
  } else {
    main.GoTo(0s).Play();
    co_await main;
  }
  // Reached only when the main sequence is through; the routine ends with the follow-up, not
  // before.
  followUp.Restart();
  co_await followUp;
}

void TweenGroup::JoinWayInAndOut(const Engine::Sequence& whole) {
  Register();
  Seconds begin(0);
  // Each part begins where the one before it ends: lengths of 0.5, 0.1, 0.4 and 0.2 s give
  // beginnings at 0, 0.5, 0.6 and 1.0 s.
  for (const Engine::Sequence& part : {inward.Main, inward.OnComplete, outward.Main, outward.OnComplete}) {
    whole.Insert(begin, part);
    begin += part.Duration();
  }
}

// Jumps to the state that a full run in that direction would leave: backwards the main sequence
// stands at its beginning, forwards at its end, and the matching follow-up is completed last.
void TweenGroup::ForceComplete(Sequences& sequences, bool isBackwards) {
  Register();
  if (isBackwards) {
    sequences.Main.Rewind();
    sequences.OnRewind.Complete();
  } else {
    sequences.Main.Complete();
    sequences.OnComplete.Complete();
  }
}

void TweenGroup::ChangeInwardSequencePosition(Seconds position) {
  // The position may be asked for before anything was played, when there is no sequence to move
  // yet.
  Register();
  inward.Main.GoTo(position);
}
void TweenGroup::ChangeOutwardSequencePosition(Seconds position) {
  Register();
  outward.Main.GoTo(position);
}

bool TweenGroup::IsPlayingInwardTweens() const {
  return inward.Main.IsPlaying() || inward.OnComplete.IsPlaying() || inward.OnRewind.IsPlaying();
}
bool TweenGroup::IsPlayingOutwardTweens() const { return outward.Main.IsPlaying(); }

}  // namespace Radez::QV
