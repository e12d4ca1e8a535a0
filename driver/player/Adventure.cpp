// The sensible player's quests, and the diary that he keeps of them.
#include <iomanip>
#include <iostream>

#include "driver/Fighter.h"
#include "driver/Road.h"
#include "driver/StorySteps.h"
#include "driver/player/Bearings.h"
#include "engine/ui/Screen.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/data/account/Currencies.h"
#include "game/data/account/UserParams.h"
#include "game/data/account/Users.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/heroes/UserParties.h"
#include "game/data/quests/Quests.h"
#include "game/data/quests/Worlds.h"
#include "game/screens/worldmap/WorldController.h"

namespace Radez::QV::Roads {
namespace {

using Models::Quest;

std::string Quoted(const std::string& text) { return '"' + text + '"'; }
void Note(const Driver& driver, const std::string& entry) {
  std::cout << "minute " << std::setw(3) << std::lround(driver.Played() / 1min) << "  " << entry << std::endl;
}

// --- The way there ---

// Brings what lies off the screen, or under a bar, to the middle.
bool TapOrSwipeTo(Driver& driver, const std::string& name) {
  const std::vector<Ref<SceneObject>> seen = Sight::Find(name);
  if (seen.empty()) return false;
  if (TapAny(driver, {name})) return true;
  const vec2 middle = vec2(Engine::Screen::Width(), Engine::Screen::Height()) / 2.0f;
  driver.Drag(middle, middle - 150.0f * Engine::Normalized(Sight::ScreenPointOf(*seen.front()) - middle));
  return true;
}

void ChooseLevel(Driver& driver, const Models::AreaLevel& level) {
  driver.Tap("levelSelectButton");
  driver.Tap(level.IsMatchLevelType(Protocol::LevelType::Hard) ? "@Words/LevelHard" : "@Words/LevelNormal");
}

// One move over the map, towards the list of a place.
void MakeFor(Driver& driver, const Models::Location& place) {
  const auto area = place.AreaLevel()->Area();
  const auto focus = World::WorldController::Instance()->NowFocusAreaInfo().Value();
  const auto here = focus->Area();
  if (Stands("RegionScreen")) {
    if (here->RegionId != area->RegionId)
      TapAny(driver, {here->RegionId < area->RegionId ? "nextRegion" : "previousRegion"});
    else
      TapAny(driver, {here->Id == area->Id ? "areaCell" : here->Id < area->Id ? "upArrow" : "downArrow"});
  } else if (Stands("AreaScreen")) {
    if (here->Id == area->Id && focus->NowSelectLevelInfo()->AreaLevel()->Id != place.AreaLevelId)
      ChooseLevel(driver, *place.AreaLevel());
    else if (here->Id != area->Id || !TapOrSwipeTo(driver, Quoted(place.Name)))
      TapAny(driver, {"areaSelectButton"});
  } else if (!Stands("QuestUnlockScreen")) {
    driver.StrikeBackKey();
  }
}

void Choose(Driver& driver, const Quest& quest) {
  const std::string cell = Quoted(quest.Name);
  const auto isListed = [&] {
    return (Stands("QuestSelectScreen") || Stands("EventQuestSelectScreen")) && Sight::FindTouch(cell).Point.has_value();
  };
  if (const auto place = quest.Location()) {
    if (!Sight::Shows("QuestScene")) Visit(driver, Room::Quests);
    MuddleOnScreens(driver, cell, isListed, [&] { MakeFor(driver, *place); });
  }
  driver.Tap(cell);
}

void ReturnToTheMap(Driver& driver) {
  Muddle(
      driver, "the map", [] { return Stands("QuestScene") || Stands("HomeScene"); },
      [&driver] {
        return TapAny(driver, {"retireButton", "yesButton"});
      });
}

// --- Playing ---

// With a star for each evolution.
std::string DescribeLevel(int level, std::size_t evolutions) { return ' ' + std::to_string(level) + std::string(evolutions, '*'); }

std::string DescribeParty() {
  std::string heroes, weapons;
  for (const auto member : Models::UserParties::GetDefaultParty()->UserPartyHeroes()) {
    heroes += DescribeLevel(member->UserHero()->Level, member->UserHero()->HeroEvolution()->EvolutionLevel);
    const auto weapon = member->Weapon() ? member->Weapon()->UserEquip() : nullptr;
    weapons += weapon ? DescribeLevel(weapon->Level, weapon->EquipEvolution()->EvolutionLevel) : " -";
  }
  return Engine::Format("heroes{0}, weapons{1}, rank {2}, stamina {3}, {4} gold, {5} jewels", heroes, weapons, Models::Users::My()->Rank,
                        Models::UserParams::My()->Stamina, Models::UserWallets::GoldCount(), Models::UserJewels::TotalJewels());
}

// A battle is meant to take 60 to 120 seconds. A lucky draw, or a run of bad luck, moves it by up to a quarter.
void CheckLength(const Quest& quest, double seconds) {
  if (!quest.IsTutorial() && (seconds < 45 || seconds > 150)) throw Mishap(Engine::Format("the battle took {0:F0} s", seconds));
}

bool Fight(Driver& driver, const Quest& quest) {
  Choose(driver, quest);
  const std::string party = DescribeParty();
  driver.Tap("battleStartButton");
  Fighter fighter(driver);
  const Fighter::Outcome outcome = fighter.Play(6min);
  if (outcome == Fighter::Outcome::Open) throw Mishap(fighter.Report());
  const bool hasWon = outcome == Fighter::Outcome::Won;
  Note(driver, Engine::Format("{0} (level {1}): {2}; {3}", quest.Name, quest.QuestLevel, party, fighter.Report()));
  if (hasWon) CheckLength(quest, Battle::BattleManager::BattleTime());
  driver.WaitUntil(
      "the battle's end", [] { return !Sight::FrontPopup().empty(); }, 1min);
  ReturnToTheMap(driver);
  return hasWon;
}

// He pays for no continue: who has lost makes ready once more, and has one more try.
void Win(Driver& driver, const Quest& quest) {
  if (Fight(driver, quest)) return;
  if (!quest.Location()) throw Mishap("he has lost");
  Follow(driver, "habits/make-ready");
  if (!Fight(driver, quest)) throw Mishap("he has lost twice");
}

void Watch(Driver& driver, const Quest& story) {
  Choose(driver, story);
  ReadOn(driver, [] { return Sight::Shows("Reward/ReapingRewards"); });
  ReturnToTheMap(driver);
  Note(driver, story.Name + " (story)");
}

// "play "First Walk"": a battle or a story of the map from anywhere, an event's from its list.
const Step play("play", [](Driver& driver, const Words& words) {
  const auto quest = Models::Quests::All().First([&words](const Quest& each) { return each.Name == words.Text(0); });
  if (!quest) throw Mishap("there is no such quest");
  quest->IsMatchQuestType(Protocol::QuestType::Story) ? Watch(driver, *quest) : Win(driver, *quest);
});

// "lap" begins one, and "lap 60 20 "to the next fight"" ends it within so many seconds and taps.
const Step lap("lap", [](Driver& driver, const Words& words) {
  const Driver::Lap lap = driver.NextLap();
  if (words.Count() == 0) return;
  const std::string report = Engine::Format("{0}: {1:F0} s and {2} taps", words.Text(2), lap.Time.count(), lap.Taps);
  Note(driver, "--- " + report);
  if (lap.Time.count() > words.Number(0) || lap.Taps > words.Number(1)) throw Mishap(report);
});

// "milestone 30 45 "has beaten the Elder Tree"": between these minutes of play.
const Step milestone("milestone", [](Driver& driver, const Words& words) {
  Note(driver, "--- " + words.Text(2));
  const double minute = driver.Played() / 1min;
  if (minute < words.Number(0) || minute > words.Number(1)) throw Mishap(Engine::Format("it is minute {0:F1}", minute));
});

}  // namespace
}  // namespace Radez::QV::Roads
