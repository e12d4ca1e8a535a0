/*
 * Names the physics types for headers that need no definitions.
 */
#pragma once

namespace Engine {

class Body;
class BoxCollider;
class CapsuleCollider;
class Collider;
class MeshCollider;
class SphereCollider;
struct Hit;

}  // namespace Engine
