#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// Makes the button beside it open a page of the help.
class HelpOpenButton : public Engine::Component {
  FIELDS(HelpOpenButton, (std::string, helpPageName))

public:
  void OnCreated() override;
  void SetHelpPageName(std::string name) { helpPageName = std::move(name); }
  void OpenPopup() const;
};

}  // namespace Radez::QV::UI
