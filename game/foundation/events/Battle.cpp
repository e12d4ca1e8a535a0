/*
 * Turns the scene's ShakeCamera messages into shakes of one target, ignoring those whose duration
 * or magnitude is not above zero.
 */
#include "game/foundation/events/Battle.h"

#include "game/foundation/tweening/ShakeRotate.h"

namespace Radez::QV::Events::Battle {

Subscription ShakeCamera::Receive(Tweening::ShakeRotate& shake, const Ref<Engine::Transform>& target) {
  return Postman::SceneBroker().Receive<ShakeCamera>().Subscribe([&shake, target](const ShakeCamera& message) {
    if (message.Duration() <= 0 || message.Magnitude() <= 0) return;
    shake.SetDuration(message.Duration());
    // Magnitude 2 gives (2, 2, 0): z gets no shake.
    shake.SetStrength(vec3(1, 1, 0) * message.Magnitude());
    shake.Shake(target);
  });
}

}  // namespace Radez::QV::Events::Battle
