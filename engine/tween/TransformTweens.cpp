/*
 * Builds the tweens of a Transform. Moves, scales and rotations name a getter and a setter, and
 * Animate reads the start when the tween begins. The others hand NewTween functions of their own:
 * LookAtTo finds its end late, TurnBy writes differences, and the shakes turn a share from 0 to 1
 * into offsets about a rest. What these remember between steps lives in the write function, so
 * each tween has its own.
 */
#include "engine/tween/TransformTweens.h"

#include "engine/maths/Random.h"

namespace Engine {

Tween MoveTo(const Ref<Transform>& target, vec3 end, Seconds duration) {
  return Animate<&Transform::Position, &Transform::SetPosition>(target, end, duration);
}
Tween MoveLocalTo(const Ref<Transform>& target, vec3 end, Seconds duration) {
  return Animate<&Transform::LocalPosition, &Transform::SetLocalPosition>(target, end, duration);
}
Tween RotateTo(const Ref<Transform>& target, vec3 degrees, Seconds duration, bool isFullTurn) {
  // A quaternion knows no whole turns: 360 degrees would equal none and nothing would move. Angles
  // as a vector keep them.
  return isFullTurn ? Animate<&Transform::Euler, &Transform::SetEuler>(target, degrees, duration)
                    : Animate<&Transform::Rotation, &Transform::SetRotation>(target, FromEuler(degrees), duration);
}
Tween RotateLocalTo(const Ref<Transform>& target, vec3 degrees, Seconds duration, bool isFullTurn) {
  return isFullTurn ? Animate<&Transform::LocalEuler, &Transform::SetLocalEuler>(target, degrees, duration)
                    : Animate<&Transform::LocalRotation, &Transform::SetLocalRotation>(target, FromEuler(degrees), duration);
}
Tween ScaleTo(const Ref<Transform>& target, vec3 end, Seconds duration) {
  return Animate<&Transform::LocalScale, &Transform::SetLocalScale>(target, end, duration);
}
Tween ScaleTo(const Ref<Transform>& target, float end, Seconds duration) { return ScaleTo(target, vec3(end), duration); }

Tween LookAtTo(const Ref<Transform>& target, vec3 point, Seconds duration) {
  // Where to look is known when the tween begins: the target may have moved by then.
  const auto read = [target, point](Detail::ValueRun::Ends& ends) {
    const vec3 way = point - target->Position();
    // Both ends are set here, so the quat() below merely gives the kind of value. A target that
    // stands on the point has no direction to look in and keeps its rotation.
    ends = {target->Rotation(), Normalized(way) == vec3() ? target->Rotation() : LookRotation(way)};
  };
  return NewTween(Detail::Finder(read), Detail::Writer<quat>([target](quat rotation) { target->SetRotation(rotation); }), quat(), duration)
      .BoundTo(target);
}

Tween TurnBy(const Ref<Transform>& target, vec3 worldAxis, float degrees, Seconds duration) {
  const auto turn = [target, worldAxis, turned = 0.0f](float angle) mutable {
    // The angle is the whole turn so far: steps to 30 and then 45 turn by 30 and by 15. A restart
    // gives a negative share, which takes the turn back.
    const float share = angle - std::exchange(turned, angle);
    target->SetRotation(glm::normalize(TurnAbout(worldAxis, share) * target->Rotation()));
  };
  return NewTween(Detail::Finder([](Detail::ValueRun::Ends&) {}), Detail::Writer<float>(turn), degrees, duration).BoundTo(target);
}

namespace {

// The turning points of a shake, by time from 0 to 1; at both ends it is at rest.
std::vector<vec3> Swings(const Shaking& shaking) {
  // At least 2, so that one swing lies between the two ends at rest. Half a second at 10 swings a
  // second gives 5, thus 6 points.
  const int count = std::max(Floor<int>(shaking.Duration.count() * shaking.Vibrato), 2);
  const vec3 axes = glm::sign(glm::abs(shaking.Strength));
  const auto along = [axes](vec3 direction, vec3 otherwise) {
    const vec3 flat = Normalized(direction * axes);
    return flat == vec3() ? otherwise : flat;
  };
  vec3 direction = along(Random::InUnitSphere(), Normalized(axes));
  std::vector<vec3> swings(static_cast<std::size_t>(count) + 1);
  for (int i = 1; i < count; ++i) {
    // With a count of 5 the swings reach 0.8, 0.6, 0.4 and 0.2 of the strength.
    const float left = shaking.FadesOut ? 1 - static_cast<float>(i) / static_cast<float>(count) : 1;
    swings[static_cast<std::size_t>(i)] = direction * shaking.Strength * left;
    const float stray = Random::Range(-shaking.Randomness, shaking.Randomness);
    // The next swing goes to the other side, astray by up to Randomness, or straight back when
    // nothing of it is left on the axes that have strength.
    direction = along(TurnAbout(Random::InUnitSphere(), stray) * -direction, -direction);
  }
  return swings;
}

template <class Move>
Tween Shake(const Ref<Transform>& target, const Shaking& shaking, Move move) {
  const auto write = [shaking, move, swings = std::vector<vec3>()](float share) mutable {
    if (share >= 1) return move(vec3(0));                        // at rest
    if (swings.empty() || share == 0) swings = Swings(shaking);  // each run has its own
    // An ease may go below 0. With 6 points a share of 0.5 gives 2.5, halfway between points 2 and
    // 3. The cap keeps last + 1 inside the list.
    const float place = std::max(share, 0.0f) * static_cast<float>(swings.size() - 1);
    const auto last = std::min(static_cast<std::size_t>(place), swings.size() - 2);
    vec3 offset = Lerp(swings[last], swings[last + 1], Evaluate(Ease::InOutSine, place - static_cast<float>(last), 1));
    if (shaking.IsSnapping) offset = glm::round(offset);
    move(offset);
  };
  // Linear, since each swing is eased on its own already.
  return NewTween(Detail::Finder([](Detail::ValueRun::Ends&) {}), Detail::Writer<float>(write), 1.0f, shaking.Duration)
      .Ease(Ease::Linear)
      .BoundTo(target);
}

}  // namespace

Tween ShakePosition(const Ref<Transform>& target, const Shaking& shaking) {
  return Shake(target, shaking, [target, rest = std::optional<vec3>()](vec3 offset) mutable {
    // Taken at the first write, so after a delay, and kept: a restart in mid-swing does not shift
    // the rest.
    if (!rest) rest = target->LocalPosition();
    target->SetLocalPosition(*rest + offset);
  });
}
Tween ShakeRotation(const Ref<Transform>& target, const Shaking& shaking) {
  return Shake(target, shaking, [target, rest = std::optional<quat>()](vec3 offset) mutable {
    if (!rest) rest = target->LocalRotation();
    target->SetLocalRotation(*rest * FromEuler(offset));
  });
}

}  // namespace Engine
