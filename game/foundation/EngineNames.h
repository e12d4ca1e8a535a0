#pragma once
// The engine's words that the whole game uses without saying where they come from.
#include "engine/core/Transform.h"
#include "engine/reactive/Broker.h"
#include "engine/reactive/Property.h"
#include "engine/reactive/Routine.h"

namespace Radez::QV {

using namespace std::chrono_literals;

using Engine::Colour;
using Engine::quat;
using Engine::Seconds;
using Engine::vec2;
using Engine::vec3;

using Engine::Broker;
using Engine::Observable;
using Engine::ReactiveProperty;
using Engine::ReadOnlyProperty;
using Engine::Ref;
using Engine::Routine;
using Engine::SceneObject;
using Engine::Subject;
using Engine::Subscription;
using Engine::Subscriptions;
using Engine::SubscriptionSlot;
using Engine::Unit;

}  // namespace Radez::QV
