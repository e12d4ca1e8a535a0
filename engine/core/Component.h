#pragma once
// What a behaviour of the game derives from. A component sits on a scene object; the engine calls it when something happens to that.
#include "engine/core/FrameLoop.h"
#include "engine/core/Registry.h"
#include "engine/maths/Vectors.h"

namespace Engine {

class Collider;
class SceneObject;
class Transform;

class Component : public Object {
  FIELDS(Component, (bool, isEnabled, true))

public:
  // --- What the engine calls. A derived class calls its base's callback first. ---
  virtual void OnCreated() {}  // once, when the object is first active; all references are set by then
  virtual void OnEnabled() {}  // each time the component starts being enabled on an active object
  virtual void OnDisabled() {}
  virtual void OnStarted() {}  // once, before its first frame callback; after every OnCreated of its scene
  virtual void OnFrame() {}    // while active and enabled
  virtual void OnLateFrame() {}
  virtual void OnPhysicsStep() {}
  virtual void OnDestroyed() {}  // once, in the sweep at the end of the frame; other objects that go with it can still be used
  virtual void OnAppPaused(bool /*isPaused*/) {}
  // A collider on this object and another one, of which at least one is a trigger and one moves; also while this is disabled.
  virtual void OnTriggerEnter(Collider& /*other*/) {}
  virtual void OnTriggerStay(Collider& /*other*/) {}  // in each later step
  virtual void OnTriggerExit(Collider& /*other*/) {}
  virtual void OnCollisionEnter(Collider& /*other*/, vec3 /*normal*/) {}  // two solid ones; the normal leads from the other to this
  virtual int LateFrameOrder() const { return LateOrder::Followers; }
  // The kind of transform that it works with, if not any: its object gets one.
  virtual const ClassInfo* NeededTransform() const { return nullptr; }

  // --- Its place ---
  SceneObject* Host() const { return host; }
  Engine::Transform* Transform() const;
  const std::string& Name() const override;  // the object's
  void SetName(std::string name) override;
  bool Enabled() const { return isEnabled; }
  void SetEnabled(bool value);
  bool IsActiveAndEnabled() const { return isOn; }
  bool IsLeaving() const { return isLeaving; }  // its destruction was asked for
  const ClassInfo& Class() const { return *info; }

  // --- Streams while the object is active; enabled or not ---
  Observable<Unit> EveryFrame();
  Observable<Unit> EveryLateFrame(int order = LateOrder::Followers);
  Observable<Unit> EveryPhysicsStep();
  Observable<Unit> WhenEnabled();  // of the object
  Observable<Unit> WhenDisabled();
  Observable<Ref<Collider>> WhenTriggerEnter();
  Observable<Ref<Collider>> WhenTriggerStay();
  Observable<Ref<Collider>> WhenTriggerExit();

  // --- Neighbours, by class, base class or interface; disabled ones too ---
  template <class T>
  Ref<T> GetComponent() const;
  template <class T>
  std::vector<Ref<T>> GetComponents() const;
  template <class T>
  Ref<T> GetComponentInParents() const;
  template <class T>
  Ref<T> GetComponentInChildren(bool includeInactive = false) const;
  template <class T>
  std::vector<Ref<T>> GetComponentsInChildren(bool includeInactive = false) const;
  template <class T>
  Ref<T> AddComponent() const;

private:
  friend class SceneObject;
  friend struct World;

  SceneObject* host = nullptr;
  const ClassInfo* info = nullptr;
  bool wasCreated = false;
  bool wasStarted = false;
  bool isOn = false;                  // what the last OnEnabled or OnDisabled said
  bool isLeaving = false;             // its destruction was asked for
  mutable Component* twin = nullptr;  // while it is being copied
};

}  // namespace Engine

#include "engine/core/SceneObject.h"
