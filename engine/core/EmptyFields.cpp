/*
 * Searches the field lists of the components that FindObjects gives for empty references of one
 * class, and names up to five of them. Inner records are searched too, each adding its name to the
 * path.
 */
#include "engine/core/EmptyFields.h"

#include <cxxabi.h>

#include <algorithm>

#include "engine/core/SceneObject.h"
#include "engine/core/Transform.h"

namespace Engine {
namespace {

std::string PlainNameOf(const std::type_info& type) {
  int problem = 0;
  // The demangled name comes from malloc, hence std::free. If demangling fails, the result is an
  // empty string.
  const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &problem), std::free);
  return name ? name.get() : "";
}

void CollectEmpty(const RecordType& record, const void* owner, const std::string& path, std::string_view typeName,
                  std::vector<std::string>& found) {
  // Lists and optionals are not looked into, and references are not followed, so the search cannot
  // run in circles.
  for (const Field& field : record.Fields) {
    const std::string name = path + '.' + std::string(field.Name);
    if (field.Type->Kind == FieldKind::Record)
      CollectEmpty(field.Type->Record(), field.In(owner), name, typeName, found);
    else if (field.Type->Kind == FieldKind::Reference && !field.Type->Get(field.In(owner)) && PlainNameOf(field.Type->Target()) == typeName)
      found.push_back(name);
  }
}

std::string PathTo(const Transform* place) { return (place->Parent() ? PathTo(place->Parent()) + '/' : "") + place->Name(); }

}  // namespace

std::string EmptyFieldsOf(std::string_view typeName) {
  constexpr std::size_t most = 5;
  std::vector<std::string> found;
  for (const Ref<Component>& component : FindObjects<Component>())
    CollectEmpty(component->Class().Fields(), dynamic_cast<const void*>(component.Get()),
                 PathTo(component->Transform()) + ": " + std::string(component->Class().ShortName), typeName, found);
  // Fewer dots mean less nesting: "Screen.button" comes before "Screen.row.button". Equals keep
  // the order in which they were found.
  std::ranges::stable_sort(found, {}, [](const std::string& each) { return std::ranges::count(each, '.'); });
  std::string all;
  for (std::size_t index = 0; index < std::min(found.size(), most); ++index) all += (index > 0 ? ", " : "") + found[index];
  // Of seven finds, five are named and ", ..." stands for the rest.
  return all + (found.size() > most ? ", ..." : "");
}

}  // namespace Engine
