#pragma once
// The home town and its creatures.
#include "game/foundation/QVEvent.h"

namespace Radez::QV::Events {

namespace Home {
// Of the scene.
struct IncreasedConstructionCountEvent : QVEvent<IncreasedConstructionCountEvent> {};
}  // namespace Home

namespace ZadezedeSystems {
// Global.
struct PostedZadezedeGather : QVEvent<PostedZadezedeGather, std::uint32_t, std::uint32_t, std::uint16_t> {
  PARAMETERS(Gold, Mana, Count)
};
}  // namespace ZadezedeSystems

}  // namespace Radez::QV::Events
