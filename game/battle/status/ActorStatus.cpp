/*
 * Holds an actor's fighting values, his gauges and his fever. Parameters from the character's
 * data, the formation, the party and the fever are written into layers, and RecalculateAll folds
 * these into the final stats. A change to a layer therefore counts only after that call. The
 * remaining HP and blast durability are kept between 0 and their maximum, so the maximum has to be
 * set first.
 */
#include "game/battle/status/ActorStatus.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/setup/DataBridge.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/skills/AdditionalEffect.h"
#include "game/battle/status/ActorExtentions.h"
#include "game/battle/status/ActorStatusModifier.h"
#include "game/world/maps/MapStatus.h"

namespace Radez::QV::Battle {

ActorStatus::ActorStatus(const Ref<QV::Actor>& actor, const ActorSkill& actorSkill, CharacterSpecPtr characterSpec,
                         const AdditionalEffectPtr& additionalEffect, std::uint64_t accountId)
    : ActorController(actor),
      spec(std::move(characterSpec)),
      accountId(accountId),
      feverTimeScale(std::make_shared<TimeManagements::TimeScale>(TimeManagements::TimeScales::Quest())) {
  Parameter(Layer::Base) = spec->CharacterStatusParameter;
  // Town, equipment and passive skills count for allies only. Formation and party skill below
  // depend on whether an additional effect was given, not on the side.
  if (ActorExtentions::IsAlly(actor)) {
    Parameter(Layer::Town) = spec->TownStatusParameter;
    Parameter(Layer::Weapon) = spec->EquipStatusParameter;
    Parameter(Layer::Auto) = StatusParameter::OfPassiveSkills(*spec, actorSkill.AutoSkills());
  }
  if (additionalEffect) {
    formationNumber = additionalEffect->FormationNumber();
    Parameter(Layer::Formation) = additionalEffect->GetIngameFormation();
    Parameter(Layer::Party) = additionalEffect->GetIngamePartySkill();
  }
  // The modifier receives this object before the stats are folded, so its constructor cannot count
  // on final values.
  statusModifier = std::make_unique<StatusModifiers::ActorStatusModifier>(actor, *this, spec->AilmentResists);

  // The fold must come before the gauges are filled: both setters clamp to the maximum, which is
  // not known until then.
  RecalculateAll();
  SetRemainHP(HP());
  SetRemainBlastDurability(BlastDurability());
}

// Defined here, where ActorStatusModifier is a complete type, as its unique_ptr needs for
// deleting.
ActorStatus::~ActorStatus() = default;

// Unspecified stands for no override; the rank of the character's data then counts.
EnemyRank ActorStatus::EnemyRank() const {
  return overriddenEnemyRank == Battle::EnemyRank::Unspecified ? spec->EnemyRank : overriddenEnemyRank;
}

// Enemies are ruled out before the account ids are compared. Without a current bridge or a helper
// in it, nobody is one.
bool ActorStatus::IsHelper() const {
  if (ActorExtentions::IsEnemy(Actor())) return false;
  const DataBridge* bridge = DataBridge::Current();
  return bridge && bridge->IsExistHelper() && bridge->HelperId() == accountId;
}

// For all but the helper, being alive is enough. A living helper with no time left is not
// available, which is why ActorDownState does not let him rise.
bool ActorStatus::IsAvailable() const { return IsAlive() && (!IsHelper() || Environment::Instance().HelperAvailableTime().Value() > 0); }

// The actor's own flag is one of three reasons. Clearing it during a pause, or after the map is
// finished, still leaves the answer yes.
bool ActorStatus::Invincible() const { return invincible || Maps::MapStatus::IsPaused() || (Actor() && Actor()->IsMapFinished()); }

// What remains is cut to the new maximum, not scaled with it. With 900 left, a drop from 1000 to
// 800 leaves 800, and a return to 1000 does not give back the lost 100.
void ActorStatus::RecalculateAll() {
  stats = StatusParameter::Fold(layers);
  hp.Set(stats.HP);
  SetRemainHP(RemainHP());
  blastDurability.Set(stats.BlastDurability);
  SetRemainBlastDurability(RemainBlastDurability());
}

// --- Gauges ---

void ActorStatus::SetRemainHP(std::int32_t value) { remainHP.Set(std::clamp(value, 0, HP())); }
// std::clamp needs a maximum that is not below 0.
void ActorStatus::SetRemainBlastDurability(std::int32_t value) { remainBlastDurability.Set(std::clamp(value, 0, BlastDurability())); }

float ActorStatus::HPRate() const { return static_cast<float>(RemainHP()) / static_cast<float>(HP()); }
// Without any durability the rate is 0 rather than a division by zero.
float ActorStatus::BlastDurabilityRate() const {
  return BlastDurability() > 0 ? static_cast<float>(RemainBlastDurability()) / static_cast<float>(BlastDurability()) : 0;
}

// --- Fever ---

void ActorStatus::ChargeFever(float chargeAmount, float gaugeAmount) {
  // The uncut sum decides about the fever. With 90 in a gauge of 100, a charge of 20 makes 110:
  // the gauge stops at 100, the fever is on and the surplus is lost. A smaller charge later does
  // not switch it off.
  const float charged = feverGauge.Value() + chargeAmount;
  feverGauge.Set(std::min(charged, gaugeAmount));
  if (charged >= gaugeAmount) onFever = true;
}

// The gauge stands still during fever and during a combo. Otherwise it sinks, at the lowest to 0:
// 5 less 8 gives 0.
void ActorStatus::DeclineFever(float declineAmount) {
  if (!onFever && !Environment::OnCombo()) feverGauge.Set(std::max(feverGauge.Value() - declineAmount, 0.0f));
}

// The start does not set onFever, which ChargeFever has done; the end clears it and empties the
// layer. The gauge is not touched here. Both ways need the new fold, or the speed would stay as it
// was.
void ActorStatus::UpdateFeverStatus(bool isStarted) {
  if (isStarted) {
    Parameter(Layer::Fever).MoveSpeedMultiply = BattleAdjusters::Instance()->FeverSettings->MovementSpeedRate;
  } else {
    Parameter(Layer::Fever).Reset();
    onFever = false;
  }
  RecalculateAll();
}

// Only effects filed under AilmentReduction are asked, and one that ignores this ailment is
// enough. Without such an entry the answer is no.
bool ActorStatus::HasIgnoreStatusAilment(StatusModifierType ailmentType) const {
  const auto found = buffEffects.find(StatusModifierType::AilmentReduction);
  return found != buffEffects.end() &&
         std::ranges::any_of(found->second, [=](const PassiveSkillEffect* effect) { return effect->IgnoresAilment(ailmentType); });
}

}  // namespace Radez::QV::Battle
