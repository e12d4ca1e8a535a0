/*
 * Keeps the modifiers that run on one member and decides whether a new ailment takes hold. The
 * judging client asks CanTake, and the start methods then run on every client, where they create
 * the modifier, list it and start it. Modifiers take themselves off the lists through Remove, so
 * loops that end them work on the copy from All. Resistance is heaped up in CanTake and reset in
 * StartStatusAilment.
 */
#include "game/battle/status/ActorStatusModifier.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/hits/BattleCalculator.h"
#include "game/battle/hits/HitData.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorExtentions.h"
#include "game/battle/status/ActorStatus.h"
#include "game/battle/status/StatusModifiers.h"

namespace Radez::QV::Battle::StatusModifiers {

ActorStatusModifier::ActorStatusModifier(const Ref<QV::Actor>& actor, ActorStatus& status, std::span<const AilmentResist> ailmentResists)
    : ActorController(actor), status(status) {
  // The heap starts empty and the first threshold is the plain resistance. If a type is listed
  // twice, the first entry stays.
  for (const AilmentResist& resist : ailmentResists)
    ailmentStacks.try_emplace(resist.AilmentType, AilmentStack{0, resist.Resist, resist.ResistIncreases, resist.MaxResist});

  actor->Receive<Events::Battle::WillMemberChange>()
      .Subscribe([this](const auto& change) {
        // Compares addresses: whoever is not the next member is on the bench, and the next one's
        // modifiers run on.
        const bool isBenched = change.NextMember()->Status().get() != &this->status;
        for (const ModifierPtr& modifier : All()) modifier->SetPaused(isBenched);
      })
      .AddTo(subscriptions);
}

ActorStatusModifier::~ActorStatusModifier() = default;

bool ActorStatusModifier::IsStunned() const {
  return std::ranges::any_of(ailments, [](const auto& ailment) { return !IsDoTAilment(ailment.first); });
}

bool ActorStatusModifier::CanTake(const StatusModifier& statusModifier) {
  const StatusModifierType type = statusModifier.Type;
  if (!IsStatusAilment(type)) return true;
  if (Actor()->SkillController()->HasIgnoreStatusAilment(type, status) || status.HasIgnoreStatusAilment(type)) return false;
  // One that hurts and one that holds may run together, but no two of a kind, and none is renewed.
  if (std::ranges::any_of(ailments, [type](const auto& ailment) { return IsDoTAilment(ailment.first) == IsDoTAilment(type); }))
    return false;
  // The roll comes before the heap, so a hit that fails it wears nothing down.
  if (!BattleCalculator::CanTakeStatusModifier(statusModifier.Probability, Dice())) return false;

  const auto resistance = ailmentStacks.find(type);
  if (resistance == ailmentStacks.end() || ActorExtentions::IsAlly(Actor())) return true;
  AilmentStack& heap = resistance->second;
  // With a threshold of 100 and 40 per hit, the heap reads 40, 80, 120, and the third hit takes
  // hold. It is not emptied here but when the ailment starts.
  heap.stack += statusModifier.Stack;
  return heap.stack >= heap.threshold;
}

void ActorStatusModifier::StartParameterModifier(StatusModifierType type, float effectValue1, float effectValue2, float effectValue3,
                                                 bool isMultiply, float duration) {
  // The sign of the first value alone decides the side: 0 or less is a debuff, multiplied or not.
  // Remove relies on the same flag to find the list again.
  const StatusModifierBaseSpec spec{.Type = type,
                                    .Duration = duration,
                                    .IsMultiply = isMultiply,
                                    .EffectValue1 = effectValue1,
                                    .EffectValue2 = effectValue2,
                                    .EffectValue3 = effectValue3,
                                    .IsBuff = effectValue1 > 0};
  const ModifierPtr modifier = StatusModifierFactory::CreateParameterModifier(status, spec);
  if (!modifier) return;
  (spec.IsBuff ? buffs : debuffs)[type].push_back(modifier);
  // Comes after the listing, since a modifier that ended during its start would otherwise stay
  // listed for good.
  modifier->Start();
}

void ActorStatusModifier::StartStatusAilment(StatusModifierType ailmentType) {
  const ModifierPtr ailment = StatusModifierFactory::CreateStatusAilment(status, ailmentType);
  if (!ailment) return;
  if (const auto resistance = ailmentStacks.find(ailmentType); resistance != ailmentStacks.end()) {
    AilmentStack& heap = resistance->second;
    heap.stack = 0;
    // From 100 with an increase of 50 and a maximum of 180, the next thresholds are 150, 180 and
    // 180.
    heap.threshold = std::min(heap.threshold + heap.increases, heap.max);
  }
  // Two clients may have decided for it at once.
  StopStatusAilment(ailmentType);
  ailments.Set(ailmentType, ailment);
  ailment->Start();
}

void ActorStatusModifier::StopStatusAilment(StatusModifierType ailmentType) {
  if (const ModifierPtr* ailment = ailments.Find(ailmentType)) (*ailment)->Finish();
}

void ActorStatusModifier::StopAllStatusModifiers() {
  // The copy also keeps each modifier alive while it finishes and leaves its list.
  for (const ModifierPtr& modifier : All()) modifier->Finish();
}

// Adds to the skills already there and replaces none.
void ActorStatusModifier::SetLimits(std::span<const LimitSkill> limitSkills) {
  for (const LimitSkill& skill : limitSkills) limits.push_back(std::make_unique<LimitSkillController>(status, skill));
}

std::vector<ActorStatusModifier::ModifierPtr> ActorStatusModifier::All() const {
  std::vector<ModifierPtr> all;
  for (const Running* side : {&buffs, &debuffs})
    for (const auto& [type, list] : *side) all.insert(all.end(), list.begin(), list.end());
  for (const auto& [type, ailment] : ailments) all.push_back(ailment);
  return all;
}

void ActorStatusModifier::Remove(const BaseStatusModifier& modifier) {
  if (IsStatusAilment(modifier.Type())) {
    ailments.Remove(modifier.Type());
    return;
  }
  Running& side = modifier.Spec().BaseSpec.IsBuff ? buffs : debuffs;
  // Matches the object and not the type, because several buffs of one type can run side by side.
  std::erase_if(side[modifier.Type()], [&](const ModifierPtr& each) { return each.get() == &modifier; });
}

}  // namespace Radez::QV::Battle::StatusModifiers
