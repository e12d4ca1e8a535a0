// For a script that plays several games at once and compares what they tell.
#include <iostream>

#include "driver/Road.h"
#include "engine/net/Rooms.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/runtime/BattleDrops.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/status/ActorStatus.h"
#include "game/coop/rooms/RoomProtocol.h"

namespace Radez::QV::Roads {
namespace {

// Joins the descriptions with single spaces; an empty range gives an empty text. The describe
// function must return a std::string, because a plain literal is added in front of it.
template <class Range, class Describe>
std::string Listed(const Range& range, Describe describe) {
  std::string list;
  for (const auto& each : range) list += (list.empty() ? "" : " ") + describe(each);
  return list;
}

std::string TellRoom() { return Engine::RoomService::Get().RoomName(); }

// "3:host 5 4:away": their accounts; who is away is in a battle, or its result.
std::string TellMembers() {
  // Both marks can stand together: a host who is not waiting in the room reads "3:host:away".
  return Listed(Engine::RoomService::Get().Members(), [](const Engine::RoomMemberPtr& member) {
    const bool isAway = Coop::MemberInfo::Of(*member).Progress != Coop::UserRoomProgressType::Waiting;
    return member->AccountId() + (member->IsMaster() ? ":host" : "") + (isAway ? ":away" : "");
  });
}

// "100002:40/90": those who are on the field, with their life.
std::string TellEnemies() {
  // The map sorts by ViewId, so the text does not depend on the order in which a game holds its
  // enemies, and the texts of several games can be compared. Two enemies with the same ViewId
  // would leave one entry.
  std::map<std::int32_t, Battle::ActorStatusPtr> enemies;
  for (const Ref<Actor>& enemy : Battle::Environment::Instance().Enemies()) enemies[enemy->ViewId()] = enemy->Status();
  return Listed(enemies,
                [](const auto& each) { return Engine::Format("{0}:{1}/{2}", each.first, each.second->RemainHP(), each.second->HP()); });
}

std::string TellOutcome() {
  const Ref<Battle::BattleManager> battle = Battle::BattleManager::Instance();
  // The win is asked first, so "lost" means that the map is finished without one, and "open" that
  // it still goes on.
  if (!battle->IsWin()) return battle->IsMapFinished().Value() ? "lost" : "open";
  const Battle::BattleResult& yield = Battle::Environment::Instance().Drops().Result();
  // Each source is followed by its display types: source 7 with types 1 and 2, then source 8 with
  // type 3, reads "7:1 2 8:3".
  const std::string treasures = Listed(yield.TreasureSourceIDs, [](std::uint16_t source) {
    return std::to_string(source) + ':' +
           Listed(Battle::BattleDrops::GetDisplayTypeByTreasure(source), [](int type) { return std::to_string(type); });
  });
  return Engine::Format("won in {0} s: {1} gold, {2} mana, treasures {3}", yield.ClearTime, yield.Gold, yield.Mana, treasures);
}

const Step server("server", [](Driver& driver, const Words& words) { driver.PlayOn(words[0], words.Text(1)); });
const Step speed("speed", [](Driver& driver, const Words& words) { driver.SetSpeed(words.Number(0)); });

// A party that is wiped out pays to go on, unless the others end the battle first.
const Step getUp("get-up", [](Driver& driver, const Words&) {
  // The button is tapped whenever a finger gets at it, and the state is asked after that in the
  // same pass. The finished map must end the wait too, since a party may then stay down for good.
  driver.WaitUntil("the party on its feet", [&driver] {
    if (const Sight::Touch touch = Sight::FindTouch("respawnButton"); touch.Point) driver.Tap(*touch.Point);
    return Battle::BattleManager::Instance()->IsMapFinished().Value() || !Battle::Environment::Instance().MyParty()->IsAllDead();
  });
});

const Step tell("tell", [](Driver&, const Words& words) {
  static const std::map<std::string, std::string (*)()> subjects = {
      {"room", TellRoom}, {"members", TellMembers}, {"enemies", TellEnemies}, {"outcome", TellOutcome}};
  // Checked beforehand so that an unknown subject fails as a Mishap, not as the out_of_range that
  // at() would throw.
  if (!subjects.contains(words[0])) throw Mishap("there is nothing to tell of that");
  std::cout << subjects.at(words[0])() << '\n';
});

}  // namespace
}  // namespace Radez::QV::Roads
