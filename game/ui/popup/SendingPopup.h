#pragma once
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

// A popup whose button sends something. Meanwhile it cannot be closed and sends nothing more; after a refusal the button works again.
template <class TData>
class SendingPopup : public PopupOf<TData> {
protected:
  void SendOnTap(const Ref<Engine::Button>& button, std::function<Routine()> send) {
    this->WhenClicked(button, [this, send = std::move(send)] {
      if (!this->isLockedBackButton) WhileLocked(send).AddTo(this->Disposables());
    });
  }

private:
  Routine WhileLocked(std::function<Routine()> send) {
    this->isLockedBackButton = true;
    co_await send();
    this->isLockedBackButton = false;
  }
};

}  // namespace Radez::QV::UI::Popup
