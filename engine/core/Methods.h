#pragma once
// Methods that data calls by name: an animation at one of its moments, a button when it is clicked. A class lists them in its source:
//
//   METHODS(GrowupAnimatorController, PublishStartEffect, PublishChangeEvolution)
#include "engine/core/Component.h"

namespace Engine {

// What the data gives along. Each parameter of the method takes the one of its kind.
struct MethodArguments {
  FIELDS(MethodArguments, (std::int32_t, number), (float, real), (std::string, text), (Ref<Object>, object))

  template <class T>
  T As() const {
    if constexpr (std::is_floating_point_v<T>)
      return static_cast<T>(real);
    else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
      return static_cast<T>(number);
    else if constexpr (std::is_constructible_v<T, const std::string&>)
      return T(text);
    else
      return object.As<typename Detail::RefTarget<T>::type>();
  }
};

namespace Methods {

// Calls it on each component of the object whose class lists the name; false when none does.
bool Call(SceneObject& object, std::string_view name, const MethodArguments& arguments = {});

using Caller = bool (*)(Component& component, const MethodArguments& arguments);  // false when the component is of another class
bool Add(const std::type_info& type, std::string_view name, Caller caller);

}  // namespace Methods

// A method as a field: content writes "Opening.OnMovieRequested", an object and the name.
struct MethodCall {
  FIELDS(MethodCall, (Ref<SceneObject>, object), (std::string, method))

  void Run() const;  // nothing when the field is empty
};

#define METHODS(Type, ...) \
  [[maybe_unused]] static const bool HOUSE_JOIN(methods, __COUNTER__) = (HOUSE_FOR_EACH(HOUSE_METHOD, Type, __VA_ARGS__) true);
#define HOUSE_METHOD(Type, name) ::Engine::Methods::Add(typeid(Type), #name, &::Engine::Detail::CallMethod<Type, &Type::name>),

namespace Detail {

template <class T, class Result, class Owner, class... Parameters>
void CallWith(T& component, Result (Owner::*method)(Parameters...), const MethodArguments& arguments) {
  (component.*method)(arguments.As<std::decay_t<Parameters>>()...);
}
template <class T, auto method>
bool CallMethod(Component& component, const MethodArguments& arguments) {
  T* owner = dynamic_cast<T*>(&component);
  if (owner) CallWith(*owner, method, arguments);
  return owner;
}

}  // namespace Detail

}  // namespace Engine
