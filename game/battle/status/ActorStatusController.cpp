/*
 * Carries changes to the fielded member's status to the whole room: one client decides, and remote
 * calls apply the result to the other clients' copies. A hit enters through OnHit, passes through
 * the ally or enemy controller, and returns through Damage and BlastDamage, whose remote halves
 * write the hit points and the guard. DamageRPC also detects the knockout, which stops the
 * modifiers, ends the fever and tells the actor. Setup has to come before any hit, since there is
 * neither status nor controller until then. Fevers are kept by member, so one stays tied to its
 * hero after a member change.
 */
#include "game/battle/status/ActorStatusController.h"

#include "engine/maths/Rounding.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorCalls.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/effects/RendererFlashController.h"
#include "game/battle/hits/BattleCalculator.h"
#include "game/battle/hits/HitData.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/models/CharacterModel.h"
#include "game/battle/models/SkeletonEffectHolder.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/runtime/RuntimeTuning.h"
#include "game/battle/status/ActorExtentions.h"
#include "game/battle/status/ActorStatusModifier.h"
#include "game/battle/status/AdditionalStatusControllers.h"
#include "game/data/battle/BattleRecords.h"
#include "game/world/maps/MapMessages.h"

namespace Radez::QV::Battle {

// View().Call finds these methods by their names as strings, so a renamed one must change here and
// at its call.
REGISTER(ActorStatusController)
ACTOR_CALLS(Owner, ActorStatusController, StartFeverRPC, SetRageSuperArmorRPC, SetSkeletonEffectRPC)
ACTOR_CALLS(Judge, ActorStatusController, DamageRPC, BlastDamageRPC, StartParameterModifierRPC, StartStatusAilmentRPC)
ACTOR_CALLS(Anybody, ActorStatusController, ReleaseStatusAilmentRPC)

using Engine::RpcTarget;

namespace {

Ref<CharacterModel> FirstModelOf(const Actor& actor) { return actor.CharacterModels().empty() ? nullptr : actor.CharacterModels().front(); }

}  // namespace

ActorStatusController::ActorStatusController() = default;
ActorStatusController::~ActorStatusController() = default;

// The controller and the fever timers hold references to this object, so they go first. A damage
// or fever call that arrives later finds no controller and returns.
void ActorStatusController::OnDestroyed() {
  controller.reset();
  fevers.clear();
}

// The order matters: the enemy controller reads the actor and the status in its constructor, for
// the tag and the hitbox. The controller stays the same through later member changes.
void ActorStatusController::Setup(const Ref<QV::Actor>& actor, ActorStatusPtr first) {
  SetActor(actor);
  ChangeMember(std::move(first));
  if (ActorExtentions::IsEnemy(actor))
    controller = std::make_unique<EnemyStatusController>(*this);
  else if (BattleManager::IsTutorial())
    controller = std::make_unique<TutorialAllyStatusController>(*this);
  else
    controller = std::make_unique<AllyStatusController>(*this);
}

// Needs a member, never null. A fever of the one who leaves is untouched, because `fevers` is
// keyed by the member and not by the field.
void ActorStatusController::ChangeMember(ActorStatusPtr next) {
  status = std::move(next);
  status->RecalculateAll();
}

const Engine::NetworkView& ActorStatusController::View() const { return *Actor()->View(); }

// --- Hits ---

void ActorStatusController::PrepareOnHit(const HitData& hitData) {
  const StatusModifier& modifier = hitData.StatusModifier;
  // CanTake rolls the dice and adds to an enemy's heap, so ask it once per hit and only here. The
  // receivers start what they are told without rolling again, or the clients would disagree.
  if (modifier.Type == StatusModifierType::None || !status->StatusModifier().CanTake(modifier)) return;
  const auto type = static_cast<std::uint8_t>(modifier.Type);
  // An ailment travels as its type alone, while a buff or debuff has to bring its values and its
  // duration.
  if (IsStatusAilment(modifier.Type))
    View().Call("StartStatusAilmentRPC", RpcTarget::All, type);
  else
    View().Call("StartParameterModifierRPC", RpcTarget::All, type, modifier.EffectValue1, modifier.EffectValue2, modifier.EffectValue3,
                modifier.IsMultiply, modifier.Duration);
}

void ActorStatusController::OnHit(ActorControllers::HitResult& hitResult) { controller->ApplyHit(hitResult); }

// The remaining hit points are sent as an absolute number, and `damage` only goes into the event.
void ActorStatusController::Damage(std::int32_t damage, std::int32_t expectedRemainHP) {
  if (Actor()) View().Call("DamageRPC", RpcTarget::All, damage, expectedRemainHP);
}

void ActorStatusController::DamageRPC(std::int32_t damage, std::int32_t remainHP) {
  if (!controller) return;
  const std::int32_t previousHP = status->RemainHP();
  // With 500 left, a call for 300 sets 300. One for 400 that comes after it is ignored, as it
  // would raise the hit points.
  if (remainHP < previousHP) {
    status->SetRemainHP(remainHP);
    controller->OnDamaged();
    Events::Battle::Damage().Set(Actor(), damage).PublishScene();
  }
  // Only the step from above 0 to 0 counts, so a second call with 0 does not knock out again.
  if (previousHP > 0 && !status->IsAlive()) OnKnockout();
  if (ActorExtentions::IsAlly(Actor())) TellPartyDanger(previousHP);
}

void ActorStatusController::OnKnockout() {
  status->StatusModifier().StopAllStatusModifiers();
  if (const Ref<CharacterModel> model = FirstModelOf(*Actor()); model && model->FlashController() && ActorExtentions::IsEnemy(Actor()))
    model->FlashController()->CreateSmashableTweenerAsKnockOut();
  EndFever(*status);
  Actor()->PublishKnockout();
}

// Maps have triggers for both: somebody may cry out, or the quest is lost.
void ActorStatusController::TellPartyDanger(std::int32_t previousHP) {
  // Without a quest, a valid party or a known user there is nobody to tell.
  const QuestDataPtr& quest = BattleManager::QuestData();
  if (!quest || !Environment::HasInstance()) return;
  const PartyPtr party = Environment::Instance().PartyOf(Actor());
  const Models::Battle::User* user = quest->Get(Actor()->UserAccountId());
  if (!party || !party->IsValid() || !user) return;

  const auto isAvailable = [](const PartyMemberPtr& member) { return member->Status()->IsAvailable(); };
  if (party->IsAllDead()) {
    Events::Maps::AnyUserPartyAllDeadEvent().Set(user).PublishScene();
  } else if (std::ranges::count_if(party->Members(), isAvailable) == 1) {
    // The rate from before the hit: a hero who had 300 of 1200 gives 0.25, whatever he has now.
    const float previousRate = static_cast<float>(previousHP) / static_cast<float>(status->HP());
    Events::Maps::AnyUserPinchEvent().Set(user, *std::ranges::find_if(party->Members(), isAvailable), previousRate).PublishScene();
  }
}

void ActorStatusController::BlastDamage(std::int32_t blastDamage) {
  BlastDamageRPC(blastDamage);
  // The others feel only a share, so that a room full of heroes does not break every guard at once.
  const float share = static_cast<float>(blastDamage) * BattleAdjusters::Instance()->SynchronizeSettings->BlastCutRate;
  // Goes to the others only, since the full amount was already taken here. At a rate of 0.25, 50
  // becomes 12.5 and is rounded up to 13, so a positive share costs at least 1.
  View().Call("BlastDamageRPC", RpcTarget::Others, Engine::Ceil<std::int32_t>(share));
}

// This is a difference, not an absolute value as in DamageRPC, so a call that ran twice would
// count twice. Zero and negative amounts are dropped, as they must not refill the gauge.
void ActorStatusController::BlastDamageRPC(std::int32_t blastDamage) {
  if (status && blastDamage > 0) status->SetRemainBlastDurability(status->RemainBlastDurability() - blastDamage);
}

void ActorStatusController::RecoveryBlastDurability() { status->SetRemainBlastDurability(status->BlastDurability()); }

// --- Buffs, debuffs and ailments ---

void ActorStatusController::StartParameterModifierRPC(std::uint8_t modifierType, float effectValue1, float effectValue2, float effectValue3,
                                                      bool isMultiply, float duration) {
  // A first value or a duration that is NaN or infinite starts nothing, for it would spread into
  // the sums or never run out.
  if (!status || !std::isfinite(effectValue1) || !std::isfinite(duration)) return;
  status->StatusModifier().StartParameterModifier(StatusModifierType{modifierType}, effectValue1, effectValue2, effectValue3, isMultiply,
                                                  duration);
}

void ActorStatusController::StartStatusAilmentRPC(std::uint8_t ailmentType) {
  if (status) status->StatusModifier().StartStatusAilment(StatusModifierType{ailmentType});
}

void ActorStatusController::StopStatusAilment(StatusModifierType ailmentType) {
  View().Call("ReleaseStatusAilmentRPC", RpcTarget::All, static_cast<std::uint8_t>(ailmentType));
}

void ActorStatusController::ReleaseStatusAilmentRPC(std::uint8_t ailmentType) {
  if (status) status->StatusModifier().StopStatusAilment(StatusModifierType{ailmentType});
}

void ActorStatusController::AilmentsDamage(std::int32_t damage) {
  // Keeps hold of the member who is hurt, so that the check after Damage asks about him even if
  // another has taken the field meanwhile.
  const ActorStatusPtr hurt = status;
  if (!Actor()->IsMine() || !hurt->IsAlive() || hurt->Invincible()) return;
  // May go below 0: with 30 left and a tick of 50, -20 is sent and the setter stores 0.
  Damage(damage, hurt->RemainHP() - damage);
  if (ActorExtentions::IsPlayerCharacter(Actor()))
    Actor()->Publish<Events::Battle::DamageNotifier>(Actor(), Events::Battle::DamageValues{.Damage = damage});
  if (!hurt->IsAlive()) Actor()->ForceTransition(QV::Actor::TransitionEventType::Down);
}

// --- Fever ---

void ActorStatusController::ChargeFever(float chargeAmount) {
  // One who is already in fever charges nothing, so the start is not sent again by a later hit.
  if (ignoreFever || status->OnFever()) return;
  const Adjusters::FeverSettings& tuning = *BattleAdjusters::Instance()->FeverSettings;
  status->ChargeFever(BattleCalculator::CalculateFeverChargeAmount(chargeAmount, Environment::Hits(), tuning), tuning.GaugeAmount);
  if (status->OnFever()) StartFever();
}

void ActorStatusController::StartFever() { View().Call("StartFeverRPC", RpcTarget::All); }

// Also runs where the gauge was never charged: the drain below fills it on the first step and
// lowers it from there.
void ActorStatusController::StartFeverRPC() {
  if (!controller) return;
  // The callbacks keep this member and not `status`, which may be another hero when the time is
  // up.
  const ActorStatusPtr member = status;
  const Adjusters::FeverSettings& tuning = *BattleAdjusters::Instance()->FeverSettings;
  member->UpdateFeverStatus(true);

  Subscriptions& fever = fevers[member.get()];
  // A fever that starts anew drops the old timer, which would otherwise end it too early.
  fever.Clear();
  const auto end = [this, member] { EndFever(*member); };
  const auto drain = [member, full = tuning.GaugeAmount](float due, float elapsed) {
    // With a full gauge of 100 and 10 seconds, 4 seconds leave 60. A step past the end would go
    // below 0 and is held there.
    member->FeverGauge().Set(std::max(full - full * elapsed / due, 0.0f));
  };
  TimeManagements::VirtualTimeScaleScheduler(member->FeverTimeScale()).Schedule(Seconds(tuning.Duration), end, drain).AddTo(fever);
  if (member->IsHelper()) Actor()->Receive<Events::Battle::EndHelperAvailableTime>().Subscribe(end).AddTo(fever);

  Actor()->Publish<Events::Battle::FeverNotifier>(Actor(), true);
}

void ActorStatusController::EndFever(ActorStatus& member) {
  // The entry in `fevers` marks a running fever and owns its timer. Without one nothing happens,
  // so knockouts may call this for anybody, and the end is published once per fever.
  if (fevers.erase(&member) == 0) return;
  member.UpdateFeverStatus(false);
  member.FeverGauge().Set(0);
  Actor()->Publish<Events::Battle::FeverNotifier>(Actor(), false);
}

// --- What is no hit ---

void ActorStatusController::KnockoutInstantly() {
  // Bypasses DamageRPC, so there is no damage event and no word about the party's danger. The
  // check keeps a second call from publishing the knockout and the exit again.
  if (!status || !status->IsAlive()) return;
  status->SetRemainHP(0);
  EndFever(*status);
  Actor()->PublishKnockout();
  Actor()->PublishExit(false);
}

void ActorStatusController::Revive() {
  // Goes over all members, since those on the bench may be down as well.
  if (const PartyPtr party = Environment::Instance().PartyOf(Actor()))
    for (const PartyMemberPtr& member : party->Members()) member->Status()->Revive();
  const QuestDataPtr& quest = BattleManager::QuestData();
  if (const Models::Battle::User* user = quest ? quest->Get(Actor()->UserAccountId()) : nullptr)
    Events::Maps::AnyUserContinuedEvent::Get(user).PublishScene();
}

void ActorStatusController::SetRageSuperArmor(bool isSuperArmor) { View().Call("SetRageSuperArmorRPC", RpcTarget::All, isSuperArmor); }

void ActorStatusController::SetRageSuperArmorRPC(bool isSuperArmor) {
  if (status) status->SetRageSuperArmor(isSuperArmor);
}

void ActorStatusController::SetSkeletonEffect(std::int32_t index, bool isActive) {
  View().Call("SetSkeletonEffectRPC", RpcTarget::All, index, isActive);
}

void ActorStatusController::SetSkeletonEffectRPC(std::int32_t index, bool isActive) {
  const Ref<CharacterModel> model = FirstModelOf(*Actor());
  if (model && model->SkeletonEffectHolder()) model->SkeletonEffectHolder()->SetEffectActive(Actor(), index, isActive);
}

}  // namespace Radez::QV::Battle
