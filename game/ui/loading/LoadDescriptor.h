#pragma once
#include "engine/reactive/Collections.h"
#include "game/app/bundles/AssetBundleDescriptor.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// What one place on the screen needs to load: all that is added in a frame loads together, and gives up what was loading for that place
// before.
struct LoadDescriptor {
  explicit LoadDescriptor(int index) : Index(index) {}
  // Loads from now on, until the subscription ends.
  Subscription Bind();

  const int Index;
  Engine::ReactiveList<AssetManagements::AssetBundleDescriptorPtr> AssetBundleDescriptors;
  ReactiveProperty<bool> IsLoading{false};  // from the first name that is added until all is there or has failed
  SubscriptionSlot LoadDisposables;
};

}  // namespace Radez::QV::UI
