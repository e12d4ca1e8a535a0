/*
 * Fades the enemies on the line from the camera to the hero and brings them back once they have
 * left it. In each late frame a ray finds who stands there, newcomers join the fading list, and
 * each one listed moves a step towards its goal. An enemy stays listed only until it is whole
 * again.
 */
#include "game/battle/camera/SeeThroughEnemies.h"

#include "engine/core/Clock.h"
#include "engine/physics/Physics.h"
#include "engine/render/PropertyBlock.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/models/CharacterModel.h"
#include "game/battle/runtime/Environment.h"
#include "game/foundation/objects/Layers.h"
#include "game/world/input/Cameraman.h"
#include "game/world/maps/MapStatus.h"

namespace Radez::QV::Battle {

REGISTER(SeeThroughEnemies)

namespace {

void SetVisibility(const Actor& enemy, float value) {
  for (const Ref<CharacterModel>& model : enemy.CharacterModels()) {
    model->MaterialPropertyBlock()->SetFloat(Engine::ShaderProperty::Visibility, value);
    for (const Ref<Rendering::RendererHolder>& holder : model->RendererHolders())
      for (const Ref<Engine::Renderer>& renderer : holder->Renderers()) renderer->SetPropertyBlock(*model->MaterialPropertyBlock());
  }
}

}  // namespace

std::vector<Ref<Actor>> SeeThroughEnemies::EnemiesBeforeHero() const {
  std::vector<Ref<Actor>> enemies;
  const Ref<Actor>& hero = Environment::Instance().Player().Value();
  if (!hero || !hero->IsAlive() || Maps::MapStatus::IsPaused()) return enemies;  // a boss makes his entrance whole
  constexpr vec3 chest{0, 0.7f, 0};
  const vec3 eye = GetComponent<InputSystems::Cameraman>()->ControlledCamera()->Transform()->Position();
  // The ray ends at the chest, so enemies behind the hero are not met.
  const vec3 way = hero->Transform()->Position() + chest - eye;
  // At most eight hits are read. An enemy with several colliders may be returned more than once,
  // which the searches in OnLateFrame tolerate.
  std::array<Engine::Hit, 8> hits;
  const int count = Engine::Physics::RaycastAll(eye, Engine::Normalized(way), glm::length(way), Layers::Mask(Layers::Enemy), hits);
  for (const Engine::Hit& hit : std::span(hits).first(count))
    if (const auto enemy = hit.Collider->GetComponentInParents<Actor>(); enemy && enemy->IsAlive()) enemies.push_back(enemy);
  return enemies;
}

void SeeThroughEnemies::OnLateFrame() {
  const std::vector<Ref<Actor>> before = EnemiesBeforeHero();
  for (const Ref<Actor>& enemy : before)
    if (std::ranges::find(fading, enemy, &Fading::enemy) == fading.end()) fading.push_back({enemy});

  // The whole change takes the set duration: with 0.72 and 0.2, a frame of 0.02 seconds moves 0.28
  // * 0.02 / 0.2 = 0.028, which makes ten frames.
  const float step = (1 - visibility) * Engine::Clock::FrameTime() / duration;
  std::erase_if(fading, [&](Fading& each) {
    if (!each.enemy) return true;
    const bool isBefore = std::ranges::find(before, each.enemy) != before.end();
    each.visibility = std::clamp(each.visibility + (isBefore ? -step : step), visibility, 1.0f);
    SetVisibility(*each.enemy, each.visibility);
    // The clamp yields exactly 1, and the renderers have already received it when the entry goes.
    return each.visibility == 1;
  });
}

}  // namespace Radez::QV::Battle
