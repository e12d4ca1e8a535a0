#pragma once
#include "game/foundation/EngineNames.h"
#include "game/talk/Fwd.h"

namespace Radez::QV::Talk {

// How the player takes a story: paused, hurried, turning its pages by itself, or skipped. Once it is done, the whole game stands still
// for as long as this lives.
class PlaybackModes {
public:
  PlaybackModes(TimelineController& timeline, TypewriterEffect& typewriter, const Observable<bool>& isChoosingMode,
                const Observable<bool>& isLogViewMode);
  PlaybackModes(const PlaybackModes&) = delete;
  ~PlaybackModes();

  // --- What the player does ---
  const ReactiveProperty<bool> IsPaused{false}, IsAutoMode{false};
  const ReactiveProperty<bool> IsStorySkipConfirmationMode{false}, IsStorySkipped{false};
  // Ends a pause; else it shows the whole page, or turns it.
  void OnTapped();

  // --- What the story does ---
  const ReactiveProperty<bool> IsReadyToStart{false}, IsUserContractShown{false}, IsTimelinePlayingFinished{false};
  void SetAutoModeWaitTime(float seconds) { autoModeWaitTime = Seconds(seconds); }
  void BeginPage(bool allowFullSkip);
  // One value when the page is turned.
  Observable<Unit> EndPage();

  // --- What follows from both ---
  const ReadOnlyProperty<bool>& IsEndOfPageReached() const { return isEndOfPageReached; }
  const ReadOnlyProperty<bool>& IsDone() const { return isDone; }
  const ReadOnlyProperty<bool>& IsTimelinePaused() const { return isTimelinePaused; }

private:
  void RequestPageSkip();
  void OnTimelinePause(bool isPaused);
  void OnPageSkipRequested();

  TimelineController& timeline;
  TypewriterEffect& typewriter;
  ReactiveProperty<bool> isEndOfPageReached{false};
  ReadOnlyProperty<bool> isDone, isTimelinePaused, isTextTrackPaused;
  bool isPageSkipped = false, isPageFullSkipMode = false;
  Seconds autoModeWaitTime = 3s;
  Subject<Unit> pageTurned;
  SubscriptionSlot autoTurn;
  Subscriptions subscriptions;
};

}  // namespace Radez::QV::Talk
