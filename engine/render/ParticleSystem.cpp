#include "engine/render/ParticleSystem.h"

#include "engine/core/Single.h"
#include "engine/core/Transform.h"
#include "engine/maths/Random.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasMesh.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Texture.h"

namespace Engine {

REGISTER(ParticleSystem)

namespace {

struct Systems {
  std::vector<ParticleSystem*> all;
};

float Draw(const ParticleSystem::Span& span) { return Random::Range(span.From, span.To); }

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

// Shows the particles of its object in their place on the canvas.
class CanvasParticles : public Graphic {
  FIELDS(CanvasParticles)

public:
  void OnCreated() override {
    Graphic::OnCreated();
    SetTakesTouches(false);
  }
  void OnLateFrame() override { Refresh(); }
  int LateFrameOrder() const override { return LateOrder::Followers + 100; }
  std::function<void(CanvasMesh&)> Fill;

protected:
  void BuildMesh(CanvasMesh& mesh) override {
    if (Fill) Fill(mesh);
  }
};
REGISTER(CanvasParticles)

}  // namespace

template <class Action>
void ParticleSystem::ForAll(Action action) {
  for (const Ref<ParticleSystem>& system : GetComponentsInChildren<ParticleSystem>(IncludeInactive)) action(*system);
}

void ParticleSystem::OnCreated() {
  Single<Systems>().all.push_back(this);
  if (!GetComponentInParents<Canvas>()) return;
  const Ref<CanvasParticles> graphic = AddComponent<CanvasParticles>();
  graphic->Fill = [this](CanvasMesh& mesh) {
    if (particles.empty() || !IsActiveAndEnabled()) return;
    DrawInto(
        mesh.Add(texture ? texture->Id() : Single<SoftSpot>().Id(), particles.size(), adds ? Picture::Blend::Add : Picture::Blend::Mix),
        Axis::Right, Axis::Up);
  };
}

void ParticleSystem::OnDestroyed() { std::erase(Single<Systems>().all, this); }

void ParticleSystem::OnEnabled() {
  if (!playOnActivation) return;
  age = owed = 0;
  hasBurst = isByHand = false;
  isEmitting = true;
}

void ParticleSystem::OnDisabled() {
  particles.clear();
  isEmitting = false;
}

void ParticleSystem::Play() {
  ForAll([](ParticleSystem& system) {
    system.age = system.owed = 0;
    system.hasBurst = system.isByHand = false;
    system.isEmitting = true;
  });
}

void ParticleSystem::Stop() {
  ForAll([](ParticleSystem& system) { system.isEmitting = false; });
}

void ParticleSystem::Clear() {
  ForAll([](ParticleSystem& system) { system.particles.clear(); });
}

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
  if (static_cast<int>(particles.size()) >= mostParticles) return;
  vec3 place(0), direction = Axis::Up;
  switch (shape) {
    case EmissionShape::Point: break;
    case EmissionShape::Sphere:
      direction = Normalized(Random::InUnitSphere());
      place = direction * radius * Random::Value();
      break;
    case EmissionShape::Circle: {
      const vec2 spot = Random::InUnitCircle();
      place = vec3(spot, 0) * radius;
      direction = Normalized(vec3(spot, 0));
      break;
    }
    case EmissionShape::Cone: {
      const vec2 spot = Random::InUnitCircle();
      place = vec3(spot.x, 0, spot.y) * radius;
      direction = Normalized(vec3(spot.x, 0, spot.y) * std::tan(glm::radians(std::min(angle, 89.0f))) + Axis::Up);
      break;
    }
    case EmissionShape::Line: place = vec3(Random::Range(-radius, radius), 0, 0); break;
  }
  const auto& transform = *Transform();
  if (staysInWorld) {
    place = transform.PointToWorld(place);
    direction = transform.DirectionToWorld(direction);
  }
  particles.push_back({.position = place,
                       .velocity = direction * Draw(speed),
                       .age = 0,
                       .life = std::max(Draw(lifetime), 0.01f),
                       .size = Draw(size),
                       .angle = Random::Range(0.0f, 360.0f),
                       .spin = Draw(spin)});
}

void ParticleSystem::Simulate(float seconds) {
  for (Particle& particle : particles) {
    particle.age += seconds;
    particle.velocity += gravity * seconds;
    particle.velocity *= std::exp(-drag * seconds);
    particle.position += particle.velocity * seconds;
    particle.angle += particle.spin * seconds;
  }
  std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life; });
  if (!isEmitting) return;
  if (!std::exchange(hasBurst, true))
    for (int i = 0; i < burst; ++i) Emit();
  age += seconds;
  if (age >= duration) {
    if (loop) {
      age = std::fmod(age, std::max(duration, 0.01f));
      hasBurst = burst == 0;
    } else {
      isEmitting = false;
    }
  }
  for (owed += rate * seconds; owed >= 1; --owed) Emit();
}

void ParticleSystem::DrawInto(std::span<Picture::Vertex> corners, vec3 right, vec3 up) const {
  std::size_t next = 0;
  for (const Particle& particle : particles) {
    const float part = particle.age / particle.life;
    const auto mix = [part](float from, float to) { return from + (to - from) * part; };
    const PackedColour colour = Pack(
        Colour(mix(startColor.r, endColor.r), mix(startColor.g, endColor.g), mix(startColor.b, endColor.b), mix(startColor.a, endColor.a)));
    const float half = particle.size * 0.5f * (shrinks ? 1 - part * part : 1);
    const float turn = glm::radians(particle.angle);
    vec3 x = (right * std::cos(turn) + up * std::sin(turn)) * half, y = (up * std::cos(turn) - right * std::sin(turn)) * half;
    if (stretch > 0) {
      // Along the way that it flies.
      const vec3 way = Normalized(right * glm::dot(particle.velocity, right) + up * glm::dot(particle.velocity, up));
      if (way != vec3(0)) {
        y = way * half * (1 + stretch * glm::length(particle.velocity));
        x = Normalized(glm::cross(way, glm::cross(right, up))) * half;
      }
    }
    const vec3 signs[] = {-x - y, -x + y, x + y, x - y};
    static constexpr vec2 uvs[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (int corner = 0; corner < 4; ++corner)
      corners[next++] = {.position = particle.position + signs[corner], .uv = uvs[corner], .colour = colour};
  }
}

void ParticleSystem::Write(Picture& picture) {
  if (particles.empty() || GetComponentInParents<Canvas>()) return;
  const int layer = Host()->Layer();
  const auto& cameras = CamerasInOrder();
  const auto camera = std::ranges::find_if(cameras, [layer](const Camera* each) { return each->CullingMask() >> layer & 1; });
  if (camera == cameras.end()) return;
  const auto corners = picture.world.Add({.texture = texture ? texture->Id() : Single<SoftSpot>().Id(),
                                          .blend = adds ? Picture::Blend::Add : Picture::Blend::Mix,
                                          .layer = static_cast<std::uint8_t>(layer),
                                          .order = sortingOrder},
                                         particles.size());
  const auto& eye = *(*camera)->Transform();
  DrawInto(corners, eye.Right(), eye.Up());
  if (staysInWorld) return;
  const mat4& toWorld = Transform()->LocalToWorld();
  std::size_t next = 0;
  for (const Particle& particle : particles) {
    const vec3 shift = vec3(toWorld * vec4(particle.position, 1)) - particle.position;
    for (int corner = 0; corner < 4; ++corner) corners[next++].position += shift;
  }
}

}  // namespace Engine
