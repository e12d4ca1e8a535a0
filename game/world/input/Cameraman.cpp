/*
 * Carries the camera rig toward the values in CameramanAdjusters. Each late frame eases the boom,
 * the pivot, the object's own position and the rig's aim, keeping a velocity for each between
 * frames. The Immediate methods put the same parts in place at once, and TweenDistance changes the
 * wanted distance over time. The aim is worked out from where the rig stands, so it has to come
 * after everything that moves the rig. ThirdPersonViewUtility turns the main camera's axes into
 * directions on the ground.
 */
#include "game/world/input/Cameraman.h"

#include "game/battle/runtime/BattleAdjusters.h"
#include "game/foundation/events/Battle.h"

namespace Radez::QV::InputSystems {
namespace {

// Handed to the damping as its top speed, so that the smooth time alone decides how fast a part
// catches up.
constexpr float anySpeed = std::numeric_limits<float>::infinity();

// Pitch and yaw follow, each the shorter way round; the camera never rolls.
quat FollowAngles(vec3 current, vec2 target, vec2& velocity, float smoothTime) {
  const float frame = Engine::Clock::FrameTime();
  // SetPivotYaw wraps its value at 360, so a target may jump from 350 to 10; the angle damping
  // then turns 20 degrees onward instead of 340 back.
  return Engine::FromEuler(Engine::SmoothDampAngle(current.x, target.x, velocity.x, smoothTime, anySpeed, frame),
                           Engine::SmoothDampAngle(current.y, target.y, velocity.y, smoothTime, anySpeed, frame), 0);
}

// Height is dropped before the length is restored, so a camera that looks steeply down still gives
// a direction of full length.
vec3 Level(vec3 direction) { return Engine::Normalized(vec3(direction.x, 0, direction.z)); }

}  // namespace

REGISTER(Battle::Adjusters::CameramanAdjusters)
REGISTER(Cameraman)

Ref<Battle::Adjusters::CameramanAdjusters> Cameraman::Adjusters() const { return Battle::BattleAdjusters::Instance()->CameramanAdjusters; }

void Cameraman::OnCreated() {
  // Has to stand before the subscription to WhenLoaded below: were the tuning loaded already and
  // the answer immediate, a later switch-off would undo it.
  SetEnabled(false);
  Postman::SceneBroker()
      .Receive<Events::CameraControllers::FocusOn>()
      .Subscribe([this](const Events::CameraControllers::FocusOn& message) { track = message.Focus(); })
      .AddTo(this);
  Battle::BattleAdjusters::WhenLoaded().Subscribe([this] { SetEnabled(true); }).AddTo(this);
}

void Cameraman::OnLateFrame() {
  if (!Battle::BattleAdjusters::Instance()) return;  // the battle is being taken down
  const auto& wanted = *Adjusters();
  const float frame = Engine::Clock::FrameTime();
  // The boom reaches backward along z: a distance of 10 is a local z of -10.
  const float boom = Engine::SmoothDamp(offset->LocalPosition().z, -wanted.Distance(), currentDistanceVelocity, wanted.DistanceSmoothTime(),
                                        anySpeed, frame);
  offset->SetLocalPosition({0, 0, boom});
  pivot->SetLocalRotation(FollowAngles(pivot->LocalEuler(), {wanted.PivotPitch(), wanted.PivotYaw()}, currentPivotRotationVelocity,
                                       wanted.PivotRotationSmoothTime()));
  if (track)
    Transform()->SetPosition(Engine::SmoothDamp(Transform()->Position(), track->Position() + lead, currentTrackingVelocity,
                                                wanted.TrackingSmoothTime(), anySpeed, frame));
  // Comes last because RigTarget measures from the rig's position, which the boom, the pivot and
  // the tracking have just changed.
  rig->SetRotation(FollowAngles(rig->Euler(), vec2(Engine::ToEuler(RigTarget())), currentLookAtVelocity, wanted.LookAtSmoothTime()));
}

quat Cameraman::RigTarget() const {
  const quat atFocus = Engine::LookRotation(forcus->Position() - rig->Position());
  // The yaw stands on the left and so turns about the world's upright axis; the pitch stands on
  // the right and tilts about the rig's own side axis. That way the extra yaw adds no roll.
  return Engine::FromEuler(0, Adjusters()->AddRigYaw(), 0) * atFocus * Engine::FromEuler(Adjusters()->AddRigPitch(), 0, 0);
}

// Flags may be combined: 9 sets the boom and then the aim. The aim stays last here too, for it
// depends on the other three.
void Cameraman::UpdateImmediate(unsigned flags) {
  if (HasFlag(flags, OffsetDistance)) UpdateOffsetDistanceImmediate();
  if (HasFlag(flags, PivotDirection)) UpdatePivotDirectionImmediate();
  if (HasFlag(flags, TrackPosition)) UpdateTrackPositionImmediate();
  if (HasFlag(flags, RigDirection)) UpdateRigDirectionImmediate();
}

void Cameraman::UpdateOffsetDistanceImmediate(float distance) {
  // The setter raises anything below 0.001, so the boom is placed from the stored value and not
  // from the argument.
  Adjusters()->SetDistance(distance);
  UpdateOffsetDistanceImmediate();
}

void Cameraman::UpdateOffsetDistanceImmediate() { offset->SetLocalPosition({0, 0, -Adjusters()->Distance()}); }
void Cameraman::UpdatePivotDirectionImmediate() { pivot->SetLocalEuler({Adjusters()->PivotPitch(), Adjusters()->PivotYaw(), 0}); }
void Cameraman::UpdateRigDirectionImmediate() { rig->SetRotation(RigTarget()); }

void Cameraman::UpdateTrackPositionImmediate() {
  if (track) Transform()->SetPosition(track->Position() + lead);
  // Speed left over from the smoothed following would otherwise carry the camera past its new
  // place in the next frame. It is cleared even when nothing is tracked.
  currentTrackingVelocity = vec3(0);
}

Engine::Tween Cameraman::TweenDistance(float from, float to, Seconds duration) {
  // Moves the wanted distance and not the boom, which goes on following with its own smoothing.
  // From 10 to 4, a progress of 0.5 asks for 7.
  const auto setDistance = [this, from, to](float progress) { Adjusters()->SetDistance(Engine::Lerp(from, to, progress)); };
  return Engine::Animate([] { return 0.0f; }, setDistance, 1.0f, duration).BoundTo(this);
}

vec3 ThirdPersonViewUtility::Forward() { return Level(Engine::Camera::Main()->Transform()->Forward()); }
vec3 ThirdPersonViewUtility::Right() { return Level(Engine::Camera::Main()->Transform()->Right()); }

}  // namespace Radez::QV::InputSystems
