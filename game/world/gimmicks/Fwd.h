/*
 * Declares the gimmick classes by name, so that headers can refer to them through pointers and
 * references without including their definitions.
 */
#pragma once

namespace Radez::QV {
class Actor;
}

namespace Radez::QV::Maps::Gimmicks {
class GimmickArchive;
class GimmickBehavior;
class GimmickBehaviorBreakable;
class GimmickBehaviorEnemyGroup;
class GimmickBehaviorEnemySpawner;
class GimmickBehaviorPlayer;
class GimmickBehaviorSpring;
class GimmickBehaviorSwitch;
class GimmickBehaviorTreasure;
class GimmickBehaviorWall;
class GimmickBuilder;
}  // namespace Radez::QV::Maps::Gimmicks
