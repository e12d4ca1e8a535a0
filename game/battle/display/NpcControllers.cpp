/*
 * Turns an event published by a screen into a spoken line and a gesture of the display character.
 * The event picks a rule, the rule draws one answer, and a timer holds that answer back for its
 * delay before chance decides whether it is played. Waiting answers may pile up, but the running
 * line has a single slot, which settles whether the next one is dropped or cuts in.
 */
#include "game/battle/display/NpcControllers.h"

#include "engine/maths/Random.h"
#include "game/battle/display/MannequinCharacter.h"
#include "game/foundation/maths/MathUtility.h"
#include "game/ui/media/SystemCueSheets.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::Mannequin {
namespace {

template <class Setting, class Emotion>
const EmotionRule* RuleFor(const std::vector<Setting>& settings, Emotion emotion) {
  const auto found = std::ranges::find(settings, emotion, &Setting::emotion);
  return found == settings.end() ? nullptr : &*found;
}

}  // namespace

REGISTER(ArenaEmotionSetting)
REGISTER(SmithEmotionSetting)

const EmotionLot* EmotionRule::Lot() const {
  std::vector<int> weights;
  for (const EmotionLot& lot : emotionLots) weights.push_back(lot.weight);
  const int drawn = MathUtility::GetRandomIndex(weights);
  return drawn < 0 ? nullptr : &emotionLots[static_cast<std::size_t>(drawn)];
}

const EmotionRule* ArenaEmotionSetting::GetSetting(ArenaEmotion emotion) const { return RuleFor(settings, emotion); }
const EmotionRule* SmithEmotionSetting::GetSetting(SmithEmotion emotion) const { return RuleFor(settings, emotion); }

MannequinCvControllerBase::MannequinCvControllerBase(const Engine::CueSheetPtr& lines) : cueSheetName(lines ? lines->Name() : "") {}
ArenaNpcController::ArenaNpcController() : NpcController(Media::SystemCueSheets::ArenaNpcSystemCv()) {}
SmithNpcController::SmithNpcController() : NpcController(Media::SystemCueSheets::SmithNpcSystemCv()) {}

// The lot is copied into the timer, so a waiting answer does not lean on the settings it was drawn
// from. The chance is thrown when the delay is over; a probability of 100 passes every draw.
void MannequinCvControllerBase::Reserve(const EmotionRule* rule) {
  const EmotionLot* drawn = rule ? rule->Lot() : nullptr;
  if (!drawn) return;
  Engine::Timer(Seconds(drawn->fireDelay))
      .Where([probability = rule->fireProbability] { return probability >= Engine::Random::Range(0, 100); })
      .Subscribe([this, lot = *drawn] { PlayEmotion(static_cast<std::uint32_t>(lot.cvID), lot.emotionType, lot.overrideEmotion); })
      .AddTo(reservations);
}

// Without the override a line that comes too early is dropped, not queued. The old line must be
// stopped before Play, which overwrites the only handle to it.
void MannequinCvControllerBase::PlayEmotion(std::uint32_t cvID, EmoitonType type, bool overrideEmotion) {
  const Ref<Mannequin> model = ModelOf(mannequinCharacter);
  if (!model) return;
  if (!runningLine.IsEmpty()) {
    if (!overrideEmotion) return;
    playback.Stop();
  }
  model->ExecuteEmotion(type);
  Play(cvID)
      .Subscribe([model] {
        if (model && !model->IsCurrentIdle()) model->EndLoop();
      })
      .AddTo(runningLine);
}

Observable<Unit> MannequinCvControllerBase::Play(std::uint32_t index) {
  // The number is padded to three digits: 7 asks for CV_007.
  playback = Media::Play(cueSheetName, Engine::Format("CV_{0:D3}", index));
  return Engine::EveryFrame().First([line = playback] { return line.Status() == Engine::PlaybackStatus::Removed; });
}

}  // namespace Radez::QV::Mannequin
