#pragma once
// The engine's own book of what lives in the scenes: activity, starts, frame callbacks, destruction. The game never needs it.
#include "engine/core/Asset.h"
#include "engine/core/Scenes.h"

namespace Engine {

struct World {
  static World& Get();
  World();
  ~World();

  // Takes an object with all below it into a scene (or a template's set) and runs what follows from that.
  void Own(SceneObject& root);
  void Enter(SceneObject& root, std::int32_t scene);
  void EnterAll(std::span<SceneObject* const> roots, std::int32_t scene);
  void RefreshActivity(SceneObject& object);
  void Created(Component& component);  // a component came to an active object
  void EnabledChanged(Component& component);
  // The successor goes on where the old one was. What is on its way out may still stand below that.
  void Replace(std::unique_ptr<Component> old, Component& successor);
  void AskToDestroy(SceneObject& object);
  void AskToDestroy(Component& component);
  void AskUnloading();  // for all that stands in scenes that are unloading
  void TellPaused(bool isPaused);

  void StartNew();
  void RunFrameCallbacks();
  void Sweep();

  // Copies a tree without entering it anywhere.
  static SceneObject& Clone(const SceneObject& original);
  static std::unique_ptr<Asset> CloneAsset(const Asset& asset);
  static void DeleteTree(SceneObject& root);

  struct SceneData {
    std::int32_t id;
    std::string name;
    std::vector<Transform*> roots;
    std::vector<std::shared_ptr<AssetSet>> held;
    bool isLoaded = false;
    bool isLeaving = false;
  };
  SceneData* FindScene(std::int32_t id);

  std::vector<std::unique_ptr<SceneData>> scenes;  // the first is that of the objects kept across scenes
  std::int32_t activeScene = 0;
  std::int32_t lastScene = 0;
  int busy = 0;

private:
  struct Buried {
    std::unique_ptr<Object> object;
    std::uint64_t frame;
    bool isOfScene;
  };
  // Objects that are told something. Calls may nest; the memory is kept for the next ones.
  struct Gathering {
    explicit Gathering(World& world);
    ~Gathering();
    World& world;
    std::vector<SceneObject*> objects;
  };
  void TurnOn(const std::vector<SceneObject*>& objects);
  void TurnOff(SceneObject& object);
  void TellCreated(Component& component);
  void Enable(Component& component);
  void Disable(Component& component);
  void LetGo(SceneObject& object);  // with all below it, at the end of the frame
  void Bury();

  std::vector<std::unique_ptr<SceneObject>> objects;
  std::vector<Component*> toStart;
  std::vector<Component*> withFrame;  // in order of creation, with gaps
  std::vector<SceneObject*> leavingObjects;
  std::vector<Component*> leavingComponents;
  std::vector<Buried> graveyard;
  std::vector<std::vector<SceneObject*>> spareLists;
  bool isSweeping = false;

public:
  std::uint64_t treeVersion = 0;  // grows when objects come, go, move in the tree or are switched
  bool keepsUnloaded = false;     // memory of unloaded scenes is kept until the next scene stands
};

}  // namespace Engine
