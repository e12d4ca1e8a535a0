/*
 * Brings a battle's settings into the scene and makes them known as the current ones. Setup
 * reserves the bundle and instantiates its object; OnCreated then swaps three of the settings for
 * copies of its own and publishes the object last. Readers reach it through Instance, or wait on
 * WhenLoaded, and both draw on one shared property.
 */
#include "game/battle/runtime/BattleAdjusters.h"

#include "game/app/bundles/AssetBundleManager.h"
#include "game/battle/camera/BattleCameraControllerAdjuster.h"
#include "game/battle/effects/BattleCameraEffects.h"
#include "game/battle/effects/FeverFootGaugeController.h"
#include "game/battle/effects/RendererFlashController.h"
#include "game/battle/hits/BattleCalculator.h"
#include "game/battle/hits/HitReturn.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/hud/HudTuning.h"
#include "game/battle/motion/ActorLocomotion.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/RuntimeTuning.h"
#include "game/battle/screens/SequenceTuning.h"
#include "game/battle/setup/DevelopmentParameters.h"
#include "game/battle/states/ActorStateTransition.h"
#include "game/ui/ButtonEffect.h"
#include "game/world/ai/ActorSpawnSettings.h"
#include "game/world/input/Cameraman.h"
#include "game/world/targeting/TargetChaseEffect.h"
#include "game/world/targeting/Targeter.h"

namespace Radez::QV::Battle {
namespace {

struct CurrentAdjusters {
  ReactiveProperty<Ref<BattleAdjusters>> Property{Ref<BattleAdjusters>()};
};

}  // namespace

REGISTER(BattleAdjusters)
REGISTER(Adjusters::PerformanceTuner)
REGISTER(Adjusters::SynchronizeSettings)
REGISTER(Adjusters::MemberChangeAdjuster)

Ref<BattleAdjusters> BattleAdjusters::Instance() { return Engine::Single<CurrentAdjusters>().Property.Value(); }
ReadOnlyProperty<Ref<BattleAdjusters>> BattleAdjusters::InstanceReactiveProperty() { return Engine::Single<CurrentAdjusters>().Property; }
// The property starts out empty, so the null is filtered out before First; otherwise First would
// end on it.
Observable<Ref<BattleAdjusters>> BattleAdjusters::WhenLoaded() { return InstanceReactiveProperty().NotNull().First(); }

std::string BattleAdjusters::AssetBundleName() {
  using Names = AssetManagements::AssetNamingConventions;
  return std::string(BattleManager::IsTutorial() ? Names::TutorialBattleAdjuster : Names::BattleAdjuster);
}

Observable<Unit> BattleAdjusters::Setup() {
  // The object is instantiated in Do, ahead of the Unit that is passed on, so whoever waits for
  // that Unit finds it already made.
  return AssetManagements::AssetBundleManager::Instance()
      .ReserveAssetBundle(AssetBundleName())
      .First()
      .Do([](const AssetManagements::AssetBundleReferenceDataPtr& bundle) { Engine::Instantiate(bundle->GetObject<SceneObject>()); })
      .AsUnit();
}

void BattleAdjusters::OnCreated() {
  // A battle writes into these, and the bundle may still be in memory when the next one begins.
  const auto own = [this](auto& asset) {
    // A setting that was left unset stays null and is not duplicated.
    if (asset) asset = Engine::Duplicate(asset, *this);
  };
  own(CameramanAdjusters);
  own(BattleCameraControllerAdjuster);
  own(SkillParameter);
  // Comes after the copies, because setting the property notifies its subscribers, and they should
  // find the duplicates rather than the bundle's assets.
  Engine::Single<CurrentAdjusters>().Property.Set(this);
}

BattleRules BattleAdjusters::Rules() const {
  // All five are dereferenced unchecked, so each must be set in the loaded object.
  return {*BattleCalculatorAdjuster, *DamageReaction, *ElementAffinity, *FeverSettings, *StatusModifiers};
}

const BattleAdjusters::TargetingProfile& BattleAdjusters::GetTargeter(Protocol::JobType job) const {
  using enum Protocol::JobType;
  switch (job) {
    case Mage: return mageTargeter;
    case Gunner: return gunnerTargeter;
    case Fighter: return fighterTargeter;
    case Warrior: return warriorTargeter;
    case Archer: return archerTargeter;
    default: return saberTargeter;
  }
}

}  // namespace Radez::QV::Battle
