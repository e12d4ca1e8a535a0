/*
 * Darkens the screen behind popups with two images, whose opacities multiply into one darkness.
 * Cover puts the front image at a new popup's sorting order, leaves the last image at the old one,
 * and fades between them. Cover and Lift both end in FadeTo, which replaces the running motion,
 * while Stay only stops it.
 */
#include "game/ui/popup/PopupShade.h"

#include "game/ui/Present.h"

namespace Radez::QV::UI::Popup {

REGISTER(PopupShade)

namespace {

float OpacityOf(const Ref<Engine::Image>& image) { return image->Color().a; }

void SetOpacity(const Ref<Engine::Image>& image, float opacity) {
  image->SetColor(image->Color().WithAlpha(opacity));
  image->SetEnabled(opacity > 0);
}

}  // namespace

const Ref<PopupShade>& PopupShade::Instance() { return UI::Present<PopupShade>(); }

void PopupShade::OnCreated() {
  UI::Present<PopupShade>() = this;
  // The opacity set on the front image is the full depth, so it must be read before the next line
  // clears it.
  depth = OpacityOf(front);
  SetOpacity(front, 0);
  SetOpacity(last, 0);
}

void PopupShade::Cover(int sortingOrder, bool isDark) {
  const auto frontCanvas = front->GetComponent<Engine::Canvas>();
  if (frontCanvas->SortingOrder() != sortingOrder) {
    last->GetComponent<Engine::Canvas>()->SetSortingOrder(frontCanvas->SortingOrder());
    // Darkness() reads both images, so this must come before the front one is cleared. The last
    // image then carries the whole shade alone.
    SetOpacity(last, Darkness());
    SetOpacity(front, 0);
    frontCanvas->SetSortingOrder(sortingOrder);
  }
  FadeTo(isDark ? depth : 0);
}

void PopupShade::Lift() { FadeTo(0); }

void PopupShade::Stay() { motion.Kill(); }

float PopupShade::Darkness() const { return 1 - (1 - OpacityOf(front)) * (1 - OpacityOf(last)); }

void PopupShade::FadeTo(float end) {
  // Patience delays only a fade towards lighter: a Cover within 50 ms of a Lift kills that fade
  // before it has changed anything.
  constexpr Seconds duration = 150ms, patience = 50ms;
  const float start = Darkness(), frontStart = OpacityOf(front);
  motion.Kill();
  motion = Engine::Animate([] { return 0.0f; },
                           [=, this](float progress) {
                             // The last image makes up what the front one lacks. From 0.6 to 0.6
                             // with the front starting at 0, halfway gives own 0.3 and last 1 -
                             // 0.4 / 0.7, about 0.43, which together are still 0.6.
                             const float whole = glm::mix(start, end, progress), own = glm::mix(frontStart, end, progress);
                             SetOpacity(front, own);
                             SetOpacity(last, 1 - (1 - whole) / (1 - own));
                           },
                           1.0f, duration)
               .Delay(end < start ? patience : 0s)
               .BoundTo(this);
}

}  // namespace Radez::QV::UI::Popup
