// Every map as the game loads and plays it. The automatic player raises a Mishap when anybody falls off the island.
#include <gmock/gmock.h>

#include "driver/Fighter.h"
#include "driver/Road.h"
#include "engine/data/Text.h"
#include "game/data/quests/Quests.h"
#include "game/world/maps/MapCheck.h"

namespace Radez::QV::Maps {
namespace {

// Each area has three battles on its road, on Normal and on Hard.
std::vector<std::uint32_t> QuestsOfTheRoad() {
  std::vector<std::uint32_t> ids;
  for (const std::uint32_t area : {1101, 1102, 1201, 1202})
    for (const std::uint32_t level : {1, 2})
      for (const std::uint32_t place : {1, 2, 3}) ids.push_back(((area * 10 + level) * 100 + place) * 100 + 1);
  return ids;
}

class EveryMap : public testing::TestWithParam<std::uint32_t> {
protected:
  Roads::Driver driver{HOUSE_ROOT};
};

TEST_P(EveryMap, IsSoundAndIsWonByAPartyOfItsLevel) {
  Roads::Go(driver, "follow common/home");
  const auto quest = Models::Quests::First<&Models::Quest::Id>(GetParam());
  Roads::Go(driver, Engine::Format("party {0}\nquest {1}\nwait Playing", quest->QuestLevel, quest->Id));
  EXPECT_THAT(MapCheck::Run(quest), testing::IsEmpty());
  Roads::Fighter fighter(driver);
  EXPECT_EQ(fighter.Play(5min), Roads::Fighter::Outcome::Won) << fighter.Report();
}

INSTANTIATE_TEST_SUITE_P(Quests, EveryMap, testing::ValuesIn(QuestsOfTheRoad()), testing::PrintToStringParamName());

}  // namespace
}  // namespace Radez::QV::Maps
