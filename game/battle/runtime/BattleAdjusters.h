#pragma once
// Every number of a battle that a designer sets, in one object that comes with a bundle:
//
//   BattleAdjusters::Instance()->FeverSettings->Duration
//
// Each battle loads its own and takes it along when it ends: read it where it is used, and keep nothing of it.
#include "game/foundation/EngineNames.h"

namespace Radez::QV {

class FeverEffectUIAdjuster;
namespace ActorControllers::State {
class ActorStateTransition;
}
namespace Protocol {
enum class JobType : std::uint8_t;
}
namespace Targeting {
class TargetingProperty;
}
namespace UI {
class ButtonEffectSetting;
}

namespace Battle {

namespace Adjusters {
class ActionSettings;
class ActorSpawnSettings;
class BattleCalculatorAdjuster;
class BattleCameraControllerAdjuster;
class BattleCameraEffectsAdjuster;
class BattleFinishPhaseAAdjuster;
class BattleFinishPhaseBAdjuster;
class BattleStartEffectAdjuster;
class BattleUIShakeAdjuster;
class CameramanAdjusters;
class CharacterParameter;
class ContinueAdjuster;
class DamageReaction;
class DamageUIAdjuster;
class DangerUIAdjuster;
class ElementAffinity;
class EnemyRankConfig;
class EnemyStatusUIAdjuster;
class FeverFootGaugeAdjuster;
class FeverSettings;
class HitReturn;
class MemberChangeAdjuster;
class MinimapAdjuster;
class OutlineAdjuster;
class PerformanceTuner;
class PlayerStatusUIAdjuster;
class PlayerUIAdjuster;
class RendererFlashAdjuster;
class SkillParameter;
class StatusModifierEffectAdjuster;
class StatusModifiers;
class SynchronizeSettings;
class TargetChaseEffectAdjuster;
class TimerUIAdjuster;
class WarpUndefinedPositionAdjuster;
}  // namespace Adjusters

struct BattleRules;

class BattleAdjusters : public Engine::Component {
public:
  using TargetingProfile = Ref<QV::Targeting::TargetingProperty>;

  // clang-format off
  FIELDS(BattleAdjusters,
         // The rules
         (Ref<Adjusters::ActionSettings>, ActionSettings),
         (Ref<Adjusters::FeverSettings>, FeverSettings),
         (Ref<Adjusters::ElementAffinity>, ElementAffinity),
         (Ref<Adjusters::StatusModifiers>, StatusModifiers),
         (Ref<Adjusters::BattleCalculatorAdjuster>, BattleCalculatorAdjuster),
         (Ref<Adjusters::HitReturn>, HitReturn),
         (Ref<Adjusters::DamageReaction>, DamageReaction),
         (Ref<Adjusters::EnemyRankConfig>, EnemyRankConfig),
         (Ref<Adjusters::MemberChangeAdjuster>, MemberChangeAdjuster),
         (Ref<ActorControllers::State::ActorStateTransition>, ActorStateTransition),
         (Ref<Adjusters::ActorSpawnSettings>, ActorSpawnSettings),
         (Ref<Adjusters::WarpUndefinedPositionAdjuster>, WarpUndefinedPositionAdjuster),
         (TargetingProfile, saberTargeter),
         (TargetingProfile, mageTargeter),
         (TargetingProfile, gunnerTargeter),
         (TargetingProfile, fighterTargeter),
         (TargetingProfile, warriorTargeter),
         (TargetingProfile, archerTargeter),
         // The machinery
         (Ref<Adjusters::PerformanceTuner>, PerformanceTuner),
         (Ref<Adjusters::SynchronizeSettings>, SynchronizeSettings),
         (Ref<Adjusters::CharacterParameter>, CharacterParameter),
         (Ref<Adjusters::SkillParameter>, SkillParameter),
         // The picture
         (Ref<Adjusters::CameramanAdjusters>, CameramanAdjusters),
         (Ref<Adjusters::BattleCameraControllerAdjuster>, BattleCameraControllerAdjuster),
         (Ref<Adjusters::BattleCameraEffectsAdjuster>, BattleCameraEffectsAdjuster),
         (Ref<Adjusters::BattleStartEffectAdjuster>, BattleStartEffectAdjuster),
         (Ref<Adjusters::BattleFinishPhaseAAdjuster>, BattleFinishPhaseAAdjuster),
         (Ref<Adjusters::BattleFinishPhaseBAdjuster>, BattleFinishPhaseBAdjuster),
         (Ref<Adjusters::OutlineAdjuster>, Outline),
         (Ref<Adjusters::StatusModifierEffectAdjuster>, StatusModifierEffect),
         (Ref<Adjusters::RendererFlashAdjuster>, RendererFlashAdjuster),
         (Ref<Adjusters::TargetChaseEffectAdjuster>, TargetChaseEffectAdjuster),
         (Ref<Adjusters::FeverFootGaugeAdjuster>, FeverFootGaugeAdjuster),
         // The HUD
         (Ref<Adjusters::PlayerStatusUIAdjuster>, PlayerStatusUiAdjuster),
         (Ref<Adjusters::EnemyStatusUIAdjuster>, EnemyStatusUiAdjuster),
         (Ref<Adjusters::DamageUIAdjuster>, DamageUIAdjuster),
         (Ref<Adjusters::ContinueAdjuster>, ContinueAdjuster),
         (Ref<Adjusters::TimerUIAdjuster>, TimerUIAdjuster),
         (Ref<Adjusters::MinimapAdjuster>, MinimapAdjuster),
         (Ref<Adjusters::BattleUIShakeAdjuster>, BattleUIShakeAdjuster),
         (Ref<Adjusters::DangerUIAdjuster>, DangerUIAdjuster),
         (Ref<Adjusters::PlayerUIAdjuster>, PlayerUIAdjuster),
         (Ref<QV::FeverEffectUIAdjuster>, FeverEffectUIAdjuster),
         (Ref<QV::UI::ButtonEffectSetting>, ActiveSkillButtonEffectSetting))
  // clang-format on

  // None before it is loaded, and again once its scene has gone. The latest wins.
  static Ref<BattleAdjusters> Instance();
  static ReadOnlyProperty<Ref<BattleAdjusters>> InstanceReactiveProperty();
  // One value as soon as there is one: inside Subscribe when it stands already.
  static Observable<Ref<BattleAdjusters>> WhenLoaded();

  static std::string AssetBundleName();  // the tutorial battle has its own
  // Puts the object into the scene when somebody has loaded that bundle.
  static Observable<Unit> Setup();

  void OnCreated() override;

  // For the formulas of BattleCalculator, with this device's luck.
  BattleRules Rules() const;
  // Jobs without a profile of their own aim like a saber.
  const TargetingProfile& GetTargeter(Protocol::JobType job) const;
};

}  // namespace Battle
}  // namespace Radez::QV
