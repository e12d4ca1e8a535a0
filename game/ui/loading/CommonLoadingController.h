#pragma once
#include "engine/ui/Label.h"
#include "game/ui/GaugeUI.h"

namespace Radez::QV::UI {

// A line of the battle's loading screen: who loads, and how far he is.
class CommonLoadingController : public Engine::Component {
  FIELDS(CommonLoadingController, (Ref<Engine::Label>, percentage), (Ref<Engine::Label>, description), (Ref<ImageToGaugeUI>, gauge))

public:
  const Ref<Engine::Label>& Percentage() const { return percentage; }
  const Ref<Engine::Label>& Description() const { return description; }
  const Ref<ImageToGaugeUI>& Gauge() const { return gauge; }
};

}  // namespace Radez::QV::UI
