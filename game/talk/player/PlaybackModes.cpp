#include "game/talk/player/PlaybackModes.h"

#include "engine/core/Clock.h"
#include "game/talk/dialogue/TypewriterEffect.h"
#include "game/talk/script/TalkEngine.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::Talk {

namespace {

ReadOnlyProperty<bool> AnyOf(const std::vector<Observable<bool>>& flags) {
  return Engine::CombineLatest(flags).Select([](const std::vector<bool>& all) { return std::ranges::count(all, true) > 0; }).ToProperty();
}

void FreezeGame(bool isFrozen) {
  Engine::Clock::SetScale(isFrozen ? 0 : 1);
  Media::SoundUtility::OnGamePaused(isFrozen);
}

}  // namespace

PlaybackModes::PlaybackModes(TimelineController& timeline, TypewriterEffect& typewriter, const Observable<bool>& isChoosingMode,
                             const Observable<bool>& isLogViewMode)
    : timeline(timeline),
      typewriter(typewriter),
      isDone(AnyOf({IsTimelinePlayingFinished, IsStorySkipped})),
      isTimelinePaused(AnyOf({isDone, IsStorySkipConfirmationMode, isLogViewMode, IsPaused})),
      isTextTrackPaused(AnyOf({isChoosingMode, IsUserContractShown, isTimelinePaused})) {
  isTimelinePaused.Subscribe([this](bool isPaused) { OnTimelinePause(isPaused); }).AddTo(subscriptions);
  isTextTrackPaused.Subscribe([this](bool isPaused) { this->typewriter.SetSpeed(isPaused ? 0 : 1); }).AddTo(subscriptions);
  Engine::CombineLatest(Observable<bool>(IsAutoMode), Observable<bool>(isEndOfPageReached))
      .Subscribe([this](bool isAuto, bool isAtEnd) {
        autoTurn.Clear();
        if (isAuto && isAtEnd) this->timeline.Scheduler().Schedule(autoModeWaitTime, [this] { RequestPageSkip(); }).AddTo(autoTurn);
      })
      .AddTo(subscriptions);
}

PlaybackModes::~PlaybackModes() { FreezeGame(false); }

void PlaybackModes::OnTapped() {
  if (IsPaused.Value())
    IsPaused.Set(false);
  else
    RequestPageSkip();
}

void PlaybackModes::BeginPage(bool allowFullSkip) {
  isPageSkipped = false;
  isPageFullSkipMode = allowFullSkip;
}

Observable<Unit> PlaybackModes::EndPage() {
  isEndOfPageReached.Set(true);
  return pageTurned.First();
}

// The tap that has completed a page does not turn it too.
void PlaybackModes::RequestPageSkip() {
  const bool isAtEnd = isEndOfPageReached.Value();
  if (isTextTrackPaused.Value() || (isPageSkipped && !isAtEnd)) return;
  OnPageSkipRequested();
  if (!isAtEnd) return;
  isEndOfPageReached.Set(false);
  pageTurned.OnNext();
}

// While a page is typed, only its text is hurried. At its end, all else is.
void PlaybackModes::OnPageSkipRequested() {
  const bool skipsAll = isPageFullSkipMode, isAtEnd = isEndOfPageReached.Value();
  if (const Block* block = timeline.RunningBlock())
    for (const auto& [id, track] : block->Tracks())
      if (skipsAll || isAtEnd != (id == TalkEngine::TextTrackId())) track.Skip();
  isPageSkipped = true;
  typewriter.Flush(false);
}

void PlaybackModes::OnTimelinePause(bool isPaused) {
  FreezeGame(isPaused);
  timeline.TimeScale().SetRawValue(isPaused ? 0 : 1);
  if (const Block* block = timeline.RunningBlock())
    for (const auto& [id, track] : block->Tracks()) track.Pause(isPaused);
}

}  // namespace Radez::QV::Talk
