#include "game/menus/tutorial/TutorialScreenFilter.h"

#include "game/data/account/Users.h"
#include "game/foundation/events/App.h"

namespace Radez::QV::Tutorial {

REGISTER(TutorialScreenFilter)

void TutorialScreenFilter::OnCreated() {
  canvas->SetEnabled(!Models::Users::IsTutorialCompleted());
  if (!canvas->Enabled()) return;
  Broker& broker = Postman::GlobalBroker();
  const auto isMine = [this](const auto& message) { return message.Screen() == screen; };
  broker.Receive<Events::EnableGuideSymbolEvent>()
      .Where(isMine)
      .Subscribe([this](const Events::EnableGuideSymbolEvent& message) { GenerateGuideSymbol(message.GuideTarget()); })
      .AddTo(this);
  broker.Receive<Events::DisableGuideSymbolEvent>().Where(isMine).Subscribe([this] { DestroyGuideSymbol(); }).AddTo(this);
  Engine::EveryFrame().StartWith(Unit{}).Subscribe([this] { UpdateGuide(); }).AddTo(this);
}

// A screen may switch its buttons on again at any time.
void TutorialScreenFilter::UpdateGuide() {
  for (const Ref<Engine::Button>& button : disableButtons)
    if (button) button->SetInteractable(false);
  if (!guideTarget) DestroyGuideSymbol();
  RefreshGuideSymbol();
}

void TutorialScreenFilter::GenerateGuideSymbol(const Ref<Engine::Transform>& target) {
  guideTarget = target;
  if (!generatedGuideSymbol) generatedGuideSymbol = Engine::Instantiate(guideSymbolTemplate, Transform());
  RefreshGuideSymbol();
}

void TutorialScreenFilter::RefreshGuideSymbol() const {
  if (!generatedGuideSymbol || !guideTarget) return;
  const Engine::RectTransform* area = Engine::RectTransform::Of(guideTarget.Get());
  const vec2 middle(canvasRect->PointToLocal(area ? vec3(area->WorldArea().Centre(), 0) : guideTarget->Position()));
  generatedGuideSymbol->SetLocalPosition(vec3(middle, 0) + guideSymbolOffset);
  generatedGuideSymbol->SetLocalEuler({0, 0, guideSymbolAngle});
}

void TutorialScreenFilter::DestroyGuideSymbol() {
  if (generatedGuideSymbol) Engine::Destroy(generatedGuideSymbol->Host());
  generatedGuideSymbol = guideTarget = {};
}

}  // namespace Radez::QV::Tutorial
