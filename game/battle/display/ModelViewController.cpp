/*
 * Shows one model at a time inside the UI: Register hangs it under this object, and targetCamera
 * draws it into a texture for the caller's image. The controller takes the model over and destroys
 * it when another is registered or the scene's name changes.
 */
#include "game/battle/display/ModelViewController.h"

#include "engine/render/Renderer.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/display/Mannequin.h"
#include "game/foundation/objects/Layers.h"
#include "game/foundation/objects/SceneSingle.h"

namespace Radez::QV {

REGISTER(ModelViewController)

Ref<ModelViewController> ModelViewController::Instance() { return SceneSingle<ModelViewController>(); }

void ModelViewController::OnCreated() {
  SceneSingle<ModelViewController>() = this;
  SceneManagements::SceneRootManager::Instance().NowSceneName().Subscribe([this] { DestroyModel(); }).AddTo(this);
}

Ref<Engine::RenderTexture> ModelViewController::Register(const Ref<Engine::Transform>& target) {
  targetCamera->SetEnabled(true);
  // The texture is made once and serves one model after another until DestroyModel, so images that
  // already show it stay valid when the model changes.
  if (!pictureKeeper) {
    pictureKeeper = std::make_unique<Engine::AssetSet>();
    targetCamera->SetTargetTexture(pictureKeeper->Add(std::make_unique<Engine::RenderTexture>()));
  }
  DropModel();
  registeredModel = target;
  target->SetParent(Transform());
  // Position and scale are reset, while the rotation is not set here.
  target->SetLocalPosition(vec3(0));
  target->SetLocalScale(vec3(1));
  for (const Ref<Engine::Renderer>& renderer : target->GetComponentsInChildren<Engine::Renderer>())
    renderer->Host()->SetLayer(Layers::UIModel);
  return targetCamera->TargetTexture();
}

void ModelViewController::Show(Mannequin::Mannequin& model, Engine::RawImage& image) {
  model.SetShadowEnable(true);
  model.ChangeBlendWeightMode(false);
  image.SetTexture(Register(model.Transform()));
  image.SetEnabled(true);
}

void ModelViewController::DestroyModel() {
  targetCamera->SetEnabled(false);
  // The camera lets go of the texture before pictureKeeper, which owns it, is gone.
  targetCamera->SetTargetTexture({});
  pictureKeeper.reset();
  DropModel();
}

void ModelViewController::DropModel() {
  if (registeredModel) Engine::Destroy(Ref<SceneObject>(registeredModel->Host()));
  registeredModel = {};
}

}  // namespace Radez::QV
