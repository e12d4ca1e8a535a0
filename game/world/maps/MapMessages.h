#pragma once
// The map's messages that name players, actors or skills. The others stand in game/foundation/events/Maps.h.
#include "game/battle/runtime/Fwd.h"
#include "game/battle/skills/Fwd.h"
#include "game/foundation/events/Maps.h"
#include "game/world/gimmicks/Fwd.h"

namespace Radez::QV::Models::Battle {
struct User;
}

namespace Radez::QV::Maps {
enum class MapResult : std::int32_t { None, Win, Lose, Retire };
ENUM_NAMES(MapResult, None, Win, Lose, Retire)
}  // namespace Radez::QV::Maps

namespace Radez::QV::Events::Maps {

// --- All of the scene ---

// Every end of a battle, also that of another player's and one that may be paid off.
struct MapFinish : QVEvent<MapFinish, QV::Maps::MapResult, bool, std::vector<std::byte>, std::string> {
  PARAMETERS(Result, CanContinue, AccountIDBytes, Text)  // the account is empty where the end is everybody's

  bool IsMine() const;  // outside a quest every end is
  bool IsRelatedToMe() const;
  bool CanBattleContinue() const;  // the map ends only when this is false
};

// A boss begins a skill, or is stopped in it.
struct AnySkillUsedEvent : QVEvent<AnySkillUsedEvent, QV::Battle::ActiveSkillPtr> {
  PARAMETERS(Skill)
};
struct AnySkillInterruptedEvent : QVEvent<AnySkillInterruptedEvent, QV::Battle::ActiveSkillPtr> {
  PARAMETERS(Skill)
};

// The user is one of the battle's quest record.
struct AnyUserContinuedEvent : QVEvent<AnyUserContinuedEvent, const Models::Battle::User*> {
  PARAMETERS(User)
};
struct AnyUserPartyAllDeadEvent : QVEvent<AnyUserPartyAllDeadEvent, const Models::Battle::User*> {
  PARAMETERS(User)
};
// The last of a party who still stands was hurt.
struct AnyUserPinchEvent : QVEvent<AnyUserPinchEvent, const Models::Battle::User*, QV::Battle::PartyMemberPtr, float> {
  PARAMETERS(User, Member, PreviousHPRate)
};
struct AnyUserDisconnectedEvent : QVEvent<AnyUserDisconnectedEvent, const Models::Battle::User*> {
  PARAMETERS(User)
};

// The enemies of one spawner, those that live and those to come: for the camera, and for the bosses' bars.
struct MapTriggerLookAt : QVEvent<MapTriggerLookAt, std::vector<Ref<Actor>>, Observable<Ref<Actor>>> {
  PARAMETERS(SpawnedEnemies, WillSpawnAsObservable)
};
struct MapTriggerShowStatusUI : QVEvent<MapTriggerShowStatusUI, std::vector<Ref<Actor>>, Observable<Ref<Actor>>> {
  PARAMETERS(SpawnedEnemies, WillSpawnAsObservable)
};

}  // namespace Radez::QV::Events::Maps
