/*
 * Sets up a battle small enough to calculate by hand, as a base for test fixtures. The constructor
 * opens the content, creates an offline room and makes tuning whose values are fixed; actors are
 * then created in that room, put on a side and given a status and a skill built from one spec. A
 * blow becomes a hit of its attacker, is judged against a target and, if wanted, landed on it.
 * Except for the tuning and the assets behind it, the helpers are static and work on the actors
 * passed in.
 */
#pragma once
// Actors that have numbers but no models and no states, in a room of one's own, under plain tuning without noise.
#include "engine/animation/Animator.h"
#include "engine/data/content/AssetShelf.h"
#include "engine/data/content/Content.h"
#include "engine/data/content/ContentNode.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/hits/BattleCalculator.h"
#include "game/battle/hits/MechanicsTuning.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/runtime/RuntimeTuning.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorExtentions.h"
#include "game/battle/status/ActorStatusController.h"
#include "game/battle/status/ActorStatusModifier.h"
#include "game/foundation/objects/Layers.h"

namespace Radez::QV::Battle {

class Sparring {
public:
  using Type = StatusModifierType;

  Sparring() {
    // Both the kept and the built content are opened, before anything below could look for a file.
    const Engine::Path house(HOUSE_ROOT);
    Engine::Content::Open({house / "content", house / "build" / "content"});
    // Offline has to be set before the room is created, so that the room needs no server.
    Engine::RoomService::Get().SetOffline(true);
    Engine::RoomService::Get().CreateRoom("sparring");

    // The component is added through its registered class, so the class must be in the registry by
    // now: the result of the search is dereferenced unchecked.
    tuning = Engine::NewObject("tuning")->AddComponent(*Engine::Registry::Find(typeid(BattleAdjusters))).As<BattleAdjusters>();
    Make(tuning->ActionSettings, tuning->BattleCalculatorAdjuster, tuning->DamageReaction, tuning->ElementAffinity, tuning->FeverSettings,
         tuning->StatusModifiers, tuning->StatusModifierEffect, tuning->SynchronizeSettings);
    auto& noise = *tuning->BattleCalculatorAdjuster;
    // With the lowest and the highest factor both at 1, the noise has no range left and the same
    // blow deals the same damage each time.
    noise.PlayerMinNoiseFluctuation = noise.PlayerMaxNoiseFluctuation = noise.EnemyMinNoiseFluctuation = noise.EnemyMaxNoiseFluctuation = 1;
    auto& elements = *tuning->ElementAffinity;
    elements.PlayerAttack = elements.EnemyAttack = elements.Blast = elements.Smash = {1.5f, 0.75f, 1.25f};
    auto& fever = *tuning->FeverSettings;
    fever.Duration = 10;
    // A charge of 100 fills the gauge in one go.
    fever.GaugeAmount = 100;
    fever.MaxIncreaseAmount = 1;
  }

  // Round numbers: a power of 1 deals 100 of each kind.
  static CharacterSpec Plain() {
    CharacterSpec spec;
    spec.Element = Protocol::ElementType::ElementNone;
    // Attack 100, a damage factor of 1 and a power of 1 multiply to 100; the same goes for blast
    // and smash. Changing any of these shifts the expected numbers of the tests built on them.
    spec.CharacterStatusParameter = {.HP = 1000,
                                     .BlastDurability = 1000,
                                     .Attack = 100,
                                     .Blast = 100,
                                     .Smash = 100,
                                     .CriticalDamage = 1.5f,
                                     .CooltimeOnAttack = 1,
                                     .WalkSpeed = 2,
                                     .RunSpeed = 5,
                                     .DamageFactor = 1,
                                     .BlastFactor = 1,
                                     .SmashFactor = 1};
    return spec;
  }
  static Ref<Actor> Hero(const CharacterSpec& spec = Plain()) { return Enlist(NewActor(), Layers::Ally, spec); }
  static Ref<Actor> Enemy(const CharacterSpec& spec = Plain()) { return Enlist(NewActor(), Layers::Enemy, spec); }

  static Ref<Actor> NewActor(Engine::RoomService& client = Engine::RoomService::Get()) {
    return client.Create("Actor", vec3(0))->GetComponent<Actor>();
  }
  // The side is set before the controllers are, and both controllers get halves of the same
  // member, so that status and skill belong together.
  static Ref<Actor> Enlist(const Ref<Actor>& actor, Layers::Id side, const CharacterSpec& spec = Plain()) {
    actor->Host()->SetLayer(side);
    const PartyMemberPtr first = Member(actor, spec);
    actor->StatusController()->Setup(actor, first->Status());
    actor->SkillController()->Setup(actor, first->Skill());
    return actor;
  }
  static PartyMemberPtr Member(const Ref<Actor>& actor, const CharacterSpec& spec = Plain()) {
    // The skill comes first because the status is built on a reference to it. The member holds
    // both, which keeps the skill alive alongside the status.
    const auto skill = std::make_shared<ActorSkill>(actor, spec);
    const auto status = std::make_shared<ActorStatus>(actor, *skill, std::make_shared<const CharacterSpec>(spec));
    return std::make_shared<PartyMember>(status, skill, nullptr, nullptr);
  }
  // Wraps the status and skill that the actor has at this moment; nothing new is built, so changes
  // to them show through.
  static PartyMemberPtr OnField(const Ref<Actor>& actor) {
    return std::make_shared<PartyMember>(actor->Status(), actor->Skill(), nullptr, nullptr);
  }
  static void BringIn(const Ref<Actor>& actor, const PartyMemberPtr& member) {
    // Taken before the change, since afterwards the actor would hand out the new member's status
    // and skill as the last one's.
    const PartyMemberPtr last = OnField(actor);
    // Listeners hear of the new member before either controller changes, and of the old one when
    // both have.
    actor->Publish<Events::Battle::WillMemberChange>(member);
    actor->StatusController()->ChangeMember(member->Status());
    actor->SkillController()->ChangeMember(member->Skill());
    actor->Publish<Events::Battle::MemberChanged>(PartyPtr(), last);
  }
  static void Show(const Ref<Actor>& actor, AnimationName motion) {
    const Ref<CharacterAnimation>& animation = actor->CharacterAnimation();
    // Done on the first motion only; later ones reuse the cached animator instead of adding
    // another.
    if (!animation->CachedAnimator()) animation->Setup(actor, actor->AddComponent<Engine::Animator>());
    animation->PlayRPC(static_cast<std::uint8_t>(motion));
  }

  static HitData Blow(float power, float blast = 0, float smash = 0) {
    return {.HitType = HitType::Attack, .HitTarget = HitTarget::Opponents, .Power = power, .Blast = blast, .Smash = smash};
  }
  static ActorControllers::Hit HitOf(const Ref<Actor>& attacker, const HitData& data) {
    // The hit gets its own copy of the data, so a temporary from Blow may be passed. It comes from
    // where the attacker stands.
    return ActorControllers::Hit().Set(std::make_shared<const HitData>(data), attacker, nullptr, attacker->Transform());
  }
  // Works out the result without handing it to the target, which keeps his hit points for the next
  // comparison.
  static ActorControllers::HitResult Judge(const Ref<Actor>& attacker, const Ref<Actor>& target, const HitData& data) {
    return HitOf(attacker, data).ResultOn(target);
  }
  // The same result as from Judge, but the target's status takes it as well.
  static ActorControllers::HitResult Land(const Ref<Actor>& attacker, const Ref<Actor>& target, const HitData& data) {
    ActorControllers::HitResult result = Judge(attacker, target, data);
    target->StatusController()->OnHit(result);
    return result;
  }
  static void Give(const Ref<Actor>& target, const StatusModifier& modifier) {
    // The modifier travels in a hit that carries nothing else, so it takes the path it would take
    // in battle.
    target->StatusController()->PrepareOnHit({.StatusModifier = modifier});
  }
  static StatusModifier Flat(Type type, float value, float seconds = 100) {
    return {.Type = type, .Duration = seconds, .EffectValue1 = value};
  }
  // Differs from Flat in the multiply flag alone: a value of 50 means 50 percent here and 50
  // points there.
  static StatusModifier Percent(Type type, float value, float seconds = 100) {
    return {.Type = type, .Duration = seconds, .IsMultiply = true, .EffectValue1 = value};
  }
  // A probability of 100 leaves nothing to chance, though the target's resistance may still have
  // its say.
  static StatusModifier Ailment(Type type, float stack = 0) { return {.Type = type, .Probability = 100, .Stack = stack}; }

  // In frames of a sixteenth of a second, which add up exactly.
  static void Wait(double seconds) { Engine::FrameLoop::Steps(static_cast<int>(seconds * 16), Seconds(1.0 / 16)); }

  // As the game comes with them.
  template <class Settings>
  static Ref<Settings> Shipped() {
    Ref<Settings> settings;
    // The short name of the class is also the file name. Although static, this needs content that
    // a constructor has already opened.
    Engine::Single<TuningFiles>().Load(Engine::valueTypeOf<Ref<Settings>>, &settings, std::string(Engine::ClassOf<Settings>().ShortName));
    return settings;
  }
  // Fills each reference in turn with new settings at their defaults. The asset set takes
  // ownership, so the references are good for as long as it lives.
  template <class... Settings>
  void Make(Ref<Settings>&... settings) {
    ((settings = assets->Add(std::make_unique<Settings>())), ...);
  }

  std::shared_ptr<Engine::AssetSet> assets = std::make_shared<Engine::AssetSet>();
  Ref<BattleAdjusters> tuning;

private:
  // Reads them where the designers keep them, without a bundle.
  class TuningFiles : public Engine::AssetShelf {
    std::vector<Candidate> CandidatesFor(const Engine::ValueType&, const std::string& name) const override {
      // One candidate per name, without a bundle to go with it.
      return {{"parts/battle/" + name + ".yaml", nullptr}};
    }
    std::optional<Engine::ContentNode> ReadContent(const std::string& file) const override {
      return Engine::ParseContent(Engine::ReadText(Engine::Content::FindFile(file).value()), file);
    }
    // There are no raw bytes to offer; settings come as parsed content.
    std::optional<Engine::Bytes> ReadRaw(const std::string&) const override { return {}; }
    std::string NameOf(const std::string& name) const override { return name; }
  };
};

}  // namespace Radez::QV::Battle
