#pragma once
// Vectors and rotations by the rules of the game's world: x is right, y up, z forward; angles are degrees; a positive yaw turns
// right, a positive pitch looks down; in a product the right-hand rotation acts first. GLM's functions of the same names follow
// other rules: use these. Zero vectors and zero times are welcome everywhere.
#include <algorithm>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <string>

#include "engine/maths/Fwd.h"

namespace Engine {

namespace Axis {
inline constexpr vec3 Right{1, 0, 0}, Up{0, 1, 0}, Forward{0, 0, 1};
}

// Equal but for what rounding does.
bool Approximately(float a, float b);
bool Same(vec2 a, vec2 b);
bool Same(vec3 a, vec3 b);

// A vector too short to have a direction gives zero.
vec2 Normalized(vec2 v);
vec3 Normalized(vec3 v);
vec2 ClampLength(vec2 v, float longest);
vec3 ClampLength(vec3 v, float longest);

vec3 Project(vec3 v, vec3 onto);
vec3 ProjectOnPlane(vec3 v, vec3 normal);
vec3 Reflect(vec3 v, vec3 normal);  // the normal has length 1

// 0 to 180, and 0 for a vector without a direction.
float Angle(vec2 a, vec2 b);
float Angle(vec3 a, vec3 b);
float Angle(quat a, quat b);
// The shorter way round from one heading to another: above -180, at most 180.
float DeltaAngle(float from, float to);

// Angles are (pitch, yaw, roll): roll acts first, then pitch, then yaw.
quat FromEuler(vec3 degrees);
inline quat FromEuler(float x, float y, float z) { return FromEuler(vec3(x, y, z)); }
// Each from 0 up to 360. Straight up or down, yaw carries the whole turn and roll is 0.
vec3 ToEuler(quat rotation);

quat TurnAbout(vec3 axis, float degrees);
quat TurnBetween(vec3 from, vec3 to);  // the shortest turn
// Looks exactly along `forward`, with its head as near to `up` as that allows.
quat LookRotation(vec3 forward, vec3 up = Axis::Up);
quat RotateTowards(quat from, quat to, float degrees);

// The factor of Lerp and Slerp is kept within 0..1. Slerp goes the shorter way.
template <class T>
T LerpUnclamped(const T& from, const T& to, float factor) {
  return from + (to - from) * factor;
}
template <class T>
T Lerp(const T& from, const T& to, float factor) {
  return LerpUnclamped(from, to, std::clamp(factor, 0.0f, 1.0f));
}
quat Lerp(quat, quat, float) = delete;  // rotations take Slerp
quat Slerp(quat from, quat to, float factor);

// Follows a moving target like a critically damped spring that needs about `smoothTime` seconds. The caller keeps the velocity
// from frame to frame.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maxSpeed, float frameTime);
vec2 SmoothDamp(vec2 current, vec2 target, vec2& velocity, float smoothTime, float maxSpeed, float frameTime);
vec3 SmoothDamp(vec3 current, vec3 target, vec3& velocity, float smoothTime, float maxSpeed, float frameTime);
float SmoothDampAngle(float current, float target, float& velocity, float smoothTime, float maxSpeed, float frameTime);

// "(1.0, 2.0, 3.0)"
std::string ToText(vec2 v);
std::string ToText(vec3 v);

}  // namespace Engine
