#pragma once
#include "game/foundation/EngineNames.h"
#include "game/screens/growth/GrowupArgument.h"

namespace Radez::QV::UI {

class AwakenModel;
class EnhanceModel;
struct EvolveModel;

// Sends a model, as it is in the call, for its hero or its piece of equipment. One value when the player's tables are new; none when he
// has been told why not.
struct GrowupRequest {
  using Result = Observable<std::shared_ptr<Screens::GrowupArgument>>;

  static Result ExecuteEnhanceRequest(const EnhanceModel& model);
  static Result ExecuteAwakeRequest(const AwakenModel& model);
  static Result ExecuteEvolveRequest(const EvolveModel& model);
};

}  // namespace Radez::QV::UI
