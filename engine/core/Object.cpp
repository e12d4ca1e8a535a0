/*
 * Gives each object an id and a slot in a global table, through which a Ref finds out whether its
 * target is still there. An end goes in steps: EndTies tells listeners and drops subscriptions,
 * Vanish makes references read as none, and the destructor frees the slot. Destroy leaves scene
 * objects and components to World and takes the first two steps itself for other objects.
 */
#include "engine/core/Object.h"

#include "engine/core/World.h"
#include "engine/reactive/Scheduler.h"
#include "engine/reactive/Subject.h"

namespace Engine {

Detail::Slot Detail::slots[mostObjects];

namespace {

std::vector<std::uint32_t>& FreeSlots() {
  static auto* slots = new std::vector<std::uint32_t>();
  return *slots;
}
std::int32_t lastId = 0;
std::uint32_t usedSlots = 0;

}  // namespace

struct Object::Ties {
  Subscriptions subscriptions;
  Subject<Unit> destroyed;
};

NullReference::NullReference(std::string_view type) : std::runtime_error("a reference to nothing was used: " + std::string(type)) {}
void Detail::ThrowNullReference(std::string_view type) { throw NullReference(type); }

Object::Object() : id(++lastId) {
  auto& free = FreeSlots();
  if (free.empty()) {
    if (usedSlots == Detail::mostObjects) throw std::length_error("more objects than the engine can count");
    slot = usedSlots++;
  } else {
    slot = free.back();
    free.pop_back();
  }
  // Slots are reused but ids are not: a Ref to id 5 reads as none once id 9 has the slot.
  Detail::slots[slot] = {this, id, true};
}

Object::~Object() {
  Detail::slots[slot] = {};
  FreeSlots().push_back(slot);
}

void Object::Tie(const Subscription& subscription) {
  if (hasEnded) return subscription.Dispose();
  if (!ties) ties = std::make_unique<Ties>();
  ties->subscriptions.Add(subscription);
}

Observable<Unit> Object::WhenDestroyed() {
  if (hasEnded) return ReturnUnit();
  if (!ties) ties = std::make_unique<Ties>();
  return ties->destroyed;
}

void ObjectLife::EndTies(Object& object) {
  object.hasEnded = true;
  if (!object.ties) return;
  // Taken out of the object first, so the ties outlast the callbacks below whatever these do to
  // the object.
  const std::unique_ptr<Object::Ties> ties = std::move(object.ties);
  ties->destroyed.OnNext();
  ties->destroyed.OnCompleted();
  ties->subscriptions.Dispose();
}

void ObjectLife::Vanish(Object& object) {
  object.hasEnded = true;
  // The id stays in the slot, so EvenDestroyed and AsObject still answer until the destructor
  // clears it.
  Detail::slots[object.slot].isThere = false;
}

void Destroy(const Ref<Object>& object) {
  if (!object) return;
  if (auto* sceneObject = dynamic_cast<SceneObject*>(object.Get())) return World::Get().AskToDestroy(*sceneObject);
  if (auto* component = dynamic_cast<Component*>(object.Get())) return World::Get().AskToDestroy(*component);
  ObjectLife::EndTies(*object);
  ObjectLife::Vanish(*object);
}

void Destroy(const Ref<Object>& object, double afterSeconds) {
  // The captured Ref does not keep the object alive; if it is gone by then, Destroy does nothing.
  Schedulers::Default().Schedule(Seconds(afterSeconds), [object] { Destroy(object); });
}

}  // namespace Engine
