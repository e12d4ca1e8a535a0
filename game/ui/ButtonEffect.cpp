#include "game/ui/ButtonEffect.h"

#include "engine/tween/TransformTweens.h"
#include "engine/ui/UiTweens.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::UI {

REGISTER(ButtonEffectSetting)
REGISTER(ButtonEffect)

void ButtonEffect::OnCreated() {
  if (!button) button = GetComponent<Engine::Button>();
  if (originalScale == vec3(1)) originalScale = button->Transform()->LocalScale();  // it need not be said twice
  if (buttonGraphics.empty())
    for (const auto& graphic : button->GetComponentsInChildren<Engine::Graphic>(Engine::IncludeInactive))
      buttonGraphics.emplace_back(graphic);
  if (button->TargetGraphic()) button->TargetGraphic()->SetTakesTouches(true);
  image = button->TargetGraphic() ? button->Image() : button->GetComponent<Engine::Image>();
  if (image) enabledSprite = image->Sprite(), enabledShape = image->Shape();

  const auto& pressed = setting->PressedSetting();
  if (pressed.se) button->OnClick().Subscribe([se = *pressed.se] { Media::Play(se.cueSheetName, se.cueName); }).AddTo(button);
  if (!pressed.scaleTween && !pressed.colorTween) return;
  const auto isOn = [this] { return button->Interactable(); };
  button->OnPointerDown().Where(isOn).Subscribe([this] { OnPointerDown(); }).AddTo(this);
  button->OnPointerUp().Where(isOn).Subscribe([this] { OnPointerUp(); }).AddTo(this);
}

void ButtonEffect::OnPointerDown() {
  const auto& pressed = setting->PressedSetting();
  if (pressed.scaleTween) ScaleTo(button->Transform(), originalScale * pressed.scaleTween->to, pressed.scaleTween->duration);
  if (pressed.colorTween)
    for (ButtonGraphic& graphic : buttonGraphics) graphic.PointerDownTween(*pressed.colorTween);
}

void ButtonEffect::OnPointerUp() {
  const auto& pressed = setting->PressedSetting();
  if (pressed.scaleTween) ScaleTo(button->Transform(), originalScale, pressed.scaleTween->duration).Ease(pressed.scaleTween->ease);
  if (pressed.colorTween)
    for (ButtonGraphic& graphic : buttonGraphics) graphic.PointerUpTween(*pressed.colorTween);
}

// Once a frame: a button that is off and on again within one shows nothing of it.
void ButtonEffect::OnFrame() {
  const bool isInteractable = button->Interactable();
  if (shownInteractable != isInteractable) ShowInteractable(isInteractable);
}

void ButtonEffect::ShowInteractable(bool isInteractable) {
  const bool isNew = !shownInteractable;
  shownInteractable = isInteractable;
  if (isNew && isInteractable) return;
  const auto& disable = setting->DisableSetting();
  if (disable.swapSprite && image) image->SetSprite(isInteractable ? enabledSprite : disable.swapSprite);
  if (disable.swapShape && image) image->SetShape(isInteractable ? enabledShape : disable.swapShape);
  if (disable.swapColor)
    for (ButtonGraphic& graphic : buttonGraphics) isInteractable ? graphic.ResetToOrigin() : graphic.SetColor(*disable.swapColor);
}

void ButtonEffect::Finish() {
  for (ButtonGraphic& graphic : buttonGraphics) graphic.Finish();
  shownInteractable.reset();  // one that is off darkens its new colours in the next frame
}

// --- One graphic ---

void ButtonGraphic::Remember() {
  if (isChanged || mainTween.IsActive()) return;
  label = targetGraphic.As<Engine::Label>();
  origin.main = targetGraphic->Color();
  if (label) origin.outline = label->OutlineColor(), origin.underlay = label->UnderlayColor();
}

void ButtonGraphic::PointerDownTween(const PressedColorTweenSetting& setting) {
  Remember();
  isChanged = true;
  TweenTo(origin.main * setting.colorTint, label ? label->OutlineColor() * setting.colorTint : Colour(), setting);
}

void ButtonGraphic::PointerUpTween(const PressedColorTweenSetting& setting) {
  if (!std::exchange(isChanged, false)) return;
  TweenTo(origin.main, origin.outline, setting);
}

void ButtonGraphic::TweenTo(const Colour& main, const Colour& outline, const PressedColorTweenSetting& setting) {
  mainTween.Kill();
  mainTween = ColourTo(targetGraphic, main, setting.duration).Ease(setting.ease);
  if (!label || !label->Style() || !label->Style()->HasOutline()) return;
  outlineTween.Kill();
  outlineTween = Engine::Animate<&Engine::Label::OutlineColor, &Engine::Label::SetOutlineColor>(label, outline, setting.duration);
}

void ButtonGraphic::SetColor(const Colour& tint) {
  Remember();
  isChanged = true;
  Show({origin.main * tint, origin.outline * tint, origin.underlay * tint});
}

void ButtonGraphic::ResetToOrigin() {
  if (std::exchange(isChanged, false)) Show(origin);
}

void ButtonGraphic::Finish() {
  if (std::exchange(isChanged, false) || mainTween.IsActive()) Show(origin);
}

void ButtonGraphic::Show(const Colours& colours) {
  // The release that switched the button off has just begun to bring its colours back.
  mainTween.Kill();
  outlineTween.Kill();
  targetGraphic->SetColor(colours.main);
  if (!label || !label->Style()) return;
  if (label->Style()->HasOutline()) label->SetOutlineColor(colours.outline);
  if (label->Style()->HasUnderlay()) label->SetUnderlayColor(colours.underlay);
}

}  // namespace Radez::QV::UI
