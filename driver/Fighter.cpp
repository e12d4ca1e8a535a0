/*
 * Plays a battle by itself through the driver's finger, and gives the roads their "fight" step.
 * Play waits for the battle, then repeats Act until the battle is decided, the time is up or the
 * wanted moment has come. Act keeps an errand chosen by Errands, and either strikes at it or walks
 * towards it. The moments kept in real seconds tell when he is stuck, idle or too long among
 * enemies. isPushing remembers whether the finger is down, so LetGo has to come before any tap.
 */
#include "driver/Fighter.h"

#include <iostream>

#include "driver/Road.h"
#include "engine/data/Text.h"
#include "engine/net/RoomPlaces.h"
#include "engine/ui/Screen.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/animation/AnimationName.h"
#include "game/battle/hud/BattlePlayingUIHolder.h"
#include "game/battle/hud/party/ActiveSkillButtons.h"
#include "game/battle/hud/party/MemberChangeButtons.h"
#include "game/battle/runtime/BattleDrops.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/status/ActorStatus.h"
#include "game/world/input/Cameraman.h"
#include "game/world/input/InputSystem.h"
#include "game/world/maps/MapStatus.h"
#include "protocol/tables/Heroes.h"

namespace Radez::QV::Roads {
namespace {

double FightClock() { return Engine::Clock::RealTime(); }
Seconds Since(double moment) { return Seconds(FightClock() - moment); }

// What a road may fight for.
bool HasComeAbout(std::string_view moment) {
  // Needs a hero: Play asks for the moment only after Standing has found the battle open, which
  // includes having one. An unknown word is a Mishap at the first asking, when the battle has
  // already begun.
  const Battle::Environment& battle = Battle::Environment::Instance();
  const Ref<Actor>& hero = battle.Player().Value();
  const auto isBoss = [](const Ref<Actor>& enemy) { return enemy->Status()->EnemyRank() == Battle::EnemyRank::Boss; };
  const auto isBossBelow = [&](float life) {
    return std::ranges::any_of(battle.Enemies(), [=](const Ref<Actor>& enemy) { return isBoss(enemy) && enemy->HPRate() < life; });
  };
  if (moment == "skill") return IsActiveSkill(hero->CurrentAnimation());
  if (moment == "fever") return hero->Status()->OnFever();
  if (moment == "struck") return hero->HPRate() < 1;
  if (moment == "crowd") return battle.Enemies().Count() >= 4;
  if (moment == "boss") return std::ranges::any_of(battle.Enemies(), isBoss);
  if (moment == "wound") return isBossBelow(0.9f);
  if (moment == "last-blow") return isBossBelow(0.35f);
  if (moment == "treasure") return !battle.Drops().Result().TreasureSourceIDs.empty();
  throw Mishap("there is no such moment of a battle");
}

// Without words he must win, with "in-vain" he must lose, and with "anyhow" either will do as long
// as the battle ends. A number is a span in seconds after which any outcome is accepted, so "fight
// 30" may leave the battle open.
const Step fight("fight", [](Driver& driver, const Words& words) {
  constexpr Seconds longestBattle = 6min;
  if (words.Says(0, "until")) {
    const auto isThere = [&words] { return HasComeAbout(words[1]); };
    Fighter seeker(driver);
    seeker.Play(longestBattle, isThere);
    // Play also returns when time runs out or the battle ends, so the moment is asked for once
    // more.
    if (!isThere()) throw Mishap(seeker.Report());
    return;
  }
  const bool mustWin = words.Count() == 0, mustLose = words.Says(0, "in-vain");
  const bool playsToTheEnd = mustWin || mustLose || words.Says(0, "anyhow");
  Fighter fighter(driver);
  const Fighter::Outcome outcome = fighter.Play(playsToTheEnd ? longestBattle : Seconds(words.Number(0)));
  using enum Fighter::Outcome;
  if ((playsToTheEnd && outcome == Open) || (mustWin && outcome == Lost) || (mustLose && outcome == Won)) throw Mishap(fighter.Report());
  std::cout << fighter.Report() << '\n';
});

}  // namespace

Ref<Actor> Fighter::Hero() { return Battle::Environment::HasInstance() ? Battle::Environment::Instance().Player().Value() : nullptr; }
vec3 Fighter::Position() { return Hero()->Transform()->Position(); }

// The order matters: a finished map has its result, whatever popup or fallen party there is
// besides. Short of that, a popup in front while the map is not playing is taken for the question
// whether to continue, and so for a defeat.
Fighter::Outcome Fighter::Standing() {
  const Ref<Battle::BattleManager> battle = Battle::BattleManager::Instance();
  if (battle->IsMapFinished().Value()) return battle->IsWin() ? Outcome::Won : Outcome::Lost;
  if (Battle::BattleManager::IsTutorial() && !Maps::MapStatus::IsStarted()) return Outcome::Won;
  const bool isAskedToContinue = !Sight::FrontPopup().empty() && !Maps::MapStatus::IsPlaying();
  return !Hero() || Battle::Environment::Instance().MyParty()->IsAllDead() || isAskedToContinue ? Outcome::Lost : Outcome::Open;
}

Fighter::Outcome Fighter::Play(Seconds longest, const std::function<bool()>& isEnough) {
  // A map that is already finished counts as begun, or the wait would run out on a battle that was
  // over at once.
  const auto hasBegun = [] {
    const Ref<Battle::BattleManager> battle = Battle::BattleManager::Instance();
    return Hero() && battle && (Maps::MapStatus::IsStarted() || battle->IsMapFinished().Value());
  };
  driver.WaitUntil("the start of the battle", hasBegun, 1min);
  startHeight = Position().y;
  // All these clocks start together. Left at 0 they would make him seem stuck and idle, and long
  // beset by enemies, from the first turn.
  const double start = gotOnAt = calmAt = busyAt = FightClock();
  // Standing comes first because it rules out a missing hero, whom the wanted moment, the check
  // for falls and Act all use.
  while (Standing() == Outcome::Open && Since(start) < longest && !(isEnough && isEnough())) {
    CheckNobodyFell();
    Act();
  }
  LetGo();
  return Standing();
}

// Won battles end after the lives of the party. Otherwise the hero's place, his errand and the
// living enemies follow, so that a Mishap shows where he got stuck.
std::string Fighter::Report() const {
  const Outcome outcome = Standing();
  std::string report = outcome == Outcome::Won ? "won" : outcome == Outcome::Lost ? "lost" : "still fighting";
  report += Engine::Format(" after {0} s; life in percent:", std::lround(Battle::BattleManager::BattleTime()));
  if (const Battle::PartyPtr& party = Battle::Environment::Instance().MyParty())
    for (const Battle::PartyMemberPtr& member : party->Members())
      report += Engine::Format(" {0}", std::lround(member->Status()->HPRate() * 100));
  if (outcome == Outcome::Won || !Hero()) return report;
  report += "; he stands at " + Engine::ToText(Position());
  report += errand && errand->Object ? " and makes for " + errand->Object->Name() + " at " + Engine::ToText(errand->Position())
                                     : " and sees nothing to do";
  for (const Ref<Actor>& enemy : Battle::Environment::Instance().Enemies())
    if (enemy && enemy->IsAlive())
      report +=
          Engine::Format("; an enemy at {0} has {1}", Engine::ToText(enemy->Transform()->Position()), std::lround(enemy->HPRate() * 100));
  return report;
}

void Fighter::CheckNobodyFell() const {
  // Measured from where the hero stood at the start: from a height of 5, anybody alive below -35
  // has fallen.
  constexpr float abyss = 40;  // below every pit
  std::vector<Ref<Actor>> actors = Battle::Environment::Instance().Enemies().Items();
  actors.push_back(Hero());
  for (const Ref<Actor>& actor : actors)
    if (actor && actor->IsAlive() && actor->Transform()->Position().y < startHeight - abyss)
      throw Mishap("somebody fell off the map at " + Engine::ToText(actor->Transform()->Position()) + "; " + Report());
}

// --- Playing; each turn takes at least a frame ---

void Fighter::Act() {
  // A lost connection is only waited for, while a pause is tapped away.
  const bool isCutOff = Engine::RoomPlaces::IsReconnecting();
  if (isCutOff || Maps::MapStatus::IsPaused()) {  // somebody talks
    // Time spent here must not count as being stuck or idle, since the clock runs on.
    gotOnAt = busyAt = FightClock();
    LetGo();
    return isCutOff ? driver.Frames(3) : Tap(RestingPoint());
  }
  errands.NoteWhereHeIs(Position());
  // Choosing plans a way to every open errand, so it is done only a few times a second, or at once
  // when the errand is finished.
  if (!errand || !errand->IsOpen() || Since(chosenAt) > 400ms) Reconsider();
  if (!errand) {
    LetGo();
    // Frames must pass even with nothing to do, or the loop in Play would turn without the game
    // moving on.
    return driver.Frames(3);
  }
  if (IsInReach())
    Strike();
  else
    Approach();
}

// calmAt is when an enemy was last not his first choice. For 40 s after it enemies rank as usual;
// then they rank last until 50 s, when calmAt starts anew and he minds them again. Under endless
// attack that makes about 40 s of fighting and 10 s for the rest.
void Fighter::Reconsider() {
  // Where enemies never stop coming, the map wants something else of him.
  const bool mindsEnemies = Since(calmAt) < 40s;
  const std::optional<Errand> next = errands.Choose(Position(), mindsEnemies);
  // Choosing something else while enemies are ignored is no sign of calm; counting it would cut
  // those 10 s short.
  const bool isCalm = mindsEnemies && (!next || next->Is != Errand::Kind::Enemy);
  if (isCalm || Since(calmAt) > 50s) calmAt = FightClock();
  // How long he has been striking belongs to one errand, and the limits in Strike count from it.
  if (!next || !errand || next->Object != errand->Object) strikingSince.reset();
  errand = next;
  chosenAt = FightClock();
  if (errand) busyAt = FightClock();
  // Only 8 s without any errand lead on to taking up what was put off.
  if (Since(busyAt) < 8s) return;
  errands.TakeUpAll();  // perhaps a switch or a place wants him once more
  busyAt = FightClock();
}

bool Fighter::IsInReach() const {
  using enum Protocol::JobType;
  if (errand->Is == Errand::Kind::Place || std::abs(errand->Position().y - Position().y) > 3) return false;
  const Protocol::JobType job = Hero()->Status()->Job();
  const bool shoots = errand->Is == Errand::Kind::Enemy && (job == Mage || job == Gunner || job == Archer || job == HeavyGunner);
  // He begins to strike within 1.2 but goes on up to 2, so at a gap of 1.6 a small shove does not
  // set him walking again. Those who shoot stand off from enemies only; things and switches they
  // strike from close by.
  return errand->GapFrom(Position()) < (shoots ? 4.5f : strikingSince ? 2 : 1.2f);
}

void Fighter::Approach() {
  // Without a way, as when things have moved since the choice, he heads straight for the errand.
  const std::optional<Errands::Way> way = Errands::FindWay(Position(), *errand);
  vec3 direction = (way ? way->NextCorner : errand->Position()) - Position();
  // Getting on means more than 1 away from the last noted place; trembling on the spot does not
  // reset the clock.
  if (glm::distance(Position(), lastPlace) > 1) {
    lastPlace = Position();
    gotOnAt = FightClock();
  }
  // What is in the way and not on the mesh, a rock or a body, is gone round; what cannot be, is left for later. The finger is lifted then:
  // it may have come down on a popup that was just closing, and all that it does belongs to that.
  if (Since(gotOnAt) > 1.5s) direction = Engine::TurnAbout(Engine::Axis::Up, Since(gotOnAt) > 2.5s ? -70 : 70) * direction;
  // Stuck, he pushes straight on for 1.5 s, turned one way until 2.5 s and the other way until 4
  // s. The clock then starts again, so that the next errand gets its full time too.
  if (Since(gotOnAt) > 4s) {
    LetGo();
    errands.PutOff(*errand, 8s);
    gotOnAt = FightClock();
  }
  Push(direction);
}

void Fighter::Strike() {
  // Standing still to strike is not being stuck.
  gotOnAt = FightClock();
  if (!strikingSince) strikingSince = FightClock();
  // A switch counts as done after 1.5 s of blows. A thing that has not broken after 12 s gives way
  // to others for 30 s. Enemies are not put off here.
  if (errand->Is == Errand::Kind::Switch && Since(*strikingSince) > 1.5s) errands.PutOff(*errand, 1h);
  if (errand->Is == Errand::Kind::Thing && Since(*strikingSince) > 12s) errands.PutOff(*errand, 30s);
  // Skills and changes of hero are kept for enemies; everything else gets plain taps.
  if (errand->Is != Errand::Kind::Enemy || !UseButtons()) Tap(RestingPoint());
}

// --- The finger ---

vec2 Fighter::RestingPoint() { return vec2(Engine::Screen::Width(), Engine::Screen::Height()) * vec2(0.5f, 0.35f); }

void Fighter::Push(vec3 direction) {
  using View = InputSystems::ThirdPersonViewUtility;
  const InputSystems::InputSettings& settings = InputSystems::InputSystem::Instance().Value()->Settings();
  // The parts of the direction along the camera's right and forward become right and up on the
  // screen: walking away from the camera pushes straight up.
  const vec2 onScreen = Engine::Normalized(vec2(glm::dot(direction, View::Right()), glm::dot(direction, View::Forward())));
  if (!std::exchange(isPushing, true)) driver.Press(RestingPoint());
  // One dot short of the radius, to keep the finger inside the area.
  driver.Move(RestingPoint() + onScreen * (settings.PhysicalUnitToDot(settings.MovableAreaRadius()) - 1));
  driver.Frames();
}

// Does nothing when the finger is up, so it may be called at any time.
void Fighter::LetGo() {
  if (!std::exchange(isPushing, false)) return;
  driver.Frames();  // a finger that still moves would flick
  driver.Release();
  driver.Frames();
}

// Five a second.
void Fighter::Tap(vec2 point) {
  LetGo();
  driver.Tap(point);
  driver.Frames(3);
}

// False means that no tap was made and no frame has passed, so the caller may try something else.
bool Fighter::TapButton(const Engine::Button& button) {
  if (!button.IsEffective()) return false;
  Tap(Sight::ScreenPointOf(*button.Host()));
  return true;
}

bool Fighter::UseButtons() {
  // Counts from the last try, whether or not a button was tapped; in between Strike falls back on
  // plain taps.
  if (Since(triedButtonsAt) < 1s) return false;
  triedButtonsAt = FightClock();
  const BattlePlayingUIHolder& hud = *BattlePlayingUIHolder::Instance();

  constexpr float worn = 0.3f;
  // Below 30 percent he gives way to the first waiting member above it. If there is none, he goes
  // on to the skills.
  if (Hero()->HPRate() < worn)
    for (const auto& waiting : hud.MemberChangeButtonControllers())
      if (waiting->Member()->Status()->HPRate() > worn && TapButton(*waiting->CachedButton())) return true;
  // Stops at the first skill that can be tapped, so a turn uses one button at most.
  return std::ranges::any_of(hud.ActiveSkillButtons(), [this](const auto& skill) { return TapButton(*skill->CachedButton()); });
}

}  // namespace Radez::QV::Roads
