#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Fwd.h"
#include "engine/data/content/Content.h"

namespace Engine {

// A reference that is set by name as soon as all objects of its file stand.
struct Wire {
  const ValueType* Type;
  void* Place;
  SceneObject* Host;       // none in settings
  const ClassInfo* Owner;  // the component or the settings that it belongs to
  const void* Part;        // the very component
  std::string Field;       // "closeButton", "tab.icon" when it lies in a record
  std::string Wanted;      // a name or path; empty: the field's own name
  int Line;
};

// For the content check; replaces what was said of the file before.
void Report(const std::string& file, std::vector<Content::Unwired> unwired);

// Gives what found nothing.
std::vector<Content::Unwired> Connect(const std::vector<Wire>& wires, const std::vector<SceneObject*>& roots, const std::string& file);

std::string PathOf(const SceneObject* object);  // "HomeTopScreen/Footer"; empty for none

// Walks an object and all below it, the nearest first, until the action says that it found what it looks for.
template <class Action>
bool FindNearest(SceneObject& from, Action&& isFound);

// The end of a path that begins with this object's name: "Panel/Buttons/Ok". Null when it leads nowhere.
SceneObject* FollowPath(SceneObject& from, std::string_view path);

}  // namespace Engine

#include "engine/core/Transform.h"

template <class Action>
bool Engine::FindNearest(SceneObject& from, Action&& isFound) {
  std::vector<SceneObject*> found{&from};
  for (std::size_t next = 0; next < found.size(); ++next) {
    if (isFound(*found[next])) return true;
    for (const Transform* child : found[next]->Transform()->Children()) found.push_back(child->Host());
  }
  return false;
}
