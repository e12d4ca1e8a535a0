#pragma once
#include "engine/ui/Label.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI {

// What can be done before the game begins: notices, help, moving to another device, options, and freeing the device's storage.
class TitleMenuPopup : public Popup::PopupOf<Popup::PopupInitializeBaseData> {
  FIELDS(TitleMenuPopup, (Ref<Engine::Button>, announceButton), (Ref<Engine::Button>, contactUsButton),
         (Ref<Engine::Button>, takeOverButton), (Ref<Engine::Button>, optionButton), (Ref<Engine::Button>, cacheClearButton),
         (Ref<Engine::Button>, closeButton), (Ref<SceneObject>, cacheClearFilter), (Ref<Engine::Image>, cacheClearGauge),
         (Ref<Engine::Label>, cacheClearPercentage))

protected:
  void Initialize(const Popup::PopupInitializeBaseData& data) override;

private:
  Routine ConfirmCacheClear();
  Routine RemoveCaches();
  Routine RemoveFiles();
  void ShowRemoved(float part);
};

}  // namespace Radez::QV::UI
