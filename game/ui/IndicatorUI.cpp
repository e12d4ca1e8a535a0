#include "game/ui/IndicatorUI.h"

#include "engine/ui/UiTweens.h"
#include "game/app/scenes/Afterimage.h"
#include "game/net/AnnounceAsset.h"
#include "game/net/ApiRequest.h"
#include "game/net/WebAsset.h"
#include "game/ui/popup/ApiPopupUtility.h"

namespace Radez::QV::UI {

REGISTER(IndicatorUI)

void IndicatorUI::OnCreated() {
  Broker& broker = Postman::GlobalBroker();
  broker.Receive<EnableIndicatorEvent>()
      .Subscribe([this](const auto& message) { Display(message.Type(), true, message.IsFilter()); })
      .AddTo(this);
  broker.Receive<DisableIndicatorEvent>().Subscribe([this](const auto& message) { Display(message.Type(), false, false); }).AddTo(this);

  const auto followConnection = [this] {
    const bool isWaiting = Networking::IsConnecting() && !ApiPopupUtility::IsPlayerAsked();
    Display(UseType::Connection, isWaiting, isWaiting);
  };
  Networking::ApiRequestCounter::IsConnecting().Subscribe(followConnection).AddTo(this);
  Networking::AnnounceAsset::IsConnecting().Subscribe(followConnection).AddTo(this);
  ApiPopupUtility::OpenCount().Subscribe(followConnection).AddTo(this);
  Networking::WebAsset::IsLoading().Subscribe([this](bool isLoading) { Display(UseType::WebAssetsLoading, isLoading, false); }).AddTo(this);
}

void IndicatorUI::Display(UseType useType, bool isEnable, bool isInputFilter) {
  FlagOf(useType) = {isEnable, isInputFilter};
  const Flags& flags = Engine::Single<Flags>();
  // Whoever waits makes way for an error: he may be waiting for the very request that the player is asked about.
  const bool isPlayerAsked = ApiPopupUtility::IsPlayerAsked();
  const bool isShown = !isPlayerAsked && std::ranges::any_of(flags, &Flag::IsEnable);
  inputFilter->SetEnabled(!isPlayerAsked && std::ranges::any_of(flags, &Flag::IsFilter));
  if (isShown)
    running->Tween().Play();
  else
    running->Tween().Pause();
  // It goes a little later than its last user, so that it does not flicker between two of them. Where nobody sees that, it goes at once.
  const bool isSeen = SceneManagements::Afterimage::Opacity() < 1;
  fadeTween.Kill();
  fadeTween = FadeTo(canvasGroup, isShown ? 1 : 0, 20ms).Delay(isShown || !isSeen ? 0ms : 200ms);
}

}  // namespace Radez::QV::UI
