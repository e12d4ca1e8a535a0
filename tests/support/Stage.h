#pragma once
// A screen of 720 x 1280 with one canvas, for tests of what stands on it:
//
//   Stage stage;
//   auto popup = stage.Spawn<CommonPopup>();
//   stage.Click("okButton");
//   stage.Frames(10);
#include "engine/core/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "tests/support/Finger.h"

namespace Engine {

class Stage : public Finger {
public:
  Stage();

  // Makes a component with an object for each of its references, named like the field: those in plain records too, those in lists not.
  // They lie side by side, so that nothing covers them. All is set before the component is told of its creation.
  template <class T>
  Ref<T> Spawn() {
    return Spawn<T>([](T&) {});
  }
  template <class T, class Prepare>
  Ref<T> Spawn(Prepare prepare) {
    const Ref<Component> made = Make(ClassOf<T>());
    prepare(static_cast<T&>(*made));
    made->Host()->SetActive(true);
    return made.As<T>();
  }

  // An object on the canvas whose middle lies there, in canvas units from the centre of the screen.
  Ref<SceneObject> Place(const std::string& name, vec2 middle, vec2 size, Ref<Transform> parent = {});
  // The first of that name, wherever it is.
  Ref<SceneObject> Find(std::string_view name) const;
  RectTransform& CanvasPlace() const { return *RectTransform::Of(canvas->Host()->Transform()); }

  static void Frames(int count = 1, Seconds length = Seconds(1.0 / 30)) { FrameLoop::Steps(count, length); }

private:
  Ref<Component> Make(const ClassInfo& info);

  Ref<Engine::Canvas> canvas;
  float usedHeight = 0;
};

}  // namespace Engine
