// What the sensible player does at home: he takes what waits for him, strikes the Zadezede and keeps his carpenter busy.
#include "driver/Road.h"
#include "driver/player/Bearings.h"
#include "game/battle/actors/Actor.h"
#include "game/data/account/Currencies.h"
#include "game/data/account/UserParams.h"
#include "game/data/account/Users.h"
#include "game/town/TownController.h"
#include "game/town/buildings/TownPlacement.h"
#include "game/town/popups/TownEdit.h"
#include "game/town/zadezede/Zadezede.h"

namespace Radez::QV::Roads {
namespace {

using Home::TownController;
using Home::TownPlacementPtr;

// --- Missions and presents ---

// Taking one reward may bring the next mission, which is done already.
void TakeAll(Driver& driver, std::string_view popup) {
  // The goal is asked before the move, so a popup with nothing to take is left untapped. When
  // TapAny returns false here, the popup is not shown, and Muddle closes whatever other popup is
  // in front.
  Muddle(
      driver, "the end of " + std::string(popup), [popup] { return Sight::Shows(popup) && !Sight::FindTouch("allReceiveButton").Point; },
      [&driver] { return TapAny(driver, {"allReceiveButton"}); });
}

const Step collect("collect", [](Driver& driver, const Words&) {
  Visit(driver, Room::Home);
  driver.Tap("missionButton");
  driver.WaitFor("Mission/GeneralMission");
  TakeAll(driver, "Mission/GeneralMission");
  TapAny(driver, {"mainButton"});
  TakeAll(driver, "Mission/GeneralMission");
  ReturnTo(driver, "HomeTopScreen");
  // Without presents the step ends here, already back at home.
  if (Models::UserParams::My()->PresentCount == 0) return;
  driver.Tap("presentButton");
  driver.WaitFor("Menu/PresentBox");
  TakeAll(driver, "Menu/PresentBox");
  ReturnTo(driver, "HomeTopScreen");
});

// --- The Zadezede ---

// He runs straight at it, and gives up on one that he does not get at.
void Shatter(Driver& driver, const Ref<ZadezedeSystems::Zadezede>& creature) {
  const Ref<Actor> hero = TownController::Instance()->Player().Value();
  const vec2 rest(360, 450);
  const Seconds deadline = driver.Played() + 8s;
  // Both loops below share this test and its one deadline, so running and striking together get 8
  // s. The creature is tested for null first, as it may be gone from one frame to the next; isFar
  // relies on that and is asked only after this.
  const auto isWorthIt = [&] { return creature && !creature->IsBroken() && driver.Played() < deadline && Stands("HomeTopScreen"); };
  const auto isFar = [&] { return glm::distance(hero->Transform()->Position(), creature->Transform()->Position()) > 1.5f; };
  // The finger goes down at rest and is then held 120 away from it, towards where the creature
  // appears from the hero. One straight to his right on the screen puts the finger at (480, 450).
  // The direction is taken anew at each turn of the loop, since both may move.
  driver.Press(rest);
  for (; isWorthIt() && isFar(); driver.Frames())
    driver.Move(rest + 120.0f * Engine::Normalized(Sight::ScreenPointOf(*creature->Host()) - Sight::ScreenPointOf(*hero->Host())));
  driver.Frames(3);
  driver.Release();
  for (driver.Frames(); isWorthIt(); driver.Frames(3)) driver.Tap(rest);
}

// Those that carry items first, and of these the nearest.
const Step gather("gather", [](Driver& driver, const Words& words) {
  Visit(driver, Room::Home);
  auto creatures = Engine::FindObjects<ZadezedeSystems::Zadezede>();
  for (int count = 0; count < words.Number(0); ++count) {
    // Done before each choice, because the positions of the rest are read next and a creature may
    // have gone or broken in the meantime.
    std::erase_if(creatures, [](const auto& creature) { return !creature || creature->IsBroken(); });
    const vec3 here = TownController::Instance()->Player().Value()->Transform()->Position();
    const auto next = std::ranges::min_element(creatures, {}, [here](const auto& creature) {
      // Pairs compare their first part first, and false comes before true: one that is no resource
      // Zadezede, 9 away, is chosen before a resource one 2 away.
      return std::pair(creature->IsResourceZadezede(), glm::distance(here, creature->Transform()->Position()));
    });
    if (next == creatures.end()) return;
    Shatter(driver, *next);
    // Erased even if it still stands, so that he does not go back to one that he has given up.
    creatures.erase(next);
    if (!Stands("HomeTopScreen")) ReturnTo(driver, "HomeTopScreen");
  }
});

// --- Building ---

// The cheapest work that he may begin. Half of his gold stays for the heroes.
TownPlacementPtr NextWork() {
  const Ref<TownController> town = TownController::Instance();
  std::vector<TownPlacementPtr> plots = town->PlacementInfos();
  std::erase_if(plots, [&town](const TownPlacementPtr& plot) {
    const auto goal = plot->WorkLevel();
    // Twice the price must be there for half to stay: work for 500 gold is left out when he is
    // short of 1000. Mana is asked for once only, and an unused plot also needs leave to establish
    // something new.
    return !goal || goal->RequiredUserRank > Models::Users::My()->Rank || Models::UserWallets::IsGoldShortage(2 * goal->GoldCost) ||
           Models::UserWallets::IsManaShortage(goal->ManaCost) || (plot->IsUnused() && !town->IsEstablishable());
  });
  // One construction at a time. The test for emptiness must come before min, which may not be
  // given an empty range.
  if (plots.empty() || town->ConstructionCount() > 0) return nullptr;
  return std::ranges::min(plots, {}, [](const TownPlacementPtr& plot) { return plot->WorkLevel()->GoldCost; });
}

// Taps its button in the town's list.
void Select(Driver& driver, const Home::TownPlacement& plot) {
  std::optional<vec2> button;
  // Name and button are separate objects, so they are matched by the cell that holds both: a
  // selectButton counts only if it is below the cell of the wanted name.
  const auto isInSight = [&] {
    for (const Ref<SceneObject>& name : Sight::Find("placementName/\"" + plot.Placement()->Name + '"'))
      for (const Ref<SceneObject>& each : Sight::Find("selectButton"))
        if (each->Transform()->IsBelow(*name->GetComponentInParents<Home::TownPlacementCellView>()->Transform()))
          button = Sight::TouchOn(*each).Point;
    return button.has_value();
  };
  // A drag counts as a move, so Muddle looks again and closes nothing. Once it returns, isInSight
  // has been true and button holds a point.
  Muddle(driver, plot.Placement()->Name, isInSight, [&driver] {
    if (!Sight::Shows("Home/TownEdit")) return TapAny(driver, {"townButton"});
    driver.Drag({250, 500}, {250, 750}, 0s, 0.2s);
    return true;
  });
  driver.Tap(*button);
}

const Step build("build", [](Driver& driver, const Words&) {
  Visit(driver, Room::Home);
  // Finished work is collected first, because NextWork offers nothing while a construction is
  // still counted.
  for (const TownPlacementPtr& plot : TownController::Instance()->PlacementInfos()) {
    if (!plot->IsConstruction() || plot->RemainingTime() > 0s) continue;
    Select(driver, *plot);
    driver.WaitFor("CompleteConstructionScreen");
    driver.Tap("@Words/OK");
  }
  if (const TownPlacementPtr plot = NextWork()) {
    Select(driver, *plot);
    driver.Tap("startButton");
  }
  ReturnTo(driver, "HomeTopScreen");
});

}  // namespace
}  // namespace Radez::QV::Roads
