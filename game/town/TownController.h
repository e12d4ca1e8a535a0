#pragma once
// The town around the home screens, as those see it.
#include "engine/core/Single.h"
#include "engine/data/DateTime.h"
#include "engine/ui/Texture.h"
#include "game/foundation/QVEvent.h"
#include "protocol/api/Endpoint.h"

namespace Radez::QV::Home {

// A plot of the town, with what stands on it or is being built there.
class TownPlacement {
public:
  virtual ~TownPlacement() = default;

  virtual std::uint32_t PlacementId() const = 0;
  virtual std::string Name() const = 0;
  virtual Ref<Engine::Texture> Icon() const = 0;
  virtual bool IsConstruction() const = 0;
  virtual bool HasNameplate() const = 0;  // neither empty nor a mere piece of road
  virtual Engine::DateTime StartedAt() const = 0;
  virtual Engine::DateTime EndedAt() const = 0;  // of what is being built
  virtual vec2 NameplatePosition() const = 0;    // above its roof, in pixels from the bottom left of the screen
  virtual void Act() = 0;                        // what a tap on it does
};
using TownPlacementPtr = std::shared_ptr<TownPlacement>;

// Until somebody fills it, the town has no plots.
struct TownController {
  static TownController& Instance() { return Engine::Single<TownController>(); }
  static Broker& EventBroker() { return Postman::SceneBroker(); }

  std::vector<TownPlacementPtr> PlacementInfos;
  std::vector<Protocol::MiniBannerViewModelData> MiniBanners;  // what is on right now, as the server told when the player came home
};

// On the town's broker: somebody has begun to build.
struct StartConstructionEvent : QVEvent<StartConstructionEvent, TownPlacementPtr> {
  PARAMETERS(TargetTownPlacement)
};

}  // namespace Radez::QV::Home
