#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Roads {

// Where a journey led, and what the game held each time that it was back at home. tests/roam.py and tests/places.py read its text.
class Logbook {
public:
  void NotePlace();  // the screen and the popups that are there now
  void NoteHomecoming(Seconds time);

  // "home SECONDS HEAP RESIDENT OBJECTS" with memory in kB, the resident one at its peak on the way there; and "place CLASS LOOKS" for
  // every screen and popup that is registered.
  std::string Text() const;

private:
  std::map<const Engine::ClassInfo*, int> looks;
  std::string homecomings;
};

}  // namespace Radez::QV::Roads
