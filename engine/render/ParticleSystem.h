#pragma once
// Effects of many small pictures that fly, turn and fade. They live and end by the clock, with or without a window, since pools wait
// for their end.
#include "engine/render/Renderer.h"

namespace Engine {

// Where they begin, and where to they fly. A circle stands upright, for canvases. A ring lies and they leave it outwards, a disc lies and
// they rise from it.
enum class EmissionShape : std::uint8_t { Point, Sphere, Circle, Cone, Line, Ring, Disc };
ENUM_NAMES(EmissionShape, Point, Sphere, Circle, Cone, Line, Ring, Disc)

enum class ParticleFacing : std::uint8_t {
  Camera,
  Upright,  // turned to the camera about the upright axis only
  Ground,   // flat, whichever way its object leans; a mesh is shaped lying
  Object,   // a mesh is turned as its object is, and spins about its upright axis
  Tumble,   // a mesh spins about all axes
  Ribbon,   // one band through all of them, from the oldest to the object
};
ENUM_NAMES(ParticleFacing, Camera, Upright, Ground, Object, Tumble, Ribbon)

// Sizes, speeds and places grow with the scale of its object.
class ParticleSystem : public Component {
public:
  // Drawn at random between the two.
  struct Span {
    FIELDS(Span, (float, From), (float, To))
  };
  // A factor over a particle's life, by values at even steps from its birth to its end. None: 1.
  using Course = std::vector<float>;

private:
  FIELDS(ParticleSystem,
         // When they come. While it loops, held ones begin their lives anew and no others come.
         (float, duration, 1), (float, delay), (bool, loop, true), (bool, playOnActivation, true), (float, simulationSpeed, 1),
         (bool, usesRealTime), (float, rate, 10), (int, burst), (int, mostParticles, 200), (bool, isHeld), (Span, lifetime, 1, 1),
         // How they move; `orbit` is in degrees a second about the object's upright axis.
         (EmissionShape, shape, EmissionShape::Sphere), (float, radius, 0.1f), (float, angle, 25), (Span, speed, 1, 1), (vec3, gravity),
         (float, drag), (float, orbit), (Span, startAngle, 0, 360), (Span, spin), (float, spinDrag), (bool, staysInWorld, true),
         // How they change; `widening` leaves their height alone.
         (Span, size, 0.2f, 0.2f), (vec3, proportions, 1, 1, 1), (bool, shrinks, true), (Course, growth), (Course, widening),
         (Course, heightening), (float, stretch), (Engine::Colour, startColor, Engine::Colour::White),
         (Engine::Colour, endColor, 1.0f, 1.0f, 1.0f, 0.0f), (Course, opacity),
         // What they are: a mesh, a picture or a soft spot. A picture of several tiles is leafed through once in a life, row by row.
         // They are drawn `nearer` to the camera than they are, so that what they hit does not hide them.
         (Ref<Engine::Mesh>, mesh), (Ref<Engine::Material>, material), (Ref<Engine::Texture>, texture), (vec2, tiles, 1, 1),
         (ParticleFacing, facing), (bool, adds, true), (float, nearer), (int, sortingOrder))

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
  bool PlayOnActivation() const { return playOnActivation; }
  void SetPlayOnActivation(bool value) { playOnActivation = value; }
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
    quat turn;  // of the object when it left
  };
  // A particle as it is seen now, in the world.
  struct Seen {
    vec3 position;
    glm::mat3 axes;  // as long as it is wide, high and deep
    Engine::Colour colour;
    float part;  // of its life
  };
  struct Lens {
    glm::mat3 eye{1};  // the camera's right, up and forward
    vec3 position;
    float clearance = 0;
  };
  void Restart();
  void Simulate(float seconds);
  void Emit();
  Seen See(const Particle& particle, const Lens& lens) const;
  void WriteMeshes(Picture& picture, const Lens& lens) const;
  void WriteQuads(std::span<Picture::Vertex> corners, const Lens& lens) const;
  void WriteRibbon(std::span<Picture::Vertex> corners, const Lens& lens) const;
  template <class Action>
  void ForAll(Action action);

  std::vector<Particle> particles;
  CanvasGuest guest;
  float age = 0;   // below 0 while it waits
  float owed = 0;  // parts of particles since the last one
  std::uint16_t emitted = 0;
  bool isEmitting = false;
  bool hasBurst = false;
  bool isByHand = false;
};

}  // namespace Engine
