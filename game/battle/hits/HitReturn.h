#pragma once
#include "engine/core/Asset.h"
#include "game/battle/hits/Fwd.h"
#include "game/battle/skills/Fwd.h"
#include "game/battle/status/Fwd.h"
#include "game/foundation/EngineNames.h"
#include "protocol/tables/Heroes.h"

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
  struct SmashRegulations {
    FIELDS(SmashRegulations, (Regulation, SmallSmash), (Regulation, MiddleSmash), (Regulation, LargeSmash))
    const Regulation& Of(SmashScale scale) const;
  };

  // `Blast` stands for every hit that does not smash. Lists hold one entry for each step of the chain.
  struct CombinationRegulations {
    using Smashes = std::vector<SmashRegulations>;
    FIELDS(CombinationRegulations, (std::vector<Regulation>, BlastRegulations), (std::vector<Regulation>, ZadezedeBlastRegulations),
           (Smashes, MinionBrokenSmashRegulations), (Smashes, MinionSmashRegulations), (Smashes, KeySmashRegulations),
           (Smashes, BossSmashRegulations), (Smashes, GimmickRegulations), (Smashes, SmallZadezedeSmashRegulations),
           (Smashes, MediumZadezedeSmashRegulations), (Smashes, LargeZadezedeSmashRegulations), (Smashes, ItemZadezedeSmashRegulations))
  };
  struct AttackMoveRegulations {
    FIELDS(AttackMoveRegulations, (Regulation, BlastRegulation), (Regulation, GimmickRegulation), (Regulation, ZadezedeRegulation))
  };
  struct FlickAttackRegulations {
    FIELDS(FlickAttackRegulations, (std::vector<Regulation>, BlastRegulations),
           (std::vector<HitReturn::SmashRegulations>, SmashRegulations), (std::vector<Regulation>, GimmickRegulations))
  };
  struct SkillRegulations {
    FIELDS(SkillRegulations, (Regulation, BlastRegulation), (SmashRegulations, MinionBrokenSmashRegulation),
           (SmashRegulations, MinionSmashRegulation), (SmashRegulations, KeySmashRegulation), (SmashRegulations, BossSmashRegulation),
           (SmashRegulations, GimmickRegulation))
  };
  struct JobRegulation {
    FIELDS(JobRegulation, (HitReturn::CombinationRegulations, CombinationRegulations),
           (HitReturn::AttackMoveRegulations, AttackMoveRegulations), (HitReturn::FlickAttackRegulations, FlickAttackRegulations),
           (HitReturn::SkillRegulations, SkillRegulations))
  };

  // Whom a hit stop holds, alone and with other players.
  FIELDS(HitReturn, (HitStopTarget, SingleHitStop, HitStopTarget::All), (HitStopTarget, MultiHitStop, HitStopTarget::None),
         (JobRegulation, Saber), (JobRegulation, Mage), (JobRegulation, Gunner), (JobRegulation, Fighter), (JobRegulation, Warrior),
         (JobRegulation, Archer))

  Regulation GetRegulation(const Ref<Actor>& attacker, const Ref<Actor>& hitActor, SmashScale scale) const;
  Regulation GetRegulationOnGimmick(const Ref<Actor>& attacker, const Ref<SceneObject>& target, SmashScale scale) const;
  const JobRegulation& GetJobRegulation(Protocol::JobType job) const;  // the saber's for a job that has none
};
ENUM_NAMES(HitReturn::HitStopTarget, Attacker, Both, All, None)

}  // namespace Radez::QV::Battle::Adjusters
