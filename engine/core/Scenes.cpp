/*
 * Loads and unloads scenes beside one another and answers questions about them. A Scene is only an
 * id; its data lies in the World and is looked up anew at each call, so an old handle does no more
 * than become invalid. Load enters an unfinished scene first and fills it when the reader
 * delivers, while Unload marks it as leaving and lets the World clear it. Id 0 is the place of
 * objects that outlive scenes, and does not count as a scene here.
 */
#include "engine/core/Scenes.h"

#include "engine/core/Single.h"
#include "engine/core/Transform.h"
#include "engine/core/World.h"

namespace Engine {
namespace {

struct SceneReader {
  Scenes::Reader reader;
};

// Scenes that are still loading are found too, which makes Load refuse a second load of the same
// name. Leaving ones are not, so a name can be loaded again while its old scene goes.
World::SceneData* FindByName(std::string_view name) {
  for (const auto& scene : World::Get().scenes)
    if (scene->id != 0 && scene->name == name && !scene->isLeaving) return scene.get();
  return nullptr;
}

// The load is over, well or not: the memory of scenes unloaded before it is no longer wanted.
void LoadEnded() {
  World& world = World::Get();
  --world.busy;
  world.keepsUnloaded = false;
}

}  // namespace

// Id 0 has data in the World as well, so it must be ruled out before the look-up.
bool Scene::IsValid() const { return id != 0 && World::Get().FindScene(id); }

bool Scene::IsLoaded() const {
  const World::SceneData* data = id != 0 ? World::Get().FindScene(id) : nullptr;
  return data && data->isLoaded && !data->isLeaving;
}

const std::string& Scene::Name() const {
  static const std::string none;
  const World::SceneData* data = id != 0 ? World::Get().FindScene(id) : nullptr;
  return data ? data->name : none;
}

std::vector<Ref<SceneObject>> Scene::RootObjects() const {
  std::vector<Ref<SceneObject>> roots;
  if (const World::SceneData* data = id != 0 ? World::Get().FindScene(id) : nullptr)
    for (Transform* root : data->roots) roots.emplace_back(root->Host());
  return roots;
}

void Scenes::SetReader(Reader reader) { Single<SceneReader>().reader = std::move(reader); }

Operation<Scene> Scenes::Load(std::string name) {
  Operation<Scene> loading;
  World& world = World::Get();
  const Reader& reader = Single<SceneReader>().reader;
  if (!reader || FindByName(name)) {
    const char* reason = reader ? "is loaded already" : "cannot be read: nobody knows how";
    return Operation<Scene>::Soon([=]() -> Scene { throw std::runtime_error("the scene " + name + " " + reason); });
  }
  ++world.busy;
  // Entered before the reader starts, so the name is taken at once and the order of loading is
  // that of the calls.
  world.scenes.push_back(
      std::make_unique<World::SceneData>(World::SceneData{.id = ++world.lastScene, .name = name, .roots = {}, .held = {}}));
  const std::int32_t id = world.lastScene;
  // The callbacks keep the id and not a pointer, because the list of scenes may have changed by
  // the time they run.
  reader(name).AsObservable().Subscribe(
      [loading, id](const Contents& contents) {
        World& world = World::Get();
        World::SceneData& data = *world.FindScene(id);
        if (contents.Assets) data.held.push_back(contents.Assets);
        // Set before the roots enter, so that parentless objects made by their callbacks have a
        // valid scene to go to.
        if (!Active().IsValid()) world.activeScene = id;
        for (SceneObject* root : contents.Roots) world.Own(*root);
        world.EnterAll(contents.Roots, id);
        // Only now, with all roots entered, does IsLoaded say yes; whoever waits for the operation
        // finds it so.
        data.isLoaded = true;
        LoadEnded();
        loading.Finish(Scene(id));
      },
      [loading, id](const std::exception_ptr& error) {
        // The unfinished entry goes, so the same name can be tried again.
        std::erase_if(World::Get().scenes, [id](const auto& scene) { return scene->id == id; });
        LoadEnded();
        loading.Fail(error);
      });
  return loading;
}

Operation<Unit> Scenes::Unload(std::string name) {
  World& world = World::Get();
  World::SceneData* data = FindByName(name);
  // A scene that is still loading is left alone, and the operation ends well all the same.
  if (!data || !data->isLoaded) return Operation<Unit>::Soon([] { return Unit{}; });
  ++world.busy;
  world.keepsUnloaded = true;
  data->isLeaving = true;
  world.AskUnloading();
  Operation<Unit> unloading;
  // Told in the next frame: by then the destroyed callbacks have run.
  FrameLoop::AtFrameEnd([unloading] {
    DeliverOnMain([unloading] {
      // Lowered only here, so IsBusy holds until the unloading is told as finished.
      --World::Get().busy;
      unloading.Finish(Unit{});
    });
  });
  return unloading;
}

Scene Scenes::Find(std::string_view name) {
  const World::SceneData* data = FindByName(name);
  return data ? Scene(data->id) : Scene();
}

std::vector<Scene> Scenes::All() {
  std::vector<Scene> all;
  for (const auto& scene : World::Get().scenes)
    if (scene->id != 0 && scene->isLoaded && !scene->isLeaving) all.emplace_back(scene->id);
  return all;
}

Scene Scenes::Active() { return Scene(World::Get().activeScene); }

bool Scenes::SetActive(Scene scene) {
  if (!scene.IsLoaded()) return false;
  World::Get().activeScene = scene.Id();
  return true;
}

bool Scenes::IsBusy() { return World::Get().busy > 0; }

Operation<Unit> Scenes::DropUnusedAssets() {
  return Operation<Unit>::Soon([] { return Unit{}; });
}

void KeepAcrossScenes(const Ref<SceneObject>& object) {
  if (object->IsLeaving()) return;
  World& world = World::Get();
  // It goes on living on what came with its scene.
  if (const World::SceneData* scene = world.FindScene(object->Scene().Id()))
    for (const auto& set : scene->held) object->Hold(set);
  object->Transform()->SetParent({});
  // Taken out of the old roots before it joins those of scene 0. An object that stands there
  // already is thus listed once, at the end.
  std::erase(world.FindScene(object->Scene().Id())->roots, object->Transform());
  world.FindScene(0)->roots.push_back(object->Transform());
  world.Enter(*object, 0);
}

}  // namespace Engine
