#pragma once
#include <array>

#include "game/battle/skills/CharacterSpec.h"
#include "game/battle/skills/PassiveSkill.h"
#include "game/battle/status/ActorController.h"
#include "game/foundation/time/TimeScale.h"

namespace Radez::QV::Battle {

// The numbers of one hero of a party, or of one enemy, in battle. Every client has its own; they stay in step by the remote calls of
// ActorStatusController. A member on the bench keeps his.
class ActorStatus : public ActorController {
public:
  // In the order in which they are summed.
  enum class Layer { Base, Town, Weapon, Formation, Party, Auto, Limit, Fever, Buff, Debuff, Ailment, Count };
  using SpecialEffects = SpecialEffectsByType;

  // The actor's layer must tell its side by now. Enemies and the hero in town have no additional effect; enemies no account.
  ActorStatus(const Ref<QV::Actor>& actor, const ActorSkill& actorSkill, CharacterSpecPtr spec,
              const AdditionalEffectPtr& additionalEffect = {}, std::uint64_t accountId = 0);
  ~ActorStatus();

  // --- Who it is ---
  const CharacterSpecPtr& Spec() const { return spec; }
  std::int32_t CharacterID() const { return spec->CharacterID; }
  const std::string& Name() const { return spec->Name; }
  Protocol::JobType Job() const { return spec->Job; }
  Protocol::ElementType Element() const { return spec->Element; }
  std::int32_t Rarity() const { return spec->Rarity; }
  std::int32_t RaceNo() const { return spec->RaceNo; }
  std::int32_t EnemyNo() const { return spec->EnemyNo; }
  std::int32_t SkinCode() const { return spec->SkinCode; }
  std::int32_t MaxCombinationState() const { return spec->MaxCombinationState; }
  std::int32_t Level() const { return stats.Level; }
  std::int32_t FormationNumber() const { return formationNumber; }  // heroes of his element in the party; 0 for enemies
  Battle::EnemyRank EnemyRank() const;
  void SetOverriddenEnemyRank(Battle::EnemyRank rank) { overriddenEnemyRank = rank; }
  bool IsHelper() const;  // borrowed from another player

  // --- Its body ---
  Battle::CharacterSize CharacterSize() const { return spec->CharacterSize; }
  Battle::MoveType MoveType() const { return spec->MoveType; }
  vec3 HitboxScale() const { return spec->HitboxScale; }
  vec3 HitboxOffset() const { return spec->HitboxOffset; }
  float NavMeshSize() const { return spec->NavMeshSize; }
  float KnockbackCutRate() const { return spec->KnockbackCutRate; }
  float DamageGravityScale() const { return spec->DamageGravityScale; }
  float DeathGravityScale() const { return spec->DeathGravityScale; }

  // --- Effective stats: all layers together ---
  const StatusParameter& Stats() const { return stats; }
  float Attack() const { return stats.Attack; }
  float Blast() const { return stats.Blast; }
  float Smash() const { return stats.Smash; }
  float CriticalRate() const { return stats.CriticalRate; }
  float CriticalDamage() const { return stats.CriticalDamage; }
  float CooltimeReduction() const { return stats.CooltimeReduction; }
  float CooltimeOnAttack() const { return stats.CooltimeOnAttack; }
  float Defence() const { return stats.Defence; }
  float BlastResist() const { return stats.BlastResist; }
  float SmashResist() const { return stats.SmashResist; }
  float RunSpeed() const { return stats.RunSpeed; }
  float WalkSpeed() const { return stats.WalkSpeed; }
  float RotateSpeed() const { return stats.RotateSpeed; }
  float AttackSpeed() const { return stats.AttackSpeed; }
  float DamageFactor() const { return stats.DamageFactor; }  // these three are factors on what it takes
  float BlastFactor() const { return stats.BlastFactor; }
  float SmashFactor() const { return stats.SmashFactor; }

  // Whoever writes into a layer recalculates afterwards. That never heals.
  StatusParameter& Parameter(Layer layer) { return layers[static_cast<std::size_t>(layer)]; }
  void RecalculateAll();

  // --- Hit points, and the durability that must be broken before a smash. What remains stays between 0 and the maximum ---
  std::int32_t HP() const { return hp.Value(); }
  std::int32_t RemainHP() const { return remainHP.Value(); }
  void SetRemainHP(std::int32_t value);
  float HPRate() const;
  ReadOnlyProperty<std::int32_t> ReactiveHP() const { return hp; }
  ReadOnlyProperty<std::int32_t> ReactiveRemainHP() const { return remainHP; }
  bool IsAlive() const { return RemainHP() > 0; }
  bool IsAvailable() const;  // alive, and as a helper with time left
  void Revive() { SetRemainHP(HP()); }

  std::int32_t BlastDurability() const { return blastDurability.Value(); }
  std::int32_t RemainBlastDurability() const { return remainBlastDurability.Value(); }
  void SetRemainBlastDurability(std::int32_t value);
  float BlastDurabilityRate() const;  // 0 without a gauge
  ReadOnlyProperty<std::int32_t> ReactiveBlastDurability() const { return blastDurability; }
  ReadOnlyProperty<std::int32_t> ReactiveRemainBlastDurability() const { return remainBlastDurability; }

  // --- Protection ---
  bool Invincible() const;  // everybody is while the map pauses, and once it is finished
  void SetInvincible(bool value) { invincible = value; }
  bool SuperArmor() const { return spec->HasSuperArmor || superArmor || rageSuperArmor; }
  void SetSuperArmor(bool value) { superArmor = value; }
  bool RageSuperArmor() const { return rageSuperArmor; }
  void SetRageSuperArmor(bool value) { rageSuperArmor = value; }

  // --- Fever. Only the client that charges knows `OnFever`; the others follow the FeverNotifier ---
  const ReactiveProperty<float>& FeverGauge() const { return feverGauge; }
  bool OnFever() const { return onFever; }
  const std::shared_ptr<TimeManagements::TimeScale>& FeverTimeScale() const { return feverTimeScale; }
  void ChargeFever(float chargeAmount, float gaugeAmount);
  void DeclineFever(float declineAmount);  // not during a combo, nor in fever
  void UpdateFeverStatus(bool isStarted);

  // --- Buffs, debuffs and ailments ---
  StatusModifiers::ActorStatusModifier& StatusModifier() const { return *statusModifier; }
  // The special effects that run, in the order of their starts. Their modifiers own the records.
  SpecialEffects& BuffEffects() { return buffEffects; }
  SpecialEffects& DebuffEffects() { return debuffEffects; }
  bool HasIgnoreStatusAilment(StatusModifierType ailmentType) const;  // by a running buff

private:
  CharacterSpecPtr spec;
  std::uint64_t accountId;
  std::int32_t formationNumber = 0;
  Battle::EnemyRank overriddenEnemyRank = Battle::EnemyRank::Unspecified;

  std::array<StatusParameter, static_cast<std::size_t>(Layer::Count)> layers;
  StatusParameter stats;
  ReactiveProperty<std::int32_t> hp{0}, remainHP{0}, blastDurability{0}, remainBlastDurability{0};
  bool invincible = false, superArmor = false, rageSuperArmor = false;

  std::shared_ptr<TimeManagements::TimeScale> feverTimeScale;
  ReactiveProperty<float> feverGauge{0};
  bool onFever = false;

  SpecialEffects buffEffects, debuffEffects;
  std::unique_ptr<StatusModifiers::ActorStatusModifier> statusModifier;
};

}  // namespace Radez::QV::Battle
