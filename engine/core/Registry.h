#pragma once
// Classes that data may name. One line in a class's source file announces it:
//
//   REGISTER(TitlePrepareScreenPresenter)
#include <memory>
#include <typeindex>

#include "engine/core/Fields.h"
#include "engine/core/Object.h"

namespace Engine {

class Component;

struct ClassInfo {
  std::string_view FullName;   // "Radez::QV::UI::CommonPopup"
  std::string_view ShortName;  // "CommonPopup"
  std::type_index Type;
  std::size_t Size;
  std::unique_ptr<Object> (*Create)();
  const RecordType& (*Fields)();
  // Which callbacks the class has, of those that would cost something although they are empty.
  bool HasEnabled = false, HasFrame = false, HasLateFrame = false, HasPhysicsStep = false, HasCollisionEnter = false;
};

template <class T>
const ClassInfo& ClassOf();

namespace Registry {
// Fails at start when two classes have one full name.
bool Add(const ClassInfo& info);
// The classes that may be meant by a name, which can be short or carry some of its namespaces ("Battle::Attack", "Battle.Attack").
std::vector<const ClassInfo*> Find(std::string_view name);
// The one of them whose objects the test accepts. Throws std::runtime_error that says why when it is none, or not one only.
const ClassInfo& Find(std::string_view name, bool (*accepts)(Object&));
const ClassInfo* Find(std::type_index type);
const std::vector<const ClassInfo*>& All();  // in order of full names
template <class T>
const ClassInfo& Find(std::string_view name) {
  return Find(name, [](Object& object) { return dynamic_cast<T*>(&object) != nullptr; });
}
}  // namespace Registry

#define REGISTER(...) \
  [[maybe_unused]] static const bool HOUSE_JOIN(registered, __COUNTER__) = ::Engine::Registry::Add(::Engine::ClassOf<__VA_ARGS__>());
#define HOUSE_JOIN(a, b) HOUSE_JOIN_(a, b)
#define HOUSE_JOIN_(a, b) a##b

namespace Detail {

// A callback counts when the class or one of its bases below Component has it; one that cannot be seen from here is taken to count.
template <class Member>
inline constexpr bool isComponentsOwn = false;
template <class... Arguments>
inline constexpr bool isComponentsOwn<void (Component::*)(Arguments...)> = true;
#define HOUSE_HAS_CALLBACK(name)                    \
  []() -> bool {                                    \
    if constexpr (!std::is_base_of_v<Component, T>) \
      return false;                                 \
    else if constexpr (requires { &T::name; })      \
      return !isComponentsOwn<decltype(&T::name)>;  \
    else                                            \
      return true;                                  \
  }()

constexpr std::string_view WithoutNamespaces(std::string_view name) {
  // The arguments of a template keep theirs.
  const auto template_ = name.find('<');
  const auto colon = name.rfind(':', template_);
  return colon == std::string_view::npos ? name : name.substr(colon + 1);
}

}  // namespace Detail

template <class T>
const ClassInfo& ClassOf() {
  using namespace Detail;
  static const ClassInfo info{
      .FullName = TypeName<T>(),
      .ShortName = WithoutNamespaces(TypeName<T>()),
      .Type = typeid(T),
      .Size = sizeof(T),
      .Create = []() -> std::unique_ptr<Object> { return std::make_unique<T>(); },
      .Fields = &RecordTypeOf<T>,
      .HasEnabled = HOUSE_HAS_CALLBACK(OnEnabled),
      .HasFrame = HOUSE_HAS_CALLBACK(OnFrame),
      .HasLateFrame = HOUSE_HAS_CALLBACK(OnLateFrame),
      .HasPhysicsStep = HOUSE_HAS_CALLBACK(OnPhysicsStep),
      .HasCollisionEnter = HOUSE_HAS_CALLBACK(OnCollisionEnter),
  };
  return info;
}

}  // namespace Engine
