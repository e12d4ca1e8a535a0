/*
 * Does the vector, angle and rotation maths in degrees and along the game's axes, on top of GLM.
 * Templates hold the algorithms that the float, vec2 and vec3 overloads share. Rotations build on
 * one another: FromEuler multiplies turns from TurnAbout, LookRotation falls back on TurnBetween,
 * and RotateTowards measures with Angle before it calls Slerp. Nothing is remembered between
 * calls; the state of a SmoothDamp is the velocity its caller passes in.
 */
#include "engine/maths/Vectors.h"

#include <fmt/format.h>

#include <cmath>
#include <glm/gtx/quaternion.hpp>
#include <limits>

namespace Engine {

namespace {

// Shorter vectors have no direction.
constexpr float shortest = 1e-5f;
// Squares below this have lost their digits.
constexpr float smallestSquare = std::numeric_limits<float>::min();

// The tolerance is an absolute distance of 1e-5, compared as squares to save the root. It does not
// grow with the size of the vectors, unlike that of Approximately.
template <class V>
bool IsSame(V a, V b) {
  return glm::dot(a - b, a - b) < shortest * shortest;
}

template <class V>
V ToLengthOne(V v) {
  const float length = glm::length(v);
  return length > shortest ? v / length : V{};
}

template <class V>
V WithLengthUpTo(V v, float longest) {
  const float length = glm::length(v);
  return length > longest ? v * (longest / length) : v;
}

// One step of the damped spring. From rest at 0 towards 10, with smoothTime 1, frameTime 0.5 and
// no effective speed limit, decay is about 0.368, the result 2.63 and the new velocity 7.37.
template <class V>
V Follow(V current, V target, V& velocity, float smoothTime, float maxSpeed, float frameTime) {
  // No time has passed: the velocity stays as it is, so a paused frame does not disturb the
  // motion.
  if (frameTime <= 0) return current;
  smoothTime = std::max(smoothTime, 0.0001f);
  const float rate = 2 / smoothTime;
  const float x = rate * frameTime;
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  // Limiting the distance limits the speed. From here on the spring pulls towards current -
  // distance, which is nearer than the target when the limit applies.
  const V distance = WithLengthUpTo(current - target, maxSpeed * smoothTime);
  const V step = (velocity + rate * distance) * frameTime;
  velocity = (velocity - rate * step) * decay;
  const V result = current - distance + (distance + step) * decay;
  // Positive when the result lies past the target as seen from current. It then stops exactly
  // there, with no velocity left to swing back.
  const bool isBeyond = glm::dot(target - current, result - target) > 0;
  if (!isBeyond) return result;
  velocity = V{};
  return target;
}

// The same heading from 0 up to 360.
float WholeTurn(double radians) {
  const auto degrees = static_cast<float>(glm::degrees(radians));
  const float positive = degrees < 0 ? degrees + 360 : degrees;
  // A tiny negative angle plus 360 rounds to 360 itself as a float, which must come out as 0.
  return positive < 360 ? positive : 0;
}

}  // namespace

bool Approximately(float a, float b) {
  // Keeps the tolerance above 0, or two zeros would fail the strict comparison.
  constexpr float fewSteps = 8 * std::numeric_limits<float>::denorm_min();
  return std::abs(b - a) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), fewSteps);
}

bool Same(vec2 a, vec2 b) { return IsSame(a, b); }
bool Same(vec3 a, vec3 b) { return IsSame(a, b); }
vec2 Normalized(vec2 v) { return ToLengthOne(v); }
vec3 Normalized(vec3 v) { return ToLengthOne(v); }
vec2 ClampLength(vec2 v, float longest) { return WithLengthUpTo(v, longest); }
vec3 ClampLength(vec3 v, float longest) { return WithLengthUpTo(v, longest); }

vec3 Project(vec3 v, vec3 onto) {
  const float square = glm::dot(onto, onto);
  // Dividing by the square makes the length of onto irrelevant: (2, 3, 0) onto (4, 0, 0) gives (2,
  // 0, 0). A zero onto gives zero, so ProjectOnPlane then returns v unchanged.
  return square < smallestSquare ? vec3{} : onto * (glm::dot(v, onto) / square);
}

vec3 ProjectOnPlane(vec3 v, vec3 normal) { return v - Project(v, normal); }

vec3 Reflect(vec3 v, vec3 normal) { return v - normal * (2 * glm::dot(v, normal)); }

float Angle(vec2 a, vec2 b) { return Angle(vec3(a, 0), vec3(b, 0)); }

// By the arc tangent, which is exact for small and flat angles too; in double no length is too great or too small.
float Angle(vec3 a, vec3 b) {
  const glm::dvec3 from = a, to = b;
  return static_cast<float>(glm::degrees(std::atan2(glm::length(glm::cross(from, to)), glm::dot(from, to))));
}

float Angle(quat a, quat b) {
  const glm::dquat turn = glm::conjugate(glm::dquat(a)) * glm::dquat(b);
  // The quaternion holds half the angle. Since q and -q are the same rotation, the absolute w
  // picks the shorter turn, at most 180.
  return static_cast<float>(glm::degrees(2 * std::atan2(glm::length(glm::dvec3(turn.x, turn.y, turn.z)), std::abs(turn.w))));
}

float DeltaAngle(float from, float to) {
  // fmod leaves less than one full turn, so a single correction is enough: from 350 to 10 gives
  // -340, then 20.
  const float delta = std::fmod(to - from, 360.0f);
  return delta > 180 ? delta - 360 : delta <= -180 ? delta + 360 : delta;
}

quat FromEuler(vec3 degrees) {
  return TurnAbout(Axis::Up, degrees.y) * TurnAbout(Axis::Right, degrees.x) * TurnAbout(Axis::Forward, degrees.z);
}

vec3 ToEuler(quat rotation) {
  const glm::dmat3 axes = glm::mat3_cast(glm::normalize(glm::dquat(rotation)));
  const glm::dvec3 &right = axes[0], &up = axes[1], &forward = axes[2];
  const double level = std::hypot(right.y, up.y);  // the cosine of the pitch
  // level is not negative, so pitch stays within 90 degrees of the horizon. Other angles return in
  // an equivalent form: (100, 0, 0) comes back as (80, 180, 180).
  const float pitch = WholeTurn(std::atan2(-forward.y, level));
  // This near to straight up or down, yaw and roll turn about the same axis.
  if (level < 1e-4) return {pitch, WholeTurn(std::atan2(-right.z, right.x)), 0};
  return {pitch, WholeTurn(std::atan2(forward.x, forward.z)), WholeTurn(std::atan2(right.y, up.y))};
}

quat TurnAbout(vec3 axis, float degrees) {
  axis = Normalized(axis);
  return axis == vec3{} ? quat{} : glm::angleAxis(glm::radians(degrees), axis);
}

quat TurnBetween(vec3 from, vec3 to) {
  from = Normalized(from);
  to = Normalized(to);
  // glm::rotation expects vectors of length 1, hence the normalizing above.
  return from == vec3{} || to == vec3{} ? quat{} : glm::rotation(from, to);
}

quat LookRotation(vec3 forward, vec3 up) {
  forward = Normalized(forward);
  if (forward == vec3{}) return {};
  const vec3 right = Normalized(glm::cross(Normalized(up), forward));
  // up is zero or parallel to forward and gives no sideways axis, so the shortest turn decides the
  // roll.
  if (right == vec3{}) return TurnBetween(Axis::Forward, forward);
  return glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward));
}

quat RotateTowards(quat from, quat to, float degrees) {
  const float angle = Angle(from, to);
  // With 90 degrees to go and 30 allowed, the factor is a third. Equal rotations skip the division
  // unless degrees is negative.
  return angle > degrees ? Slerp(from, to, degrees / angle) : to;
}

quat Slerp(quat from, quat to, float factor) { return glm::slerp(from, to, std::clamp(factor, 0.0f, 1.0f)); }

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maxSpeed, float frameTime) {
  return Follow(current, target, velocity, smoothTime, maxSpeed, frameTime);
}
vec2 SmoothDamp(vec2 current, vec2 target, vec2& velocity, float smoothTime, float maxSpeed, float frameTime) {
  return Follow(current, target, velocity, smoothTime, maxSpeed, frameTime);
}
vec3 SmoothDamp(vec3 current, vec3 target, vec3& velocity, float smoothTime, float maxSpeed, float frameTime) {
  return Follow(current, target, velocity, smoothTime, maxSpeed, frameTime);
}
float SmoothDampAngle(float current, float target, float& velocity, float smoothTime, float maxSpeed, float frameTime) {
  // Moves the target to the nearest equivalent heading: from 350 to 10 it aims at 370. The result
  // is not wrapped back below 360.
  return SmoothDamp(current, current + DeltaAngle(current, target), velocity, smoothTime, maxSpeed, frameTime);
}

std::string ToText(vec2 v) { return fmt::format("({:.1f}, {:.1f})", v.x, v.y); }
std::string ToText(vec3 v) { return fmt::format("({:.1f}, {:.1f}, {:.1f})", v.x, v.y, v.z); }

}  // namespace Engine
