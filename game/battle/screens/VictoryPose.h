#pragma once
// What a hero's own files bring to the victory.
#include "engine/animation/AnimatorController.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

// Heroes of a job share the pose; the face is each one's own.
class BattleFinishPhaseBFacialPackage : public Engine::Asset {
public:
  static constexpr std::string_view OriginalStartClipName = "battle_finish_phase_b_start_facial";
  static constexpr std::string_view OriginalLoopClipName = "battle_finish_phase_b_loop_facial";
  FIELDS(BattleFinishPhaseBFacialPackage, (Ref<Engine::AnimationClip>, Start), (Ref<Engine::AnimationClip>, Loop))

  void Override(Engine::AnimatorOverrideController& controller) const;
};

// Is put on the winner's model, for the event that his clip calls.
class BattleFinishPhaseBAnimationEventBridge : public Engine::Component {
  FIELDS(BattleFinishPhaseBAnimationEventBridge)

public:
  void ShowVictoryMessage();
};

}  // namespace Radez::QV::Battle
