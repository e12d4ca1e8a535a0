// Actors in a real battle: the real tables, clips and tuning.
#include <gtest/gtest.h>

#include "driver/Dojo.h"
#include "driver/Ear.h"
#include "driver/Road.h"
#include "engine/audio/Audio.h"
#include "engine/core/Clock.h"
#include "engine/maths/Vectors.h"
#include "engine/net/RoomHub.h"
#include "game/battle/actors/ActorActions.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/HitReceiver.h"
#include "game/battle/animation/AnimationEventBridge.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/animation/ShowBehaviours.h"
#include "game/battle/animation/SpawnBehaviours.h"
#include "game/battle/models/CharacterModel.h"
#include "game/battle/models/CharacterSkeleton.h"
#include "game/battle/runtime/BattleRecords.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/setup/ActorBuilder.h"
#include "game/battle/skills/ActiveSkill.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/skills/SkillHolder.h"
#include "game/battle/status/ActorStatus.h"
#include "game/battle/status/ActorStatusController.h"

namespace Radez::QV::Battle {
namespace {

using ActorControllers::HitActual;
using Roads::Dojo;
using State = Dojo::State;
namespace Arguments = ActorControllers::State;

// Holds one battle at a time. The driver is declared before the dojo, so it is made first and
// outlives it.
class Actors : public testing::Test {
protected:
  void Open(const std::vector<std::uint32_t>& heroStages, const std::string& quest = "110110101") {
    // Opening again replaces the former battle, so the references to hero and dummy have to be
    // fetched anew.
    dojo.emplace(driver, heroStages, quest);
    hero = Dojo::Hero();
    dummy = dojo->Dummy(1.5f);
  }

  void CallIn(const PartyMemberPtr& member) {
    // The active member would never enter MemberChange, and the wait below would fail. The wait
    // ends when the change begins, not when it is over.
    if (member == Environment::Instance().MyParty()->ActiveMember()) return;
    ActorActions::OnMemberChange(hero, member);
    dojo->Await(hero, State::MemberChange);
  }

  Roads::Driver driver{HOUSE_ROOT};
  std::optional<Dojo> dojo;
  Ref<Actor> hero, dummy;
};

// Wishes are only collected when they are made: the state is still Move right after them, and the
// next frame picks one.
TEST_F(Actors, OfSeveralWishesInOneFrameTheWeightiestIsCarriedOut) {
  Open({10});
  const Arguments::ActiveSkillTransitionArgument skill{1, hero->Skill()->GetSkillId(1)};
  const auto ask = [&](State state) { hero->RequestTransition(state, skill); };
  const auto force = [&](State state) { hero->ForceTransition(state); };
  struct Case {
    const char* What;
    std::function<void()> Wishes;
    State Result;
  };
  // Two attacks in either order give the skill, so the place in the row decides and not the time.
  // A force beats a wish, and a later force beats an earlier one, except that Move does not undo
  // Down. A state that does not exist wipes out the wish made before it, and he stays in Move.
  const Case cases[] = {
      {"the later in the row", [&] { ask(State::Attack), ask(State::ActiveSkill); }, State::ActiveSkill},
      {"in whatever order", [&] { ask(State::ActiveSkill), ask(State::Attack); }, State::ActiveSkill},
      {"not what the row lacks", [&] { ask(State::Down); }, State::Move},
      {"force before any wish", [&] { force(State::Damage), ask(State::ActiveSkill); }, State::Damage},
      {"the last force", [&] { force(State::Down), force(State::Damage); }, State::Damage},
      {"but not the end of a motion", [&] { force(State::Down), force(State::Move); }, State::Down},
      {"force to nowhere cancels", [&] { ask(State::Attack), force(static_cast<State>(40)); }, State::Move},
  };
  for (const Case& each : cases) {
    // Each case needs a hero who is back in Move, or the first check below would see the state of
    // the former case.
    dojo->LineUp(dummy, 1.5f);
    each.Wishes();
    EXPECT_EQ(Dojo::StateOf(hero), State::Move) << each.What;
    driver.Frames();
    EXPECT_EQ(Dojo::StateOf(hero), each.Result) << each.What;
  }
}

TEST_F(Actors, EarlyTapsWaitAsOneAndEachStepChargesOnce) {
  Open({10});
  // A second enemy on the same spot is hit by the same blows, which shows whether the gauge is
  // charged for each step or for each victim.
  const Ref<Actor> second = dojo->Dummy(1.5f);
  std::vector<float> charges;
  // The present value is skipped, so that the list holds changes only.
  hero->Status()->FeverGauge().SkipCurrent().Subscribe([&](float gauge) { charges.push_back(gauge); }).AddTo(hero);
  std::set<AnimationName> played;
  hero->Receive<ActorControllers::ChangeAnimation>()
      .Subscribe([&](const auto& change) { played.insert(change.NextAnimation()); })
      .AddTo(hero);

  ActorActions::OnAttack(hero);
  driver.Frames();
  // Three taps during the first step are remembered as one: the second step follows, but no third.
  for (int tap = 0; tap < 3; ++tap) ActorActions::OnAttack(hero);
  EXPECT_EQ(hero->CurrentAnimation(), AnimationName::Combination1);
  dojo->Await(hero, State::Move);

  EXPECT_EQ(played, (std::set{AnimationName::Combination1, AnimationName::Combination2, AnimationName::Move}));
  EXPECT_LT(second->HPRate(), 1);
  EXPECT_LT(dummy->HPRate(), 1);
  // Two steps that each hit two enemies: charged for each victim it would be 4.
  EXPECT_EQ(charges.size(), 2u);
}

TEST_F(Actors, ASkillThatLoopsBeginsOnce) {
  Open({30});
  int begun = 0;
  // Counted from the cast until he is back in Move, so a loop that announced itself again would
  // give more than 1.
  Postman::SceneBroker().Receive<Events::Battle::OnStartActiveSkill>().Subscribe([&] { ++begun; }).AddTo(hero);
  Dojo::Cast(1);
  dojo->Await(hero, State::ActiveSkill);
  dojo->Await(hero, State::Move);
  EXPECT_EQ(begun, 1);
}

TEST_F(Actors, NoStateIsADeadEnd) {
  Open({10});
  // A skill that is broken off lets the fever run again.
  Dojo::Cast(1);
  dojo->Await(hero, State::ActiveSkill);
  // The fever stands still during a skill. Damage breaks the skill off before its regular end, so
  // the scale must also be set back to 1 on that way out.
  EXPECT_EQ(hero->Status()->FeverTimeScale()->RawValue(), 0);
  hero->ForceTransition(State::Damage);
  dojo->Await(hero, State::Damage);
  EXPECT_EQ(hero->Status()->FeverTimeScale()->RawValue(), 1);
  dojo->Await(hero, State::Move);

  // Who can still fight gets up.
  for (const Ref<Actor>& actor : {hero, dummy})
    for (const State state : {State::Down, State::Dodge, State::Smash}) {
      // Each state is forced and must lead back to Move by itself, without leaving the actor
      // invincible.
      actor->ForceTransition(state);
      dojo->Await(actor, state);
      dojo->Await(actor, State::Move);
      EXPECT_FALSE(actor->Status()->Invincible());
    }

  // The later strike of a flurry fells him again as he rises.
  hero->ForceTransition(State::Down);
  const Ref<Engine::Animator> animator = hero->CharacterAnimation()->CachedAnimator();
  // Waits for the get-up clip, so that the second Down strikes while he is still rising from the
  // first.
  driver.WaitUntil("the get-up", [&] { return animator->State().Is(ToStateNameHash(AnimationName::DownEnd)); });
  hero->ForceTransition(State::Down);
  dojo->Await(hero, State::Move);
  hero->ForceTransition(State::Down);
  // The fall that was renewed during the get-up must leave nothing behind that would cut this next
  // one short: after five frames he is still in the first clip.
  driver.Frames(5);
  EXPECT_TRUE(animator->State().Is(ToStateNameHash(AnimationName::DownStart))) << "the next time he lies as long as ever";
  dojo->Await(hero, State::Move);

  // An attack of which no blow comes.
  hero->RequestTransition(State::Attack);
  // The ailment stops the attack before it can strike. He must not wait for a blow that never
  // comes, so three frames later he is free.
  hero->StatusController()->StartStatusAilmentRPC(static_cast<std::uint8_t>(StatusModifierType::Freeze));
  driver.Frames(3);
  EXPECT_EQ(Dojo::StateOf(hero), State::Move);

  // Off the edge of the world.
  hero->Transform()->SetPosition({500, 0, 500});
  dojo->Await(hero, State::Fall);
  dojo->Await(hero, State::Move);
  EXPECT_LT(glm::distance(hero->Transform()->Position(), hero->CheckPoint()), 0.5f);
}

TEST_F(Actors, WhoIsCalledInComesAsSoonAsThePresentOneCanGo) {
  Open({10, 20});
  const PartyPtr party = Environment::Instance().MyParty();
  // Each case puts the hero into a state in which he cannot be relieved at once, so the call has
  // to be kept until he can go.
  const std::tuple<const char*, std::function<void()>, State> cases[] = {
      {"flinches", [&] { hero->ForceTransition(State::Damage); }, State::Damage},
      {"casts", [] { Dojo::Cast(1); }, State::ActiveSkill},
      {"flicks",
       [&] {
         dojo->Flick({1, 0});
       },
       State::Attack},
      {"flies", [&] { hero->ForceTransition(State::Smash); }, State::Smash},
  };
  for (const auto& [what, begin, state] : cases) {
    SCOPED_TRACE(what);
    begin();
    dojo->Await(hero, state);
    // With a party of two this is always the other one, so the members take turns from case to
    // case.
    const PartyMemberPtr next = party->DeactiveMembers().front();
    ActorActions::OnMemberChange(hero, next);
    driver.WaitUntil("his relief", [&] { return party->ActiveMember() == next; });
    dojo->Await(hero, State::Move);
    // Time enough for a call that was left over to be carried out again.
    driver.Pass(0.5s);
    EXPECT_EQ(party->ActiveMember(), next) << "he was called once";
  }
}

TEST_F(Actors, ThreeSmallOnesDoNotHoldARunner) {
  Open({10});
  const std::array ring{dummy, dojo->Dummy(1.5f), dojo->Dummy(1.5f)};
  const vec3 middle = hero->CheckPoint();
  // Puts the hero amid the three and tells how far forward he gets. The enemies stand 1.2 away at
  // -50, 0 and 50 degrees, so the way straight ahead is blocked; between the two runs only their
  // rank differs.
  const auto wayOutOf = [&](EnemyRank rank) {
    hero->Transform()->SetPosition(middle);
    float angle = -50;
    for (const Ref<Actor>& enemy : ring) {
      enemy->Status()->SetOverriddenEnemyRank(rank);
      enemy->Transform()->SetPosition(middle + Engine::TurnAbout(Engine::Axis::Up, angle) * vec3(0, 0, 1.2f));
      angle += 50;
    }
    driver.Frames(2);
    // The finger is drawn 150 up the screen and held for 1.2 seconds, which makes him run along z.
    driver.Drag({360, 400}, {360, 550}, 0s, 1.2s);
    return hero->Transform()->Position().z - middle.z;
  };
  // Less than 1.5 means that he got stuck at enemies standing 1.2 away; more than 2.5 means that
  // he came out behind them.
  EXPECT_LT(wayOutOf(EnemyRank::Key), 1.5f);
  EXPECT_GT(wayOutOf(EnemyRank::Minion), 2.5f);
}

TEST_F(Actors, AShotHurtsWhoeverTowersOverIt) {
  for (const char* bossQuest : {"110110313", "110210301", "120210301"}) {
    Open({20, 30, 50, 110}, bossQuest);
    for (const PartyMemberPtr& member : Environment::Instance().MyParty()->Members()) {
      CallIn(member);
      dojo->LineUp(dummy, 5);
      // Read anew for each member, because the shots of those before him have already cost the
      // boss some life.
      const std::int32_t life = dummy->Status()->RemainHP();
      dojo->Tap();
      dojo->Await(hero, State::Move);
      EXPECT_LT(dummy->Status()->RemainHP(), life) << member->Status()->Name() << " before " << dummy->Status()->Name();
    }
    // Leaves the battle before the next round opens another one.
    Roads::Go(driver, "scene HomeScene\nwait HomeTopScreen");
  }
}

// A guest may judge a light smash before he has heard of the killing blow.
TEST_F(Actors, ABeatenEnemyLeavesWhateverComesLate) {
  Open({10});
  dummy->StatusController()->Damage(1, 0);
  dummy->ForceTransition(State::Down);
  dojo->Await(dummy, State::Down);
  // The smash arrives when the enemy already lies beaten. It must not bring him back into the
  // fight: the wait ends when the reference is empty, which means that he is gone.
  dummy->GetComponent<ActorControllers::HitReceiver>()->RequestForceTransition(State::Smash, SmashScale::Smash1);
  driver.WaitUntil("his exit", [this] { return !dummy; });
}

TEST_F(Actors, AHitWithoutARowIsReportedOnceAndTheBattleGoesOn) {
  Open({10});
  ActorActions::OnAttack(hero);
  dojo->Await(hero, State::Attack);
  Animations::Behaviours::SpawnCollider blow;
  // An order for which the hero's attack has no row, so there is no hit data to be found.
  blow.Parameter.HitOrder = 9;
  Engine::Log::Recording log;
  // Carried out by hand in the middle of a real attack. Two blows without a row make one entry in
  // the log, and the attack still ends in Move.
  for (int swing = 0; swing < 2; ++swing) blow.Execute(*hero->GetComponentInChildren<Animations::AnimationEventBridge>());
  dojo->Await(hero, State::Move);
  EXPECT_EQ(log.Take().size(), 1);
}

TEST_F(Actors, AHiddenWeaponComesBackWhenTheBlowsAreOver) {
  Open({10});
  const auto bridge = hero->CharacterModels().front()->GetComponent<Animations::AnimationEventBridge>();
  const Ref<SceneObject> hand = bridge->Skeleton()->GetBoneTransform(Bones::RightWeapon)->Host();
  Animations::Behaviours::HideLocator hide;
  hide.Parameter.Locator = "RightWeapon";
  using enum AnimationName;
  // The motions that follow the hiding, and whether the weapon is back after the last of them. The
  // next step of a combination or the start of a skill keeps it hidden; moving on to the loop of
  // the skill, or back to Move, shows it.
  const std::pair<std::vector<AnimationName>, bool> cases[] = {
      {{Move}, true}, {{Combination2}, false}, {{ActiveSkillStart1}, false}, {{ActiveSkillStart1, ActiveSkillLoop1}, true}};
  for (const auto& [motions, isBack] : cases) {
    hide.Execute(*bridge);
    EXPECT_FALSE(hand->ActiveSelf());
    for (const AnimationName motion : motions) hero->Publish<ActorControllers::ChangeAnimation>(motion);
    EXPECT_EQ(hand->ActiveSelf(), isBack) << ToStateName(motions.back());
    // Brings the weapon back, so that the next case starts with it in the hand.
    hero->Publish<ActorControllers::ChangeAnimation>(Move);
  }
}

TEST_F(Actors, RepeatsOfABlowEndWithEitherSideAndNonsenseCallsAreIgnored) {
  Open({10});
  int hits = 0;
  hero->Receive<Events::ActorControllers::ValidHit>().Subscribe([&] { ++hits; }).AddTo(hero);
  HitData flurry = Dojo::Blow(1);
  // Three strikes 0.2 seconds apart are over after about 0.4 seconds, well within the second that
  // passes.
  flurry.MultiHitNum = 3;
  flurry.MultiHitInterval = 0.2f;
  Dojo::Deal(flurry, hero, dummy);
  driver.Pass(1s);
  EXPECT_EQ(hits, 3);

  Dojo::Deal(flurry, hero, dummy);
  // The other direction at the same time. When the dummy is destroyed, one flurry loses its victim
  // and the other its attacker, and both must end.
  Dojo::Deal(flurry, dummy, hero);
  const std::int32_t left = hero->Status()->RemainHP();
  Engine::Destroy(dummy->Host());
  driver.Pass(1s);
  // Three from the first flurry and one from the second, which struck at once; its other two never
  // come. The hero loses no more life either.
  EXPECT_EQ(hits, 4);
  EXPECT_EQ(hero->Status()->RemainHP(), left);

  constexpr std::uint8_t nothing = 200;
  // Sent as a network call to everybody, the sender included, so the receiving methods get raw
  // numbers as they would from another client.
  const auto call = [this](const char* method, auto... values) { hero->View()->Call(method, Engine::RpcTarget::All, values...); };
  call("PlayRPC", nothing);
  call("ChangeMemberRPC", nothing);
  call("RequestForceTransitionRPC", 77, nothing);
  // Here the state is a real one and only the scale is nonsense.
  call("RequestForceTransitionRPC", static_cast<int>(State::Smash), nothing);
  call("SmashRPC", vec3(0, 50, 0), nothing);
  call("SyncGimmickSpringRPC", -5);
  call("SetupEnemyRPC", -5, 0);
  // Frames for a wrongly accepted call to show itself; the hero must neither change his state nor
  // his motion.
  driver.Frames(3);
  EXPECT_EQ(Dojo::StateOf(hero), State::Move);
  EXPECT_EQ(hero->CurrentAnimation(), AnimationName::Move);
}

TEST_F(Actors, TheFallenHandOverAndAContinueBringsThePartyBack) {
  Open({10, 20});
  const PartyPtr party = Environment::Instance().MyParty();
  Dojo::Deal(Dojo::Blow(1000), dummy, hero);
  // The first to fall is replaced by himself: the change comes without anybody asking for it.
  dojo->Await(hero, State::MemberChange);
  dojo->Await(hero, State::Move);
  EXPECT_EQ(party->ActiveMemberIndex(), 1);

  Dojo::Deal(Dojo::Blow(1000), dummy, hero);
  // With nobody left to take over, the second one stays down and the party counts as dead.
  dojo->Await(hero, State::Down);
  EXPECT_TRUE(party->IsAllDead());
  Events::Battle::OnContinued::Get().PublishScene();
  dojo->Await(hero, State::Revive);
  dojo->Await(hero, State::Move);
  // The continue revives the whole party with full life, including the member who is not on the
  // field.
  for (const PartyMemberPtr& member : party->Members()) EXPECT_EQ(member->Status()->HPRate(), 1);
  // A last light blow shows that he can be hurt again and did not stay invincible after the
  // revival.
  Dojo::Deal(Dojo::Blow(1), dummy, hero);
  EXPECT_LT(hero->HPRate(), 1);
}

TEST_F(Actors, AHeroHasOneThroatAndSeveralCries) {
  Open({10});
  // Runs some frames and lists the cries heard since the last reading. Reading empties the record.
  // A name is cut after its last slash, and each appears once however often it was played.
  const auto criesUntil = [&](int frames) {
    driver.Frames(frames);
    std::string cries;
    for (const auto& [name, count] : Roads::Ear::TakeRecord().Counts)
      if (name.starts_with("ch_")) cries += name.substr(name.rfind('/') + 1) + ' ';
    return cries;
  };
  // Lets the cries of the opening pass and throws them away.
  criesUntil(60);
  // Played directly to get hold of the playback, with which the loop can see that the next cry
  // silences it.
  const std::optional<Engine::Playback> first = hero->PlayCue(Actor::VoiceTag, "003");
  ASSERT_TRUE(first);
  for (int blow = 0; blow < 3; ++blow) {
    driver.Frames(10);
    hero->PlayCv("003");
    EXPECT_NE(first->Status(), Engine::PlaybackStatus::Playing);
  }
  // One number, three cues: PlayCv changes between the variants instead of repeating the same one.
  EXPECT_EQ(criesUntil(10), "003 003-2 003-3 ");

  for (int blow = 0; blow < 3; ++blow) Dojo::Deal(Dojo::Blow(0.1f), dummy, hero);
  EXPECT_EQ(criesUntil(3), "005 ") << "what hurts at once draws one cry";
  Dojo::Deal(Dojo::Blow(1000), dummy, hero);
  EXPECT_EQ(criesUntil(3), "008 ") << "he falls, and doesn't complain of the blow too";
}

// --- Two clients of another room, each with its own copies of the hero and the dummy ---

class TwoClients : public Actors {
protected:
  // One networked actor as each of the two clients sees it; both carry the same view id.
  struct Copies {
    Ref<Actor> OnMaster, OnGuest;
  };

  // Messages travel only when the hub delivers, so each step is delivered before the next: the
  // room must exist before the guest can join it. The guest creates the player and thus owns him,
  // while the enemy belongs to the room and with it to the master.
  TwoClients() {
    Open({10});
    hub.Deliver();
    master->CreateRoom("room");
    hub.Deliver();
    guest->JoinRoom("room");
    hub.Deliver();
    const vec3 start = hero->CheckPoint();
    player = CopiesOf(guest->Create("Actor", start + vec3(-2, 0, 0)), hero);
    enemy = CopiesOf(master->CreateRoomObject("Actor", start + vec3(2, 0, 0)), dummy);
  }

  Copies CopiesOf(const Ref<SceneObject>& made, const Ref<Actor>& pattern) {
    // The other client makes its copy on delivery; before that it would find no view with this id.
    hub.Deliver();
    const int id = made->GetComponent<Engine::NetworkView>()->Id();
    return {Dress(master->FindView(id), pattern), Dress(guest->FindView(id), pattern)};
  }

  // Makes a bare networked actor fit to fight, with the layer and spec of the pattern but with a
  // status and skills of his own. Were the status shared, the copies would agree on their life
  // without a single message. The body is an empty object with an animator.
  static Ref<Actor> Dress(const Ref<Engine::NetworkView>& view, const Ref<Actor>& pattern) {
    const Ref<Actor> actor = view->GetComponent<Actor>();
    actor->Host()->SetLayer(pattern->Host()->Layer());
    const CharacterSpecPtr& spec = pattern->Status()->Spec();
    const auto skill = std::make_shared<ActorSkill>(actor, *spec);
    const Ref<SceneObject> body = Engine::NewObject("Body");
    body->AddComponent<Engine::Animator>();
    const auto model = CharacterModel::Create(actor->Transform(), body, nullptr, true);
    actor->GetComponent<ActorBuilder>()->Awaken(std::make_shared<ActorStatus>(actor, *skill, spec), skill, {model});
    return actor;
  }

  void Frames(int count) {
    for (int frame = 0; frame < count; ++frame) {
      // Delivers before each frame, so what is sent during one frame arrives at the start of the
      // next.
      hub.Deliver();
      driver.Frames();
    }
  }

  Engine::RoomHub hub;
  std::shared_ptr<Engine::RoomService> master = hub.AddPeer("1"), guest = hub.AddPeer("2");
  Copies player, enemy;
};

TEST_F(TwoClients, BothSeeABlowButOneJudgesIt) {
  // Tried in both directions, with the guest's player as the attacker and as the victim.
  for (const auto& [attacker, victim] : {std::pair(player, enemy), {enemy, player}}) {
    int judged = 0;
    // Declared after the counter that the subscriptions refer to, so they end before it does.
    Subscriptions watches;
    for (const Ref<Actor>& copy : {victim.OnMaster, victim.OnGuest}) copy->Receive<HitActual>().Subscribe([&] { ++judged; }).AddTo(watches);
    Dojo::Deal(Dojo::Blow(0.3f), attacker.OnMaster, victim.OnMaster);
    // The master has seen the blow on his copies, but it has not been judged.
    EXPECT_EQ(judged, 0);
    Dojo::Deal(Dojo::Blow(0.3f), attacker.OnGuest, victim.OnGuest);
    Frames(2);
    EXPECT_EQ(judged, 1);
    EXPECT_LT(victim.OnMaster->HPRate(), 1);
    // The loss is told to the other client, so both copies show the same life.
    EXPECT_EQ(victim.OnMaster->Status()->RemainHP(), victim.OnGuest->Status()->RemainHP());
  }

  // The guest's blow fells the enemy, the master lays it down, and when he leaves the guest finds it lying.
  HitData felling = Dojo::Blow(1000);
  felling.HasIgnoreSmash = true;
  Dojo::Deal(felling, player.OnGuest, enemy.OnGuest);
  Frames(3);
  EXPECT_EQ(Dojo::StateOf(enemy.OnMaster), State::Down);
  // On the guest's side the enemy only plays the motion; the state is the master's affair until he
  // leaves.
  EXPECT_EQ(enemy.OnGuest->CurrentAnimation(), AnimationName::DownStart);
  master->LeaveRoom();
  Frames(3);
  // The guest takes the enemy over and has to find its state from what it was doing; starting from
  // Move would make a beaten enemy stand up.
  EXPECT_EQ(Dojo::StateOf(enemy.OnGuest), State::Down);
}

TEST_F(TwoClients, TheMastersMindsKnowOfAGuestsSkills) {
  // Looks back one second for a skill used by the player, whom the master knows by the view id of
  // his copy.
  const auto used = [&] {
    return Environment::Instance().Records().FindLastWithinSeconds(1, [&](const BattleRecords::Record& record) {
      return record.Type == BattleRecords::RecordType::ActiveSkill && record.SubjectID == player.OnMaster->ViewId();
    });
  };
  player.OnGuest->Publish<ActorControllers::ChangeAnimation>(AnimationName::ActiveSkillStart2);
  EXPECT_FALSE(used()) << "the guest's own game notes it when he asks for it";
  Frames(8);
  ASSERT_TRUE(used());
  // The motion ActiveSkillStart2 belongs to the second slot, so the record names the id of that
  // slot's skill and the slot itself, 2.
  EXPECT_EQ(used()->NumberParam, player.OnMaster->Skill()->GetSkillId(2));
  EXPECT_EQ(used()->NumberParam2, 2);
}

TEST_F(TwoClients, ACopyWithoutAnAgentFollowsAndTurnsTheShortWay) {
  Engine::Transform &owner = *enemy.OnMaster->Transform(), &copy = *enemy.OnGuest->Transform();
  owner.SetEuler({0, 350, 0});
  owner.SetPosition(owner.Position() + vec3(0, 0, 4));
  Frames(20);  // far from all others, he is told of twice a second
  EXPECT_LT(glm::distance(owner.Position(), copy.Position()), 0.1f);

  owner.SetEuler({0, 10, 0});
  owner.SetPosition(owner.Position() + vec3(0, 0, -2));
  for (int frame = 0; frame < 150; ++frame) {
    Frames(1);
    // Forward z is the cosine of the angle: 0.98 at 10 degrees on either side, and 0.9 at about
    // 25. From 350 to 10 the short way is 20 degrees through 0; the long way would pass 180, where
    // z is -1.
    ASSERT_GT(copy.Forward().z, 0.9f);
  }
  EXPECT_NEAR(copy.Euler().y, 10, 1);
  EXPECT_LT(glm::distance(owner.Position(), copy.Position()), 0.4f);
}

// --- Every hero ---

class EveryHero : public Actors, public testing::WithParamInterface<std::vector<std::uint32_t>> {
protected:
  // Whether the action's hits have reached anybody by the time it is over.
  bool Lands(float distance, const std::function<void()>& act, const std::function<bool(const ActorControllers::Hit&)>& counts) {
    dojo->LineUp(dummy, distance);
    // Emptied so that the charge of earlier actions does not carry over into this one.
    hero->Status()->FeverGauge().Set(0);
    bool hasLanded = false;
    Subscriptions watches;
    // Both are watched, whichever of them is told of the hit. Once something has landed, counts is
    // not called again; callers that gather several hits therefore return true only when their set
    // is complete.
    for (const Ref<Actor>& actor : {hero, dummy})
      actor->Receive<HitActual>().Subscribe([&](const HitActual& actual) { hasLanded = hasLanded || counts(actual.Hit()); }).AddTo(watches);
    act();
    // Gives the action time to leave Move. Without these frames the wait below could be over
    // before anything has begun.
    driver.Frames(2);
    dojo->Await(hero, State::Move);
    // A shot may still be in the air when the hero has finished, so it gets up to 20 frames more.
    for (int frame = 0; frame < 20 && !hasLanded; ++frame) driver.Frames();
    return hasLanded;
  }

  void ChainUpTo(int step) {
    // Taps in every frame until the step is reached. Step 0 needs no tap at all, and the limit of
    // 300 frames keeps a hero who cannot chain from hanging the test.
    for (int frame = 0; hero->CharacterAnimation()->CombinationState() < step && frame < 300; ++frame) {
      ActorActions::OnAttack(hero);
      driver.Frames();
    }
  }

  // From the finger that lifts: he moves in that frame, and has hit within a quarter of a second.
  void TryAnswer(float distance) {
    float liftedAt = 0, landedAt = 0;
    const auto tap = [&] {
      dojo->Tap();
      liftedAt = Engine::Clock::Time();
      EXPECT_EQ(hero->CurrentAnimation(), AnimationName::Combination1);
    };
    // Notes the time and returns true with the first hit, so later hits do not move it. A finger
    // lifted at 3.0 seconds must have its hit by 3.25.
    EXPECT_TRUE(Lands(distance, tap, [&](const auto&) { return (landedAt = Engine::Clock::Time()) > 0; }));
    EXPECT_LE(landedAt - liftedAt, 0.25f);
  }

  void TryAttacks() {
    using Type = HitData::AttackType;
    const Protocol::JobType job = hero->Status()->Job();
    const auto rush = SkillHolder::Instance()->GetAttackMove(job);
    ASSERT_TRUE(rush);
    // The attack move is made either inside the range or outside it, depending on the job. With a
    // range of 3, an inner one is tried at 2.4 and the standing attacks at 4.2; an outer one is
    // tried at 4.2 and the standing attacks at 1.5.
    const float rushing = rush->IsInnerRange ? rush->Range * 0.8f : rush->Range + 1.2f;
    const float standing = rush->IsInnerRange ? rush->Range + 1.2f : 1.5f;
    EXPECT_TRUE(Lands(
        rushing, [&] { ActorActions::OnAttack(hero); }, [](const auto& hit) { return hit.HitData()->HitAttackType == Type::AttackMove; }))
        << "attack move";

    TryAnswer(standing);

    // The audio log reaches further back, so only what was played from here on may count.
    const double chainedAt = Engine::Clock::RealTime();
    const int steps = hero->Status()->MaxCombinationState();
    std::set<int> landed;
    // The result is not used: the set is checked step by step below, which names the step that did
    // not land.
    Lands(
        standing, [&] { ChainUpTo(steps); },
        [&](const auto& hit) {
          if (hit.HitData()->HitAttackType == Type::Combination) landed.insert(hit.History.CombinationState);
          return std::ssize(landed) == steps;
        });
    for (int step = 1; step <= steps; ++step) EXPECT_TRUE(landed.contains(step)) << "step " << step;
    const std::string sheet = "el_" + std::to_string(static_cast<int>(hero->Status()->Element()));
    EXPECT_TRUE(std::ranges::any_of(Engine::Audio::Log(), [&](const Engine::Audio::Entry& played) {
      return played.Time >= chainedAt && played.Sheet.find(sheet) != std::string::npos;
    })) << "his element is heard with the last blow";

    // Begins at 0, a flick without any blow before it, and ends with the last step: four steps
    // make five flicks.
    for (int step = 0; step <= steps; ++step) {
      const auto flick = [&] {
        ChainUpTo(step);
        // The dodge is aimed straight at the enemy, and in that direction it has to become a flick
        // attack.
        ActorActions::OnDodge(hero, Engine::Normalized(dummy->Transform()->Position() - hero->Transform()->Position()), {0, 1});
      };
      EXPECT_TRUE(Lands(standing, flick, [](const auto& hit) { return hit.HitData()->HitAttackType == Type::FlickAttack; }))
          << "flick after step " << step;
    }
  }

  void TrySkills() {
    // Slots count from 1. The slot gives the skill's id, and the id gives the skill.
    for (int slot = 1; slot <= std::ssize(hero->Skill()->ActiveSkills()); ++slot) {
      const ActiveSkillPtr skill = hero->Skill()->GetActiveSkill(hero->Skill()->GetSkillId(slot));
      ASSERT_TRUE(skill);
      std::set<int> landed;
      const double castAt = Engine::Clock::RealTime();
      Lands(
          2, [&] { Dojo::Cast(slot); },
          [&](const auto& hit) {
            // Gathers the order numbers of the hits. The skill has landed in full when there are
            // as many different ones as it has rows of hit data.
            landed.insert(hit.History.HitOrder);
            return landed.size() == skill->HitData.size();
          });
      EXPECT_EQ(landed.size(), skill->HitData.size()) << "skill " << skill->SkillId;
      std::set<std::string> sheets, cues;
      for (const Engine::Audio::Entry& played : Engine::Audio::Log())
        if (played.Time >= castAt && played.Sheet.find("sk_") != std::string::npos) sheets.insert(played.Sheet), cues.insert(played.Cue);
      EXPECT_EQ(sheets.size(), 1) << "skill " << skill->SkillId << " sounds from one sheet";
      // This cue may be there or not, so it is taken out before counting. Then the gathering must
      // be found and removed, and exactly one other cue must be left, the one at the skill's
      // height.
      cues.erase("SE_Flurry");
      EXPECT_TRUE(cues.erase("SE_Gather") && cues.size() == 1) << "skill " << skill->SkillId << " is heard gathering, and at its height";
    }
  }
};

TEST_P(EveryHero, LandsEveryAttackFlickAndSkill) {
  Open(GetParam());
  for (const PartyMemberPtr& member : Environment::Instance().MyParty()->Members()) {
    SCOPED_TRACE(member->Status()->Name());
    // The hero is put in place before the call, and Lands lines him up again for each action,
    // because CallIn returns while the change is still running.
    dojo->LineUp(dummy, 2);
    CallIn(member);
    TryAttacks();
    TrySkills();
  }
}

using Stages = std::vector<std::uint32_t>;
// Four battles with parties of at most four, fifteen heroes in all.
INSTANTIATE_TEST_SUITE_P(InTheirLastStage, EveryHero,
                         testing::Values(Stages{12, 22, 32, 42}, Stages{52, 62, 72, 82}, Stages{92, 102, 112, 122}, Stages{132, 142, 152}));

}  // namespace
}  // namespace Radez::QV::Battle
