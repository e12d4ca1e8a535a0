/*
 * Names the status types without defining them, so that headers can refer to them without
 * including them.
 */
#pragma once
#include <cstdint>
#include <memory>

namespace Radez::QV {
class Actor;
}

namespace Radez::QV::Battle {

namespace StatusModifiers {
// The definition must keep this same underlying type, or it will not compile.
enum class StatusModifierType : std::uint8_t;
class ActorStatusModifier;
class BaseStatusModifier;
struct StatusModifierBaseSpec;
struct StatusModifierSpec;
}  // namespace StatusModifiers
using StatusModifiers::StatusModifierType;

class ActorStatus;
class ActorStatusController;
class AdditionalStatusController;
struct StatusParameter;
using ActorStatusPtr = std::shared_ptr<ActorStatus>;

}  // namespace Radez::QV::Battle
