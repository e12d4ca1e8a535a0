/*
 * Looks up hits in a skill table filled by hand. Each hit has a power of its own, from 1 to 5, so
 * the power found tells which hit was returned.
 */
#include "game/battle/setup/DevelopmentParameters.h"

#include <gtest/gtest.h>

#include "game/data/battle/Enemies.h"
#include "tests/support/GameTables.h"

namespace Radez::QV::Battle::Adjusters {
namespace {

using Protocol::JobType;

HitData HitOf(float power) {
  HitData hit;
  hit.Power = power;
  return hit;
}

TEST(DevelopmentParameters, HitsAreFoundByJobStepAndOrderOrNotAtAll) {
  const GameTables tables;
  SkillParameter skills;
  SkillParameter::JobAttacks& saber = skills.Jobs.emplace_back();
  saber.Job = JobType::Saber;
  // The first step has one hit and the second has two. Steps and orders count from 1: (2, 2) finds
  // power 3, while step 0, step 3 and order 3 find nothing.
  saber.Rengeki = {{{HitOf(1)}}, {{HitOf(2), HitOf(3)}}};
  saber.AttackMove.HitData = {HitOf(4)};
  skills.ActiveSkills.emplace_back().SkillId = 7;
  skills.ActiveSkills.back().HitData = {HitOf(5)};

  // Only a saber is entered. A lancer gets no combination hit, but his attack move still finds the
  // saber's 4.
  const std::pair<HitDataPtr, float> cases[] = {
      {skills.GetCombinationHitData(JobType::Saber, 1, 1), 1}, {skills.GetCombinationHitData(JobType::Saber, 2, 2), 3},
      {skills.GetCombinationHitData(JobType::Saber, 2, 3), 0}, {skills.GetCombinationHitData(JobType::Saber, 0, 1), 0},
      {skills.GetCombinationHitData(JobType::Saber, 3, 1), 0}, {skills.GetCombinationHitData(JobType::Lancer, 1, 1), 0},
      {skills.GetAttackMoveHitData(JobType::Lancer, 1), 4},    {skills.GetAttackMoveHitData(JobType::Saber, 2), 0},
      {skills.GetActiveSkillHitData(true, 7, 1), 5},           {skills.GetActiveSkillHitData(true, 7, 2), 0},
      {skills.GetActiveSkillHitData(false, -1, 1), 0},
  };
  // A null hit counts as 0, which no hit above has as its power. Going by reference lets the
  // pointer difference give the number of the case.
  for (const auto& each : cases) EXPECT_EQ(each.first ? each.first->Power : 0, each.second) << "case " << &each - cases;
}

}  // namespace
}  // namespace Radez::QV::Battle::Adjusters
