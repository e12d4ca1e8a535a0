// The clips of every enemy against the rows of its skills, in real battles.
#include <gtest/gtest.h>

#include "driver/Dojo.h"
#include "driver/Road.h"
#include "game/battle/actors/ActorActions.h"
#include "game/battle/actors/CharacterSpawner.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/skills/ActiveSkill.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorStatus.h"
#include "game/data/battle/Enemies.h"
#include "game/foundation/objects/PoolableEffect.h"
#include "game/world/ai/AIController.h"
#include "game/world/gimmicks/Enemies.h"
#include "game/world/maps/MapStatus.h"
#include "game/world/targeting/Targeter.h"

namespace Radez::QV::Battle {
namespace {

using Maps::Gimmicks::GimmickBehaviorEnemySpawner;
using Roads::Dojo;

// Effects that are switched off do not count, even when their name matches. The search covers the
// whole scene and does not tell whose warning it is, so only one enemy may be acting while this is
// asked.
bool IsGroundRed() {
  return std::ranges::any_of(Engine::FindObjects<ObjectPooling::PoolableEffect>(), [](const auto& effect) {
    return effect->IsActiveAndEnabled() && effect->Name().find("warning") != std::string::npos;
  });
}

class EnemyMotions : public testing::Test {
protected:
  void Enter(const std::string& quest) {
    Roads::Go(driver, "quest " + quest);
    // The hero is tested first because there is none until the battle has been built, and his
    // state can only be asked after that.
    driver.WaitUntil(
        "the battle's start",
        [] { return Dojo::Hero() && Maps::MapStatus::IsPlaying() && Dojo::StateOf(Dojo::Hero()) == Dojo::State::Move; }, 60s);
    // With the scheduler paused, enemies start no skills of their own, which would mix their hits
    // and warnings with those of the skill under test.
    AI::AIScheduler::GetScheduler()->SetPaused(true);
    hero = Dojo::Hero();
    Dojo::Harden(hero);
  }

  void TrySkillsOf(const GimmickBehaviorEnemySpawner& spawner) {
    const Ref<Actor> enemy = CharacterControllers::CharacterSpawner::DoSpawnEnemyActor(
        {.SpawnerId = spawner.ID(), .Position = hero->CheckPoint() + vec3(0, 0, 4)});
    driver.WaitUntil("the enemy, who may be a boss and roar first", [enemy] { return enemy->IsSetUp() && Maps::MapStatus::IsPlaying(); });
    enemy->GetComponent<AI::AIController>()->Terminate();
    for (int slot = 1; const ActiveSkillPtr& skill : enemy->Skill()->ActiveSkills()) {
      // A skill with no hit aimed at opponents could never meet the expectation of a hit, so it is
      // passed over. The slot still advances for it, since slots count from 1 over the whole list.
      if (std::ranges::count(skill->HitData, HitTarget::Opponents, &HitData::HitTarget) > 0) Try(enemy, *skill, slot);
      ++slot;
    }
    enemy->Host()->SetActive(false);
  }

  void Try(const Ref<Actor>& enemy, const ActiveSkill& skill, int slot) {
    SCOPED_TRACE(skill.SkillName);
    // The enemy stands at nine tenths of the skill's reach, but at most 5 away: a reach of 4 gives
    // 3.6, a reach of 10 gives 5.
    dojo.LineUp(enemy, std::min(skill.MaxSkillRange * 0.9f, 5.0f));
    enemy->Transform()->SetForward(-Engine::Axis::Forward);
    Dojo::Harden(hero);
    enemy->Skill()->Revive();
    enemy->Targeter()->Targeting(hero);  // as its gambit would
    ActorActions::OnActiveSkill(enemy, slot);
    // The loop below runs only while the skill does, so it would end at once if entered before the
    // skill had begun.
    dojo.Await(enemy, Dojo::State::ActiveSkill);
    bool isHit = false;
    // Declared after isHit and so destroyed before it, which ends the subscription while the flag
    // it writes to still exists.
    Subscriptions listening;
    hero->Receive<ActorControllers::Hit>().Subscribe([&](const auto&) { isHit = true; }).AddTo(listening);
    Seconds warned{0};
    for (; Dojo::StateOf(enemy) == Dojo::State::ActiveSkill && !isHit; driver.Frames())
      if (IsGroundRed()) warned += Roads::Driver::FrameLength;
    EXPECT_TRUE(isHit) << "who stands still within its reach is hit";
    // The time is the sum of the red frames up to the first hit, or up to the skill's end if it
    // misses.
    EXPECT_GE(warned.count(), enemy->Status()->EnemyRank() == EnemyRank::Boss ? 0.8 : 0.5);
  }

  Roads::Driver driver{HOUSE_ROOT};
  Dojo dojo{driver};
  Ref<Actor> hero;
};

TEST_F(EnemyMotions, EverySkillWarnsInTimeAndThenHits) {
  Roads::Go(driver, "follow common/home");
  std::set<std::uint16_t> races;
  for (const char* quest : {"110110313", "110210101", "110210301", "120110201", "120210301"}) {
    Enter(quest);
    // Each race is tried once over all the quests. The difficulty is asked first, so an inactive
    // spawner does not use up its race.
    for (const auto& spawner : Engine::FindObjects<GimmickBehaviorEnemySpawner>())
      if (!spawner->IsInactiveOnDifficulty() && races.insert(spawner->CachedSpec()->RaceNo).second) TrySkillsOf(*spawner);
    Roads::Go(driver, "scene HomeScene\nwait HomeTopScreen");
  }
  // The list of quests has to cover every enemy that has a skill set. A new race found in none of
  // them fails here instead of going untested.
  for (const auto enemy : Models::Enemies::All())
    EXPECT_TRUE(enemy->EnemySkillSetId == 0 || races.contains(enemy->RaceNo)) << "none of these quests has enemy " << enemy->Id;
}

}  // namespace
}  // namespace Radez::QV::Battle
