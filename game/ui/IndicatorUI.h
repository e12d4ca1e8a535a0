#pragma once
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "game/foundation/QVEvent.h"

namespace Radez::QV::UI {

// The small sign that the game is busy, and the filter that may keep touches away meanwhile. Both are there while at least one of their
// users wants them; each user is on or off, not counted.
//
//   IndicatorUI::Enable(IndicatorUI::UseType::Town, true);
class IndicatorUI : public Engine::Component {
  FIELDS(IndicatorUI, (Ref<Engine::CanvasGroup>, canvasGroup), (Ref<Engine::RaycastArea>, inputFilter),
         (Ref<Engine::TweenAnimation>, running))

public:
  enum class UseType : std::uint8_t {
    CacheClear,
    AssetBundleLoading,
    WebAssetsLoading,
    RoomServiceAccess,
    Capture,
    Connection,  // a request to the server
    Town,
    SceneLoading,
  };
  struct EnableIndicatorEvent : QVEvent<EnableIndicatorEvent, UseType, bool> {
    PARAMETERS(Type, IsFilter)
  };
  struct DisableIndicatorEvent : QVEvent<DisableIndicatorEvent, UseType> {
    PARAMETERS(Type)
  };

  static void Enable(UseType useType, bool isFilter) { EnableIndicatorEvent::Get(useType, isFilter).PublishGlobal(); }
  static void Disable(UseType useType) { DisableIndicatorEvent::Get(useType).PublishGlobal(); }
  static bool IsEnabledUI(UseType useType) { return FlagOf(useType).IsEnable; }
  static bool IsEnabledFilter(UseType useType) { return FlagOf(useType).IsFilter; }

  void OnCreated() override;

private:
  struct Flag {
    bool IsEnable = false;
    bool IsFilter = false;
  };
  using Flags = std::array<Flag, 8>;
  static Flag& FlagOf(UseType useType) { return Engine::Single<Flags>()[static_cast<std::size_t>(useType)]; }
  void Display(UseType useType, bool isEnable, bool isInputFilter);

  Engine::Tween fadeTween;
};

}  // namespace Radez::QV::UI
