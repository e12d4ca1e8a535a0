#pragma once
// What times the first page of the show after a growth: an animator, whose clips tell the page when to do what.
#include "engine/core/NameId.h"
#include "game/foundation/EngineNames.h"

namespace Engine {
class Animator;
}

namespace Radez::QV {

struct GrowupAnimation {
  struct AnimatorParameter {
    static constexpr std::int32_t StateID = Engine::NameId("ID"), IsFinished = Engine::NameId("IsFinished");
  };
  struct StateNameHashes {
    static constexpr std::int32_t GrowupResultStart = Engine::NameId("GrowupResultStart"),
                                  GrowupResultLoop = Engine::NameId("GrowupResultLoop"), RarityUpStart = Engine::NameId("RarityUpStart"),
                                  RarityUpLoop = Engine::NameId("RarityUpLoop");
  };

  enum class GrowupResultStateID : std::uint8_t { HeroNormal, HeroLucky, HeroAwake, EquipNormal, EquipLucky, EquipAwake };
  enum class RarityUpStateID : std::uint8_t { HeroEvolve1, HeroEvolve2, EquipEvolve1, EquipEvolve2 };
  enum class ParametersStateID : std::uint8_t { ParametersUp, ParametersLimiterOff };
};

// Stands beside that animator: it obeys the scene's messages, and turns the events of its clips into messages.
class GrowupAnimatorController : public Engine::Component {
  FIELDS(GrowupAnimatorController)

public:
  void OnCreated() override;

  void PublishStartEffect();
  void PublishChangeEvolution();
  void PublishStartGrowupAnimationView();
  void PublishFinishedGrowupAnimationView();

private:
  void StartGrowupAnimation(std::int32_t state, std::int32_t animationId);

  Ref<Engine::Animator> growupAnimator;
};

}  // namespace Radez::QV
