/*
 * Collects candidates from the battle's sides, from the scene or from the map's gimmicks, and
 * hands them to SetTargets, which replaces the controller's shared target set. The lists may hold
 * duplicates or nulls, since GambitTarget drops both when it takes them over. The side filters
 * build on Side, which reads the current battle at each call.
 */
#include "game/world/ai/Filters.h"

#include "engine/net/RoomPlaces.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/status/ActorExtentions.h"
#include "game/world/ai/AIController.h"
#include "game/world/gimmicks/Targets.h"
#include "game/world/triggers/GimmickTasks.h"

namespace Radez::QV::AI::GambitFilters {

REGISTER(Nothing)
REGISTER(Myself)
REGISTER(Foes)
REGISTER(Mates)
REGISTER(MyTeam)
REGISTER(Tag)
REGISTER(CrucialBreakable)

void Myself::OnFilter() { SetTargets({AIController().GetComponent<ITargetable>()}, false); }

// Returns the filter's own list, which callers may edit; the next call clears it.
Targeting::TargetList& SideFilter::Side(bool isOwn) {
  members.clear();
  const bool isAlly = Battle::ActorExtentions::IsAlly(Actor());
  if (!isAlly && !Battle::ActorExtentions::IsEnemy(Actor())) return members;
  const Battle::Environment& battle = Battle::Environment::Instance();
  // Sides are relative to the asker. An enemy asking for its foes has isAlly false and isOwn
  // false, so it gets the allies; asking for its own side, it gets the enemies.
  if (isAlly == isOwn) {
    // Whose line is down stands where he was, and no enemy minds him.
    for (const Ref<QV::Actor>& ally : battle.Allies())
      if (const Engine::RoomMemberPtr player = ally ? ally->View()->Owner() : nullptr; !player || !Engine::RoomPlaces::IsResting(*player))
        members.emplace_back(ally);
    // Added without the resting check above. Should the player be among the allies as well, the
    // double entry goes when the targets are set.
    members.emplace_back(battle.Player().Value());
  } else {
    members.assign(battle.Enemies().begin(), battle.Enemies().end());
  }
  return members;
}

void Mates::OnFilter() {
  Targeting::TargetList& side = Side(true);
  // Removes each entry equal to the actor, so a double entry does not survive.
  std::erase(side, Actor());
  SetTargets(side, allowDead);
}

void MyTeam::OnFilter() {
  Targeting::TargetList& side = Side(true);
  // Makes sure that the actor is in the set even if Side left it out or found no side for it.
  side.emplace_back(Actor());
  SetTargets(side, allowDead);
}

void Tag::OnFilter() {
  Targeting::TargetList tagged;
  for (const Ref<ITargetable>& targetable : Engine::FindObjects<ITargetable>())
    if (const SceneObject& object = *targetable->Transform()->Host(); object.Tag() == tag)
      tagged.push_back(object.GetComponent<ITargetable>());
  SetTargets(tagged, includeDeadTargets);
}

// One trigger is enough, whatever the others do: its task must be a FinishMap whose result is
// Lose.
bool CrucialBreakable::IsCrucial(Maps::Gimmicks::GimmickBehaviorBreakable& breakable) {
  return std::ranges::any_of(breakable.TriggerSettingList().Triggers(), [](const Maps::Gimmicks::Triggers::Trigger& trigger) {
    const auto finish = trigger.Task().As<Maps::Gimmicks::Triggers::FinishMap>();
    return finish && finish->Result() == Maps::MapResult::Lose;
  });
}

void CrucialBreakable::OnFilter() {
  std::vector<Ref<Maps::Gimmicks::GimmickBehaviorBreakable>> breakables;
  Maps::Gimmicks::GimmickBuilder::GetGimmicks(breakables);
  // Narrowed before the set is filled, so a map without such a breakable yields an empty set.
  std::erase_if(breakables, [](const auto& breakable) { return !IsCrucial(*breakable); });
  SetTargets({breakables.begin(), breakables.end()}, false);
}

}  // namespace Radez::QV::AI::GambitFilters
