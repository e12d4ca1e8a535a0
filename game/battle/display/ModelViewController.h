#pragma once
#include "engine/render/Camera.h"
#include "engine/ui/Graphic.h"
#include "game/battle/display/Fwd.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV {

// Draws one model into a picture, so that a popup can show it over the rest of the screen. A character who is not turned
// faces its camera. It serves every scene, and is cleared when one is left.
class ModelViewController : public Engine::Component {
  FIELDS(ModelViewController, (Ref<Engine::Camera>, targetCamera))

public:
  static Ref<ModelViewController> Instance();
  void OnCreated() override;

  // Takes the model over, in place of the one before. The picture is good until the view is cleared.
  Ref<Engine::RenderTexture> Register(const Ref<Engine::Transform>& target);
  // The same for a character, whom the image shows from then on: with his shadow, and in his own colours.
  void Show(Mannequin::Mannequin& model, Engine::RawImage& image);
  void DestroyModel();

private:
  void DropModel();

  Ref<Engine::Transform> registeredModel;
  std::unique_ptr<Engine::AssetSet> pictureKeeper;
};

}  // namespace Radez::QV
