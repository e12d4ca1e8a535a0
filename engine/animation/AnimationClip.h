#pragma once
#include "engine/animation/BoneMotion.h"
#include "engine/core/Methods.h"
#include "engine/maths/Curve.h"

namespace Engine {

// Calls a method of the animator's object at a moment of the clip.
struct AnimationEvent {
  FIELDS(AnimationEvent, (float, time), (std::string, method), (MethodArguments, with))
};

enum class AnimatedValue : std::uint8_t { Position, Rotation, Scale, Active, Property };
ENUM_NAMES(AnimatedValue, Position, Rotation, Scale, Active, Property)

// Moves one value of one object below the animator. Rotations are three angles.
struct AnimationChannel {
  FIELDS(AnimationChannel, (std::string, path), (AnimatedValue, value), (std::string, property), (std::vector<Curve>, curves))
};

// Its name is what override controllers know it by. Bones follow the motion of that name in its library, unless `motion` names another;
// then length and looping are the motion's. Root motion is a steady `velocity`, and a way that `travel` draws in x, y and z over time.
class AnimationClip : public Asset {
  FIELDS(AnimationClip, (std::string, name), (Ref<MotionLibrary>, library), (std::string, motion), (float, length, 1), (bool, loops),
         (vec3, velocity), (std::vector<Curve>, travel), (std::vector<AnimationChannel>, channels), (std::vector<AnimationEvent>, events))

public:
  const std::string& Name() const override { return name; }
  void SetName(std::string value) override { name = std::move(value); }
  const BoneMotion* Motion() const;  // or none
  float Length() const { return Motion() ? Motion()->length : length; }
  bool Loops() const { return Motion() ? Motion()->loops : loops; }
  // Of its root between two moments, which are counted in lengths, in units a second.
  vec3 Velocity(float from, float to, bool isLooping) const;
  const std::vector<AnimationChannel>& Channels() const { return channels; }
  const std::vector<AnimationEvent>& Events() const { return events; }  // in order of time
  std::vector<AnimationEvent>& Events() { return events; }
  std::vector<AnimationChannel>& Channels() { return channels; }
  void SetLength(float value) { length = value; }
  void SetLoops(bool value) { loops = value; }
  void SetVelocity(vec3 value) { velocity = value; }
  void SetTravel(std::vector<Curve> value) { travel = std::move(value); }
  void SetMotion(const Ref<MotionLibrary>& from, std::string motionName);

private:
  mutable const BoneMotion* found = nullptr;
};

// Values of components that clips may move, by "Class.name". A class offers them in its source:
//
//   const AnimatedProperty fill("Image.fillAmount", +[](Image& image, float value) { image.SetFillAmount(value); });
class AnimatedProperty {
public:
  template <class T>
  AnimatedProperty(std::string name, void (*set)(T&, float))
      : AnimatedProperty(std::move(name), [set](SceneObject& object, float value) {
          if (const Ref<T> component = object.GetComponent<T>()) set(*component, value);
        }) {}
  using Setter = std::function<void(SceneObject&, float)>;
  AnimatedProperty(std::string name, Setter set);
  static const Setter* Find(std::string_view name);
};

}  // namespace Engine
