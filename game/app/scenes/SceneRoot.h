#pragma once
#include "game/app/scenes/ISceneArgument.h"
#include "game/app/scenes/ScreenChanger.h"

namespace Radez::QV::UI {
class SceneModelBase;
}

namespace Radez::QV::SceneManagements {

struct SceneData;

// Stands on the root object of every scene that can be the current one; that object bears the scene's name.
class SceneRoot : public Engine::Component {
  FIELDS(SceneRoot, (std::vector<Ref<ScreenPresenterBase>>, screens), (Ref<UI::SceneModelBase>, sceneModel))

public:
  // The header and the footer as the scene wants them, then the model.
  void InitializeSceneRoot(const SceneData& data);
  // Without a name the first of the screens starts.
  void InitializeScreen(std::string_view screenName, std::shared_ptr<ISceneArgument> argument);
  void FinishScreens();
  // For links and all else that leads elsewhere from any place: see SceneModelBase.
  Observable<bool> MayBeLeft() const;

  SceneManagements::ScreenChanger& ScreenChanger();

  // What the scene was entered with, or null.
  const std::shared_ptr<ISceneArgument>& TransferredData() const { return transferredData; }
  // The same, when it is a T.
  template <class T>
  std::shared_ptr<T> TransferredDataAs() const {
    return std::dynamic_pointer_cast<T>(transferredData);
  }

  // Scenes that are unloaded with this one. False when it is known already.
  bool AddAdditiveScene(std::string_view name) { return additiveScenes.emplace(name).second; }
  void RemoveAdditiveScene(std::string_view name);
  std::vector<std::string> GetAdditiveSceneNames() const { return {additiveScenes.begin(), additiveScenes.end()}; }

private:
  std::shared_ptr<SceneManagements::ScreenChanger> screenChanger;
  std::shared_ptr<ISceneArgument> transferredData;
  std::set<std::string, std::less<>> additiveScenes;
};

}  // namespace Radez::QV::SceneManagements
