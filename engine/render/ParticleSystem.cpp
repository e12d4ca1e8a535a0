/*
 * Moves particles by the clock and turns them into quads, ribbons or meshes for the frame's
 * picture. Created systems stand in one shared list, which a late hook steps and a drawing hook
 * writes while the screen is shown. A step ages and moves what flies, drops what has ended and
 * then emits by burst and rate. For drawing, See turns each particle into place, axes and colour
 * in the world, and one of three writers lays that out. Particles are kept in world or object
 * space by staysInWorld, on which Emit, Simulate and See must agree.
 */
#include "engine/render/ParticleSystem.h"

#include <random>

#include "engine/core/Single.h"
#include "engine/core/Transform.h"
#include "engine/render/Camera.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Texture.h"

namespace Engine {

REGISTER(ParticleSystem)

namespace {

constexpr int mostOfAnySystem = 10'000;  // particles, whatever its settings say

// Owns none of them: a system stays listed while disabled, and OnDestroyed must take it out before
// a hook runs again.
struct Systems {
  std::vector<ParticleSystem*> all;
};

// Particles have chance of their own, so that one spark more does not change how a seeded battle goes.
struct Whim {
  std::minstd_rand numbers;
};

float DrawBetween(float a, float b) {
  return glm::mix(a, b, static_cast<float>(Single<Whim>().numbers()) / static_cast<float>(std::minstd_rand::max()));
}

float Draw(const ParticleSystem::Span& span) { return DrawBetween(span.From, span.To); }

// The root spreads points evenly over the area: a draw of 0.25 lands at half the radius, within
// which lies a quarter of the disc.
vec2 DrawInCircle() {
  const float angle = glm::radians(DrawBetween(0, 360));
  return vec2(std::sin(angle), std::cos(angle)) * std::sqrt(DrawBetween(0, 1));
}

// Values 0, 1, 0.5 at part 0.75 give place 1.5, so 0.75. Both indices stop at the last value, so
// part 1 reads nothing beyond it.
float Along(const ParticleSystem::Course& course, float part) {
  if (course.empty()) return 1;
  const float place = part * static_cast<float>(course.size() - 1);
  const auto before = std::min(static_cast<std::size_t>(place), course.size() - 1);
  return glm::mix(course[before], course[std::min(before + 1, course.size() - 1)], place - static_cast<float>(before));
}

float ScaleOf(const Transform& transform) { return glm::length(vec3(transform.LocalToWorld()[0])); }

glm::mat3 TurnedBy(vec3 axis, float degrees) { return glm::mat3_cast(glm::angleAxis(glm::radians(degrees), axis)); }

// Each a golden angle further round, so that even a few spread to all sides.
float NextAngle(std::uint16_t& emitted) { return 137.5f * static_cast<float>(emitted++) + DrawBetween(-12.0f, 12.0f); }

// What particles without a picture of their own look like.
class SoftSpot {
public:
  SoftSpot() : texture(set->Add(std::make_unique<Texture>())) {
    constexpr int side = 32;
    texture->SetPixelsLater(side, side, [] {
      Pixels pixels{side, side, std::vector<std::uint8_t>(4 * side * side, 255)};
      for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
          const float distance = glm::length(vec2(x + 0.5f, y + 0.5f) / (side / 2.0f) - 1.0f);
          // Corners lie farther than 1 from the centre; without the max, a negative base under the
          // power 1.5 would give NaN.
          pixels.bytes[4 * (y * side + x) + 3] = static_cast<std::uint8_t>(255 * std::pow(std::max(0.0f, 1 - distance), 1.5f));
        }
      return pixels;
    });
  }
  TextureId Id() const { return texture->Id(); }

private:
  std::shared_ptr<AssetSet> set = std::make_shared<AssetSet>();
  Ref<Texture> texture;
};

const FrameLoop::Hook stepHook(
    Phase::Late,
    [] {
      auto& systems = Single<Systems>().all;
      for (std::size_t i = 0; i < systems.size(); ++i) systems[i]->Step();
    },
    100);
const FrameLoop::Hook writeHook(
    Phase::Drawing,
    [] {
      if (!Screen::IsShown()) return;
      for (ParticleSystem* system : Single<Systems>().all)
        if (system->IsActiveAndEnabled()) system->Write(Single<Picture>());
    },
    10);

}  // namespace

template <class Action>
void ParticleSystem::ForAll(Action action) {
  for (const Ref<ParticleSystem>& system : GetComponentsInChildren<ParticleSystem>(IncludeInactive)) action(*system);
}

void ParticleSystem::OnCreated() { Single<Systems>().all.push_back(this); }
void ParticleSystem::OnDestroyed() { std::erase(Single<Systems>().all, this); }

void ParticleSystem::OnEnabled() {
  if (playOnActivation) Restart();
}

// Leaves flying particles alone and returns the system to the clock after Advance. With a delay of
// 2, age starts at -2 and nothing is emitted until it passes 0.
void ParticleSystem::Restart() {
  age = -delay;
  owed = 0;
  hasBurst = isByHand = false;
  isEmitting = true;
}

void ParticleSystem::OnDisabled() {
  particles.clear();
  isEmitting = false;
}

void ParticleSystem::Play() {
  ForAll([](ParticleSystem& system) { system.Restart(); });
}

void ParticleSystem::Stop() {
  ForAll([](ParticleSystem& system) { system.isEmitting = false; });
}

void ParticleSystem::Clear() {
  ForAll([](ParticleSystem& system) { system.particles.clear(); });
}

// A system counts as alive during its delay, and a looping one until it is stopped or disabled.
bool ParticleSystem::IsAlive(bool withChildren) const {
  if (isEmitting || !particles.empty()) return true;
  if (!withChildren) return false;
  for (const Ref<ParticleSystem>& system : GetComponentsInChildren<ParticleSystem>())
    if (system.Get() != this && system->IsAlive(false)) return true;
  return false;
}

void ParticleSystem::Advance(float seconds, bool withChildren) {
  const auto advance = [seconds](ParticleSystem& system) {
    system.isByHand = true;
    // In short steps, so that what is emitted on the way is spread along it.
    constexpr float step = 1.0f / 30;
    // 0.05 seconds become steps of 0.033 and 0.017, each then scaled by simulationSpeed. With 0
    // seconds nothing moves, yet the clock lets go of the system.
    for (float left = seconds; left > 0; left -= step) system.Simulate(std::min(left, step) * system.simulationSpeed);
  };
  if (withChildren)
    ForAll(advance);
  else
    advance(*this);
}

void ParticleSystem::Step() {
  if (isByHand || !IsActiveAndEnabled()) return;
  const float time = (usesRealTime ? Clock::RealFrameTime() : Clock::FrameTime()) * simulationSpeed;
  if (time > 0) Simulate(time);
}

void ParticleSystem::Emit() {
  // At the limit a particle is dropped, not put off: the callers count it as emitted all the same.
  if (static_cast<int>(particles.size()) >= std::min(mostParticles, mostOfAnySystem)) return;
  vec3 place(0), direction = Axis::Up;
  switch (shape) {
    case EmissionShape::Point: break;
    case EmissionShape::Sphere: {
      // Steps of 0.414 spread successive particles over the height. This must come before
      // NextAngle raises emitted, so that both use one number. With emitted 1 and a draw of 0.05
      // the height is 2 * 0.464 - 1 = -0.072.
      const float height = 2 * glm::fract(0.414f * static_cast<float>(emitted) + DrawBetween(0.0f, 0.1f)) - 1;
      direction = TurnedBy(Axis::Up, NextAngle(emitted)) * vec3(0, height, std::sqrt(1 - height * height));
      place = direction * radius * DrawBetween(0, 1);
      break;
    }
    case EmissionShape::Circle: {
      const vec2 spot = DrawInCircle();
      place = vec3(spot, 0) * radius;
      direction = Normalized(vec3(spot, 0));
      break;
    }
    case EmissionShape::Cone: {
      const vec2 spot = DrawInCircle();
      place = vec3(spot.x, 0, spot.y) * radius;
      // The slant grows outwards: at an angle of 45, a particle from the rim leaves at 45 degrees,
      // one from half the radius at about 27. The limit keeps the tangent from blowing up at 90.
      direction = Normalized(vec3(spot.x, 0, spot.y) * std::tan(glm::radians(std::min(angle, 89.0f))) + Axis::Up);
      break;
    }
    case EmissionShape::Line: place = vec3(DrawBetween(-radius, radius), 0, 0); break;
    case EmissionShape::Ring: {
      direction = TurnedBy(Axis::Up, NextAngle(emitted)) * Axis::Forward;
      place = direction * radius;
      break;
    }
    case EmissionShape::Disc: {
      const vec2 spot = DrawInCircle();
      place = vec3(spot.x, 0, spot.y) * radius;
      break;
    }
  }
  const auto& transform = *Transform();
  // What stays in the world takes the object's scale into its speed and size here. The rest keeps
  // local values, which See scales later; doing both would count the scale twice.
  const float scale = staysInWorld ? ScaleOf(transform) : 1;
  if (staysInWorld) {
    place = transform.PointToWorld(place);
    direction = transform.DirectionToWorld(direction);
  }
  // The floor on life keeps See from dividing by 0 and the remainder in Simulate from becoming
  // NaN.
  particles.push_back({.position = place,
                       .velocity = direction * Draw(speed) * scale,
                       .age = 0,
                       .life = std::max(Draw(lifetime), 0.01f),
                       .size = Draw(size) * scale,
                       .angle = Draw(startAngle),
                       .spin = Draw(spin),
                       .turn = transform.Rotation()});
}

void ParticleSystem::Simulate(float seconds) {
  if (!particles.empty()) {
    const vec3 fall = gravity * seconds * (staysInWorld ? ScaleOf(*Transform()) : 1);
    const vec3 centre = staysInWorld ? Transform()->Position() : vec3(0);
    const glm::mat3 round = TurnedBy(Axis::Up, orbit * seconds);
    // Exponential decay makes drag alone independent of the step length: two half seconds slow a
    // particle as one whole second does.
    const float keptSpeed = std::exp(-drag * seconds), keptSpin = std::exp(-spinDrag * seconds);
    for (Particle& particle : particles) {
      particle.age += seconds;
      // The wrap comes before the erasing below, so a held particle stays: age 1.1 of life 1
      // becomes 0.1. After Stop it lives out its current life and goes.
      if (isHeld && loop && isEmitting) particle.age = std::fmod(particle.age, particle.life);
      particle.velocity = (particle.velocity + fall) * keptSpeed;
      particle.position += particle.velocity * seconds;
      if (orbit != 0) particle.position = centre + round * (particle.position - centre);
      particle.spin *= keptSpin;
      particle.angle += particle.spin * seconds;
    }
    // Leaves only ages below life, so See's part stays under 1 and WriteQuads picks no tile past
    // the last.
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life; });
  }
  if (!isEmitting) return;
  age += seconds;
  if (age <= 0) return;
  // The flag is set even if the burst is skipped, so it is tried once a round. Held particles
  // outlive the round and would pile up if they burst into a system that still has some.
  if (!std::exchange(hasBurst, true) && (!isHeld || particles.empty()))
    for (int i = 0; i < std::min(burst, mostOfAnySystem); ++i) Emit();
  if (age >= duration) {
    if (loop) {
      // The excess carries over: age 1.02 of duration 1 starts the next round at 0.02. The floor
      // avoids a remainder by 0.
      age = std::fmod(age, std::max(duration, 0.01f));
      hasBurst = burst == 0;
    } else {
      isEmitting = false;
    }
  }
  // Two at one place would leave a ribbon without a direction there.
  const int mostAtOnce = facing == ParticleFacing::Ribbon ? 1 : mostOfAnySystem;
  // The fraction carries on: a rate of 100 over 0.025 seconds owes 2.5, emits two and keeps 0.5.
  // The cap discards any backlog beyond it. This still runs in the step that ends the emission.
  for (owed = std::min<float>(owed + rate * seconds, mostAtOnce); owed >= 1; --owed) Emit();
}

ParticleSystem::Seen ParticleSystem::See(const Particle& particle, const Lens& lens) const {
  const glm::mat3& eye = lens.eye;
  const float part = particle.age / particle.life;
  Seen seen{.position = particle.position, .axes = eye, .colour = LerpUnclamped(startColor, endColor, part), .part = part};
  seen.colour.a *= Along(opacity, part);
  const float wide = Along(widening, part);
  vec3 extent = proportions * vec3(wide, Along(heightening, part), wide) * particle.size * Along(growth, part);
  if (shrinks) extent *= 1 - part * part;

  vec3 velocity = particle.velocity;
  glm::mat3 object = glm::mat3_cast(particle.turn);
  float scale = 1;
  // A w of 1 adds the object's position, a w of 0 leaves it out of the velocity. The object matrix
  // already holds the scale, so the Object case below does not multiply by it.
  if (!staysInWorld) {
    const mat4& toWorld = Transform()->LocalToWorld();
    scale = ScaleOf(*Transform());
    seen.position = toWorld * vec4(particle.position, 1);
    velocity = toWorld * vec4(velocity, 0);
    object = glm::mat3(toWorld);
  }
  seen.position -= eye[2] * nearer * ScaleOf(*Transform());
  // With a clearance of 2, a particle keeps its full alpha at depth 2, has half at 1.5 and none at
  // 1 or nearer.
  if (lens.clearance > 0) seen.colour.a *= std::clamp(2 * glm::dot(seen.position - lens.position, eye[2]) / lens.clearance - 1, 0.0f, 1.0f);

  switch (facing) {
    case ParticleFacing::Camera:
    case ParticleFacing::Ribbon:
      // One that stands still or flies straight at the camera has no direction across the view, so
      // it spins by its angle instead.
      if (const vec3 way = Normalized(ProjectOnPlane(velocity, eye[2])); stretch > 0 && way != vec3(0)) {
        seen.axes = glm::mat3(glm::cross(way, eye[2]), way, eye[2]) * scale;
        // Dividing by the scale makes the stretch alike at any object size: stretch 0.5 at an
        // unscaled speed of 2 doubles the length.
        extent.y *= 1 + stretch * glm::length(velocity) / ScaleOf(*Transform());
      } else {
        seen.axes = eye * TurnedBy(Axis::Forward, particle.angle) * scale;
      }
      break;
    case ParticleFacing::Upright: seen.axes = glm::mat3(eye[0], Axis::Up, glm::cross(eye[0], Axis::Up)) * scale; break;
    // Quads are built upright in x and y, so they are tipped by 90 degrees.
    case ParticleFacing::Ground: seen.axes = TurnedBy(Axis::Up, particle.angle) * TurnedBy(Axis::Right, mesh ? 0 : 90) * scale; break;
    case ParticleFacing::Object: seen.axes = object * TurnedBy(Axis::Up, particle.angle); break;
    case ParticleFacing::Tumble:
      seen.axes = TurnedBy(Axis::Up, particle.angle * 0.7f) * TurnedBy(Axis::Right, particle.angle) * scale;
      break;
  }
  for (int axis = 0; axis < 3; ++axis) seen.axes[axis] *= extent[axis];
  return seen;
}

void ParticleSystem::WriteMeshes(Picture& picture, const Lens& lens) const {
  Picture::Item look{.texture = texture ? texture->Id() : 0,
                     .order = sortingOrder,
                     .layer = static_cast<std::uint8_t>(Host()->Layer()),
                     .surface = adds ? Picture::Item::Surface::Add : Picture::Item::Surface::Mix,
                     .shading = Shading::Corners,
                     .lit = false,
                     .isTwoSided = true,
                     .isFogged = false};
  if (material) material->Dress(look);
  for (const Mesh::Shown& part : mesh->Show())
    for (const Particle& particle : particles) {
      const Seen seen = See(particle, lens);
      Picture::Item& item = picture.items.emplace_back(look);
      item.mesh = part.id;
      item.world = mat4(seen.axes);
      item.world[3] = vec4(seen.position, 1);
      item.colour = look.colour * seen.colour;
    }
}

void ParticleSystem::WriteQuads(std::span<Picture::Vertex> corners, const Lens& lens) const {
  const vec2 grid = glm::max(glm::floor(tiles), vec2(1));
  auto next = corners.begin();
  for (const Particle& particle : particles) {
    const Seen seen = See(particle, lens);
    // On a grid of 4 by 2, part 0.6 gives tile 4, the first of the second row. Tiles count from
    // the top while v grows upwards, so its cell is (0, 0).
    const float tile = std::floor(seen.part * grid.x * grid.y);
    const vec2 cell(std::fmod(tile, grid.x), grid.y - 1 - std::floor(tile / grid.x));
    const PackedColour colour = Pack(seen.colour);
    for (const vec2& corner : QuadCorners)
      *next++ = {.position = seen.position + seen.axes * vec3(corner - 0.5f, 0), .uv = (cell + corner) / grid, .colour = colour};
  }
}

// A quad from each particle to the next, and from the youngest to the object. The picture runs along it once; without one it is a plain
// band.
void ParticleSystem::WriteRibbon(std::span<Picture::Vertex> corners, const Lens& lens) const {
  // After emission ends, the point past the last particle falls on that particle and the final
  // quad has no length. Write ensures that there is at least one particle.
  const auto placeOf = [&](std::size_t i) {
    if (i >= particles.size()) return isEmitting ? Transform()->Position() : See(particles.back(), lens).position;
    return See(particles[i], lens).position;
  };
  for (std::size_t i = 0; i <= particles.size(); ++i) {
    const Seen seen = See(particles[std::min(i, particles.size() - 1)], lens);
    const vec3 along = placeOf(i + 1) - placeOf(i == 0 ? 0 : i - 1);
    const vec3 aside = Normalized(glm::cross(along, lens.eye[2])) * glm::length(seen.axes[0]) * 0.5f, place = placeOf(i);
    const float v = 1 - seen.part;
    const Picture::Vertex left{.position = place - aside, .uv = {0, v}, .colour = Pack(seen.colour)};
    const Picture::Vertex right{.position = place + aside, .uv = {1, v}, .colour = left.colour};
    // Each inner point ends one quad and begins the next: with two particles, point 1 fills
    // corners 1 and 2 of the first quad, then 4 and 7, which belong to the second.
    if (i > 0) corners[4 * i - 3] = left, corners[4 * i - 2] = right;
    if (i < particles.size()) corners[4 * i] = left, corners[4 * i + 3] = right;
  }
}

void ParticleSystem::Write(Picture& world) {
  Picture& picture = guest.Choose(*this, world);
  if (particles.empty()) return;
  const int layer = Host()->Layer();
  Lens lens;
  if (!guest.IsOnCanvas()) {
    const auto& cameras = CamerasInOrder();
    // Particles turn to the first camera that sees the layer, even if others show them too.
    // Without one, nothing is written. On a canvas the lens keeps its defaults and nothing fades.
    const auto camera = std::ranges::find_if(cameras, [layer](const Camera* each) { return each->CullingMask() >> layer & 1; });
    if (camera == cameras.end()) return;
    const auto& place = *(*camera)->Transform();
    lens = {.eye = glm::mat3_cast(place.Rotation()), .position = place.Position(), .clearance = (*camera)->Clearance()};
  }
  if (mesh) return WriteMeshes(picture, lens);
  const bool isRibbon = facing == ParticleFacing::Ribbon;
  const TextureId plain = isRibbon ? 0 : Single<SoftSpot>().Id();
  const auto corners = picture.world.Add({.texture = texture ? texture->Id() : plain,
                                          .blend = adds ? Picture::Blend::Add : Picture::Blend::Mix,
                                          .layer = static_cast<std::uint8_t>(layer),
                                          .order = sortingOrder},
                                         particles.size());
  if (isRibbon)
    WriteRibbon(corners, lens);
  else
    WriteQuads(corners, lens);
}

}  // namespace Engine
