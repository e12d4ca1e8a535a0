#pragma once
#include "engine/tween/Sequence.h"
#include "engine/tween/TweenAnimation.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV {

// How a popup, a screen or a view appears and disappears: the animations that its template names, in an inward and an outward sequence.
// After each of the two, further ones may follow.
class TweenGroup : public Engine::Component {
public:
  enum class SequenceType : std::int32_t {
    Append,      // after all before it
    Join,        // beside the one before it
    Insert,      // at its time
    Prepend,     // before all others
    OnComplete,  // when the sequence has ended
    OnRewind,    // when it has been played backwards
  };
  struct TweenInfo {
    FIELDS(TweenInfo, (Ref<Engine::TweenAnimation>, tweenAnimation), (SequenceType, type, SequenceType::Join), (Seconds, insertTime))
  };

private:
  FIELDS(TweenGroup, (std::vector<TweenInfo>, inwardTweens), (std::vector<TweenInfo>, outwardTweens))

public:
  void OnDestroyed() override;

  // One value when the sequence and what follows it have ended. It plays when the stream is subscribed, once for all subscribers. The other
  // sequence stops where it is: who waits for that goes on waiting until it is played again.
  Observable<Unit> PlayInwardTweens(bool isBackwards = false) { return Play(inward, outward, isBackwards); }
  Observable<Unit> PlayOutwardTweens(bool isBackwards = false) { return Play(outward, inward, isBackwards); }
  // The way out of sight, and backwards from there into sight again. A group without outward animations takes the inward ones back.
  Observable<Unit> PlayWayOut(bool isBackwards = false) {
    return IsEmptyOutwardTween() ? PlayInwardTweens(!isBackwards) : PlayOutwardTweens(isBackwards);
  }
  // The way in and then the way out become a part of that sequence, from its start on. It alone drives the group from then on: for what
  // comes and goes all the time.
  void JoinWayInAndOut(const Engine::Sequence& whole);
  // To the end at once, or back to the start.
  void ForceCompleteInwardTweens(bool isBackwards = false) { ForceComplete(inward, isBackwards); }
  void ForceCompleteOutwardTweens(bool isBackwards = false) { ForceComplete(outward, isBackwards); }
  void ForceCompleteWayOut() {
    if (IsEmptyOutwardTween())
      ForceCompleteInwardTweens(true);
    else
      ForceCompleteOutwardTweens();
  }
  // Stands still there.
  void ChangeInwardSequencePosition(Seconds position);
  void ChangeOutwardSequencePosition(Seconds position);

  bool IsPlayingInwardTweens() const;   // also what follows
  bool IsPlayingOutwardTweens() const;  // without what follows
  bool IsEmptyInwardTween() const { return inwardTweens.empty(); }
  bool IsEmptyOutwardTween() const { return outwardTweens.empty(); }
  bool IsExistInwardTween(const Ref<Engine::TweenAnimation>& animation) const { return Has(inwardTweens, animation); }
  bool IsExistOutwardTween(const Ref<Engine::TweenAnimation>& animation) const { return Has(outwardTweens, animation); }

private:
  struct Sequences {
    Engine::Sequence Main, OnComplete, OnRewind;
  };
  static Sequences Build(const std::vector<TweenInfo>& tweens);
  static bool Has(const std::vector<TweenInfo>& tweens, const Ref<Engine::TweenAnimation>& animation);
  void Register();
  Observable<Unit> Play(Sequences& played, Sequences& stopped, bool isBackwards);
  Routine Run(Engine::Sequence main, Engine::Sequence followUp, bool isBackwards);
  void ForceComplete(Sequences& sequences, bool isBackwards);

  Sequences inward, outward;
  bool isRegistered = false;
};
ENUM_NAMES(TweenGroup::SequenceType, Append, Join, Insert, Prepend, OnComplete, OnRewind)

}  // namespace Radez::QV
