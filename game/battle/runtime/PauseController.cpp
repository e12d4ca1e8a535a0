#include "game/battle/runtime/PauseController.h"

#include "game/battle/runtime/BattleManager.h"
#include "game/foundation/objects/SceneSingle.h"
#include "game/foundation/time/TimeScale.h"
#include "game/ui/media/UiSounds.h"
#include "game/world/ai/AIController.h"

namespace Radez::QV::Battle {

using TimeManagements::TimeScales;

REGISTER(PauseController)

Ref<PauseController> PauseController::Instance() { return SceneSingle<PauseController>(); }

void PauseController::OnCreated() {
  SceneSingle<PauseController>() = this;
  keptTimeScale = TimeScales::Root()->RawValue();
}

// A battle that is left from its pause must not leave the next one mute.
void PauseController::OnDestroyed() {
  if (currentStatus == PauseStatus::QuestPausing) Media::SoundUtility::OnGamePaused(false);
}

void PauseController::Pause() { InternalPause(PauseStatus::QuestPausing, TimeScales::Root()->RawValue(), 0); }

// Without a pause nothing is kept that could be restored.
void PauseController::Unpause() {
  if (currentStatus == PauseStatus::QuestPausing) InternalPause(PauseStatus::Playing, 0, keptTimeScale);
}

void PauseController::Toggle() {
  if (currentStatus == PauseStatus::QuestPausing)
    Unpause();
  else
    Pause();
}

void PauseController::ContinuePause() {
  if (currentStatus == PauseStatus::Playing) currentStatus = PauseStatus::ContinuePausing;
  HoldQuest(true);
}

void PauseController::ContinueUnpause() {
  if (currentStatus == PauseStatus::ContinuePausing) currentStatus = PauseStatus::Playing;
  HoldQuest(false);
}

// Nobody may take the quest from a player who is still being asked: when he is alone, the enemies and the map wait too.
void PauseController::HoldQuest(bool isHeld) {
  const float speed = isHeld ? 0 : 1;
  TimeScales::Quest()->SetRawValue(speed);
  if (!BattleManager::IsSoloOrUnknown()) return;
  TimeScales::Enemy()->SetRawValue(speed);
  TimeScales::Gimmicks()->SetRawValue(speed);
  if (const auto minds = AI::AIScheduler::FindScheduler()) minds->SetPaused(isHeld);
}

void PauseController::InternalPause(PauseStatus status, float scaleToKeep, float rootScale) {
  if (status == currentStatus) return;
  currentStatus = status;
  keptTimeScale = scaleToKeep;
  if (BattleManager::IsSoloOrUnknown()) {
    TimeScales::Root()->SetRawValue(rootScale);
    Media::SoundUtility::OnGamePaused(status == PauseStatus::QuestPausing);
  }
  Events::Battle::PauseStatusChanged::Get(status).PublishScene();
}

}  // namespace Radez::QV::Battle
