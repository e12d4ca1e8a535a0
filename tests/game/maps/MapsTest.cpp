// Every map as the game loads and plays it. The automatic player raises a Mishap when anybody falls off the island.
#include <gmock/gmock.h>

#include "driver/Fighter.h"
#include "driver/Road.h"
#include "engine/data/Text.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/status/ActorStatus.h"
#include "game/data/quests/Quests.h"
#include "game/world/ai/AIController.h"
#include "game/world/gimmicks/Connectors.h"
#include "game/world/gimmicks/GimmickArchive.h"
#include "game/world/gimmicks/Targets.h"
#include "game/world/maps/MapCheck.h"

namespace Radez::QV::Maps {
namespace {

// Each area has three battles on its road, on Normal and on Hard.
std::vector<std::uint32_t> QuestsOfTheRoad() {
  std::vector<std::uint32_t> ids;
  for (const std::uint32_t area : {1101, 1102, 1201, 1202})
    for (const std::uint32_t level : {1, 2})
      for (const std::uint32_t place : {1, 2, 3}) ids.push_back(((area * 10 + level) * 100 + place) * 100 + 1);
  std::ranges::replace(ids, 110110301, 110110313);  // the one behind which the events open
  return ids;
}

class EveryMap : public testing::TestWithParam<std::uint32_t> {
protected:
  Roads::Driver driver{HOUSE_ROOT};
};

TEST_P(EveryMap, IsSoundAndCanBeWon) {
  Roads::Go(driver, "follow common/home");
  const auto quest = Models::Quests::First<&Models::Quest::Id>(GetParam());
  // At its own level a boss is a close fight for a player who never steps aside, and luck is not what is tested.
  Roads::Go(driver, Engine::Format("party {0}\nquest {1}\nwait Playing", quest->QuestLevel + 5, quest->Id));
  EXPECT_THAT(MapCheck::Run(quest), testing::IsEmpty());
  Roads::Fighter fighter(driver);
  EXPECT_EQ(fighter.Play(5min), Roads::Fighter::Outcome::Won) << fighter.Report();
}

TEST(RopeBridge, FencesHoldAHeroAndAHoleGivesHimBack) {
  Roads::Driver driver(HOUSE_ROOT);
  Roads::Go(driver, "follow common/home\nparty 40\nquest 120110101\nwait Playing");
  const Ref<Engine::Transform> hero = Battle::Environment::Instance().Player().Value()->Transform();
  const vec2 middle(360, 400);
  const auto run = [&](vec2 direction, Seconds time) { driver.Drag(middle, middle + direction * 150.0f, 0s, time); };

  // The first island is a ring of 3.4 metres, with the bridge ahead.
  for (const vec2& direction : {vec2(1, 0), vec2(0, -1), vec2(-1, 0)}) {
    run(direction, 2s);
    EXPECT_NEAR(glm::length(hero->Position()), 3.1f, 0.5f) << Engine::ToText(hero->Position());
  }

  // He passes the check point at the far end of the bridge, and is then held over the first hole.
  hero->SetPosition({0, 0, 15});
  driver.Pass(0.2s);
  hero->SetPosition({-2.8f, 0, 21});
  driver.WaitUntil(
      "his fall", [&] { return hero->Position().y < -0.5f; }, 2s);
  driver.WaitUntil(
      "his return", [&] { return glm::distance(hero->Position(), vec3(0, 0, 15)) < 1; }, 2s);
}

TEST(FallenTower, IsLostWithItsLanternAndTheNextTimeByTheClock) {
  Roads::Driver driver(HOUSE_ROOT);
  const std::string untilTheSiege = "\nquest 120110301\nfight until crowd";
  const auto firstCondition = [] { return MapStatus::Archive()->Adjusters()->TriggerSettingList().Triggers().front().Condition(); };
  Roads::Go(driver, "follow common/home\nparty 22" + untilTheSiege);
  const auto ofFirstBattle = firstCondition();

  Engine::FindObjects<Gimmicks::GimmickBehaviorBreakable>().front()->SetCurrentHealth(1);
  Roads::Go(driver, "wait @Maps/BeaconLost 140");
  EXPECT_TRUE(Engine::FindObjects<Gimmicks::BreakableAnimatorConnector>().front()->IsActiveAndEnabled()) << "it lies there";

  Roads::Go(driver, "wait @Maps/BeaconLost 1\ntap button\nwait QuestScene\nseconds 2" + untilTheSiege);
  // What the triggers have counted must not come along.
  EXPECT_NE(firstCondition().InstanceId(), ofFirstBattle.InstanceId());

  AI::AIScheduler::GetScheduler()->SetPaused(true);
  Roads::Go(driver, "wait @Maps/TimeIsUp 160\nexpect /quests/retire == 2");
}

INSTANTIATE_TEST_SUITE_P(Quests, EveryMap, testing::ValuesIn(QuestsOfTheRoad()), testing::PrintToStringParamName());

}  // namespace
}  // namespace Radez::QV::Maps
