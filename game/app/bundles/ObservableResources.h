#pragma once
#include "engine/data/content/BuiltIn.h"
#include "game/app/bundles/AssetExceptions.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV {

// What the game carries with it, as a stream. A missing one is an AssetNotFoundException.
struct ObservableResources {
  template <class T>
  static Observable<Ref<T>> LoadAsync(const std::string& path) {
    return Engine::Defer([path] {
      return Engine::BuiltIn::LoadAsync<T>(path).AsObservable().Do([path](const Ref<T>& asset) {
        if (!asset) throw Exceptions::AssetNotFoundException(path, Engine::TypeName<T>());
      });
    });
  }
};

}  // namespace Radez::QV
