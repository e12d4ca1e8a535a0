#pragma once
#include "engine/data/BuiltIn.h"
#include "engine/ui/Sprite.h"
#include "game/app/bundles/AssetExceptions.h"
#include "game/foundation/EngineNames.h"
#include "protocol/tables/Heroes.h"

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

// The sprites of the battle's interface. Faces take a frame, all others are given at once; one that is missing is none.
struct ResourceLoader {
  using ElementType = Protocol::ElementType;
  using JobType = Protocol::JobType;
  using Sprite = Observable<Ref<Engine::Sprite>>;

  static Sprite GetMinimapEnemyIcon(std::string_view tag, ElementType element);
  static Sprite GetMemberChangeButtonFrame(ElementType element);
  static Sprite GetMemberChangeButtonFace(int unitId);
  static Sprite GetPlayerUIFrame(ElementType element);
  static Sprite GetPlayerUIFace(int unitId);
  static Sprite GetJobIcon(JobType job);
  static Sprite GetStatusUIElementIcon(ElementType element);
};

}  // namespace Radez::QV
