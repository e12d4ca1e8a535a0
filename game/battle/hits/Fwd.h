/*
 * Names the types of hits ahead of their definitions, so that headers can hold pointers and
 * references to them without including those.
 */
#pragma once
#include <cstdint>
#include <memory>

namespace Radez::QV::ActorControllers {
struct Hit;
struct HitResult;
}  // namespace Radez::QV::ActorControllers

namespace Radez::QV::Battle {

// The underlying type must match the one in the definition.
enum class HitEffectType : std::uint8_t;
enum class SmashScale : std::uint8_t;

struct AttackMove;
struct HitData;
struct StatusModifier;
using HitDataPtr = std::shared_ptr<const HitData>;

namespace Adjusters {
class ActionSettings;
class BattleCalculatorAdjuster;
class DamageReaction;
class ElementAffinity;
class EnemyRankConfig;
class FeverSettings;
class HitReturn;
class StatusModifierEffectAdjuster;
class StatusModifiers;
}  // namespace Adjusters

}  // namespace Radez::QV::Battle
