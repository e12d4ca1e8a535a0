#pragma once
// Links that come out of the blue, and are followed all the way to their screens.
#include <string>

#include "driver/roaming/Dice.h"

namespace Radez::QV::Roads::StrayLinks {

// To any place that a link can name, and to any quest or draw of the tables, open or not.
std::string MakeUp(Dice& dice);
// One of its parameters is missing, comes twice, or makes no sense.
std::string Damage(const std::string& link, Dice& dice);
// As a page of the game hands it over, or another app, or as the program is started with it.
void Deliver(const std::string& link, Dice& dice);

}  // namespace Radez::QV::Roads::StrayLinks
