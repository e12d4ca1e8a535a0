#pragma once
#include "engine/reactive/Collections.h"
#include "engine/ui/controls/Button.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::ExtensionMethods {

// Its picture in white, or greyed; whether it can be clicked is another matter.
void SetButtonColorDisable(const Ref<Engine::Button>& button, bool interactable);

// One value for each press that still rests there a moment later.
Observable<Engine::PointerEventRef> OnLongTapAsObservable(const Ref<Engine::Button>& button);

// A click starts a request. The button, and all others bound to the same flag, are locked until it has ended, well or not.
//
//   BindToAPI(sellButton, canExecute, [this] { return SellRequest(); }, [this](const SellResponse& response) { Show(response); });
template <class Requester, class OnResponse>
Subscription BindToAPI(const Ref<Engine::Button>& button, const ReactiveProperty<bool>& canExecute, Requester requester,
                       OnResponse onResponse) {
  using Response = typename std::invoke_result_t<Requester&>::Value;
  const auto request = Engine::Defer([requester]() mutable -> Observable<Response> { return requester(); }).Do(std::move(onResponse));
  const Subscription clicks =
      button->OnClick().Subscribe([request, command = Engine::Command(canExecute)] { command.Run(request); }).AddTo(button);
  const Subscription lock = canExecute.Subscribe([button](bool isFree) { button->SetInteractable(isFree); }).AddTo(button);
  return Subscription::Of([clicks, lock] {
    clicks.Dispose();
    lock.Dispose();
  });
}

}  // namespace Radez::QV::ExtensionMethods
