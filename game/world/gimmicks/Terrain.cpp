/*
 * Makes the ground act on those who touch it. A pit kills enemies and sends heroes back, a belt
 * tells whatever lies on it how fast it is carried, and a ladder tells heroes when they reach or
 * leave its foot. Belts and ladders move nobody themselves: they publish to the object that
 * touched them, and its listeners do the rest. A belt also keeps one property block for its looks,
 * which Show hands to the renderer.
 */
#include "game/world/gimmicks/Terrain.h"

#include "engine/maths/Rounding.h"
#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/animation/AnimationName.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/status/ActorStatus.h"
#include "game/foundation/events/Maps.h"
#include "game/foundation/objects/Layers.h"
#include "game/foundation/objects/Tags.h"
#include "game/world/gimmicks/GimmickArchive.h"

namespace Radez::QV::Maps::Gimmicks {

REGISTER(GimmickBehaviorDeathArea)
REGISTER(GimmickBehaviorBeltConveyor)
REGISTER(GimmickBehaviorLadder)
REGISTER(GimmickBehaviorSlope)
REGISTER(GimmickBehaviorSlopeConnector)
REGISTER(GimmickBehaviorStair)

// --- Pits ---

// Each player sees to the actors that are his; the others hear of it from them.
void GimmickBehaviorDeathArea::OnMapStart() {
  WhenTriggerStay()
      .Subscribe([this](const Ref<Engine::Collider>& other) {
        const Ref<SceneObject> object = other->Host();
        const Ref<Actor> actor = Battle::Environment::Instance().GetActor(object);
        if (!actor || !actor->IsMine()) return;
        if (Layers::IsEnemy(object))
          Swallow(actor);
        else if (object->Tag() == Tags::ActorAlly)
          actor->WarpFromUndefinedPosition(UndefinedPositionException::DeathArea);
      })
      .AddTo(this);
}

void GimmickBehaviorDeathArea::Swallow(const Ref<Actor>& enemy) {
  const Battle::ActorStatusPtr& status = enemy->Status();
  const vec3 position = enemy->Transform()->Position();
  // The trigger reports for as long as the enemy touches it, so one that is already dead must be
  // passed over, or it would be knocked out again. The collider may reach beyond the polygon, and
  // the polygon decides.
  if (!status || !status->IsAlive() || !polygon.IsPointInPolygon(position)) return;
  // A flier falls only when it is knocked down.
  if (status->MoveType() == Battle::MoveType::Flying && !IsDamage(enemy->CurrentAnimation())) return;
  // If no effect is to be had, the enemy dies without one.
  if (const Battle::EffectRef effect = Battle::EffectSpawner::InstantiateEffect(Battle::EffectType::HitDeathArea)) {
    effect->Transform()->SetPosition(position);
    effect->ReturnByTimer(3s, Engine::Schedulers::Default());
  }
  if (const Ref<GimmickArchive> archive = MapStatus::Archive()) archive->PlayDeathAreaSound();
  enemy->KnockoutInstantly();
}

// --- Conveyors ---

void GimmickBehaviorBeltConveyor::OnCreated() {
  GimmickBehavior::OnCreated();
  // This fills the block without handing it over. The two calls after it do that, so it has to
  // come first.
  RepeatPattern();
  AdjustOffset();
  ApplySpeed();
}

// Once a metre, however long the belt is: so the pattern runs as fast as what lies on it.
void GimmickBehaviorBeltConveyor::RepeatPattern() {
  const auto renderer = CachedRenderer();
  if (!renderer || renderer->SharedMaterials().empty()) return;
  Engine::Picture::Item look;
  // The material's own values are read first, so that only the repeat along the belt changes. A
  // belt scaled to 6 in length shows the pattern 6 times, and the shared material stays as it is.
  renderer->SharedMaterials().front()->Dress(look);
  look.textureArea.y = Transform()->LocalScale().z;
  block.SetVector(Engine::ShaderProperty::MainTextureArea, look.textureArea);
}

void GimmickBehaviorBeltConveyor::ApplySpeed() { Show(Engine::ShaderProperty::PanSpeed, movingSpeed); }

void GimmickBehaviorBeltConveyor::AdjustOffset() {
  // A belt 4 wide is shifted by half a pattern, one 3 wide not at all.
  const bool isEven = Engine::RoundEven<std::int32_t>(Transform()->LocalScale().x) % 2 == 0;
  Show(Engine::ShaderProperty::PanOffset, isEven ? 0.5f : 0);
}

void GimmickBehaviorBeltConveyor::Show(std::int32_t property, float value) {
  // The block keeps what was set before, so each call hands over the texture area, speed and
  // offset set so far.
  block.SetFloat(property, value);
  if (const auto renderer = CachedRenderer()) renderer->SetPropertyBlock(block);
}

void GimmickBehaviorBeltConveyor::OnTriggerStay(Engine::Collider& other) {
  // A new speed counts here at once, but shows in the looks only after ApplySpeed.
  Events::Maps::MapBeltConveyorStay::Get(ID(), Transform()->Forward() * movingSpeed).PublishObject(other.Host());
}

// --- Ladders ---

void GimmickBehaviorLadder::SetScale(vec3 scale) {
  // With a scale of {2, 5, 1} the foot becomes 2 wide and 5 high and keeps its depth. The top
  // becomes 2 wide, keeps its height and depth, and moves up to 5.
  meshTrans->SetLocalScale(scale);
  bottomTrans->SetLocalScale({scale.x, scale.y, bottomTrans->LocalScale().z});
  topTrans->SetLocalScale({scale.x, topTrans->LocalScale().y, topTrans->LocalScale().z});
  topTrans->SetLocalPosition({topTrans->LocalPosition().x, scale.y, topTrans->LocalPosition().z});
}

void GimmickBehaviorLadder::OnStarted() {
  // Place and scale are read at the moment of the touch, so a ladder resized later still reports
  // its true size.
  const auto tellHeroes = [this](const Observable<Ref<Engine::Collider>>& touches, auto message) {
    touches.Where([](const Ref<Engine::Collider>& other) { return other->Host()->Tag() == Tags::ActorAlly; })
        .Subscribe([this, message](const Ref<Engine::Collider>& hero) { message(Transform(), Scale()).PublishObject(hero->Host()); })
        .AddTo(this);
  };
  tellHeroes(bottomTrans->WhenTriggerEnter(), &Events::Maps::MapLadderBottomEnter::Get);
  tellHeroes(bottomTrans->WhenTriggerExit(), &Events::Maps::MapLadderBottomExit::Get);
}

}  // namespace Radez::QV::Maps::Gimmicks
