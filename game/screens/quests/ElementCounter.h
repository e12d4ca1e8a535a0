#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// How many of a party, or of a quest's enemies, are of each element. A plain member of what shows them (templates/quests/ElementCounter).
class ElementCounter {
public:
  struct IconData {
    FIELDS(IconData, (Ref<Engine::Image>, Icon), (Ref<Engine::Label>, Count))
  };

private:
  FIELDS(ElementCounter, (IconData, redElement), (IconData, blueElement), (IconData, greenElement), (IconData, yellowElement),
         (IconData, purpleElement))

public:
  void Refresh(std::span<const std::uint8_t> elements) const;  // whoever has no element is not counted
};

}  // namespace Radez::QV::UI
