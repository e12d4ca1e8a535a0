/*
 * Rents an arrow for each enemy that spawns and shows it while that enemy can be aimed at but is
 * off the screen. The hero's Targeted messages decide which target an arrow holds, and each late
 * frame turns that into a place at the edge of the parent's rectangle.
 */
#include "game/battle/hud/guides/ScreenOutArrows.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/runtime/Environment.h"
#include "game/world/targeting/Targeter.h"

namespace Radez::QV::Battle::UI {

REGISTER(ScreenOutArrowUIController)
REGISTER(ScreenOutArrowUISpawner)

void ScreenOutArrowUIController::Setup(const Ref<Actor>& enemy) {
  actor = enemy;
  // A pooled arrow must not start with the target of its former enemy.
  target = nullptr;
  image->SetEnabled(false);
  Moments::Defeat(enemy).Subscribe([this] { Remove(); }).AddTo(use);
  Environment::Instance()
      .Player()
      .NotNull()
      .SelectMany([](const Ref<Actor>& player) { return player->Receive<Events::Battle::Targeted>(); })
      .Subscribe([this](const auto& targeted) { target = FindTarget(targeted.TargetList()); })
      .AddTo(use);
}

// A list without this enemy yields null, which clears the target and so hides the arrow.
Ref<Targeting::Target> ScreenOutArrowUIController::FindTarget(const std::vector<Ref<Targeting::Target>>& candidates) const {
  for (const Ref<Targeting::Target>& candidate : candidates)
    if (candidate && candidate->Owner() == actor) return candidate;
  return nullptr;
}

void ScreenOutArrowUIController::OnLateFrame() {
  if (!actor) return Remove();
  const bool isUnseen = target && target->InScreenObject() && !target->InScreenObject()->IsIn();
  const std::optional<vec2> point = isUnseen ? PointOver(actor->Transform()->Position()) : std::nullopt;
  const Engine::Rect& area = Engine::RectTransform::Of(Transform()->Parent())->Rect();
  const vec2 margin = Engine::RectTransform::Of(Transform())->Size() / 2.0f;
  // Half the arrow's size is taken off each side, so that its whole picture stays inside.
  const Engine::Rect range{area.min + margin, area.max - margin};

  image->SetEnabled(point && !range.Contains(*point));
  if (!image->Enabled()) return;
  const vec2 atEdge = glm::clamp(*point, range.min, range.max);
  Transform()->SetLocalPosition(vec3(atEdge, 0));
  // The angle is that of the place as seen from the parent's origin: (200, 0) gives 0 and (0, 200)
  // gives 90.
  Transform()->SetLocalEuler({0, 0, glm::degrees(std::atan2(atEdge.y, atEdge.x))});
}

void ScreenOutArrowUISpawner::OnCreated() {
  Moments::CharacterSpawned()
      .Where([](const Ref<Actor>& actor) { return actor->IsEnemy(); })
      .Subscribe([this](const Ref<Actor>& enemy) { pools.Rent(arrowUITemplate, Transform())->Setup(enemy); })
      .AddTo(this);
}

}  // namespace Radez::QV::Battle::UI
