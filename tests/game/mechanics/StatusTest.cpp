/*
 * Puts a hero and an enemy through buffs, ailments, blows, fever and network calls, and checks
 * what their status reads afterwards. The tests give modifiers or land hits, let game time pass
 * with Wait or a single frame, and then compare hit points, stats or effects. Where two peers
 * play, Deliver carries the calls across. Party members take turns in one actor, so hero->Status()
 * changes with BringIn, while the fixture's status stays with the member who was there first.
 */
#include <gmock/gmock.h>

#include "engine/net/RoomHub.h"
#include "game/battle/actors/PoolManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/status/StatusModifierEffects.h"
#include "game/battle/status/StatusModifiers.h"
#include "game/foundation/objects/PoolableEffect.h"
#include "game/world/maps/MapMessages.h"
#include "tests/game/mechanics/Sparring.h"

namespace Radez::QV::Battle {
namespace {

struct StatusTest : testing::Test, Sparring {
  // Listens to the hero from the start: forced transitions to Down are counted, and starts and
  // ends of fever are strung together as plus and minus, so that their order can be checked too.
  StatusTest() {
    hero->Receive<Events::ActorControllers::State::ForceTransition>()
        .Where([](const auto& forced) { return forced.EventType() == Actor::TransitionEventType::Down; })
        .Subscribe([this] { ++falls; })
        .AddTo(subscriptions);
    hero->Receive<Events::Battle::FeverNotifier>()
        .Subscribe([this](const auto& fever) { fevers += fever.IsStarted() ? '+' : '-'; })
        .AddTo(subscriptions);
  }

  Ref<Actor> hero = Hero(), enemy = Enemy();
  ActorStatusPtr status = hero->Status();
  int falls = 0;
  std::string fevers;
  Subscriptions subscriptions;
};

// --- Stats ---

TEST_F(StatusTest, PercentagesAreOfTheBaseAndAddUp) {
  CharacterSpec spec = Plain();
  spec.CharacterStatusParameter.HP = 1001;
  spec.CharacterStatusParameter.AttackMultiply = 500;  // the base's own is never read
  spec.EquipStatusParameter = {.Attack = 50, .RotateSpeed = 9, .AttackMultiply = 20};
  const Ref<Actor> armed = Hero(spec);
  // Base 100 and equipment 50 make 150. The percentages are summed first, 20 - 10 = 10, and taken
  // of the base alone, which gives 160. Taken of the 150 they would give 165.
  Give(armed, Percent(Type::Attack, -10));
  EXPECT_FLOAT_EQ(armed->Status()->Attack(), 160);
  EXPECT_EQ(armed->Status()->RotateSpeed(), 0);
  EXPECT_EQ(Enemy(spec)->Status()->Attack(), 100) << "enemies carry nothing";

  // 15 percent more than 1001 is 1151.15 and 15 percent less is 850.85; both lose their fraction.
  // Minus 300 percent would be negative, so the maximum stops at 1.
  for (const auto& [percent, maximum] : {std::pair(15.0f, 1151), {-15.0f, 850}, {-300.0f, 1}}) {
    Give(armed, Percent(Type::HP, percent, 1));
    EXPECT_EQ(armed->Status()->HP(), maximum);
    Wait(1);
  }
  EXPECT_EQ(armed->Status()->RemainHP(), 1) << "what a debuff took does not come back with the maximum";
}

TEST_F(StatusTest, EachModifierChangesItsOwnStatAndGivesItBack) {
  using Read = float (*)(const ActorStatus&);
  // The readers stand in the numeric order of Type, which begins at 1, so a type's reader is at
  // its number minus one. A row in the wrong place would check the wrong stat.
  const Read byType[] = {
      [](const ActorStatus& s) { return static_cast<float>(s.HP()); },
      [](const ActorStatus& s) { return static_cast<float>(s.BlastDurability()); },
      [](const ActorStatus& s) { return s.Attack(); },
      [](const ActorStatus& s) { return s.Blast(); },
      [](const ActorStatus& s) { return s.Smash(); },
      [](const ActorStatus& s) { return s.CriticalRate(); },
      [](const ActorStatus& s) { return s.CriticalDamage(); },
      [](const ActorStatus& s) { return s.Defence(); },
      [](const ActorStatus& s) { return s.RunSpeed(); },
      [](const ActorStatus& s) { return s.AttackSpeed(); },
      [](const ActorStatus& s) { return s.BlastResist(); },
      [](const ActorStatus& s) { return s.SmashResist(); },
      [](const ActorStatus& s) { return s.DamageFactor(); },
      [](const ActorStatus& s) { return s.BlastFactor(); },
      [](const ActorStatus& s) { return s.SmashFactor(); },
      [](const ActorStatus& s) { return s.CooltimeReduction(); },
      [](const ActorStatus& s) { return s.CooltimeOnAttack(); },
  };
  CharacterSpec spec;
  // With each stat at 100 one expectation fits them all: 100 + 7 flat + 50 percent of 100 = 157
  // for the changed type, 100 for the others.
  for (std::uint8_t type = 1; type <= std::size(byType); ++type) spec.CharacterStatusParameter.SetPassiveEffect(Type{type}, 100, false);
  const Ref<Actor> actor = Hero(spec);
  for (std::uint8_t type = 1; type <= std::size(byType); ++type) {
    Give(actor, Flat(Type{type}, 7, 0));
    Give(actor, Percent(Type{type}, 50, 0));
    for (std::uint8_t other = 1; other <= std::size(byType); ++other)
      EXPECT_FLOAT_EQ(byType[other - 1](*actor->Status()), other == type ? 157 : 100) << +type << " on " << +other;
    // Modifiers of zero seconds are gone after a frame. Without it, the stats of earlier rounds
    // would still read 157.
    Engine::FrameLoop::Step();
  }
}

TEST_F(StatusTest, TheStrongestOfAKindCountsAndTheNextTakesOver) {
  // Buffs and debuffs are ranked apart, and the strongest of each side are summed. First 30 - 20
  // gives 110, after one second 10 - 20 gives 90, after two 10 - 5 gives 105, and after three
  // nothing is left.
  Give(hero, Flat(Type::Attack, 10, 3));
  Give(hero, Flat(Type::Attack, 30, 1));
  Give(hero, Flat(Type::Attack, -20, 2));
  Give(hero, Flat(Type::Attack, -5, 3));
  Give(hero, Flat(Type::MoveSpeed, 1, 1));
  EXPECT_EQ(ActorExtentions::GetBuffText(hero), "Attack,MoveSpeed");
  EXPECT_EQ(std::pair(status->RunSpeed(), status->WalkSpeed()), std::pair(6.0f, 2.0f));
  for (const float attack : {110.0f, 90.0f, 105.0f}) {
    EXPECT_EQ(status->Attack(), attack);
    Wait(1);
  }
  EXPECT_EQ(status->Attack(), 100);
  EXPECT_FALSE(ActorExtentions::HasBuff(hero) || ActorExtentions::HasDebuff(hero));
}

TEST_F(StatusTest, HitPointsMoveWithTheirBuff) {
  const auto gauge = [this] { return std::pair(status->RemainHP(), status->HP()); };
  status->SetRemainHP(400);
  // A rising maximum lifts the remaining hit points by the same amount, here 300. When this
  // percentage ends, they stay.
  Give(hero, Percent(Type::HP, 30, 0));
  Engine::FrameLoop::Step();
  EXPECT_EQ(gauge(), std::pair(700, 1000)) << "healed";

  // Flat buffs take back what they lent. The 500 makes 1200 of 1500; when it ends the 100 takes
  // over, and both numbers sink by 400.
  Give(hero, Flat(Type::HP, 500, 1));
  Give(hero, Flat(Type::HP, 100, 2));
  EXPECT_EQ(gauge(), std::pair(1200, 1500));
  Wait(1);
  EXPECT_EQ(gauge(), std::pair(800, 1100));

  Give(hero, Flat(Type::HP, 500, 0));
  // With 50 left, giving back the buff's share would go below zero, so the result stops at 1. The
  // 100 from above runs out in the same second.
  status->SetRemainHP(50);
  Wait(1);
  EXPECT_EQ(gauge(), std::pair(1, 1000)) << "nobody falls because a buff ends";

  enemy->StatusController()->Damage(1000, 0);
  Give(enemy, Percent(Type::HP, 30, 0));
  EXPECT_FALSE(enemy->Status()->IsAlive()) << "and nobody rises";
}

TEST_F(StatusTest, ALimitSkillFollowsTheHitPoints) {
  using namespace StatusModifiers;
  const LimitSkill lastStand{{.Type = Type::Attack, .EffectValue1 = 40}, LimitSkillCondition::HPLower, 0.5f};
  status->StatusModifier().SetLimits({&lastStand, 1});
  status->StatusModifier().Limits().at(0)->Start();
  // The threshold is half of 1000 and is itself included: 501 has no bonus, 500 has it. The last
  // row shows that it is withdrawn again. No frame passes, so setting the hit points must be
  // enough.
  for (const auto& [hp, attack] : {std::pair(501, 100), {500, 140}, {100, 140}, {1000, 100}}) {
    status->SetRemainHP(hp);
    EXPECT_EQ(status->Attack(), attack) << hp;
  }
}

// --- Ailments ---

TEST_F(StatusTest, PoisonTicksOnTheFieldOnlyAndMayFell) {
  const PartyMemberPtr poisoned = OnField(hero);
  Give(hero, Ailment(Type::Poison));
  Wait(2);
  EXPECT_EQ(status->RemainHP(), 900);

  // Poison takes 50 a second, but only on the field. Twenty seconds away neither hurt the member
  // nor use up his poison, which goes on when he returns.
  BringIn(hero, Member(hero));
  Wait(20);
  EXPECT_EQ(std::pair(status->RemainHP(), hero->Status()->RemainHP()), std::pair(900, 1000));

  BringIn(hero, poisoned);
  status->SetInvincible(true);
  Wait(1);
  status->SetInvincible(false);
  Wait(1);
  EXPECT_EQ(status->RemainHP(), 850);

  Give(hero, Flat(Type::Attack, 10));
  // 60 hit points last for two ticks of 50, and the second stops at zero. The fall is told once
  // and takes buff and poison with it.
  status->SetRemainHP(60);
  Wait(5);
  EXPECT_EQ(std::pair(status->RemainHP(), falls), std::pair(0, 1));
  EXPECT_FALSE(ActorExtentions::HasAilment(hero) || ActorExtentions::HasBuff(hero));
}

TEST_F(StatusTest, OneAilmentHurtsAndOneHolds) {
  Give(hero, Flat(Type::AilmentReduction, 2.7f));
  Give(hero, {.Type = Type::Paralysis, .Probability = 0.9f});
  // The later Poison takes the place of the Blaze, while the Freeze holds its own against the
  // Paralysis after it. The second Poison adds no second entry.
  for (const Type type : {Type::Blaze, Type::Poison, Type::Poison, Type::Freeze, Type::Paralysis}) Give(hero, Ailment(type));
  EXPECT_EQ(ActorExtentions::GetAilmentText(hero), "Poison,Freeze");
  EXPECT_FALSE(ActorExtentions::CanMove(hero) || ActorExtentions::CanAttack(hero) || status->StatusModifier().CanMemberChange());
  Wait(3);
  EXPECT_TRUE(ActorExtentions::CanMove(hero));
  Wait(7);
  EXPECT_FALSE(ActorExtentions::HasAilment(hero));
}

TEST_F(StatusTest, DodgesPutOutABlazeAndBlowsBreakAFreeze) {
  const auto dodge = [this] { hero->RequestTransition(Actor::TransitionEventType::Dodge); };
  const auto flick = [this] { hero->Publish<ActorControllers::ChangeAnimation>(AnimationName::FlickAttack2); };
  for (const std::function<void()>& way : std::initializer_list<std::function<void()>>{dodge, flick}) {
    Give(hero, Ailment(Type::Blaze));
    for (int times = 0; times < 3; ++times) {
      // The blaze must still burn at the start of all three rounds and be out after the last, so
      // three dodges or flicks are needed. If the attack or Combination1 counted as well, it would
      // be out too early.
      EXPECT_TRUE(ActorExtentions::HasAilment(hero, Type::Blaze));
      hero->RequestTransition(Actor::TransitionEventType::Attack);
      hero->Publish<ActorControllers::ChangeAnimation>(AnimationName::Combination1);
      way();
    }
    EXPECT_FALSE(ActorExtentions::HasAilment(hero));
  }

  tuning->StatusModifiers->FreezeReleaseRequires = 2;
  const auto survives = [this](std::initializer_list<HitData> hits) {
    // A new enemy for each list, so that no blow is carried over from the one before.
    const Ref<Actor> frozen = Enemy();
    Give(frozen, Ailment(Type::Freeze));
    for (const HitData& data : hits) {
      ActorControllers::HitResult result = Judge(enemy, frozen, data);
      frozen->Publish<ActorControllers::HitActual>(&result.Hit, &result);
    }
    return ActorExtentions::HasAilment(frozen, Type::Freeze);
  };
  EXPECT_TRUE(survives({Blow(1), {.HitType = HitType::Heal}}));
  EXPECT_FALSE(survives({Blow(1), Blow(1)}));
  EXPECT_FALSE(survives({Blow(1, 10, 1)}));
}

TEST_F(StatusTest, AnEnemyNeedsMoreOfAnAilmentEachTime) {
  CharacterSpec spec = Plain();
  // Each hit adds 50. The first round needs 100, which is 2 hits, the second 200, which is 4. The
  // third would need 300 but is held at 250, which is 5, and there it stays.
  spec.AilmentResists = {{Type::Paralysis, 100, 100, 250}};
  const Ref<Actor> tough = Enemy(spec);
  const auto hitsUntil = [&](Type type) {
    int hits = 0;
    // The bound of 99 lets the test fail on a number instead of hanging when the ailment never
    // takes hold.
    for (; !ActorExtentions::HasAilment(tough, type) && hits < 99; ++hits) Give(tough, Ailment(type, 50));
    tough->StatusController()->StopStatusAilment(type);
    return hits;
  };
  for (const int needed : {2, 4, 5, 5}) EXPECT_EQ(hitsUntil(Type::Paralysis), needed);
  EXPECT_EQ(hitsUntil(Type::Freeze), 1) << "no row, no resistance";
}

// --- Reactions ---

TEST_F(StatusTest, AHeroReelsWhenDamageHeapsUp) {
  // Blow(0.4f) costs 40 hit points. The hero bears 40, but another 20 right after it make 60 and
  // knock him back.
  EXPECT_EQ(Land(enemy, hero, Blow(0.4f)).SmashScale, SmashScale::None);
  EXPECT_EQ(Land(enemy, hero, Blow(0.2f)).SmashScale, SmashScale::Knockback);
  Land(enemy, hero, Blow(0.4f));
  Wait(0.625);
  EXPECT_EQ(Land(enemy, hero, Blow(0.2f)).SmashScale, SmashScale::None) << "the last 40 are forgotten";
  Wait(1);

  // Super armor prevents the fall but not the damage. Without it the same blow throws the hero
  // down, which shows in the forced transition and not in the smash scale.
  status->SetSuperArmor(true);
  EXPECT_EQ(Land(enemy, hero, Blow(1.6f)).SmashScale, SmashScale::None);
  EXPECT_EQ(falls, 0);
  status->SetSuperArmor(false);
  EXPECT_EQ(Land(enemy, hero, Blow(1.6f)).SmashScale, SmashScale::None);
  EXPECT_EQ(falls, 1);
  // The six blows cost 40 + 20 + 40 + 20 + 160 + 160 = 440.
  EXPECT_EQ(status->RemainHP(), 560);
}

TEST_F(StatusTest, AnEnemyLeftAloneGetsItsGuardBack) {
  const ActorStatus& guard = *enemy->Status();
  EXPECT_EQ(Land(hero, enemy, Blow(0.25f, 5)).SmashScale, SmashScale::None) << "too light to stagger";
  Wait(9);
  // This blow starts the waiting anew: 9.5 seconds later the guard is still at zero, although the
  // first blow is 18.5 seconds old by then.
  Land(hero, enemy, Blow(1, 5));
  Wait(9.5);
  EXPECT_EQ(guard.RemainBlastDurability(), 0);
  Wait(1.5);
  EXPECT_NEAR(guard.RemainBlastDurability(), 160, 10) << "a hundredth in each frame";
  Wait(6);
  EXPECT_EQ(guard.BlastDurabilityRate(), 1);
}

// --- Fever ---

TEST_F(StatusTest, FeverFillsRunsOutAndSinksBetweenCombos) {
  Adjusters::FeverSettings& fever = *tuning->FeverSettings;
  fever.MovementSpeedRate = 20;
  fever.DeclineAmountPerSecond = 4;
  fever.FeverTimer = 2;
  hero->StatusController()->ChargeFever(84);
  // The hit holds the gauge for the two seconds of FeverTimer. Only the third second lets it sink
  // by 4, from 84 to 80.
  Environment::Hit();
  Wait(3);
  EXPECT_NEAR(status->FeverGauge().Value(), 80, 0.3);
  EXPECT_FALSE(status->OnFever());

  hero->StatusController()->ChargeFever(30);
  EXPECT_TRUE(status->OnFever());
  EXPECT_FLOAT_EQ(status->RunSpeed(), 6);
  // The full gauge runs down in ten seconds, so five leave 50. The charge during the fever adds
  // nothing, and at a time scale of 0 six more seconds take nothing away.
  Wait(5);
  hero->StatusController()->ChargeFever(30);
  status->FeverTimeScale()->SetRawValue(0);
  Wait(6);
  EXPECT_FLOAT_EQ(status->FeverGauge().Value(), 50);
  status->FeverTimeScale()->SetRawValue(1);
  Wait(5);
  EXPECT_FALSE(status->OnFever());
  EXPECT_EQ(status->RunSpeed(), 5);
  EXPECT_EQ(fevers, "+-");
}

TEST_F(StatusTest, NoFeverLastsForEver) {
  hero->StatusController()->ChargeFever(100);
  // Both members have a fever now. The one who left keeps his while the other falls, and it runs
  // out in its own time although he is off the field.
  BringIn(hero, Member(hero));
  hero->StatusController()->ChargeFever(100);
  hero->StatusController()->Damage(1000, 0);
  EXPECT_EQ(std::pair(status->OnFever(), hero->Status()->OnFever()), std::pair(true, false)) << "it ends for the one who fell";
  Wait(10);
  EXPECT_EQ(fevers, "++--");

  tuning->FeverSettings->Duration = 0;
  BringIn(hero, Member(hero));
  hero->StatusController()->ChargeFever(100);
  Engine::FrameLoop::Step();
  EXPECT_FALSE(hero->Status()->OnFever());
}

// --- With others ---

TEST_F(StatusTest, AnotherPlayersCallCountsOnlyWhereItIsHisToMake) {
  Engine::RoomHub hub;
  const auto master = hub.AddPeer("1"), guest = hub.AddPeer("2");
  master->CreateRoom("room");
  hub.Deliver();
  guest->JoinRoom("room");
  hub.Deliver();
  const Ref<Actor> mastersHero = Enlist(NewActor(*master), Layers::Ally);
  const Ref<Actor> foe = Enlist(master->CreateRoomObject("Actor", vec3(0))->GetComponent<Actor>(), Layers::Enemy);
  const auto say = [&](const Ref<Actor>& about, const std::string& method, std::vector<Engine::CallValue> arguments) {
    guest->Call(about->ViewId(), method, Engine::RpcTarget::Others, std::move(arguments));
    hub.Deliver();
  };
  const auto attackUp = static_cast<std::uint8_t>(Type::Attack);

  // The hero is the master's own, so a guest can neither hurt him nor start his fever.
  say(mastersHero, "DamageRPC", {1000, 0});
  say(mastersHero, "StartFeverRPC", {});
  EXPECT_EQ(mastersHero->Status()->RemainHP(), 1000);
  EXPECT_FALSE(mastersHero->Status()->OnFever());

  // For the room object the guest's super armor is refused, but his modifier is not refused as
  // such: the same call is ignored with 1e30 and counts with 5.
  say(foe, "SetRageSuperArmorRPC", {true});
  say(foe, "StartParameterModifierRPC", {attackUp, 1e30f, 0.0f, 0.0f, false, 9.0f});
  EXPECT_FALSE(foe->Status()->SuperArmor());
  EXPECT_EQ(foe->Status()->Attack(), 100);
  say(foe, "StartParameterModifierRPC", {attackUp, 5.0f, 0.0f, 0.0f, false, 9.0f});
  EXPECT_EQ(foe->Status()->Attack(), 105);
  for (const Ref<Engine::NetworkView>& view : Engine::FindObjects<Engine::NetworkView>()) Engine::Destroy(Ref<SceneObject>(view->Host()));
  Engine::FrameLoop::Step();
}

TEST_F(StatusTest, TwoClientsComeToTheSameHitPoints) {
  Engine::RoomHub hub;
  const auto master = hub.AddPeer("1"), guest = hub.AddPeer("2");
  master->CreateRoom("room");
  hub.Deliver();
  guest->JoinRoom("room");
  hub.Deliver();
  const Ref<Actor> own = Enlist(master->CreateRoomObject("Actor", vec3(0))->GetComponent<Actor>(), Layers::Enemy);
  hub.Deliver();
  const Ref<Actor> copy = Enlist(guest->FindView(own->ViewId())->GetComponent<Actor>(), Layers::Enemy);
  const auto both = [&](auto read) {
    hub.Deliver();
    return std::pair(std::invoke(read, *own->Status()), std::invoke(read, *copy->Status()));
  };

  Land(hero, copy, Blow(1, 1));
  EXPECT_EQ(both(&ActorStatus::RemainHP), std::pair(900, 900));
  EXPECT_EQ(both(&ActorStatus::RemainBlastDurability), std::pair(950, 900)) << "the others feel half a blast";

  // The second number is what should remain. The copy is already at 900, and the lower value
  // stands: it neither rises to 990 nor loses another 10.
  copy->StatusController()->Damage(10, 990);
  EXPECT_EQ(both(&ActorStatus::RemainHP), std::pair(900, 900)) << "a late call does not heal";

  // The copy's poison lags, so that it ticks after the owner's tick has come.
  Give(own, Ailment(Type::Poison));
  // The owner is poisoned half a second before the copy hears of it. Four seconds cost 4 * 50 =
  // 200 on both sides; a tick counted twice would leave the copy lower.
  Wait(0.5);
  for (int i = 0; i < 7; ++i) {
    hub.Deliver();
    Wait(0.5);
  }
  EXPECT_TRUE(ActorExtentions::HasAilment(copy, Type::Poison));
  EXPECT_EQ(both(&ActorStatus::RemainHP), std::pair(700, 700));
  for (const Ref<Actor>& actor : {own, copy}) Engine::Destroy(Ref<SceneObject>(actor->Host()));
  Engine::FrameLoop::Step();
}

TEST_F(StatusTest, CallsThatNameNothingOrComeTooEarlyAreIgnored) {
  // The second actor comes straight from NewActor, without the Enlist that other tests add.
  for (const Ref<Actor>& actor : {hero, NewActor()}) {
    ActorStatusController& controller = *actor->StatusController();
    for (const std::uint8_t type : {0, 18, 74, 199, 204, 255}) {
      controller.StartParameterModifierRPC(type, 5, 0, 0, false, 9);
      controller.StartStatusAilmentRPC(type);
      controller.ReleaseStatusAilmentRPC(type);
    }
    controller.StartParameterModifierRPC(200, 5, 0, 0, false, 9);
    controller.StartStatusAilmentRPC(3);
    controller.StartParameterModifierRPC(3, NAN, 0, 0, false, 9);
    // The smallest int32 has no positive counterpart, so turning its sign would overflow.
    controller.BlastDamageRPC(std::numeric_limits<std::int32_t>::min());
    controller.DamageRPC(1, 1000);
    controller.SetSkeletonEffectRPC(-1, true);
    EXPECT_FALSE(ActorExtentions::HasBuff(actor) || ActorExtentions::HasDebuff(actor) || ActorExtentions::HasAilment(actor));
  }
  EXPECT_EQ(status->RemainBlastDurability(), 1000);
}

// --- What is shown ---

TEST_F(StatusTest, EffectsTakeTurnsAndLeaveWithTheirMember) {
  using namespace EffectControllers::StatusModifier;
  tuning->StatusModifierEffect = Shipped<Adjusters::StatusModifierEffectAdjuster>();
  const auto spawner = Engine::NewObject("spawner")->AddComponent<StatusModifierEffectSpawner>();
  for (const Type type : {Type::Attack, Type::Defence}) {
    Ref<ParameterModifierEffectPackage> package;
    Make(package);
    package->Start = Engine::NewObject("Start" + std::string(NameOf(type)));
    package->Loop = Engine::NewObject(std::string(NameOf(type)));
    spawner->AddPackage(type, true, package);
  }
  spawner->AddStatusAilment(Type::Poison, Engine::NewObject("Poison"));
  StatusModifierEffectController::Attach(hero);
  // Names the effects below the hero by the original of their pool. The set sorts them and drops
  // doubles, so ElementsAre expects alphabetical order.
  const auto shown = [this] {
    std::set<std::string> names;
    for (const auto& effect : hero->GetComponentsInChildren<ObjectPooling::PoolableEffect>(true))
      names.insert(effect->Pool()->Original()->Name());
    return names;
  };
  using testing::ElementsAre;

  // Both attack buffs share one turn. The first ends after a second, but the one of six seconds
  // keeps the effect in the round, so Attack returns after Defence.
  Give(hero, Flat(Type::Attack, 5, 1));
  Give(hero, Flat(Type::Attack, 5, 6));
  Give(hero, Flat(Type::Defence, 5));
  Give(hero, Flat(Type::Smash, -5));  // has no look
  EXPECT_THAT(shown(), ElementsAre("Attack", "StartAttack"));
  Wait(3.5);
  EXPECT_THAT(shown(), ElementsAre("Defence"));
  Wait(1);
  EXPECT_THAT(shown(), ElementsAre("Attack"));

  Give(hero, Ailment(Type::Poison));
  const PartyMemberPtr buffed = OnField(hero);
  BringIn(hero, Member(hero));
  EXPECT_THAT(shown(), ElementsAre());
  // A member who comes back shows his loops at once, without a start effect.
  BringIn(hero, buffed);
  EXPECT_THAT(shown(), ElementsAre("Attack", "Poison"));

  status->StatusModifier().StopAllStatusModifiers();
  EXPECT_THAT(shown(), testing::Contains("Defence")) << "it fades";
  BringIn(hero, Member(hero));
  EXPECT_THAT(shown(), ElementsAre());

  Give(hero, Flat(Type::Defence, 5));
  Give(hero, Ailment(Type::Poison));
  Events::Maps::MapFinish::Get(Maps::MapResult::Win, false, {}, "").PublishScene();
  // After the map is finished the loops are gone and a new buff gets no effect. Only the start
  // effect that was already there remains.
  Give(hero, Flat(Type::Attack, 5));
  EXPECT_THAT(shown(), ElementsAre("StartDefence")) << "nothing hangs beside the winner's head";
}

}  // namespace
}  // namespace Radez::QV::Battle
