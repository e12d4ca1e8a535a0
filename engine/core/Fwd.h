/*
 * Names core types so that headers can mention them without including their definitions.
 */
#pragma once
#include "engine/maths/Fwd.h"

namespace Engine {
class Asset;
class AssetSet;
class Component;
class Object;
class Scene;
class SceneObject;
class Transform;
struct ClassInfo;
template <class T>
class Ref;
template <class T>
class Operation;
}  // namespace Engine
