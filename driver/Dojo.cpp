/*
 * Sets up fights for roads: a hero in a quest, a dummy opponent, and exact taps, blows and waits.
 * The steps at the top turn the words of a road into calls on Dojo, and look up the hero and the
 * dummy in the scene each time instead of keeping them. The step "dojo" has to come first, since
 * it forms the party, starts the battle and pauses the enemies' AI; "dummy" then gives the other
 * steps someone to hit. Steps that need time to pass run frames through the driver.
 */
#include "driver/Dojo.h"

#include "driver/Road.h"
#include "engine/core/Clock.h"
#include "engine/maths/Vectors.h"
#include "engine/ui/Screen.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/ActorStateMachine.h"
#include "game/battle/actors/CharacterSpawner.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorStatus.h"
#include "game/battle/status/ActorStatusController.h"
#include "game/foundation/Extensions.h"
#include "game/world/ai/AIController.h"
#include "game/world/gimmicks/Enemies.h"
#include "game/world/maps/MapStatus.h"
#include "protocol/records/Heroes.h"
#include "protocol/records/Parties.h"
#include "protocol/tables/Heroes.h"

namespace Radez::QV::Roads {
namespace {

// Each with the weapon that his job begins with.
void FormParty(Server::Call& call, const std::vector<std::uint32_t>& stages) {
  // The new members join the party that the player uses by default, so the quest takes them
  // without being told.
  const std::uint64_t partyId = call.One<Protocol::UserDefaultParty>().UserPartyId;
  std::vector<Protocol::UserHero> heroes;
  std::vector<Protocol::UserPartyHero> members;
  for (const std::uint32_t stage : stages) {
    const std::uint16_t heroId = call.Masters.Get<Protocol::HeroEvolution>(stage).HeroId;
    // Counts from 1, and serves as the id of both the hero and his place in the party. The skin
    // follows from the hero: 12 gives 121.
    const std::uint64_t id = heroes.size() + 1;
    heroes.push_back({.Id = id, .HeroId = heroId, .HeroEvolutionId = stage, .Level = 1});
    members.push_back({.Id = id, .UserPartyId = partyId, .UserHeroId = id, .HeroSkinId = static_cast<std::uint16_t>(heroId * 10 + 1)});
  }
  call.Save(heroes);
  call.Save(members);
  call.Save(std::vector<Protocol::UserPartyHeroEquip>());
}

// In the middle of the width and at 0.4 of the height: (360, 512) on a screen of 720 x 1280.
vec2 FingerRest() { return vec2(Engine::Screen::Width(), Engine::Screen::Height()) * vec2(0.5f, 0.4f); }

template <class Enum>
Enum Named(const std::string& word) {
  // Gathers the names passed on the way, so that a misspelt word is answered with the whole list.
  std::string known;
  for (const Engine::EnumName& name : EnumNamesOf(Enum{})) {
    if (name.Name == word) return static_cast<Enum>(name.Value);
    known += ' ' + std::string(name.Name);
  }
  throw Mishap("nothing is called " + word + ", only" + known);
}

// Every word but "hero" means the dummy, here and in OpponentOf, which gives the other one of the
// two.
Ref<Actor> Whom(const std::string& word) { return word == "hero" ? Dojo::Hero() : Dojo::LastDummy(); }
Ref<Actor> OpponentOf(const std::string& word) { return word == "hero" ? Dojo::LastDummy() : Dojo::Hero(); }

const Step dojoStep("dojo", [](Driver& driver, const Words& words) {
  std::vector<std::uint32_t> stages;
  for (std::size_t word = 0; word < words.Count(); ++word) stages.push_back(static_cast<std::uint32_t>(words.Number(word)));
  const Dojo dojo(driver, stages);
});

const Step dummyStep("dummy", [](Driver& driver, const Words& words) {
  // The dummy is looked up once and held by the condition, so the wait is for this one, even if
  // another takes the name.
  if (words.Says(0, "gone")) return driver.WaitUntil("the dummy's exit", [dummy = Dojo::LastDummy()] { return !dummy; });
  // Across the picture, so that neither hides the other.
  Dojo::Hero()->Transform()->SetForward(Engine::Axis::Right);
  // Without "frail" the dummy is hardened, so that it outlasts long series of blows.
  Dojo(driver).Dummy(static_cast<float>(words.Number(0)), words.Says(1, "frail") ? Dojo::Build::AsInItsRow : Dojo::Build::Sturdy);
});

const Step strikeStep("strike", [](Driver& driver, const Words& words) {
  Dojo dojo(driver);
  if (!words.Says(0, "until")) return dojo.Tap();
  const Ref<Actor> dummy = Dojo::LastDummy();
  const auto isThere = [&] {
    return words.Says(1, "fever") ? Dojo::Hero()->Status()->OnFever() : Dojo::StateOf(dummy) == Named<Dojo::State>(words[1]);
  };
  // Looks before each tap, so a state that is already there costs none.
  for (int tap = 0; !isThere(); ++tap) {
    if (!dummy) throw Mishap("the dummy has gone");
    if (tap == 1000) throw Mishap("a thousand taps did not bring it about");
    dojo.Tap();
  }
});

const Step flickStep("flick", [](Driver& driver, const Words&) { Dojo(driver).Flick({1, 0}); });
const Step castStep("cast", [](Driver&, const Words& words) { Dojo::Cast(static_cast<int>(words.Number(0))); });
const Step stateStep("state", [](Driver& driver, const Words& words) { Dojo(driver).Await(Whom(words[0]), Named<Dojo::State>(words[1])); });

// The first word names the victim; the other of the two is the attacker. The second is the power.
const Step hurtStep("hurt", [](Driver&, const Words& words) {
  Dojo::Deal(Dojo::Blow(static_cast<float>(words.Number(1))), OpponentOf(words[0]), Whom(words[0]));
});

// A blow without power that only changes the status of the one named first. The third word is the
// effect's value, and 0 if it is left out.
const Step afflictStep("afflict", [](Driver&, const Words& words) {
  Battle::HitData blow = Dojo::Blow(0);
  blow.HitType = Battle::HitType::ModifyStatus;
  blow.StatusModifier = {.Type = Named<Battle::StatusModifierType>(words[1]),
                         .Probability = 100,
                         .Stack = 1000,
                         .Duration = 8,
                         .IsMultiply = true,
                         .EffectValue1 = static_cast<float>(words.Number(2, 0))};
  Dojo::Deal(blow, OpponentOf(words[0]), Whom(words[0]));
});

}  // namespace

// The order matters: the player can only be changed in a running game, and the party must be saved
// before the quest begins with it.
Dojo::Dojo(Driver& driver, const std::vector<std::uint32_t>& heroStages, const std::string& quest) : driver(driver) {
  if (!driver.IsRunning()) Follow(driver, "common/home");
  driver.ChangePlayer([&](Server::Call& call) { FormParty(call, heroStages); });
  Go(driver, "quest " + quest);
  // Hero() is asked first, because there is none while the battle loads and StateOf goes straight
  // through the reference.
  driver.WaitUntil(
      "the battle's start", [] { return Hero() && Maps::MapStatus::IsPlaying() && StateOf(Hero()) == State::Move; }, Seconds(60));
  // From here on, enemies under this scheduler do not disturb what a road has set up.
  AI::AIScheduler::GetScheduler()->SetPaused(true);
}

// Null outside a battle, so callers can ask at any time.
Ref<Actor> Dojo::Hero() { return Battle::Environment::HasInstance() ? Battle::Environment::Instance().Player().Value() : nullptr; }

Dojo::State Dojo::StateOf(const Ref<Actor>& actor) { return actor->StateMachine()->ActiveTransitionType(); }

Ref<Actor> Dojo::Dummy(float distance, Build build) {
  // Takes the spawner of the highest enemy rank on the map; the dummy is of its kind.
  const auto spawner = ExtensionMethods::MaxBy(Engine::FindObjects<Maps::Gimmicks::GimmickBehaviorEnemySpawner>(),
                                               [](const auto& each) { return each->EnemyRank(); });
  const Engine::Transform& hero = *Hero()->Transform();
  const Ref<Actor> dummy =
      CharacterControllers::CharacterSpawner::DoSpawnEnemyActor({.SpawnerId = spawner->ID(),
                                                                 .Position = hero.Position() + hero.Forward() * distance,
                                                                 .Rotation = Engine::LookRotation(-hero.Forward())});
  // The AI is ended and the status changed only after set-up is complete.
  driver.WaitUntil("the dummy", [dummy] { return dummy->IsSetUp(); });
  // The name is the mark by which LastDummy finds it.
  dummy->SetName("Dummy");
  dummy->GetComponent<AI::AIController>()->Terminate();
  if (build == Build::Sturdy) Harden(dummy);
  driver.Frames(2);
  return dummy;
}

// With several dummies, the last in the order of FindObjects is taken; with none, the result is
// null.
Ref<Actor> Dojo::LastDummy() {
  Ref<Actor> last;
  for (const Ref<Actor>& actor : Engine::FindObjects<Actor>())
    if (actor->Name() == "Dummy") last = actor;
  return last;
}

// The extra values count only after RecalculateAll, so the remaining durability is filled up after
// it; read earlier, BlastDurability() would still give the old limit.
void Dojo::Harden(const Ref<Actor>& actor) {
  Battle::ActorStatus& status = *actor->Status();
  Battle::StatusParameter& extra = status.Parameter(Battle::ActorStatus::Layer::Town);
  extra.HP = extra.BlastDurability = 10'000'000;
  status.RecalculateAll();
  status.Revive();
  status.SetRemainBlastDurability(status.BlastDurability());
}

// Both must be back in Move first, or a running action could shift them again after they are
// placed.
void Dojo::LineUp(const Ref<Actor>& dummy, float distance) {
  Await(Hero(), State::Move);
  Await(dummy, State::Move);
  driver.Frames(8);  // knockbacks run out
  // This rotation is the identity, so the hero looks along Forward, and the dummy set down on that
  // axis is right before him.
  Hero()->Transform()->Set(Hero()->CheckPoint(), quat(1, 0, 0, 0));
  dummy->Transform()->SetPosition(Hero()->CheckPoint() + Engine::Axis::Forward * distance);
  driver.Frames(2);
}

// Frames run between press and release, so the game sees the finger down before it is up again.
void Dojo::Tap() {
  driver.Press(FingerRest());
  driver.Frames();
  driver.Release();
  driver.Frames();
}

// The finger moves 60 dots a frame and is let go 180 dots from its rest, with no frame after the
// last move. way should have length 1, or the distance changes with it.
void Dojo::Flick(vec2 way) {
  constexpr float dotsPerFrame = 60;
  driver.Press(FingerRest());
  for (int frame = 1; frame <= 3; ++frame) {
    driver.Frames();
    driver.Move(FingerRest() + way * (dotsPerFrame * static_cast<float>(frame)));
  }
  driver.Release();
  driver.Frames();
}

// Publishes the skill's event directly, without a touch on its button. The skills are revived
// first.
void Dojo::Cast(int slot) {
  const Battle::ActorSkillPtr& skills = Hero()->Skill();
  skills->Revive();
  Events::Battle::ActiveSkill::Get(skills->GetSkillId(slot), slot).PublishScene();
}

Battle::HitData Dojo::Blow(float power) {
  return {.HitType = Battle::HitType::Attack, .HitTarget = Battle::HitTarget::Opponents, .Power = power, .MultiHitNum = 1};
}

void Dojo::Deal(const Battle::HitData& blow, const Ref<Actor>& attacker, const Ref<Actor>& victim) {
  // Each is an action of its own, also several in one frame.
  static int actions = 0;
  // The blow is copied, so the caller's own may change or end while the hit is still in use.
  auto hit = ActorControllers::Hit::Make(std::make_shared<const Battle::HitData>(blow), attacker, 0, attacker->Transform());
  // A count instead of the clock: two blows in one frame get stamps such as 1 and 2, where the
  // time would be the same for both.
  hit.History.ActionTimeStamp = static_cast<float>(++actions);
  hit.PublishObject(victim->Host());
}

// The actor's name and the state go into the description of the wait, to tell which one did not
// come about.
void Dojo::Await(const Ref<Actor>& actor, State state, Seconds patience) {
  driver.WaitUntil(
      actor->Status()->Name() + " in the state " + Detail::TextOf(state), [&] { return StateOf(actor) == state; }, patience);
}

}  // namespace Radez::QV::Roads
