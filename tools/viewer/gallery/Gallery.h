#pragma once
#include "engine/ui/Label.h"
#include "game/ui/TabGroup.h"

namespace Radez::QV::UI {

// A scene to look at: every part of the interface, to click through. What the player did last stands at the top.
class Gallery : public Engine::Component {
  FIELDS(Gallery, (Ref<Engine::Label>, news), (TabViewController, tabs))

public:
  void OnStarted() override {
    tabs.Initialize();
    OpenMenu();
  }

  Routine BuyLanterns();  // three popups over one another
  void Toast();           // one after the other, and somebody who talks
  Routine BeBusy();       // for three seconds no touch gets through
  Routine Wait();         // behind the cover of scenes that get ready
  Routine SwitchMenu();   // away, and back
  void OpenPage();        // of the web
  void LackJewels();

private:
  Routine OpenMenu();
};

}  // namespace Radez::QV::UI
