/*
 * Converts vectors between the engine's type and Bullet's, component by component, without
 * changing axes or scale.
 */
#pragma once
#include <LinearMath/btVector3.h>

#include "engine/maths/Vectors.h"

namespace Engine {

inline btVector3 ToBullet(vec3 v) { return {v.x, v.y, v.z}; }
inline vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }

}  // namespace Engine
