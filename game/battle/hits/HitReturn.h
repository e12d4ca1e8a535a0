#pragma once
#include "engine/core/Asset.h"
#include "game/battle/hits/Fwd.h"
#include "game/battle/skills/Fwd.h"
#include "game/battle/status/Fwd.h"
#include "game/foundation/EngineNames.h"
#include "protocol/tables/Kinds.h"

namespace Radez::QV::Battle::Adjusters {

// The weight of a hero's hit: how long time catches and how the camera shakes, by job, by action, by how hard it struck and what.
class HitReturn : public Engine::Asset {
public:
  enum class HitStopTarget : std::int32_t { Attacker, Both, All, None };

  // All 0 where nothing is tuned: no stop, no shake.
  struct Regulation {
    FIELDS(Regulation, (float, HitStopDuration), (float, DuringHitStopTimeScale), (float, ShakeCameraDuration),
           (float, ShakeCameraMagnitude))
  };

  // A hit is tuned by naming one of a few weights.
  enum class Weight : std::uint8_t { None, Tick, Light, Medium, Heavy, Smash, Final };
  struct Weights {
    FIELDS(Weights, (Regulation, Tick), (Regulation, Light), (Regulation, Medium), (Regulation, Heavy), (Regulation, Smash),
           (Regulation, Final))
  };
  using Steps = std::vector<Weight>;    // one for each step of the chain
  using Smashes = std::vector<Weight>;  // one for each of the three smashes
  using SmashSteps = std::vector<Smashes>;

  // `Blast` stands for every hit that does not smash.
  struct CombinationRegulations {
    FIELDS(CombinationRegulations, (Steps, BlastRegulations), (Steps, ZadezedeBlastRegulations), (SmashSteps, MinionBrokenSmashRegulations),
           (SmashSteps, MinionSmashRegulations), (SmashSteps, KeySmashRegulations), (SmashSteps, BossSmashRegulations),
           (SmashSteps, GimmickRegulations), (SmashSteps, SmallZadezedeSmashRegulations), (SmashSteps, MediumZadezedeSmashRegulations),
           (SmashSteps, LargeZadezedeSmashRegulations), (SmashSteps, ItemZadezedeSmashRegulations))
  };
  struct AttackMoveRegulations {
    FIELDS(AttackMoveRegulations, (Weight, BlastRegulation), (Weight, GimmickRegulation), (Weight, ZadezedeRegulation))
  };
  // For a flick by itself: one that ends a chain weighs like the step that it follows.
  struct FlickAttackRegulations {
    FIELDS(FlickAttackRegulations, (Weight, BlastRegulation), (Smashes, SmashRegulation), (Weight, GimmickRegulation))
  };
  struct SkillRegulations {
    FIELDS(SkillRegulations, (Weight, BlastRegulation), (Smashes, MinionBrokenSmashRegulation), (Smashes, MinionSmashRegulation),
           (Smashes, KeySmashRegulation), (Smashes, BossSmashRegulation), (Smashes, GimmickRegulation))
  };
  struct JobRegulation {
    FIELDS(JobRegulation, (HitReturn::CombinationRegulations, CombinationRegulations),
           (HitReturn::AttackMoveRegulations, AttackMoveRegulations), (HitReturn::FlickAttackRegulations, FlickAttackRegulations),
           (HitReturn::SkillRegulations, SkillRegulations))
  };

  // The first two say whom a hit stop holds, alone and with other players.
  FIELDS(HitReturn, (HitStopTarget, SingleHitStop, HitStopTarget::All), (HitStopTarget, MultiHitStop, HitStopTarget::None),
         (Weights, Regulations), (JobRegulation, Saber), (JobRegulation, Mage), (JobRegulation, Gunner), (JobRegulation, Fighter),
         (JobRegulation, Warrior), (JobRegulation, Archer))

  Regulation GetRegulation(const Ref<Actor>& attacker, const Ref<Actor>& hitActor, SmashScale scale) const;
  Regulation GetRegulationOnGimmick(const Ref<Actor>& attacker, const Ref<SceneObject>& target, SmashScale scale) const;
  const JobRegulation& GetJobRegulation(Protocol::JobType job) const;  // the saber's for a job that has none

private:
  Regulation Of(Weight weight) const;
};
ENUM_NAMES(HitReturn::HitStopTarget, Attacker, Both, All, None)
ENUM_NAMES(HitReturn::Weight, None, Tick, Light, Medium, Heavy, Smash, Final)

}  // namespace Radez::QV::Battle::Adjusters
