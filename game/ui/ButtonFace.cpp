#include "game/ui/ButtonFace.h"

#include "game/ui/ButtonEffect.h"

namespace Radez::QV::UI {

REGISTER(GoldButton)

void ButtonFace::PutOn(const Engine::Component& button, const std::vector<Ref<Engine::Label>>& captions) const {
  button.GetComponent<Engine::Image>()->SetShape(shape);
  for (const Ref<Engine::Label>& caption : captions) {
    caption->SetColor(words);
    caption->SetOutlineColor(words);
  }
}

void GoldButton::Set(const Ref<Engine::Button>& button, bool isGold) {
  const Ref<GoldButton> looks = button->GetComponent<GoldButton>();
  if (std::exchange(looks->isGold, isGold) == isGold) return;
  button->GetComponent<ButtonEffect>()->Finish();
  if (looks->shine) looks->shine->SetActive(isGold);
  (isGold ? looks->goldFace : looks->quietFace).PutOn(*looks, looks->captions);
}

}  // namespace Radez::QV::UI
