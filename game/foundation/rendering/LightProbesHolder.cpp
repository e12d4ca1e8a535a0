/*
 * Keeps a copy of the light probes and makes it current again at a chosen moment of the battle,
 * and turns light shafts about their own axis. The copy is taken at the first additive scene that
 * is loaded. Only then does the holder begin to wait for its battle event.
 */
#include "game/foundation/rendering/LightProbesHolder.h"

#include "engine/render/Camera.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/events/Scenes.h"

namespace Radez::QV::Rendering {

REGISTER(LightProbesHolder)
REGISTER(LightShaftBoard)

using Engine::LightProbes;

void LightProbesHolder::OnCreated() {
  Postman::SceneBroker().Receive<Events::LoadedAdditiveSceneEvent>().First().Subscribe([this] { Keep(); }).AddTo(this);
}

void LightProbesHolder::Keep() {
  if (!LightProbes::Current()) return;
  // A copy of its own, which OnDestroyed discards.
  kept = Engine::Duplicate(LightProbes::Current(), *this);
  Broker& scene = Postman::SceneBroker();
  const Observable<Unit> moment = applyOnStart ? scene.Receive<Events::Battle::BattleStart>().AsUnit()
                                               : scene.Receive<Events::Battle::CompleteBattleFinishPhaseA>().AsUnit();
  moment.First()
      .Subscribe([this] {
        if (kept) LightProbes::Current() = kept;
      })
      .AddTo(this);
}

void LightShaftBoard::OnFrame() {
  constexpr float nearest = 0.001f;
  const Ref<Engine::Camera> camera = Engine::Camera::Main();
  if (!camera) return;
  const vec3 direction = Transform()->Position() - camera->Transform()->Position(), up = Transform()->Up();
  // The part of the direction that is square to up, so the board turns but does not tilt.
  const vec3 forward = glm::cross(glm::cross(up, direction), up);
  // No rotation can be had when the camera is almost in the board or looks straight along its up
  // axis.
  if (glm::dot(direction, direction) <= nearest || Engine::Same(forward, vec3(0))) return;
  Transform()->SetRotation(Engine::LookRotation(forward, up));
}

}  // namespace Radez::QV::Rendering
