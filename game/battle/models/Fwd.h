/*
 * Declares the model classes by name, so that headers can refer to them without including their
 * definitions.
 */
#pragma once

namespace Radez::QV::Battle {
class CharacterModel;
class CharacterSkeleton;
class PoolableModel;
class SimpleShadowCaster;
class SkeletonEffectHolder;
class WeaponModels;
}  // namespace Radez::QV::Battle

namespace Radez::QV::Animations {
class SerializableAnimatorOverrideController;
}

namespace Radez::QV::Mannequin {
class UniqueClipPackage;
}
