#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// Shows the popups of the inbox with something in them, to look at: gallery --scene InboxGallery
class InboxGallery : public Engine::Component {
  FIELDS(InboxGallery)

public:
  Routine OpenPresents();
  Routine OpenMissions();
  void OpenNews();
  void OpenRewards();
  void OpenLoginBonus();
  void OpenRankUp();

private:
  Routine Begin();  // as a new player, who has done a first thing
};

}  // namespace Radez::QV::UI
