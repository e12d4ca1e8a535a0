#pragma once
#include "engine/ui/Label.h"
#include "game/data/sorting/SortFilterExtensions.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// Under an icon of a sorted list: the number that the list goes by, where that says something. A plain member of a component.
class SortedParameterLabel {
  FIELDS(SortedParameterLabel, (Ref<Engine::Transform>, root), (Ref<Engine::Label>, valueLabel))

public:
  // A hero or a piece of equipment.
  template <class T>
  void SetParameter(const T& thing, const SortFilterSetting& setting) const {
    root->Host()->SetActive(setting.IsDisplayLabel());
    if (setting.IsDisplayLabel()) valueLabel->SetText(std::to_string(SortFilterExtensions::SortParameter(thing, setting)));
  }
};

}  // namespace Radez::QV::UI
