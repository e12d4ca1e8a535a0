#pragma once
#include "engine/core/Operation.h"
#include "engine/core/SceneObject.h"

namespace Engine {

// Names a loaded scene; it may have gone since.
class Scene {
public:
  Scene() = default;
  explicit Scene(std::int32_t id) : id(id) {}
  bool IsValid() const;
  bool IsLoaded() const;  // all its objects are there and have been created
  const std::string& Name() const;
  std::vector<Ref<SceneObject>> RootObjects() const;  // in file order
  std::int32_t Id() const { return id; }
  friend bool operator==(Scene a, Scene b) { return a.id == b.id; }

private:
  std::int32_t id = 0;
};

// Scenes load beside one another; nothing replaces all of them at once.
namespace Scenes {
Operation<Scene> Load(std::string name);
Operation<Unit> Unload(std::string name);  // one that is not there ends well
Scene Find(std::string_view name);
std::vector<Scene> All();  // in order of loading
// Gets new objects that have no parent, and decides the light. When it goes, the scene loaded last takes over.
Scene Active();
bool SetActive(Scene scene);
bool IsBusy();  // something is being loaded or unloaded
// Unused assets go by themselves; this is for code that wants to say so.
Operation<Unit> DropUnusedAssets();

// Who knows what a scene of a name holds: reads it (on the main thread or behind it) and gives its root objects, not yet in any
// scene. An unknown name ends in an error.
struct Contents {
  std::vector<SceneObject*> Roots;
  std::shared_ptr<AssetSet> Assets;
};
using Reader = std::function<Operation<Contents>(const std::string& name)>;
void SetReader(Reader reader);
}  // namespace Scenes

// A root that no scene takes away.
void KeepAcrossScenes(const Ref<SceneObject>& object);

}  // namespace Engine
