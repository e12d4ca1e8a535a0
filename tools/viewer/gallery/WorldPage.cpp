/*
 * Swaps the interface's backdrop for a lit scene while the tab is open, and swaps them back on
 * closing. Controls drive the scene through subscriptions, which are tied to disposable like the
 * endless animations.
 */
#include "tools/viewer/gallery/WorldPage.h"

#include "engine/data/Localization.h"
#include "engine/tween/TransformTweens.h"

namespace Radez::QV::UI {

REGISTER(WorldPage)

void WorldPage::OnOpen() {
  backdrop->SetEnabled(false);
  corner->SetActive(true);
  // StartWith sends the slider's present value first, so the light matches it before anybody moves
  // it.
  brightness->OnValueChanged()
      .StartWith(brightness->Value())
      .Subscribe([this](float value) { sun->SetIntensity(value); })
      .AddTo(disposable);
  fireToggle->OnValueChanged()
      .Subscribe([this](bool isOn) {
        if (isOn)
          fire->Play();
        else
          fire->Stop();
      })
      .AddTo(disposable);
  nameField->OnValueChanged()
      .StartWith(nameField->Text())
      .Subscribe([this](const std::string& name) {
        greeting->SetText(name.empty() ? Engine::Localize("Gallery/WhoAreYou") : Engine::Localize("Gallery/Greeting", name));
      })
      .AddTo(disposable);

  // Linear easing keeps the turn even where one round meets the next.
  Engine::TurnBy(carousel, Engine::Axis::Up, 360, 12s).Ease(Engine::Ease::Linear).Loops(Engine::Endless).BoundTo(disposable);
  for (std::size_t i = 0; i < dancers.size(); ++i) {
    const vec3 place = dancers[i]->LocalPosition();
    // Each dancer starts 160 ms after the one before, so the fourth waits 480 ms and the row moves
    // as a wave.
    Engine::MoveLocalTo(dancers[i], place + vec3(0, 0.7f, 0), 700ms)
        .Delay(160ms * i)
        .Ease(Engine::Ease::InOutSine)
        .Loops(Engine::Endless, Engine::LoopKind::BackAndForth)
        .BoundTo(disposable);
  }
}

void WorldPage::OnClose() {
  TabView::OnClose();
  corner->SetActive(false);
  backdrop->SetEnabled(true);
}

}  // namespace Radez::QV::UI
