/*
 * Flies the airship in and out on the scene's orders, and bends its model with the region's curve.
 * Each flight replays a course laid out in local space, so hanging the airship on an area's
 * mooring point is enough to bring the same course to that area.
 */
#include "game/screens/worldmap/scenery/WorldAirshipController.h"

#include "game/foundation/objects/ObjectExtensions.h"
#include "game/screens/worldmap/WorldMessages.h"
#include "game/screens/worldmap/scenery/WorldGenerator.h"

namespace Radez::QV::World {

void WorldAirshipController::Initialize(const ReadOnlyProperty<float>& regionCurveRate) {
  Broker& broker = Postman::SceneBroker();
  broker.Receive<Events::AirshipLandingOrderEvent>()
      .Subscribe([this](const auto& order) { StartLanding(order.AreaSettingData()).AddTo(root); })
      .AddTo(root);
  broker.Receive<Events::AirshipTakeOffOrderEvent>().Subscribe([this] { StartTakeOff().AddTo(root); }).AddTo(root);
  regionCurveRate.Subscribe([this](float curveRate) { BendModel(*airship->Host(), curveRate); }).AddTo(airship);
}

Routine WorldAirshipController::StartLanding(Ref<AreaSettingData> settingData) {
  co_await Engine::Until{[this] { return !takeOffCoursePath->Tween().IsPlaying(); }};
  // A second order to land changes nothing until a take-off has ended and cleared the flag.
  if (std::exchange(isView, true)) co_return;
  airship->SetParent(settingData->AirshipPoint(), false);
  model->SetActive(true);
  Fly(landingCoursePath);
}

Routine WorldAirshipController::StartTakeOff() {
  co_await Engine::Until{[this] { return !landingCoursePath->Tween().IsPlaying(); }};
  Fly(takeOffCoursePath).OnComplete([this] {
    model->SetActive(false);
    airship->SetParent(root, false);
    isView = false;
  });
}

const Engine::Tween& WorldAirshipController::Fly(const Ref<Engine::TweenPath>& course) const {
  const auto follow = [airship = airship, course] { ExtensionMethods::SyncLocalTransform(airship, course->Transform()); };
  const Engine::Tween& flight = course->Tween().OnStep(follow).Restart();
  // Also done once at the start, so that the airship does not stand in its former pose until the
  // tween's first step.
  follow();
  return flight;
}

}  // namespace Radez::QV::World
