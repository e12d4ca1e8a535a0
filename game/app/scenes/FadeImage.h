#pragma once
#include "engine/render/DrawResources.h"
#include "engine/ui/Graphic.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::SceneManagements {

// Covers what lies behind it with its colour, and clears away with the range, from 0 to 1: where its mask is dark at first, where it is
// bright at last. Without a mask all of it fades at once. Scenes and animations drive it.
class FadeImage : public Engine::Graphic {
  FIELDS(FadeImage, (Ref<Engine::Texture>, maskTexture))

public:
  void SetMaskTexture(const Ref<Engine::Texture>& value);
  void UpdateMaskCutoutFade(float newRange);
  void UpdateMaskTextureFade();  // after the mask's own picture has changed
  void OnDestroyed() override { UpdateMaskTextureFade(); }

protected:
  void BuildMesh(Engine::CanvasMesh& mesh) override;

private:
  float range = 0;
  Engine::TextureId heights = 0;  // the mask as the canvas cuts with it
};

}  // namespace Radez::QV::SceneManagements
