/*
 * Ties markers to the things they stand for, and turns a reported target back into an object.
 * Enabled markers sit in one shared list, which the targeting search reads by default. MarkWhole
 * gives a thing without parts its single marker; TargetAttacher makes one for each configured
 * point of an actor. The owner has to be set before the renderer, because the outline looks for
 * the owner's model.
 */
#include "game/world/targeting/Targetable.h"

#include "engine/core/Single.h"
#include "engine/data/Text.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorSynchronizer.h"
#include "game/battle/models/CharacterModel.h"
#include "game/battle/runtime/Environment.h"
#include "game/world/gimmicks/GimmickBehavior.h"

namespace Radez::QV::Targeting {
namespace {

struct EnabledMarkers : std::vector<Ref<Target>> {};

}  // namespace

REGISTER(Target)
REGISTER(TargetParameter)
REGISTER(TargetAttacher)

Ref<ITargetable> ITargetableExtensions::GetTarget(const Ref<Actor>& actor) {
  using TargetType = ActorControllers::ActorSynchronizer::TargetType;
  const auto& told = *actor->ActorSynchronizer();
  if (told.ConcurrentTargetType() == TargetType::Gimmick)
    return Maps::Gimmicks::GimmickBuilder::Find<ITargetable>(told.ConcurrentTargetID());
  if (told.ConcurrentTargetType() != TargetType::Actor) return {};
  const Ref<Actor> other = Battle::Environment::Instance().GetActor(told.ConcurrentTargetID());
  // The index picks a part from the actor's list. With three parts, index 2 gives the last; index
  // 3, or an actor without parts, falls through to the actor itself.
  if (other && told.ConcurrentTargetIndex() < other->Targets().size()) return other->Targets()[told.ConcurrentTargetIndex()];
  return other;
}

// --- Target ---

const std::vector<Ref<Target>>& Target::Instances() { return Engine::Single<EnabledMarkers>(); }

Ref<Target> Target::MarkWhole(const Ref<ITargetable>& whole, const Ref<SceneObject>& object) {
  const Ref<Target> marker = ExtensionMethods::RequireComponent<Target>(object);
  marker->SetOwner(whole);
  // Picking this marker locks the whole thing; the call also makes the marker the whole's
  // Target().
  marker->SetTargetable(whole);
  marker->SetTargets({marker});
  whole->SetTargets({marker});
  return marker;
}

void Target::OnEnabled() { Engine::Single<EnabledMarkers>().emplace_back(this); }
void Target::OnDisabled() { std::erase(Engine::Single<EnabledMarkers>(), Ref<Target>(this)); }

void Target::OnStarted() {
  // A renderer set earlier is kept. If none is found, InScreenObject stays empty and the search
  // passes over this marker.
  if (!inScreenObject) SetInScreenRenderer(GetComponentInChildren<Engine::Renderer>());
  UpdateTag();
}

const ITargetable* Target::Whole() const {
  // Owner() falls back to the marker itself when none was set. Asking that one would make IsEnemy
  // and its like call themselves without end, so it counts as no owner.
  const ITargetable* owner = Owner().Get();
  return owner == this ? nullptr : owner;
}
bool Target::IsEnemy() const { return Whole() && Whole()->IsEnemy(); }
bool Target::IsAlive() const { return Whole() && Whole()->IsAlive(); }
vec3 Target::ColliderSize() const { return Whole() ? Whole()->ColliderSize() : vec3(0); }
float Target::HPRate() const { return Whole() ? Whole()->HPRate() : 0; }
std::int32_t Target::TargetID() const { return Whole() ? Whole()->TargetID() : 0; }

void Target::SetTargetable(const Ref<ITargetable>& value) {
  targetable = value;
  if (value) value->SetTarget(this);
}

void Target::SetInScreenRenderer(const Ref<Engine::Renderer>& renderer) {
  if (!renderer) return;
  inScreenObject = CheckRendererInCamera{renderer};
  if (hasMultipleRenderer)
    return outlineController.Setup(renderer->GetComponentsInChildren<Engine::Renderer>(), std::make_shared<Engine::PropertyBlock>());
  // A character also flashes when it is hit: both write into the one block of its model.
  const Ref<Actor> actor = Owner().As<Actor>();
  const bool hasModel = actor && !actor->CharacterModels().empty();
  outlineController.Setup({renderer},
                          hasModel ? actor->CharacterModels().front()->MaterialPropertyBlock() : std::make_shared<Engine::PropertyBlock>());
}

// --- TargetAttacher ---

void TargetAttacher::OnStarted() {
  const Ref<Actor> owner = GetComponentInParents<Actor>();
  if (!owner || !parameter) return;  // a model that is only shown
  const Ref<Engine::Renderer> renderer = GetComponentInChildren<Engine::Renderer>();
  TargetList markers;
  for (const TargetParameter::Property& point : parameter->Properties) {
    const Ref<SceneObject> object = Engine::NewObject(Engine::Format("Target[{0}]", markers.size()), Transform());
    object->Transform()->SetLocalPosition(point.Position);
    object->SetTag(owner->Host()->Tag());
    const Ref<Target> marker = object->AddComponent<Target>();
    marker->SetOwner(owner);
    // A point is its own target: picking it locks the part, and the actor is still reached through
    // Owner().
    marker->SetTargetable(marker);
    marker->SetInScreenRenderer(renderer);
    marker->SetRadius(point.Radius);
    marker->SetPriorityRate(point.PriorityRate);
    marker->SetTargetsIndex(static_cast<std::uint8_t>(markers.size()));
    markers.push_back(marker);
  }
  // The list is complete only now, hence the second pass. Each marker's index is its place in this
  // list, which GetTarget relies on.
  for (const Ref<ITargetable>& marker : markers) marker->SetTargets(markers);
  owner->SetTargets(std::move(markers));
}

}  // namespace Radez::QV::Targeting
