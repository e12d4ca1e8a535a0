#pragma once
#include "engine/ui/Layout.h"
#include "game/ui/TabGroup.h"
#include "game/ui/icons/Icon.h"

namespace Radez::QV::UI {

// Every kind of icon, with its name.
class IconsPage : public TabView {
  FIELDS(IconsPage, (Ref<Icons::IconView>, sample), (Ref<Icons::IconView>, roundSample), (Ref<Icons::IconView>, skillSample),
         (Ref<Engine::GridLayout>, samples))

public:
  void OnOpen() override;
};

}  // namespace Radez::QV::UI
