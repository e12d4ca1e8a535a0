// Each kind of enemy with its real row, gambits and motions, against a hero who stands still.
#include <gtest/gtest.h>

#include <set>

#include "driver/Dojo.h"
#include "driver/Road.h"
#include "engine/data/Text.h"
#include "engine/data/content/ContentNode.h"
#include "engine/data/content/ContentReader.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/Route.h"
#include "game/battle/actors/CharacterSpawner.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/status/ActorStatus.h"
#include "game/foundation/events/Battle.h"
#include "game/world/ai/AIController.h"
#include "game/world/gimmicks/Enemies.h"

namespace Radez::QV::AI {
namespace {

using Roads::Dojo;
using Spawner = Maps::Gimmicks::GimmickBehaviorEnemySpawner;

struct Kind {
  std::int32_t Id;
  std::uint32_t Quest;   // in which it occurs
  std::set<int> Skills;  // the slots that it uses on a lone hero
};
// Names the test cases by their id, through PrintToStringParamName below.
void PrintTo(const Kind& kind, std::ostream* out) { *out << kind.Id; }

// Every case plays its own quest from the start. The listeners gather the skills used and the
// warning time before each hit on the hero, while the test body only lets time pass and judges the
// result.
class EveryEnemy : public testing::TestWithParam<Kind> {
protected:
  // The enemy stands where its map puts it, and the hero six metres before it.
  void SetUp() override {
    Roads::Go(driver, Engine::Format("follow common/home\nquest {0}\nwait Playing\nseconds 2", GetParam().Quest));
    const auto spawners = Engine::FindObjects<Spawner>();
    // Spawners are matched by the last two digits: kind 113 takes one whose SpecID ends in 13.
    // Those that are off at this difficulty are passed over, since their enemy does not belong to
    // this run.
    const auto spawner = std::ranges::find_if(
        spawners, [](const Ref<Spawner>& each) { return each->SpecID() % 100 == GetParam().Id % 100 && !each->IsInactiveOnDifficulty(); });
    // Has to stop here, because the iterator is dereferenced below.
    ASSERT_NE(spawner, spawners.end());
    // The hero is put at the end of a route planned on the navigation mesh and not at the bare
    // point six metres off, which may lie in a wall or over a drop.
    const auto way = Engine::Route::From(Engine::Navigation::MeshFor(0), (*spawner)->Position());
    way->PlanTo((*spawner)->Position() - Engine::Axis::Forward * 6.0f);
    hero = Dojo::Hero();
    hero->Transform()->SetPosition(way->End());
    Dojo::Harden(hero);
    // Spawned directly, so the case does not depend on whatever would set the spawner off in the
    // quest.
    enemy = CharacterControllers::CharacterSpawner::DoSpawnEnemyActor({.SpawnerId = (*spawner)->ID(), .Position = (*spawner)->Position()});
    driver.WaitUntil("the enemy", [this] { return enemy->IsSetUp(); });

    enemy->Receive<Events::Battle::StartActiveSkill>()
        .Subscribe([this](const Events::Battle::StartActiveSkill& skill) {
          // The start time is overwritten by each skill, so a hit is measured from the latest one.
          // A skill that strikes three times adds three warnings.
          used.insert(skill.Index());
          startedAt = Engine::Clock::Time();
        })
        .AddTo(listening);
    enemy->Receive<Events::ActorControllers::ValidHit>()
        .Subscribe([this](const Events::ActorControllers::ValidHit& hit) {
          // Hits on anyone else are left out, as they say nothing about the warning that the hero
          // gets.
          if (hit.HitResult().HitActor == hero) warnings.push_back(Engine::Clock::Time() - startedAt);
        })
        .AddTo(listening);
  }

  // Whoever else the map brings stands aside.
  void Watch(Seconds time) {
    // Repeated every 200 ms with a fresh list, because the map may bring in more enemies while the
    // test is watching.
    for (Seconds watched(0); watched < time; watched += 200ms) {
      for (const Ref<Actor>& other : Battle::Environment::Instance().Enemies()) {
        if (other == enemy) continue;
        other->GetComponent<AIController>()->Terminate();
        other->EnableHitCollider(false);
      }
      driver.Pass(200ms);
    }
  }

  Roads::Driver driver{HOUSE_ROOT};
  Ref<Actor> hero, enemy;
  std::set<int> used;
  float startedAt = 0;
  std::vector<float> warnings;  // seconds from the start of a skill to each of its hits
  // Declared last and so destroyed first, before the members that its handlers write to.
  Subscriptions listening;
};

TEST_P(EveryEnemy, NoticesHimClosesInWarnsAndStrikes) {
  // Bosses are told by their number of archives: three or more.
  const bool isBoss = enemy->GetComponent<AIController>()->Archives().size() > 2;
  Watch(8s);
  // Checked after the first eight seconds by itself, so that an enemy who starts late is not
  // excused by the longer watch.
  EXPECT_FALSE(warnings.empty()) << "the first blow is late";
  Watch(12s);
  if (isBoss) {
    EXPECT_FALSE(used.contains(4)) << "it roars at half its life";
    // Halving the life is what should bring on slot 4, so its absence has to be checked before
    // this.
    enemy->Status()->SetRemainHP(enemy->Status()->HP() / 2);
    Watch(15s);
  }
  // Further skills are allowed, missing ones are not. Both sides are sets and thus sorted, as
  // includes requires.
  EXPECT_TRUE(std::ranges::includes(used, GetParam().Skills)) << testing::PrintToString(used);
  // Also guards the next line, since the minimum of an empty list is undefined.
  ASSERT_GE(warnings.size(), 3u);
  // The shortest warning counts, not the average: a single blow that comes too fast fails the
  // case.
  EXPECT_GE(std::ranges::min(warnings), isBoss ? 0.8f : 0.5f);
}

INSTANTIATE_TEST_SUITE_P(Kinds, EveryEnemy,
                         testing::Values(Kind{101, 110110101, {1}}, Kind{102, 110110101, {1, 2}}, Kind{103, 110210101, {1, 2}},
                                         Kind{104, 120110101, {1, 2}}, Kind{105, 110110313, {1, 2, 4}}, Kind{106, 120210301, {1, 2, 4, 6}},
                                         Kind{107, 110110201, {1}}, Kind{108, 120210101, {1}}, Kind{109, 120210101, {1, 2}},
                                         Kind{110, 110110201, {1, 2}}, Kind{111, 120110201, {1}}, Kind{112, 120210101, {1, 2}},
                                         Kind{113, 110210301, {2, 4, 5}}),
                         testing::PrintToStringParamName());

TEST(EnemyMinds, NoticeAGuardThatGivesAnAilmentAndASmashAndMayBraceThemselves) {
  Roads::Driver driver(HOUSE_ROOT);
  Roads::Go(driver, "dojo 10\ndummy 1.8 frail");
  const Ref<Actor> enemy = Dojo::LastDummy();
  // For one tick he has a single gambit: to brace himself when this is true of him.
  const auto holds = [&](const std::string& condition) {
    // The condition is pasted into a one-line mind whose only effect is super armour, so the
    // armour afterwards is the answer to the condition.
    const std::string text = "type: AIArchive\ngambits: [{filter: {type: Myself}, condition: " + condition +
                             ", task: {type: SetSuperArmor, isSuperArmor: true}}]";
    Engine::AssetSet assets;
    const auto mind = enemy->GetComponent<AIController>();
    mind->SetArchives({Engine::ReadSettings(Engine::ParseContent(text, "mind"), "mind", assets).As<AIArchive>()});
    mind->Initialize();
    // The scheduler runs only around this one tick made by hand and is paused again at once, so
    // the dummy does not act between two questions.
    AIScheduler::GetScheduler()->SetPaused(false);
    mind->UpdateController(0);
    AIScheduler::GetScheduler()->SetPaused(true);
    mind->Terminate();
    const bool isBraced = enemy->Status()->SuperArmor();
    // Taken off again, or one condition that held would make all the later ones seem to hold.
    enemy->Status()->SetRageSuperArmor(false);
    return isBraced;
  };
  const auto noticed = [&] {
    // The words are joined in this order, so an expected string lists what holds from top to
    // bottom. "unfrozen" is a negated condition and thus holds from the start, when there is no
    // ailment at all.
    const std::pair<const char*, const char*> conditions[] = {{"guard ", "{type: BlastRate, mode: Greater, value: 0.01}"},
                                                              {"ailing ", "{type: HasAilment}"},
                                                              {"poisoned ", "{type: HasAilment, ailmentType: Poison}"},
                                                              {"unfrozen ", "{type: HasAilment, ailmentType: Freeze, isNot: true}"},
                                                              {"smashed ", "{type: IsSmashed}"}};
    std::string words;
    for (const auto& [word, condition] : conditions) words += holds(condition) ? word : "";
    return words;
  };
  EXPECT_EQ(noticed(), "unfrozen ");
  Roads::Go(driver, "strike until Damage");
  // One blow that does damage is enough to lift the blast rate above 0.01.
  EXPECT_EQ(noticed(), "guard unfrozen ");
  Roads::Go(driver, "afflict dummy Poison\nframes 1");
  EXPECT_EQ(noticed(), "guard ailing poisoned unfrozen ");
  Roads::Go(driver, "strike until Smash\nframes 2");
  // Only the smash is asked for here, since the blows on the way to it may have changed the other
  // answers.
  EXPECT_TRUE(holds("{type: IsSmashed}"));
}

}  // namespace
}  // namespace Radez::QV::AI
