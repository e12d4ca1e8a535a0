/*
 * Plain actors for trying out movement, hits and navigation. The hero takes a velocity from the
 * finger and the foe from a path to the hero; both hand it to Walk each frame, which slides along
 * walls and ends in Fall. A blow is a short-lived trigger zone with a tag, which foes and boxes
 * look for when something touches them.
 */
#include "game/battle/trial/TrialActors.h"

#include "engine/audio/Audio.h"
#include "engine/core/NameId.h"
#include "engine/core/Transform.h"
#include "engine/input/Input.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "game/battle/trial/Figure.h"

namespace Radez::QV::Battle::Trial {

REGISTER(Walker)
REGISTER(TrialHero)
REGISTER(TrialFoe)
REGISTER(TrialBox)
REGISTER(TrialSpring)
REGISTER(TrialCamera)
METHODS(Walker, Step, Strike)

namespace {

constexpr std::uint32_t ground = 1u << 15, walls = 1u << 16, solid = ground | walls;
constexpr const char* blow = "Blow";
constexpr float radius = 0.35f, stepHeight = 0.35f;

}  // namespace

void Walker::OnCreated() { animator = BuildFigure(*Host(), clothes, hair); }

// Also false during the blends out of and back to Move, so a new attack has to wait until the last
// one has faded.
bool Walker::IsFree() const { return animator->State().Is(NameId("Move")) && !animator->IsInTransition(); }

void Walker::Step() {
  if (const Ref<SoundSource> feet = GetComponent<SoundSource>()) feet->Play();
}

void Walker::Strike() {
  // It lives for a moment: its touch is the hit.
  const Ref<SceneObject> zone = NewObject("blow");
  zone->SetTag(blow);
  // With the radius of 0.9 the blow reaches from 0.2 to 2 in front of the walker. The zone takes
  // the rotation too, since TrialBox reads the push from its forward direction.
  zone->Transform()->Set(Transform()->Position() + Transform()->Forward() * 1.1f + vec3(0, 0.8f, 0), Transform()->Rotation());
  const Ref<SphereCollider> reach = zone->AddComponent<SphereCollider>();
  reach->SetTrigger(true);
  reach->SetRadius(0.9f);
  zone->AddComponent<Body>();
  Destroy(zone, 0.1);
}

// `falling` is the speed downwards, hence the sign. While it is negative, Fall does not look for a
// floor, which would otherwise catch the walker at once.
void Walker::Throw(float upwards) { falling = -upwards; }

// Call it each frame, also with a zero velocity: the fall and the fading of the run depend on it.
void Walker::Walk(vec3 velocity) {
  animator->SetFloat(NameId("Velocity"), std::min(glm::length(velocity) / speed, 1.0f), 0.08f, Clock::FrameTime());
  vec3 way = velocity * Clock::FrameTime();
  // The first pass goes up to the wall, the second spends the rest along it: with 0.1 to go and
  // 0.04 free, 0.06 is left to slide.
  for (int slide = 0; slide < 2 && way != vec3(0); ++slide) {
    const float length = glm::length(way);
    // The capsule begins 0.35 above the feet, so lower edges do not stop it; the ray in Fall
    // starts at that height and lifts the walker onto them.
    const vec3 direction = way / length, low = Transform()->Position() + vec3(0, stepHeight + radius, 0), high = low + vec3(0, 0.8f, 0);
    Hit hit;
    if (!Physics::CapsuleCast(low, high, radius, direction, length + 0.01f, solid, hit, Triggers::Ignore)) {
      Transform()->SetPosition(Transform()->Position() + way);
      break;
    }
    const float free = std::max(hit.Distance - 0.01f, 0.0f);
    Transform()->SetPosition(Transform()->Position() + direction * free);
    way = ProjectOnPlane(direction * (length - free), Normalized(vec3(hit.Normal.x, 0, hit.Normal.z)));
    way.y = 0;
  }
  if (velocity != vec3(0))
    Transform()->SetRotation(RotateTowards(Transform()->Rotation(), LookRotation(velocity), 720 * Clock::FrameTime()));
  Fall();
}

void Walker::Fall() {
  falling -= Physics::Gravity.y * Clock::FrameTime();
  const vec3 place = Transform()->Position();
  Hit floor;
  const float drop = falling * Clock::FrameTime();
  if (falling >= 0 &&
      Physics::Raycast(place + vec3(0, stepHeight, 0), vec3(0, -1, 0), stepHeight + drop + 0.05f, solid, floor, Triggers::Ignore)) {
    falling = 0;
    Transform()->SetPosition({place.x, floor.Point.y, place.z});
  } else {
    Transform()->SetPosition(place - vec3(0, drop, 0));
  }
}

void TrialHero::OnFrame() {
  constexpr float shortest = 24;
  const Input::Touch& finger = Input::Primary();
  if (finger.WentDown) {
    pressed = finger.Position;
    pressedAt = Clock::RealTime();
    isLed = false;
  }
  const vec2 pull = finger.Position - pressed;
  // Once the pull passes the threshold, the press counts as leading until the next one, so moving
  // back to the start does not make it a tap.
  isLed = isLed || (finger.IsHeld && glm::length(pull) > shortest);
  if (finger.WentUp && !isLed && Clock::RealTime() - pressedAt < 0.4 && IsFree()) animator->CrossFadeInSeconds(NameId("Attack"), 0.05f);
  const bool walks = finger.IsHeld && isLed && IsFree();
  Walk(walks ? Normalized(vec3(pull.x, 0, pull.y)) * Speed() : vec3(0));
}

void TrialFoe::OnStarted() {
  agent = GetComponent<NavAgent>();
  agent->Warp(Transform()->Position());
}

void TrialFoe::OnFrame() {
  const Ref<TrialHero> hero = FindObject<TrialHero>();
  vec3 wish(0);
  if (hero && IsFree()) {
    const vec3 target = hero->Transform()->Position();
    // The agent plans and Walk moves, so the agent must be told where the foe really is. A new
    // path is asked for when the hero is over 0.5 from the last goal, not each frame.
    agent->SetNextPosition(Transform()->Position());
    if (!agent->HasPath() || glm::distance(agent->Destination(), target) > 0.5f) agent->SetDestination(target);
    if (glm::distance(Transform()->Position(), target) > 1.8f) wish = agent->DesiredVelocity();
  }
  Walk(wish);
}

void TrialFoe::OnTriggerEnter(Collider& other) {
  if (other.Host()->Tag() == blow) animator->CrossFadeInSeconds(NameId("Down"), 0.05f);
}

void TrialBox::OnTriggerEnter(Collider& other) {
  if (other.Host()->Tag() != blow) return;
  const vec3 away = Transform()->Position() - other.Transform()->Position();
  velocity = Normalized(vec3(away.x, 0, away.z) + other.Transform()->Forward()) * 6.0f + vec3(0, 5, 0);
  spin = vec3(240, 90, 160);
}

void TrialBox::OnFrame() {
  if (!IsFlying()) return;
  velocity += Physics::Gravity * Clock::FrameTime();
  const vec3 way = velocity * Clock::FrameTime();
  Hit hit;
  // A bounce keeps 45 percent of the speed, so 6 becomes 2.7. The box comes to rest on a fairly
  // level surface alone, so a wall cannot stop it in the air.
  if (Physics::SphereCast(Transform()->Position(), 0.35f, Normalized(way), glm::length(way), solid, hit, Triggers::Ignore)) {
    velocity = Reflect(velocity, hit.Normal) * 0.45f;
    spin *= 0.5f;
    if (glm::length(velocity) < 1.2f && hit.Normal.y > 0.7f) {
      velocity = vec3(0);
      Transform()->SetEuler({0, Transform()->Euler().y, 0});
    }
    return;
  }
  Transform()->SetPosition(Transform()->Position() + way);
  Transform()->SetEuler(Transform()->Euler() + spin * Clock::FrameTime());
}

void TrialSpring::OnTriggerEnter(Collider& other) {
  if (const Ref<Walker> walker = other.GetComponentInParents<Walker>()) walker->Throw(force);
}

void TrialCamera::OnStarted() { Navigation::Bake(ground, walls); }
void TrialCamera::OnDestroyed() { Navigation::Clear(); }

void TrialCamera::OnLateFrame() {
  const Ref<TrialHero> hero = FindObject<TrialHero>();
  if (!hero) return;
  const vec3 wanted = hero->Transform()->Position() + vec3(0, 8.5f, -8);
  // The exponent keeps the pace alike at different frame rates: at 60 frames a second about 10
  // percent of the gap closes each frame.
  Transform()->SetPosition(Lerp(Transform()->Position(), wanted, 1 - std::exp(-6 * Clock::FrameTime())));
  Transform()->SetEuler({45, 0, 0});
}

}  // namespace Radez::QV::Battle::Trial
