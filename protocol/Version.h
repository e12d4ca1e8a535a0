#pragma once
#include <string_view>

namespace Radez::QV::Protocol {

// What a game says of its age. To be raised with every change after which games that are out already would misread the server's answers,
// its bundles or the others in a room: a shared server then asks their players to update, and in rooms everybody meets only his like.
inline constexpr std::string_view GameVersion = "1.1.0";

// Whether this one came before it. Who says nothing is taken for a present one.
bool IsOutdated(std::string_view version);

}  // namespace Radez::QV::Protocol
