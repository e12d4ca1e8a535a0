#pragma once
#include "game/battle/hits/Fwd.h"
#include "game/battle/status/ActorStatus.h"

namespace Engine {
class NetworkView;
}

namespace Radez::QV::Battle {

// Holds the status of the member who is on the field, and changes it for the whole room: one client judges a hit and calls, all apply.
// A call for all runs here at once, so the sender can read the new hit points right after it.
class ActorStatusController : public ActorBehaviour {
  FIELDS(ActorStatusController)

public:
  ActorStatusController();
  ~ActorStatusController() override;
  void OnDestroyed() override;

  void Setup(const Ref<QV::Actor>& actor, ActorStatusPtr status);  // on every client; an enemy gets its tag and its size here
  void ChangeMember(ActorStatusPtr status);
  const ActorStatusPtr& Status() const { return status; }  // none before the set-up
  bool OnFever() const { return status && status->OnFever(); }

  // --- On the client that judges a hit ---
  void PrepareOnHit(const HitData& hitData);           // starts the buff, debuff or ailment that it carries, if that takes hold
  void OnHit(ActorControllers::HitResult& hitResult);  // may change the result's smash scale: light hits do not stagger
  void Damage(std::int32_t damage, std::int32_t expectedRemainHP);
  void BlastDamage(std::int32_t blastDamage);
  void RecoveryBlastDurability();  // here only

  // --- For all, by whoever decides it ---
  void AilmentsDamage(std::int32_t damage);  // a tick of poison or blaze: every client has it, the owner's counts
  void StopStatusAilment(StatusModifierType ailmentType);
  void ChargeFever(float chargeAmount);  // a full gauge starts it; nothing for one who ignores it
  void StartFever();
  void SetRageSuperArmor(bool isSuperArmor);
  void SetSkeletonEffect(std::int32_t index, bool isActive);

  // --- Here only: the actor's own remote calls run them on every client ---
  void KnockoutInstantly();
  void Revive();  // the whole party, and tells the scene
  void SetIgnoreFever(bool value) { ignoreFever = value; }

  // --- Remote calls ---
  void DamageRPC(std::int32_t damage, std::int32_t remainHP);  // never heals, so it may come late or twice
  void BlastDamageRPC(std::int32_t blastDamage);
  void StartFeverRPC();
  void StartParameterModifierRPC(std::uint8_t modifierType, float effectValue1, float effectValue2, float effectValue3, bool isMultiply,
                                 float duration);
  void StartStatusAilmentRPC(std::uint8_t ailmentType);
  void ReleaseStatusAilmentRPC(std::uint8_t ailmentType);
  void SetRageSuperArmorRPC(bool isSuperArmor);
  void SetSkeletonEffectRPC(std::int32_t index, bool isActive);

private:
  const Engine::NetworkView& View() const;
  void OnKnockout();
  void TellPartyDanger(std::int32_t previousHP);
  void EndFever(ActorStatus& member);

  ActorStatusPtr status;
  bool ignoreFever = false;
  std::unique_ptr<AdditionalStatusController> controller;
  std::map<const ActorStatus*, Subscriptions> fevers;  // of the members who are in one, on the field or not
};

}  // namespace Radez::QV::Battle
