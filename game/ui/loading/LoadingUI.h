#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "game/ui/Present.h"

namespace Radez::QV::UI {

// Shows how far a download is, while there is one. The busy sign is there for as long as anything loads, from the device too.
class LoadingUI : public Engine::Component {
  FIELDS(LoadingUI, (Ref<Engine::CanvasGroup>, canvasGroup), (Ref<Engine::Image>, gauge), (Ref<Engine::Label>, percentage))

public:
  static const Ref<LoadingUI>& Instance() { return Present<LoadingUI>(); }

  void OnCreated() override;
  void SetActive(bool isActive) { Host()->SetActive(isActive); }

private:
  void ShowBusy(bool isLoading);
  void ShowProgress(float progress);
  void ChangeVisible(bool isVisible, Seconds delay);

  bool isVisible = false;
  Engine::Tween fade, fill;
};

}  // namespace Radez::QV::UI
