/*
 * Spawns gold, mana, treasure and jewels on a small map and checks when, where and with what
 * amount they arrive. The fixture builds the map, writes its own settings and hands them to the
 * spawner; Count then listens to the pickups a spawn returns, and the frames run by Wait bring
 * their amounts into arrived. Both delays in the settings are 1.5 seconds, so expectations can be
 * tied to a moment after the spawn.
 */
#include "game/world/pickups/ItemSpawner.h"
#include "tests/game/maps/Playground.h"

namespace Radez::QV::Maps {
namespace {

using testing::ElementsAre;

class Pickups : public testing::Test, public Playground {
protected:
  Pickups() {
    Load(Gimmick(1, "GimmickBehaviorTarget"));
    const std::string looks = "model: {template: Model}, screenTrailEffect: {template: Model}, inhalDelayMin: 1.5, inhalDelayMax: 1.5";
    Engine::WriteFile(Engine::Folders::Data() / "content/resources/Pickups.yaml",
                      "type: ItemSpawnerAdjuster\ngold: {acquireSplitNumber: 100, createLimit: 5, " + looks + "}\n" +
                          "mana: {acquireSplitNumber: 0}\nitemZadezede: {jewel: {" + looks + "}}\n" +
                          "treasureRegulations: [{displayType: 3, regulation: {" + looks + "}}]");
    spawner = Engine::Instantiate(Engine::BuiltIn::Load<ItemSpawner>("battle/ItemSpawner"));
    spawner->Setup(Engine::BuiltIn::Load<ItemSpawnerAdjuster>("Pickups"));
  }
  // The amount is read on arrival and not here, so whatever later spawns add to a pickup in flight
  // is counted. The callback holds a bare pointer and does not keep the pickup alive.
  void Count(const ItemSpawner::Pickups& pickups) {
    for (const PickupPtr& pickup : pickups)
      pickup->CompleteInhal().Subscribe([this, pickup = pickup.get()] { arrived.push_back(pickup->ResourceAmount()); });
  }

  Ref<ItemSpawner> spawner;
  Ref<Engine::Transform> counter = Engine::NewObject("counter")->Transform();
  std::vector<int> arrived;
};

TEST_F(Pickups, AllThatWasSpawnedArrivesHoweverFewMayFly) {
  Count(spawner->SpawnGold(counter, vec3(0), 0));
  Count(spawner->SpawnGold(counter, vec3(0), 250));
  Count(spawner->SpawnGold(counter, vec3(0), 500));
  // By now the objects that bounced are back in their pool, and the next ones use them.
  Wait(1.7);
  Count(spawner->SpawnGold(counter, vec3(0), 7));
  Count(spawner->SpawnTreasure(counter, vec3(0), {3}));
  EXPECT_TRUE(arrived.empty());
  Wait(0.5);
  // The sum is 250 + 500 + 7 = 757. The figures fit pieces of 100, 100 and 50, joined by two more
  // of 100 up to the limit of five; the other 300 add 60 to each, and the 7 add 1 to each and the
  // remaining 2 to the first. The treasure is still under way.
  EXPECT_THAT(arrived, ElementsAre(163, 161, 111, 161, 161));
  EXPECT_EQ(spawner->SpawnGold(counter, vec3(0), 500).size(), 5u);
}

TEST_F(Pickups, TheLastStretchLeadsAcrossTheScreenIntoTheCounter) {
  counter->SetPosition({280, 580, 0});
  spawner->SpawnGold(counter, vec3(0), 1);
  Wait(1.8);
  EXPECT_FALSE(Engine::FindObject<ItemWorldEffectController>());
  const Ref<Engine::Transform> coin = Engine::FindObject<ItemScreenEffectController>()->Transform();
  EXPECT_NEAR(coin->Position().y, 200, 150);
  Wait(0.4);
  EXPECT_LT(glm::distance(coin->Position(), counter->Position()), 0.01f);
  EXPECT_FALSE(coin->Host()->ActiveSelf());
}

TEST_F(Pickups, WhatCannotBeShownStillArrives) {
  Count(spawner->SpawnTreasure(counter, vec3(0), {3, 9}));
  Count({spawner->SpawnFromZadezedeType(static_cast<ZadezedeDropType>(77), vec3(0))});
  Count(spawner->SpawnMana(counter, vec3(0), 2));
  EXPECT_THAT(arrived, ElementsAre(9, 77));
  Engine::Destroy(counter->Host());
  Wait(2.2);
  EXPECT_THAT(arrived, ElementsAre(9, 77, 1, 1, 3));
}

TEST_F(Pickups, OneBouncesOnTheGroundAndThenFollowsTheHero) {
  spawner->SetPlayableCharacter(hero);
  Count({spawner->SpawnFromZadezedeType(ZadezedeDropType::Jewel, vec3(0))});
  const Ref<Engine::Transform> jewel = Engine::FindObject<ItemWorldEffectController>()->Transform();
  Wait(0.25);
  EXPECT_GT(jewel->Position().y, 1);
  Wait(1.2);
  EXPECT_NEAR(jewel->Position().y, 0.1f, 0.15f);
  EXPECT_LT(glm::length(jewel->Position()), 5);
  Wait(0.3);
  // The hero moves after the delay of 1.5 seconds has run out, so the jewel must follow his
  // position in flight.
  hero->Transform()->SetPosition({-7, 0, 3});
  Wait(0.5);
  EXPECT_THAT(arrived, ElementsAre(4));
  EXPECT_TRUE(Engine::Same(jewel->Position(), {-7, 0, 3}));
}

}  // namespace
}  // namespace Radez::QV::Maps
