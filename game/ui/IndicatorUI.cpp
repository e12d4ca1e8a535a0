#include "game/ui/IndicatorUI.h"

#include "engine/ui/UiTweens.h"
#include "game/app/Neighbours.h"
#include "game/net/AnnounceAsset.h"
#include "game/net/ApiRequest.h"
#include "game/net/WebAsset.h"

namespace Radez::QV::UI {

REGISTER(IndicatorUI)

namespace {
const Neighbours::Owner indicatorUIOwner([](Neighbours& all) {
  all.SwitchLoadingIndicator = [](bool isEnabled) {
    if (isEnabled)
      IndicatorUI::Enable(IndicatorUI::UseType::SceneLoading, false);
    else
      IndicatorUI::Disable(IndicatorUI::UseType::SceneLoading);
  };
});
}  // namespace

void IndicatorUI::OnCreated() {
  Broker& broker = Postman::GlobalBroker();
  broker.Receive<EnableIndicatorEvent>()
      .Subscribe([this](const auto& message) { Display(message.Type(), true, message.IsFilter()); })
      .AddTo(this);
  broker.Receive<DisableIndicatorEvent>().Subscribe([this](const auto& message) { Display(message.Type(), false, false); }).AddTo(this);

  CombineLatest(Networking::ApiRequestCounter::IsConnecting(), Networking::AnnounceAsset::IsConnecting())
      .Subscribe([this](bool isAsking, bool isReading) { Display(UseType::Connection, isAsking || isReading, isAsking || isReading); })
      .AddTo(this);
  Networking::WebAsset::IsLoading().Subscribe([this](bool isLoading) { Display(UseType::WebAssetsLoading, isLoading, false); }).AddTo(this);
}

void IndicatorUI::Display(UseType useType, bool isEnable, bool isInputFilter) {
  FlagOf(useType) = {isEnable, isInputFilter};
  const Flags& flags = Engine::Single<Flags>();
  const bool isShown = std::ranges::any_of(flags, &Flag::IsEnable);
  inputFilter->SetEnabled(std::ranges::any_of(flags, &Flag::IsFilter));
  if (isShown)
    running->Tween().Play();
  else
    running->Tween().Pause();
  // It goes a little later than its last user, so that it does not flicker between two of them.
  fadeTween.Kill();
  fadeTween = FadeTo(canvasGroup, isShown ? 1 : 0, 20ms).Delay(isShown ? 0ms : 200ms);
}

}  // namespace Radez::QV::UI
