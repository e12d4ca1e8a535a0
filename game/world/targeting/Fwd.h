/*
 * Lets headers name the targeting types by reference or pointer without including their
 * definitions.
 */
#pragma once

namespace Radez::QV {
class Actor;
}

namespace Radez::QV::Targeting {
class ITargetable;
class Target;
class TargetChaseEffectController;
class Targeter;
class TargetingProperty;
}  // namespace Radez::QV::Targeting

namespace Radez::QV::Battle::Adjusters {
class TargetChaseEffectAdjuster;
}
