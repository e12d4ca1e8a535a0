/*
 * Fills the references between scene objects once the objects of a file stand. Connect takes each
 * wire in turn: without a wanted text it searches below the host for the field's own name,
 * otherwise it tries the path around the host, then around each ancestor, then from the roots. A
 * wire that finds nothing raises no error but comes back as an entry with its file, line and
 * object path.
 */
#include "engine/data/content/Wiring.h"

#include "engine/data/content/ContentReader.h"

namespace Engine {
namespace {

// For "tab.icon" the start moves to the nearest object below the host that is called tab, and icon
// is then sought below that one. When no object bears the first part's name, the start stays where
// it was and the rest is still sought.
bool SetByName(const Wire& wire) {
  SceneObject* from = wire.Host;
  std::string_view name = wire.Field;
  for (auto dot = name.find('.'); dot != std::string_view::npos; dot = name.find('.')) {
    const std::string_view member = name.substr(0, dot);
    FindNearest(*from, [&, top = from](SceneObject& object) {
      if (&object == top || object.Name() != member) return false;
      from = &object;
      return true;
    });
    name.remove_prefix(dot + 1);
  }
  return FindNearest(*from, [&](SceneObject& object) {
    return &object != from && object.Name() == name && SetToObjectOrPart(*wire.Type, wire.Place, object);
  });
}

bool SetByPath(const Wire& wire, const std::vector<SceneObject*>& roots) {
  const auto look = [&](SceneObject& from) {
    return FindNearest(from, [&](SceneObject& object) {
      SceneObject* end = FollowPath(object, wire.Wanted);
      return end && SetToObjectOrPart(*wire.Type, wire.Place, *end);
    });
  };
  // Outward from the host, so that a match close by wins over one of the same path elsewhere.
  for (SceneObject* from = wire.Host; from; from = from->Transform()->Parent() ? from->Transform()->Parent()->Host() : nullptr)
    if (look(*from)) return true;
  return std::ranges::any_of(roots, [&](SceneObject* root) { return look(*root); });
}

}  // namespace

std::string PathOf(const SceneObject* object) {
  if (!object) return "";
  const Transform* parent = object->Transform()->Parent();
  return parent ? PathOf(parent->Host()) + '/' + object->Name() : object->Name();
}

SceneObject* FollowPath(SceneObject& from, std::string_view path) {
  const auto slash = path.find('/');
  if (from.Name() != path.substr(0, slash)) return nullptr;
  if (slash == std::string_view::npos) return &from;
  const Ref<Transform> end = from.Transform()->FindChild(path.substr(slash + 1));
  return end ? end->Host() : nullptr;
}

std::vector<Content::Unwired> Connect(const std::vector<Wire>& wires, const std::vector<SceneObject*>& roots, const std::string& file) {
  std::vector<Content::Unwired> unwired;
  for (const Wire& wire : wires) {
    if (wire.Wanted.empty() ? SetByName(wire) : SetByPath(wire, roots)) continue;
    unwired.push_back({file, wire.Line, PathOf(wire.Host), std::string(wire.Owner->ShortName), wire.Field, wire.Wanted});
  }
  return unwired;
}

}  // namespace Engine
