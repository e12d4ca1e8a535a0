/*
 * Turns the messages of the input system into pictures on a canvas. Both components wait for the
 * input system, then subscribe through OnFirstFinger, which drops other fingers and whatever
 * arrives while the component is disabled. InputSystemEffect rents its effects from pools: those
 * for taps and flicks go back by a timer, while the swipe light is held in currentSwipeEffect
 * until the touch ends. InputViewer draws the joystick's circles from the settings and the current
 * touch.
 */
#include "game/world/input/InputEffects.h"

#include "engine/ui/Screen.h"
#include "game/foundation/events/InputSystems.h"
#include "game/foundation/events/Maps.h"
#include "game/world/input/InputSystem.h"

namespace Radez::QV::InputSystems {
namespace {

// The action hears of the first finger, while its owner is at work.
template <class Message>
void OnFirstFinger(const InputSystem& system, Engine::Component* owner, std::function<void(const InputEventData&)> action) {
  // Whether the owner is enabled is asked for each message and not once at subscription, so
  // SetEnabled can mute and unmute it without subscribing anew.
  InputSystemUtility::OfPrimaryInput(system.Receive<Message>())
      .Where([owner] { return owner->IsActiveAndEnabled(); })
      .Subscribe([action = std::move(action)](const Message& message) { action(*message.EventData()); })
      .AddTo(owner);
}

}  // namespace

REGISTER(InputSystemEffect)
REGISTER(InputViewer)

// --- InputSystemEffect ---

void InputSystemEffect::OnCreated() {
  InputSystem::WhenThere().Subscribe([this](const Ref<InputSystem>& system) { Listen(*system); }).AddTo(this);
  // While a boss makes his entrance, the finger moves nobody.
  Postman::SceneBroker()
      .Receive<Events::Maps::MapPause>()
      .Subscribe([this] {
        SetEnabled(false);
        // Once disabled, this component no longer hears EndInput or Aborted, so the light must be
        // given back here or it would stay on the screen through the pause.
        EndSwipe();
      })
      .AddTo(this);
  // A finger still held down gets its light back with the next Input, since FollowFinger shows one
  // when there is none.
  Postman::SceneBroker().Receive<Events::Maps::MapResume>().Subscribe([this] { SetEnabled(true); }).AddTo(this);
}

void InputSystemEffect::Listen(const InputSystem& system) {
  using namespace Events::InputSystems;
  OnFirstFinger<Tap>(system, this, [this](const InputEventData& touch) { ShowTap(touch.JoystickOrigin); });
  OnFirstFinger<Flick>(system, this, [this](const InputEventData& touch) {
    // The angle counts anticlockwise from straight up: a flick up gives 0, one to the right (1, 0)
    // gives -90, one to the left gives 90.
    const float degrees = glm::degrees(std::atan2(-touch.JoystickDirection.x, touch.JoystickDirection.y));
    ShowBriefly(flickEffect, touch.JoystickOrigin)->Transform()->SetLocalEuler({0, 0, degrees});
  });
  OnFirstFinger<BeginInput>(system, this, [this](const InputEventData& touch) {
    // Gives back a light left from an earlier touch, so that the new touch starts with a fresh one
    // instead of dragging the old one across.
    EndSwipe();
    FollowFinger(touch.JoystickOrigin);
  });
  // The reader publishes Input before it advances JoystickPosition, so the light trails the finger
  // by one frame.
  OnFirstFinger<Input>(system, this, [this](const InputEventData& touch) { FollowFinger(touch.JoystickPosition); });
  OnFirstFinger<EndInput>(system, this, [this](const InputEventData&) { EndSwipe(); });
  OnFirstFinger<Aborted>(system, this, [this](const InputEventData&) { EndSwipe(); });
}

InputSystemEffect::Effect InputSystemEffect::Show(const Ref<SceneObject>& original, vec2 screenPoint) {
  const Effect effect = pools.Rent(original);
  // The parent is set before the place, because Place writes a position local to this rectangle.
  effect->Transform()->SetParent(Transform(), false);
  Place(effect, screenPoint);
  return effect;
}

InputSystemEffect::Effect InputSystemEffect::ShowBriefly(const Ref<SceneObject>& original, vec2 screenPoint) {
  const Effect effect = Show(original, screenPoint);
  // Nobody keeps hold of these effects, so quick taps can have several on the screen at once, each
  // with its own two seconds.
  effect->ReturnByTimer(2s).Subscribe().AddTo(this);
  return effect;
}

void InputSystemEffect::Place(const Effect& effect, vec2 screenPoint) const {
  const std::optional<vec2> place = Engine::Ui::ScreenPointToLocal(*Engine::RectTransform::Of(Transform()), screenPoint);
  // A screen point that cannot be mapped onto the rectangle puts the effect at the local origin.
  effect->Transform()->SetLocalPosition(vec3(place.value_or(vec2(0)), 0));
}

void InputSystemEffect::FollowFinger(vec2 screenPoint) {
  if (!currentSwipeEffect) currentSwipeEffect = Show(swipeEffect, screenPoint);
  Place(currentSwipeEffect, screenPoint);
}

void InputSystemEffect::EndSwipe() {
  // The member is emptied before the effect goes back, so a second call, say EndInput after a
  // pause, finds nothing and cannot return it twice.
  if (const Effect swipe = std::exchange(currentSwipeEffect, {})) swipe->ReturnToPool();
}

// --- InputViewer ---

void InputViewer::OnCreated() {
  rootCanvasGroup->SetAlpha(0);
  InputSystem::WhenThere().Subscribe([this](const Ref<InputSystem>& system) { Listen(*system); }).AddTo(this);
}

void InputViewer::Listen(const InputSystem& system) {
  using namespace Events::InputSystems;
  const auto hide = [this](const InputEventData&) { rootCanvasGroup->SetAlpha(hiddenAlpha); };
  OnFirstFinger<BeginInput>(system, this, [this](const InputEventData&) { rootCanvasGroup->SetAlpha(shownAlpha); });
  OnFirstFinger<Input>(system, this, [this, settings = system.Settings()](const InputEventData& touch) { UpdateView(settings, touch); });
  OnFirstFinger<EndInput>(system, this, hide);
  OnFirstFinger<Aborted>(system, this, hide);
}

vec2 InputViewer::ScreenToCanvas(vec2 screenPoint) const {
  // The middle of the screen becomes 0. On a screen of 1920 by 1080 and a canvas of 800 by 600,
  // the point (1440, 270) is (0.75, 0.25) of the screen and lands at (200, -150).
  return (screenPoint / vec2(Engine::Screen::Width(), Engine::Screen::Height()) - 0.5f) * rootCanvasTransform->Size();
}

void InputViewer::UpdateView(const InputSettings& settings, const InputEventData& touch) const {
  const vec2 centre = ScreenToCanvas(touch.JoystickOrigin);
  origin->SetLocalPosition(vec3(centre, 0));
  // The pointer hangs below origin, so the centre is subtracted; otherwise it would count twice.
  pointer->SetLocalPosition(vec3(ScreenToCanvas(touch.JoystickPosition) - centre, 0));
  // Shows the limit that counts next: inside, the radius the finger must pass to leave; outside,
  // the one it must come within to return. Sizes are diameters, hence the 2.
  deadZone->SetSize(
      vec2(2 * (touch.IsJoystickInsideDeadZone ? settings.DeadZoneRadius() : settings.DeadZoneRadiusAfterLeaveFromDeadZone())));
  // The pointer's width is added so that its edge meets the rim when its centre is at the full
  // radius: radius 2 and a pointer 1 wide give 5.
  movableArea->SetSize(vec2(2 * settings.MovableAreaRadius() + pointer->Size().x));
}

}  // namespace Radez::QV::InputSystems
