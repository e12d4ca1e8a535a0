#pragma once
// The two countdowns of the player's party. The environment holds what is left of them.
#include "game/battle/runtime/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

// Runs in real time: slow motion and hit stops do not hold the next change of heroes back.
class MemberChangeCoolTimeController : public Engine::Component {
  FIELDS(MemberChangeCoolTimeController)

public:
  void OnFrame() override;
};

// The friend's hero fights for a limited time. It runs while he is on the field, but not during his skills.
class HelperAvailableTimeController : public Engine::Component {
  FIELDS(HelperAvailableTimeController)

public:
  void OnCreated() override;
  void OnFrame() override;

private:
  void Follow(const Ref<Actor>& player);
  void SetRunning(bool value) { canUpdate = value && !isWon; }
  bool IsHelperOut() const;
  bool CanBeSentHome() const;
  static void TellThatTimeIsUp();

  Ref<Actor> actor;
  bool canUpdate = false;
  bool canPublishEndHelperAvailableTime = true;
  bool isWon = false;
};

}  // namespace Radez::QV::Battle
