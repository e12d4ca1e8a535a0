#pragma once
// The base of all that the engine owns and the game refers to: scene objects, components, assets.
#include <cstdint>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/reactive/Subscription.h"

namespace Engine {

template <class T>
class Observable;
struct Unit;

// Somebody used a reference whose object is gone, or was never there.
class NullReference : public std::runtime_error {
public:
  explicit NullReference(std::string_view type);
};

class Object {
public:
  Object();
  virtual ~Object();
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  virtual const std::string& Name() const { return name; }
  virtual void SetName(std::string value) { name = std::move(value); }
  // Never 0, never used again in a run.
  std::int32_t InstanceId() const { return id; }

  // The subscription ends with this object's life.
  void Tie(const Subscription& subscription);
  // One value, then completion, when the object is destroyed; at once when it has been.
  Observable<Unit> WhenDestroyed();
  // From here on nothing can be tied to it, though callbacks of the same sweep may still use it.
  bool HasEnded() const { return hasEnded; }

private:
  template <class T>
  friend class Ref;
  friend struct ObjectLife;
  struct Ties;

  std::string name;
  std::unique_ptr<Ties> ties;
  std::int32_t id;
  std::uint32_t slot;
  bool hasEnded = false;
};

// The steps of an object's end, for the engine's owners of objects.
struct ObjectLife {
  static void MarkEnded(Object& object) { object.hasEnded = true; }
  static void EndTies(Object& object);  // tied subscriptions, streams that wait for the end
  static void Vanish(Object& object);   // references read as none from now on
};

namespace Detail {

// Without initial values of its own: filling the table at start would touch 48 MB.
struct Slot {
  Object* object;
  std::int32_t id;
  bool isThere;
};
// Where references look their objects up. Zero pages cost nothing until they are used.
inline constexpr std::size_t mostObjects = 1 << 21;
extern Slot slots[mostObjects];

[[noreturn]] void ThrowNullReference(std::string_view type);

}  // namespace Detail

// Refers to an object without owning it, and knows when it is gone. T is an Object, or an interface that components implement.
// Equality and hashing go by identity, also for objects that are gone: ask "is it there?" with the bool test.
template <class T>
class Ref {
public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(U* target) : target(target) {
    if (target) Identify(IdentityOf(target));
  }
  template <class U>
    requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
  Ref(const Ref<U>& other) : target(other.target), slot(other.slot), id(other.id) {}

  explicit operator bool() const { return id != 0 && Detail::slots[slot].id == id && Detail::slots[slot].isThere; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!*this) Detail::ThrowNullReference(TypeNameForErrors());
    return *target;
  }
  // The plain pointer, or null when it is gone.
  T* Get() const { return *this ? target : nullptr; }
  // Also after destruction, while the memory is kept.
  T* EvenDestroyed() const {
    if (id == 0 || Detail::slots[slot].id != id) Detail::ThrowNullReference(TypeNameForErrors());
    return target;
  }
  // None when it is no U.
  template <class U>
  Ref<U> As() const {
    if (!*this) return {};
    return Ref<U>(dynamic_cast<U*>(target));
  }

  // Without types, for fields and lifetimes. The first also answers for destroyed objects whose memory is kept.
  Object* AsObject() const { return id != 0 && Detail::slots[slot].id == id ? Detail::slots[slot].object : nullptr; }
  bool SetObject(Object* object) {
    T* fitting = dynamic_cast<T*>(object);
    if (object && !fitting) return false;
    *this = fitting ? Ref(fitting) : Ref();
    return true;
  }

  std::int32_t InstanceId() const { return id; }

private:
  template <class U>
  friend class Ref;
  template <class U>
  static const Object* IdentityOf(const U* object) {
    if constexpr (std::is_base_of_v<Object, U>)
      return object;
    else
      return dynamic_cast<const Object*>(object);
  }
  void Identify(const Object* object) {
    if (!object) return;
    slot = object->slot;
    id = object->id;
  }
  static std::string_view TypeNameForErrors() {
    std::string_view text = __PRETTY_FUNCTION__;
    const auto start = text.find("T = ") + 4;
    return text.substr(start, text.find_first_of(";]", start) - start);
  }

  T* target = nullptr;
  std::uint32_t slot = 0;
  std::int32_t id = 0;
};

template <class T, class U>
bool operator==(const Ref<T>& a, const Ref<U>& b) {
  return a.InstanceId() == b.InstanceId();
}
template <class T, class U>
  requires std::is_convertible_v<U*, T*>
bool operator==(const Ref<T>& a, U* b) {
  return a == Ref<T>(b);
}

// Asks for the end of a scene object with all below it, of one component, or of an asset. Takes effect at the end of the frame, but
// an asset reads as none at once. Destroying none, or the same object twice, does nothing.
void Destroy(const Ref<Object>& object);
void Destroy(const Ref<Object>& object, double afterSeconds);

}  // namespace Engine

template <class T>
struct std::hash<Engine::Ref<T>> {
  std::size_t operator()(const Engine::Ref<T>& ref) const noexcept { return std::hash<std::int32_t>()(ref.InstanceId()); }
};
