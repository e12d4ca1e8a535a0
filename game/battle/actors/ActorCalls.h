#pragma once
// The remote calls of an actor, by who may make them. What another player sends gets through only when it is his to say, and when all its
// numbers are such as a battle has.
#include "engine/net/Rooms.h"
#include "game/battle/actors/Fwd.h"

namespace Radez::QV::ActorCalls {

enum class Right : std::uint8_t {
  Owner,    // what it does: a hero's player, the master for enemies
  Judge,    // what a blow does to it: a hero's player, everybody for enemies
  Anybody,  // what is only heard, or ends something
};
bool Add(std::string_view name, Right right, Engine::RemoteCalls::Caller caller);

// No place, force or time of a battle is larger, and sums of such numbers stay finite.
inline bool IsPossible(float number) { return std::abs(number) <= 1e6f; }

Actor* ActorOf(const Engine::SceneObject* object);  // or none

template <class... Values>
Engine::RemoteCalls::Caller AnswerOf(void (*answer)(Actor&, Values...)) {
  return [answer](const Engine::SceneObject& object, Engine::CallValues values, const Engine::RoomMember&) {
    Actor* actor = ActorOf(&object);
    if (!actor) return false;
    Engine::RemoteCalls::CheckCount(values, sizeof...(Values));
    [&]<std::size_t... index>(std::index_sequence<index...>) {
      answer(*actor, Engine::RemoteCalls::Argument<Values>(values, index)...);
    }(std::index_sequence_for<Values...>());
    return true;
  };
}

}  // namespace Radez::QV::ActorCalls

// To a part of the actor: ACTOR_CALLS(Owner, CharacterAnimation, PlayRPC, PlayAndRotateRPC)
#define ACTOR_CALLS(right, Type, ...)                                           \
  [[maybe_unused]] static const bool HOUSE_JOIN(actorCalls, __COUNTER__) = [] { \
    constexpr auto callersRight = ::Radez::QV::ActorCalls::Right::right;        \
    return (HOUSE_FOR_EACH(HOUSE_ACTOR_CALL, Type, __VA_ARGS__) true);          \
  }();
#define HOUSE_ACTOR_CALL(Type, name) ::Radez::QV::ActorCalls::Add(#name, callersRight, ::Engine::Detail::RemoteCaller<Type>(&Type::name)),

// To whoever has to do with an actor: ACTOR_ANSWERS(Owner, ExitRPC), after a plain function `void ExitRPC(Actor& actor)`.
#define ACTOR_ANSWERS(right, ...) \
  [[maybe_unused]] static const bool HOUSE_JOIN(actorAnswers, __COUNTER__) = (HOUSE_FOR_EACH(HOUSE_ACTOR_ANSWER, right, __VA_ARGS__) true);
#define HOUSE_ACTOR_ANSWER(right, name) \
  ::Radez::QV::ActorCalls::Add(#name, ::Radez::QV::ActorCalls::Right::right, ::Radez::QV::ActorCalls::AnswerOf(&name)),
