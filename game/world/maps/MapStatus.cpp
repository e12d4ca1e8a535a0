/*
 * Holds one shared reference to the loaded map's status, which the static queries read and whose
 * changes observers receive. A status enters itself when created and withdraws through Leave, on
 * the first cleanup event or on destruction, whichever comes first; a second call then changes
 * nothing.
 */
#include "game/world/maps/MapStatus.h"

#include "engine/ui/Sprite.h"
#include "game/foundation/events/Scenes.h"
#include "game/world/gimmicks/GimmickArchive.h"

namespace Radez::QV::Maps {

REGISTER(MapAdjusters)
REGISTER(MapStatus)

namespace {

struct LoadedMap {
  ReactiveProperty<Ref<MapStatus>> Status{Ref<MapStatus>()};
};

}  // namespace

Ref<MapStatus> MapStatus::Current() { return Engine::Single<LoadedMap>().Status.Value(); }
void MapStatus::SetCurrent(const Ref<MapStatus>& status) { Engine::Single<LoadedMap>().Status.Set(status); }
Observable<Ref<MapStatus>> MapStatus::AsObservable() { return Engine::Single<LoadedMap>().Status; }

Ref<Gimmicks::GimmickArchive> MapStatus::Archive() { return Current() ? Current()->gimmickArchive : nullptr; }
bool MapStatus::IsStarted() { return Current() && Current()->isStarted; }
bool MapStatus::IsPaused() { return Current() && Current()->isPaused; }

Engine::mat4 MapStatus::MinimapMatrix() const {
  // The picture spans 2 units, so a size of 100 gives a scale of 0.02 and a point 50 beyond the
  // centre lands on 1. Column 1 stays zero, which drops the height.
  const vec2 scale = 2.0f / minimapArea.size;
  Engine::mat4 matrix(0);
  matrix[0].x = scale.x;
  matrix[2].y = scale.y;
  matrix[3] = Engine::vec4(-minimapArea.centre * scale, 0, 1);
  return matrix;
}

void MapStatus::OnCreated() {
  SetCurrent(this);
  Postman::GlobalBroker().Receive<Events::CleanupEvent>().First().Subscribe([this] { Leave(); }).AddTo(this);
}

void MapStatus::OnDestroyed() { Leave(); }

// The next map may stand already.
void MapStatus::Leave() {
  if (Current() == this) SetCurrent(nullptr);
}

}  // namespace Radez::QV::Maps
