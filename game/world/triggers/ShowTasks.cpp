/*
 * Plays sounds, sets the camera, publishes tutorial messages and shows words. Battle toasts and
 * talks pass through HintTask::Execute, which weighs an earlier clear and the difficulty before it
 * calls Show; the effect banner has no such gate and builds its text from the condition's words.
 * Initialize runs at each start of the trigger and prepares what Execute relies on, such as the
 * cue sheet or the note that the quest was cleared.
 */
#include "game/world/triggers/ShowTasks.h"

#include "game/battle/actors/ActorMessages.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/ui/media/CueSheetManager.h"
#include "game/ui/toast/Toaster.h"
#include "game/world/gimmicks/Starts.h"
#include "game/world/maps/Difficulty.h"
#include "game/world/maps/MapCheck.h"

namespace Radez::QV::Maps::Gimmicks::Triggers {

REGISTER(PlaySound)
REGISTER(SetCameraman)
REGISTER(SetDefaultCameraman)
REGISTER(PublishTutorialEvent)
REGISTER(ShowBattleToast)
REGISTER(ShowInstantTalk)
REGISTER(ShowBuiltinInstantTalk)
REGISTER(ShowEffectToast)

using Engine::Localize;
using Toast::Toaster;

void PlaySound::Initialize(const Owner&) { AddCueSheet(cueSheetName, acbData); }

void PlaySound::Execute(const Condition&) {
  // An empty sheet name skips this test and goes on to PlayCue as it is.
  if (!cueSheetName.empty() && !Media::CueSheetManager::GetCueSheet(cueSheetName))
    return Engine::Log::Warn("The map names the cue sheet {}, which is not loaded", cueSheetName);
  PlayCue(cueSheetName, cueName);
}

// --- The camera ---

void SetCameraman::Execute(const Condition&) {
  // Designated initializers must keep the order in which the struct declares its members, so a new
  // one has to go in at its own place.
  const Events::Battle::CameramanProperties view{
      .Distance = distance,
      .PivotPitch = pitch,
      .PivotYaw = yaw,
      .AddRigPitch = addRigPitch,
      .AddRigYaw = addRigYaw,
      .YawLimit = yawLimit,
      .IsYawTrackingEnabled = isYawTrackingEnabled,
      .IsDollyTrackingEnabled = isDollyTrackingEnabled,
      .MinDollyDistance = minDollyDistance,
      .MaxDollyDistance = maxDollyDistance,
  };
  Events::Battle::SetCameramanProperty::Get("", view).PublishScene();
}

void SetDefaultCameraman::Execute(const Condition&) {
  // The start publishes its own view again, so nobody has to remember what SetCameraman replaced.
  for (const auto& start : GimmickBuilder::Resolve<GimmickBehaviorPlayer>({playerID})) start->PublishCameramanProperty();
}
void SetDefaultCameraman::Check(MapCheck& check) const { check.Expect<GimmickBehaviorPlayer>(playerID); }

// --- The tutorial ---

void PublishTutorialEvent::Execute(const Condition&) {
  // The enum value itself is the message, so a receiver has to listen for TutorialEventType.
  if (Battle::BattleManager::IsTutorial()) Postman::SceneBroker().Publish(eventType);
}

// --- Words ---

void HintTask::Initialize(const Owner&) { wasCleared = Battle::BattleManager::IsClearedOrCompletedQuest(); }

void HintTask::Execute(const Condition&) {
  // This is the state when the trigger started, so clearing the quest meanwhile does not silence
  // its hints.
  if (wasCleared && !showEvenThoughClearedQuest) return;
  if (showInDifficulties.empty() || std::ranges::count(showInDifficulties, DifficultyManager::Current()) > 0) Show();
}

// The fields belong to the base, so they cannot stand in this class's initializer list; the body
// overrides the defaults that HintTask has already set.
ShowBattleToast::ShowBattleToast() {
  duration = Toaster::ToastDefaultDuration;
  showEvenThoughClearedQuest = true;
  showInDifficulties.clear();
}

void ShowBattleToast::Show() const { Toaster::RegisterBattleToastMessage(Localize(message), messageType, duration); }

void ShowInstantTalk::Show() const { Toaster::RegisterInstantTalk(icon, Localize(talkerName), Localize(message), duration); }

void ShowBuiltinInstantTalk::Show() const {
  Toaster::RegisterInstantTalk(talkerType, iconType, Localize(nameKey), Localize(messageKey), duration);
}

std::string ShowEffectToast::TextFor(const Condition& condition) const {
  // The words go in first so that replacements can reach the marks they bring: "{0}{1}" with "Orc"
  // and "<AndMinions>" becomes "Orc<AndMinions>", and a replacement can then turn the mark into
  // proper words.
  const std::vector<std::string> params = condition.CustomParams();
  const std::vector<Engine::Detail::TextValue> values(params.begin(), params.end());
  std::string text = Engine::Detail::FormatValues(Localize(messageFormat), values);
  for (const TextReplacement& replacement : replacements) {
    // An empty text is found at every position, so the loop below would never end.
    if (replacement.From.empty()) continue;
    const std::string to = Localize(replacement.To);
    // The search goes on behind what was inserted, so replacing "a" by "aa" ends after one pass.
    // Later replacements do see the text of earlier ones, so their order matters.
    for (auto at = text.find(replacement.From); at != std::string::npos; at = text.find(replacement.From, at + to.size()))
      text.replace(at, replacement.From.size(), to);
  }
  return text;
}

void ShowEffectToast::Execute(const Condition& condition) { Toaster::RegisterEffectToastMessage(TextFor(condition), messageType); }

}  // namespace Radez::QV::Maps::Gimmicks::Triggers
