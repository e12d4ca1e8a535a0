#pragma once
// The sensible player decides by his own records, and does everything by touches on the real screens; whole-game.road is his.
// Here: how he finds his way, whatever the game puts before him.
#include "driver/Driver.h"

namespace Radez::QV::Roads {

// One look at the screen after the other, until he is there. A move says whether it was one to make; without one, a popup is closed.
void Muddle(Driver& driver, const std::string& goal, const std::function<bool()>& isThere, const std::function<bool()>& move);
// The same with a move that he makes only where no popup is in the way.
void MuddleOnScreens(Driver& driver, const std::string& goal, const std::function<bool()>& isThere, const std::function<void()>& move);
bool Stands(std::string_view screen);  // with no popup before it
// The first of them that can be touched now; false when none can.
bool TapAny(Driver& driver, std::initializer_list<std::string_view> names);
// Taps through a show, or whatever else goes on at a touch.
void TapOnTo(Driver& driver, std::string_view screen);
// Closes popups and goes back.
void ReturnTo(Driver& driver, std::string_view screen);

enum class Room { Home, Heroes, Quests, Draw, Events };  // those of the footer, and the events on the map
void Visit(Driver& driver, Room room);

}  // namespace Radez::QV::Roads
