#pragma once
// Effects of many small pictures that fly, turn and fade. They live and end by the clock, with or without a window, since pools wait
// for their end.
#include "engine/core/Component.h"
#include "engine/maths/Colour.h"
#include "engine/render/Picture.h"
#include "engine/ui/Texture.h"

namespace Engine {

enum class EmissionShape : std::uint8_t { Point, Sphere, Circle, Cone, Line };
ENUM_NAMES(EmissionShape, Point, Sphere, Circle, Cone, Line)

class ParticleSystem : public Component {
public:
  // Drawn at random between the two.
  struct Span {
    FIELDS(Span, (float, From), (float, To))
  };

private:
  FIELDS(ParticleSystem, (float, duration, 1), (bool, loop, true), (bool, playOnActivation, true), (float, simulationSpeed, 1),
         (bool, usesRealTime), (float, rate, 10), (int, burst), (int, mostParticles, 200), (Span, lifetime, 1, 1), (Span, speed, 1, 1),
         (Span, size, 0.2f, 0.2f), (Span, spin), (EmissionShape, shape, EmissionShape::Sphere), (float, radius, 0.1f), (float, angle, 25),
         (vec3, gravity), (float, drag), (bool, staysInWorld, true), (Engine::Colour, startColor, Engine::Colour::White),
         (Engine::Colour, endColor, 1.0f, 1.0f, 1.0f, 0.0f), (bool, shrinks, true), (Ref<Engine::Texture>, texture), (bool, adds, true),
         (float, stretch), (int, sortingOrder))

public:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

  // These act on the systems below it too.
  void Play();
  void Stop();  // no new ones; those that fly live on
  void Clear();
  bool IsAlive(bool withChildren = true) const;  // emitting, or something still flies

  bool IsEmitting() const { return isEmitting; }
  bool Loop() const { return loop; }
  void SetLoop(bool value) { loop = value; }
  float Duration() const { return duration; }
  void SetDuration(float value) { duration = value; }
  float SimulationSpeed() const { return simulationSpeed; }
  void SetSimulationSpeed(float value) { simulationSpeed = value; }
  Engine::Colour StartColor() const { return startColor; }
  void SetStartColor(Engine::Colour value) { startColor = value; }
  // Moves it by hand; from then on only so, until Play.
  void Advance(float seconds, bool withChildren = true);
  int ParticleCount() const { return static_cast<int>(particles.size()); }

  void Write(Picture& picture);
  // Once a frame.
  void Step();

private:
  struct Particle {
    vec3 position, velocity;
    float age, life, size, angle, spin;
  };
  void Simulate(float seconds);
  void Emit();
  void DrawInto(std::span<Picture::Vertex> corners, vec3 right, vec3 up) const;
  template <class Action>
  void ForAll(Action action);

  std::vector<Particle> particles;
  float age = 0;
  float owed = 0;  // parts of particles since the last one
  bool isEmitting = false;
  bool hasBurst = false;
  bool isByHand = false;
};

}  // namespace Engine
