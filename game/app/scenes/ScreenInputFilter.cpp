/*
 * Keeps the filter that was created last in one shared slot, from which ScreenChanger takes it for
 * each change.
 */
#include "game/app/scenes/ScreenInputFilter.h"

#include "engine/core/Single.h"

namespace Radez::QV::SceneManagements {

REGISTER(ScreenInputFilter)

namespace {

struct Latest {
  Ref<ScreenInputFilter> filter;
};

}  // namespace

const Ref<ScreenInputFilter>& ScreenInputFilter::Instance() { return Engine::Single<Latest>().filter; }

void ScreenInputFilter::OnCreated() { Engine::Single<Latest>().filter = this; }
void ScreenInputFilter::OnDestroyed() {
  // If a newer filter already holds the slot, the end of the old one leaves it alone.
  if (Instance() == this) Engine::Single<Latest>().filter = {};
}

}  // namespace Radez::QV::SceneManagements
