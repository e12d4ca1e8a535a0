/*
 * Keeps a table from method names to callers and runs the fitting ones on an object's components.
 * Add fills it during static initialisation; Call looks the name up, and MethodCall::Run throws
 * when no component took it.
 */
#include "engine/core/Methods.h"

namespace Engine {
namespace {

struct Listed {
  std::type_index type;
  Methods::Caller caller;
};
std::unordered_multimap<std::string_view, Listed>& All() {
  static auto* all = new std::unordered_multimap<std::string_view, Listed>();
  return *all;
}

}  // namespace

bool Methods::Add(const std::type_info& type, std::string_view name, Caller caller) {
  // The key is only a view, so the name's text must outlive the table, as the literals from
  // METHODS do.
  All().emplace(name, Listed{type, caller});
  return true;
}

bool Methods::Call(SceneObject& object, std::string_view name, const MethodArguments& arguments) {
  const auto [first, last] = All().equal_range(name);
  bool wasCalled = false;
  object.ForEachComponent([&](Component& component) {
    // Its own list comes before those of its bases.
    const auto own = std::find_if(first, last, [&](const auto& each) { return each.second.type == component.Class().Type; });
    const auto call = [&](const auto& each) { return each.second.caller(component, arguments); };
    // Without an entry of its own class, callers are tried until one accepts the component.
    if (own != last ? call(*own) : std::any_of(first, last, call)) wasCalled = true;
  });
  return wasCalled;
}

void MethodCall::Run() const {
  if (object && !Methods::Call(*object, method))
    throw std::logic_error(object->Name() + " has no component whose class lists the method " + method);
}

}  // namespace Engine
