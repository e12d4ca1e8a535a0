#pragma once
#include "game/foundation/QVEvent.h"

namespace Radez::QV::Battle {

enum class PauseStatus : std::int32_t { QuestPausing, Playing, ContinuePausing };
ENUM_NAMES(PauseStatus, QuestPausing, Playing, ContinuePausing)

// The battle's two pauses. The player's own stops everything, but only when he is alone: in a room the others play on. That of the question
// whether to continue stops the quest's clock, for one who is alone its enemies and gimmicks too, and is not told.
class PauseController : public Engine::Component {
public:
  static Ref<PauseController> Instance();  // none outside a battle
  void OnCreated() override;
  void OnDestroyed() override;

  PauseStatus CurrentStatus() const { return currentStatus; }

  void Pause();
  void Unpause();
  void Toggle();

  void ContinuePause();
  void ContinueUnpause();

private:
  void HoldQuest(bool isHeld);
  void InternalPause(PauseStatus status, float scaleToKeep, float rootScale);

  PauseStatus currentStatus = PauseStatus::Playing;
  float keptTimeScale = 1;
};

}  // namespace Radez::QV::Battle

namespace Radez::QV::Events::Battle {

// Of the scene.
struct PauseStatusChanged : QVEvent<PauseStatusChanged, QV::Battle::PauseStatus> {
  PARAMETERS(Status)
};

}  // namespace Radez::QV::Events::Battle
