/*
 * Lifts a copy of an icon on a long tap and moves it with the finger until that lets go. The
 * list's icon creates the copy, which then takes over the touch; the icon stays faded for as long
 * as the copy lives.
 */
#include "game/ui/icons/DraggableIcon.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Screen.h"
#include "game/foundation/objects/ButtonExtensions.h"
#include "game/foundation/objects/ObjectExtensions.h"

namespace Radez::QV::UI {

void DraggableIcon::Bind(const Ref<SceneObject>& newScreenRoot) {
  // The subscription below looks at this field at each tap. A new root, or none after Reset, thus
  // takes effect without subscribing again.
  screenRoot = newScreenRoot;
  // Once, however often the column shows something else.
  if (!longTaps.IsEmpty()) return;
  ExtensionMethods::OnLongTapAsObservable(button)
      .Where([this] { return screenRoot && button->Interactable(); })
      .Subscribe([this](const Engine::PointerEventRef& touch) { OnLongTapped(touch); })
      .AddTo(longTaps);
}

void DraggableIcon::FadeUntilGone(const Ref<DragIconObject>& copy) const {
  constexpr float leftBehind = 0.3f;
  const Ref<Engine::CanvasGroup> found = button->GetComponent<Engine::CanvasGroup>();
  const Ref<Engine::CanvasGroup> looks = found ? found : button->AddComponent<Engine::CanvasGroup>();
  looks->SetAlpha(leftBehind);
  // Tied to the copy, so the icon gets its full opacity back however the copy ends. The icon
  // itself may be gone by then.
  Subscription::Of([looks] {
    if (looks) looks->SetAlpha(1);
  }).AddTo(copy);
}

void DragIconObject::Follow(const Engine::PointerEventRef& touch, const Ref<SceneObject>& screenRoot, const Icons::IconInfo& iconInfo) {
  ExtensionMethods::ResetLocal(Transform());
  Host()->SetActive(true);
  // The finger went down on the list's button. From here on its drag and release go to the copy,
  // which a slot can also find as DragTarget.
  touch->Selected = touch->DragTarget = touch->PressTarget = button->Host();
  iconView->Icon().SetupBasicParts(iconInfo);
  // Has to follow the set-up, which writes the stars without a colour.
  iconView->Icon().ChangeColor(Colour::Grey);
  UpdatePosition(touch->Position);
  button->OnDrag().Subscribe([this](const Engine::PointerEventRef& drag) { UpdatePosition(drag->Position); }).AddTo(this);
  button->OnPointerUp().Subscribe([this, screenRoot](const Engine::PointerEventRef& up) { LetGo(up, screenRoot); }).AddTo(this);
}

void DragIconObject::UpdatePosition(vec2 screenPosition) const {
  const auto* parent = Engine::RectTransform::Of(Transform()->Parent());
  const vec2 point = parent ? Engine::Ui::ScreenPointToLocal(*parent, screenPosition).value_or(vec2(0)) : vec2(0);
  // With an offset of 50, a finger at (30, -20) in the parent puts the copy at (30, 30).
  Transform()->SetLocalPosition(vec3(point.x, point.y + dragPositionOffset, 0));
}

void DragIconObject::LetGo(const Engine::PointerEventRef& touch, const Ref<SceneObject>& screenRoot) {
  Destroy(Ref<SceneObject>(Host()));
  // The release went to the copy, so the screen below is told of it separately.
  Engine::Pointer::Send(touch, Engine::PointerKind::Up, screenRoot);
  OnPointerUp();
}

}  // namespace Radez::QV::UI
