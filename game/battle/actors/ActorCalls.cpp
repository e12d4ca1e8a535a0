/*
 * Puts a check in front of the remote calls that concern an actor. A call from this client goes
 * straight to its handler. One from another member must find an actor, have the right to him and
 * carry possible numbers, and it ends a pending entrance before the handler runs.
 */
#include "game/battle/actors/ActorCalls.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/setup/ActorBuilder.h"

namespace Radez::QV::ActorCalls {
namespace {

// An owner of 0 marks an actor that no player owns, as enemies are: there Judge admits everybody
// and Owner only the master. With owner 3, both admit member 3 alone.
bool HasRight(const Engine::RoomMember& sender, Right right, const Actor& actor) {
  const int owner = actor.View()->OwnerId();
  if (right == Right::Anybody || sender.Id() == owner) return true;
  return owner == 0 && (right == Right::Judge || sender.IsMaster());
}

// NaN and infinity fail as well, since neither compares as within the limit.
bool IsPossibleValue(const Engine::CallValue& value) {
  if (const auto* vector = std::get_if<vec3>(&value)) return IsPossible(vector->x) && IsPossible(vector->y) && IsPossible(vector->z);
  return !std::holds_alternative<float>(value) || IsPossible(std::get<float>(value));
}

}  // namespace

Actor* ActorOf(const Engine::SceneObject* object) { return object ? object->GetComponent<Actor>().Get() : nullptr; }

bool Add(std::string_view name, Right right, Engine::RemoteCalls::Caller caller) {
  using Engine::RemoteCalls::WrongArguments;
  return Engine::RemoteCalls::Add(
      name, [right, caller = std::move(caller)](const Engine::SceneObject& object, const auto& values, const auto& sender) {
        if (!sender.IsLocal()) {
          const Actor* actor = ActorOf(&object);
          if (!actor) return false;
          if (!HasRight(sender, right, *actor)) throw WrongArguments("it is not his to make");
          if (!std::ranges::all_of(values, IsPossibleValue)) throw WrongArguments("it holds a number that cannot be");
          // For the sender he is there already.
          actor->GetComponent<Battle::ActorBuilder>()->FinishEntrance();
        }
        return caller(object, values, sender);
      });
}

}  // namespace Radez::QV::ActorCalls
