#pragma once
#include "game/ui/Present.h"

namespace Radez::QV::UI {

// Where the battle shows how far each player has loaded. Meanwhile the usual sign of a download is away.
class CommonLoadingManager : public Engine::Component {
public:
  static const Ref<CommonLoadingManager>& Instance() { return Present<CommonLoadingManager>(); }  // none while there is none

  void OnCreated() override;

  // A copy of the template, or of the object that the component stands on. Whoever adds one removes and destroys it.
  Ref<SceneObject> Add(const Ref<SceneObject>& element);
  template <class T>
  Ref<T> Add(const Ref<T>& element) {
    return Add(Ref<SceneObject>(element->Host()))->template GetComponent<T>();
  }
  bool Remove(const Ref<SceneObject>& element);  // false when it was not here

private:
  std::vector<Ref<SceneObject>> elements;
};

}  // namespace Radez::QV::UI
